/*
 * Answers geometric questions about a polygon in space whose vertices form a closed ring, the last
 * joined to the first. The first three vertices fix its plane and orientation, and the first edge
 * the axis U; together with V they flatten the ring to two dimensions for the tests of turning and
 * for cutting into triangles. Containment of a point is a crossing count in that plane, and the
 * line and segment intersections first find the point in the plane and then ask for containment.
 * The closest points are searched triangle by triangle over the result of Triangulate.
 */
#include "fixedpoint/FPPolygon.h"

#include <algorithm>
#include <numeric>

namespace brigade
{

FPVector FPPolygon::Vertex(int i) const
{
    return IsIndex(i) ? (*mPoints)[i] : FPVector::NaN;
}

FPLineSegment FPPolygon::Edge(int i) const
{
    if (IsNull())
        return {FPVector::NaN, FPVector::NaN};
    if (NumVertices() == 1)
        return {mPoints->front(), mPoints->front()};
    // The remainder closes the ring: with four vertices, edge 3 runs from vertex 3 to vertex 0.
    // Unlike Vertex, which returns NaN, at() throws for an index out of range.
    return {mPoints->at(i), (*mPoints)[(i + 1) % NumVertices()]};
}

FPLineSegment FPPolygon::Edge2D(int i) const
{
    if (IsNull())
        return {FPVector::NaN, FPVector::NaN};
    // Vertex 0 is the origin of the flat coordinates, so a lone vertex needs no mapping.
    if (NumVertices() == 1)
        return {};
    return {MapTo2D(i), MapTo2D((i + 1) % NumVertices())};
}

FPVector FPPolygon::EdgeNormal(int i) const
{
    // Points out of the polygon: for a counter-clockwise square facing +Z, the lower edge runs
    // along +X, and X cross Z is -Y. The positive side of EdgePlane is therefore the outside.
    return FPVector::Cross(Edge(i).Dir(), NormalCCW()).Normalized();
}

FPPlane FPPolygon::EdgePlane(int i) const
{
    return {Edge(i).a, EdgeNormal(i)};
}

FPLineSegment FPPolygon::Diagonal(int i, int j) const
{
    if (!IsIndex(i) || !IsIndex(j))
        return {FPVector::NaN, FPVector::NaN};
    return {Vertex(i), Vertex(j)};
}

void FPPolygon::Translate(FPVector offset)
{
    for (FPVector& point : *mPoints)
        point += offset;
}

FPPlane FPPolygon::PlaneCCW() const
{
    const std::vector<FPVector>& p = *mPoints;
    switch (p.size())
    {
    case 0:
        return {};
    case 1:
        return {p[0], FPVector::Up};
    case 2:
        return {FPLine(p[0], p[1]), (p[0] - p[1]).Perpendicular()};
    default:
        // Just these three vertices count. They must not lie on one line, and the corner at vertex
        // 1 must bulge outwards, or the normal faces the other way.
        return {p[0], p[1], p[2]};
    }
}

FPPlane FPPolygon::PlaneCW() const
{
    const std::vector<FPVector>& p = *mPoints;
    // Swapping two points reverses the cross product and with it the normal. Fewer than three
    // vertices have no winding, so both planes are the same.
    return p.size() < 3 ? PlaneCCW() : FPPlane(p[0], p[2], p[1]);
}

FPVector FPPolygon::BasisU() const
{
    return NumVertices() < 2 ? FPVector::Right : FPVector::Normalize(Vertex(1) - Vertex(0));
}

FPVector FPPolygon::BasisV() const
{
    // Normal, U and V are in this order so that a counter-clockwise ring stays counter-clockwise
    // in the flat: for +Z and +X, V is +Y. IsConvex and Triangulate rely on it.
    return NumVertices() < 2 ? FPVector::Up : FPVector::Cross(NormalCCW(), BasisU()).Normalized();
}

FPVector2 FPPolygon::MapTo2D(FPVector point) const
{
    if (IsNull())
        return FPVector2::NaN;
    // Measured from vertex 0, which lands on (0, 0), while vertex 1 lands on the U axis: a first
    // edge of length 3 puts it at (3, 0). Any height above the plane is lost, so MapFrom2D
    // restores points of the plane alone.
    const FPVector fromStart = point - Vertex(0);
    return {fromStart.Dot(BasisU()), fromStart.Dot(BasisV())};
}

FPVector2 FPPolygon::MapTo2D(int i) const
{
    return IsIndex(i) ? MapTo2D(Vertex(i)) : FPVector2::NaN;
}

FPVector FPPolygon::MapFrom2D(FPVector2 point) const
{
    return IsNull() ? FPVector::NaN : Vertex(0) + BasisU() * point.X + BasisV() * point.Y;
}

FP FPPolygon::Area() const
{
    if (NumVertices() < 3)
        return 0;
    FPVector sum;
    FPVector previous = mPoints->back();
    for (FPVector point : *mPoints)
    {
        // Each cross product is twice the area of the triangle that an edge makes with the origin.
        // Around a closed ring the parts outside cancel, wherever the origin lies. The unit square
        // from (0, 0) to (1, 1) adds up to 0 + 0 + 1 + 1 = 2, and half of it is 1.
        sum += FPVector::Cross(previous, point);
        previous = point;
    }
    return FP::Half * FPMath::Abs(NormalCCW().Dot(sum));
}

FP FPPolygon::Perimeter() const
{
    FP sum;
    for (int i = 0; i < NumEdges(); ++i)
        sum += Edge(i).Length();
    return sum;
}

FPVector FPPolygon::Centroid() const
{
    if (IsNull())
        return FPVector::NaN;
    // The mean of the vertices, not the centre of the area: a square of side 4 has it at height 2,
    // but one more vertex in the middle of its lower edge pulls it down to 8 / 5 = 1.6.
    return std::accumulate(mPoints->begin(), mPoints->end(), FPVector::Zero) / NumVertices();
}

FPVector FPPolygon::PointOnEdge(FP normalizedDistance) const
{
    if (NumVertices() < 2)
        return Vertex(0);
    // The fraction makes the distance go round: 1.25 means the same as 0.25. On a square of side
    // 4, 0.375 gives 6 of 16; the first edge takes 4 of them, and the remaining 2 are half of the
    // second edge.
    FP rest = FPMath::Frac(normalizedDistance) * Perimeter();
    for (int i = 0; i < NumEdges(); ++i)
    {
        const FPLineSegment edge = Edge(i);
        const FP length = edge.Length();
        if (rest <= length)
            return edge.GetPoint(rest / length);
        rest -= length;
    }
    // Reached when rounding leaves a little rest after the last edge, which ends at vertex 0.
    return Vertex(0);
}

FPVector FPPolygon::ExtremePoint(FPVector direction) const
{
    FPVector furthest;
    FP best = -FP::MaxValue;
    for (FPVector point : *mPoints)
    {
        const FP place = direction.Dot(point);
        // Of several vertices equally far out, the first one wins.
        if (place <= best)
            continue;
        best = place;
        furthest = point;
    }
    return furthest;
}

void FPPolygon::ProjectToAxis(FPVector direction, FP& outMin, FP& outMax) const
{
    // The furthest vertex against the direction is the lowest one along it.
    outMin = direction.Dot(ExtremePoint(-direction));
    outMax = direction.Dot(ExtremePoint(direction));
}

bool FPPolygon::IsDegenerate() const
{
    return NumVertices() < 3 || Area() <= FP::EN1;
}

bool FPPolygon::IsConvex() const
{
    if (NumVertices() <= 3)
        return !IsNull();
    // Starting with the last two vertices makes the triples wrap around the ring: with four
    // vertices they are 2 3 0, 3 0 1, 0 1 2 and 1 2 3, so each corner is tested once.
    FPVector2 first = MapTo2D(NumVertices() - 2);
    FPVector2 second = MapTo2D(NumVertices() - 1);
    for (FPVector point : *mPoints)
    {
        const FPVector2 third = MapTo2D(point);
        if (!FPVector2::OrientedCCW(first, second, third))
            return false;
        first = second;
        second = third;
    }
    return true;
}

bool FPPolygon::IsPlanar() const
{
    const FPPlane plane = PlaneCCW();
    // The first three vertices define the plane and are skipped; the minimum keeps the start
    // within a shorter list.
    return !IsNull() && std::all_of(mPoints->begin() + std::min(NumVertices(), 3), mPoints->end(),
                                    [&](FPVector point) { return plane.Distance(point) <= FP::EN2; });
}

bool FPPolygon::IsSimple() const
{
    const FPPlane plane = PlaneCCW();
    for (int i = 0; i < NumEdges(); ++i)
    {
        const FPLineSegment edge = plane.Project(Edge(i));
        // Edge i + 1 shares a corner with edge i and would meet it there, so the search starts one
        // later. The first and last edges are neighbours too. With four vertices, the pairs 0 2
        // and 1 3 remain.
        for (int j = i + 2; j < NumEdges(); ++j)
        {
            const bool neighbours = i == 0 && j == NumEdges() - 1;
            if (!neighbours && edge.Intersects(plane.Project(Edge(j))))
                return false;
        }
    }
    return true;
}

bool FPPolygon::DiagonalExists(int i, int j) const
{
    const int count = NumVertices();
    if (!IsIndex(i) || !IsIndex(j) || i == j || (i + 1) % count == j || (j + 1) % count == i)
        return false;

    const FPPlane plane = PlaneCCW();
    const FPLineSegment diagonal = plane.Project(Diagonal(i, j));
    for (int start = 0; start < count; ++start)
    {
        const int end = (start + 1) % count;
        // Edges that end at i or j meet the diagonal at its own ends, which is no crossing.
        const bool touches = start == i || start == j || end == i || end == j;
        if (!touches && diagonal.Intersects(plane.Project(Edge(start))))
            return false;
    }
    return IsConvex();
}

bool FPPolygon::Contains(FPVector worldSpacePoint) const
{
    if (NumVertices() < 3)
        return false;
    if (PlaneCCW().Distance(worldSpacePoint) > FP::EN3)
        return false;

    // The crossing number test, with a ray along U.
    const FPVector u = BasisU(), v = BasisV();
    // Not measured from vertex 0 as in MapTo2D, but just the differences to this origin are used,
    // so the shift cancels.
    const FPVector2 origin(worldSpacePoint.Dot(u), worldSpacePoint.Dot(v));
    const auto fromOrigin = [&](FPVector point) { return FPVector2(point.Dot(u), point.Dot(v)) - origin; };

    // Starts with the last vertex so that the closing edge is counted too.
    FPVector2 start = fromOrigin(mPoints->back());
    // A start on the ray would make the product below zero and hide the crossing, so it is moved
    // just under the ray.
    if (FPMath::Abs(start.Y) < FP::EN4)
        start.Y = -FP::EN4;
    bool inside = false;
    for (FPVector point : *mPoints)
    {
        const FPVector2 end = fromOrigin(point);
        // Other clients move the start away from the ray, not the end.
        if (FPMath::Abs(end.Y) < FP::EN4)
            start.Y = -FP::EN4;
        if (start.Y * end.Y < 0)
        {
            // With both ends to the right, the crossing lies there as well, and no division is
            // needed.
            if (start.X > FP::EN3 && end.X > FP::EN3)
            {
                inside = !inside;
            }
            else if (const FPVector2 way = end - start; FPMath::Abs(way.Y) > FP::EN5)
            {
                // The part of the edge at which it reaches the ray: from (-1, -2) to (3, 2), t is
                // 2 / 4 = 0.5 and the crossing lies at X = -1 + 0.5 * 4 = 1, to the right of the
                // point, so it counts.
                const FP t = -start.Y / way.Y;
                if (t >= 0 && t <= 1 && start.X + t * way.X > FP::EN3)
                    inside = !inside;
            }
        }
        start = end;
    }
    // An odd number of crossings means inside: a ray from the middle of a square leaves it once.
    return inside;
}

bool FPPolygon::Contains(FPLineSegment segment) const
{
    if (NumVertices() < 3)
        return false;
    const FPPlane plane = PlaneCCW();
    if (plane.Distance(segment.a) > FP::EN3 || plane.Distance(segment.b) > FP::EN3)
        return false;
    const FPLineSegment projected = plane.Project(segment);
    if (!Contains(projected.a) || !Contains(projected.b))
        return false;
    // In a concave polygon both ends can be inside while the middle runs out through a notch, so
    // the edges must be tested as well.
    for (int i = 0; i < NumEdges(); ++i)
        if (plane.Project(Edge(i)).Intersects(projected))
            return false;
    return true;
}

bool FPPolygon::Contains(FPTriangle triangle) const
{
    return Contains(triangle.Edge(0)) && Contains(triangle.Edge(1)) && Contains(triangle.Edge(2));
}

bool FPPolygon::Contains(const FPPolygon& other) const
{
    // Tests the vertices of the other polygon alone, which settles the matter where this one is
    // convex.
    return std::all_of(other.mPoints->begin(), other.mPoints->end(), [&](FPVector point) { return Contains(point); });
}

bool FPPolygon::Contains2D(FPLineSegment segment) const
{
    if (NumVertices() < 3)
        return false;
    for (int i = 0; i < NumEdges(); ++i)
        if (segment.Intersects(Edge2D(i)))
            return false;
    return true;
}

bool FPPolygon::Intersects(FPLine line) const
{
    FP t;
    return PlaneCCW().Intersects(line, t) && Contains(line.GetPoint(t));
}

bool FPPolygon::Intersects(FPLineSegment segment) const
{
    const FPPlane plane = PlaneCCW();
    FP t;
    // The direction is the full segment, so t from 0 to 1 covers it. Contains comes last because
    // it needs the t that the call before has set.
    return FPPlane::IntersectLinePlane(plane.normal, plane.d, segment.a, segment.b - segment.a, t) && t >= 0 &&
           t <= 1 && Contains(segment.GetPoint(t));
}

bool FPPolygon::Intersects(FPPlane plane) const
{
    // The reversed infinities let the first vertex set both ends; without any vertex they stay and
    // the result is false.
    FP min = FPMath::Infinity, max = -FPMath::Infinity;
    for (FPVector point : *mPoints)
    {
        const FP distance = plane.SignedDistance(point);
        min = FPMath::Min(min, distance);
        max = FPMath::Max(max, distance);
    }
    return min <= FP::EN4 && max >= -FP::EN4;
}

FPVector FPPolygon::ClosestPoint(FPVector point) const
{
    FPVector nearest = FPVector::NaN;
    FP shortest = FPMath::Infinity;
    for (const FPTriangle& triangle : Triangulate())
    {
        const FPVector candidate = triangle.ClosestPoint(point);
        // Squares order the candidates as the distances would, without a root. If there is no
        // triangle, nearest stays NaN.
        const FP distance = FPVector::DistanceSq(candidate, point);
        if (distance >= shortest)
            continue;
        shortest = distance;
        nearest = candidate;
    }
    return nearest;
}

FPVector FPPolygon::ClosestPoint(FPLineSegment segment, FPVector& segmentPoint) const
{
    FPVector nearest = segmentPoint = FPVector::NaN;
    FP shortest = FPMath::Infinity;
    for (const FPTriangle& triangle : Triangulate())
    {
        FPVector onSegment;
        const FPVector candidate = triangle.ClosestPoint(segment, onSegment);
        const FP distance = FPVector::DistanceSq(candidate, onSegment);
        if (distance >= shortest)
            continue;
        // The three values belong together: segmentPoint must be the partner of nearest in the
        // same triangle.
        shortest = distance;
        nearest = candidate;
        segmentPoint = onSegment;
    }
    return nearest;
}

FPVector FPPolygon::ClosestPoint(FPLineSegment segment) const
{
    FPVector segmentPoint;
    return ClosestPoint(segment, segmentPoint);
}

std::vector<FPTriangle> FPPolygon::Triangulate() const
{
    std::vector<FPTriangle> triangles;
    if (NumVertices() < 3)
        return triangles;

    // Ear clipping: cuts off one vertex after another whose diagonal crosses nothing.
    std::vector<FPVector> corners = *mPoints;
    // Holds the flat place of each corner at the same index, so every erase must hit both lists.
    std::vector<FPVector2> flat;
    flat.reserve(corners.size());
    for (FPVector corner : corners)
        flat.push_back(MapTo2D(corner));

    int previous = 0, current = 1, next = 2;
    int size = NumVertices();
    // misses counts the corners tried in a row without success. A full round without an ear ends
    // the loop, and the triangles found so far then cover part of the polygon. If all goes well, n
    // vertices give n - 2 triangles.
    for (int misses = 0; size > 3 && misses < size;)
    {
        // The corner must turn counter-clockwise, since at an inward one the triangle would lie
        // outside the polygon.
        if (FPVector2::OrientedCCW(flat[previous], flat[current], flat[next]) && IsAnEar(flat, previous, next))
        {
            triangles.emplace_back(corners[previous], corners[current], corners[next]);
            corners.erase(corners.begin() + current);
            flat.erase(flat.begin() + current);
            --size;
            misses = 0;
            // Steps back, since the vertex before may have become an ear.
            if (previous > 0)
            {
                // All three indices are worked out anew for the shorter ring: after cutting corner
                // 3 of 6, current is 2, previous 1 and next 3. With previous at 0 nothing needs to
                // change, as the erase has moved the old next into the place of current.
                current = (current + size - 1) % size;
                previous = (current + size - 1) % size;
                next = (current + 1) % size;
            }
        }
        else
        {
            previous = current;
            current = next;
            next = (next + 1) % size;
            ++misses;
        }
    }
    // The last three corners are a triangle as they stand.
    if (size == 3)
        triangles.emplace_back(corners[0], corners[1], corners[2]);
    return triangles;
}

bool FPPolygon::IsAnEar(const std::vector<FPVector2>& polygon, int i, int j)
{
    const int size = static_cast<int>(polygon.size());
    FPVector2 places;
    // The two loops run over the edges before i and after j, and leave out those from i - 1 to i
    // and from j to j + 1, which touch the diagonal. With six corners, i = 1 and j = 3, they test
    // the edges 5 0 and 4 5.
    for (int k = 0, before = size - 1; k < i; before = k++)
        if (IntersectLineSegmentLineSegment2D(polygon[i], polygon[j], polygon[before], polygon[k], places))
            return false;
    for (int k = j + 2; k < size; ++k)
        if (IntersectLineSegmentLineSegment2D(polygon[i], polygon[j], polygon[k - 1], polygon[k], places))
            return false;
    return true;
}

bool FPPolygon::IntersectLineSegmentLineSegment2D(FPVector2 a1, FPVector2 a2, FPVector2 b1, FPVector2 b2,
                                                  FPVector2& outPlaces)
{
    return IntersectLineLine2D(a1, a2, b1, b2, outPlaces) && outPlaces.X >= 0 && outPlaces.X <= 1;
}

bool FPPolygon::IntersectLineLine2D(FPVector2 a1, FPVector2 a2, FPVector2 b1, FPVector2 b2, FPVector2& outPlaces)
{
    const FPVector2 a = a2 - a1, b = b2 - b1, between = a1 - b1;
    const FP determinant = a.Cross(b);
    // The determinant is near zero for parallel lines, but also for very short segments, as it
    // grows with both lengths. outPlaces is then left as it was.
    if (FPMath::Abs(determinant) < FP::EN4)
        return false;
    // X is the place along a and Y along b, from solving a1 + X * a = b1 + Y * b. For a from (0,
    // 0) to (4, 0) and b from (1, -1) to (1, 1), the determinant is 8 and the places are 2 / 8 =
    // 0.25 and 4 / 8 = 0.5.
    outPlaces = FPVector2(b.Cross(between), a.Cross(between)) / determinant;
    return true;
}

} // namespace brigade
