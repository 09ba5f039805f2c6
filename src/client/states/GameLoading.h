#pragma once

#include "client/states/GameState.h"

namespace brigade
{

/// Stands between two states until the scene of the next is there. LoadingScene does the work, and goes on after it.
class GameLoading : public GameState
{
public:
    static constexpr const char* Scene = "SE_StepLoading";

    /// The battle's connection was lost since the last loading began.
    static inline bool FlagLostConnect = false;

    GameLoading() : GameState(GameStates::State::Loading, Scene) {}

    static void OnLostBattleConnect() { FlagLostConnect = true; }

protected:
    void Enter() override;
};

} // namespace brigade
