#pragma once

#include "fixedpoint/FPVector.h"

namespace brigade
{

struct FPLineSegment;
struct FPPlane;
struct FPTriangle;

/// An infinite line through a point along a direction.
///
/// The direction should be a unit vector. GetPoint, and each method that calls it, normalises it, but a distance along
/// the line is measured before that.
struct FPLine
{
    FPVector pos;
    FPVector dir;

    constexpr FPLine() = default;
    constexpr FPLine(FPVector position, FPVector direction) : pos(position), dir(direction) {}
    explicit FPLine(FPLineSegment segment);
    std::string ToString() const;

    /// The point at this distance from pos, after normalising the direction.
    FPVector GetPoint(FP distance);
    constexpr void Translate(FPVector offset) { pos += offset; }
    FPLineSegment ToLineSegment(FP d);
    FPLineSegment ToLineSegment(FP dStart, FP dEnd);
    /// The whole range, unless the line is perpendicular to the direction and projects to one point.
    void ProjectToAxis(FPVector direction, FP& outMin, FP& outMax) const;

    /// Whether the point lies within about 0.03 of the line.
    bool Contains(FPVector point);
    bool Contains(FPLineSegment segment);
    /// Whether both are the same line, in either direction.
    bool Equals(FPLine other);

    // The point of this line that is nearest to something, and its distance d from pos; d2 is the same on the other.

    FPVector ClosestPoint(FPVector targetPoint, FP& d);
    FPVector ClosestPoint(FPVector targetPoint);
    FPVector ClosestPoint(FPLine other, FP& d, FP& d2) const;
    FPVector ClosestPoint(FPLineSegment other, FP& d, FP& d2);
    /// U and V say where on the triangle the other point lies.
    FPVector ClosestPoint(FPTriangle triangle, FP& outU, FP& outV, FP& outD);
    /// For the lines through two points each: d and d2 are 0 at the start and 1 at the end. Parallel lines give d = -1.
    static FPVector ClosestPointLineLine(FPVector start0, FPVector end0, FPVector start1, FPVector end1, FP& d, FP& d2);

    FP Distance(FPVector point, FP& d);
    FP Distance(FPLine other, FP& d, FP& d2) const;
    FP Distance(FPLine other, FP& d) const;
    FP Distance(FPLine other) const;
    FP Distance(FPLineSegment other, FP& d, FP& d2);
    FP Distance(FPLineSegment other, FP& d);
    FP Distance(FPLineSegment other);

    bool Intersects(FPTriangle triangle, FP& d, FPVector& intersectionPoint) const;
    bool Intersects(FPPlane plane, FP& d) const;
};

} // namespace brigade
