#pragma once

#include "fixedpoint/FPVector2.h"

namespace brigade
{

struct FPMatrix;
struct FPVector4;

/// A point or a direction in space: the floor is X and Z, Y is the height.
///
/// The order of operations must not change: it decides the bits, and a difference is a desync.
struct FPVector
{
    FP X, Y, Z;

    static const FPVector Zero, One, MinValue, MaxValue, NaN;
    static const FPVector Left, Right, Up, Down, Back, Forward;
    static const FPVector UnitX, NegativeUnitX, UnitY, NegativeUnitY, UnitZ, NegativeUnitZ;
    /// The diagonals of the floor: "up" is +Z here, "down" is -Z.
    static const FPVector LeftDown, RightDown, LeftUp, RightUp;

    constexpr FPVector() = default;
    constexpr FPVector(FP x, FP y, FP z) : X(x), Y(y), Z(z) {}
    /// All components take the same value.
    constexpr explicit FPVector(FP xyz) : X(xyz), Y(xyz), Z(xyz) {}
    /// (X, Y, 0), as it lies; EngineVectorExtension::ToYZero3D puts a point of the floor into space.
    constexpr FPVector(FPVector2 v) : X(v.X), Y(v.Y) {}
    /// For presentation and input only: a float is not deterministic.
    explicit FPVector(Vector3 v) : X(FP::FromFloat(v.x)), Y(FP::FromFloat(v.y)), Z(FP::FromFloat(v.z)) {}
    static constexpr FPVector FromVector3Int(Vector3Int v) { return {v.x, v.y, v.z}; }
    constexpr void Set(FP x, FP y, FP z) { *this = {x, y, z}; }

    constexpr FPVector2 ToFPVector2() const { return {X, Y}; }
    constexpr FPVector2 ToXY() const { return {X, Y}; }
    /// The place on the floor below the point.
    constexpr FPVector2 ToXZ() const { return {X, Z}; }
    /// (X, Y, Z, 1); defined in FPVector4.h.
    constexpr FPVector4 ToFPVector4() const;
    /// The nearest integers; halves go up.
    constexpr Vector3Int ToVector3Int() const;
    Vector3 GetVector() const { return {X.AsFloat(), Y.AsFloat(), Z.AsFloat()}; }
    /// "(1.5, -2.0, 0.0)", for people.
    std::string ToString() const;

    constexpr bool operator==(const FPVector&) const = default;
    constexpr bool Equals(FPVector other) const { return *this == other; }
    constexpr int GetHashCode() const { return X.GetHashCode() ^ Y.GetHashCode() ^ Z.GetHashCode(); }

    friend constexpr FPVector operator+(FPVector a, FPVector b) { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
    friend constexpr FPVector operator-(FPVector a, FPVector b) { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
    friend constexpr FPVector operator-(FPVector v) { return {-v.X, -v.Y, -v.Z}; }
    friend constexpr FPVector operator*(FPVector v, FP scale) { return {v.X * scale, v.Y * scale, v.Z * scale}; }
    friend constexpr FPVector operator*(FP scale, FPVector v) { return v * scale; }
    /// The dot product.
    friend constexpr FP operator*(FPVector a, FPVector b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z; }
    /// The cross product.
    friend constexpr FPVector operator%(FPVector a, FPVector b) { return Cross(a, b); }
    /// Divides each component, unlike FPVector2, which multiplies by the reciprocal.
    friend constexpr FPVector operator/(FPVector v, FP divisor)
    {
        return {v.X / divisor, v.Y / divisor, v.Z / divisor};
    }
    constexpr FPVector& operator+=(FPVector other) { return *this = *this + other; }
    constexpr FPVector& operator-=(FPVector other) { return *this = *this - other; }
    constexpr FPVector& operator*=(FP scale) { return *this = *this * scale; }
    constexpr FPVector& operator/=(FP divisor) { return *this = *this / divisor; }

    static constexpr FPVector Add(FPVector a, FPVector b) { return a + b; }
    static constexpr FPVector Subtract(FPVector a, FPVector b) { return a - b; }
    static constexpr FPVector Multiply(FPVector v, FP scale) { return v * scale; }
    static constexpr FPVector Divide(FPVector v, FP divisor) { return v / divisor; }
    static constexpr FPVector Negate(FPVector v) { return -v; }
    constexpr void Negate() { *this = -*this; }
    static constexpr FPVector Scale(FPVector a, FPVector b) { return {a.X * b.X, a.Y * b.Y, a.Z * b.Z}; }
    constexpr void Scale(FPVector other) { *this = Scale(*this, other); }
    static constexpr FPVector Abs(FPVector v) { return {FP::Abs(v.X), FP::Abs(v.Y), FP::Abs(v.Z)}; }
    constexpr FPVector Abs() { return *this = Abs(*this); }
    static constexpr FPVector Min(FPVector a, FPVector b);
    static constexpr FPVector Max(FPVector a, FPVector b);
    static constexpr void Swap(FPVector& a, FPVector& b) { FPMath::Swap(a, b); }
    constexpr void MakeZero() { *this = {}; }
    /// Extrapolates for percent outside [0, 1].
    static constexpr FPVector Lerp(FPVector from, FPVector to, FP percent) { return from + (to - from) * percent; }

    static constexpr FP Dot(FPVector a, FPVector b) { return a * b; }
    constexpr FP Dot(FPVector other) const { return *this * other; }
    static constexpr FPVector Cross(FPVector a, FPVector b)
    {
        return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X};
    }

    constexpr FP SqrMagnitude() const { return *this * *this; }
    constexpr FP SquareMagnitude() const { return SqrMagnitude(); }
    /// Throws when the squared length overflows, from about 46340 on, as does everything that normalises.
    FP Magnitude() const { return FP::Sqrt(SqrMagnitude()); }
    static constexpr FP DistanceSq(FPVector a, FPVector b) { return (a - b).SqrMagnitude(); }
    static FP Distance(FPVector a, FPVector b) { return (a - b).Magnitude(); }
    /// Also true for the tiny vectors whose squares round down to nothing.
    constexpr bool IsZero() const { return SqrMagnitude() == 0; }
    constexpr bool IsNearlyZero() const { return SqrMagnitude() < FPMath::Epsilon; }
    constexpr bool IsNormalized() const { return FPMath::Abs(SqrMagnitude() - FP::One) <= FP::EN4; }
    bool IsPerpendicular(FPVector other) const;

    /// The unit vector; the zero vector stays as it is.
    FPVector Normalized() const { return *this * (FP::One / Magnitude()); }
    static FPVector Normalize(FPVector value) { return value.Normalized(); }
    FPVector Normalize() { return *this = Normalized(); }
    /// Brings every vector to this length, shorter ones too.
    static FPVector ClampMagnitude(FPVector vector, FP maxLength) { return vector.Normalized() * maxLength; }

    /// The projection onto a normal of any length; zero for one that is nearly zero.
    static constexpr FPVector Project(FPVector vector, FPVector onNormal);
    /// The projection onto a unit direction.
    static constexpr FPVector ProjectToNorm(FPVector vector, FPVector direction)
    {
        return direction * Dot(vector, direction);
    }
    static constexpr FPVector ProjectOnPlane(FPVector vector, FPVector planeNormal)
    {
        return vector - Project(vector, planeNormal);
    }

    /// In degrees, 0 to 180.
    static FP Angle(FPVector from, FPVector to);
    /// Angle, negative when the rotation runs against the axis, and 0 when it has no sense.
    static FP SignedAngle(FPVector from, FPVector to, FPVector axis);

    /// A vector perpendicular to this one and the hint, not normalised; hint2 serves where both are parallel.
    FPVector Perpendicular(FPVector hint = Up, FPVector hint2 = Forward) const;
    /// The unit vector perpendicular to this one and to Perpendicular.
    FPVector AnotherPerpendicular(FPVector hint = Up, FPVector hint2 = Forward) const
    {
        return Normalize(Cross(*this, Perpendicular(hint, hint2)));
    }

    /// Mirrors about the normal itself, not about the surface.
    constexpr FPVector Reflect(FPVector normal) const { return 2 * ProjectToNorm(*this, normal) - *this; }
    /// Refraction by Snell's law. Other clients do not normalise it either.
    FPVector Refract(FPVector normal, FP negativeSideRefractionIndex, FP positiveSideRefractionIndex) const;

    /// Row vector times matrix; defined in FPMatrix.h.
    static constexpr FPVector Transform(FPVector position, const FPMatrix& matrix);
    /// Row vector times the transposed matrix; defined in FPMatrix.h.
    static constexpr FPVector TransposedTransform(FPVector position, const FPMatrix& matrix);
};

inline constexpr FPVector FPVector::Zero{0, 0, 0};
inline constexpr FPVector FPVector::One{1, 1, 1};
inline constexpr FPVector FPVector::MinValue{FP::MinValue};
inline constexpr FPVector FPVector::MaxValue{FP::MaxValue};
inline constexpr FPVector FPVector::NaN{FP::NaN};
inline constexpr FPVector FPVector::Left{-1, 0, 0};
inline constexpr FPVector FPVector::Right{1, 0, 0};
inline constexpr FPVector FPVector::Up{0, 1, 0};
inline constexpr FPVector FPVector::Down{0, -1, 0};
inline constexpr FPVector FPVector::Back{0, 0, -1};
inline constexpr FPVector FPVector::Forward{0, 0, 1};
inline constexpr FPVector FPVector::UnitX{1, 0, 0};
inline constexpr FPVector FPVector::NegativeUnitX{-1, 0, 0};
inline constexpr FPVector FPVector::UnitY{0, 1, 0};
inline constexpr FPVector FPVector::NegativeUnitY{0, -1, 0};
inline constexpr FPVector FPVector::UnitZ{0, 0, 1};
inline constexpr FPVector FPVector::NegativeUnitZ{0, 0, -1};
inline constexpr FPVector FPVector::LeftDown{-1, 0, -1};
inline constexpr FPVector FPVector::RightDown{1, 0, -1};
inline constexpr FPVector FPVector::LeftUp{-1, 0, 1};
inline constexpr FPVector FPVector::RightUp{1, 0, 1};

constexpr FPVector FPVector2::ToFPVector() const
{
    return {X, Y, 0};
}

constexpr Vector3Int FPVector::ToVector3Int() const
{
    return {FP::Round(X).AsInt(), FP::Round(Y).AsInt(), FP::Round(Z).AsInt()};
}

constexpr FPVector FPVector::Min(FPVector a, FPVector b)
{
    return {FPMath::Min(a.X, b.X), FPMath::Min(a.Y, b.Y), FPMath::Min(a.Z, b.Z)};
}

constexpr FPVector FPVector::Max(FPVector a, FPVector b)
{
    return {FPMath::Max(a.X, b.X), FPMath::Max(a.Y, b.Y), FPMath::Max(a.Z, b.Z)};
}

constexpr FPVector FPVector::Project(FPVector vector, FPVector onNormal)
{
    const FP squaredLength = onNormal.SqrMagnitude();
    if (squaredLength < FPMath::Epsilon)
        return Zero;
    return onNormal * Dot(vector, onNormal) / squaredLength;
}

} // namespace brigade
