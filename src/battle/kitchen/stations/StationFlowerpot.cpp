/*
 * Grows an ingredient while waitTime runs down in Update, then puts it on the pot.
 * ChangeFlowerState carries out each transition: MATURE places a random food, GROWTH draws the
 * next wait, and TakeContent leads back to GROWTH. It is virtual, so a derived pot can add to
 * these steps.
 */
#include "battle/kitchen/stations/StationFlowerpot.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/RandomManager.h"
#include "battle/kitchen/stations/Produce.h"
#include "events/EventToView.h"

#include <utility>

#include "battleinfo.pb.h"

namespace brigade
{

void StationFlowerpot::Reset(const MapRecord& record, int resId)
{
    EvolutionManager::LogTrack(TraceId::FlowerpotReset, resId);
    Station::Reset(record, resId);
    mLife.config = Produce::RequiredListOf(*this);
    if (mLife.config)
    {
        const int startDelay = EngineBattle::Instance()->DataStage()->begin_show_joystick_time();
        // The first growth takes longer than later ones: with a start time of 2000, a start delay
        // of 3000 and a draw of 4000 it lasts 9000, while later growths last just their draw.
        mLife.waitTime = mLife.config->StartTime() + startDelay + DrawGrowthTime();
    }
}

void StationFlowerpot::Clear()
{
    EvolutionManager::LogTrack(TraceId::FlowerpotClear);
    mLife = {};
    Station::Clear();
}

void StationFlowerpot::Rebuild2()
{
    Station::Rebuild2();
    DispatchEvent(EventToView::EVT_FLOWERPOT_CHANGE_STEATE, GetGuid(), static_cast<int>(mLife.state));
}

void StationFlowerpot::Update(FP deltaTime)
{
    Station::Update(deltaTime);
    if (mLife.state != FlowerpotState::GROWTH || !mLife.config)
        return;

    mLife.waitTime -= deltaTime;
    if (mLife.waitTime <= 0)
        ChangeFlowerState(FlowerpotState::MATURE);
}

void StationFlowerpot::TakeContent(AbstractMoveable* content, int handler)
{
    EvolutionManager::LogTrack(TraceId::FlowerpotTakeContent, handler);
    Station::TakeContent(content, handler);
    ChangeFlowerState(FlowerpotState::GROWTH);
}

void StationFlowerpot::ChangeFlowerState(FlowerpotState state)
{
    // The food is placed before the state changes, so whoever hears the event finds it there.
    if (mLife.config && state == FlowerpotState::MATURE)
        Produce::PutOn(*this, mLife.config->GetRandomFoodId(GetTeam()));
    else if (mLife.config && state == FlowerpotState::GROWTH)
        mLife.waitTime = DrawGrowthTime();

    // The event is sent on a real change only, but entering GROWTH again still redraws the wait
    // above.
    if (std::exchange(mLife.state, state) != state)
        DispatchEvent(EventToView::EVT_FLOWERPOT_CHANGE_STEATE, GetGuid(), static_cast<int>(state));
}

// Needs a config. An interval of 5000 with an offset of 2000 draws between 5000 and 7000.
int StationFlowerpot::DrawGrowthTime() const
{
    const FP shortest = mLife.config->IntervalTime();
    const FP longest = shortest + mLife.config->RandomTimeOffset();
    return RandomManager::Instance()->Range(shortest.AsInt(), longest.AsInt(), GetTeam());
}

} // namespace brigade
