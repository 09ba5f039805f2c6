#pragma once

#include "core/Singleton.h"
#include "framework/resources/ResManager.h"
#include "frontend/ports/GameStates.h"
#include "frontend/preload/PreloadHelper.h"

#include <functional>

namespace brigade
{

/// The loading scene's preload step. Scripts may add to what it loads.
class ResourceLoader : public Singleton<ResourceLoader>
{
public:
    /// Forgets what was collected; loading does not.
    void Clear() override { mHelper.Finder.Clear(); }

    void AddPreLoadResources(int id) { mHelper.Finder.AddPreLoadResources(id); }
    void AddPreLoadSprites(int id) { mHelper.Finder.AddPreLoadSprites(id); }
    void AddPreInstanceResources(int id, int count) { mHelper.Finder.AddPreInstanceResources(id, count); }

    /// Loads what was collected, for a battle also what its stage needs, and the tables; then calls `end`.
    Routine<> CoPreLoadResourceAsync(GameStates::State state, int id, PreloadHelper::Progress progress,
                                     std::function<void()> end);

    /// Loads at once, despite its name, and calls with the asset or with null.
    template <class T>
    static void LoadAsync(const std::string& path, const std::function<void(std::shared_ptr<T>)>& callback = {})
    {
        auto asset = ResManager::Load<T>(path, ResLoaderType::Add);
        if (callback)
            callback(std::move(asset));
    }

private:
    PreloadHelper mHelper;
};

} // namespace brigade
