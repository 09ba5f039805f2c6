#pragma once

#include "framework/LoaderAB.h"
#include "framework/Singleton.h"

#include <exception>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// The one way to assets. Before Init, every load gives nothing; a load that fails is logged and gives nothing.
class ResManager : public Singleton<ResManager>
{
public:
    /// Writes the device's folders to the log.
    static void InitPath();

    /// The folder that the client may write to; empty, with a line in the log, when the device has none.
    static std::string persistentDataPath();

    /// The folder of the application itself.
    static std::string dataPath();

    /// The read-only folder that was installed with the application.
    static std::string streamingAssetsPath();

    /// Reads the bundle manifest anew. Throws when it is damaged; then nothing loads.
    void Init();

    /// Loads the bundles that must always be present, for as long as the manager is not cleared.
    void LoadPublicRes();

    /// Closes all bundles, as before they are replaced by updated ones.
    void Clear() override;

    /// Closes the bundles of the last game phase.
    void ClearLoading();

    /// Has the assets that nobody holds forgotten before the next frame.
    static void UnloadUnusedAssets();

    /// The file of a bundle; empty when there is none.
    static std::string GetABPath(const std::string& bundle);

    /// The asset of that path below the resource root, in any case.
    template <typename T>
    static std::shared_ptr<T> Load(const std::string& path, ResLoaderType loaderType)
    {
        return Guarded(path, [&](LoaderAB& loader) { return loader.Load<T>(path, loaderType); });
    }

    /// Every T of the bundle that holds the path.
    template <typename T>
    static std::vector<std::shared_ptr<T>> LoadAll(const std::string& path, ResLoaderType loaderType)
    {
        return Guarded(path, [&](LoaderAB& loader) { return loader.LoadAll<T>(path, loaderType); });
    }

    /// Every T of the named bundle.
    template <typename T>
    static std::vector<std::shared_ptr<T>> LoadAllBundlePath(const std::string& bundle, ResLoaderType loaderType)
    {
        return Guarded(bundle, [&](LoaderAB& loader) { return loader.LoadAllBundlePath<T>(bundle, loaderType); });
    }

    /// The named bundle, open with all that it depends on.
    static std::shared_ptr<Bundle> LoadBundle(const std::string& bundle, ResLoaderType loaderType)
    {
        return Guarded(bundle, [&](LoaderAB& loader) { return loader.LoadBundle(bundle, loaderType); });
    }

private:
    /// The loader while the manager is initialised, else null.
    static LoaderAB* Loader();

    static void LogFailure(const std::exception& error, const std::string& path);

    template <typename Load>
    static auto Guarded(const std::string& path, Load load) -> decltype(load(*Loader()))
    {
        LoaderAB* const loader = Loader();
        if (!loader || path.empty())
            return {};
        try
        {
            return load(*loader);
        }
        catch (const std::exception& error)
        {
            LogFailure(error, path);
            return {};
        }
    }

    std::unique_ptr<LoaderAB> mLoader;
    bool mIsUnloading = false;
};

} // namespace brigade
