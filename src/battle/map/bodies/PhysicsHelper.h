#pragma once

#include "battle/map/MapRecords.h"
#include "physics/common/AABB.h"

namespace brigade
{

/// Geometry between the kitchen and the plane of the physics. A map angle is in degrees about the vertical axis and
/// turns +Z towards +X; a body's angle is in radians and turns the other way. Sizes are full extents.
class PhysicsHelper
{
public:
    /// Brings degrees into [0, 360]; 360 stays.
    static constexpr FP FormatAngle(FP angle)
    {
        if (angle > 360)
            return angle % 360;
        return angle >= 0 ? angle : angle + FP(-360) * FP::Floor(angle / 360);
    }
    static constexpr FP ToBoxRadian(FP angle) { return FP::Deg2Rad * -angle; }
    static constexpr FP ToMapAngle(FP radian) { return -FP::Rad2Deg * radian; }
    /// Whether the angle rounds to a multiple of 90 degrees.
    static constexpr bool IsForward(FP angle) { return FP::Round(angle) % 90 == 0; }

    /// Turns a vector about the vertical axis, or back.
    static FPVector Transform(FPVector direction, FP angle);
    static FPVector InverseTransform(FPVector direction, FP angle) { return Transform(direction, -angle); }
    /// From the frame at pos to the world, or back.
    static FPVector TransformPoint(FPVector pos, FP angle, FPVector point) { return Transform(point, angle) + pos; }
    static FPVector InverseTransformPoint(FPVector pos, FP angle, FPVector point);
    /// TransformPoint in the plane of the physics.
    static FPVector2 Transform(FP angle, FPVector2 v, FPVector2 centerPos);
    /// The turned size without signs: the extents of a turned box only at multiples of 90 degrees.
    static FPVector TransformSize(FPVector size, FP angle) { return FPVector::Abs(Transform(size, angle)); }

    /// The point of a box that is closest to another. At multiples of 90 degrees the size must come already turned, and
    /// isMiddle gives the middle of the closest side.
    static FPVector ClosestPointOnBounds(FPVector outPos, FPVector center, FPVector size, FP angle, bool isMiddle);
    /// For a box along the axes; the result lies on the floor.
    static FPVector ClosestPointOnBoundsNoRotation(FPVector outPos, FPVector center, FPVector size, bool isMiddle);
    /// The same from a point inside; exact only for a box one unit wide.
    static FPVector ClosestPointInBounds(FPVector inPos, FPVector size, FPVector center, bool isMiddle);
    /// For a turned box; a point inside stays where it is.
    static FPVector NormalClosestPointOnBounds(FPVector size, FPVector pos, FPVector curCenter, FP angle);

    /// The box around a position, in the records' own numbers: they are not divided by ten.
    static physics::AABB GetAABB(const PB_MapDataVec3& pos, const PB_MapDataVec3& size, FP scaleSize);
    /// The border counts as inside; the height does not matter.
    static constexpr bool AABBContainsPoint(const physics::AABB& box, FPVector point)
    {
        return box.LowerBound.X <= point.X && box.LowerBound.Y <= point.Z && point.X <= box.UpperBound.X &&
               point.Z <= box.UpperBound.Y;
    }
};

} // namespace brigade
