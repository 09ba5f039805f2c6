#pragma once

#include "fixedpoint/FPVector.h"

#include <optional>

namespace brigade
{

struct FPQuaternion;

/// A 3x3 matrix; Mij stands in row i and column j. Vectors are rows: FPVector::Transform(v, matrix) is v times matrix.
///
/// The order of operations must not change: it decides the bits, and a difference is a desync.
struct FPMatrix
{
    FP M11, M12, M13;
    FP M21, M22, M23;
    FP M31, M32, M33;

    static const FPMatrix Identity, Zero;

    constexpr bool operator==(const FPMatrix&) const = default;
    constexpr bool Equals(const FPMatrix& other) const { return *this == other; }
    int GetHashCode() const;
    /// The raw values row by row, with bars between them.
    std::string ToString() const;

    friend FPMatrix operator+(const FPMatrix& a, const FPMatrix& b);
    friend FPMatrix operator-(const FPMatrix& a, const FPMatrix& b);
    friend FPMatrix operator*(const FPMatrix& a, const FPMatrix& b);
    static FPMatrix Add(const FPMatrix& a, const FPMatrix& b) { return a + b; }
    static FPMatrix Multiply(const FPMatrix& a, const FPMatrix& b) { return a * b; }
    static FPMatrix Multiply(const FPMatrix& matrix, FP scaleFactor);

    static constexpr FPMatrix Transpose(const FPMatrix& m)
    {
        return {m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, m.M13, m.M23, m.M33};
    }
    constexpr FP Trace() const { return M11 + M22 + M33; }
    FP Determinant() const;
    /// The cheap inverse. A singular matrix gives its adjugate times -1.
    static FPMatrix Invert(const FPMatrix& matrix);
    /// The inverse with ten more bits. A singular matrix gives FP::PositiveInfinity in every element.
    static FPMatrix Inverse(const FPMatrix& matrix);
    /// The x with this * x = b, for x and b as columns; nothing when a pivot comes within 0.001 of zero.
    std::optional<FPVector> SolveAxb(FPVector b) const;

    static FPMatrix CreateRotationX(FP radians);
    static FPMatrix CreateRotationY(FP radians);
    static FPMatrix CreateRotationZ(FP radians);
    /// A rotation by degrees about a unit axis.
    static FPMatrix CreateFromAxisAngle(FPVector axis, FP angle);
    static FPMatrix AngleAxis(FP angle, FPVector axis) { return CreateFromAxisAngle(axis, angle); }
    static FPMatrix CreateFromQuaternion(const FPQuaternion& quaternion);
    /// In radians, about Y, X and Z.
    static FPMatrix CreateFromYawPitchRoll(FP yaw, FP pitch, FP roll);
    /// Rotates +Z to the forward direction, with +Y as near to upwards as possible.
    static FPMatrix LookAt(FPVector forward, FPVector upwards);
    static FPMatrix CreateFromLookAt(FPVector position, FPVector target);
    /// In degrees.
    FPVector EulerAngles() const;
};

inline constexpr FPMatrix FPMatrix::Identity{1, 0, 0, 0, 1, 0, 0, 0, 1};
inline constexpr FPMatrix FPMatrix::Zero{};

constexpr FPVector FPVector::Transform(FPVector p, const FPMatrix& m)
{
    return {p.X * m.M11 + p.Y * m.M21 + p.Z * m.M31, p.X * m.M12 + p.Y * m.M22 + p.Z * m.M32,
            p.X * m.M13 + p.Y * m.M23 + p.Z * m.M33};
}

constexpr FPVector FPVector::TransposedTransform(FPVector p, const FPMatrix& m)
{
    return {p.X * m.M11 + p.Y * m.M12 + p.Z * m.M13, p.X * m.M21 + p.Y * m.M22 + p.Z * m.M23,
            p.X * m.M31 + p.Y * m.M32 + p.Z * m.M33};
}

} // namespace brigade
