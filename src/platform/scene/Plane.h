#pragma once

#include "platform/scene/Ray.h"

#include <cmath>
#include <optional>

namespace brigade
{

/// An endless plane through a point.
struct Plane
{
    Vector3 normal{0, 1, 0};
    Vector3 point;

    /// How far the ray travels until it meets the plane, from either side; nothing when it never does.
    std::optional<float> Raycast(const Ray& ray) const
    {
        const float distance = Dot(point - ray.origin, normal) / Dot(ray.direction, normal);
        return distance >= 0 && std::isfinite(distance) ? std::optional(distance) : std::nullopt;
    }
};

} // namespace brigade
