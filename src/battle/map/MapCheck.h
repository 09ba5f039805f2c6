#pragma once

#include "battle/map/MapRecords.h"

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

    /// The key of the first record with a length beyond that. Fields that nobody reads may hold anything.
    static std::optional<std::string> FindOutOfReach(const PB_MapStations& map);
};

} // namespace brigade
