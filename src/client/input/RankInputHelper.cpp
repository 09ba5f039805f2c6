/*
 * Turns pointer events into a yaw change of the held model, and tells a tap from a long press. A
 * press notes its position and starts a routine that times it; the click then checks both that
 * position and the routine's mIsHolding. Drags keep a last position of their own.
 */
#include "client/input/RankInputHelper.h"

#include "core/Clock.h"
#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"

#include <cmath>

namespace brigade
{

void RankInputHelper::Describe(Fields& fields)
{
    fields("RankPlayerId", RankPlayerId);
    fields("isSelf", isSelf);
    fields("startThreshold", startThreshold);
    fields("sensitive", sensitive);
}

void RankInputHelper::SetRewardId(int id)
{
    mRewardId = id;
    mIsDisplay = true;
}

// The yaw noted here is the zero of the drag limit: a model handed over at 90 turns between about
// 30 and 150.
void RankInputHelper::SetMode(SceneObject* model)
{
    mModel = model;
    if (model)
        mRotateOffset = model->GetTransform().LocalEulerAngles().y;
}

void RankInputHelper::OnBeginDrag(const PointerEvent& event)
{
    if (mModel)
        mDragX = event.position.x;
}

void RankInputHelper::OnDrag(const PointerEvent& event)
{
    if (!mModel)
        return;
    // The last position moves on even if the limit refuses the step, so dragging back turns the
    // model at once.
    const float step = (event.position.x - std::exchange(mDragX, event.position.x)) * sensitive;

    Transform& model = mModel->GetTransform();
    if (mRewardId != 0 && model.ChildCount() == 0)
        return;
    Transform& turned = mRewardId != 0 ? *model.GetChild(0) : model;
    Vector3 angles = turned.LocalEulerAngles();
    if (!mIsDisplay)
    {
        constexpr float Limit = 60.1f; // degrees; each yaw comes back a little off
        const float turn = angles.y - mRotateOffset;
        // With an offset of 10, a yaw of 350 gives -20, hence 340, which is above 299.9 and so
        // still allowed.
        const float candidate = (turn < 0 ? turn + 360 : turn) - step;
        if (candidate > Limit && candidate < 360 - Limit)
            return;
    }
    angles.y -= step;
    turned.SetLocalEulerAngles(angles);
}

void RankInputHelper::OnPointerDown(const PointerEvent& event)
{
    if (!mModel)
        return;
    mIsDown = true;
    mClickPos = event.position;
    StartRoutine(TimeHold());
}

void RankInputHelper::OnPointerUp(const PointerEvent& /*event*/)
{
    if (mModel)
        mIsDown = false;
}

void RankInputHelper::OnPointerClick(const PointerEvent& event)
{
    const Vector2 moved = event.position - mClickPos;
    // A move of exactly the threshold is still a tap: 6 by 8 pixels make 10, which passes a
    // threshold of 10.
    if (!mModel || mIsHolding || std::hypot(moved.x, moved.y) > startThreshold)
        return;
    if (const auto callback = OnRayCastHit)
        callback("");
}

Routine<> RankInputHelper::TimeHold()
{
    constexpr float LongPress = 0.5f;
    for (float elapsed = 0; mIsDown && elapsed < LongPress;)
    {
        elapsed += Clock::DeltaTime();
        co_await NextFrame();
    }
    if (!mIsDown)
        co_return;

    // Cleared only after the release, so that the click which comes with it is ignored.
    mIsHolding = true;
    while (mIsDown)
        co_await NextFrame();
    mIsHolding = false;
}

} // namespace brigade
