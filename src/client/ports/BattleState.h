#pragma once

#include "battle/engine/LockStepMode.h"
#include "core/Port.h"

namespace brigade
{

/// What the message handlers need of the game state in which a battle is played.
class BattleState : public Port<BattleState>
{
public:
    virtual bool IsCurrent() { return false; }

    /// Enters the room's battle, through the loading state.
    virtual void ChangeState2GamePlay(LockStepMode /*mode*/) {}
};

} // namespace brigade
