#pragma once

#include "fixedpoint/FPVector2.h"

namespace brigade::physics
{

/// A 2x2 matrix, stored by columns.
struct Matrix2x2
{
    FPVector2 Ex, Ey;

    friend constexpr FPVector2 operator*(const Matrix2x2& m, FPVector2 v) { return v.X * m.Ex + v.Y * m.Ey; }

    /// All zero when the matrix is singular.
    constexpr Matrix2x2 Inverse() const
    {
        const FP factor = InverseDeterminant();
        return {{factor * Ey.Y, -(factor * Ex.Y)}, {-(factor * Ey.X), factor * Ex.X}};
    }
    /// The x with this * x = b; zero when the matrix is singular.
    constexpr FPVector2 Solve(FPVector2 b) const { return InverseDeterminant() * FPVector2(b.Cross(Ey), Ex.Cross(b)); }

private:
    constexpr FP InverseDeterminant() const
    {
        const FP determinant = Ex.Cross(Ey);
        return determinant == 0 ? determinant : 1 / determinant;
    }
};

} // namespace brigade::physics
