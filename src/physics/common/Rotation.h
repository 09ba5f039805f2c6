#pragma once

#include "fixedpoint/FPVector2.h"

namespace brigade::physics
{

/// A turn in the plane, counter-clockwise positive.
struct Rotation
{
    FP Sin;
    FP Cos = 1;

    constexpr Rotation() = default;
    explicit Rotation(FP radians) { Set(radians); }

    void Set(FP radians)
    {
        // Most bodies never turn.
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
    constexpr FPVector2 YAxis() const { return {-Sin, Cos}; }

    constexpr FPVector2 Turn(FPVector2 v) const
    {
        // Most of what is turned are the centres of circles and masses, and most of a kitchen is not turned at all.
        if (v == FPVector2::Zero || IsNone())
            return v;
        return {Cos * v.X - Sin * v.Y, Sin * v.X + Cos * v.Y};
    }
    constexpr FPVector2 TurnBack(FPVector2 v) const
    {
        if (IsNone())
            return v;
        return {Cos * v.X + Sin * v.Y, Cos * v.Y - Sin * v.X};
    }

private:
    constexpr bool IsNone() const { return Sin == 0 && Cos == 1; }

    FP mRadians;
};

} // namespace brigade::physics
