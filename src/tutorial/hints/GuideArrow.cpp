/*
 * Runs the life of one hint arrow. SetTarget starts a cycle in which ShowGuide and EndShowing call
 * each other through mTimer, which times both the showing and the pause. The cycle ends after the
 * third showing with OnTargetOver, or early with OnTargetAbort when a take-out or removal event
 * concerns the target.
 */
#include "tutorial/hints/GuideArrow.h"

#include "battle/entities/MoveableManager.h"
#include "core/Clock.h"
#include "events/EventBus.h"
#include "events/EventToView.h"
#include "tutorial/hints/GuideTimes.h"
#include "view/guide/HighlightArrowFactory.h"

namespace brigade
{

GuideArrow::GuideArrow()
    : mLastTime(GuideTimes::WeakGuideLastTime()), mRemindTime(GuideTimes::WeakGuideRemindTime()),
      mTakeOuts(
          EventManager.Subscribe(EventToView::EVT_CONTAINER_TAKEOUT, Listen<&GuideArrow::OnContainerChange>(this))),
      mRemovals(EventManager.Subscribe(EventToView::EVT_ENTITY_REMOVE, Listen<&GuideArrow::OnTargetDestroy>(this)))
{
}

void GuideArrow::SetTime(float lastTime, float remindTime)
{
    mLastTime = lastTime;
    mRemindTime = remindTime;
}

void GuideArrow::SetTarget(std::optional<GuideTarget> target)
{
    mLog.Log("SetTarget: {0}", target ? std::to_string(target->GetTargetGuid()) : "");
    mTarget = target;
    mShowTimes = 0;
    if (mTarget)
        ShowGuide();
    else
        ClearTarget();
}

void GuideArrow::ShowGuide()
{
    const int guid = mTarget->GetTargetGuid();
    mLog.Log("ShowGuide, time: {0}, target: {1}", Clock::RealTime(), guid);
    // A target without an object shows nothing, yet its round is still counted and timed, so
    // OnTargetOver comes for it too.
    if (guid < 1)
        HideGuide();
    else if (mHighlighter)
        mHighlighter->SetTarget(guid, mTarget->GetArrowId(), ShowLine);
    else
    {
        mHighlighter = HighlightArrowFactory::CreateInstance(guid, mTarget->GetArrowId(), ShowLine);
        mHighlighter->EnableUpdate();
    }
    ++mShowTimes;
    mTimer.Start(mLastTime, [this] { EndShowing(); });
}

void GuideArrow::EndShowing()
{
    // With 5 seconds for both times, the arrow shows at 0, 10 and 20 seconds, and OnTargetOver
    // follows at 25.
    constexpr int Showings = 3;
    // Without a pause the arrow stays, or it would flicker.
    if (mShowTimes < Showings && mRemindTime <= 0)
        return ShowGuide();
    HideGuide();
    if (mShowTimes < Showings)
        return mTimer.Start(mRemindTime, [this] { ShowGuide(); });
    if (OnTargetOver)
        OnTargetOver();
    ShowLine = false;
}

void GuideArrow::HideGuide()
{
    mLog.Log("HideGuide, time: {0}", Clock::RealTime());
    // ShowGuide and ShownGuid read a null mHighlighter as a hidden arrow.
    HighlightArrowFactory::ReleaseInstance(mHighlighter);
}

void GuideArrow::ClearTarget()
{
    // mTarget stays set, so Target() still answers after this.
    HideGuide();
    mTimer.Cancel();
}

void GuideArrow::Clear()
{
    ClearTarget();
    mTakeOuts.Cancel();
    mRemovals.Cancel();
    ShowLine = false;
}

void GuideArrow::OnContainerChange(int /*container*/, int guid, int handler)
{
    if (handler == 0 || !mTarget)
        return;
    // Food also goes with its plate.
    for (const AbstractMoveable* taken = MoveableManager::Instance()->GetMoveable(mTarget->GetTargetGuid()); taken;
         taken = taken->Parent())
        if (taken->GetGuid() == guid)
            return AbortTarget();
}

void GuideArrow::OnTargetDestroy(int guid)
{
    if (mTarget && mTarget->GetTargetGuid() == guid)
        AbortTarget();
}

void GuideArrow::AbortTarget()
{
    // Emptying the target and ShowLine before the callback lets OnTargetAbort set up a new target
    // without having it undone here.
    SetTarget(std::nullopt);
    ShowLine = false;
    if (OnTargetAbort)
        OnTargetAbort();
}

} // namespace brigade
