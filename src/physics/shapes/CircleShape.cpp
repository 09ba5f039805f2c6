/*
 * Tests points and rays against a circle and computes its bounds and mass. The centre is stored in
 * the body's frame, so the world queries first bring it to world space, while the mass data stays
 * in the body's frame.
 */
#include "physics/shapes/CircleShape.h"

#include "physics/common/MathExtensions.h"

namespace brigade::physics
{

bool CircleShape::TestPoint(const Transform& transform, FPVector2 point) const
{
    return FPVector2::DistanceSquared(point, transform.ToWorld(Position)) <= Radius * Radius;
}

std::optional<RayCastOutput> CircleShape::RayCast(const RayCastInput& ray, const Transform& transform,
                                                  int /*childIndex*/) const
{
    const FPVector2 start = ray.P1 - transform.ToWorld(Position);
    FPVector2 direction = ray.P2 - ray.P1;
    // Direction becomes a unit vector here, so the distances below are in world units until the
    // division by length turns them back into a fraction.
    const FP length = NormalizeEx(direction);

    // Along the ray, the circle reaches from the point nearest to its centre this far to both sides.
    const FP nearest = -(start * direction);
    const FP reachSquared = Radius * Radius - (start + nearest * direction).LengthSquared();
    // A negative square means that the line passes the circle by, and must be caught before the
    // root. A ray without length must be caught before the division.
    if (length == 0 || reachSquared < 0)
        return std::nullopt;
    // With radius 1 around the origin, a ray from (-3, 0) to (1, 0) has nearest 3 and reach 1, so
    // it enters at 2, which is fraction 0.5 of its length 4.
    const FP entry = nearest - FPMath::Sqrt(reachSquared);
    // A negative entry means that the ray starts inside the circle or that the circle lies behind
    // it.
    if (entry < 0 || entry > ray.MaxFraction * length)
        return std::nullopt;
    return RayCastOutput{Direction(start + entry * direction), entry / length};
}

AABB CircleShape::ComputeAABB(const Transform& transform, int /*childIndex*/) const
{
    const FPVector2 center = transform.ToWorld(Position);
    const FPVector2 extents(Radius);
    return {center - extents, center + extents};
}

MassData CircleShape::ComputeMass(FP density) const
{
    const FP squaredRadius = Radius * Radius;
    const FP mass = density * PhysicsSettings::Pi * squaredRadius;
    // The inertia of a disc about its centre, moved to the body's origin by the parallel axis
    // theorem. Radius 2 and a centre 3 away from the origin give mass * (2 + 9).
    return {mass, Position, mass * (FP::Half * squaredRadius + Position.LengthSquared())};
}

} // namespace brigade::physics
