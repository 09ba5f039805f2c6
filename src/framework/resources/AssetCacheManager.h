#pragma once

#include "framework/resources/ResLoaderType.h"
#include "platform/assets/Bundle.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// One open bundle.
struct AssetCacheAB
{
    std::shared_ptr<Bundle> bundle;                 ///< null when the file did not open
    std::vector<std::string> dependencies;          ///< all bundles that it needs, directly or indirectly
    ResLoaderType loaderType = ResLoaderType::Temp; ///< given by the first load that keeps it, never changed after
    int loads = 0;                                  ///< the reference count
};

/// The reference-counted cache of open bundles by name. A bundle stays open while loads keep it, or while a kept bundle
/// depends on it.
class AssetCacheManager
{
public:
    /// The open bundle of that name; null when there is none.
    AssetCacheAB* Find(std::string_view name);

    /// Makes an opened bundle known. Keep it soon: when a bundle closes, those not needed close too.
    AssetCacheAB& Add(const std::string& name, std::shared_ptr<Bundle> bundle, std::vector<std::string> dependencies);

    /// Adds a reference.
    void Keep(AssetCacheAB& entry, ResLoaderType loaderType);

    /// Releases a reference; with the last one the bundle closes. False for a bundle without one of lifetime Add.
    bool Remove(std::string_view name);

    /// Closes every bundle of lifetime Add, however many loads keep it.
    void ClearLoading();

    /// Closes every bundle.
    void Clear() { mOpen.clear(); }

    /// Closes what no load keeps, directly or as a dependency.
    void CloseUnneeded();

    /// Has the bundles of lifetime Add forget the assets that nobody else holds. What is persistent was loaded in
    /// advance.
    void UnloadUnusedAssets();

private:
    std::map<std::string, AssetCacheAB, std::less<>> mOpen;
};

} // namespace brigade
