#pragma once

#include "battle/map/MapRecords.h"
#include "battle/types/FightMode.h"

#include <optional>
#include <string>

namespace brigade
{

/// Finds the damage in a map that would only show in the middle of a battle.
class MapCheck
{
public:
    /// The largest coordinate or size, in tenths. Up to here no squared distance overflows, so no root throws.
    static constexpr int Reach = 30000;

    /// The most places for random events in a map: one for each cell of the lattice. All are computed in one step.
    static constexpr int MostEventPoints = 40000;

    /// The key of the first record with a length beyond that reach. Fields that nobody reads in this mode may hold
    /// anything.
    static std::optional<std::string> FindOutOfReach(const PB_MapStations& map, FightMode mode);

    static bool HasTooManyEventPoints(const PB_MapStations& map);
};

} // namespace brigade
