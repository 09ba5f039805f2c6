/*
 * Builds, combines and inverts 3x3 fixed-point matrices, and solves linear systems with them.
 * Rotations are laid out with the turned X, Y and Z axes as rows 1 to 3, and the factories and
 * EulerAngles all rely on that layout. Yaw, pitch and roll pass through a quaternion, and the
 * look-at functions build the three axes from cross products. Angle units differ between the
 * factories, so check them before swapping one for another.
 */
#include "fixedpoint/FPMatrix.h"

#include "fixedpoint/FPQuaternion.h"

namespace brigade
{

namespace
{

/// The matrix with these vectors as its rows.
FPMatrix FromRows(FPVector row1, FPVector row2, FPVector row3)
{
    return {row1.X, row1.Y, row1.Z, row2.X, row2.Y, row2.Z, row3.X, row3.Y, row3.Z};
}

} // namespace

int FPMatrix::GetHashCode() const
{
    // Combining with XOR ignores the order of the rows, so matrices that differ only in that order
    // share a hash.
    return FPVector(M11, M12, M13).GetHashCode() ^ FPVector(M21, M22, M23).GetHashCode() ^
           FPVector(M31, M32, M33).GetHashCode();
}

std::string FPMatrix::ToString() const
{
    // Raw integers keep each bit of the elements, row by row; the number 1 appears as 4294967296.
    std::string text = std::to_string(M11.RawValue());
    for (FP element : {M12, M13, M21, M22, M23, M31, M32, M33})
        text += "|" + std::to_string(element.RawValue());
    return text;
}

FPMatrix operator+(const FPMatrix& a, const FPMatrix& b)
{
    return {a.M11 + b.M11, a.M12 + b.M12, a.M13 + b.M13, a.M21 + b.M21, a.M22 + b.M22,
            a.M23 + b.M23, a.M31 + b.M31, a.M32 + b.M32, a.M33 + b.M33};
}

FPMatrix operator-(const FPMatrix& a, const FPMatrix& b)
{
    return {a.M11 - b.M11, a.M12 - b.M12, a.M13 - b.M13, a.M21 - b.M21, a.M22 - b.M22,
            a.M23 - b.M23, a.M31 - b.M31, a.M32 - b.M32, a.M33 - b.M33};
}

FPMatrix operator*(const FPMatrix& a, const FPMatrix& b)
{
    // Each row of the product is the matching row of a sent through b, so the order of the
    // operands matters.
    return FromRows(FPVector::Transform({a.M11, a.M12, a.M13}, b), FPVector::Transform({a.M21, a.M22, a.M23}, b),
                    FPVector::Transform({a.M31, a.M32, a.M33}, b));
}

FPMatrix FPMatrix::Multiply(const FPMatrix& m, FP scaleFactor)
{
    return {m.M11 * scaleFactor, m.M12 * scaleFactor, m.M13 * scaleFactor, m.M21 * scaleFactor, m.M22 * scaleFactor,
            m.M23 * scaleFactor, m.M31 * scaleFactor, m.M32 * scaleFactor, m.M33 * scaleFactor};
}

FP FPMatrix::Determinant() const
{
    // The three products along the falling diagonals minus the three along the rising ones; it is
    // zero when the rows are linearly dependent, up to rounding.
    return M11 * M22 * M33 + M12 * M23 * M31 + M13 * M21 * M32 - M21 * M33 * M12 - M23 * M32 * M11 - M22 * M31 * M13;
}

FPMatrix FPMatrix::Invert(const FPMatrix& m)
{
    const FPMatrix adjugate = {
        m.M22 * m.M33 - m.M23 * m.M32, m.M13 * m.M32 - m.M12 * m.M33, m.M12 * m.M23 - m.M13 * m.M22,
        m.M23 * m.M31 - m.M21 * m.M33, m.M11 * m.M33 - m.M13 * m.M31, m.M13 * m.M21 - m.M11 * m.M23,
        m.M21 * m.M32 - m.M22 * m.M31, m.M12 * m.M31 - m.M11 * m.M32, m.M11 * m.M22 - m.M12 * m.M21};
    // The determinant must not be zero here, as there is no branch for singular matrices like the
    // one in Inverse. The reciprocal is rounded once and that rounding carries into each element.
    return Multiply(adjugate, 1 / m.Determinant());
}

FPMatrix FPMatrix::Inverse(const FPMatrix& m)
{
    // The first factor of each product carries ten more bits; the division takes them off again.
    const FPMatrix s = Multiply(m, 1024);
    // This is 1024 times the determinant of m, and the numerators below carry the same factor. For
    // a diagonal matrix of twos it is 2048 * 2 * 2 = 8192, and the first element becomes 2048 * 2
    // / 8192 = 0.5. The extra bits cost headroom, so large elements reach the limit of the number
    // range sooner.
    const FP determinant = s.M11 * m.M22 * m.M33 - s.M11 * m.M23 * m.M32 + s.M12 * m.M23 * m.M31 -
                           s.M12 * m.M21 * m.M33 + s.M13 * m.M21 * m.M32 - s.M13 * m.M22 * m.M31;
    if (determinant == 0)
    {
        // A singular matrix yields this filler instead of an exception, so callers have to
        // recognise it themselves.
        const FPVector row(FP::PositiveInfinity);
        return FromRows(row, row, row);
    }
    return {(s.M22 * m.M33 - s.M23 * m.M32) / determinant, (s.M13 * m.M32 - s.M12 * m.M33) / determinant,
            (s.M12 * m.M23 - s.M22 * m.M13) / determinant, (s.M23 * m.M31 - s.M33 * m.M21) / determinant,
            (s.M11 * m.M33 - s.M31 * m.M13) / determinant, (s.M13 * m.M21 - s.M23 * m.M11) / determinant,
            (s.M21 * m.M32 - s.M31 * m.M22) / determinant, (s.M12 * m.M31 - s.M32 * m.M11) / determinant,
            (s.M11 * m.M22 - s.M21 * m.M12) / determinant};
}

std::optional<FPVector> FPMatrix::SolveAxb(FPVector b) const
{
    struct Row
    {
        FP x, y, z, right;
    };
    Row row1{M11, M12, M13, b.X}, row2{M21, M22, M23, b.Y}, row3{M31, M32, M33, b.Z};

    // Gaussian elimination with partial pivoting: first x.
    const FP x1 = FP::Abs(row1.x), x2 = FP::Abs(row2.x), x3 = FP::Abs(row3.x);
    // Brings the row with the largest x coefficient to the top, which keeps the divisor large and
    // rounding errors small. With 1, -4 and 3 in the first column, the second row moves up.
    if (x1 <= x2 && x3 <= x2)
        std::swap(row1, row2);
    else if (x1 <= x3)
        std::swap(row1, row3);
    if (FPMath::EqualAbs(row1.x, 0))
        return std::nullopt;
    const FP perX = 1 / row1.x;
    row1 = {1, row1.y * perX, row1.z * perX, row1.right * perX};
    // Subtracts row 1 as often as cancels x. The new row is complete before it is assigned, so
    // row->x keeps its old value throughout.
    for (Row* row : {&row2, &row3})
        *row = {0, row->y - row1.y * row->x, row->z - row1.z * row->x, row->right - row1.right * row->x};

    // The same for y in the two rows that are left.
    if (FP::Abs(row2.y) < FP::Abs(row3.y))
        std::swap(row2, row3);
    if (FPMath::EqualAbs(row2.y, 0))
        return std::nullopt;
    const FP perY = 1 / row2.y;
    row2 = {0, 1, row2.z * perY, row2.right * perY};
    row3 = {0, 0, row3.z - row2.z * row3.y, row3.right - row2.right * row3.y};
    if (FPMath::EqualAbs(row3.z, 0))
        return std::nullopt;

    // Back substitution: row 3 now holds only z, row 2 needs that z, and row 1 needs both.
    const FP z = row3.right / row3.z;
    const FP y = row2.right - row2.z * z;
    return FPVector(row1.right - row1.z * z - row1.y * y, y, z);
}

FPMatrix FPMatrix::CreateRotationX(FP radians)
{
    const FP c = FP::CosRadian(radians), s = FP::SinRadian(radians);
    // Takes radians, as do the Y and Z versions. A quarter turn makes row 2 (0, 0, 1), so Y turns
    // to Z.
    return {1, 0, 0, 0, c, s, 0, -s, c};
}

FPMatrix FPMatrix::CreateRotationY(FP radians)
{
    const FP c = FP::CosRadian(radians), s = FP::SinRadian(radians);
    // The signs are mirrored against the X and Z versions because a positive turn about Y takes Z
    // to X.
    return {c, 0, -s, 0, 1, 0, s, 0, c};
}

FPMatrix FPMatrix::CreateRotationZ(FP radians)
{
    const FP c = FP::CosRadian(radians), s = FP::SinRadian(radians);
    return {c, s, 0, -s, c, 0, 0, 0, 1};
}

FPMatrix FPMatrix::CreateFromAxisAngle(FPVector axis, FP angle)
{
    const auto [x, y, z] = axis;
    // The angle is in degrees here, unlike in CreateRotationX, CreateRotationY and
    // CreateRotationZ. The axis is used as given and must have length 1, or the result is no pure
    // rotation. Axis (0, 0, 1) with 90 gives (0, 1, 0) as row 1, the same as a quarter turn from
    // CreateRotationZ.
    const FP s = FPMath::Sin(angle), c = FPMath::Cos(angle);
    const FP xx = x * x, yy = y * y, zz = z * z;
    const FP xy = x * y, xz = x * z, yz = y * z;
    return {xx + (1 - xx) * c,   xy - c * xy + z * s, xz - c * xz - y * s, //
            xy - c * xy - z * s, yy + (1 - yy) * c,   yz - c * yz + x * s, //
            xz - c * xz + y * s, yz - c * yz - x * s, zz + (1 - zz) * c};
}

FPMatrix FPMatrix::CreateFromQuaternion(const FPQuaternion& quaternion)
{
    const auto [x, y, z, w] = quaternion;
    const FP xx = x * x, yy = y * y, zz = z * z;
    const FP xy = x * y, xz = x * z, yz = y * z;
    const FP wx = w * x, wy = w * y, wz = w * z;
    // Holds for a unit quaternion only. With z and w both about 0.7071, zz and wz are 0.5 and row
    // 1 becomes (0, 1, 0), a quarter turn about Z. Negating all four components changes nothing,
    // since each term is a product of two.
    return {1 - 2 * (yy + zz), 2 * (xy + wz),     2 * (xz - wy), //
            2 * (xy - wz),     1 - 2 * (zz + xx), 2 * (yz + wx), //
            2 * (xz + wy),     2 * (yz - wx),     1 - 2 * (yy + xx)};
}

FPMatrix FPMatrix::CreateFromYawPitchRoll(FP yaw, FP pitch, FP roll)
{
    return CreateFromQuaternion(FPQuaternion::CreateFromYawPitchRoll(yaw, pitch, roll));
}

FPMatrix FPMatrix::LookAt(FPVector forward, FPVector upwards)
{
    const FPVector z = forward.Normalized();
    // Upwards need not be perpendicular to forward, but must not be parallel to it, or the cross
    // product is zero and leaves no direction for x. The second cross product needs no
    // normalising, as z and x are perpendicular unit vectors.
    const FPVector x = FPVector::Cross(upwards, z).Normalized();
    return FromRows(x, FPVector::Cross(z, x), z);
}

FPMatrix FPMatrix::CreateFromLookAt(FPVector position, FPVector target)
{
    // Only the direction between the two points counts: the result holds no translation. A target
    // straight above or below the position leaves LookAt without a usable x axis.
    return LookAt(target - position, FPVector::Up);
}

FPVector FPMatrix::EulerAngles() const
{
    // Returns degrees, for a rotation composed as the matrix product of the Z, Y and X rotations
    // in that order. The sines below the diagonal have the opposite sign, hence the minus: 30
    // degrees about X gives M32 = -0.5 and M33 = 0.866, so Atan2 yields -30. The root is never
    // negative, which keeps the Y angle from -90 to 90; at those limits the arguments for X and Z
    // shrink to zero and no longer determine the two angles.
    return -FPVector(FPMath::Atan2(M32, M33), FPMath::Atan2(-M31, FP::Sqrt(M32 * M32 + M33 * M33)),
                     FPMath::Atan2(M21, M11));
}

} // namespace brigade
