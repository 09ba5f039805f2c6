#include "client/ShellPorts.h"

#include "client/boot/Main.h"
#include "client/boot/OBBMono.h"
#include "client/dialogs/Common.h"
#include "client/dialogs/ItemBattleSessionReconnect.h"
#include "client/dialogs/ItemSplashDialog.h"
#include "client/input/RankInputHelper.h"
#include "client/ports/BattleState.h"
#include "client/states/GameMain.h"
#include "client/states/GamePlay.h"
#include "client/states/GamePlayerControl.h"
#include "client/states/GameStateManager.h"
#include "framework/ports/SceneScreens.h"
#include "framework/ports/ScreenshotCache.h"
#include "frontend/effects/CaptureScreenshot.h"
#include "frontend/lua/LuaManager.h"
#include "frontend/ports/BattleCamera.h"
#include "frontend/ports/DepthRenderers.h"
#include "frontend/ports/GameStates.h"
#include "frontend/ports/StartupDialog.h"
#include "frontend/settings/SettingManager.h"
#include "platform/scene/ComponentTypes.h"
#include "telemetry/SystemInfoMgr.h"
#include "telemetry/ports/ClientPhase.h"
#include "telemetry/ports/QualitySettings.h"
#include "view/art/UFow.h"
#include "view/camera/CameraControl.h"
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
    ScopedPlug<Interface> mPlug{*this};
};

struct StatesSide : Side<GameStates>, Side<BattleState>, Side<ViewClient>
{
    State Current() override
    {
        const auto state = GameStateManager::Instance()->GetCurState();
        return state ? state->Kind() : State::None;
    }

    bool FirstGameMain() override { return GameMain::FirstGameMain; }
    void LoadLobby() override { GameStateManager::Instance()->ChangeState<GameMain>(true); }
    bool IsCurrent() override { return GameStateManager::Instance()->IsState<GamePlay>(); }
    void ChangeState2GamePlay(LockStepMode mode) override { GameStateManager::Instance()->ChangeState2GamePlay(mode); }
    void ChangeState2GameMain() override { GameStateManager::Instance()->ChangeState2GameMain(); }
    void ResetSystemInfo() override { SystemInfoMgr::Instance()->Reset(); }
};

struct ReportsSide : Side<ClientPhase>, Side<QualitySettings>
{
    Phase Current() override
    {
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

struct ScreensSide : Side<SceneScreens>, Side<ViewScripts>, Side<StartupDialog>
{
    void ShowPanel(int panelId) override { LuaManager::Instance()->ShowPanel(panelId); }
    void BackPanel(int panelId) override { LuaManager::Instance()->BackPanel(panelId); }
    void InitLuaMonoBattle() override { LuaManager::Instance()->InitLuaMonoBattle(); }
    void ClearLuaMonoBattle() override { LuaManager::Instance()->ClearLuaMonoBattle(); }
    void OpenTipWithError(std::string_view key, bool isKey) override { Common::OpenTipWithError(key, isKey); }
    void CloseSplash() override { Main::Instance()->CloseSplash(); }

    void Open(const std::string& title, Choice cancel, Choice confirm) override
    {
        ItemSplashDialog::Open(title, cancel.key, confirm.key, std::move(cancel.action), std::move(confirm.action));
    }
};

struct CamerasSide : Side<BattleCamera>, Side<DepthRenderers>, Side<ScreenshotCache>
{
    /// Never makes one, as Instance would.
    template <class Action>
    static void WithCamera(Action action)
    {
        if (CameraControl* const camera = SceneManager::FindComponent<CameraControl>())
            action(*camera);
    }

    bool CameraPinch() override
    {
        const CameraControl* const camera = SceneManager::FindComponent<CameraControl>();
        return camera && camera->CameraPinch;
    }

    void SetMode(int mode) override
    {
        WithCamera([&](CameraControl& camera) { camera.SetMode(static_cast<CameraMode>(mode)); });
    }

    void SetCameraHeight(float change) override
    {
        WithCamera([&](CameraControl& camera) { camera.SetCameraHeight(change); });
    }

    void Drag(Vector2 distance) override
    {
        WithCamera([&](CameraControl& camera) { camera.Drag(distance); });
    }

    void StartDrag() override { WithCamera(std::mem_fn(&CameraControl::StartDrag)); }
    void EndDrag() override { WithCamera(std::mem_fn(&CameraControl::EndDrag)); }

    void SetDepthTexture(SceneObject& stage, const std::shared_ptr<RenderTexture>& texture) override
    {
        if (UFow* const renderer = stage.GetComponent<UFow>())
            renderer->m_DepthTexture = texture;
    }

    void ClearScreenshot() override
    {
        if (CaptureScreenshot* const screenshot = SceneManager::FindComponent<CaptureScreenshot>())
            screenshot->Clear();
    }
};

} // namespace shell

struct ShellPorts::Sides
{
    shell::StatesSide states;
    shell::ReportsSide reports;
    shell::ScreensSide screens;
    shell::CamerasSide cameras;
};

ShellPorts::ShellPorts() : mSides(std::make_unique<Sides>())
{
    ComponentTypes::Register<OBBMono>();
    ComponentTypes::Register<Main>();
    ComponentTypes::Register<GamePlayerControl>();
    ComponentTypes::Register<ItemBattleSessionReconnect>();
    ComponentTypes::Register<RankInputHelper>();
}

ShellPorts::~ShellPorts() = default;

} // namespace brigade
