/*
 * Casts rays against a line segment and computes its bounds and its mass data, which has no
 * weight. The ray is brought into the edge's frame and met with the endless line first, then the
 * meeting point is checked against both ends. The skin widens the bounds but plays no part in the
 * ray cast.
 */
#include "physics/shapes/EdgeShape.h"

#include "physics/common/MathExtensions.h"

namespace brigade::physics
{

std::optional<RayCastOutput> EdgeShape::RayCast(const RayCastInput& ray, const Transform& transform,
                                                int /*childIndex*/) const
{
    const FPVector2 start = transform.ToLocal(ray.P1);
    const FPVector2 translation = transform.ToLocal(ray.P2) - start;
    FPVector2 along = Vertex2() - Vertex1();
    const FP length = NormalizeEx(along);
    const FPVector2 normal = ClockwiseNormal(along);
    const FP speed = normal * translation;
    // A ray parallel to the edge, or one without length, has no speed towards the line and would
    // divide by zero.
    if (speed == 0)
        return std::nullopt;

    // For an edge from (0, 0) to (4, 0) and a ray from (1, 2) to (1, -2), the normal is (0, -1),
    // the speed 4 and the distance 2, so the fraction is 0.5. The transform keeps lengths, so the
    // fraction holds in world space too.
    const FP fraction = normal * (Vertex1() - start) / speed;
    if (fraction < 0 || fraction > ray.MaxFraction)
        return std::nullopt;
    // How far along the edge the ray meets the line, 1 in the example above; both end points still
    // count as hits.
    const FP place = along * (start + fraction * translation - Vertex1());
    if (place < 0 || place > length)
        return std::nullopt;
    // The edge is two-sided, so the normal is turned against the ray's motion.
    return RayCastOutput{transform.Rotation.Rotate(speed > 0 ? -normal : normal), fraction};
}

AABB EdgeShape::ComputeAABB(const Transform& transform, int /*childIndex*/) const
{
    const FPVector2 vertex1 = transform.ToWorld(Vertex1());
    const FPVector2 vertex2 = transform.ToWorld(Vertex2());
    const FPVector2 skin(Radius);
    return {FPVector2::Min(vertex1, vertex2) - skin, FPVector2::Max(vertex1, vertex2) + skin};
}

MassData EdgeShape::ComputeMass(FP /*density*/) const
{
    return {0, FP::Half * (Vertex1() + Vertex2()), 0};
}

} // namespace brigade::physics
