/*
 * Converts between Euler angles, direction vectors and quaternions, and interpolates rotations.
 * Quaternions are built without care for their length and then passed through Normalized, which
 * lets LookRotation and Lerp drop common factors. Inputs without a usable direction fall back to a
 * zero vector or the identity instead of dividing by almost nothing.
 */
#include "platform/scene/VectorMath.h"

#include <numbers>

namespace brigade
{
namespace
{

constexpr float DegreesPerRadian = 180 / std::numbers::pi_v<float>;

Quaternion AxisRotation(float degrees, Vector3 axis)
{
    const float half = degrees / DegreesPerRadian / 2;
    const float sine = std::sin(half);
    return {axis.x * sine, axis.y * sine, axis.z * sine, std::cos(half)};
}

float Degrees(float radians)
{
    const float degrees = radians * DegreesPerRadian;
    const float positive = degrees < 0 ? degrees + 360 : degrees;
    // A tiny negative angle plus 360 can round to exactly 360, which must become 0 to stay in
    // range. An angle of -90 gives 270.
    return positive < 360 ? positive : 0;
}

} // namespace

Vector3 Unscale(Vector3 a, Vector3 b)
{
    return {b.x != 0 ? a.x / b.x : 0, b.y != 0 ? a.y / b.y : 0, b.z != 0 ? a.z / b.z : 0};
}

Vector3 Normalized(Vector3 a)
{
    const float length = Length(a);
    return length > 1e-6f ? a * (1 / length) : Vector3{};
}

Quaternion Normalized(Quaternion rotation)
{
    const float length = std::sqrt(rotation.x * rotation.x + rotation.y * rotation.y + rotation.z * rotation.z +
                                   rotation.w * rotation.w);
    if (length < 1e-6f)
        return {};
    return {rotation.x / length, rotation.y / length, rotation.z / length, rotation.w / length};
}

Quaternion FromEuler(Vector3 degrees)
{
    return AxisRotation(degrees.y, {0, 1, 0}) * AxisRotation(degrees.x, {1, 0, 0}) * AxisRotation(degrees.z, {0, 0, 1});
}

Vector3 ToEuler(Quaternion rotation)
{
    const Vector3 right = rotation * Vector3{1, 0, 0};
    const Vector3 up = rotation * Vector3{0, 1, 0};
    const Vector3 forward = rotation * Vector3{0, 0, 1};
    const float level = std::hypot(forward.x, forward.z);
    // The level part is never negative, so pitch stays within 90 degrees of the horizon. Angles
    // beyond that return as an equal rotation: (120, 0, 0) comes back as (60, 180, 180).
    const float x = std::atan2(-forward.y, level);

    // Gimbal lock: looking straight up or down, yaw and roll coincide, and all counts as yaw.
    if (level < 1e-4f)
        return {Degrees(x), Degrees(std::atan2(-right.z, right.x)), 0};
    return {Degrees(x), Degrees(std::atan2(forward.x, forward.z)), Degrees(std::atan2(right.y, up.y))};
}

Quaternion LookRotation(Vector3 forward, Vector3 up)
{
    const Vector3 z = Normalized(forward);
    if (z == Vector3{})
        return {};
    Vector3 x = Normalized(Cross(up, z));
    // With `forward` along `up` the cross product vanishes, so another axis stands in; the choice
    // by up.z keeps it from being parallel to `up`.
    if (x == Vector3{})
        x = Normalized(Cross(up.z == 0 ? Vector3{0, 0, 1} : Vector3{0, 1, 0}, z));
    const Vector3 y = Cross(z, x);

    // Rotation matrix to quaternion, starting from the largest component for precision.
    const float trace = x.x + y.y + z.z;
    // Each branch gives the quaternion multiplied by four times its chosen component, a factor
    // that Normalized removes. Without rotation the trace is 3, and {0, 0, 0, 4} becomes {0, 0, 0,
    // 1}.
    if (trace > 0)
        return Normalized({y.z - z.y, z.x - x.z, x.y - y.x, 1 + trace});
    if (x.x >= y.y && x.x >= z.z)
        return Normalized({1 + x.x - y.y - z.z, x.y + y.x, x.z + z.x, y.z - z.y});
    if (y.y >= z.z)
        return Normalized({x.y + y.x, 1 + y.y - x.x - z.z, y.z + z.y, z.x - x.z});
    return Normalized({x.z + z.x, y.z + z.y, 1 + z.z - x.x - y.y, x.y - y.x});
}

Quaternion Lerp(Quaternion from, Quaternion to, float t)
{
    float cosine = from.x * to.x + from.y * to.y + from.z * to.z + from.w * to.w;
    // A quaternion and its negative are the same rotation; flipping the sign picks the shorter
    // arc.
    const float sign = cosine < 0 ? -1.0f : 1.0f;
    cosine *= sign;

    float a = 1 - t;
    float b = t;
    // For nearly equal rotations the sine of the angle nears 0, so the linear weights stay.
    // Halfway to a yaw of 90, the angle is 45 degrees and both weights are about 0.541, which
    // gives a yaw of 45.
    if (cosine < 0.9995f)
    {
        const float angle = std::acos(cosine);
        a = std::sin(a * angle) / std::sin(angle);
        b = std::sin(b * angle) / std::sin(angle);
    }
    b *= sign;
    return Normalized({from.x * a + to.x * b, from.y * a + to.y * b, from.z * a + to.z * b, from.w * a + to.w * b});
}

} // namespace brigade
