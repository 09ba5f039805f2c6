#pragma once

#include "battle/map/grid/SearchParam.h"

#include <vector>

namespace brigade
{

/// A* over the walkable cells of the lattice.
class AStarFinder
{
public:
    /// Gives the path as Grid::Backtrace does. False when there is none, or when it cannot be traced back.
    static bool FindPath(const AStarParam& param, std::vector<FPVector2>& outPath);
};

} // namespace brigade
