#pragma once

#include "fixedpoint/EngineVectors.h"
#include "fixedpoint/FP.h"
#include "fixedpoint/FPMath.h"

#include <string>

namespace brigade
{

struct FPVector;

/// A point or a direction in the plane. On the kitchen's floor, Y is the Z of space.
///
/// The order of operations must not change: it decides the bits, and a difference is a desync.
struct FPVector2
{
    FP X, Y;

    static const FPVector2 Zero, One, Right, Left, Up, Down, NaN, UnitX, UnitY;

    constexpr FPVector2() = default;
    constexpr FPVector2(FP x, FP y) : X(x), Y(y) {}
    /// Both components take the same value.
    constexpr explicit FPVector2(FP value) : X(value), Y(value) {}
    /// For presentation and input only: a float is not deterministic.
    explicit FPVector2(Vector2 vector) : X(FP::FromFloat(vector.x)), Y(FP::FromFloat(vector.y)) {}
    constexpr void Set(FP x, FP y) { *this = {x, y}; }

    /// (X, Y, 0); defined in FPVector.h.
    constexpr FPVector ToFPVector() const;
    Vector2 GetVector() const { return {X.AsFloat(), Y.AsFloat()}; }
    /// "(1.5, -2.0)", for people.
    std::string ToString() const;

    constexpr bool operator==(const FPVector2&) const = default;
    constexpr bool Equals(FPVector2 other) const { return *this == other; }
    constexpr int GetHashCode() const { return (X + Y).AsInt(); }

    friend constexpr FPVector2 operator+(FPVector2 a, FPVector2 b) { return {a.X + b.X, a.Y + b.Y}; }
    friend constexpr FPVector2 operator-(FPVector2 a, FPVector2 b) { return {a.X - b.X, a.Y - b.Y}; }
    friend constexpr FPVector2 operator-(FPVector2 v) { return {-v.X, -v.Y}; }
    friend constexpr FPVector2 operator*(FPVector2 v, FP scale) { return {v.X * scale, v.Y * scale}; }
    friend constexpr FPVector2 operator*(FP scale, FPVector2 v) { return v * scale; }
    /// The dot product.
    friend constexpr FP operator*(FPVector2 a, FPVector2 b) { return a.X * b.X + a.Y * b.Y; }
    /// Multiplies by the reciprocal, so the bits differ from a division of each component. A zero divisor negates.
    friend constexpr FPVector2 operator/(FPVector2 v, FP divisor) { return v * (FP::One / divisor); }
    /// Divides each component by its own divisor.
    friend constexpr FPVector2 operator/(FPVector2 a, FPVector2 b) { return {a.X / b.X, a.Y / b.Y}; }
    constexpr FPVector2& operator+=(FPVector2 other) { return *this = *this + other; }
    constexpr FPVector2& operator-=(FPVector2 other) { return *this = *this - other; }
    constexpr FPVector2& operator*=(FP scale) { return *this = *this * scale; }
    constexpr FPVector2& operator/=(FP divisor) { return *this = *this / divisor; }

    static constexpr FPVector2 Add(FPVector2 a, FPVector2 b) { return a + b; }
    static constexpr FPVector2 Subtract(FPVector2 a, FPVector2 b) { return a - b; }
    static constexpr FPVector2 Negate(FPVector2 v) { return -v; }
    static constexpr FPVector2 Multiply(FPVector2 v, FP scale) { return v * scale; }
    static constexpr FPVector2 Multiply(FPVector2 a, FPVector2 b) { return Scale(a, b); }
    static constexpr FPVector2 Divide(FPVector2 v, FP divisor) { return v / divisor; }
    static constexpr FPVector2 Divide(FPVector2 a, FPVector2 b) { return a / b; }
    static constexpr FPVector2 Scale(FPVector2 a, FPVector2 b) { return {a.X * b.X, a.Y * b.Y}; }
    constexpr void Scale(FPVector2 other) { *this = Scale(*this, other); }
    static constexpr FPVector2 Abs(FPVector2 v) { return {FPMath::Abs(v.X), FPMath::Abs(v.Y)}; }

    static constexpr FP Dot(FPVector2 a, FPVector2 b) { return a * b; }
    constexpr FP Dot(FPVector2 other) const { return *this * other; }
    /// Positive when the other direction lies counter-clockwise of this one.
    constexpr FP Cross(FPVector2 other) const { return X * other.Y - Y * other.X; }
    /// Whether the vertex a, b, c turns counter-clockwise; three points on a line do as well.
    static constexpr bool OrientedCCW(FPVector2 a, FPVector2 b, FPVector2 c) { return (a - c).Cross(b - c) >= 0; }

    constexpr FP LengthSquared() const { return *this * *this; }
    constexpr FP SquareMagnitude() const { return LengthSquared(); }
    /// Throws when the squared length overflows, from about 46340 on, as does everything that normalises.
    FP Magnitude() const { return FP::Sqrt(LengthSquared()); }
    static constexpr FP DistanceSquared(FPVector2 a, FPVector2 b) { return (a - b).LengthSquared(); }
    static FP Distance(FPVector2 a, FPVector2 b) { return (a - b).Magnitude(); }

    /// The unit vector; the zero vector stays as it is.
    FPVector2 Normalized() const { return *this / Magnitude(); }
    static FPVector2 Normalize(FPVector2 value) { return value.Normalized(); }
    FPVector2 Normalize() { return *this = Normalized(); }
    /// Brings every vector to this length, shorter ones too.
    static FPVector2 ClampMagnitude(FPVector2 vector, FP maxLength) { return vector.Normalized() * maxLength; }
    /// In degrees, 0 to 180.
    static FP Angle(FPVector2 a, FPVector2 b);
    /// Reflects off a surface with this unit normal.
    static constexpr FPVector2 Reflect(FPVector2 vector, FPVector2 normal)
    {
        return vector - normal * (2 * Dot(vector, normal));
    }

    // The functions of FPMath, for X and Y apart.

    static constexpr FPVector2 Min(FPVector2 a, FPVector2 b) { return {FPMath::Min(a.X, b.X), FPMath::Min(a.Y, b.Y)}; }
    static constexpr FPVector2 Max(FPVector2 a, FPVector2 b) { return {FPMath::Max(a.X, b.X), FPMath::Max(a.Y, b.Y)}; }
    static constexpr FPVector2 Clamp(FPVector2 value, FPVector2 min, FPVector2 max)
    {
        return {FPMath::Clamp(value.X, min.X, max.X), FPMath::Clamp(value.Y, min.Y, max.Y)};
    }
    static constexpr FPVector2 Lerp(FPVector2 value1, FPVector2 value2, FP amount)
    {
        return {FPMath::Lerp(value1.X, value2.X, amount), FPMath::Lerp(value1.Y, value2.Y, amount)};
    }
    /// Clamps all the same, as Lerp does.
    static constexpr FPVector2 LerpUnclamped(FPVector2 value1, FPVector2 value2, FP amount)
    {
        return Lerp(value1, value2, amount);
    }
    static FPVector2 SmoothStep(FPVector2 value1, FPVector2 value2, FP amount)
    {
        return {FPMath::SmoothStep(value1.X, value2.X, amount), FPMath::SmoothStep(value1.Y, value2.Y, amount)};
    }
    static constexpr FPVector2 Barycentric(FPVector2 value1, FPVector2 value2, FPVector2 value3, FP amount1, FP amount2)
    {
        return {FPMath::Barycentric(value1.X, value2.X, value3.X, amount1, amount2),
                FPMath::Barycentric(value1.Y, value2.Y, value3.Y, amount1, amount2)};
    }
    static FPVector2 CatmullRom(FPVector2 value1, FPVector2 value2, FPVector2 value3, FPVector2 value4, FP amount)
    {
        return {FPMath::CatmullRom(value1.X, value2.X, value3.X, value4.X, amount),
                FPMath::CatmullRom(value1.Y, value2.Y, value3.Y, value4.Y, amount)};
    }
    static FPVector2 Hermite(FPVector2 value1, FPVector2 tangent1, FPVector2 value2, FPVector2 tangent2, FP amount)
    {
        return {FPMath::Hermite(value1.X, tangent1.X, value2.X, tangent2.X, amount),
                FPMath::Hermite(value1.Y, tangent1.Y, value2.Y, tangent2.Y, amount)};
    }
};

inline constexpr FPVector2 FPVector2::Zero{0, 0};
inline constexpr FPVector2 FPVector2::One{1, 1};
inline constexpr FPVector2 FPVector2::Right{1, 0};
inline constexpr FPVector2 FPVector2::Left{-1, 0};
inline constexpr FPVector2 FPVector2::Up{0, 1};
inline constexpr FPVector2 FPVector2::Down{0, -1};
inline constexpr FPVector2 FPVector2::NaN{FP::NaN, FP::NaN};
inline constexpr FPVector2 FPVector2::UnitX{1, 0};
inline constexpr FPVector2 FPVector2::UnitY{0, 1};

} // namespace brigade
