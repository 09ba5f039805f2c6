/*
 * Computes with four fixed-point components and takes vectors and points through 4x4 matrices. The
 * named arithmetic mostly forwards to the operators, and the length functions build on the dot
 * product, so a change to that one expression reaches Magnitude, Normalized and the zero tests.
 * The end of the header supplies the bodies of those members of FPVector and FPMatrix4x4 that
 * return an FPVector4.
 */
#pragma once

#include "fixedpoint/FPMatrix4x4.h"
#include "fixedpoint/FPVector.h"

namespace brigade
{

/// A vector of four components, for use with FPMatrix4x4.
struct FPVector4
{
    FP X, Y, Z, W;

    static const FPVector4 Zero, One, MinValue, MaxValue;

    constexpr FPVector4() = default;
    constexpr FPVector4(FP x, FP y, FP z, FP w) : X(x), Y(y), Z(z), W(w) {}
    /// All components take the same value.
    constexpr explicit FPVector4(FP xyzw) : X(xyzw), Y(xyzw), Z(xyzw), W(xyzw) {}
    constexpr void Set(FP x, FP y, FP z, FP w) { *this = {x, y, z, w}; }

    constexpr FPVector2 ToFPVector2() const { return {X, Y}; }
    // Drops W without dividing by it: (2, 4, 6, 2) becomes (2, 4, 6), not (1, 2, 3).
    constexpr FPVector ToFPVector() const { return {X, Y, Z}; }
    /// "(1.5, -2.0, 0.0, 1.0)", for people.
    std::string ToString() const;

    constexpr bool operator==(const FPVector4&) const = default;
    constexpr bool Equals(const FPVector4& other) const { return *this == other; }
    // XOR ignores the order and cancels pairs, so (1, 1, 2, 2) and (3, 3, 3, 3) both hash to 0.
    // Equal vectors still hash alike.
    constexpr int GetHashCode() const { return X.GetHashCode() ^ Y.GetHashCode() ^ Z.GetHashCode() ^ W.GetHashCode(); }

    friend constexpr FPVector4 operator+(FPVector4 a, FPVector4 b)
    {
        return {a.X + b.X, a.Y + b.Y, a.Z + b.Z, a.W + b.W};
    }
    friend constexpr FPVector4 operator-(FPVector4 a, FPVector4 b)
    {
        return {a.X - b.X, a.Y - b.Y, a.Z - b.Z, a.W - b.W};
    }
    friend constexpr FPVector4 operator*(FPVector4 v, FP scale)
    {
        return {v.X * scale, v.Y * scale, v.Z * scale, v.W * scale};
    }
    friend constexpr FPVector4 operator*(FP scale, FPVector4 v) { return v * scale; }
    /// The dot product.
    friend constexpr FP operator*(FPVector4 a, FPVector4 b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W; }
    // Divides each component itself, where FPVector2 and Normalized multiply by a reciprocal. The
    // two ways can round differently, so swapping one for the other can change the bits.
    friend constexpr FPVector4 operator/(FPVector4 v, FP divisor)
    {
        return {v.X / divisor, v.Y / divisor, v.Z / divisor, v.W / divisor};
    }

    static constexpr FPVector4 Add(FPVector4 a, FPVector4 b) { return a + b; }
    static constexpr FPVector4 Subtract(FPVector4 a, FPVector4 b) { return a - b; }
    static constexpr FPVector4 Multiply(FPVector4 v, FP scale) { return v * scale; }
    static constexpr FPVector4 Divide(FPVector4 v, FP divisor) { return v / divisor; }
    static constexpr FPVector4 Negate(FPVector4 v) { return {-v.X, -v.Y, -v.Z, -v.W}; }
    constexpr void Negate() { *this = Negate(*this); }
    // Works component by component, since * between two vectors is already the dot product.
    static constexpr FPVector4 Scale(FPVector4 a, FPVector4 b) { return {a.X * b.X, a.Y * b.Y, a.Z * b.Z, a.W * b.W}; }
    constexpr void Scale(FPVector4 other) { *this = Scale(*this, other); }
    static constexpr FPVector4 Abs(FPVector4 v) { return {FP::Abs(v.X), FP::Abs(v.Y), FP::Abs(v.Z), FP::Abs(v.W)}; }
    static constexpr FPVector4 Min(FPVector4 a, FPVector4 b)
    {
        return {FPMath::Min(a.X, b.X), FPMath::Min(a.Y, b.Y), FPMath::Min(a.Z, b.Z), FPMath::Min(a.W, b.W)};
    }
    static constexpr FPVector4 Max(FPVector4 a, FPVector4 b)
    {
        return {FPMath::Max(a.X, b.X), FPMath::Max(a.Y, b.Y), FPMath::Max(a.Z, b.Z), FPMath::Max(a.W, b.W)};
    }
    static constexpr void Swap(FPVector4& a, FPVector4& b) { FPMath::Swap(a, b); }
    constexpr void MakeZero() { *this = {}; }
    /// Extrapolates for percent outside [0, 1].
    static constexpr FPVector4 Lerp(FPVector4 from, FPVector4 to, FP percent) { return from + (to - from) * percent; }

    static constexpr FP Dot(FPVector4 a, FPVector4 b) { return a * b; }
    constexpr FP SqrMagnitude() const { return *this * *this; }
    /// Throws when the squared length overflows, as does everything that normalises.
    FP Magnitude() const { return FP::Sqrt(SqrMagnitude()); }
    static FP Distance(FPVector4 a, FPVector4 b) { return (a - b).Magnitude(); }
    constexpr bool IsZero() const { return SqrMagnitude() == 0; }
    // Compares the squared length, so the bound on the length itself is the square root of
    // Epsilon.
    constexpr bool IsNearlyZero() const { return SqrMagnitude() < FPMath::Epsilon; }

    /// The unit vector; the zero vector stays as it is.
    FPVector4 Normalized() const { return *this * (FP::One / Magnitude()); }
    static FPVector4 Normalize(FPVector4 value) { return value.Normalized(); }
    // Changes the vector in place and returns nothing, unlike FPVector2's member of that name.
    void Normalize() { *this = Normalized(); }
    /// Brings every vector to this length, shorter ones too.
    static FPVector4 ClampMagnitude(FPVector4 vector, FP maxLength) { return vector.Normalized() * maxLength; }

    /// Matrix times column vector; FPMatrix4x4::Transform is the row vector times the matrix.
    static constexpr FPVector4 Transform(FPVector4 v, const FPMatrix4x4& m)
    {
        // Each result component takes one row of the matrix. With M11 = 1, M14 = 5 and the rest of
        // that row 0, (2, 0, 0, 1) gives X = 2 * 1 + 1 * 5 = 7; with W = 0 the 5 would drop out.
        return {v.X * m.M11 + v.Y * m.M12 + v.Z * m.M13 + v.W * m.M14,
                v.X * m.M21 + v.Y * m.M22 + v.Z * m.M23 + v.W * m.M24,
                v.X * m.M31 + v.Y * m.M32 + v.Z * m.M33 + v.W * m.M34,
                v.X * m.M41 + v.Y * m.M42 + v.Z * m.M43 + v.W * m.M44};
    }
    /// The same for a point: W is 1.
    static constexpr FPVector4 Transform(FPVector v, const FPMatrix4x4& m) { return Transform(v.ToFPVector4(), m); }
};

inline constexpr FPVector4 FPVector4::Zero{0, 0, 0, 0};
inline constexpr FPVector4 FPVector4::One{1, 1, 1, 1};
// The one-value constructor spreads the limit over all four components.
inline constexpr FPVector4 FPVector4::MinValue{FP::MinValue};
inline constexpr FPVector4 FPVector4::MaxValue{FP::MaxValue};

// The body needs the complete FPVector4, so it stands here and callers must include this header. W
// is 1 so that the matrix's terms for W, such as a translation, apply in full.
constexpr FPVector4 FPVector::ToFPVector4() const
{
    return {X, Y, Z, 1};
}

constexpr FPVector4 FPMatrix4x4::Transform(FPVector4 v, const FPMatrix4x4& m)
{
    // Each result component takes one column here, so the offset for X is read from M41, not M14:
    // (2, 0, 0, 1) with M11 = 1, M41 = 5 and the rest of that column 0 gives 7.
    return {
        v.X * m.M11 + v.Y * m.M21 + v.Z * m.M31 + v.W * m.M41, v.X * m.M12 + v.Y * m.M22 + v.Z * m.M32 + v.W * m.M42,
        v.X * m.M13 + v.Y * m.M23 + v.Z * m.M33 + v.W * m.M43, v.X * m.M14 + v.Y * m.M24 + v.Z * m.M34 + v.W * m.M44};
}

constexpr FPVector4 FPMatrix4x4::Transform(FPVector v, const FPMatrix4x4& m)
{
    return Transform(v.ToFPVector4(), m);
}

} // namespace brigade
