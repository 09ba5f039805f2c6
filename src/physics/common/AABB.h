#pragma once

#include "physics/common/RayCast.h"

#include <optional>

namespace brigade::physics
{

/// An axis-aligned bounding box.
struct AABB
{
    FPVector2 LowerBound, UpperBound;

    static const AABB Zero;

    constexpr bool IsValid() const { return LowerBound.X <= UpperBound.X && LowerBound.Y <= UpperBound.Y; }
    constexpr FPVector2 GetCenter() const { return FP::Half * (LowerBound + UpperBound); }
    constexpr FPVector2 GetExtents() const { return FP::Half * (UpperBound - LowerBound); }
    constexpr FP GetPerimeter() const
    {
        const FPVector2 size = UpperBound - LowerBound;
        return 2 * (size.X + size.Y);
    }

    /// The union of both.
    static constexpr AABB Combine(const AABB& a, const AABB& b)
    {
        return {FPVector2::Min(a.LowerBound, b.LowerBound), FPVector2::Max(a.UpperBound, b.UpperBound)};
    }
    constexpr void Combine(const AABB& other) { *this = Combine(*this, other); }
    constexpr bool Contains(const AABB& other) const
    {
        return LowerBound.X <= other.LowerBound.X && LowerBound.Y <= other.LowerBound.Y &&
               other.UpperBound.X <= UpperBound.X && other.UpperBound.Y <= UpperBound.Y;
    }
    /// Boxes that only touch overlap as well.
    constexpr bool Overlaps(const AABB& other) const
    {
        return LowerBound.X <= other.UpperBound.X && other.LowerBound.X <= UpperBound.X &&
               LowerBound.Y <= other.UpperBound.Y && other.LowerBound.Y <= UpperBound.Y;
    }
    constexpr void Shift(FPVector2 translation)
    {
        LowerBound += translation;
        UpperBound += translation;
    }
    /// Keeps the centre and multiplies the half extents.
    constexpr void Scale(FP factor)
    {
        const FPVector2 center = GetCenter();
        const FPVector2 extents = GetExtents() * factor;
        *this = {center - extents, center + extents};
    }

    /// Where a ray enters the box; nothing for a ray that starts inside or misses.
    std::optional<RayCastOutput> RayCast(const RayCastInput& ray) const;
};

inline constexpr AABB AABB::Zero{};

} // namespace brigade::physics
