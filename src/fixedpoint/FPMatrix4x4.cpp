/*
 * Computes on 4x4 fixed-point matrices: arithmetic, determinant, inverse, and the builders for
 * translation, scale and rotation. Most of the arithmetic splits a matrix into row vectors, lets
 * FPVector4 work on them and puts the result together again with FromRows. Determinant and Inverse
 * share Minors and Cofactors, which build the larger determinants from 2x2 ones. The builders
 * follow two conventions: CreateTranslate, Rotate and TRS are meant for column vectors, while the
 * builders with a centre point put their offset into row 4 for row vectors. The order of the
 * fixed-point steps decides the last bits of the results.
 */
#include "fixedpoint/FPMatrix4x4.h"

#include "fixedpoint/FPMatrix.h"
#include "fixedpoint/FPQuaternion.h"
#include "fixedpoint/FPVector4.h"

namespace brigade
{

namespace
{

/// The matrix with these vectors as its rows.
FPMatrix4x4 FromRows(FPVector4 row1, FPVector4 row2, FPVector4 row3, FPVector4 row4)
{
    return {row1.X, row1.Y, row1.Z, row1.W, row2.X, row2.Y, row2.Z, row2.W,
            row3.X, row3.Y, row3.Z, row3.W, row4.X, row4.Y, row4.Z, row4.W};
}

FPVector4 Row1(const FPMatrix4x4& m)
{
    return {m.M11, m.M12, m.M13, m.M14};
}
FPVector4 Row2(const FPMatrix4x4& m)
{
    return {m.M21, m.M22, m.M23, m.M24};
}
FPVector4 Row3(const FPMatrix4x4& m)
{
    return {m.M31, m.M32, m.M33, m.M34};
}
FPVector4 Row4(const FPMatrix4x4& m)
{
    return {m.M41, m.M42, m.M43, m.M44};
}

/// The determinants of the 2x2 matrices that two rows make with two of their columns.
struct Minors
{
    // Swapping a and b negates all six values, so callers pass the upper row first. For a = (1, 2,
    // 0, 0) and b = (3, 4, 0, 0), xy is 1 * 4 - 2 * 3 = -2 and the others are 0.
    Minors(FPVector4 a, FPVector4 b)
        : xy(a.X * b.Y - a.Y * b.X), xz(a.X * b.Z - a.Z * b.X), xw(a.X * b.W - a.W * b.X), yz(a.Y * b.Z - a.Z * b.Y),
          yw(a.Y * b.W - a.W * b.Y), zw(a.Z * b.W - a.W * b.Z)
    {
    }

    FP xy, xz, xw, yz, yw, zw;
};

/// The 3x3 determinants that a row makes with the minors of two others, one for each column that is left out.
FPVector4 Cofactors(FPVector4 row, const Minors& minors)
{
    // X leaves out the first column, Y the second, and so on. The values carry no checkerboard
    // sign yet: Determinant puts it into its sum, and Inverse applies OddSigns or EvenSigns.
    return {row.Y * minors.zw - row.Z * minors.yw + row.W * minors.yz,
            row.X * minors.zw - row.Z * minors.xw + row.W * minors.xz,
            row.X * minors.yw - row.Y * minors.xw + row.W * minors.xy,
            row.X * minors.yz - row.Y * minors.xz + row.Z * minors.xy};
}

/// The signs of the cofactors of an odd row, and of an even one.
FPVector4 OddSigns(FPVector4 v)
{
    return {v.X, -v.Y, v.Z, -v.W};
}
FPVector4 EvenSigns(FPVector4 v)
{
    return {-v.X, v.Y, -v.Z, v.W};
}

} // namespace

int FPMatrix4x4::GetHashCode() const
{
    // Exclusive or ignores the order of the rows, and equal rows cancel out in pairs, so a matrix
    // of four equal rows hashes to 0.
    return Row1(*this).GetHashCode() ^ Row2(*this).GetHashCode() ^ Row3(*this).GetHashCode() ^
           Row4(*this).GetHashCode();
}

std::string FPMatrix4x4::ToString() const
{
    std::string text = std::to_string(M11.RawValue());
    for (FP element : {M12, M13, M14, M21, M22, M23, M24, M31, M32, M33, M34, M41, M42, M43, M44})
        text += "|" + std::to_string(element.RawValue());
    return text;
}

FPMatrix4x4 operator+(const FPMatrix4x4& a, const FPMatrix4x4& b)
{
    return FromRows(Row1(a) + Row1(b), Row2(a) + Row2(b), Row3(a) + Row3(b), Row4(a) + Row4(b));
}

FPMatrix4x4 operator-(const FPMatrix4x4& a, const FPMatrix4x4& b)
{
    return FromRows(Row1(a) - Row1(b), Row2(a) - Row2(b), Row3(a) - Row3(b), Row4(a) - Row4(b));
}

FPMatrix4x4 operator-(const FPMatrix4x4& m)
{
    return FromRows(FPVector4::Negate(Row1(m)), FPVector4::Negate(Row2(m)), FPVector4::Negate(Row3(m)),
                    FPVector4::Negate(Row4(m)));
}

FPMatrix4x4 operator*(const FPMatrix4x4& a, const FPMatrix4x4& b)
{
    // Row i of the product is row i of a, taken as a row vector, times b. For row vectors a
    // therefore acts first, for column vectors b does.
    return FromRows(FPMatrix4x4::Transform(Row1(a), b), FPMatrix4x4::Transform(Row2(a), b),
                    FPMatrix4x4::Transform(Row3(a), b), FPMatrix4x4::Transform(Row4(a), b));
}

FPMatrix4x4 FPMatrix4x4::Multiply(const FPMatrix4x4& m, FP scaleFactor)
{
    return FromRows(Row1(m) * scaleFactor, Row2(m) * scaleFactor, Row3(m) * scaleFactor, Row4(m) * scaleFactor);
}

FPMatrix4x4 FPMatrix4x4::Transpose(const FPMatrix4x4& m)
{
    return {m.M11, m.M21, m.M31, m.M41, m.M12, m.M22, m.M32, m.M42,
            m.M13, m.M23, m.M33, m.M43, m.M14, m.M24, m.M34, m.M44};
}

FP FPMatrix4x4::Determinant() const
{
    // Negating a cofactor before the product, as Inverse does, could change the last bit.
    const FPVector4 cofactors = Cofactors(Row2(*this), Minors(Row3(*this), Row4(*this)));
    // Expands along row 1. The alternating signs of the checkerboard are the minus signs of this
    // sum.
    return M11 * cofactors.X - M12 * cofactors.Y + M13 * cofactors.Z - M14 * cofactors.W;
}

FPMatrix4x4 FPMatrix4x4::Inverse(const FPMatrix4x4& m)
{
    const FPVector4 row1 = Row1(m), row2 = Row2(m), row3 = Row3(m), row4 = Row4(m);
    const Minors minors34(row3, row4);
    // The signed cofactors of row 1 become the first column of the inverse. They come first
    // because their dot product with row 1 is also the determinant, which must be known before
    // anything is divided.
    const FPVector4 column1 = OddSigns(Cofactors(row2, minors34));
    const FP determinant = FPVector4::Dot(row1, column1);
    // Just an exact zero counts as singular; a tiny determinant goes on to the division.
    if (determinant == 0)
    {
        const FPVector4 row(FP::PositiveInfinity);
        return FromRows(row, row, row, row);
    }
    const FP reciprocal = 1 / determinant;
    // Each further column takes the cofactors of the row with its number, built from the three
    // other rows in ascending order. For row 2 these are rows 1, 3 and 4, so minors34 serves a
    // second time.
    const FPVector4 column2 = EvenSigns(Cofactors(row1, minors34));
    const FPVector4 column3 = OddSigns(Cofactors(row1, Minors(row2, row4)));
    const FPVector4 column4 = EvenSigns(Cofactors(row1, Minors(row2, row3)));
    // FromRows lays the columns down as rows, hence the transpose. For a diagonal of 2, 1, 1, 1
    // the determinant is 2 and the reciprocal 0.5; the cofactors 1, 2, 2, 2 become 0.5, 1, 1, 1.
    return Multiply(Transpose(FromRows(column1, column2, column3, column4)), reciprocal);
}

FPMatrix4x4 FPMatrix4x4::CreateTranslate(FPVector translation)
{
    // The offset goes into column 4 and row 4 stays that of Identity, so Translation() of the
    // result is zero. TRS depends on this place.
    FPMatrix4x4 result = Identity;
    result.M14 = translation.X;
    result.M24 = translation.Y;
    result.M34 = translation.Z;
    return result;
}

FPMatrix4x4 FPMatrix4x4::CreateScale(FPVector scales, FPVector centerPoint)
{
    // This offset keeps the centre where it is: c * s + c * (1 - s) = c. With scale 3 about 2 it
    // is 2 * (1 - 3) = -4, so 2 goes to 6 - 4 = 2, and 3 goes to 9 - 4 = 5.
    const FPVector offset = FPVector::Scale(centerPoint, FPVector::One - scales);
    return {scales.X, 0, 0, 0, 0, scales.Y, 0, 0, 0, 0, scales.Z, 0, offset.X, offset.Y, offset.Z, 1};
}

FPMatrix4x4 FPMatrix4x4::CreateRotateX(FP degrees, FPVector centerPoint)
{
    const FP c = FPMath::Cos(degrees), s = FPMath::Sin(degrees);
    // The offset is the centre minus the rotated centre, which makes the centre a fixed point. As
    // a row vector, +Y turns towards +Z for positive degrees.
    const FP offsetY = centerPoint.Y * (1 - c) + centerPoint.Z * s;
    const FP offsetZ = centerPoint.Z * (1 - c) - centerPoint.Y * s;
    return {1, 0, 0, 0, 0, c, s, 0, 0, -s, c, 0, 0, offsetY, offsetZ, 1};
}

FPMatrix4x4 FPMatrix4x4::CreateRotateY(FP degrees, FPVector centerPoint)
{
    const FP c = FPMath::Cos(degrees), s = FPMath::Sin(degrees);
    // As in CreateRotateX, the centre minus its rotated self. Here a row vector along +Z turns
    // towards +X, so the signs of the sines are the other way round.
    const FP offsetX = centerPoint.X * (1 - c) - centerPoint.Z * s;
    const FP offsetZ = centerPoint.Z * (1 - c) + centerPoint.X * s;
    return {c, 0, -s, 0, 0, 1, 0, 0, s, 0, c, 0, offsetX, 0, offsetZ, 1};
}

FPMatrix4x4 FPMatrix4x4::CreateRotateZ(FP degrees, FPVector centerPoint)
{
    const FP c = FPMath::Cos(degrees), s = FPMath::Sin(degrees);
    // The same fixed-point offset once more; a row vector along +X turns towards +Y.
    const FP offsetX = centerPoint.X * (1 - c) + centerPoint.Y * s;
    const FP offsetY = centerPoint.Y * (1 - c) - centerPoint.X * s;
    return {c, s, 0, 0, -s, c, 0, 0, 0, 0, 1, 0, offsetX, offsetY, 0, 1};
}

FPMatrix4x4 FPMatrix4x4::CreateAxisAngle(FPVector axis, FP angle)
{
    const FPMatrix m = FPMatrix::CreateFromAxisAngle(axis, angle);
    // The 3x3 block is taken over as it stands, so it keeps the row-vector convention of FPMatrix;
    // Rotate gives the opposite one.
    return {m.M11, m.M12, m.M13, 0, m.M21, m.M22, m.M23, 0, m.M31, m.M32, m.M33, 0, 0, 0, 0, 1};
}

FPMatrix4x4 FPMatrix4x4::Rotate(const FPQuaternion& quaternion)
{
    // The factors are doubled before the products here, and the products in FPMatrix: the bits can differ.
    const auto [x, y, z, w] = quaternion;
    // The quaternion must have length 1, or the result scales and skews as well. For 90 degrees
    // about Z, z and w are about 0.707, so zz and wz are about 1: column 1 becomes (0, 1, 0), and
    // +X goes to +Y.
    const FP x2 = 2 * x, y2 = 2 * y, z2 = 2 * z;
    const FP xx = x * x2, yy = y * y2, zz = z * z2;
    const FP xy = x * y2, xz = x * z2, yz = y * z2;
    const FP wx = w * x2, wy = w * y2, wz = w * z2;
    return {1 - yy - zz, xy - wz,     xz + wy,     0, //
            xy + wz,     1 - xx - zz, yz - wx,     0, //
            xz - wy,     yz + wx,     1 - xx - yy, 0, //
            0,           0,           0,           1};
}

FPMatrix4x4 FPMatrix4x4::TRS(FPVector translation, const FPQuaternion& rotation, FPVector scale)
{
    // With column vectors the rightmost factor acts first. Without rotation, scale 2 and
    // translation 5 take x = 1 to 2 * 1 + 5 = 7. The scale has no centre point here, so no offset
    // gets into row 4.
    return CreateTranslate(translation) * Rotate(rotation) * CreateScale(scale);
}

} // namespace brigade
