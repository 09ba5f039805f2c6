/*
 * Measures, projects and intersects points, lines, segments and triangles against a plane given by
 * a normal and a distance d. Nearly everything rests on the dot product with the normal, which
 * gives a height that is compared with d. Lines and segments go through IntersectLinePlane, and
 * the meeting of several planes through Solve, a system of three linear equations. The distances
 * are true lengths just when the normal has length 1, which both forms of Set see to.
 */
#include "fixedpoint/FPPlane.h"

#include "fixedpoint/FPLineSegment.h"
#include "fixedpoint/FPMatrix.h"
#include "fixedpoint/FPTriangle.h"

#include <algorithm>

namespace brigade
{

namespace
{

/// The distance of something that covers the range from min to max along the plane's normal.
template <class Thing>
FP SignedDistanceOf(const Thing& thing, FPPlane plane)
{
    FP min, max;
    thing.ProjectToAxis(plane.normal, min, max);
    // Turns heights along the normal into signed distances from the plane.
    min -= plane.d;
    max -= plane.d;
    // Ends with different signs, or one end at 0, mean that the thing crosses or touches the
    // plane.
    if (min * max <= 0)
        return 0;
    // Gives the nearer end with its sign: the range 2 to 5 gives 2, and -5 to -2 gives -2.
    return FPMath::Abs(min) < FPMath::Abs(max) ? min : max;
}

/// The point at these distances along three normals.
std::optional<FPVector> Solve(FPVector n1, FPVector n2, FPVector n3, FPVector distances)
{
    // Each row states one plane equation, normal · x = distance. Normals that are nearly dependent
    // leave a pivot too small, and the result is empty.
    return FPMatrix{n1.X, n1.Y, n1.Z, n2.X, n2.Y, n2.Z, n3.X, n3.Y, n3.Z}.SolveAxb(distances);
}

} // namespace

FPPlane::FPPlane(FPLine line, FPVector normal_)
{
    // Taking away the part along the line leaves a normal perpendicular to it, so the whole line
    // lies in the plane. normal_ must not run along the line, since no direction would be left.
    Set(line.pos, normal_ - FPVector::ProjectToNorm(normal_, line.dir));
}

FPPlane::FPPlane(FPLineSegment segment, FPVector normal_)
{
    Set(segment.a, FPVector::ProjectOnPlane(normal_, segment.b - segment.a));
}

void FPPlane::Set(FPVector v1, FPVector v2, FPVector v3)
{
    // The order of the points decides the positive side: (0, 0, 0), (1, 0, 0), (0, 1, 0) give a
    // normal along +Z, and swapping two points reverses it. Points on one line have no usable
    // cross product.
    Set(v1, FPVector::Cross(v2 - v1, v3 - v1));
}

void FPPlane::Set(FPVector point, FPVector normal_)
{
    normal = normal_.Normalized();
    // Must use the normalised normal: for normal_ (0, 2, 0) and the point (0, 3, 0), d is 3 and
    // not 6.
    d = point.Dot(normal);
}

std::string FPPlane::ToString() const
{
    return "Plane:[normal:" + normal.ToString() + ", d:" + d.ToString() + "]";
}

FP FPPlane::SignedDistance(FPLine line) const
{
    return SignedDistanceOf(line, *this);
}

FP FPPlane::SignedDistance(FPLineSegment segment) const
{
    return SignedDistanceOf(segment, *this);
}

FP FPPlane::SignedDistance(FPTriangle triangle) const
{
    return SignedDistanceOf(triangle, *this);
}

FP FPPlane::Distance(FPLineSegment segment) const
{
    return segment.Distance(*this);
}

int FPPlane::ExamineSide(FPTriangle triangle) const
{
    const FP a = SignedDistance(triangle.a), b = SignedDistance(triangle.b), c = SignedDistance(triangle.c);
    // The positive side is asked first, so a triangle within FP::EN4 of the plane at all corners
    // gives 1, not 0 or -1.
    if (std::min({a, b, c}) >= -FP::EN4)
        return 1;
    return std::max({a, b, c}) <= FP::EN4 ? -1 : 0;
}

bool FPPlane::Contains(FPLine line) const
{
    return Contains(line.pos) && line.dir.IsPerpendicular(normal);
}

bool FPPlane::Contains(FPLineSegment segment) const
{
    return Contains(segment.a) && Contains(segment.b);
}

bool FPPlane::Contains(FPTriangle triangle) const
{
    return Contains(triangle.a) && Contains(triangle.b) && Contains(triangle.c);
}

FPLineSegment FPPlane::Project(FPLineSegment segment) const
{
    return {Project(segment.a), Project(segment.b)};
}

FPTriangle FPPlane::Project(FPTriangle triangle) const
{
    return {Project(triangle.a), Project(triangle.b), Project(triangle.c)};
}

FPLine FPPlane::Project(FPLine line, bool& nonDegenerate) const
{
    // Without its part along the normal, the direction runs in the plane. It gets shorter the
    // steeper the line stands, and nothing is left of a perpendicular one.
    const FPVector direction = line.dir - FPVector::ProjectToNorm(line.dir, normal);
    nonDegenerate = direction.Magnitude() > 0;
    return {Project(line.pos), direction};
}

FPVector FPPlane::ClosestPoint(FPLineSegment segment) const
{
    const FP a = normal.Dot(segment.a), b = normal.Dot(segment.b);
    // The heights change evenly along the segment, so the place is (d - a) / (b - a): for heights
    // 1 and 3 and d = 4 it is 1.5, beyond the end b. Equal heights would divide by zero and are
    // kept out.
    if (!FPMath::EqualAbs(b - a, 0))
        return Project(segment.GetPoint((d - a) / (b - a)));
    return Project(FPMath::Abs(a) < FPMath::Abs(b) ? segment.a : segment.b);
}

FPVector FPPlane::Mirror(FPVector point) const
{
    const FPVector unitNormal = normal.Normalized();
    // Going back by the signed distance once would reach the plane; twice reaches the other side,
    // so a point at distance 3 ends up at -3.
    return point - unitNormal * (2 * (point.Dot(unitNormal) - d));
}

FPVector FPPlane::Point(FP u, FP v) const
{
    return PointOnPlane() + normal.Perpendicular() * u + normal.AnotherPerpendicular() * v;
}

FPVector FPPlane::Point(FP u, FP v, FPVector referenceOrigin) const
{
    return Project(referenceOrigin) + normal.Perpendicular() * u + normal.AnotherPerpendicular() * v;
}

bool FPPlane::Intersects(FPLine line, FP& outD) const
{
    return IntersectLinePlane(normal, d, line.pos, line.dir, outD);
}

bool FPPlane::Intersects(FPLineSegment segment, FP& outD) const
{
    FP distance;
    const FP length = segment.Length();
    const bool meets = IntersectLinePlane(normal, d, segment.a, segment.Dir(), distance);
    // Turns a length into a fraction of the segment. It is written even when the result is false:
    // a hit 6 along a segment of length 4 leaves 1.5, so callers must look at the return value
    // first.
    outD = distance / length;
    return meets && distance >= 0 && distance <= length;
}

bool FPPlane::Intersects(FPTriangle triangle) const
{
    const FP a = SignedDistance(triangle.a);
    // If neither b nor c is opposite to a, all three corners are on one side. An edge from b to c
    // therefore needs no test of its own. Touching counts as meeting.
    return a * SignedDistance(triangle.b) <= 0 || a * SignedDistance(triangle.c) <= 0;
}

bool FPPlane::Intersects(FPPlane other, FPLine& outLine) const
{
    const FPVector direction = normal.Perpendicular(other.normal);
    // Two planes fix just a line, so a third one, through the origin and across that line, picks a
    // single point on it. The planes x = 2 and y = 3 give the point (2, 3, 0).
    if (const auto point = Solve(normal, other.normal, direction, {d, other.d, 0}))
    {
        outLine = {*point, direction.Normalized()};
        return true;
    }
    // Here the planes are parallel or nearly so. Opposite normals describe the same plane when the
    // distances are opposite too: up with 2 equals down with -2.
    const FP cosine = DihedralAngle(other);
    if ((cosine > 0 && FPMath::EqualAbs(d, other.d)) || (cosine < 0 && FPMath::EqualAbs(d, -other.d)))
    {
        outLine = {PointOnPlane(), other.normal.Perpendicular()};
        return true;
    }
    outLine = {};
    return false;
}

bool FPPlane::Intersects(FPPlane plane1, FPPlane plane2, FPLine& outLine, FPVector& outPoint) const
{
    outLine = {};
    outPoint = {};

    // Two planes that face the same way have no common point, or a whole line of them.
    if (normal == plane1.normal || normal == plane2.normal)
    {
        if (!FPMath::EqualAbs(d, plane1.d) && !FPMath::EqualAbs(d, plane2.d))
            return false;
        if (!plane1.Intersects(plane2, outLine))
            return false;
        outPoint = outLine.GetPoint(0);
        return true;
    }
    if (plane1.normal == plane2.normal)
    {
        if (!FPMath::EqualAbs(plane1.d, plane2.d) || !Intersects(plane1, outLine))
            return false;
        outPoint = outLine.GetPoint(0);
        return true;
    }

    // Three different normals. outLine keeps the empty value from above, whatever the outcome.
    const auto point = Solve(normal, plane1.normal, plane2.normal, {d, plane1.d, plane2.d});
    // Zero can also be a real meeting point, so the return value alone tells whether there is one.
    outPoint = point.value_or(FPVector::Zero);
    return point.has_value();
}

bool FPPlane::Clip(FPVector a, FPVector b) const
{
    FP t;
    // The direction is the full way from a to b, so t is a fraction of it. A crossing strictly
    // between the ends puts one end on each side, and so part of the segment on the positive one.
    if (IntersectLinePlane(normal, d, a, b - a, t) && t > 0 && t < 1)
        return true;
    return SignedDistance(a) > 0;
}

bool FPPlane::Clip(FPLineSegment segment) const
{
    return Clip(segment.a, segment.b);
}

int FPPlane::Clip(FPTriangle triangle) const
{
    const int inside = IsOnPositiveSide(triangle.a) + IsOnPositiveSide(triangle.b) + IsOnPositiveSide(triangle.c);
    // Two corners on the positive side leave a quadrilateral, hence 2 triangles; one corner leaves
    // a single triangle, three the whole one, and none nothing.
    return inside == 3 ? 1 : inside;
}

FPVector FPPlane::ClosestPointLineLine(FPVector start0, FPVector end0, FPVector start1, FPVector end1, FP& outD,
                                       FP& outD2)
{
    return FPLine::ClosestPointLineLine(start0, end0, start1, end1, outD, outD2);
}

bool FPPlane::IntersectLinePlane(FPVector planeNormal, FP planeD, FPVector linePos, FPVector lineDir, FP& outT)
{
    // Puts pos + t * dir into the plane equation: t = (d - height) / slope. With d = 5, height 1
    // and slope 2, t is 2. It counts in lengths of lineDir, so a unit direction gives a distance
    // and a full segment a fraction.
    const FP slope = planeNormal.Dot(lineDir);
    const FP height = planeNormal.Dot(linePos);
    if (FPMath::EqualAbs(slope, 0))
    {
        // A parallel line meets the plane everywhere or nowhere; if it lies in the plane, its
        // start stands for all points.
        outT = 0;
        return FPMath::EqualAbs(height, planeD);
    }
    outT = (planeD - height) / slope;
    return true;
}

} // namespace brigade
