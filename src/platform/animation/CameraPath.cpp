/*
 * Moves a transform along a smooth curve through the points. Play starts the progress, LateUpdate
 * raises it by the time gone by and places whatever Evaluate yields, and Pause merely keeps
 * LateUpdate from doing so.
 */
#include "platform/animation/CameraPath.h"

#include "core/Clock.h"
#include "platform/render/Camera.h"
#include "platform/scene/Fields.h"
#include "platform/scene/VectorMath.h"

#include <algorithm>

namespace brigade
{

// Converts there and back, so the fields can either read or change the degrees.
void CameraPath::Point::Describe(Fields& fields)
{
    Vector3 degrees = ToEuler(rotation);
    fields("position", position);
    fields("rotation", degrees);
    rotation = FromEuler(degrees);
}

void CameraPath::Play(float seconds)
{
    // Clears the progress and a pause left from before, which would otherwise hold up the new run.
    Stop();
    mSeconds = seconds;
    mIsUnderWay = true;
}

void CameraPath::Stop()
{
    mProgress = 0;
    mIsUnderWay = mIsPaused = false;
}

CameraPath::Point CameraPath::Evaluate(float progress) const
{
    const int last = static_cast<int>(points.size()) - 1;
    // With 5 points a progress of 0.625 gives 2.5: halfway from point 2 to point 3. The neighbours
    // beyond either end are clamped to the end point itself.
    const float along = std::clamp(progress, 0.0f, 1.0f) * static_cast<float>(last);
    const int index = static_cast<int>(along);
    const float t = along - static_cast<float>(index);
    const auto at = [&](int offset) -> const Point& { return points[std::clamp(index + offset, 0, last)]; };

    // Catmull-Rom
    const Vector3 rise = at(1).position - at(0).position;
    const Vector3 leaving = (at(1).position - at(-1).position) * 0.5f;
    const Vector3 arriving = (at(2).position - at(0).position) * 0.5f;
    // At t = 0 only the first point remains and at t = 1 only the second, so the curve passes
    // through both; the two slopes shape what lies between.
    const Vector3 position = at(0).position + rise * (t * t * (3 - 2 * t)) + leaving * (t * (1 - t) * (1 - t)) -
                             arriving * (t * t * (1 - t));
    return {position, Lerp(at(0).rotation, at(1).rotation, t)};
}

void CameraPath::Describe(Fields& fields)
{
    fields("points", points);
    fields("target", target);
}

void CameraPath::LateUpdate()
{
    if (!IsPlaying())
        return;
    // A duration of 0 or less arrives at once. The run ends before the placing below, which still
    // happens, so the last point is reached exactly.
    mProgress = mSeconds > 0 ? std::min(1.0f, mProgress + Clock::DeltaTime() / mSeconds) : 1;
    mIsUnderWay = mProgress < 1;

    const Component* const carried = target ? static_cast<Component*>(target.Get()) : Camera::Main();
    if (!carried || points.empty())
        return;
    const Point point = Evaluate(mProgress);
    carried->GetTransform().SetPosition(point.position);
    carried->GetTransform().SetRotation(point.rotation);
}

} // namespace brigade
