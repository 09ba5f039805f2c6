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
    Rotation(FP sine, FP cosine) : Sin(sine), Cos(cosine), mAngle(Radian() * FP::Rad2Deg) {}

    void Set(FP radians)
    {
        Sin = FPMath::SinRadian(radians);
        Cos = FPMath::CosRadian(radians);
        mAngle = radians * FP::Rad2Deg;
    }

    /// In degrees.
    constexpr FP Angle() const { return mAngle; }
    /// In radians, from sine and cosine, so only nearly what was set.
    FP Radian() const { return FP::Atan2(Sin, Cos); }
    constexpr FPVector2 XAxis() const { return {Cos, Sin}; }
    constexpr FPVector2 YAxis() const { return {-Sin, Cos}; }

    constexpr FPVector2 Turn(FPVector2 v) const { return {Cos * v.X - Sin * v.Y, Sin * v.X + Cos * v.Y}; }
    constexpr FPVector2 TurnBack(FPVector2 v) const { return {Cos * v.X + Sin * v.Y, Cos * v.Y - Sin * v.X}; }

private:
    FP mAngle;
};

} // namespace brigade::physics
