/*
 * Converts between map coordinates and the plane of the physics, and finds points on the edges of
 * boxes. ClosestPointOnBounds chooses the way: near a right angle the box is taken as lying along
 * the axes, with separate cases for points outside and inside, and at other angles the point is
 * clamped in the box's own frame. The functions share no state.
 */
#include "battle/map/bodies/PhysicsHelper.h"

#include "fixedpoint/FPQuaternion.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

FPVector PhysicsHelper::Transform(FPVector direction, FP angle)
{
    if (angle == 0)
        return direction;

    // FPQuaternion::Euler(0, angle, 0) to the bit, without the sines of the other two axes.
    const FP half = angle * FP::Deg2Rad * FP::Half;
    return FPQuaternion(0, FP::SinRadian(half), 0, FP::CosRadian(half)) * direction;
}

FPVector PhysicsHelper::InverseTransformPoint(FPVector pos, FP angle, FPVector point)
{
    return FPQuaternion::Inverse(FPQuaternion::Euler(0, angle, 0)) * (point - pos);
}

FPVector2 PhysicsHelper::Transform(FP angle, FPVector2 v, FPVector2 centerPos)
{
    // ToBoxRadian flips the sign, so a map angle of 90 has sine -1 and cosine 0 and turns (0, 1)
    // into (1, 0).
    const FP sin = FP::SinRadian(ToBoxRadian(angle));
    const FP cos = FP::CosRadian(ToBoxRadian(angle));
    return FPVector2(cos * v.X - sin * v.Y, sin * v.X + cos * v.Y) + centerPos;
}

FPVector PhysicsHelper::ClosestPointOnBounds(FPVector outPos, FPVector center, FPVector size, FP angle, bool isMiddle)
{
    // An angle of 89.7 rounds to 90 and takes this way. The other way ignores isMiddle.
    if (IsForward(angle))
        return ClosestPointOnBoundsNoRotation(outPos, center, size, isMiddle);
    return NormalClosestPointOnBounds(size, outPos, center, angle);
}

FPVector PhysicsHelper::ClosestPointOnBoundsNoRotation(FPVector outPos, FPVector center, FPVector size, bool isMiddle)
{
    // A point on the line of an edge is beyond that edge.
    const auto beyond = [](FP offset, FP half) { return offset <= -half ? -1 : offset >= half ? 1 : 0; };
    const FPVector half = size / 2;
    const int sideX = beyond(outPos.X - center.X, half.X);
    const int sideZ = beyond(outPos.Z - center.Z, half.Z);
    if (sideX == 0 && sideZ == 0)
        return ClosestPointInBounds(outPos, size, center, isMiddle);

    // For a 2 by 2 box around 0, a point at X 3, Z 0.5 has sides 1 and 0 and gives X 1, Z 0.5, or
    // Z 0 for the middle. Two nonzero sides give a corner, whatever isMiddle says.
    const FPVector along = isMiddle ? center : outPos;
    return {sideX == 0 ? along.X : center.X + half.X * sideX, 0, sideZ == 0 ? along.Z : center.Z + half.Z * sideZ};
}

FPVector PhysicsHelper::ClosestPointInBounds(FPVector inPos, FPVector size, FPVector center, bool isMiddle)
{
    const FPVector half = size / 2;
    const FPVector along = isMiddle ? center : inPos;
    const FPVector fromCorner = inPos - center + half;

    // The two diagonals cut the box into a triangle for each side. The second starts one unit from the corner, whatever
    // the width: other clients compute it so.
    const FP slope = size.Z / size.X;
    // In a 1 by 1 box around 0, a point at X 0.25, Z 0 is 0.75 and 0.5 from the corner. Then 0.67
    // < 1 and -2 < -1, so the side at X 0.5 is chosen.
    const bool isBelowRising = fromCorner.Z / fromCorner.X < slope;
    const bool isAboveFalling = fromCorner.Z / (fromCorner.X - 1) < -slope;
    if (isBelowRising)
        return isAboveFalling ? FPVector(center.X + half.X, 0, along.Z) : FPVector(along.X, 0, center.Z - half.Z);
    return isAboveFalling ? FPVector(along.X, 0, center.Z + half.Z) : FPVector(center.X - half.X, 0, along.Z);
}

FPVector PhysicsHelper::NormalClosestPointOnBounds(FPVector size, FPVector pos, FPVector curCenter, FP angle)
{
    const FPVector half = size / 2;
    const FPVector local = InverseTransformPoint(curCenter, angle, pos);
    // Each axis is clamped on its own, the height included: a local X of 3 becomes 1 in a box 2
    // wide.
    return TransformPoint(curCenter, angle, FPVector::Max(FPVector::Min(local, half), -half));
}

physics::AABB PhysicsHelper::GetAABB(const PB_MapDataVec3& pos, const PB_MapDataVec3& size, FP scaleSize)
{
    const FPVector2 center(pos.x(), pos.z());
    const FPVector2 half(FP(size.x()) * scaleSize / 2, FP(size.z()) * scaleSize / 2);
    return {center - half, center + half};
}

} // namespace brigade
