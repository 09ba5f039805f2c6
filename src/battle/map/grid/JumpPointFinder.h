#pragma once

#include "battle/map/grid/SearchParam.h"

#include <span>
#include <vector>

namespace brigade
{

/// Jump-point search over the walkable cells of the lattice: A* that opens only the cells at which a path may turn.
class JumpPointFinder
{
public:
    /// Gives the jump points as Grid::Backtrace does. False when there is no path, or when it cannot be traced back.
    static bool FindPath(const JumpPointParam& param, std::vector<FPVector2>& outPath);

    /// Expands jump points into steps of one unit. False, with an empty list, unless each point lies a whole number of
    /// side or diagonal steps from the one before it.
    static bool GetFullPath(std::span<const FPVector2> routeFound, std::vector<FPVector2>& consecutiveGridList);
};

} // namespace brigade
