/*
 * Builds the event areas from the map and lists them by type, team and key. The lists hold plain
 * pointers, while a separate list of shared pointers owns the areas, so unlisting one leaves it
 * alive. Init adds to what is there, so Clear has to come between two maps.
 */
#include "battle/map/AreaManager.h"

#include "core/Debugger.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

void AreaManager::Init(const PB_MapStations& map)
{
    IsInit = true;
    for (const PB_MapEventDataList& record : map.mapeventlist())
    {
        auto area = std::make_shared<AreaData>(record);
        for (const PB_MapEventDataList& child : record.childarea())
            area->AddChildArea(std::make_shared<AreaData>(child));
        AddArea(std::move(area));
    }
}

void AreaManager::Clear()
{
    IsInit = false;
    mAll.clear();
    mPlanes.clear();
    mBlocks.clear();
    mByTeam.clear();
    mByKey.clear();
    mOwned.clear();
}

void AreaManager::AddArea(std::shared_ptr<AreaData> area)
{
    // The key goes first, so that a rejected area gets into no list.
    if (!mByKey.Add(area->BindObjectKey(), area.get()))
    {
        Debugger::LogError("The key of an event area is doubled, key = {0}", area->BindObjectKey());
        return;
    }
    mAll.push_back(area.get());
    if (area->GetAreaType() == AreaType::Block)
        mBlocks.push_back(area.get());
    else if (area->GetAreaType() == AreaType::Plane)
        mPlanes.push_back(area.get());
    mByTeam[area->GetTeam()].push_back(area.get());
    mOwned.push_back(std::move(area));
}

void AreaManager::RemoveArea(const AreaData& area)
{
    // An area that was turned away for its key stops here; otherwise its removal would free the
    // key of the area that holds it.
    if (std::erase(mAll, &area) == 0)
        return;
    std::erase(mBlocks, &area);
    std::erase(mPlanes, &area);
    std::erase(mByTeam[area.GetTeam()], &area);
    mByKey.Remove(area.BindObjectKey());
}

} // namespace brigade
