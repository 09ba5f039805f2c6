/*
 * Evaluates and measures a path stored as one list of control points in the object's space.
 * Positions and velocities go through PlaceOf, which picks four points and a local parameter, and
 * then through the transform into the scene. Neighbouring curves share an end point, which is why
 * curves start at every third index. The lengths are a cache that is recalculated separately.
 */
#include "authoring/MapDataBezierSpline.h"

#include "authoring/Bezier.h"

#include <stdexcept>

namespace brigade
{

void MapDataBezierSpline::Describe(Fields& fields)
{
    fields("points", mPoints);
    fields("SplineType", mType);
    fields("enableMove", mEnableMove);
    fields("selfRotation", mSelfRotation);
    fields("PathLengths", mLengths);
}

void MapDataBezierSpline::Reset()
{
    mPoints = {{1, 0, 0}, {2, 0, 0}};
    mType = SplineType::Line;
}

bool MapDataBezierSpline::IsLine() const
{
    if (mType != SplineType::Line && mType != SplineType::Bezier)
        throw std::out_of_range("SplineType");
    return mType == SplineType::Line;
}

void MapDataBezierSpline::SetSplineType(SplineType type)
{
    // Whole curves need 3n + 1 points: 2 points grow to 4, and 5 grow to 7. An empty path throws
    // in AppendPoint, having no last point to extend.
    if (type != mType && mType == SplineType::Line)
        while ((ControlPointCount() - 1) % 3 != 0)
            AppendPoint();
    mType = type;
}

MapDataBezierSpline::Place MapDataBezierSpline::PlaceOf(float t) const
{
    if (CurveCount() < 1)
        throw std::out_of_range("a cubic curve needs four points");
    // The end is handled apart, as the last four points at their local end.
    if (t >= 1)
        return {ControlPointCount() - 4, 1};

    // With 7 points there are 2 curves, so t = 0.75 gives 1.5 along, hence curve 1, first point 3
    // and local t 0.5. A t below 0 counts as 0, and the min keeps rounding just under 1 from
    // choosing a curve past the last.
    const float along = t > 0 ? t * static_cast<float>(CurveCount()) : 0;
    const int curve = std::min(static_cast<int>(along), CurveCount() - 1);
    return {3 * curve, along - static_cast<float>(curve)};
}

Vector3 MapDataBezierSpline::GetPoint(float t) const
{
    const Place place = PlaceOf(t);
    const Vector3* const p = &mPoints[place.first];
    return GetTransform().TransformPoint(Bezier::GetPoint(p[0], p[1], p[2], p[3], place.t));
}

Vector3 MapDataBezierSpline::GetVelocity(float t) const
{
    const Place place = PlaceOf(t);
    const Vector3* const p = &mPoints[place.first];
    const Vector3 local = Bezier::GetFirstDerivative(p[0], p[1], p[2], p[3], place.t);
    // Subtracting the position cancels the translation that TransformPoint adds, leaving the
    // derivative turned and scaled.
    return GetTransform().TransformPoint(local) - GetTransform().Position();
}

Vector3 MapDataBezierSpline::GetDirection(float t) const
{
    return Normalized(GetVelocity(t));
}

Vector3 MapDataBezierSpline::GetDirection(int index) const
{
    const int from = index == ControlPointCount() - 1 ? index - 1 : index;
    const Transform& transform = GetTransform();
    return Normalized(
        transform.InverseTransformPoint(mPoints.at(from + 1) - transform.InverseTransformPoint(mPoints.at(from))));
}

void MapDataBezierSpline::AppendPoint()
{
    mPoints.push_back(GetControlPoint(ControlPointCount() - 1) + Vector3{1, 0, 0});
}

void MapDataBezierSpline::AddSegment(int points)
{
    for (int i = 0; i < points; ++i)
        AppendPoint();
    // Measured once, after the last point is in, since a cubic segment is incomplete until then.
    CalculateLength();
}

void MapDataBezierSpline::CalcuLineLength()
{
    mLengths.clear();
    // Measured between untransformed points, so the object's scale does not enter. Fewer than two
    // points give no lengths.
    for (size_t i = 1; i < mPoints.size(); ++i)
        mLengths.push_back(Length(mPoints[i] - mPoints[i - 1]));
}

void MapDataBezierSpline::CalcuBezierLength()
{
    mLengths.clear();
    // Points beyond the last whole curve are left out: 8 points give curves at 0 and 3 only.
    for (size_t i = 0; i + 3 < mPoints.size(); i += 3)
    {
        const auto samples = SimpleBezier::GetPath(100, mPoints[i], mPoints[i + 1], mPoints[i + 2], mPoints[i + 3]);
        float& length = mLengths.emplace_back();
        for (size_t k = 1; k < samples.size(); ++k)
            length += Length(samples[k] - samples[k - 1]);
    }
}

} // namespace brigade
