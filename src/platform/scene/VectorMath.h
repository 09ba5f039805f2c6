#pragma once

#include "fixedpoint/EngineVectors.h"

#include <cmath>

// Single-precision vector maths for presentation. Y is up, +Z forward, and a positive yaw rotates from +Z towards +X.

namespace brigade
{

constexpr Vector2 operator+(Vector2 a, Vector2 b)
{
    return {a.x + b.x, a.y + b.y};
}
constexpr Vector2 operator-(Vector2 a, Vector2 b)
{
    return {a.x - b.x, a.y - b.y};
}
constexpr Vector2 operator*(Vector2 a, float factor)
{
    return {a.x * factor, a.y * factor};
}

constexpr Vector3 operator+(Vector3 a, Vector3 b)
{
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
constexpr Vector3 operator-(Vector3 a, Vector3 b)
{
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
constexpr Vector3 operator*(Vector3 a, float factor)
{
    return {a.x * factor, a.y * factor, a.z * factor};
}

/// Component by component.
constexpr Vector2 Scale(Vector2 a, Vector2 b)
{
    return {a.x * b.x, a.y * b.y};
}
constexpr Vector3 Scale(Vector3 a, Vector3 b)
{
    return {a.x * b.x, a.y * b.y, a.z * b.z};
}

/// Component by component; a divisor of 0 gives 0.
Vector3 Unscale(Vector3 a, Vector3 b);

constexpr float Dot(Vector3 a, Vector3 b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z;
}

constexpr Vector3 Cross(Vector3 a, Vector3 b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

inline float Length(Vector3 a)
{
    return std::sqrt(Dot(a, a));
}

/// The same direction at length 1; a vector too short to have one gives 0.
Vector3 Normalized(Vector3 a);

/// Linear interpolation; t is not clamped.
template <class T>
constexpr T Lerp(T from, T to, float t)
{
    return from + (to - from) * t;
}

/// The rotation `b` followed by the rotation `a`.
constexpr Quaternion operator*(Quaternion a, Quaternion b)
{
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

/// The rotated vector.
constexpr Vector3 operator*(Quaternion rotation, Vector3 v)
{
    const Vector3 axis{rotation.x, rotation.y, rotation.z};
    const Vector3 twice = Cross(axis, v) * 2;
    return v + twice * rotation.w + Cross(axis, twice);
}

/// The inverse of a unit quaternion.
constexpr Quaternion Inverse(Quaternion rotation)
{
    return {-rotation.x, -rotation.y, -rotation.z, rotation.w};
}

Quaternion Normalized(Quaternion rotation);

/// Degrees about z, then x, then y.
Quaternion FromEuler(Vector3 degrees);

/// The angles of FromEuler, each from 0 up to 360.
Vector3 ToEuler(Quaternion rotation);

/// Rotates +Z towards `forward` and +Y as near as possible to `up`; the identity when `forward` is zero.
Quaternion LookRotation(Vector3 forward, Vector3 up = {0, 1, 0});

/// Spherical interpolation (slerp) along the shorter arc; t is not clamped.
Quaternion Lerp(Quaternion from, Quaternion to, float t);

} // namespace brigade
