#pragma once

#include "fixedpoint/FPVector.h"
#include "physics/common/Matrix2x2.h"

namespace brigade::physics
{

/// A 3x3 matrix, stored by columns.
struct Matrix3x3
{
    FPVector Ex, Ey, Ez;

    friend constexpr FPVector operator*(const Matrix3x3& m, FPVector v) { return v.X * m.Ex + v.Y * m.Ey + v.Z * m.Ez; }

    /// The upper left corner.
    constexpr Matrix2x2 Upper22() const { return {Ex.ToXY(), Ey.ToXY()}; }
    /// The x with this * x = b; zero when the matrix is singular.
    constexpr FPVector Solve33(FPVector b) const
    {
        const FP factor = InverseDeterminant();
        return {factor * FPVector::Dot(b, FPVector::Cross(Ey, Ez)), factor * FPVector::Dot(Ex, FPVector::Cross(b, Ez)),
                factor * FPVector::Dot(Ex, FPVector::Cross(Ey, b))};
    }
    constexpr FPVector2 Solve22(FPVector2 b) const { return Upper22().Solve(b); }
    /// The inverse of the upper left corner, zero elsewhere.
    constexpr Matrix3x3 Inverse22() const
    {
        const Matrix2x2 inverse = Upper22().Inverse();
        return {inverse.Ex, inverse.Ey, {}};
    }
    /// The inverse of a symmetric matrix; all zero when it has none.
    constexpr Matrix3x3 SymInverse33() const
    {
        // The inverse is symmetric too: each row of cofactors serves as a column.
        const FP factor = InverseDeterminant();
        return {factor * FPVector::Cross(Ey, Ez), factor * FPVector::Cross(Ez, Ex), factor * FPVector::Cross(Ex, Ey)};
    }

private:
    constexpr FP InverseDeterminant() const
    {
        const FP determinant = FPVector::Dot(Ex, FPVector::Cross(Ey, Ez));
        return determinant == 0 ? determinant : 1 / determinant;
    }
};

} // namespace brigade::physics
