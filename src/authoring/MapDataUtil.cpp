/*
 * Loads an exported map's bytes through the resource manager and parses them into a newly
 * allocated message.
 */
#include "authoring/MapDataUtil.h"

#include "core/Debugger.h"
#include "core/TextRepair.h"
#include "framework/resources/ResManager.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

std::shared_ptr<PB_MapStations> MapDataUtil::GetMapData(const std::string& path)
{
    const auto asset = ResManager::Load<TextAsset>(path, ResLoaderType::Add);
    if (!asset)
        return nullptr;

    auto map = std::make_shared<PB_MapStations>();
    // The map is returned only if parsing succeeds; otherwise it is dropped, so callers do not
    // receive a partly filled one.
    if (TextRepair::Parse(*map, asset->Bytes()))
        return map;
    Debugger::LogError("The map file is damaged, path = {0}", path);
    return nullptr;
}

} // namespace brigade
