#pragma once

#include <cstdint>

namespace brigade
{

/// Counts the clearings of the battle, so that a reference to a part of one can tell that it is stale.
struct BattleGeneration
{
    static inline uint64_t Current = 0;
};

} // namespace brigade
