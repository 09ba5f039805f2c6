/*
 * Adds wilting and watering to the animations of the plain pot, whose method runs first.
 */
#include "view/stations/MonoDeciduousFlowerpot.h"

#include "battle/kitchen/stations/StationFlowerpot.h"

namespace brigade
{

void MonoDeciduousFlowerpot::OnChangeState(int state)
{
    using State = StationFlowerpot::FlowerpotState;
    MonoFlowerpot::OnChangeState(state);
    // The flag still tells of the previous state here, so it may be updated only after this test.
    // DROPPED and then GROWTH plays the watering; GROWTH after another state does not.
    if (mIsWithered && static_cast<State>(state) == State::GROWTH)
        ChangeAnimation("Watering");

    mIsWithered = static_cast<State>(state) == State::DROPPED;
    if (mIsWithered)
        ChangeAnimation("Withered");
}

} // namespace brigade
