/*
 * Connects the ports of other libraries to the client's own managers. ShellPorts creates one Sides
 * object whose three members plug themselves in as they are built and stay plugged in as long as
 * it lives. In between, a call on a port is forwarded to the game states, the settings, the
 * scripts or the scene. The reports ask for the game state through the GameStates port, so they
 * depend on the states being plugged in.
 */
#include "client/ShellPorts.h"

#include "client/boot/Main.h"
#include "client/boot/OBBMono.h"
#include "client/dialogs/Common.h"
#include "client/dialogs/ItemBattleSessionReconnect.h"
#include "client/input/RankInputHelper.h"
#include "client/states/GameMain.h"
#include "client/states/GamePlayerControl.h"
#include "client/states/GameStateManager.h"
#include "framework/ports/SceneScreens.h"
#include "framework/ports/ScreenshotCache.h"
#include "frontend/effects/CaptureScreenshot.h"
#include "frontend/lua/LuaManager.h"
#include "frontend/ports/GameStates.h"
#include "frontend/settings/SettingManager.h"
#include "platform/scene/ComponentTypes.h"
#include "telemetry/ports/ClientPhase.h"
#include "telemetry/ports/QualitySettings.h"
#include "view/ports/ViewClient.h"
#include "view/ports/ViewScripts.h"

namespace brigade
{

namespace shell
{

/// Base of a port's real side, which is plugged in while it lives.
template <class Interface>
class Side : public Interface
{
    // The plug refers to this very object, so a side must not be moved or copied once built. A
    // side that serves several ports has one such base, and so one plug, for each.
    ScopedPlug<Interface> mPlug{*this};
};

struct StatesSide : Side<GameStates>, Side<ViewClient>
{
    State Current() override
    {
        const auto state = GameStateManager::Instance()->GetCurState();
        // There may be no current state; None tells callers so, and they need no null check of
        // their own.
        return state ? state->Kind() : State::None;
    }

    bool FirstGameMain() override { return GameMain::FirstGameMain; }
    void LoadLobby() override { GameStateManager::Instance()->ChangeState<GameMain>(true); }
    void ChangeState2GameMain() override { GameStateManager::Instance()->ChangeState2GameMain(); }
};

struct ReportsSide : Side<ClientPhase>, Side<QualitySettings>
{
    Phase Current() override
    {
        // Asks the port and not the manager, so the case without a state is already covered: it
        // arrives as None and falls to Other.
        switch (GameStates::Instance().Current())
        {
        case GameStates::State::Main:
            return Phase::Lobby;
        case GameStates::State::Loading:
            return Phase::Loading;
        case GameStates::State::Play:
            return Phase::Battle;
        default:
            return Phase::Other;
        }
    }

    std::string GetDeviceQualityString() override { return SettingManager::GetDeviceQualityString(); }
    std::string GetGraphicsQualityString() override { return SettingManager::GetGraphicsQualityString(); }
};

struct ScreensSide : Side<SceneScreens>, Side<ViewScripts>, Side<ScreenshotCache>
{
    void ShowPanel(int panelId) override { LuaManager::Instance()->ShowPanel(panelId); }
    void BackPanel(int panelId) override { LuaManager::Instance()->BackPanel(panelId); }
    void InitLuaMonoBattle() override { LuaManager::Instance()->InitLuaMonoBattle(); }
    void ClearLuaMonoBattle() override { LuaManager::Instance()->ClearLuaMonoBattle(); }
    void OpenTipWithError(std::string_view key, bool isKey) override { Common::OpenTipWithError(key, isKey); }
    void CloseSplash() override { Main::Instance()->CloseSplash(); }

    void ClearScreenshot() override
    {
        // Without such a component in the scene there is nothing to clear, and the call does
        // nothing.
        if (CaptureScreenshot* const screenshot = SceneManager::FindComponent<CaptureScreenshot>())
            screenshot->Clear();
    }
};

} // namespace shell

// The order of the members matters: the reports ask the states, which are therefore plugged in
// first and, as members are destroyed in reverse, unplugged last.
struct ShellPorts::Sides
{
    shell::StatesSide states;
    shell::ReportsSide reports;
    shell::ScreensSide screens;
};

ShellPorts::ShellPorts() : mSides(std::make_unique<Sides>())
{
    ComponentTypes::Register<OBBMono>();
    ComponentTypes::Register<Main>();
    ComponentTypes::Register<GamePlayerControl>();
    ComponentTypes::Register<ItemBattleSessionReconnect>();
    ComponentTypes::Register<RankInputHelper>();
}

// Defaulted here and not in the header, because unique_ptr can delete Sides only where the type is
// complete.
ShellPorts::~ShellPorts() = default;

} // namespace brigade
