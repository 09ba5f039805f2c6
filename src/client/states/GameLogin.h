#pragma once

#include "client/states/GameState.h"
#include "sdk/XQManager.h"

namespace brigade
{

/// The login screen.
class GameLogin : public GameState
{
public:
    GameLogin() : GameState(GameStates::State::Login, "Scenes/login.scene") {}

    /// Starts the platform SDK's login; `type` is an XQSocialLuaType.
    static void Login(int type, SdkHandler<XQPassportResult> callback);

    /// Closes the game and the battle session, forgets the player's state and returns to the login screen.
    static void Logout();

    /// Only forgets the player's state.
    static void Relogin();

protected:
    void Enter() override;
};

} // namespace brigade
