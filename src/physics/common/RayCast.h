#pragma once

#include "fixedpoint/FPVector2.h"

namespace brigade::physics
{

/// A ray from P1 towards P2 that ends at P1 + MaxFraction * (P2 - P1).
struct RayCastInput
{
    FPVector2 P1, P2;
    FP MaxFraction;
};

/// The ray hits at P1 + Fraction * (P2 - P1), where the surface has this normal.
struct RayCastOutput
{
    FPVector2 Normal;
    FP Fraction;
};

} // namespace brigade::physics
