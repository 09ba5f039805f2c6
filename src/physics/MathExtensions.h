#pragma once

#include "fixedpoint/FPVector2.h"
#include "physics/PhysicsSettings.h"

namespace brigade::physics
{

/// The velocity that a turn of the given speed gives to a point at this arm.
constexpr FPVector2 Cross(FP turn, FPVector2 arm)
{
    return {-(turn * arm.Y), turn * arm.X};
}

/// The vector turned clockwise by a quarter: the outer normal of a counter-clockwise side, and the tangent of a normal.
constexpr FPVector2 ClockwiseNormal(FPVector2 side)
{
    return {side.Y, -side.X};
}

/// Brings the vector to length 1 and returns its length. A vector without length stays and gives 0.
inline FP NormalizeEx(FPVector2& vector)
{
    const FP length = vector.Magnitude();
    if (length < PhysicsSettings::Epsilon)
        return 0;
    vector /= length;
    return length;
}

} // namespace brigade::physics
