#pragma once

#include "framework/AssetCacheManager.h"
#include "platform/AssetPath.h"
#include "platform/BundleManifest.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace brigade
{

/// Finds the bundle that holds an asset and opens it, the bundles that it depends on first. Failures are thrown.
class LoaderAB
{
public:
    using BundleFiles = std::map<std::string, std::string, std::less<>>;

    /// Tells every loader the path of each bundle's file, by the bundle's name.
    static void SetABDict(BundleFiles files) { sBundleFiles = std::move(files); }

    /// Reads the manifest. An index without one is no failure, but no bundle will load then.
    void Init();

    /// The file of a bundle; empty when it has none. An answer holds until Clear, also when the index is replaced.
    const std::string& GetABPath(const std::string& bundle);

    /// The asset of that path; null when its bundle has none or it is no T.
    template <typename T>
    std::shared_ptr<T> Load(std::string_view path, ResLoaderType loaderType)
    {
        const std::string name = AssetPath::Normalise(path);
        return LoadBundle(AssetPath::BundleOf(name), loaderType)->template Load<T>(name);
    }

    /// Every T of the bundle that holds the path.
    template <typename T>
    std::vector<std::shared_ptr<T>> LoadAll(std::string_view path, ResLoaderType loaderType)
    {
        return LoadAllBundlePath<T>(AssetPath::BundleOf(AssetPath::Normalise(path)), loaderType);
    }

    /// Every T of the named bundle.
    template <typename T>
    std::vector<std::shared_ptr<T>> LoadAllBundlePath(const std::string& bundle, ResLoaderType loaderType)
    {
        return LoadBundle(bundle, loaderType)->template LoadAll<T>();
    }

    /// Opens the named bundle, or counts one more load when it is open. Never null.
    std::shared_ptr<Bundle> LoadBundle(const std::string& name, ResLoaderType loaderType);

    /// Closes every bundle of lifetime Add.
    void ClearLoading() { mCache.ClearLoading(); }

    /// Closes all bundles and forgets where their files were.
    void Clear();

    /// Has the open bundles forget the assets that nobody holds.
    void UnloadUnusedAssets() { mCache.UnloadUnusedAssets(); }

private:
    AssetCacheAB& Open(const std::string& name);

    static inline BundleFiles sBundleFiles;

    AssetCacheManager mCache;
    BundleFiles mFoundFiles;
    std::shared_ptr<BundleManifest> mManifest;
};

} // namespace brigade
