#pragma once

#include "fixedpoint/FPVector2.h"
#include "physics/common/PhysicsSettings.h"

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

/// The length of a vector of any size: a battle must not end because something was thrown out of the kitchen.
inline FP Length(FPVector2 vector)
{
    // From here on, the square may leave the range.
    constexpr FP large = 32768;
    const FP larger = FPMath::Max(FP::Abs(vector.X), FP::Abs(vector.Y));
    return larger < large ? vector.Magnitude() : FP::OverflowMul(larger, (vector / FPVector2(larger)).Magnitude());
}

/// Brings the vector to length 1 and returns its length. A vector without length stays and gives 0.
inline FP NormalizeEx(FPVector2& vector)
{
    const FP length = Length(vector);
    if (length < PhysicsSettings::Epsilon)
        return 0;
    vector /= length;
    return length;
}

/// The vector at length 1; one without length stays.
inline FPVector2 Direction(FPVector2 vector)
{
    NormalizeEx(vector);
    return vector;
}

} // namespace brigade::physics
