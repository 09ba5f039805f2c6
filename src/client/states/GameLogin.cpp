/*
 * Opens the login screen, passes logins on to the SDK and leads a player back out. Logout closes
 * both sessions, lets Relogin reset the client's own state, and changes the state last. Relogin by
 * itself touches neither the sessions nor the current state.
 */
#include "client/states/GameLogin.h"

#include "client/config/SplashLogHelper.h"
#include "client/net/NetManager.h"
#include "client/states/GameMain.h"
#include "client/states/GameStateManager.h"
#include "framework/resources/ResManager.h"
#include "framework/ui/TweenUtil.h"
#include "framework/voice/VoiceManager.h"
#include "frontend/lua/LuaManager.h"
#include "frontend/ui/LuaUtils.h"

namespace brigade
{

void GameLogin::Enter()
{
    SplashLogHelper::Log(LOG_POINT::GameLogin);
    // The next lobby counts as the first again, until GameMain::Exit clears the flag.
    GameMain::FirstGameMain = true;
    // After a logout the loading state has brought the scene already.
    if (SceneManager::ActiveScene() != AssetPath::Normalise(SceneName))
        ResManager::LoadScene(SceneName, false);
}

void GameLogin::Login(int type, SdkHandler<XQPassportResult> callback)
{
    // Only for the log: a type missing from this table is not logged but still reaches the SDK.
    static constexpr std::pair<int, LOG_POINT> Points[] = {{0, LOG_POINT::SDKLoginAuto},
                                                           {1, LOG_POINT::SDKLoginGuest},
                                                           {10, LOG_POINT::SDKLoginFB},
                                                           {13, LOG_POINT::SDKLoginGSI},
                                                           {15, LOG_POINT::SDKLoginTWTR}};
    for (const auto& [platform, point] : Points)
        if (platform == type)
            SplashLogHelper::Log(point);
    XQManager::Login(type, std::move(callback));
}

void GameLogin::Logout()
{
    NetManager::Instance()->Close(ESessionType::Game);
    NetManager::Instance()->Close(ESessionType::Battle);
    Relogin();
    // The change goes through GameLoading, which is why Enter checks whether the scene is there
    // already.
    GameStateManager::Instance()->ChangeState<GameLogin>(true);
}

void GameLogin::Relogin()
{
    GameMain::FirstGameMain = true;
    TweenUtil::KillAll(false);
    LuaManager::Instance()->ReLogin();
    LuaUtils::CloseCmdLoading();
    VoiceManager::Instance()->ReLogin();
}

} // namespace brigade
