/*
 * Declares the restaurant's state, which fixes its kind and scene and overrides both entry and
 * exit.
 */
#pragma once

#include "client/states/GameState.h"

namespace brigade
{

/// The player's own restaurant.
class GameRestaurant : public GameState
{
public:
    GameRestaurant() : GameState(GameStates::State::Restaurant, "Scenes/Kitchen/SE_Kitchen.scene") {}

protected:
    void Enter() override;
    void Exit() override;
};

} // namespace brigade
