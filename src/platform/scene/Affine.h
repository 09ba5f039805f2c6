#pragma once

#include "platform/scene/VectorMath.h"

namespace brigade
{

/// An affine transformation: where the three axes and the origin of a space lie in the space around it.
struct Affine
{
    Vector3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1}, origin;

    /// Scales, then turns, then moves.
    static constexpr Affine Of(Vector3 position, Quaternion rotation = {}, Vector3 scale = {1, 1, 1})
    {
        return {rotation * Vector3{scale.x, 0, 0}, rotation * Vector3{0, scale.y, 0}, rotation * Vector3{0, 0, scale.z},
                position};
    }

    constexpr Vector3 Direction(Vector3 v) const { return x * v.x + y * v.y + z * v.z; }
    constexpr Vector3 Point(Vector3 v) const { return Direction(v) + origin; }

    /// Whether it turns left hands into right ones.
    constexpr bool Mirrors() const { return Dot(Cross(x, y), z) < 0; }

    /// The normal of a surface after the transformation.
    Vector3 Normal(Vector3 n) const
    {
        const Vector3 scaled = Cross(y, z) * n.x + Cross(z, x) * n.y + Cross(x, y) * n.z;
        const float length = Length(scaled);
        return length > 0 ? scaled * ((Mirrors() ? -1 : 1) / length) : n;
    }

    /// `inner` followed by this.
    constexpr Affine operator*(const Affine& inner) const
    {
        return {Direction(inner.x), Direction(inner.y), Direction(inner.z), Point(inner.origin)};
    }

    bool operator==(const Affine&) const = default;
};

} // namespace brigade
