/*
 * Answers geometric queries about a triangle in fixed-point arithmetic: containment, nearest
 * points and crossings. IntersectLineTri decides the line and segment hits. The nearest-point
 * queries for lines, segments and triangles first try Intersects and, on a miss, compare
 * candidates from edges, vertices or segment ends. BarycentricUVW supports containment and places
 * edge results on the triangle. Extra results leave through reference parameters.
 */
#include "fixedpoint/FPTriangle.h"

#include "fixedpoint/FPPolygon.h"

#include <array>

namespace brigade
{

namespace
{

/// The point of the triangle's edges that is nearest to a line or a segment.
template <class Line>
FPVector ClosestPointOnEdges(const FPTriangle& triangle, Line other, FP& outU, FP& outV, FP& outD)
{
    FPVector nearest;
    FP shortest;
    for (int i = 0; i < FPTriangle::NumEdges; ++i)
    {
        FP onEdge, onOther;
        const FPVector point = triangle.Edge(i).ClosestPoint(other, onEdge, onOther);
        const FP distance = FPVector::DistanceSq(point, other.GetPoint(onOther));
        // The first edge is taken whatever its distance, because shortest holds nothing useful
        // yet; later ties keep the earlier edge.
        if (i > 0 && distance >= shortest)
            continue;
        nearest = point;
        shortest = distance;
        outD = onOther;
    }
    // These are the weights of a and b, so Point(u, v, 1 - u - v) gives the point back, not the
    // two-argument Point.
    const FPVector2 place = triangle.BarycentricUV(nearest);
    outU = place.X;
    outV = place.Y;
    return nearest;
}

/// Where the triangle enters and leaves a line of its own plane, given its vertices' distances to a plane through that
/// line. Only two edges can cross it: those of the vertex that is alone on its side.
std::array<FP, 2> Crossing(const FPTriangle& t, FP distanceA, FP distanceB, FP distanceC, FPLine& line)
{
    const FPLineSegment ab(t.a, t.b), ac(t.a, t.c), bc(t.b, t.c);
    std::array<FP, 2> places;
    // Equal signs of A and B leave c alone, so its edges cross. Distances 1, -2, -3 fail here, and
    // the positive product of B and C then picks ab and ac, the edges of a.
    if (distanceA * distanceB > 0)
    {
        line.Distance(ac, places[0]);
        line.Distance(bc, places[1]);
    }
    else
    {
        line.Distance(ab, places[0]);
        line.Distance(distanceB * distanceC > 0 ? ac : bc, places[1]);
    }
    // Intersects overlaps two such ranges and needs the smaller place first.
    if (places[0] > places[1])
        FPMath::Swap(places[0], places[1]);
    return places;
}

} // namespace

FPPolygon FPTriangle::ToPolygon() const
{
    return FPPolygon({a, b, c});
}

std::string FPTriangle::ToString() const
{
    return "Triangle(a:" + a.ToString() + " b:" + b.ToString() + " c:" + c.ToString() + ")";
}

FPVector FPTriangle::Vertex(int index) const
{
    switch (index)
    {
    case 0:
        return a;
    case 1:
        return b;
    case 2:
        return c;
    default:
        return FPVector::Zero;
    }
}

FPLineSegment FPTriangle::Edge(int index) const
{
    switch (index)
    {
    case 0:
        return {a, b};
    case 1:
        return {b, c};
    case 2:
        return {c, a};
    default:
        return {FPVector::MaxValue, FPVector::MaxValue};
    }
}

void FPTriangle::Translate(FPVector offset)
{
    a += offset;
    b += offset;
    c += offset;
}

FP FPTriangle::SignedArea(FPVector point, FPVector vertexA, FPVector vertexB, FPVector vertexC)
{
    // The unit normal supplies only the sign, so for a point of the plane the product stays twice
    // the area.
    const FPVector normal = FPTriangle(vertexA, vertexB, vertexC).NormalCCW();
    return FPVector::Dot(FPVector::Cross(vertexB - point, vertexC - point), normal);
}

FP FPTriangle::Perimeter() const
{
    return FPVector::Distance(a, b) + FPVector::Distance(b, c) + FPVector::Distance(c, a);
}

FPVector FPTriangle::BarycentricUVW(FPVector point) const
{
    // Areas keep their proportions when one coordinate is dropped: the one along which the triangle is seen largest.
    const FPVector normal = UnNormalizedNormalCCW();
    const FPVector size = FPVector::Abs(normal);
    const bool dropX = size.X >= size.Y && size.X >= size.Z;
    const bool dropY = !dropX && size.Y >= size.Z;
    const auto flat = [&](FPVector v) { return FPVector2(dropX ? v.Y : v.X, dropX || dropY ? v.Z : v.Y); };

    // normal.Y is negated because flat gives (X, Z), which reverses the turning sense. With a
    // (0,0,0), b (2,0,0) and c (0,0,2) the normal is (0,-4,0) and weight 1/4; the point
    // (0.5,0,0.5) gets 2/4, 1/4 and the rest, 1/4. The triangle must have an area, or the divisor
    // is zero.
    const FP weight = 1 / (dropX ? normal.X : dropY ? -normal.Y : normal.Z);
    const FP u = Area2D(flat(point), flat(b), flat(c)) * weight;
    const FP v = Area2D(flat(point), flat(c), flat(a)) * weight;
    return {u, v, 1 - u - v};
}

bool FPTriangle::Contains(FPVector point) const
{
    // The weights below ignore one coordinate and cannot tell a point off the plane, so the plane
    // is tested first.
    if (PlaneCCW().Distance(point) > FP::EN3)
        return false;
    const auto [u, v, w] = BarycentricUVW(point);
    return u >= -FP::EN3 && v >= -FP::EN3 && w >= -FP::EN3;
}

bool FPTriangle::Contains(FPLineSegment segment) const
{
    return Contains(segment.a) && Contains(segment.b);
}

bool FPTriangle::Contains(FPTriangle other) const
{
    return Contains(other.a) && Contains(other.b) && Contains(other.c);
}

FPVector FPTriangle::ExtremePoint(FPVector direction) const
{
    FPVector furthest;
    FP best = -FP::MaxValue;
    for (FPVector vertex : {a, b, c})
    {
        const FP place = direction.Dot(vertex);
        if (place <= best)
            continue;
        best = place;
        furthest = vertex;
    }
    return furthest;
}

void FPTriangle::ProjectToAxis(FPVector axis, FP& outMin, FP& outMax) const
{
    // The places scale with the axis's length, so only ranges taken on the same axis can be
    // compared.
    const FP placeA = axis.Dot(a), placeB = axis.Dot(b), placeC = axis.Dot(c);
    outMin = FPMath::Min(FPMath::Min(placeA, placeB), placeC);
    outMax = FPMath::Max(placeA, placeB, placeC);
}

FPVector FPTriangle::ClosestPoint(FPVector point) const
{
    // Tests the Voronoi regions of the three vertices and the three edges; what is left projects onto the face.
    const FPVector ab = b - a, ac = c - a;

    // Each such pair holds the offset from one vertex projected on ab and ac. Neither positive
    // means that the point lies behind a along both edges.
    const FP abA = ab.Dot(point - a), acA = ac.Dot(point - a);
    if (abA <= 0 && acA <= 0)
        return a;

    const FP abB = ab.Dot(point - b), acB = ac.Dot(point - b);
    if (abB >= 0 && acB <= abB)
        return b;

    // Not positive when the point lies on the outer side of ab. For a (0,0,0), b (4,0,0), c
    // (0,4,0) and the point (2,-1,0), abA is 8, abB -8 and weightC -64, so the result is a + ab *
    // 8/16 = (2,0,0).
    const FP weightC = abA * acB - abB * acA;
    if (weightC <= 0 && abA >= 0 && abB <= 0)
        return a + ab * (abA / (abA - abB));

    const FP abC = ab.Dot(point - c), acC = ac.Dot(point - c);
    if (acC >= 0 && abC <= acC)
        return c;

    const FP weightB = abC * acA - abA * acC;
    if (weightB <= 0 && acA >= 0 && acC <= 0)
        return a + ac * (acA / (acA - acC));

    const FP weightA = abB * acC - abC * acB;
    const FP fromB = acB - abB, fromC = abC - acC;
    if (weightA <= 0 && fromB >= 0 && fromC >= 0)
        return b + (c - b) * (fromB / (fromB + fromC));

    // Only the face is left, and dividing by the sum turns the three weights into barycentric
    // ones.
    const FP reciprocal = 1 / (weightA + weightB + weightC);
    return a + ab * (weightB * reciprocal) + ac * (weightC * reciprocal);
}

FPVector FPTriangle::ClosestPoint(FPLine line, FPVector& otherPoint) const
{
    FP d;
    if (Intersects(line, d, otherPoint))
        return otherPoint;
    FP u, v;
    // A line has no ends, so when it misses, some edge is as near as any inner point. The failed
    // Intersects has zeroed otherPoint, so it is set again.
    const FPVector point = ClosestPointToTriangleEdge(line, u, v, d);
    otherPoint = line.GetPoint(d);
    return point;
}

FPVector FPTriangle::ClosestPoint(FPLineSegment segment, FPVector& otherPoint) const
{
    FP d;
    if (Intersects(segment, d, otherPoint))
        return otherPoint;

    // Either an edge is nearest, or the surface to one end of the segment.
    FP u, v;
    const FPVector toSegment = ClosestPointToTriangleEdge(segment, u, v, d);
    const FPVector toA = ClosestPoint(segment.a), toB = ClosestPoint(segment.b);
    const FP distance = FPVector::DistanceSq(toSegment, segment.GetPoint(d));
    const FP distanceA = FPVector::DistanceSq(toA, segment.a), distanceB = FPVector::DistanceSq(toB, segment.b);
    if (distance <= distanceA && distance <= distanceB)
    {
        otherPoint = segment.GetPoint(d);
        return toSegment;
    }
    otherPoint = distanceA <= distanceB ? segment.a : segment.b;
    return distanceA <= distanceB ? toA : toB;
}

FPVector FPTriangle::ClosestPoint(FPTriangle other, FPVector& otherPoint) const
{
    FPLineSegment common;
    // The middle of the crossing lies on both triangles, so it serves as both results.
    if (Intersects(other, common))
        return otherPoint = common.CenterPoint();

    // Either a vertex of the other one is nearest, or two edges are.
    FPVector point = ClosestPoint(other.a);
    otherPoint = other.a;
    FP shortest = FPVector::DistanceSq(point, other.a);
    for (FPVector vertex : {other.b, other.c})
    {
        const FPVector candidate = ClosestPoint(vertex);
        const FP distance = FPVector::DistanceSq(candidate, vertex);
        if (distance >= shortest)
            continue;
        shortest = distance;
        point = candidate;
        otherPoint = vertex;
    }
    for (FPLineSegment edge : {FPLineSegment(a, b), FPLineSegment(a, c), FPLineSegment(b, c)})
    {
        for (FPLineSegment otherEdge :
             {FPLineSegment(other.a, other.b), FPLineSegment(other.a, other.c), FPLineSegment(other.b, other.c)})
        {
            FP d, d2;
            const FP distance = edge.Distance(otherEdge, d, d2);
            if (distance * distance >= shortest)
                continue;
            shortest = distance * distance;
            point = edge.GetPoint(d);
            otherPoint = otherEdge.GetPoint(d2);
        }
    }
    return point;
}

FPVector FPTriangle::ClosestPointToTriangleEdge(FPLine line, FP& outU, FP& outV, FP& outD) const
{
    return ClosestPointOnEdges(*this, line, outU, outV, outD);
}

FPVector FPTriangle::ClosestPointToTriangleEdge(FPLineSegment segment, FP& outU, FP& outV, FP& outD) const
{
    return ClosestPointOnEdges(*this, segment, outU, outV, outD);
}

bool FPTriangle::Intersects(FPLine line, FP& d, FPVector& intersectionPoint) const
{
    // The distance may be negative: a line also hits behind its starting point.
    const FP distance = IntersectLineTri(line.pos, line.dir, a, b, c);
    const bool hit = distance != FPMath::Infinity;
    d = hit ? distance : FP::Zero;
    intersectionPoint = hit ? line.GetPoint(distance) : FPVector::Zero;
    return hit;
}

bool FPTriangle::Intersects(FPLineSegment segment, FP& d, FPVector& intersectionPoint) const
{
    const FP distance = IntersectLineTri(segment.a, segment.Dir(), a, b, c);
    const FP squaredLength = segment.LengthSq();
    // Infinity is ruled out before the squaring. The start counts and the far end does not: on a
    // segment of length 4 a hit at 1 gives d = 0.25, one at 4 is a miss. Zero length misses too,
    // which keeps the division below from a zero divisor.
    const bool hit = distance >= 0 && distance != FPMath::Infinity && distance * distance < squaredLength;
    d = hit ? distance / FPMath::Sqrt(squaredLength) : FP::Zero;
    intersectionPoint = hit ? segment.GetPoint(d) : FPVector::Zero;
    return hit;
}

bool FPTriangle::Intersects(FPTriangle other, FPLineSegment& outSegment) const
{
    outSegment = {};
    const FPPlane plane = PlaneCCW();
    const FP otherA = plane.SignedDistance(other.a), otherB = plane.SignedDistance(other.b),
             otherC = plane.SignedDistance(other.c);
    // Only three vertices strictly on one side rule out contact; a vertex on the plane gives a
    // zero product and goes on.
    if (otherA * otherB > 0 && otherA * otherC > 0)
        return false;

    const FPPlane otherPlane = other.PlaneCCW();
    const FP ownA = otherPlane.SignedDistance(a), ownB = otherPlane.SignedDistance(b),
             ownC = otherPlane.SignedDistance(c);
    if (ownA * ownB > 0 && ownA * ownC > 0)
        return false;

    FPLine line;
    if (!plane.Intersects(otherPlane, line))
        return false;
    const auto [ownStart, ownEnd] = Crossing(*this, ownA, ownB, ownC, line);
    const auto [otherStart, otherEnd] = Crossing(other, otherA, otherB, otherC, line);
    // Ranges 1 to 5 and 3 to 8 share 3 to 5, while 1 to 2 and 3 to 8 share nothing, as 3 > 2.
    // Equal values are a touch and count.
    const FP start = FPMath::Max(ownStart, otherStart), end = FPMath::Min(ownEnd, otherEnd);
    if (start > end)
        return false;
    outSegment = line.ToLineSegment(start, end);
    return true;
}

FP FPTriangle::IntersectLineTri(FPVector linePos, FPVector lineDir, FPVector v0, FPVector v1, FPVector v2)
{
    const FPVector edge1 = v1 - v0, edge2 = v2 - v0;
    const FPVector p = FPVector::Cross(lineDir, edge2);
    const FP determinant = edge1.Dot(p);
    // Near zero the line runs along the plane or the triangle has almost no area; Abs accepts hits
    // from either side.
    if (FPMath::Abs(determinant) <= FP::EN4)
        return FPMath::Infinity;

    const FP reciprocal = 1 / determinant;
    const FPVector fromV0 = linePos - v0;
    const FP u = fromV0.Dot(p) * reciprocal;
    // Here u weighs v1 and v weighs v2, unlike BarycentricUVW. The slack keeps rounding from
    // opening a gap along an edge shared by two triangles.
    if (u < -FP::EN4 || u > 1 + FP::EN4)
        return FPMath::Infinity;

    const FPVector q = FPVector::Cross(fromV0, edge1);
    const FP v = lineDir.Dot(q) * reciprocal;
    if (v < -FP::EN4 || u + v > 1 + FP::EN4)
        return FPMath::Infinity;
    // Counted in lengths of lineDir and negative behind linePos. From (0.25,0.25,2) along (0,0,-1)
    // onto (0,0,0), (1,0,0), (0,1,0) it is 2.
    return edge2.Dot(q) * reciprocal;
}

} // namespace brigade
