/*
 * Builds convex polygons and answers point, ray, bounds and mass queries on them. Both SetAsBox
 * and Set leave the vertices counter-clockwise, with Normals[i] pointing out of the side from
 * vertex i to the next. TestPoint and RayCast rely on that order, as they treat the polygon as the
 * overlap of the half-planes behind its sides. Set and ComputeMass share CentroidFromFirst, which
 * sums a fan of triangles.
 */
#include "physics/shapes/PolygonShape.h"

#include "physics/common/MathExtensions.h"

#include <algorithm>

namespace brigade::physics
{

namespace
{

/// A third, as the single-precision number nearest to it.
constexpr FP k_inv3 = FP::FromRaw(0x55555580);

/// Area of the polygon, and its centre relative to the first vertex.
FPVector2 CentroidFromFirst(std::span<const FPVector2> vertices, FP& area)
{
    area = 0;
    FPVector2 weighted;
    // Fewer than three vertices give no triangle, so the area stays zero.
    for (size_t i = 1; i + 1 < vertices.size(); ++i)
    {
        const FPVector2 e1 = vertices[i] - vertices[0];
        const FPVector2 e2 = vertices[i + 1] - vertices[0];
        const FP triangle = FP::Half * e1.Cross(e2);
        area += triangle;
        // A triangle's centre is the mean of its corners, and the first one is the zero vector
        // here, which leaves (e1 + e2) / 3, weighted by the area.
        weighted += triangle * k_inv3 * (e1 + e2);
    }
    // A polygon without area would divide by zero, so it gets its first vertex as centre.
    return area > 0 ? weighted / area : FPVector2();
}

} // namespace

void PolygonShape::SetAsBox(FP hx, FP hy)
{
    Count = 4;
    Vertices[0] = {-hx, -hy};
    Vertices[1] = {hx, -hy};
    Vertices[2] = {hx, hy};
    Vertices[3] = {-hx, hy};
    // The normals follow the sides that start at the vertices of the same index: bottom, right,
    // top, left.
    Normals[0] = {0, -1};
    Normals[1] = {1, 0};
    Normals[2] = {0, 1};
    Normals[3] = {-1, 0};
    Centroid = {};
}

void PolygonShape::SetAsBox(FP hx, FP hy, FPVector2 center, FP angle)
{
    SetAsBox(hx, hy);
    Centroid = center;
    const Transform transform{center, Rotation(angle)};
    for (int i = 0; i < Count; ++i)
    {
        Vertices[i] = transform.ToWorld(Vertices[i]);
        // A normal is a direction, so it is turned but not moved.
        Normals[i] = transform.Rotation.Rotate(Normals[i]);
    }
}

void PolygonShape::Set(std::span<const FPVector2> points)
{
    // Welds points that nearly coincide.
    constexpr FP half = FP::Half * PhysicsSettings::LinearSlop;
    // The points are copied before any member changes, so the span may view this shape's own
    // vertices.
    FPVector2 distinct[PhysicsSettings::MaxPolygonVertices];
    int count = 0;
    for (const FPVector2 point : points.first(std::min<size_t>(points.size(), PhysicsSettings::MaxPolygonVertices)))
        if (std::none_of(distinct, distinct + count,
                         [&](FPVector2 other) { return FPVector2::DistanceSquared(point, other) < half * half; }))
            distinct[count++] = point;
    // The fallback box overwrites the count, vertices, normals and centre, so nothing of the
    // earlier shape stays.
    if (count < 3)
        return SetAsBox(1, 1);

    // Gift wrapping, counter-clockwise from the rightmost point (the lowest of those).
    const int first = static_cast<int>(std::ranges::max_element(distinct, distinct + count,
                                                                [](FPVector2 a, FPVector2 b)
                                                                { return a.X < b.X || (a.X == b.X && a.Y > b.Y); }) -
                                       distinct);
    Count = 0;
    int corner = first;
    do
    {
        Vertices[Count++] = distinct[corner];
        // Any point other than the corner itself will do as the first guess.
        int next = corner == 0 ? 1 : 0;
        for (int i = 0; i < count; ++i)
        {
            const FPVector2 side = distinct[next] - distinct[corner];
            const FPVector2 other = distinct[i] - distinct[corner];
            const FP turn = side.Cross(other);
            // A negative turn means that the point lies to the right of the side, so the side
            // cannot belong to the hull. Of points in one line the farthest wins: from (1, -1) the
            // corner (1, 1) is taken and (1, 0) between them is dropped.
            if (i != corner && (turn < 0 || (turn == 0 && other.LengthSquared() > side.LengthSquared())))
                next = i;
        }
        corner = next;
    } while (corner != first && Count < count);

    FP area;
    Centroid = Vertices[0] + CentroidFromFirst({Vertices, static_cast<size_t>(Count)}, area);
    if (Count < 3 || area <= 0)
        return SetAsBox(1, 1);
    for (int i = 0; i < Count; ++i)
        Normals[i] = Direction(ClockwiseNormal(Vertices[(i + 1) % Count] - Vertices[i]));
}

bool PolygonShape::TestPoint(const Transform& transform, FPVector2 point) const
{
    const FPVector2 local = transform.ToLocal(point);
    // A point is outside as soon as it lies in front of one side. Points on the outline count as
    // inside, and the skin is left out.
    for (int i = 0; i < Count; ++i)
        if (Normals[i] * (local - Vertices[i]) > 0)
            return false;
    return true;
}

std::optional<RayCastOutput> PolygonShape::RayCast(const RayCastInput& ray, const Transform& transform,
                                                   int /*childIndex*/) const
{
    const FPVector2 start = transform.ToLocal(ray.P1);
    const FPVector2 translation = transform.ToLocal(ray.P2) - start;

    // Each edge's half-plane clips the ray; what is left lies inside.
    FP entry = 0;
    FP exit = ray.MaxFraction;
    int side = -1;
    for (int i = 0; i < Count; ++i)
    {
        // Negative if the ray starts in front of this side, and a negative speed means that it
        // moves inwards through it.
        const FP distance = Normals[i] * (Vertices[i] - start);
        const FP speed = Normals[i] * translation;
        if (speed == 0)
        {
            // The ray runs parallel to this side, so if it starts in front of it, it stays
            // outside.
            if (distance < 0)
                return std::nullopt;
            continue;
        }
        const FP fraction = distance / speed;
        // The latest entry and the earliest exit count. For a box with half extents 1 and a ray
        // from (-3, 0) to (1, 0), the left side has distance -2 and speed -4, so the ray enters at
        // 0.5.
        if (speed < 0 && fraction > entry)
        {
            entry = fraction;
            side = i;
        }
        else if (speed > 0 && fraction < exit)
            exit = fraction;
        if (exit < entry)
            return std::nullopt;
    }
    // No side was entered after the start, so the ray began inside or on the outline.
    if (side < 0)
        return std::nullopt;
    return RayCastOutput{transform.Rotation.Rotate(Normals[side]), entry};
}

AABB PolygonShape::ComputeAABB(const Transform& transform, int /*childIndex*/) const
{
    AABB box{transform.ToWorld(Vertices[0]), transform.ToWorld(Vertices[0])};
    for (int i = 1; i < Count; ++i)
    {
        const FPVector2 vertex = transform.ToWorld(Vertices[i]);
        box.Combine({vertex, vertex});
    }
    const FPVector2 skin(Radius);
    return {box.LowerBound - skin, box.UpperBound + skin};
}

MassData PolygonShape::ComputeMass(FP density) const
{
    // A triangle fan from the first vertex; then the parallel axis theorem moves the inertia to the origin.
    FP area;
    const FPVector2 center = CentroidFromFirst({Vertices, static_cast<size_t>(Count)}, area);
    FP inertia = 0;
    for (int i = 1; i + 1 < Count; ++i)
    {
        const FPVector2 e1 = Vertices[i] - Vertices[0];
        const FPVector2 e2 = Vertices[i + 1] - Vertices[0];
        const FP squares = e1.LengthSquared() + e1 * e2 + e2.LengthSquared();
        // A triangle's inertia about the first vertex is its cross product times the squares,
        // divided by 12.
        inertia += FP::Half * FP::Half * k_inv3 * e1.Cross(e2) * squares;
    }
    const FP mass = density * area;
    const FPVector2 fromOrigin = Vertices[0] + center;
    // Takes the inertia from the first vertex to the centre, then to the origin. A box with half
    // extents 1 and density 1 has mass 4 and 32/3 about its first vertex; less 4 * 2 this leaves
    // 8/3 about its centre, which is the origin.
    return {mass, fromOrigin, density * inertia + mass * (fromOrigin.LengthSquared() - center.LengthSquared())};
}

} // namespace brigade::physics
