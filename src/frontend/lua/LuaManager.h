#pragma once

#include "framework/scene/ComponentSingleton.h"
#include "frontend/lua/LuaGlobal.h"
#include "platform/script/ScriptMachine.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// Owns the process's Lua state, runs the main script, and holds the script functions that the client calls.
class LuaManager : public PersistentComponentSingleton<LuaManager>
{
public:
    /// Seconds between two steps of the garbage collector.
    static constexpr float GCInterval = 1;

    LuaGlobal<void()> ReLogin{"ReLogin"};
    LuaGlobal<void(std::string_view envelope, int sessionType)> GetCMD{"GetCMD"};
    LuaGlobal<void(int viewId)> ShowPanel{"ShowPanel"};
    LuaGlobal<void(int itemId)> OpenItem{"OpenItem"};
    LuaGlobal<void()> CleanLoading{"CleanLoading"};
    LuaGlobal<void(int viewId)> BackPanel{"BackPanel"};
    LuaGlobal<void(bool paused)> OnApplicationPause{"OnApplicationPause"};
    ScriptTable LuaSkillManager; ///< "Skill_Manager", the scripts' side of ILuaSkillManager
    LuaGlobal<void()> InitLuaBattle{"InitLuaBattle"};
    LuaGlobal<void()> ClearLuaBattle{"ClearLuaBattle"};
    LuaGlobal<void()> InitLuaMonoBattle{"InitLuaMonoBattle"};
    LuaGlobal<void()> ClearLuaMonoBattle{"ClearLuaMonoBattle"};
    LuaGlobal<void(std::string_view event, std::string_view argument)> EventTrigger{"EventTrigger"};
    LuaGlobal<void(std::string_view text, bool isKey)> OpenTip{"OpenTip"};
    LuaGlobal<void(std::string_view key, std::string_view buttonKey, std::function<void()> callBack)> OpenTipOkLoading{
        "OpenTipOkLoading"};
    LuaGlobal<int()> GetHeroSkinIdInUse{"GetHeroSkinIdInUse"};
    LuaGlobal<bool()> GetHeroSkinInUseIsAdvance{"GetHeroSkinInUseIsAdvance"};
    LuaGlobal<std::vector<int>()> GetHeroSkinInUsePendantIds{"GetHeroSkinInUsePendantIds"};
    LuaGlobal<int()> get_cur_round_finished_stage_count{"get_cur_round_finished_stage_count"};
    LuaGlobal<int(int settingType)> GetSettingSystemValue{"GetSettingSystemValue"};
    LuaGlobal<void(int switchType, bool on)> set_debug{"set_debug"};
    LuaGlobal<void()> CaptureScreenShotEnd{"CaptureScreenShotEnd"};
    LuaGlobal<void()> CaptureScreenShotOver{"CaptureScreenShotOver"};
    LuaGlobal<void(uint64_t who, int value)> NotifyLoadingProgress{"NotifyLoadingProgress"};
    LuaGlobal<void(uint64_t battleUid)> StartObTest{"StartObTest"};

    /// Starts a new state, runs "@Lua.main" and "InitLua", and fills the slots. Throws a ScriptError when either is
    /// missing or fails. No script may be running: an earlier state is closed.
    void Init();

    /// Ends the state and starts it again.
    void Reset();

    /// Not implemented: throws std::logic_error.
    void Clear() override;

    /// Sets the global "debugLua"; nothing happens before Init.
    void SetDebug(bool debug);

    /// Requires a module of the Lua bundle and returns what its `new` makes. Throws a ScriptError when that is neither
    /// a table nor nil.
    ScriptTable LuaDoFile(const std::string& path, const std::string& name);

    /// The state; null before Init and after the end.
    ScriptMachine* luaEnv() const { return mScripts.get(); }

    /// The text of a module, from the Lua bundle or the package. Turns the dots of its name into slashes.
    static std::optional<std::string> _LoadLua(std::string& filename);

protected:
    void Update() override;
    void OnDestroy() override { Close(); }

private:
    void FetchSlots();
    void Close();

    std::unique_ptr<ScriptMachine> mScripts;
    double mLastGCTime = 0;
};

} // namespace brigade
