#pragma once

#include "fixedpoint/FPLine.h"

namespace brigade
{

/// The segment from a to b. Its parameter d runs from 0 at a to 1 at b.
struct FPLineSegment
{
    FPVector a;
    FPVector b;

    constexpr FPLineSegment() = default;
    constexpr FPLineSegment(FPVector start, FPVector end) : a(start), b(end) {}
    /// From the line's point to the one at distance d.
    FPLineSegment(FPLine line, FP d) : a(line.pos), b(line.GetPoint(d)) {}
    std::string ToString() const;

    /// Extrapolates for d outside [0, 1].
    constexpr FPVector GetPoint(FP d) const { return (1 - d) * a + d * b; }
    constexpr FPVector CenterPoint() const { return (a + b) * FP::Half; }
    FPVector Dir() const { return (b - a).Normalized(); }
    FPLine ToLine() const { return {a, Dir()}; }
    FP Length() const { return FPVector::Distance(a, b); }
    constexpr FP LengthSq() const { return FPVector::DistanceSq(a, b); }
    constexpr void Reverse() { FPMath::Swap(a, b); }
    constexpr void Translate(FPVector offset) { *this = {a + offset, b + offset}; }
    /// The end that lies furthest in a direction.
    constexpr FPVector ExtremePoint(FPVector direction) const { return direction.Dot(b - a) < 0 ? a : b; }
    /// The range that the segment covers along a direction.
    void ProjectToAxis(FPVector direction, FP& outMin, FP& outMax) const;

    /// Whether both have the same ends, in either order.
    constexpr bool Equals(FPLineSegment other) const
    {
        return (a == other.a && b == other.b) || (a == other.b && b == other.a);
    }
    /// The threshold is the square of the distance that still counts.
    bool Contains(FPVector point, FP distanceThreshold) const;
    bool Contains(FPLineSegment other, FP distanceThreshold) const;

    // The closest point of this segment to something, and its parameter d; d2 is the parameter on the other.

    FPVector ClosestPoint(FPVector point, FP& d) const;
    FPVector ClosestPoint(FPVector point) const;
    FPVector ClosestPoint(FPLine other, FP& d, FP& d2) const;
    FPVector ClosestPoint(FPLineSegment other, FP& d, FP& d2) const;

    FP Distance(FPVector point, FP& d) const;
    FP Distance(FPVector point) const;
    FP Distance(FPLine other, FP& d, FP& d2) const;
    FP Distance(FPLineSegment other, FP& d, FP& d2) const;
    FP Distance(FPPlane plane) const;

    /// Whether the two come within 0.001 of each other.
    bool Intersects(FPLineSegment other) const;
    bool Intersects(FPPlane plane) const;
    bool Intersects(FPPlane plane, FP& d) const;
    bool Intersects(FPTriangle triangle, FP& d, FPVector& intersectionPoint) const;
};

} // namespace brigade
