#pragma once

#include "fixedpoint/FP.h"

#include <algorithm>

namespace brigade
{

/// How a grid search estimates a distance.
enum class HeuristicMode : int
{
    MANHATTAN = 0,
    EUCLIDEAN = 1,
    CHEBYSHEV = 2,
    Grid = 3
};

/// Estimates the cost of going dx columns and dz rows, neither of them negative.
using HeuristicDelegate = FP (*)(int dx, int dz);

/// The distance estimates of the grid searches.
class Heuristic
{
public:
    static FP Manhattan(int dx, int dz) { return FP(dx) + FP(dz); }
    static FP Euclidean(int dx, int dz) { return FP::Sqrt(dx * dx + dz * dz); }
    static FP Chebyshev(int dx, int dz) { return std::max(dx, dz); }

    /// The octile distance: exact on an empty lattice with diagonal steps.
    static FP Grid(int dx, int dz) { return std::max(dx, dz) - std::min(dx, dz) + FP::Sqrt_2 * std::min(dx, dz); }
};

} // namespace brigade
