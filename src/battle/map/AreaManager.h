#pragma once

#include "battle/map/AreaData.h"
#include "core/OrderedMap.h"
#include "core/Singleton.h"

namespace brigade
{

/// The battle's event areas, in the order of the map. Child areas are known to their parents only.
class AreaManager final : public Singleton<AreaManager>
{
public:
    using Areas = std::vector<AreaData*>;

    void Init(const PB_MapStations& map);
    void Clear() override;

    /// An area whose key is taken is left out, with an error line.
    void AddArea(std::shared_ptr<AreaData> area);
    /// Unlists an area; it lives on until Clear, since movers and events may still refer to it.
    void RemoveArea(const AreaData& area);

    const Areas& AllAreaData() const { return mAll; }
    const Areas& AllPlaneAreaData() const { return mPlanes; }
    const Areas& AllBlockArea() const { return mBlocks; }
    const Areas& GetAllBlockArea() const { return mBlocks; }
    const OrderedMap<Team, Areas>& TeamAreaDict() const { return mByTeam; }
    const OrderedMap<std::string, AreaData*>& KeyAreaDataDict() const { return mByKey; }

private:
    std::vector<std::shared_ptr<AreaData>> mOwned;
    Areas mAll;
    Areas mPlanes;
    Areas mBlocks;
    OrderedMap<Team, Areas> mByTeam;
    OrderedMap<std::string, AreaData*> mByKey;
};

} // namespace brigade
