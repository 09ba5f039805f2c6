/*
 * Keeps open bundles in a map by name and decides when they close. Adding an entry gives it no
 * reference; Keep does, and Remove or ClearLoading takes references away and then sweeps out what
 * is no longer needed.
 */
#include "framework/resources/AssetCacheManager.h"

#include <set>
#include <utility>

namespace brigade
{

AssetCacheAB* AssetCacheManager::Find(std::string_view name)
{
    const auto found = mOpen.find(name);
    return found == mOpen.end() ? nullptr : &found->second;
}

AssetCacheAB& AssetCacheManager::Add(const std::string& name, std::shared_ptr<Bundle> bundle,
                                     std::vector<std::string> dependencies)
{
    return mOpen[name] = {std::move(bundle), std::move(dependencies)};
}

void AssetCacheManager::Keep(AssetCacheAB& entry, ResLoaderType loaderType)
{
    // Only the step from 0 to 1 sets the lifetime; further loads just raise the count.
    if (entry.loads++ == 0)
        entry.loaderType = loaderType;
}

bool AssetCacheManager::Remove(std::string_view name)
{
    AssetCacheAB* const entry = Find(name);
    if (!entry || entry->loads == 0 || entry->loaderType != ResLoaderType::Add)
        return false;
    if (--entry->loads == 0)
        CloseUnneeded();
    return true;
}

void AssetCacheManager::ClearLoading()
{
    // Persistent entries keep their counts, and so hold their dependencies open through the sweep.
    for (auto& [name, entry] : mOpen)
        if (entry.loaderType == ResLoaderType::Add)
            entry.loads = 0;
    CloseUnneeded();
}

void AssetCacheManager::CloseUnneeded()
{
    // The views point into entries with references. Those are never erased here, so the views stay
    // valid during the erase.
    std::set<std::string_view> needed;
    for (const auto& [name, entry] : mOpen)
    {
        if (entry.loads == 0)
            continue;
        needed.insert(name);
        needed.insert(entry.dependencies.begin(), entry.dependencies.end());
    }
    std::erase_if(mOpen, [&](const auto& open) { return !needed.contains(open.first); });
}

void AssetCacheManager::UnloadUnusedAssets()
{
    for (const auto& [name, entry] : mOpen)
        if (entry.bundle && entry.loaderType == ResLoaderType::Add)
            entry.bundle->UnloadUnused();
}

} // namespace brigade
