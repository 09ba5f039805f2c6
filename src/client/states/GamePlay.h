#pragma once

#include "client/states/GameState.h"

namespace RES
{
class PB_Stage;
} // namespace RES

namespace brigade
{

/// A battle.
class GamePlay : public GameState
{
public:
    /// Takes scene and map from the room's stage; without such a stage both are empty, and the loading fails.
    GamePlay();

    /// The row of the kitchen in which a stage is played; null, and logged, when there is none.
    static const RES::PB_Stage* StageOf(int stageId);

    /// Gives up a battle whose state never began, so that neither its exit nor the lobby's entry would clear up.
    static void Abandon();

protected:
    void Enter() override;
    void Exit() override;
};

} // namespace brigade
