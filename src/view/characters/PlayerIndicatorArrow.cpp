/*
 * Points an arrow on a chef's ring where the stick is pushed, and hides or shows the whole ring on
 * events that carry that chef's guid. Init stores the guid, finds the arrow and subscribes; Update
 * then reads the stick, until Clear drops the arrow and so turns Update into a no-op.
 */
#include "view/characters/PlayerIndicatorArrow.h"

#include "battle/engine/LockStepActionManager.h"
#include "events/EventBus.h"
#include "events/EventViewToView.h"
#include "view/characters/MonoPlayer.h"

#include <algorithm>

namespace brigade
{

void PlayerIndicatorArrow::Init(const MonoPlayer& chef)
{
    mFollowPlayer = chef.GetBindGUID();
    GetTransform().SetRotation({});
    mArrowTransform = GetTransform().Find("Ring/Arrow");
    if (mArrowTransform)
        mArrowTransform->Object().SetActive(false);
    mHide = EventManager.Subscribe(EventViewToView::EVT_HIDE_PLAYER_NAME,
                                   Listen<&PlayerIndicatorArrow::HideIndicatorArrow>(this));
    mShow = EventManager.Subscribe(EventViewToView::EVT_SHOW_PLAYER_NAME,
                                   Listen<&PlayerIndicatorArrow::ShowIndicatorArrow>(this));
}

void PlayerIndicatorArrow::Clear()
{
    mHide.Cancel();
    mShow.Cancel();
    mArrowTransform = nullptr;
}

void PlayerIndicatorArrow::HideIndicatorArrow(int guid)
{
    if (guid == mFollowPlayer)
        Object().SetActive(false);
}

void PlayerIndicatorArrow::ShowIndicatorArrow(int guid)
{
    if (guid == mFollowPlayer)
        Object().SetActive(true);
}

void PlayerIndicatorArrow::Update()
{
    if (!mArrowTransform)
        return;

    const Vector3 stick = LockStepActionManager::Instance()->Axes();
    const float deflection = Length(stick);
    // Below half deflection the arrow is hidden and the ring keeps its last rotation, so a stick
    // at rest never gives LookRotation a zero vector.
    const bool isShown = deflection >= 0.5f;
    mArrowTransform->Object().SetActive(isShown);
    if (!isShown)
        return;
    // The distance grows with the stick and stops at full deflection: 0.5 puts the arrow at 3.335,
    // and 1 or more at 6.67.
    mArrowTransform->SetLocalPosition(DefaultMagnitude * std::min(deflection, 1.0f));
    GetTransform().SetRotation(LookRotation(stick));
}

} // namespace brigade
