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

    /// The most edges of event areas that these places are held against: a fifth of a second of work.
    static constexpr int MostEdgeTests = 20'000'000;

    /// The key of the first record with a length beyond that reach. Fields that nobody reads in this mode may hold
    /// anything.
    static std::optional<std::string> FindOutOfReach(const PB_MapStations& map, FightMode mode);

    /// Whether computing the places would stall a step.
    static bool HasTooManyEventPoints(const PB_MapStations& map);
};

} // namespace brigade
