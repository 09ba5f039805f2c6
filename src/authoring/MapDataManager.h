#pragma once

#include "authoring/AuthoringComponent.h"
#include "battle/map/MapRecords.h"

#include <memory>

namespace brigade
{

/// The root of an export.
class MapDataManager final : public AuthoringComponent
{
public:
    MapDataManager();

    std::shared_ptr<PB_MapStations> stations;          ///< the map that is being written; empty at first
    std::vector<Handle<Transform>> tempCheckDuplicate; ///< what the export has met so far
};

} // namespace brigade
