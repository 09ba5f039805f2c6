#pragma once

#include "core/Singleton.h"
#include "framework/resources/LoaderAB.h"
#include "platform/render/Sprite.h"
#include "platform/scene/SceneManager.h"
#include "platform/scene/Transform.h"

#include <exception>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// The entry point for loading assets. Before Init every load gives null; a load that fails is logged and gives null.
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

    /// Clear, and also drops the removable interned strings.
    void Reset();

    /// Frees, in the next frame, the assets that nobody holds. Persistent bundles keep theirs.
    static void UnloadUnusedAssets();

    /// The file of a bundle; empty when there is none.
    static std::string GetABPath(const std::string& bundle);

    /// The asset of that path below the resource root, in any case.
    template <typename T>
    static std::shared_ptr<T> Load(const std::string& path, ResLoaderType loaderType)
    {
        return Guarded(path, [&](LoaderAB& loader) { return loader.Load<T>(path, loaderType); });
    }

    /// The path that a resource id stands for at the current graphics level; empty, with a line in the log, when there
    /// is none.
    static std::string GetResourcePath(int pathId);

    /// The asset of a resource id.
    template <typename T>
    static std::shared_ptr<T> Load(int pathId)
    {
        return Load<T>(GetResourcePath(pathId), ResLoaderType::Add);
    }

    /// The picture of a sprite id: one of its own, or one of an atlas. Null when there is none.
    static std::shared_ptr<Sprite> LoadAtlasSprite(int id);

    /// Every picture of the bundle that holds this one.
    static std::vector<std::shared_ptr<Sprite>> LoadAllSprite(const std::string& path);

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

    /// Puts the first scene of the bundle that holds the path in place of the current ones, at once. A cached scene
    /// stays open through loading scenes. Throws when there is none.
    static void LoadScene(const std::string& scene, bool needCache);

    /// Does the same with the scene of a resource id, which is not cached.
    static void LoadScene(int pathId);

    /// Does the same in a later frame; null before Init.
    static std::shared_ptr<const SceneLoading> LoadSceneAsync(const std::string& scene);

    /// Releases one reference to the scene's bundle.
    static void RemoveScene(const std::string& scene);

    /// A copy of the object, with its own placement in the world or with its local one below the new parent.
    static SceneObject* Instantiate(SceneObject& original, Transform* parent, bool worldPositionStays);

    /// A copy of the component's object; returns the copy of the component. Null, and no copy, when models
    /// cannot hold its class.
    static Component* Instantiate(Component& original, Transform* parent, bool worldPositionStays);

    /// A new object made from a model; null for any other asset.
    static SceneObject* Instantiate(const std::shared_ptr<Asset>& original);
    static SceneObject* Instantiate(const std::shared_ptr<Asset>& original, Vector3 position, Quaternion rotation);

    /// A new, active object made from the model of that path; null when there is none.
    static SceneObject* InstantiateForPath(const std::string& path);
    static SceneObject* InstantiateForPathId(int pathId);

    /// Destroys an object or a component, if it still lives: its final callbacks run at the end of the frame.
    static void Destroy(const Handle<SceneObject>& object);
    static void Destroy(const Handle<Component>& component);

    /// The same after so many seconds of game time; without a delay at once. TweenUtil::KillAll cancels it.
    static void Destroy(const Handle<SceneObject>& object, float delay);
    static void Destroy(const Handle<Component>& component, float delay);

    /// Destroys an object; its final callbacks run before this returns.
    static void DestroyImmediate(const Handle<SceneObject>& object);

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
