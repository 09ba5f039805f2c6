#pragma once

#include "fixedpoint/FPVector2.h"

namespace brigade::physics
{

/// A rotation in the plane, counter-clockwise positive.
struct Rotation
{
    FP Sin;
    FP Cos = 1;

    constexpr Rotation() = default;
    explicit Rotation(FP radians) { Set(radians); }

    void Set(FP radians)
    {
        // Most bodies never rotate.
        if (radians == mRadians)
            return;
        Sin = FPMath::SinRadian(radians);
        Cos = FPMath::CosRadian(radians);
        mRadians = radians;
    }

    /// In degrees.
    constexpr FP Angle() const { return mRadians * FP::Rad2Deg; }
    /// In radians, from sine and cosine, so only nearly what was set.
    FP Radian() const { return FP::Atan2(Sin, Cos); }
    constexpr FPVector2 XAxis() const { return {Cos, Sin}; }

    constexpr FPVector2 Rotate(FPVector2 v) const
    {
        // Fast path: most centres of circles and of masses are at the origin, and most of a kitchen is not rotated.
        if (v == FPVector2::Zero || IsIdentity())
            return v;
        return {Cos * v.X - Sin * v.Y, Sin * v.X + Cos * v.Y};
    }
    constexpr FPVector2 InverseRotate(FPVector2 v) const
    {
        if (IsIdentity())
            return v;
        return {Cos * v.X + Sin * v.Y, Cos * v.Y - Sin * v.X};
    }

private:
    constexpr bool IsIdentity() const { return Sin == 0 && Cos == 1; }

    FP mRadians;
};

} // namespace brigade::physics
