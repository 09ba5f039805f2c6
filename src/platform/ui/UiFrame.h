#pragma once

#include "platform/ui/UiRect.h"

#include <cmath>

namespace brigade
{

/// An affine map from the space of a UI element to the pixels of the screen.
struct UiFrame
{
    Vector2 origin;
    Vector2 right{1, 0};
    Vector2 up{0, 1};

    Vector2 Direction(Vector2 local) const { return right * local.x + up * local.y; }
    Vector2 ToScreen(Vector2 local) const { return origin + Direction(local); }

    /// No number for a frame without an area; no rectangle contains such a point.
    Vector2 ToLocal(Vector2 screen) const
    {
        const Vector2 offset = screen - origin;
        return Vector2{offset.x * up.y - offset.y * up.x, offset.y * right.x - offset.x * right.y} *
               (1 / Determinant());
    }

    float Determinant() const { return right.x * up.y - right.y * up.x; }

    /// The same frame with its origin at a local point.
    UiFrame At(Vector2 local) const { return {ToScreen(local), right, up}; }

    /// The upright rectangle on the screen around a local one.
    UiRect Bounds(const UiRect& local) const
    {
        const Vector2 center = ToScreen(local.Center()), half = local.Size() * 0.5f;
        const Vector2 reach{std::abs(right.x * half.x) + std::abs(up.x * half.y),
                            std::abs(right.y * half.x) + std::abs(up.y * half.y)};
        return {center - reach, center + reach};
    }

    bool operator==(const UiFrame&) const = default;
};

} // namespace brigade
