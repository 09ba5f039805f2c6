/*
 * Declares the single object through which lower layers reach the front end without including its
 * headers. It inherits the ports privately and overrides their methods in its private part, so
 * callers get at them only through the port interfaces. Creating the object plugs every port in,
 * and destroying it unplugs them.
 */
#pragma once

#include "battle/ports/BattleScripts.h"
#include "battle/ports/BattleTexts.h"
#include "framework/ports/AndroidBroadcasts.h"
#include "framework/ports/LoadingIndicator.h"
#include "framework/ports/StoredSettings.h"
#include "framework/ports/UiPicking.h"

#include <vector>

namespace brigade
{

/// The front end's side of the ports of the battle and the framework, plugged in while this lives.
class FrontendPorts : AndroidBroadcasts, BattleScripts, BattleTexts, LoadingIndicator, StoredSettings, UiPicking
{
public:
    FrontendPorts();
    ~FrontendPorts() override;

private:
    void ListenToBroadcasts(const std::vector<std::string>& actions, Listener listener) override;
    void ClearBroadcastReceivers() override;
    void InitLuaBattle() override;
    void ClearLuaBattle() override;
    int get_cur_round_finished_stage_count() override;
    std::string GetString(std::string_view key, bool logMissing) override;
    void OpenCmdLoading(float delay) override;
    void CloseCmdLoading() override;
    int Setting(SettingItem item) override;
    SceneObject* HitFromUiCamera(Vector3 screenPosition, float distance) override;

    // Ids from OnAndroidEventReceived, needed to remove the listeners again. Declared before the
    // plugs, it is destroyed after them.
    std::vector<int> mBroadcastListeners;
    ScopedPlug<AndroidBroadcasts> mBroadcastsPlug{*this};
    ScopedPlug<BattleScripts> mScriptsPlug{*this};
    ScopedPlug<BattleTexts> mTextsPlug{*this};
    ScopedPlug<LoadingIndicator> mLoadingPlug{*this};
    ScopedPlug<StoredSettings> mSettingsPlug{*this};
    ScopedPlug<UiPicking> mPickingPlug{*this};
};

} // namespace brigade
