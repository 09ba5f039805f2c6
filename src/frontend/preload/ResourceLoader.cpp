/*
 * Runs the loading step in order: collect for a battle, load, hand over the chart, read the
 * tables, and call back last.
 */
#include "frontend/preload/ResourceLoader.h"

#include "config/DataManager.h"

namespace brigade
{

Routine<> ResourceLoader::CoPreLoadResourceAsync(GameStates::State state, int id, PreloadHelper::Progress progress,
                                                 std::function<void()> end)
{
    const bool isBattle = state == GameStates::State::Play;
    if (isBattle)
        mHelper.Finder.ReadStageResource(id);
    Routine<> loading = mHelper.CoPreLoadAssetAsync(std::move(progress));
    co_await loading;
    // The last progress call, with 1, comes before this point.
    if (isBattle)
        PreloadHelper::CoPreLoadTutorialGraph(id);
    DataManager::Instance()->PreloadPBRes();
    if (end)
        end();
}

} // namespace brigade
