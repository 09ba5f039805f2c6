#pragma once

#include "authoring/AuthoringComponent.h"
#include "battle/map/movers/MoveTypes.h"

namespace brigade
{

/// How the handles of a control point follow each other.
enum class BezierControlPointMode : int
{
    Free,
    Aligned,
    Mirrored
};

/// One path of a mover: n lines through n + 1 points, or n cubic curves through 3n + 1. Whatever needs points that are
/// not there, or a spline type that does not exist, throws std::out_of_range.
class MapDataBezierSpline final : public AuthoringComponent
{
public:
    /// In the object's space.
    const std::vector<Vector3>& Points() const { return mPoints; }
    int ControlPointCount() const { return static_cast<int>(mPoints.size()); }
    Vector3 GetControlPoint(int index) const { return mPoints.at(index); }
    void SetControlPoint(int index, Vector3 point) { mPoints.at(index) = point; }
    Vector3 GetControlPointWorldSpace(int index) const { return GetTransform().TransformPoint(mPoints.at(index)); }

    bool EnableMove() const { return mEnableMove; }
    void SetEnableMove(bool enable) { mEnableMove = enable; }
    /// In whole degrees.
    int SelfRotation() const { return mSelfRotation; }
    void SetSelfRotation(int degrees) { mSelfRotation = degrees; }
    SplineType GetSplineType() const { return mType; }
    /// Leaving Line, it appends points until they make whole curves. The lengths stay as they are.
    void SetSplineType(SplineType type);

    // In the scene, and always as cubic curves, from t = 0 to 1 over all of them.

    Vector3 GetPoint(float t) const;
    Vector3 GetVelocity(float t) const;
    Vector3 GetDirection(float t) const;
    /// Towards the next control point, or from the one before the last; true only for an object at the origin,
    /// unturned.
    Vector3 GetDirection(int index) const;
    /// The number of cubic curves.
    int CurveCount() const { return (ControlPointCount() - 1) / 3; }
    /// The number of segments of its own type.
    int GetCurveCount() const { return IsLine() ? ControlPointCount() - 1 : CurveCount(); }

    /// Append a segment along X, of the spline's type or of the named one.
    void AddCurve() { IsLine() ? AddLine() : AddBezier(); }
    void AddLine() { AddSegment(1); }
    void AddBezier() { AddSegment(3); }

    /// One for each segment, as last calculated.
    const std::vector<float>& PathLengths() const { return mLengths; }
    void CalculateLength() { IsLine() ? CalcuLineLength() : CalcuBezierLength(); }
    void CalcuLineLength();
    /// Sums 100 chords for each whole curve.
    void CalcuBezierLength();

    void Reset() override;
    void OnValidate() override { CalculateLength(); }

private:
    /// A cubic curve by its first point, and a place on it.
    struct Place
    {
        int first;
        float t;
    };

    void Describe(Fields& fields) override;
    bool IsLine() const;
    Place PlaceOf(float t) const;
    void AppendPoint();
    void AddSegment(int points);

    std::vector<Vector3> mPoints;
    SplineType mType = SplineType::Line;
    bool mEnableMove = true;
    int mSelfRotation = 0;
    std::vector<float> mLengths;
};

} // namespace brigade
