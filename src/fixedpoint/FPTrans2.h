#pragma once

#include "fixedpoint/FPVector2.h"

namespace brigade
{

/// An affine transform of the plane: a 2x3 matrix whose last column is the translation.
class FPTrans2
{
public:
    static const FPTrans2 Identity;

    constexpr FPTrans2() = default;
    constexpr FPTrans2(FP m11, FP m12, FP m13, FP m21, FP m22, FP m23) : mX(m11, m21), mY(m12, m22), mOffset(m13, m23)
    {
    }
    /// Rotates by degrees, then scales, then translates.
    FPTrans2(FPVector2 position, FPVector2 scale, FP rotation);
    static FPTrans2 MakeRotation(FP degrees);
    static constexpr FPTrans2 MakeScale(FPVector2 scale) { return {scale.X, 0, 0, 0, scale.Y, 0}; }
    static constexpr FPTrans2 MakeTranslation(FPVector2 delta) { return {1, 0, delta.X, 0, 1, delta.Y}; }

    constexpr FP M11() const { return mX.X; }
    constexpr FP M12() const { return mY.X; }
    constexpr FP M13() const { return mOffset.X; }
    constexpr FP M21() const { return mX.Y; }
    constexpr FP M22() const { return mY.Y; }
    constexpr FP M23() const { return mOffset.Y; }
    /// "[[1, 0, 0.5], [0, 1, 2]]"
    std::string ToString() const;
    constexpr bool operator==(const FPTrans2&) const = default;

    /// Transforms a point.
    constexpr FPVector2 Apply(FPVector2 v) const { return mX * v.X + mY * v.Y + mOffset; }
    friend constexpr FPVector2 operator*(const FPTrans2& lhs, FPVector2 v) { return lhs.Apply(v); }
    /// Composition: the right one is applied first.
    friend constexpr FPTrans2 operator*(const FPTrans2& lhs, const FPTrans2& rhs)
    {
        return {lhs.Turn(rhs.mX), lhs.Turn(rhs.mY), lhs.Apply(rhs.mOffset)};
    }

    // This transform with another one after it.

    FPTrans2 Rotate(FP degrees) const { return MakeRotation(degrees) * *this; }
    constexpr FPTrans2 Scale(FPVector2 scale) const
    {
        return {FPVector2::Scale(mX, scale), FPVector2::Scale(mY, scale), FPVector2::Scale(mOffset, scale)};
    }
    constexpr FPTrans2 Translate(FPVector2 delta) const { return {mX, mY, mOffset + delta}; }

private:
    constexpr FPTrans2(FPVector2 x, FPVector2 y, FPVector2 offset) : mX(x), mY(y), mOffset(offset) {}
    constexpr FPVector2 Turn(FPVector2 v) const { return mX * v.X + mY * v.Y; }

    FPVector2 mX, mY, mOffset; ///< the columns: the images of the axes, and the translation
};

inline constexpr FPTrans2 FPTrans2::Identity{1, 0, 0, 0, 1, 0};

} // namespace brigade
