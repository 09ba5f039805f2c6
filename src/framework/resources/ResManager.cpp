/*
 * Gives the game static calls for loading assets, opening scenes and copying objects. Most loads
 * go through Guarded, which fetches the loader from Loader() and turns an exception into a log
 * line and an empty result; the scene calls skip Guarded, so their exceptions reach the caller.
 * Init creates the loader and plugs in two sources through which configuration files and assets
 * named by other assets come back to Load. Until Init has succeeded, Loader() gives null and loads
 * return nothing.
 */
#include "framework/resources/ResManager.h"

#include "config/ConfigSource.h"
#include "config/DataManager.h"
#include "core/DebugModel.h"
#include "framework/device/GraphicSettings.h"
#include "framework/io/GFUtils.h"
#include "framework/resources/UniqueString.h"
#include "platform/animation/Tween.h"
#include "platform/assets/AssetSource.h"
#include "platform/io/Files.h"
#include "platform/render/SpriteAtlas.h"
#include "platform/scene/Blueprint.h"
#include "platform/scene/MainThread.h"

#include "common.pb.h"

#include <algorithm>
#include <malloc.h>
#include <typeinfo>

namespace brigade
{

namespace
{

/// What must always be present, in the order in which it is loaded: whole bundles by name, and single files by path.
constexpr const char* PublicResources[] = {
    "assets_abresources_@lua.bundle",
    "assets_abresources_common_@common.bundle",
    "Assets/ABResources/Data/proto.bytes",
    "Assets/ABResources/Data/proto_res.bytes",
    "assets_abresources_shader_@shader.bundle",
    "assets_abresources_fonts_@th_browau.bundle",
    "assets_abresources_fonts_@font_a.bundle",
    "assets_abresources_fonts_@font_b.bundle",
    "assets_abresources_fonts_@en_encodesans.bundle",
    "assets_abresources_fonts_@font_c.bundle",
    "assets_abresources_spriteatlas_common.bundle",
    "assets_abresources_spriteatlas_common_ui.bundle",
    "assets_abresources_ui_common_@button_list.bundle",
    "assets_abresources_ui_common_@head.bundle",
    "assets_abresources_ui_common_@common_a.bundle",
    "assets_abresources_ui_common_@common_b.bundle",
    "assets_abresources_ui_common_@red_point.bundle",
    "assets_abresources_ui_common_@common_c.bundle",
    "assets_abresources_ui_common_@common_d.bundle",
    "assets_abresources_ui_common_@common_e.bundle",
    "assets_abresources_ui_common_@common_f.bundle",
    "assets_abresources_soundclips_uisounds_@ui_ogg.bundle",
};

/// Serves the configuration files from the bundles.
class BundledConfig : public ConfigSource
{
public:
    std::shared_ptr<const std::string> Read(const std::string& path) override
    {
        const auto file = ResManager::Load<TextAsset>(path, ResLoaderType::Add);
        // The pointer shares ownership of the asset but points at its bytes: nothing is copied,
        // and the asset lives as long as the caller holds the text.
        return file ? std::shared_ptr<const std::string>(file, &file->Bytes()) : nullptr;
    }
};

/// Serves the assets that other assets name.
class BundledAssets : public AssetSource
{
public:
    using AssetSource::ForgetFailures;

private:
    std::shared_ptr<Asset> Find(const std::string& name) override
    {
        return ResManager::Load<Asset>(name, ResLoaderType::Add);
    }
};

// The handle is captured by value and tested by Destroy only when the delay is over, so a target
// that is gone by then is skipped.
template <class T>
void DestroyAfter(float delay, const Handle<T>& target)
{
    if (delay <= 0)
        ResManager::Destroy(target);
    else
        Tween::Sequence()->AppendInterval(delay).AppendCallback([target] { ResManager::Destroy(target); });
}

} // namespace

void ResManager::InitPath()
{
    Console::Write(LogLevel::Info, "persistentDataPath:" + persistentDataPath());
    Console::Write(LogLevel::Info, "dataPath:" + dataPath());
    Console::Write(LogLevel::Info, "streamingAssetsPath:" + streamingAssetsPath());
}

std::string ResManager::persistentDataPath()
{
    return GFUtils::PersistentDataPath();
}

std::string ResManager::dataPath()
{
    return Files::PackagedFolder();
}

std::string ResManager::streamingAssetsPath()
{
    return Files::PackagedFolder();
}

void ResManager::Init()
{
    // Stays false while the manifest is read, and for good if that throws, so no load can reach a
    // half-prepared loader.
    IsInit = false;
    mLoader = std::make_unique<LoaderAB>();
    mLoader->Init();
    // Static, because only its address is handed over and it has to outlive this call.
    static BundledConfig config;
    ConfigSource::Plug(&config);
    static BundledAssets assets;
    // The same object serves after each Init, so failures noted with the former bundles must not
    // count against the new ones.
    assets.ForgetFailures();
    AssetSource::Plug(&assets);
    IsInit = true;
}

void ResManager::LoadPublicRes()
{
    for (const std::string resource : PublicResources)
    {
        if (resource.ends_with(AssetPath::BundleExtension))
            LoadAllBundlePath<Asset>(resource, ResLoaderType::PersistentAB);
        else
            LoadAll<Asset>(resource, ResLoaderType::PersistentAB);
    }
}

// The loader and IsInit stay as they are, so loading can go on at once with the manifest already
// read.
void ResManager::Clear()
{
    if (!IsInit)
        return;
    mLoader->Clear();
    UnloadUnusedAssets();
}

void ResManager::ClearLoading()
{
    if (!IsInit)
        return;
    mLoader->ClearLoading();
#ifdef __GLIBC__
    // This allocator keeps freed pages amid used ones: without this the process stays a third larger.
    malloc_trim(0);
#endif
    UnloadUnusedAssets();
}

void ResManager::UnloadUnusedAssets()
{
    ResManager* const self = Instance();
    // Requests made while one is waiting are merged: Clear and ClearLoading in the same frame post
    // a single pass.
    if (!self || self->mIsUnloading)
        return;

    Debugger::Log("UnloadUnusedAssets");
    self->mIsUnloading = true;
    MainThread::Post(
        [self]
        {
            // Reset before the work, so a request made during the unloading is posted anew instead
            // of being lost. The loader is looked up only now, so after another Init it is the new
            // one.
            self->mIsUnloading = false;
            if (self->mLoader)
                self->mLoader->UnloadUnusedAssets();
        });
}

std::string ResManager::GetABPath(const std::string& bundle)
{
    LoaderAB* const loader = Loader();
    return loader ? loader->GetABPath(bundle) : std::string();
}

std::string ResManager::GetResourcePath(int pathId)
{
    const auto* row = DataManager::Instance()->Get<RES::PB_Res>(pathId);
    if (!row)
    {
        Console::Write(LogLevel::Error, fmt::format(" res表没有配置{} ！！！", pathId));
        return {};
    }

    // An asset that has no variant for a lower level uses that of the next one.
    const RES::GraphicLevel level = GraphicSettings::Level();
    // At Low the order is low, middle, high; at Middle it is middle, high; above that only high is
    // looked at. At Low, a row with an empty low_path and a filled middle_path gives the middle
    // one.
    std::string path;
    if (level == RES::Low)
        path = row->low_path();
    if (path.empty() && level <= RES::Middle)
        path = row->middle_path();
    if (path.empty())
        path = row->high_path();
    // The empty path is still returned; Guarded answers it with an empty result and no second log
    // line.
    if (path.empty())
        Console::Write(LogLevel::Error, fmt::format("{} 路径为空 ！！！", pathId));
    return path;
}

std::shared_ptr<Sprite> ResManager::LoadAtlasSprite(int id)
{
    // Such ids mean that no picture is wanted, so they give null without a log line.
    if (id <= 0)
        return nullptr;
    const auto* row = DataManager::Instance()->Get<RES::PB_ResSprite>(id);
    if (!row)
    {
        Console::Write(LogLevel::Error, fmt::format("Not Found ResId:{}", id));
        return nullptr;
    }
    // A row without a name stands for a picture with a file of its own: the path "x" is loaded as
    // "NoAtlas/x".
    if (row->name().empty())
    {
        auto picture = Load<Sprite>("NoAtlas/" + row->path(), ResLoaderType::Add);
        if (!picture)
            Console::Write(LogLevel::Error, fmt::format("Not Found ResId:{}, NoAtlas/{}", id, row->path()));
        return picture;
    }
    // An atlas picture takes two loads: the atlas translates the sprite's name into a path, and
    // that path is loaded as a sprite.
    const auto atlas = Load<SpriteAtlas>("SpriteAtlas/" + row->path() + ".spriteatlas", ResLoaderType::Add);
    return atlas ? Load<Sprite>(atlas->PathOf(row->name()), ResLoaderType::Add) : nullptr;
}

std::vector<std::shared_ptr<Sprite>> ResManager::LoadAllSprite(const std::string& path)
{
    return LoadAll<Sprite>("NoAtlas/" + path, ResLoaderType::Add);
}

void ResManager::LoadScene(int pathId)
{
    // GetResourcePath has already logged an empty path, so nothing is thrown for it here.
    if (const std::string path = GetResourcePath(pathId); !path.empty())
        LoadScene(path, false);
}

void ResManager::LoadScene(const std::string& scene, bool needCache)
{
    LoaderAB* const loader = Loader();
    if (!loader)
        return;
    GFDebug::model.Log("LoadScene : {0}", scene);
    loader->LoadScene(scene, needCache ? ResLoaderType::PersistentAB : ResLoaderType::Add);
}

std::shared_ptr<const SceneLoading> ResManager::LoadSceneAsync(const std::string& scene)
{
    LoaderAB* const loader = Loader();
    if (!loader)
        return nullptr;
    GFDebug::model.Log("LoadSceneAsync : {0}", scene);
    return loader->LoadSceneAsync(scene, ResLoaderType::Add);
}

void ResManager::RemoveScene(const std::string& scene)
{
    LoaderAB* const loader = Loader();
    if (!loader)
        return;
    GFDebug::model.Log("_RemoveScene : {0}", scene);
    loader->RemoveScene(scene);
}

SceneObject* ResManager::Instantiate(SceneObject& original, Transform* parent, bool worldPositionStays)
{
    const auto blueprint = Blueprint::Of(original);
    if (!worldPositionStays)
        return &blueprint->Instantiate(parent);

    // The copy is placed while it has no parent, because only there is the local scale also the
    // world scale. An original of scale 2 below a parent of scale 3 has a lossy scale of 6, which
    // the copy takes as its own. SetParent comes last and is relied on to keep that placement.
    SceneObject& copy = blueprint->Instantiate();
    const Transform& from = original.GetTransform();
    Transform& to = copy.GetTransform();
    to.SetPosition(from.Position());
    to.SetRotation(from.Rotation());
    to.SetLocalScale(from.LossyScale());
    to.SetParent(parent);
    return &copy;
}

Component* ResManager::Instantiate(Component& original, Transform* parent, bool worldPositionStays)
{
    // An object may have several components of one class.
    const auto alike = [&](const SceneObject& object)
    {
        std::vector<Component*> found = object.GetComponents<Component>();
        // Compares the exact class, so components of derived classes do not shift the count.
        std::erase_if(found, [&](const Component* each) { return typeid(*each) != typeid(original); });
        return found;
    };
    const auto originals = alike(original.Object());
    // The copy's component is found by its place among those of its class: for the second of
    // three, place is 1 and copies[1] is returned. This needs copies to keep the order of
    // components.
    const size_t place = std::ranges::find(originals, &original) - originals.begin();
    SceneObject* const copy = Instantiate(original.Object(), parent, worldPositionStays);
    const auto copies = alike(*copy);
    // With too few such components in the copy there is no counterpart, and the whole copy is
    // destroyed so that none is left in the scene.
    if (place < copies.size())
        return copies[place];
    Destroy(copy);
    return nullptr;
}

SceneObject* ResManager::Instantiate(const std::shared_ptr<Asset>& original)
{
    // The cast of a null pointer is null, so the result of a failed Load can be passed in
    // directly.
    const auto* model = dynamic_cast<const Blueprint*>(original.get());
    return model ? &model->Instantiate() : nullptr;
}

SceneObject* ResManager::Instantiate(const std::shared_ptr<Asset>& original, Vector3 position, Quaternion rotation)
{
    SceneObject* const object = Instantiate(original);
    if (object)
    {
        object->GetTransform().SetPosition(position);
        object->GetTransform().SetRotation(rotation);
    }
    return object;
}

SceneObject* ResManager::InstantiateForPath(const std::string& path)
{
    SceneObject* const object = Instantiate(Load<Asset>(path, ResLoaderType::Add));
    if (object)
        object->SetActive(true);
    return object;
}

SceneObject* ResManager::InstantiateForPathId(int pathId)
{
    // An unknown id becomes an empty path, for which Load gives null, and so the result is null
    // too.
    return InstantiateForPath(GetResourcePath(pathId));
}

void ResManager::Destroy(const Handle<SceneObject>& object)
{
    if (object)
        object->Destroy();
}

void ResManager::Destroy(const Handle<Component>& component)
{
    if (component)
        component->Destroy();
}

void ResManager::Destroy(const Handle<SceneObject>& object, float delay)
{
    DestroyAfter(delay, object);
}

void ResManager::Destroy(const Handle<Component>& component, float delay)
{
    DestroyAfter(delay, component);
}

void ResManager::DestroyImmediate(const Handle<SceneObject>& object)
{
    if (object)
        object->DestroyImmediate();
}

// Clear does nothing before Init, but the strings are dropped in either case.
void ResManager::Reset()
{
    Clear();
    UniqueString::Clear();
}

LoaderAB* ResManager::Loader()
{
    ResManager* const self = Instance();
    return self && self->IsInit ? self->mLoader.get() : nullptr;
}

void ResManager::LogFailure(const std::exception& error, const std::string& path)
{
    // The brackets build a std::string first; without them two C strings would be added, which
    // does not compile.
    Console::Write(LogLevel::Error, error.what() + (": " + path));
}

} // namespace brigade
