/*
 * Alternates between waiting and pointing an arrow at what the selector answers. The timer leads
 * to an arrow without a line; once the local chef holds the current target, the selector is asked
 * again and its answer is shown with a line. mCurrentTarget carries the choice from one event to
 * the next.
 */
#include "tutorial/hints/WeakGuideTarget.h"

#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"
#include "tutorial/hints/GuideTimes.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"

namespace brigade
{

WeakGuideTarget::WeakGuideTarget() : WeakGuideBase("WeakGuideTarget"), mTriggerTime(GuideTimes::WeakGuideTriggerTime())
{
    mGuideArrow.OnTargetOver = [this] { OnArrowOver(); };
}

void WeakGuideTarget::Clear()
{
    WeakGuideBase::Clear();
    mGuideArrow.Clear();
    mSelector.Clear();
}

void WeakGuideTarget::ShowGuide(bool show)
{
    mLog.Log(show ? "ShowGuide" : "HideGuide");
    if (show)
        return mGuideArrow.SetTarget(SelectTarget(false));
    // Reset here because ShowGuide(true) does not touch it; otherwise the next ordinary target
    // would keep the line of a destination.
    mGuideArrow.ShowLine = false;
    mGuideArrow.ClearTarget();
}

void WeakGuideTarget::AddListener()
{
    ListenTo(EventToView::EVT_PLAYER_OPTION, Listen<&WeakGuideTarget::OnPlayerOption>(this));
    ListenTo(EventToLogic::EVT_PLAYER_START_WORK, Listen<&WeakGuideTarget::OnPlayerStartWork>(this));
    ListenTo(EventToLogic::EVT_PLAYER_STOP_WORK, Listen<&WeakGuideTarget::OnPlayerStopWork>(this));
}

void WeakGuideTarget::OnDisable()
{
    ShowGuide(false);
    mTriggerTimer.Cancel();
}

std::optional<GuideTarget> WeakGuideTarget::SelectTarget(bool isTakeFoodSuccess)
{
    return mCurrentTarget = mSelector.GetGuideTarget(isTakeFoodSuccess);
}

void WeakGuideTarget::ShowGuideSpecialTarget()
{
    mGuideArrow.ShowLine = true;
    mGuideArrow.SetTarget(SelectTarget(true));
}

void WeakGuideTarget::OnPlayerOption(int guid)
{
    const Player* const chef = MoveableManager::Instance()->GetSelfPlayer();
    if (!chef || !MonoMoveableManager::Instance()->CheckSelfPlayer(guid))
        return;
    // Hides the arrow but leaves mCurrentTarget alone, so the comparison below still knows what
    // was pointed at.
    ShowGuide(false);

    const MonoPlayer* const view = MonoMoveableManager::Instance()->GetSelfPlayer();
    const MonoMoveable* const carried = view ? view->GetTopContent() : nullptr;
    // With the arrow on guid 12 and the top content bound to 12, the destination is shown at once;
    // with 13 in hand this step is passed over, and a new wait starts unless the chef is cutting.
    if (mCurrentTarget && carried && carried->GetBindGUID() == mCurrentTarget->GetTargetGuid())
    {
        mTriggerTimer.Cancel();
        return ShowGuideSpecialTarget();
    }

    if (chef->CheckInState(PlayerStateType::Cut))
        mTriggerTimer.Cancel();
    else
        Wait();
    mLog.Log("Working: {0}", chef->Working());
}

void WeakGuideTarget::OnPlayerStartWork(int guid, int /*state*/)
{
    if (MonoMoveableManager::Instance()->CheckSelfPlayer(guid))
        OnDisable();
}

void WeakGuideTarget::OnPlayerStopWork(int guid)
{
    if (MonoMoveableManager::Instance()->CheckSelfPlayer(guid))
        Wait();
}

void WeakGuideTarget::Wait()
{
    mTriggerTimer.Start(mTriggerTime, [this] { ShowGuide(true); });
}

} // namespace brigade
