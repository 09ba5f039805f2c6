/*
 * Evaluates a quadratic curve in its object's space, carries the results into the scene, and
 * swings the curve's end with each update.
 */
#include "authoring/BezierCurve.h"

#include "authoring/Bezier.h"
#include "platform/FrameLoop.h"

namespace brigade
{

Vector3 BezierCurve::GetPoint(float t) const
{
    return GetTransform().TransformPoint(Bezier::GetPoint(points.at(0), points.at(1), points.at(2), t));
}

Vector3 BezierCurve::GetVelocity(float t) const
{
    const Vector3 local = Bezier::GetFirstDerivative(points.at(0), points.at(1), points.at(2), t);
    // TransformPoint also adds the object's position; taking it off leaves the velocity turned and
    // scaled only.
    return GetTransform().TransformPoint(local) - GetTransform().Position();
}

Vector3 BezierCurve::GetDirection(float t) const
{
    return Normalized(GetVelocity(t));
}

void BezierCurve::Describe(Fields& fields)
{
    fields("points", points);
    fields("inverse", inverse);
}

void BezierCurve::Update()
{
    // An unfinished curve stays still here, whereas the getters throw.
    if (points.size() < 3)
        return;

    float& end = points[2].x;
    end += static_cast<float>(FrameLoop::FixedDeltaTime * inverse);
    // The end turns back only once it is past 0 or 5, so it may overshoot by a step.
    if (end > 5 || end < 0)
        inverse = -inverse;
    // The middle point follows the end: an end at 4 puts it at x = 2, y = 3.1.
    points[1].x = end * 0.5F;
    points[1].y = points[1].x * 1.5F + 0.1F;
}

} // namespace brigade
