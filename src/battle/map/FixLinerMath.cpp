/*
 * Answers point and segment questions on the floor with cross products and bounding boxes.
 * InsidePolygon builds on the two segment tests.
 */
#include "battle/map/FixLinerMath.h"

#include "physics/common/AABB.h"

namespace brigade
{
namespace
{

physics::AABB SegmentBounds(FPVector2 a, FPVector2 b)
{
    return {FPVector2::Min(a, b), FPVector2::Max(a, b)};
}

} // namespace

bool FixLinerMath::Online(FPVector2 a, FPVector2 b, FPVector2 p)
{
    // A zero cross product only puts p on the line; the box keeps (3, 3) off the segment from (0,
    // 0) to (2, 2).
    return Multiply(b, p, a) == 0 && SegmentBounds(a, b).Contains({p, p});
}

bool FixLinerMath::Inter_SS(FPVector2 a1, FPVector2 a2, FPVector2 b1, FPVector2 b2)
{
    // The swapped arguments make each product non-negative when the ends lie on opposite sides or
    // on the line; the boxes rule out collinear segments that lie apart.
    return SegmentBounds(a1, a2).Overlaps(SegmentBounds(b1, b2)) && Multiply(b1, a2, a1) * Multiply(a2, b2, a1) >= 0 &&
           Multiply(a1, b2, b1) * Multiply(b2, a2, b1) >= 0;
}

bool FixLinerMath::InsidePolygon(std::span<const FPVector2> vertices, FPVector2 p)
{
    bool inside = false;
    for (size_t i = 0; i < vertices.size(); ++i)
    {
        const FPVector2 a = vertices[i];
        const FPVector2 b = vertices[(i + 1) % vertices.size()];
        if (Online(a, b, p))
            return true;

        // A vertex on the ray counts once, for the edge that lies below it.
        if (a.Y != b.Y && FPMath::Min(a.Y, b.Y) != p.Y && Inter_SS(p, {Infinity, p.Y}, a, b))
            inside = !inside;
    }
    return inside;
}

FPVector2 FixLinerMath::RotDir(FPVector2 dir, FP degrees)
{
    const FP cos = FPMath::Cos(degrees);
    const FP sin = FPMath::Sin(degrees);
    // Turns from Z towards X: (0, 1) by 90 degrees becomes (1, 0).
    return {dir.X * cos + dir.Y * sin, -dir.X * sin + dir.Y * cos};
}

} // namespace brigade
