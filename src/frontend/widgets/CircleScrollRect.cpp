/*
 * Drags, automatic movement and snaps all move the ring through Turn, which lays it out after each
 * change. Letting go starts the Snap routine; a new drag or SetSelectIndex stops it first, so that
 * it does not pull against them. Without a ring or items, nothing turns.
 */
#include "frontend/widgets/CircleScrollRect.h"

#include "platform/scene/Fields.h"

#include <cmath>
#include <numbers>

namespace brigade
{

void CircleScrollRect::Describe(Fields& fields)
{
    fields("circleListGroup", circleListGroup);
    fields("attachSpeed", attachSpeed);
    fields("dragSpeed", dragSpeed);
    fields("autoMoveSpeed", autoMoveSpeed);
    fields("AutoMove", AutoMove);
}

void CircleScrollRect::Turn(float angle)
{
    if (!HasItems())
        return;
    circleListGroup->AddToRotateAngle(angle);
    circleListGroup->SetPositionByDistance();
}

void CircleScrollRect::SetSelectIndex(int index)
{
    StopSnap();
    Show(index);
}

void CircleScrollRect::Show(int index)
{
    if (HasItems())
        Turn(circleListGroup->IndexToAngle(index) - circleListGroup->GetAngleOffset());
}

void CircleScrollRect::Update()
{
    if (AutoMove && !mIsDragging)
        Turn(autoMoveSpeed / 100);
}

void CircleScrollRect::OnBeginDrag(const PointerEvent& /*event*/)
{
    mIsDragging = true;
    StopSnap();
}

void CircleScrollRect::OnEndDrag(const PointerEvent& /*event*/)
{
    mIsDragging = false;
    if (HasItems())
        mSnapRoutine = StartRoutine(Snap());
}

Routine<> CircleScrollRect::Snap()
{
    constexpr float Pi = std::numbers::pi_v<float>;
    const float angle = circleListGroup->GetAngleOffset();
    // Just before a whole turn, the nearest is the first item again.
    const int index = currentIndex = circleListGroup->AngleToIndex(angle) % circleListGroup->GetItemCount();

    // The short way round.
    float distance = circleListGroup->IndexToAngle(index) - angle;
    // With four items at 350 degrees, index 2 belongs at 0, a distance of -350; adding a whole
    // turn leaves 10.
    if (std::abs(distance) > 2 * Pi / static_cast<float>(circleListGroup->GetItemCount()))
        distance -= std::copysign(2 * Pi, distance);

    // At an attachSpeed of 1, 15 degrees make 2.5 frames of 6 degrees. The loop then runs three
    // times, and Show below takes back the excess.
    float frames = attachSpeed > 0 ? std::abs(distance) / (attachSpeed / 30 * Pi) : 0;
    const float step = frames < 1 ? 0 : distance / frames;
    for (; frames > 0; --frames)
    {
        Turn(step);
        co_await EndOfFrame();
    }

    // SetSelectIndex would stop this very routine, so Show is called directly.
    Show(index);
    mSnapRoutine = 0;
    // Asked again because the items may have gone during the waits.
    if (HasItems())
        OnChildSelect(circleListGroup->CurrentIndex());
}

} // namespace brigade
