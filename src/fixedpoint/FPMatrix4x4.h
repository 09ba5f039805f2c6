#pragma once

#include "fixedpoint/FPVector.h"

namespace brigade
{

struct FPQuaternion;

/// A 4x4 matrix; Mij stands in row i and column j.
///
/// Beware of the two places of a translation: CreateTranslate and TRS put it into column 4, where FPVector4::Transform
/// reads it; Translation, Transform and the overloads with a centre point use row 4.
struct FPMatrix4x4
{
    FP M11, M12, M13, M14;
    FP M21, M22, M23, M24;
    FP M31, M32, M33, M34;
    FP M41, M42, M43, M44;

    static const FPMatrix4x4 Identity, Zero;

    constexpr bool operator==(const FPMatrix4x4&) const = default;
    constexpr bool Equals(const FPMatrix4x4& other) const { return *this == other; }
    int GetHashCode() const;
    /// The raw values row by row, with bars between them.
    std::string ToString() const;

    friend FPMatrix4x4 operator+(const FPMatrix4x4& a, const FPMatrix4x4& b);
    friend FPMatrix4x4 operator-(const FPMatrix4x4& a, const FPMatrix4x4& b);
    friend FPMatrix4x4 operator-(const FPMatrix4x4& m);
    friend FPMatrix4x4 operator*(const FPMatrix4x4& a, const FPMatrix4x4& b);
    static FPMatrix4x4 Add(const FPMatrix4x4& a, const FPMatrix4x4& b) { return a + b; }
    static FPMatrix4x4 Multiply(const FPMatrix4x4& a, const FPMatrix4x4& b) { return a * b; }
    static FPMatrix4x4 Multiply(const FPMatrix4x4& matrix, FP scaleFactor);

    static FPMatrix4x4 Transpose(const FPMatrix4x4& m);
    constexpr FP Trace() const { return M11 + M22 + M33 + M44; }
    FP Determinant() const;
    /// A singular matrix gives FP::PositiveInfinity in every element.
    static FPMatrix4x4 Inverse(const FPMatrix4x4& matrix);

    static FPMatrix4x4 CreateTranslate(FPVector translation);
    static FPMatrix4x4 CreateTranslate(FP x, FP y, FP z) { return CreateTranslate({x, y, z}); }
    static FPMatrix4x4 CreateScale(FPVector scales, FPVector centerPoint = {});
    static FPMatrix4x4 CreateScale(FP x, FP y, FP z, FPVector centerPoint = {})
    {
        return CreateScale({x, y, z}, centerPoint);
    }
    static FPMatrix4x4 CreateScale(FP scale, FPVector centerPoint = {})
    {
        return CreateScale(FPVector(scale), centerPoint);
    }
    /// In degrees, unlike FPMatrix::CreateRotationX.
    static FPMatrix4x4 CreateRotateX(FP degrees, FPVector centerPoint = {});
    static FPMatrix4x4 CreateRotateY(FP degrees, FPVector centerPoint = {});
    static FPMatrix4x4 CreateRotateZ(FP degrees, FPVector centerPoint = {});
    /// A rotation by degrees about a unit axis.
    static FPMatrix4x4 CreateAxisAngle(FPVector axis, FP angle);
    static FPMatrix4x4 CreateAngleAxis(FP angle, FPVector axis) { return CreateAxisAngle(axis, angle); }
    /// For column vectors: the transpose of FPMatrix::CreateFromQuaternion.
    static FPMatrix4x4 Rotate(const FPQuaternion& quaternion);
    /// For column vectors: scales, then rotates, then moves.
    static FPMatrix4x4 TRS(FPVector translation, const FPQuaternion& rotation, FPVector scale);

    /// The offset in row 4.
    constexpr FPVector Translation() const { return {M41, M42, M43}; }
    constexpr void SetTranslation(FPVector translation)
    {
        M41 = translation.X;
        M42 = translation.Y;
        M43 = translation.Z;
    }

    /// Row vector times matrix; defined in FPVector4.h.
    static constexpr FPVector4 Transform(FPVector4 v, const FPMatrix4x4& matrix);
    /// The same for a point: W is 1. Defined in FPVector4.h.
    static constexpr FPVector4 Transform(FPVector v, const FPMatrix4x4& matrix);
    /// Row vector times matrix, without the offset.
    static constexpr FPVector TransformNormal(FPVector v, const FPMatrix4x4& m)
    {
        return {v.X * m.M11 + v.Y * m.M21 + v.Z * m.M31, v.X * m.M12 + v.Y * m.M22 + v.Z * m.M32,
                v.X * m.M13 + v.Y * m.M23 + v.Z * m.M33};
    }
    /// Matrix times column vector, for a point.
    static constexpr FPVector TransformTranspose(FPVector v, const FPMatrix4x4& m)
    {
        return {v.X * m.M11 + v.Y * m.M12 + v.Z * m.M13 + m.M14, v.X * m.M21 + v.Y * m.M22 + v.Z * m.M23 + m.M24,
                v.X * m.M31 + v.Y * m.M32 + v.Z * m.M33 + m.M34};
    }
};

inline constexpr FPMatrix4x4 FPMatrix4x4::Identity{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
inline constexpr FPMatrix4x4 FPMatrix4x4::Zero{};

} // namespace brigade
