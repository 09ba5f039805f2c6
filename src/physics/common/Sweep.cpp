/*
 * Interpolates a body's motion over one step, and lets a sub-step use up its first part.
 */
#include "physics/common/Sweep.h"

namespace brigade::physics
{

Transform Sweep::GetTransform(FP beta) const
{
    const Rotation rotation(A0 + beta * (A - A0));
    return {C0 + beta * (C - C0) - rotation.Rotate(LocalCenter), rotation};
}

void Sweep::Advance(FP alpha)
{
    // From 0.5 to 0.75, half of the remaining motion passes; Alpha0 must be below 1.
    const FP beta = (alpha - Alpha0) / (1 - Alpha0);
    C0 += beta * (C - C0);
    A0 += beta * (A - A0);
    Alpha0 = alpha;
}

void Sweep::Normalize()
{
    const FP turns = FP::PiTimes2 * FP::Floor(A0 / FP::PiTimes2);
    A0 -= turns;
    A -= turns;
}

} // namespace brigade::physics
