#pragma once

#include "fixedpoint/FPVector2.h"
#include "physics/common/PhysicsSettings.h"

namespace brigade::physics
{

/// The scalar cross product: the velocity of a point at this arm from an angular velocity.
constexpr FPVector2 Cross(FP angularVelocity, FPVector2 arm)
{
    return {-(angularVelocity * arm.Y), angularVelocity * arm.X};
}

/// The vector rotated clockwise by 90 degrees: the outer normal of a counter-clockwise edge, and the tangent of a
/// normal.
constexpr FPVector2 ClockwiseNormal(FPVector2 side)
{
    return {side.Y, -side.X};
}

/// The length of a vector of any size: a battle must not end because something was thrown out of the kitchen.
inline FP Length(FPVector2 vector)
{
    // From here on, the square may overflow.
    constexpr FP large = 32768;
    const FP larger = FPMath::Max(FP::Abs(vector.X), FP::Abs(vector.Y));
    return larger < large ? vector.Magnitude() : FP::OverflowMul(larger, (vector / FPVector2(larger)).Magnitude());
}

/// Normalises the vector and returns its length. A zero vector stays and gives 0.
inline FP NormalizeEx(FPVector2& vector)
{
    const FP length = Length(vector);
    if (length < PhysicsSettings::Epsilon)
        return 0;
    vector /= length;
    return length;
}

/// The normalised vector; a zero vector stays.
inline FPVector2 Direction(FPVector2 vector)
{
    NormalizeEx(vector);
    return vector;
}

} // namespace brigade::physics
