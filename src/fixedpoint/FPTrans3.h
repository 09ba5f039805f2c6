#pragma once

#include "fixedpoint/FPVector.h"

namespace brigade
{

/// An affine transform of space: a 3x4 matrix whose last column is the translation.
class FPTrans3
{
public:
    static const FPTrans3 Identity;

    constexpr FPTrans3() = default;
    constexpr FPTrans3(FP m11, FP m12, FP m13, FP m14, FP m21, FP m22, FP m23, FP m24, FP m31, FP m32, FP m33, FP m34)
        : mX(m11, m21, m31), mY(m12, m22, m32), mZ(m13, m23, m33), mOffset(m14, m24, m34)
    {
    }
    /// Rotates by degrees as MakeRotation does, then scales along the world's axes, then translates.
    FPTrans3(FPVector position, FPVector scale, FPVector rotation);
    static FPTrans3 MakeRotationX(FP degrees);
    static FPTrans3 MakeRotationY(FP degrees);
    static FPTrans3 MakeRotationZ(FP degrees);
    /// Rotates about X first, then Y, then Z.
    static FPTrans3 MakeRotation(FPVector degrees);
    static constexpr FPTrans3 MakeScale(FPVector scale)
    {
        return {scale.X, 0, 0, 0, 0, scale.Y, 0, 0, 0, 0, scale.Z, 0};
    }
    static constexpr FPTrans3 MakeTranslation(FPVector delta)
    {
        return {1, 0, 0, delta.X, 0, 1, 0, delta.Y, 0, 0, 1, delta.Z};
    }

    constexpr FP M11() const { return mX.X; }
    constexpr FP M12() const { return mY.X; }
    constexpr FP M13() const { return mZ.X; }
    constexpr FP M14() const { return mOffset.X; }
    constexpr FP M21() const { return mX.Y; }
    constexpr FP M22() const { return mY.Y; }
    constexpr FP M23() const { return mZ.Y; }
    constexpr FP M24() const { return mOffset.Y; }
    constexpr FP M31() const { return mX.Z; }
    constexpr FP M32() const { return mY.Z; }
    constexpr FP M33() const { return mZ.Z; }
    constexpr FP M34() const { return mOffset.Z; }
    /// "[[1, 0, 0, 0.5], [0, 1, 0, 2], [0, 0, 1, 0]]"
    std::string ToString() const;
    constexpr bool operator==(const FPTrans3&) const = default;

    /// Transforms a point.
    constexpr FPVector Apply(FPVector v) const { return ApplyLinear(v) + mOffset; }
    friend constexpr FPVector operator*(const FPTrans3& lhs, FPVector v) { return lhs.Apply(v); }
    /// Composition: the right one is applied first.
    friend constexpr FPTrans3 operator*(const FPTrans3& lhs, const FPTrans3& rhs)
    {
        return {lhs.ApplyLinear(rhs.mX), lhs.ApplyLinear(rhs.mY), lhs.ApplyLinear(rhs.mZ), lhs.Apply(rhs.mOffset)};
    }

    // This transform with another one after it.

    FPTrans3 RotateX(FP degrees) const { return MakeRotationX(degrees) * *this; }
    FPTrans3 RotateY(FP degrees) const { return MakeRotationY(degrees) * *this; }
    FPTrans3 RotateZ(FP degrees) const { return MakeRotationZ(degrees) * *this; }
    constexpr FPTrans3 Scale(FPVector scale) const
    {
        return {FPVector::Scale(mX, scale), FPVector::Scale(mY, scale), FPVector::Scale(mZ, scale),
                FPVector::Scale(mOffset, scale)};
    }
    constexpr FPTrans3 Translate(FPVector delta) const { return {mX, mY, mZ, mOffset + delta}; }

    /// Only the rotation, whatever this transform does: maps and paths count on it.
    FPTrans3 Rotate(FPVector degrees) const { return MakeRotation(degrees); }

private:
    constexpr FPTrans3(FPVector x, FPVector y, FPVector z, FPVector offset) : mX(x), mY(y), mZ(z), mOffset(offset) {}
    constexpr FPVector ApplyLinear(FPVector v) const { return mX * v.X + mY * v.Y + mZ * v.Z; }

    FPVector mX, mY, mZ, mOffset; ///< the columns: the images of the axes, and the translation
};

inline constexpr FPTrans3 FPTrans3::Identity{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0};

} // namespace brigade
