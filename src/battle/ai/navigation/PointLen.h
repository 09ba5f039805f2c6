#pragma once

#include "fixedpoint/FPVector2.h"

#include <span>

namespace brigade
{

/// A node of the polygon search.
struct PointLen
{
    FPVector2 point;
    FPVector2 corner;     ///< the corner that the point is set off from
    FP walked;            ///< the length of the way from the start
    FP estimate;          ///< that and the straight distance to the goal
    int fatherIndex = -1; ///< the closed node that it was reached from
};

/// Sorts by estimate with an introsort that turns to heap sort after `depthLimit` partitions. The order in which it
/// leaves ties decides which way is found, so every client must run exactly these steps.
void SortByEstimate(std::span<PointLen> nodes, int depthLimit);

} // namespace brigade
