#pragma once

#include <cstdint>

namespace brigade::physics
{

/// A fixture's collision filter.
struct Filter
{
    int16_t GroupIndex = 0;    ///< two fixtures of one group other than 0 always collide (positive) or never (negative)
    uint32_t CategoryBits = 1; ///< the collision layer, as a single bit
};

} // namespace brigade::physics
