#pragma once

#include "framework/resources/AssetCacheManager.h"
#include "framework/scene/UtilsTime.h"
#include "platform/assets/AssetPath.h"
#include "platform/assets/BundleManifest.h"
#include "platform/scene/SceneManager.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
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

    /// The file of a bundle; empty when it has none. Cached until Clear, even when the index is replaced.
    const std::string& GetABPath(const std::string& bundle);

    /// The asset of that path; null when its bundle has none or it is no T.
    template <typename T>
    std::shared_ptr<T> Load(std::string_view path, ResLoaderType loaderType)
    {
        const std::string name = AssetPath::Normalise(path);
        return OpenBundle(AssetPath::BundleOf(name), loaderType)->template Load<T>(name);
    }

    // What loads whole bundles tells the log how long it took.

    /// Every T of the bundle that holds the path.
    template <typename T>
    std::vector<std::shared_ptr<T>> LoadAll(std::string_view path, ResLoaderType loaderType)
    {
        const std::string name = AssetPath::Normalise(path);
        return Timed(name, [&] { return OpenBundle(AssetPath::BundleOf(name), loaderType)->template LoadAll<T>(); });
    }

    /// Every T of the named bundle.
    template <typename T>
    std::vector<std::shared_ptr<T>> LoadAllBundlePath(const std::string& bundle, ResLoaderType loaderType)
    {
        return Timed(bundle, [&] { return OpenBundle(bundle, loaderType)->template LoadAll<T>(); });
    }

    /// The named bundle, open with all that it depends on.
    std::shared_ptr<Bundle> LoadBundle(const std::string& bundle, ResLoaderType loaderType)
    {
        return Timed(bundle, [&] { return OpenBundle(bundle, loaderType); });
    }

    /// Puts the first scene of the bundle that holds the path in place of the current ones, at once or in a later
    /// frame.
    void LoadScene(const std::string& path, ResLoaderType loaderType);
    std::shared_ptr<const SceneLoading> LoadSceneAsync(const std::string& path, ResLoaderType loaderType);

    /// Releases one reference to the scene's bundle.
    void RemoveScene(const std::string& path);

    /// Closes every bundle of lifetime Add.
    void ClearLoading() { mCache.ClearLoading(); }

    /// Closes all bundles and forgets where their files were.
    void Clear();

    /// Has the bundles of lifetime Add forget the assets that nobody holds.
    void UnloadUnusedAssets() { mCache.UnloadUnusedAssets(); }

private:
    template <typename Action>
    static std::invoke_result_t<Action> Timed(const std::string& name, Action action)
    {
        UtilsTime::Start(name);
        auto result = action();
        UtilsTime::Stop(name);
        return result;
    }

    /// Opens the named bundle, or counts one more load when it is open. Never null.
    std::shared_ptr<Bundle> OpenBundle(const std::string& name, ResLoaderType loaderType);

    /// The first scene of the bundle that holds the path. Throws when it has none.
    std::shared_ptr<Blueprint> FindScene(const std::string& path, ResLoaderType loaderType);

    AssetCacheAB& Open(const std::string& name);

    static inline BundleFiles sBundleFiles;

    AssetCacheManager mCache;
    BundleFiles mFoundFiles;
    std::shared_ptr<BundleManifest> mManifest;
};

} // namespace brigade
