#pragma once

#include "platform/scene/Ray.h"

#include <optional>

namespace brigade
{

/// A box grown by a radius: a plain box has no radius, and a capsule's box is only its axis.
struct ColliderShape
{
    /// How two shapes stand to each other where they are nearest.
    struct Gap
    {
        float distance; ///< negative when they overlap
        Vector3 normal; ///< out of this shape, towards the other
        Vector3 point;  ///< on this shape
    };

    Vector3 center;
    Quaternion rotation;
    Vector3 halfSize;
    float radius = 0;

    /// The radius of a sphere about the centre that holds it all.
    float Reach() const { return Length(halfSize) + radius; }

    Gap GapTo(Vector3 point) const;

    /// `capsule` stands upright.
    Gap GapToCapsule(const ColliderShape& capsule) const;

    /// How far the ray travels until it enters; nothing when it misses or starts inside.
    std::optional<float> Intersect(const Ray& ray) const;
};

} // namespace brigade
