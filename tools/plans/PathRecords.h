#pragma once

#include "plans/Layout.h"

namespace PB_MapStationData
{
class PB_MapStations;
}

namespace brigade
{

/// Adds what computer chefs navigate by: regions, obstacles, table areas, exchange tables and the platforms' links.
void AddPathRecords(const Layout& layout, PB_MapStationData::PB_MapStations& map);

} // namespace brigade
