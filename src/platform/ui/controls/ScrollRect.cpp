/*
 * Scrolls by writing the content's anchored position and then adding Overshoot, the move that
 * leads back between the ends. A drag places the content relative to the grip taken at its start,
 * while LateUpdate measures the speed that Glide uses up after the release. The wheel and
 * SetNormalizedPosition go through MoveWithinEnds, which also ends the movement along that axis.
 * The rectangle helpers dereference mContent, so Content() has to be called and found non-null
 * before them.
 */
#include "platform/ui/controls/ScrollRect.h"

#include "core/Clock.h"
#include "platform/ui/Canvas.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace brigade
{
namespace
{

constexpr float SpringRate = 14;  ///< of the way back from beyond an end, per second
constexpr float RestingSpeed = 2; ///< units per second
constexpr float RubberSlope = 0.55f;

/// How far the content follows a pull beyond its end: less and less, and never a whole view.
float RubberBand(float pull, float viewSize)
{
    // In a view of 300, a pull of 100 moves the content by about 46. However long the pull, the
    // result stays below the view's size.
    return viewSize > 0 ? pull * RubberSlope / (std::abs(pull) * RubberSlope / viewSize + 1) : 0;
}

} // namespace

void ScrollRect::Describe(Fields& fields)
{
    fields("horizontal", horizontal);
    fields("vertical", vertical);
    fields("isElastic", isElastic);
    fields("decelerationRate", decelerationRate);
    fields("wheelStep", wheelStep);
}

void ScrollRect::OnDisable()
{
    // OnBeginDrag refuses a drag while a pointer is held, so one whose end is not reported here
    // would block all later ones.
    mDraggingPointer.reset();
    StopMovement();
}

RectTransform* ScrollRect::Content()
{
    if (!mContent || !mContent->IsBelow(GetTransform()))
    {
        mContent = FindBelow<RectTransform>("Content");
        // Taken over with the new content, so that the change from one content to another does not
        // count as movement.
        mLastPosition = mContent ? mContent->anchoredPosition : Vector2{};
    }
    return mContent.Get();
}

UiRect ScrollRect::ViewRect() const
{
    const auto* const viewport = dynamic_cast<const RectTransform*>(mContent->Parent());
    return viewport ? UiRect::Around(viewport->pivot, viewport->Size()) : UiRect{};
}

UiRect ScrollRect::ContentRect() const
{
    const Vector3 position = mContent->LocalPosition();
    return UiRect::Around(mContent->pivot, mContent->Size()).Moved({position.x, position.y});
}

UiRect ScrollRect::Bounds() const
{
    // Content of 100 in a view of 300 counts as 300 and so has nowhere to scroll. Its pivot keeps
    // its place.
    const Vector2 view = ViewRect().Size(), size = mContent->Size();
    return UiRect::Around(mContent->pivot, {std::max(size.x, view.x), std::max(size.y, view.y)})
        .Moved(ContentRect().At(mContent->pivot));
}

float ScrollRect::Overshoot(int axis) const
{
    const UiRect view = ViewRect(), bounds = Bounds();
    // With a view from 0 to 300, bounds from 20 to 520 leave a gap at the low end and give -20;
    // bounds from -520 to -20 give 20. Both cannot happen at once, since the bounds are never
    // smaller than the view.
    const float low = Along(axis, view.min - bounds.min), high = Along(axis, view.max - bounds.max);
    return low < 0 ? low : std::max(high, 0.0f);
}

void ScrollRect::MoveWithinEnds(int axis, float by)
{
    Along(axis, mContent->anchoredPosition) += by;
    Along(axis, mContent->anchoredPosition) += Overshoot(axis);
    Along(axis, mVelocity) = 0;
}

Vector2 ScrollRect::NormalizedPosition()
{
    Vector2 position;
    for (int axis = 0; axis < 2 && Content(); ++axis)
        if (const float hidden = Along(axis, Bounds().Size() - ViewRect().Size()); hidden > 0.01f)
            Along(axis, position) = Along(axis, ViewRect().min - Bounds().min) / hidden;
    return position;
}

void ScrollRect::SetNormalizedPosition(Vector2 position)
{
    for (int axis = 0; axis < 2 && Content(); ++axis)
        MoveWithinEnds(
            axis, Along(axis, ViewRect().min - Scale(Bounds().Size() - ViewRect().Size(), position) - Bounds().min));
}

void ScrollRect::OnBeginDrag(const PointerEvent& event)
{
    if (event.button != 0 || mDraggingPointer || !Content())
        return;
    mDraggingPointer = event.pointerId;
    // Measured from where the pointer was before this event's movement, so that the first drag
    // includes that movement.
    mGrip = mContent->anchoredPosition - Canvas::FrameOf(*mContent->Parent()).ToLocal(event.position - event.delta);
    StopMovement();
}

void ScrollRect::OnDrag(const PointerEvent& event)
{
    if (mDraggingPointer != event.pointerId || !Content())
        return;
    const Vector2 wanted = mGrip + Canvas::FrameOf(*mContent->Parent()).ToLocal(event.position);
    for (const int axis : {0, 1})
    {
        if (!Scrolls(axis) || !std::isfinite(Along(axis, wanted)))
            continue;
        float& position = Along(axis, mContent->anchoredPosition);
        // The position is set first, since Overshoot measures the content where it stands. Then it
        // goes back to the end, less the part that the rubber band allows: 100 too far in a view
        // of 300 leaves about 46.
        position = Along(axis, wanted);
        const float back = Overshoot(axis);
        position += back - (isElastic ? RubberBand(back, Along(axis, ViewRect().Size())) : 0);
    }
}

void ScrollRect::OnEndDrag(const PointerEvent& event)
{
    if (mDraggingPointer == event.pointerId)
        mDraggingPointer.reset();
}

void ScrollRect::OnWheel(const PointerEvent& event)
{
    // As an axis, vertical is 1 or 0, so a list that scrolls both ways turns the wheel into
    // vertical movement.
    if (Content() && (vertical || horizontal))
        MoveWithinEnds(vertical, event.wheel * (vertical ? -wheelStep : wheelStep));
}

void ScrollRect::LateUpdate()
{
    const float seconds = Clock::UnscaledDeltaTime();
    if (!Content() || seconds <= 0)
        return;

    if (mDraggingPointer)
    {
        // Smoothed, since pointers do not report in step with the frames.
        const Vector2 speed = (mContent->anchoredPosition - mLastPosition) * (1 / seconds);
        // At 60 frames a second, each frame takes over a third of the newly measured speed.
        mVelocity = Lerp(mVelocity, speed, std::min(seconds * 20, 1.0f));
    }
    else
        for (const int axis : {0, 1})
            if (Scrolls(axis))
                Glide(axis, seconds);

    // Compares with the last frame, so it notices a move whatever caused it. The new position is
    // stored before the listeners run.
    if (std::exchange(mLastPosition, mContent->anchoredPosition) != mContent->anchoredPosition)
        onValueChanged.Invoke(NormalizedPosition());
}

void ScrollRect::Glide(int axis, float seconds)
{
    float& position = Along(axis, mContent->anchoredPosition);
    float& velocity = Along(axis, mVelocity);
    // The power makes the loss independent of the frame rate: two frames of half a second leave as
    // much speed as one of a second.
    velocity *= std::pow(decelerationRate, seconds);
    // The decay alone would never reach zero, and the content would creep on.
    if (std::abs(velocity) < RestingSpeed)
        velocity = 0;
    position += velocity * seconds;

    const float back = Overshoot(axis);
    if (std::abs(back) < 0.001f)
        return;
    // At 60 frames a second, about 0.79 of the overshoot is left after each frame, and 0.63 of the
    // speed. Within half a unit, or when not elastic, nothing is left: the content lands on its
    // end and stops.
    const float left = isElastic && std::abs(back) > 0.5f ? std::exp(-SpringRate * seconds) : 0;
    position += back * (1 - left);
    velocity *= left * left;
}

} // namespace brigade
