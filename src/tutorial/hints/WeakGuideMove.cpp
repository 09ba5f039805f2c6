/*
 * Drives the joystick light with one delayed call. Enabling, a stick at rest or a rebirth starts
 * the wait; movement, death or disabling cancels it and puts the light out. Events that carry a
 * guid count only when it is the local chef's.
 */
#include "tutorial/hints/WeakGuideMove.h"

#include "battle/engine/AxesDirection.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "tutorial/hints/GuideTimes.h"
#include "view/flow/MonoMoveableManager.h"

namespace brigade
{

WeakGuideMove::WeakGuideMove() : WeakGuideBase("WeakGuideMove"), mWaitTime(GuideTimes::WeakGuideTriggerTime())
{
}

void WeakGuideMove::ShowGuide(bool show)
{
    mLog.Log("ShowGuide: {0}", show);
    // Dispatches only on a change: hiding a guide that is not showing sends nothing.
    if (std::exchange(mIsShowMoveGuide, show) != show)
        EventManager.DispatchEvent(EventViewToView::EVT_HIGHLIGHT_OP_BTN, std::string_view("Joystick"), show);
}

void WeakGuideMove::AddListener()
{
    ListenTo(EventToView::EVT_PLAYER_MOVE, Listen<&WeakGuideMove::OnPlayerMove>(this));
    ListenTo(EventToView::EVT_PLAYER_OPTION, Listen<&WeakGuideMove::OnPlayerOption>(this));
    ListenTo(EventToView::EVT_PLAYER_DEATH_TO_VIEW, Listen<&WeakGuideMove::OnPlayerDeath>(this));
    ListenTo(EventToView::EVT_PLAYER_REBORN, Listen<&WeakGuideMove::OnPlayerReborn>(this));
}

void WeakGuideMove::OnDisable()
{
    ShowGuide(false);
    mTimer.Cancel();
}

void WeakGuideMove::OnPlayerMove(const AxesDirection& axes)
{
    mLog.Log("OnPlayerMove");
    ShowGuide(false);
    if (axes.X != 0 || axes.Z != 0)
        mTimer.Cancel();
    else
        Wait();
}

void WeakGuideMove::OnPlayerOption(int guid)
{
    if (!MonoMoveableManager::Instance()->CheckSelfPlayer(guid))
        return;
    // Must come before ShowGuide(false), which clears the flag tested here. An action renews a
    // wait that is pending or has already lit the joystick, but starts none while the chef walks,
    // since OnPlayerMove has cancelled the timer.
    if (mIsShowMoveGuide || mTimer.IsPending())
        Wait();
    ShowGuide(false);
}

void WeakGuideMove::OnPlayerDeath(int guid, int /*triggerType*/, FP /*deathTime*/, FP /*rebornTime*/,
                                  FPVector /*rebornPosition*/)
{
    if (MonoMoveableManager::Instance()->CheckSelfPlayer(guid))
        OnDisable();
}

void WeakGuideMove::OnPlayerReborn(int guid, FPVector /*position*/)
{
    if (MonoMoveableManager::Instance()->CheckSelfPlayer(guid))
        Wait();
}

void WeakGuideMove::Wait()
{
    mTimer.Start(mWaitTime, [this] { ShowGuide(true); });
}

} // namespace brigade
