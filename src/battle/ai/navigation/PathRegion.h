#pragma once

#include "battle/ai/navigation/PathPolygon.h"
#include "core/OrderedMap.h"

#include <array>

namespace brigade
{

/// The points in front of a station's free sides that lie in one region.
struct ApproachPoints
{
    std::array<FPVector2, 4> points;
    size_t count = 0;
};

/// A connected piece of walkable floor, and what can be reached from it.
struct PathRegion
{
    PathPolygon polygon;
    OrderedMap<int, ApproachPoints> approachPoints = {}; ///< by station guid; a station that has left stays, with none
    std::vector<const PathRegion*> linkedRegions = {};   ///< joined by links, itself too; empty when no link docks
    std::vector<int> linkedStations = {};                ///< the guids of the stations on the platforms that it reaches
};

} // namespace brigade
