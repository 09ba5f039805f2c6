/*
 * Finds where a ray enters a box by narrowing one interval of fractions, shared by both axes,
 * until it is empty or both have cut it.
 */
#include "physics/common/AABB.h"

#include "fixedpoint/FPMath.h"

namespace brigade::physics
{

std::optional<RayCastOutput> AABB::RayCast(const RayCastInput& ray) const
{
    // The slab test: each axis clips the ray, and what is left lies inside.
    const FPVector2 translation = ray.P2 - ray.P1;
    RayCastOutput entry{{}, 0};
    FP exit = ray.MaxFraction;
    const auto cut = [&](FP start, FP speed, FP lower, FP upper, FPVector2 axis)
    {
        // A ray parallel to the slab must not divide by its zero speed: it passes if it starts
        // between the bounds.
        if (speed == 0)
            return lower <= start && start <= upper;
        const FP near = ((speed > 0 ? lower : upper) - start) / speed;
        const FP far = ((speed > 0 ? upper : lower) - start) / speed;
        // From X -2 to 2 against a box from 0 to 2, near is 2 / 4 = 0.5, far is 4 / 4 = 1 and the
        // normal is -X.
        if (near > entry.Fraction)
            entry = {speed > 0 ? -axis : axis, near};
        exit = FPMath::Min(exit, far);
        return entry.Fraction <= exit;
    };
    // An entry still at 0 means that no side lies ahead of the start, so a start on the border
    // gives nothing either.
    if (!cut(ray.P1.X, translation.X, LowerBound.X, UpperBound.X, FPVector2::UnitX) ||
        !cut(ray.P1.Y, translation.Y, LowerBound.Y, UpperBound.Y, FPVector2::UnitY) || entry.Fraction == 0)
        return std::nullopt;
    return entry;
}

} // namespace brigade::physics
