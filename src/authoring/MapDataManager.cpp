/*
 * Starts each manager with its own empty map, so stations is not null after construction.
 */
#include "authoring/MapDataManager.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

MapDataManager::MapDataManager() : stations(std::make_shared<PB_MapStations>())
{
}

} // namespace brigade
