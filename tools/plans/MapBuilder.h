#pragma once

#include "plans/Plan.h"

namespace PB_MapStationData
{
class PB_MapStations;
}

namespace brigade
{

/// The map file of a plan. Throws std::invalid_argument for a plan that describes none.
PB_MapStationData::PB_MapStations BuildMap(const Plan& plan);

} // namespace brigade
