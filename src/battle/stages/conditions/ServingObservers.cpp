/*
 * Judges end conditions by the serves of one team. The base subscribes, drops the other team's
 * serves and hands the rest to OnServe, where each kind has its own rule. The interval kind also
 * uses stage timers, so it can end without any serve.
 */
#include "battle/stages/conditions/ServingObservers.h"

#include "battle/stages/LogicStageManager.h"
#include "events/EventToLogic.h"

#include <algorithm>

namespace brigade
{

void ServingObserver::Start()
{
    ListenTo(EventToLogic::EVT_FINISH_ORDER_LOGIC, Listen<&ServingObserver::FinishOrder>(this));
}

void ServingObserver::FinishOrder(Team team, bool inOrder, int time, int formulaId)
{
    if (team == GetTeam())
        OnServe({inOrder, time, formulaId});
}

void FinishOrderInOrderObserver::OnServe(const Serve& serve)
{
    mStreak = serve.inOrder ? mStreak + 1 : 0;
    // A break resets the streak but not the value: two serves in order, one out of order and one
    // in order leave a streak of 1 and a value of 2.
    ChangeValue(std::max(mValue, mStreak));
}

void FinishOrderTimeIntervalObserver::Start()
{
    StartTimer();
    ServingObserver::Start();
}

void FinishOrderTimeIntervalObserver::OnServe(const Serve& serve)
{
    if (mDone)
        return;

    if (serve.time - mValue > mLimit * 1000)
        ObserverEnd();
    else
        mValue = serve.time;
    // If the serve came too late, ObserverEnd has set the limit to 0: this shows 0, and the timer
    // started next finds the observer done.
    Show(mLimit);
    StartTimer();
}

int FinishOrderTimeIntervalObserver::ReportedValue(int battleTime) const
{
    if (mLimit == 0)
        return mValue / 1000;

    // The seconds that were left for the next serve when the battle time ran out; never the whole limit.
    const int secondsLeft = mLimit - (battleTime - mValue) / 1000;
    // With a limit of 10 and the last serve at 50000, a battle time of 54500 gives 10 - 4 = 6, and
    // 50400 gives 9 instead of 10.
    return secondsLeft == mLimit ? secondsLeft - 1 : secondsLeft;
}

void FinishOrderTimeIntervalObserver::StartTimer()
{
    // Older timers are not cancelled, only counted. With a limit of 10 s and a serve at 3 s, the
    // timer due at 10 s finds two pending and does nothing; the one due at 13 s is the last and
    // ends it.
    ++mPendingTimers;
    LogicStageManager::Instance()->AddTimer(mLimit * 1000, [this] { OnTimer(); });
}

void FinishOrderTimeIntervalObserver::OnTimer()
{
    // Any later timer means that there was a serve in time.
    if (!mDone && mPendingTimers == 1)
        ObserverEnd();
    --mPendingTimers;
}

void FinishOrderTimeIntervalObserver::ObserverEnd()
{
    // Without any serve the limit itself becomes the time, so this must come before the limit is
    // zeroed.
    if (mValue == 0)
        mValue = mLimit * 1000;
    mLimit = 0;
    Finish();
}

void FinishSpecificOrderObserver::OnServe(const Serve& serve)
{
    mValue = serve.formulaId;
    Show(mValue);
    if (mDone || mValue != CurStartParam())
        return;

    PassThreshold();
    // A wrong dish in between does not set the sequence back; it is just not counted.
    if (StarsToCome() == 0 && mValue == mLimit)
        Finish();
}

} // namespace brigade
