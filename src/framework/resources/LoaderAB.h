#pragma once

#include "framework/resources/AssetCacheManager.h"
#include "framework/scene/UtilsTime.h"
#include "platform/assets/AssetPath.h"
#include "platform/assets/BundleManifest.h"
#include "platform/scene/SceneManager.h"

#include <exception>
#include <functional>
#include <map>
#include <memory>
#include <set>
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

    /// Asked when a bundle's file cannot be read: gives the path of another one, or an empty one.
    using Replacement = std::function<std::string(const std::string& path)>;

    /// Tells every loader the path of each bundle's file, by the bundle's name.
    static void SetABDict(BundleFiles files, Replacement replacement = {})
    {
        sBundleFiles = std::move(files);
        sReplacement = std::move(replacement);
    }

    /// Reads the manifest. An index without one is no failure, but no bundle will load then.
    void Init();

    /// The file of a bundle; empty when it has none. Cached until Clear, even when the index is replaced.
    const std::string& GetABPath(const std::string& bundle);

    /// The asset of that path; null when its bundle has none or it is no T.
    template <typename T>
    std::shared_ptr<T> Load(std::string_view path, ResLoaderType loaderType)
    {
        const std::string name = AssetPath::Normalise(path);
        return Read(AssetPath::BundleOf(name), loaderType, [&](Bundle& bundle) { return bundle.Load<T>(name); });
    }

    // What loads whole bundles tells the log how long it took.

    /// Every T of the bundle that holds the path.
    template <typename T>
    std::vector<std::shared_ptr<T>> LoadAll(std::string_view path, ResLoaderType loaderType)
    {
        const std::string name = AssetPath::Normalise(path);
        return Timed(name, [&] { return Read(AssetPath::BundleOf(name), loaderType, &Bundle::LoadAll<T>); });
    }

    /// Every T of the named bundle.
    template <typename T>
    std::vector<std::shared_ptr<T>> LoadAllBundlePath(const std::string& bundle, ResLoaderType loaderType)
    {
        return Timed(bundle, [&] { return Read(bundle, loaderType, &Bundle::LoadAll<T>); });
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

    /// Loads from the named bundle; if its file is damaged, from the one that takes its place.
    template <typename Load>
    std::invoke_result_t<Load, Bundle&> Read(const std::string& name, ResLoaderType loaderType, Load load)
    {
        const auto bundle = OpenBundle(name, loaderType);
        try
        {
            return std::invoke(load, *bundle);
        }
        catch (const std::exception&)
        {
            const auto replaced = OpenReplacement(name);
            if (!replaced)
                throw;
            return std::invoke(load, *replaced);
        }
    }

    /// Opens the named bundle, or counts one more load when it is open. Never null.
    std::shared_ptr<Bundle> OpenBundle(const std::string& name, ResLoaderType loaderType);

    /// The first scene of the bundle that holds the path. Throws when it has none.
    std::shared_ptr<Blueprint> FindScene(const std::string& path, ResLoaderType loaderType);

    AssetCacheAB& Open(const std::string& name);

    /// Opens another file in place of the bundle's own, from now on; null when there is none.
    std::shared_ptr<Bundle> OpenReplacement(const std::string& name);

    static inline BundleFiles sBundleFiles;
    static inline Replacement sReplacement;

    AssetCacheManager mCache;
    BundleFiles mFoundFiles;
    std::set<std::string> mReplaced; ///< the bundles for which a replacement was asked for
    std::shared_ptr<BundleManifest> mManifest;
};

} // namespace brigade
