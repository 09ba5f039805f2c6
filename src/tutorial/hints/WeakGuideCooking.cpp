/*
 * Drives the arrow from two timers and the chefs' events. The short timer gives one hint after
 * idleness; the long one, restarted by each finished order, switches to continued guidance, where
 * CheckLogic aims the arrow anew on each event. Both timers and the listeners run only while the
 * guide is enabled.
 */
#include "tutorial/hints/WeakGuideCooking.h"

#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/orders/Order.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"
#include "tutorial/hints/SpecialGuide1_2.h"
#include "view/flow/MonoMoveableManager.h"

namespace brigade
{

WeakGuideCooking::WeakGuideCooking() : WeakGuideBase("WeakGuideCooking")
{
    // One showing lasts an hour and no pause follows, so the arrow stays lit for up to three hours
    // unless it is cleared or aimed anew.
    mArrow.SetTime(3600, 0);
}

void WeakGuideCooking::Clear()
{
    WeakGuideBase::Clear();
    mArrow.Clear();
}

void WeakGuideCooking::ShowGuide(bool show)
{
    mLog.Log(show ? "ShowGuide" : "HideGuide");
    if (!show)
        return mArrow.ClearTarget();
    // The arrow remembers its target even while hidden, which lets a put-down hint return to the
    // same place.
    const std::optional<GuideTarget> target = SpecialGuide1_2::GetTarget(mArrow.Target());
    if (!target || target->GetTargetGuid() < 1)
        mLog.Log("NO TARGET!!");
    mArrow.SetTarget(target);
}

void WeakGuideCooking::AddListener()
{
    ListenTo(EventToView::EVT_PLAYER_OPTION, Listen<&WeakGuideCooking::CheckLogic>(this));
    ListenTo(EventToLogic::EVT_PLAYER_START_WORK, Listen<&WeakGuideCooking::OnPlayerStartWork>(this));
    ListenTo(EventToLogic::EVT_PLAYER_STOP_WORK, Listen<&WeakGuideCooking::CheckLogic>(this));
    ListenTo(EventToLogic::EVT_FINISH_ORDER, Listen<&WeakGuideCooking::OnPlayerFinishOrder>(this));
}

void WeakGuideCooking::OnEnable()
{
    WaitForOperation();
    WaitForOrder();
}

void WeakGuideCooking::OnDisable()
{
    ShowGuide(false);
    mOptTimer.Cancel();
    mOrderTimer.Cancel();
}

void WeakGuideCooking::CheckLogic(int guid)
{
    const Player* const self = MoveableManager::Instance()->GetSelfPlayer();
    const bool isLocal = self && MonoMoveableManager::Instance()->CheckSelfPlayer(guid);
    // Cutting hides the arrow even in continued guidance. The event at the end of the work comes
    // back here and resumes the hints.
    if (isLocal && self->CheckInState(PlayerStateType::Cut))
    {
        ShowGuide(false);
        mOptTimer.Cancel();
    }
    else if (mIsContinuedGuide)
        ShowGuide(true);
    else if (isLocal)
    {
        // The wait counts from the latest action: acting at second 2 moves the hint from second 3
        // to second 5.
        ShowGuide(false);
        WaitForOperation();
    }
}

void WeakGuideCooking::OnPlayerFinishOrder(Order*, Station*, int, Player*)
{
    // A finished order by any chef ends continued guidance and starts the long wait over.
    mIsContinuedGuide = false;
    ShowGuide(false);
    WaitForOrder();
}

void WeakGuideCooking::WaitForOperation()
{
    constexpr float optWaiteTime = 3;
    mOptTimer.Start(optWaiteTime, [this] { ShowGuide(true); });
}

void WeakGuideCooking::WaitForOrder()
{
    constexpr float orderWaiteTime = 15;
    mOrderTimer.Start(orderWaiteTime,
                      [this]
                      {
                          ShowGuide(true);
                          // From here on, events of other chefs move the arrow too, since they may
                          // change what is useful next.
                          mIsContinuedGuide = true;
                      });
}

} // namespace brigade
