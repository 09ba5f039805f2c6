/*
 * Measures how far a rounded box is from points and upright capsules, and finds where a ray enters
 * it. GapTo is the base: it works along the box's own axes and turns its answer back to world
 * space. GapToCapsule samples it along the capsule's axis, and Intersect uses it to close in on
 * rounded edges.
 */
#include "platform/collision/ColliderShape.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace brigade
{
namespace
{

constexpr float Vector3::*Coordinates[] = {&Vector3::x, &Vector3::y, &Vector3::z};

} // namespace

ColliderShape::Gap ColliderShape::GapTo(Vector3 point) const
{
    const Vector3 local = Inverse(rotation) * (point - center);
    Vector3 nearest;
    for (const auto axis : Coordinates)
        nearest.*axis = std::clamp(local.*axis, -(halfSize.*axis), halfSize.*axis);

    float distance = Length(local - nearest);
    Vector3 normal = Normalized(local - nearest);
    if (normal == Vector3{})
    {
        // Inside, the way out is through the nearest face.
        const auto depth = [&](auto axis) { return halfSize.*axis - std::abs(local.*axis); };
        // With half sizes of 1 and a local point (0.9, 0.2, 0), the depths are 0.1, 0.8 and 1, so
        // x wins: the distance is -0.1 and the normal points along +x.
        const auto axis = std::ranges::min(Coordinates, {}, depth);
        distance = -depth(axis);
        normal.*axis = local.*axis < 0 ? -1 : 1;
    }
    normal = rotation * normal;
    return {distance - radius, normal, point - normal * (distance - radius)};
}

ColliderShape::Gap ColliderShape::GapToCapsule(const ColliderShape& capsule) const
{
    const auto gapAt = [&](float height) { return GapTo({capsule.center.x, height, capsule.center.z}); };
    float low = capsule.center.y - capsule.halfSize.y;
    float high = capsule.center.y + capsule.halfSize.y;

    // An upright shape is nearest at its own middle height. For a tilted one, ternary search: the distance is convex.
    if ((rotation * Vector3{0, 1, 0}).y < 0.99999f)
        for (int i = 0; i < 20; ++i)
        {
            // Each round drops a third of the range, so 20 rounds leave about 0.0003 of it.
            const float third = (high - low) / 3;
            if (gapAt(low + third).distance < gapAt(high - third).distance)
                high -= third;
            else
                low += third;
        }
    Gap gap = gapAt(std::clamp(center.y, low, high));
    gap.distance -= capsule.radius;
    return gap;
}

std::optional<float> ColliderShape::Intersect(const Ray& ray) const
{
    if (GapTo(ray.origin).distance <= 0)
        return std::nullopt;

    // The slab test against the bounding box.
    const Vector3 origin = Inverse(rotation) * (ray.origin - center);
    const Vector3 direction = Inverse(rotation) * ray.direction;
    float enter = 0;
    float leave = std::numeric_limits<float>::max();
    for (const auto axis : Coordinates)
    {
        const float half = halfSize.*axis + radius;
        if (direction.*axis == 0)
        {
            if (std::abs(origin.*axis) > half)
                return std::nullopt;
            continue;
        }
        const float first = (-half - origin.*axis) / direction.*axis;
        const float second = (half - origin.*axis) / direction.*axis;
        // An origin at -5, a direction of 1 and a half of 1 give 4 and 6 on this axis. When the
        // ray misses the box, enter ends up beyond leave and the loop below never runs.
        enter = std::max(enter, std::min(first, second));
        leave = std::min(leave, std::max(first, second));
    }

    // Sphere tracing goes on to the rounded surface.
    for (int i = 0; i < 64 && enter <= leave; ++i)
    {
        // The gap is a step that cannot jump over the surface, provided the direction has unit
        // length.
        const float distance = radius > 0 ? GapTo(ray.GetPoint(enter)).distance : 0;
        if (distance < 1e-4f)
            return enter;
        enter += distance;
    }
    return std::nullopt;
}

} // namespace brigade
