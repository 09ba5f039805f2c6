/*
 * Loads the collected paths and then the sprites in one counted run that is spread over frames,
 * and only then fills the instance pools. The tutorial's chart is a separate step, found through
 * the stage's row and handed over even when it is empty.
 */
#include "frontend/preload/PreloadHelper.h"

#include "config/DataManager.h"
#include "core/Debugger.h"
#include "framework/resources/InstancePoolManager.h"
#include "framework/resources/ResManager.h"
#include "frontend/ports/TutorialCharts.h"
#include "frontend/preload/ResourceLoader.h"

#include "battleinfo.pb.h"

namespace brigade
{

Routine<> PreloadHelper::CoPreLoadAssetAsync(Progress progress)
{
    // Copies, since scripts may change the collections between two frames.
    const std::vector paths = Finder.PreLoadResources;
    const std::vector sprites = Finder.PreLoadSprites;
    const size_t total = paths.size() + sprites.size();

    if (progress)
        progress(0);
    for (size_t loaded = 0; loaded < total;)
    {
        // The counter runs through both lists as one: with 3 paths and 2 sprites, 3 picks the
        // first sprite.
        if (loaded < paths.size())
            ResourceLoader::LoadAsync<Asset>(paths[loaded]);
        else
            ResManager::LoadAtlasSprite(sprites[loaded - paths.size()]);
        ++loaded;
        if (progress)
            progress(static_cast<float>(loaded) / static_cast<float>(total));
        // With a callback the wait comes after 8, 16 and so on, so a last batch of fewer goes on
        // to the pools in the same frame.
        if (!progress || loaded % MAX_THREAD_NUM == 0)
            co_await NextFrame();
    }

    for (const auto& [id, count] : Finder.PreInstanceResources)
        InstancePoolManager::Instance()->PreLoad(id, count);
    InstancePoolManager::Instance()->StartPreLoad();
    if (progress)
        progress(1);
}

void PreloadHelper::CoPreLoadTutorialGraph(int stageId)
{
    DataManager& tables = *DataManager::Instance();
    // A stage id below 1 or without a row gives an empty name, and then no chart is loaded.
    const std::string file = stageId > 0 && tables.Has<RES::PB_BattleInfo>(stageId)
                                 ? tables.Get<RES::PB_BattleInfo>(stageId)->tutorial_file()
                                 : "";
    const auto chart = file.empty()
                           ? nullptr
                           : ResManager::Load<TextAsset>("Data/@TutorialChart/" + file + ".bytes", ResLoaderType::Add);
    if (!file.empty() && !chart)
        Debugger::LogError("There is no Data/@TutorialChart/{0}.bytes, which the stage {1} names", file, stageId);
    // Otherwise the chart of the battle before would run again. The name of a missing one is for the log.
    TutorialCharts::Instance().SetContent(file, chart ? chart->Bytes() : "");
}

} // namespace brigade
