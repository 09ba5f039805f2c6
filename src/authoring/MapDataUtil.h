#pragma once

#include "battle/map/MapRecords.h"

#include <memory>
#include <string>

namespace brigade
{

/// The reader of exported kitchen maps.
class MapDataUtil
{
public:
    /// The map in the asset of that path. Null when there is no such asset, and with an error line when it is damaged.
    static std::shared_ptr<PB_MapStations> GetMapData(const std::string& path);
};

} // namespace brigade
