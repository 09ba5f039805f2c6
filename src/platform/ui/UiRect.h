#pragma once

#include "platform/scene/VectorMath.h"

#include <algorithm>

namespace brigade
{

/// An upright rectangle. Y is up.
struct UiRect
{
    Vector2 min, max;

    static constexpr UiRect Everywhere() { return {{-1e9f, -1e9f}, {1e9f, 1e9f}}; }

    /// The rectangle of that size, seen from a pivot that is given as a part of it.
    static constexpr UiRect Around(Vector2 pivot, Vector2 size)
    {
        return {Scale(size, pivot) * -1, size - Scale(size, pivot)};
    }

    Vector2 Size() const { return max - min; }
    Vector2 Center() const { return (min + max) * 0.5f; }
    bool IsEmpty() const { return !(max.x > min.x && max.y > min.y); }

    /// The point at those parts of its width and height.
    Vector2 At(Vector2 parts) const { return min + Scale(Size(), parts); }

    bool Contains(Vector2 p) const { return p.x >= min.x && p.x < max.x && p.y >= min.y && p.y < max.y; }

    UiRect Moved(Vector2 by) const { return {min + by, max + by}; }
    UiRect Grown(float by) const { return {min - Vector2{by, by}, max + Vector2{by, by}}; }

    UiRect Intersection(const UiRect& other) const
    {
        return {{std::max(min.x, other.min.x), std::max(min.y, other.min.y)},
                {std::min(max.x, other.max.x), std::min(max.y, other.max.y)}};
    }

    bool operator==(const UiRect&) const = default;
};

} // namespace brigade
