#pragma once

#include "fixedpoint/FPVector.h"

#include <span>

namespace brigade
{

struct FPLine;
struct FPLineSegment;
struct FPTriangle;

/// All points x with normal · x = d. The positive side is where the normal points to.
///
/// Every constructor but the plain one normalises the normal.
struct FPPlane
{
    FPVector normal;
    FP d;

    constexpr FPPlane() = default;
    constexpr FPPlane(FPVector planeNormal, FP distance) : normal(planeNormal), d(distance) {}
    /// Through three points, which run counter-clockwise when seen from the positive side.
    FPPlane(FPVector v1, FPVector v2, FPVector v3) { Set(v1, v2, v3); }
    FPPlane(FPVector point, FPVector normal_) { Set(point, normal_); }
    /// Through a line, with the normal as near to the given one as it goes.
    FPPlane(FPLine line, FPVector normal_);
    FPPlane(FPLineSegment segment, FPVector normal_);
    void Set(FPVector v1, FPVector v2, FPVector v3);
    void Set(FPVector point, FPVector normal_);
    std::string ToString() const;

    /// Whether both are the same plane with the same positive side.
    constexpr bool Equals(FPPlane other) const { return normal == other.normal && FPMath::EqualAbs(d, other.d); }
    /// Whether both are the same plane.
    constexpr bool SetEquals(FPPlane other) const
    {
        return Equals(other) || (normal == -other.normal && FPMath::EqualAbs(d, -other.d));
    }
    /// Whether the normals are equal; opposite ones do not count.
    constexpr bool IsParallel(FPPlane other) const { return normal == other.normal; }
    /// The cosine of the angle between the planes.
    constexpr FP DihedralAngle(FPPlane other) const { return normal.Dot(other.normal); }
    constexpr void ReverseNormal() { *this = {-normal, -d}; }
    constexpr void Translate(FPVector offset) { d += normal.Dot(offset); }

    /// Negative on the negative side. A thing on both sides is at distance 0.
    constexpr FP SignedDistance(FPVector point) const { return normal.Dot(point) - d; }
    FP SignedDistance(FPLine line) const;
    FP SignedDistance(FPLineSegment segment) const;
    FP SignedDistance(FPTriangle triangle) const;
    constexpr FP Distance(FPVector point) const { return FPMath::Abs(SignedDistance(point)); }
    FP Distance(FPLineSegment segment) const;
    constexpr bool IsOnPositiveSide(FPVector point) const { return SignedDistance(point) >= 0; }
    constexpr bool IsInPositiveDirection(FPVector directionVector) const { return normal.Dot(directionVector) >= 0; }
    constexpr bool AreOnSameSide(FPVector p1, FPVector p2) const
    {
        return SignedDistance(p1) * SignedDistance(p2) >= 0;
    }
    /// 1 for a triangle on the positive side, -1 on the negative side, 0 across the plane.
    int ExamineSide(FPTriangle triangle) const;

    /// Whether the thing lies in the plane, give or take 0.001.
    constexpr bool Contains(FPVector point) const { return Distance(point) <= FP::EN3; }
    bool Contains(FPLine line) const;
    bool Contains(FPLineSegment segment) const;
    bool Contains(FPTriangle triangle) const;
    constexpr bool PassesThroughOrigin() const { return Contains(FPVector::Zero); }

    constexpr FPVector Project(FPVector point) const { return point - normal * SignedDistance(point); }
    FPLineSegment Project(FPLineSegment segment) const;
    FPTriangle Project(FPTriangle triangle) const;
    /// nonDegenerate is false for a line that becomes a point.
    FPLine Project(FPLine line, bool& nonDegenerate) const;
    constexpr FPVector ClosestPoint(FPVector point) const { return Project(point); }
    /// Where the line through the segment meets the plane, even beyond its ends; for a parallel one, one of its ends.
    FPVector ClosestPoint(FPLineSegment segment) const;
    FPVector Mirror(FPVector point) const;
    FPVector Refract(FPVector vec, FP negativeSideRefractionIndex, FP positiveSideRefractionIndex) const
    {
        return vec.Refract(normal, negativeSideRefractionIndex, positiveSideRefractionIndex);
    }

    /// The point nearest to the origin.
    constexpr FPVector PointOnPlane() const { return normal * d; }
    /// The point that lies u and v away from PointOnPlane, along two directions of the plane.
    FPVector Point(FP u, FP v) const;
    /// The same, starting from where the origin falls onto the plane.
    FPVector Point(FP u, FP v, FPVector referenceOrigin) const;

    /// For a line, outD is the distance along its direction; for a segment, the parameter from 0 to 1.
    bool Intersects(FPLine line, FP& outD) const;
    bool Intersects(FPLineSegment segment, FP& outD) const;
    bool Intersects(FPTriangle triangle) const;
    /// The line where two planes meet; equal planes meet in one of their lines.
    bool Intersects(FPPlane other, FPLine& outLine) const;
    /// The point where three planes meet; when two of them are equal, also the line where they meet the third.
    bool Intersects(FPPlane plane1, FPPlane plane2, FPLine& outLine, FPVector& outPoint) const;

    /// Whether part of the segment from a to b lies on the positive side.
    bool Clip(FPVector a, FPVector b) const;
    bool Clip(FPLineSegment segment) const;
    /// The number of triangles that the triangle's part on the positive side splits into.
    int Clip(FPTriangle triangle) const;

    /// As in FPLine.
    static FPVector ClosestPointLineLine(FPVector start0, FPVector end0, FPVector start1, FPVector end1, FP& outD,
                                         FP& outD2);
    /// (v[m] - v[n]) · (v[o] - v[p])
    static constexpr FP Dmnop(std::span<const FPVector> v, int m, int n, int o, int p)
    {
        return FPVector::Dot(v[m] - v[n], v[o] - v[p]);
    }
    /// Whether a line intersects a plane, and if so, at which parameter.
    static bool IntersectLinePlane(FPVector planeNormal, FP planeD, FPVector linePos, FPVector lineDir, FP& outT);
};

} // namespace brigade
