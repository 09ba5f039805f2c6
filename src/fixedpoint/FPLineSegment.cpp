/*
 * Finds nearest points, distances and intersections for a bounded segment by solving for its
 * parameter and keeping that within [0, 1]. Pairs with a line or another segment start from the
 * solution for endless lines; a parameter that falls outside is replaced by an end, and the other
 * side is worked out again from there. Plane distances instead compare the signed distances of the
 * two ends.
 */
#include "fixedpoint/FPLineSegment.h"

#include "fixedpoint/FPPlane.h"
#include "fixedpoint/FPTriangle.h"

namespace brigade
{

std::string FPLineSegment::ToString() const
{
    return "LineSegment:[" + a.ToString() + "," + b.ToString() + "]";
}

void FPLineSegment::ProjectToAxis(FPVector direction, FP& outMin, FP& outMax) const
{
    outMin = direction.Dot(a);
    outMax = direction.Dot(b);
    // The ends come in no particular order along the axis, so the swap is what keeps outMin at or
    // below outMax.
    if (outMax < outMin)
        FPMath::Swap(outMin, outMax);
}

bool FPLineSegment::Contains(FPVector point, FP distanceThreshold) const
{
    return FPVector::DistanceSq(ClosestPoint(point), point) <= distanceThreshold;
}

bool FPLineSegment::Contains(FPLineSegment other, FP distanceThreshold) const
{
    // The distance to a segment, followed along another one, is greatest at one of that one's
    // ends, so no point between them needs a test.
    return Contains(other.a, distanceThreshold) && Contains(other.b, distanceThreshold);
}

FPVector FPLineSegment::ClosestPoint(FPVector point, FP& d) const
{
    const FPVector way = b - a;
    // Dividing by the squared length turns the dot product into a fraction of the segment, so a
    // and b must differ. From (0,0,0) to (4,0,0), the point (3,2,0) gives 12 / 16 = 0.75, hence
    // (3,0,0).
    d = FPMath::Clamp01(FPVector::Dot(point - a, way) / way.SqrMagnitude());
    return a + way * d;
}

FPVector FPLineSegment::ClosestPoint(FPVector point) const
{
    FP d;
    return ClosestPoint(point, d);
}

FPVector FPLineSegment::ClosestPoint(FPLine other, FP& d, FP& d2) const
{
    // The line goes in first, so its parameter lands in d2 and this segment's in d.
    FPLine::ClosestPointLineLine(other.pos, other.pos + other.dir, a, b, d2, d);
    if (d > 0 && d < 1)
        return GetPoint(d);
    d = FPMath::Clamp01(d);
    const FPVector end = d == 1 ? b : a;
    // Called for d2 alone: the value solved above belongs to a point beyond the end.
    other.ClosestPoint(end, d2);
    return end;
}

FPVector FPLineSegment::ClosestPoint(FPLineSegment other, FP& d, FP& d2) const
{
    const FPVector crossing = FPLine::ClosestPointLineLine(a, b, other.a, other.b, d, d2);
    const bool inside = d >= 0 && d <= 1;
    const bool otherInside = d2 >= 0 && d2 <= 1;
    if (inside && otherInside)
        return crossing;

    // One of the ends is nearest: where the lines come closest beyond an end, that end stands for its segment.
    const FP endPlace = d < 0 ? 0 : 1;
    // These places and ends must be taken before the calls below overwrite d and d2. For a
    // parameter inside its range the choice means nothing, and the branches don't use it.
    const FP otherEndPlace = d2 < 0 ? 0 : 1;
    const FPVector end = d < 0 ? a : b;
    const FPVector otherEnd = d2 < 0 ? other.a : other.b;
    if (inside)
    {
        d2 = otherEndPlace;
        return ClosestPoint(otherEnd, d);
    }
    if (otherInside)
    {
        d = endPlace;
        other.ClosestPoint(end, d2);
        return end;
    }
    // Both parameters are outside, so two pairs compete: the other's end with its nearest point
    // here, and this segment's end with its nearest point there. The first call fills d for its
    // pair, the second d2 for its own; the branch that wins sets the remaining parameter.
    const FPVector toOtherEnd = ClosestPoint(otherEnd, d);
    const FPVector toEnd = other.ClosestPoint(end, d2);
    if (FPVector::DistanceSq(toEnd, end) < FPVector::DistanceSq(toOtherEnd, otherEnd))
    {
        d = endPlace;
        return end;
    }
    d2 = otherEndPlace;
    return toOtherEnd;
}

FP FPLineSegment::Distance(FPVector point, FP& d) const
{
    return FPVector::Distance(ClosestPoint(point, d), point);
}

FP FPLineSegment::Distance(FPVector point) const
{
    FP d;
    return Distance(point, d);
}

FP FPLineSegment::Distance(FPLine other, FP& d, FP& d2) const
{
    // Seen from the line, its own parameter comes first, so d2 and d trade places in the call.
    const FPVector point = other.ClosestPoint(*this, d2, d);
    return FPVector::Distance(point, GetPoint(d));
}

FP FPLineSegment::Distance(FPLineSegment other, FP& d, FP& d2) const
{
    ClosestPoint(other, d, d2);
    return FPVector::Distance(GetPoint(d), other.GetPoint(d2));
}

FP FPLineSegment::Distance(FPPlane plane) const
{
    const FP distanceA = plane.SignedDistance(a), distanceB = plane.SignedDistance(b);
    // Opposite signs mean that the ends lie on different sides: 3 and -2 give 0, while 3 and 2
    // give 2, the nearer end.
    return distanceB * distanceA < 0 ? FP::Zero : FPMath::Min(FPMath::Abs(distanceA), FPMath::Abs(distanceB));
}

bool FPLineSegment::Intersects(FPLineSegment other) const
{
    FP d, d2;
    return Distance(other, d, d2) <= FP::EN3;
}

bool FPLineSegment::Intersects(FPPlane plane) const
{
    // Zero counts as well, so a segment that merely touches the plane with one end intersects it.
    return plane.SignedDistance(b) * plane.SignedDistance(a) <= 0;
}

bool FPLineSegment::Intersects(FPPlane plane, FP& d) const
{
    return plane.Intersects(*this, d);
}

bool FPLineSegment::Intersects(FPTriangle triangle, FP& d, FPVector& intersectionPoint) const
{
    return triangle.Intersects(*this, d, intersectionPoint);
}

} // namespace brigade
