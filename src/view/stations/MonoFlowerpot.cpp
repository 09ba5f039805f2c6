/*
 * Turns the state of a pot into an animation, with a sound for the team when the plant is ripe.
 * Other states do nothing here, which leaves them free for a derived pot that calls this method
 * first.
 */
#include "view/stations/MonoFlowerpot.h"

#include "battle/kitchen/stations/StationFlowerpot.h"
#include "view/base/DB_RES_CONST.h"

namespace brigade
{

void MonoFlowerpot::OnChangeState(int state)
{
    using State = StationFlowerpot::FlowerpotState;
    if (static_cast<State>(state) == State::MATURE)
    {
        ChangeAnimation("GrowUp");
        PlayTeamSound(DB_RES_CONST::grow);
    }
    else if (static_cast<State>(state) == State::GROWTH)
    {
        ChangeAnimation("Close");
    }
}

} // namespace brigade
