/*
 * Answers nearest-point, distance and containment queries for an infinite line in fixed-point
 * arithmetic. Queries against a point use its dot product with the direction, while those against
 * a line or segment go through ClosestPointLineLine, which solves for both parameters. The
 * Distance overloads measure from the matching ClosestPoint, and the shorter ones just drop
 * parameters. GetPoint rewrites dir, so the methods that reach it on this line are not const.
 */
#include "fixedpoint/FPLine.h"

#include "fixedpoint/FPLineSegment.h"
#include "fixedpoint/FPPlane.h"
#include "fixedpoint/FPTriangle.h"

namespace brigade
{

FPLine::FPLine(FPLineSegment segment) : pos(segment.a), dir(segment.Dir())
{
}

std::string FPLine::ToString() const
{
    return "Line:[" + pos.ToString() + "," + dir.ToString() + "]";
}

FPVector FPLine::GetPoint(FP distance)
{
    // Changes the stored direction, not a copy, so later calls on this line see the normalised
    // vector.
    dir.Normalize();
    return pos + dir * distance;
}

FPLineSegment FPLine::ToLineSegment(FP d)
{
    return {pos, GetPoint(d)};
}

FPLineSegment FPLine::ToLineSegment(FP dStart, FP dEnd)
{
    const FPVector start = GetPoint(dStart);
    return {start, GetPoint(dEnd)};
}

void FPLine::ProjectToAxis(FPVector direction, FP& outMin, FP& outMax) const
{
    // Points along the line share one dot product with the axis only when the two are at right
    // angles; pos can then stand for them all.
    const bool meetsInOnePlace = dir.IsPerpendicular(direction);
    outMin = meetsInOnePlace ? direction.Dot(pos) : -FPMath::Infinity;
    outMax = meetsInOnePlace ? outMin : FPMath::Infinity;
}

bool FPLine::Contains(FPVector point)
{
    return FPVector::DistanceSq(ClosestPoint(point), point) <= FP::EN3;
}

bool FPLine::Contains(FPLineSegment segment)
{
    // Between the ends the distance from the line never exceeds that of the further end, so
    // testing both ends is enough.
    return Contains(segment.a) && Contains(segment.b);
}

bool FPLine::Equals(FPLine other)
{
    // Unit vectors along one line have a dot product of 1 or -1, hence the Abs.
    return Contains(other.pos) && FPMath::EqualAbs(FPMath::Abs(dir.Dot(other.dir)), 1);
}

FPVector FPLine::ClosestPoint(FPVector targetPoint, FP& d)
{
    d = FPVector::Dot(targetPoint - pos, dir);
    return GetPoint(d);
}

FPVector FPLine::ClosestPoint(FPVector targetPoint)
{
    FP d;
    return ClosestPoint(targetPoint, d);
}

FPVector FPLine::ClosestPoint(FPLine other, FP& d, FP& d2) const
{
    return ClosestPointLineLine(pos, pos + dir, other.pos, other.pos + other.dir, d, d2);
}

FPVector FPLine::ClosestPoint(FPLineSegment other, FP& d, FP& d2)
{
    const FPVector point = ClosestPointLineLine(pos, pos + dir, other.a, other.b, d, d2);
    if (d2 > 0 && d2 < 1)
        return point;
    // Values strictly between 0 and 1 have already returned, so clamping leaves exactly 0 or 1 and
    // the comparison below can be exact. The end is then projected onto the line, which replaces
    // d.
    d2 = FPMath::Clamp01(d2);
    return ClosestPoint(d2 == 1 ? other.b : other.a, d);
}

FPVector FPLine::ClosestPoint(FPTriangle triangle, FP& outU, FP& outV, FP& outD)
{
    FPVector ownPoint;
    const FPVector point = triangle.ClosestPoint(*this, ownPoint);
    const FPVector2 place = triangle.BarycentricUV(point);
    outU = place.X;
    outV = place.Y;
    // Projects the triangle's point back onto the line so that outD belongs to the returned point;
    // ownPoint is not used for this.
    return ClosestPoint(point, outD);
}

FPVector FPLine::ClosestPointLineLine(FPVector start0, FPVector end0, FPVector start1, FPVector end1, FP& d, FP& d2)
{
    const FPVector way0 = end0 - start0;
    const FPVector way1 = end1 - start1;
    const FPVector between = start0 - start1;
    const FP along0 = between.Dot(way0), along1 = between.Dot(way1);
    const FP square0 = way0.Dot(way0), square1 = way1.Dot(way1);
    const FP both = way1.Dot(way0);
    // Minimises the distance between the two moving points. For (0,0,0) to (1,0,0) against
    // (3,-2,5) to (3,2,5), along0 is -3, along1 is 8, square1 is 16 and both is 0, so d = 48 / 16
    // = 3 and d2 = 8 / 16 = 0.5. The formula for d2 needs the finished d.
    d = (along1 * both - along0 * square1) / (square0 * square1 - both * both);
    d2 = (along1 + both * d) / square1;
    return start0 + way0 * d;
}

FP FPLine::Distance(FPVector point, FP& d)
{
    return FPVector::Distance(ClosestPoint(point, d), point);
}

FP FPLine::Distance(FPLine other, FP& d, FP& d2) const
{
    const FPVector point = ClosestPoint(other, d, d2);
    // The other line was passed by value, so GetPoint normalises only the local copy.
    return FPVector::Distance(point, other.GetPoint(d2));
}

FP FPLine::Distance(FPLine other, FP& d) const
{
    FP d2;
    return Distance(other, d, d2);
}

FP FPLine::Distance(FPLine other) const
{
    FP d;
    return Distance(other, d);
}

FP FPLine::Distance(FPLineSegment other, FP& d, FP& d2)
{
    const FPVector point = ClosestPoint(other, d, d2);
    return FPVector::Distance(point, other.GetPoint(d2));
}

FP FPLine::Distance(FPLineSegment other, FP& d)
{
    FP d2;
    return Distance(other, d, d2);
}

FP FPLine::Distance(FPLineSegment other)
{
    FP d;
    return Distance(other, d);
}

bool FPLine::Intersects(FPTriangle triangle, FP& d, FPVector& intersectionPoint) const
{
    return triangle.Intersects(*this, d, intersectionPoint);
}

bool FPLine::Intersects(FPPlane plane, FP& d) const
{
    return plane.Intersects(*this, d);
}

} // namespace brigade
