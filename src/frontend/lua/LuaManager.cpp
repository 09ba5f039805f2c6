/*
 * Starts and ends the Lua state, finds the source of required modules and fills the slots for
 * script functions. Init closes an earlier state, sets up the loader, modules and types, runs the
 * main script and InitLua, and only then looks up the other globals. Close has the bindings drop
 * their globals before the state goes, and Update paces the garbage collector.
 */
#include "frontend/lua/LuaManager.h"

#include "framework/resources/PackagedResources.h"
#include "framework/resources/ResManager.h"
#include "frontend/lua/LuaModules.h"
#include "frontend/ports/ScriptBindings.h"

#include <algorithm>
#include <stdexcept>

namespace brigade
{

void LuaManager::Init()
{
    Close();
    // Set before the scripts run, since SetDebug below does nothing without it.
    IsInit = true;
    mScripts = std::make_unique<ScriptMachine>();
    mScripts->SetLoader(&_LoadLua);
    mScripts->AddModule("rapidjson", &OpenJsonModule);
    mScripts->AddModule("lpeg", &luaopen_lpeg);
    mScripts->AddModule("pb", &OpenProtobufModule);
    ScriptBindings::Instance().BindTypes(*mScripts);

    mScripts->Run("require '@Lua.main'", "main");
    SetDebug(false);
    // Can be looked up only now, since running the main script is what defines it.
    const auto initLua = mScripts->Global<ScriptFunction>("InitLua");
    if (!initLua)
        throw ScriptError("The scripts define no function InitLua");
    initLua.Call();

    // Fetched after InitLua, so that functions which it defines are found too.
    ScriptBindings::Instance().FetchGlobals(*mScripts);
    FetchSlots();
}

void LuaManager::FetchSlots()
{
    const auto fetch = [this](auto&... slots) { (slots.Fetch(*mScripts), ...); };
    fetch(ReLogin, GetCMD, ShowPanel, OpenItem, CleanLoading, BackPanel, OnApplicationPause);
    LuaSkillManager = mScripts->Global<ScriptTable>("Skill_Manager");
    fetch(InitLuaBattle, ClearLuaBattle, InitLuaMonoBattle, ClearLuaMonoBattle, EventTrigger, OpenTip, OpenTipOkLoading,
          GetHeroSkinIdInUse, GetHeroSkinInUseIsAdvance, GetHeroSkinInUsePendantIds, get_cur_round_finished_stage_count,
          GetSettingSystemValue, set_debug, CaptureScreenShotEnd, CaptureScreenShotOver, NotifyLoadingProgress,
          StartObTest);
}

void LuaManager::Close()
{
    IsInit = false;
    if (!mScripts)
        return;
    ScriptBindings::Instance().DropGlobals();
    // Every reference into the state, the slots among them, turns empty when it closes.
    mScripts.reset();
}

void LuaManager::Reset()
{
    Debugger::LogWarning("LuaManager.Reset");
    Init();
}

void LuaManager::Clear()
{
    throw std::logic_error("LuaManager::Clear is not implemented");
}

void LuaManager::SetDebug(bool debug)
{
    if (IsInit)
        mScripts->SetGlobal("debugLua", debug);
}

ScriptTable LuaManager::LuaDoFile(const std::string& path, const std::string& name)
{
    if (!mScripts)
        throw ScriptError("LuaDoFile before Init: " + name);
    // The module's name is an argument, so that it is never read as code.
    const auto make = mScripts->Run<ScriptFunction>(R"(
        return function(module)
            local results = table.pack(require(module).new())
            assert(results.n > 0, "new returns no value")
            return results[1]
        end)",
                                                    name);
    // Path "Lua.ui" and name "Shop" make "@Lua.ui.Shop", which _LoadLua looks up as
    // "@Lua/ui/Shop.lua.txt".
    return make.Call<ScriptTable>("@" + path + "." + name);
}

std::optional<std::string> LuaManager::_LoadLua(std::string& filename)
{
    // The dots are replaced first, so "@Lua.main" matches the prefix below and comes from the
    // bundle as "@Lua/main.lua.txt", while "a.b" comes from the package as "a/b.lua".
    std::ranges::replace(filename, '.', '/');
    const auto asset = filename.starts_with("@Lua/")
                           ? ResManager::Load<TextAsset>(filename + ".lua.txt", ResLoaderType::PersistentAB)
                           : PackagedResources::Load<TextAsset>(filename + ".lua");
    return asset ? std::optional(asset->Bytes()) : std::nullopt;
}

void LuaManager::Update()
{
    // The interval must be exceeded: after a step at 5.0 seconds there is none at 6.0, but one at
    // 6.1.
    if (!IsInit || Clock::Time() - mLastGCTime <= GCInterval)
        return;
    // Scripts that allocate little would otherwise keep large assets alive for long.
    lua_gc(mScripts->Lua(), LUA_GCSTEP, 0);
    mLastGCTime = Clock::Time();
}

} // namespace brigade
