#include "view/base/BattleDelays.h"

#include "battle/engine/EngineBattle.h"
#include "events/EventBus.h"
#include "events/EventToView.h"
#include <algorithm>

namespace brigade
{

void BattleDelays::Initialize()
{
    mStep = EventManager.Subscribe(EventToView::EVT_BATTLE_PREDICTION_REVISE, Listen<&BattleDelays::OnStep>(this));
}

void BattleDelays::Clear()
{
    mStep.Cancel();
    mDelays.clear();
    mNow = 0;
}

void BattleDelays::Add(EngineObject& owner, FP milliseconds, std::function<void()> action)
{
    // Never due at once, so that an action that adds itself again cannot hang the step.
    const FP due = mNow + std::max(milliseconds, FP(1));
    mDelays.insert(std::ranges::upper_bound(mDelays, due, std::less<>(), &Delay::due), {owner, due, std::move(action)});
}

void BattleDelays::Cancel(const EngineObject& owner)
{
    std::erase_if(mDelays, [&](const Delay& delay) { return delay.owner.Get() == &owner; });
}

void BattleDelays::OnStep()
{
    // Actions may add and cancel delays.
    while (!mDelays.empty() && mDelays.front().due <= mNow)
    {
        const Delay delay = std::move(mDelays.front());
        mDelays.erase(mDelays.begin());
        if (delay.owner)
            delay.action();
    }
    mNow += EngineBattle::Instance()->FrameLength();
}

} // namespace brigade
