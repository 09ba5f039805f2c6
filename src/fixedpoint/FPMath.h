#pragma once

#include "fixedpoint/FP.h"

#include <utility>

namespace brigade
{

struct FPMatrix;
struct FPVector;

/// Scalar functions on FP. Angles are in degrees, except for Tan, SinRadian and CosRadian.
class FPMath
{
public:
    static constexpr FP Pi = FP::Pi;
    static constexpr FP PiOver2 = FP::PiOver2;
    static constexpr FP Epsilon = FP::Epsilon;
    static constexpr FP Deg2Rad = FP::Deg2Rad;
    static constexpr FP Rad2Deg = FP::Rad2Deg;
    static constexpr FP Infinity = FP::MaxValue;

    static FP Sqrt(FP number) { return FP::Sqrt(number); }
    static constexpr FP Max(FP value1, FP value2) { return value2 < value1 ? value1 : value2; }
    static constexpr FP Max(FP value1, FP value2, FP value3) { return Max(Max(value1, value2), value3); }
    static constexpr FP Min(FP value1, FP value2) { return value1 < value2 ? value1 : value2; }
    /// Looks at the lower bound first, should the bounds be the wrong way round.
    static constexpr FP Clamp(FP value, FP min, FP max) { return value < min ? min : value > max ? max : value; }
    static constexpr FP Clamp01(FP value) { return Clamp(value, 0, 1); }
    static constexpr FP Abs(FP value) { return FP::Abs(value); }
    static constexpr int Sign(FP value) { return FP::Sign(value); }
    static constexpr FP Floor(FP value) { return FP::Floor(value); }
    static constexpr FP Ceiling(FP value) { return FP::Ceiling(value); }
    static constexpr FP Round(FP value) { return FP::Round(value); }
    /// What is left above Floor.
    static constexpr FP Frac(FP x) { return x - Floor(x); }
    static constexpr FP Distance(FP value1, FP value2) { return Abs(value1 - value2); }
    /// Whether the two are less than 0.001 apart.
    static constexpr bool EqualAbs(FP a, FP b) { return Abs(a - b) < FP::EN3; }
    template <class T>
    static constexpr void Swap(T& a, T& b)
    {
        std::swap(a, b);
    }
    /// Exchanges two elements of a list.
    template <class List>
    static constexpr void Swap(List& list, int indexA, int indexB)
    {
        std::swap(list[indexA], list[indexB]);
    }

    static FP Sin(FP degree) { return FP::SinRadian(degree * Deg2Rad); }
    static FP Cos(FP degree) { return FP::CosRadian(degree * Deg2Rad); }
    static FP Tan(FP radian) { return FP::Tan(radian); }
    static FP SinRadian(FP radian) { return FP::SinRadian(radian); }
    static FP CosRadian(FP radian) { return FP::CosRadian(radian); }
    static FP Asin(FP value) { return FP::Asin(value) * Rad2Deg; }
    static FP Acos(FP value) { return FP::Acos(value) * Rad2Deg; }
    static FP Atan(FP value) { return FP::Atan(value) * Rad2Deg; }
    static FP Atan2(FP y, FP x) { return FP::Atan2(y, x) * Rad2Deg; }

    static constexpr FP Lerp(FP value1, FP value2, FP amount) { return value1 + (value2 - value1) * Clamp01(amount); }
    /// The amount that makes Lerp return the given value.
    static constexpr FP InverseLerp(FP value1, FP value2, FP value);
    static constexpr FP Barycentric(FP value1, FP value2, FP value3, FP amount1, FP amount2);
    /// A Catmull-Rom spline from value2 to value3; the other two are control points.
    static FP CatmullRom(FP value1, FP value2, FP value3, FP value4, FP amount);
    static FP Hermite(FP value1, FP tangent1, FP value2, FP tangent2, FP amount);
    static FP SmoothStep(FP value1, FP value2, FP amount) { return Hermite(value1, 0, value2, 0, Clamp01(amount)); }
    static constexpr FP MoveTowards(FP current, FP target, FP maxDelta);
    /// A critically damped spring towards a target; the caller keeps the velocity.
    static FP SmoothDamp(FP current, FP target, FP& currentVelocity, FP smoothTime, FP maxSpeed,
                         FP deltaTime = FP::EN2);
    static FP SmoothDamp(FP current, FP target, FP& currentVelocity, FP smoothTime);

    /// Throws std::out_of_range unless x is positive.
    static FP Ln(FP x) { return Log2(x) * FP::Ln2; }
    /// A fractional exponent needs a positive base, or Pow throws std::out_of_range.
    static FP Pow(FP base, FP exponent);
    static FP Exp(FP value) { return Pow(FP::E, value); }
    static FP Pow2(FP x);
    static FP Log2(FP x);

    /// Brings t into [0, length).
    static constexpr FP Repeat(FP t, FP length) { return t - Floor(t / length) * length; }
    /// The shortest signed difference of two headings, in (-180, 180].
    static constexpr FP DeltaAngle(FP current, FP target);
    static constexpr FP MoveTowardsAngle(FP current, FP target, FP maxDelta);
    /// The shorter turn between two headings from 0 to 360; half a turn goes down from a smaller heading, up from a
    /// larger one.
    static constexpr FP GetRotationDegree(FP degreeA, FP degreeB);

    // On vectors; include FPVector.h to call them.

    /// The heading of a direction on the floor, from 0 to 360: +Z is 0, +X is 90.
    static FP GetDegree(FPVector direction);
    /// The angle between two directions; beyond 180 when the first points to -X, wherever the second points.
    static FP GetDegree(FPVector direction1, FPVector direction2);
    /// The direction on the floor with this heading.
    static FPVector GetDirection(FP degree);
    /// A point on the quadratic Bezier curve with the control point p1, and its derivative.
    static FPVector GetPoint(FPVector p0, FPVector p1, FPVector p2, FP t);
    static FPVector GetFirstDerivative(FPVector p0, FPVector p1, FPVector p2, FP t);
    /// The same for the cubic curve; t is clamped.
    static FPVector GetPoint(FPVector p0, FPVector p1, FPVector p2, FPVector p3, FP t);
    static FPVector GetFirstDerivative(FPVector p0, FPVector p1, FPVector p2, FPVector p3, FP t);
    /// The absolute value of each element.
    static FPMatrix Absolute(const FPMatrix& matrix);
};

constexpr FP FPMath::InverseLerp(FP value1, FP value2, FP value)
{
    return value1 == value2 ? FP::Zero : Clamp01((value - value1) / (value2 - value1));
}

constexpr FP FPMath::Barycentric(FP value1, FP value2, FP value3, FP amount1, FP amount2)
{
    return value1 + (value2 - value1) * amount1 + (value3 - value1) * amount2;
}

constexpr FP FPMath::MoveTowards(FP current, FP target, FP maxDelta)
{
    FP difference = target - current;
    return maxDelta < Abs(difference) ? current + maxDelta * Sign(difference) : target;
}

constexpr FP FPMath::DeltaAngle(FP current, FP target)
{
    FP turn = Repeat(target - current, 360);
    return turn > 180 ? turn - 360 : turn;
}

constexpr FP FPMath::MoveTowardsAngle(FP current, FP target, FP maxDelta)
{
    return MoveTowards(current, current + DeltaAngle(current, target), maxDelta);
}

constexpr FP FPMath::GetRotationDegree(FP degreeA, FP degreeB)
{
    FP direct = degreeB - degreeA;
    FP acrossZero = degreeA < degreeB ? degreeB - 360 + -degreeA : 360 - degreeA + degreeB;
    return Abs(direct) < Abs(acrossZero) ? direct : acrossZero;
}

} // namespace brigade
