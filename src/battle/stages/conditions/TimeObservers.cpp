/*
 * Measures end conditions in time: one observer adds up the length of the steps, the other
 * multiplies it by the food warnings heard since its last step.
 */
#include "battle/stages/conditions/TimeObservers.h"

#include "battle/entities/food/Food.h"
#include "events/EventToLogic.h"

namespace brigade
{

void TimeOutObserver::Update(FP deltaTime)
{
    if (mDone)
        return;

    mValue += deltaTime.AsInt();
    ChangeStarUnidirectional();
    if (mValue < mLimit)
        return;

    // An overshoot is cut off: 59990 plus a step of 33 with a limit of 60000 leaves 60000.
    mValue = mLimit;
    if (ObserverType() == OverConditionType::Forcewin)
        mDone = true;
    else
        Finish();
}

void WarningTimeObserver::Start()
{
    ListenTo(EventToLogic::EVT_FOOD_WARNING, Listen<&WarningTimeObserver::OnFoodWarning>(this));
}

void WarningTimeObserver::Update(FP deltaTime)
{
    // Three warnings and a step of 33 ms add 99. The count starts again, so a food must warn anew
    // to count in the next step.
    mValue += (deltaTime * mWarningCount).AsInt();
    mWarningCount = 0;
}

void WarningTimeObserver::OnFoodWarning(Team team, Food*)
{
    if (team != GetTeam())
        return;

    // The checks see the value as the step before left it.
    ++mWarningCount;
    Show(mValue / 1000);
    if (mDone)
        return;

    ChangeStarUnidirectional();
    if (mValue >= mLimit * 1000)
        Finish();
}

} // namespace brigade
