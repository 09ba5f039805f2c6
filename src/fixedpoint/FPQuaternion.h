#pragma once

#include "fixedpoint/FPVector.h"

namespace brigade
{

struct FPMatrix;

/// A rotation in space. Nothing normalises it implicitly.
///
/// The order of operations must not change: it decides the bits, and a difference is a desync.
struct FPQuaternion
{
    FP X, Y, Z, W;

    static const FPQuaternion Identity;

    constexpr FPQuaternion() = default;
    constexpr FPQuaternion(FP x, FP y, FP z, FP w) : X(x), Y(y), Z(z), W(w) {}
    constexpr void Set(FP x, FP y, FP z, FP w) { *this = {x, y, z, w}; }
    /// "(0.0, 0.7, 0.0, 0.7)", for people.
    std::string ToString() const;

    constexpr bool operator==(const FPQuaternion&) const = default;
    friend constexpr FPQuaternion operator+(FPQuaternion a, FPQuaternion b);
    friend constexpr FPQuaternion operator-(FPQuaternion a, FPQuaternion b);
    /// Rotates by b first, then by a.
    friend constexpr FPQuaternion operator*(FPQuaternion a, FPQuaternion b);
    /// The vector, rotated.
    friend constexpr FPVector operator*(FPQuaternion rotation, FPVector v);
    static constexpr FPQuaternion Add(FPQuaternion a, FPQuaternion b) { return a + b; }
    static constexpr FPQuaternion Subtract(FPQuaternion a, FPQuaternion b) { return a - b; }
    static constexpr FPQuaternion Multiply(FPQuaternion a, FPQuaternion b) { return a * b; }
    static constexpr FPQuaternion Multiply(FPQuaternion q, FP scale);

    static constexpr FP Dot(FPQuaternion a, FPQuaternion b) { return a.W * b.W + a.X * b.X + a.Y * b.Y + a.Z * b.Z; }
    static constexpr FPQuaternion Conjugate(FPQuaternion q) { return {-q.X, -q.Y, -q.Z, q.W}; }
    static constexpr FPQuaternion Inverse(FPQuaternion q) { return Multiply(Conjugate(q), FP::One / Dot(q, q)); }
    void Normalize() { *this = Multiply(*this, FP::One / FP::Sqrt(Dot(*this, *this))); }

    /// In degrees; rotates about Z first, then X, then Y.
    static FPQuaternion Euler(FP x, FP y, FP z);
    static FPQuaternion Euler(FPVector eulerAngles) { return Euler(eulerAngles.X, eulerAngles.Y, eulerAngles.Z); }
    /// The same in radians: yaw about Y, pitch about X, roll about Z.
    static FPQuaternion CreateFromYawPitchRoll(FP yaw, FP pitch, FP roll);
    /// A rotation by degrees about an axis of any length.
    static FPQuaternion AngleAxis(FP angle, FPVector axis);
    /// The shortest rotation from one direction to another; all zero for opposite ones.
    static FPQuaternion FromToRotation(FPVector fromVector, FPVector toVector);
    void SetFromToRotation(FPVector fromDirection, FPVector toDirection);
    static FPQuaternion LookRotation(FPVector forward, FPVector upwards = FPVector::Up);
    static FPQuaternion CreateFromMatrix(const FPMatrix& matrix);
    /// In degrees. Gives back what Euler got where that turned about one axis only.
    FPVector EulerAngles() const;

    static FPQuaternion Lerp(FPQuaternion a, FPQuaternion b, FP t);
    /// Interpolates linearly from a to b, even where -b is nearer.
    static FPQuaternion LerpUnclamped(FPQuaternion a, FPQuaternion b, FP t);
    /// All zero between equal rotations.
    static FPQuaternion Slerp(FPQuaternion from, FPQuaternion to, FP t);
    static FPQuaternion RotateTowards(FPQuaternion from, FPQuaternion to, FP maxDegreesDelta);
    /// In degrees, 0 to 180.
    static FP Angle(FPQuaternion a, FPQuaternion b);
};

inline constexpr FPQuaternion FPQuaternion::Identity{0, 0, 0, 1};

constexpr FPQuaternion operator+(FPQuaternion a, FPQuaternion b)
{
    return {a.X + b.X, a.Y + b.Y, a.Z + b.Z, a.W + b.W};
}

constexpr FPQuaternion operator-(FPQuaternion a, FPQuaternion b)
{
    return {a.X - b.X, a.Y - b.Y, a.Z - b.Z, a.W - b.W};
}

constexpr FPQuaternion operator*(FPQuaternion a, FPQuaternion b)
{
    return {a.X * b.W + b.X * a.W + (a.Y * b.Z - a.Z * b.Y), //
            a.Y * b.W + b.Y * a.W + (a.Z * b.X - a.X * b.Z), //
            a.Z * b.W + b.Z * a.W + (a.X * b.Y - a.Y * b.X), //
            a.W * b.W - (a.X * b.X + a.Y * b.Y + a.Z * b.Z)};
}

constexpr FPVector operator*(FPQuaternion rotation, FPVector v)
{
    const auto [x, y, z, w] = rotation;
    const FP x2 = 2 * x, y2 = 2 * y, z2 = 2 * z;
    const FP xx = x * x2, yy = y * y2, zz = z * z2;
    const FP xy = x * y2, xz = x * z2, yz = y * z2;
    const FP wx = w * x2, wy = w * y2, wz = w * z2;
    return {(1 - (yy + zz)) * v.X + (xy - wz) * v.Y + (xz + wy) * v.Z,
            (xy + wz) * v.X + (1 - (xx + zz)) * v.Y + (yz - wx) * v.Z,
            (xz - wy) * v.X + (yz + wx) * v.Y + (1 - (xx + yy)) * v.Z};
}

constexpr FPQuaternion FPQuaternion::Multiply(FPQuaternion q, FP scale)
{
    return {q.X * scale, q.Y * scale, q.Z * scale, q.W * scale};
}

} // namespace brigade
