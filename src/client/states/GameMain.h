#pragma once

#include "client/states/GameState.h"

namespace brigade
{

/// The lobby.
class GameMain : public GameState
{
public:
    /// Whether the lobby has not been left since the login.
    static inline bool FirstGameMain = true;

    GameMain() : GameState(GameStates::State::Main, "Scenes/KitchenUI/KitchenUI.scene") {}

protected:
    void Enter() override;
    void Exit() override;
};

} // namespace brigade
