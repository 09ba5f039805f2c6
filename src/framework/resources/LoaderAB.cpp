/*
 * Turns bundle names and asset paths into open bundles. OpenBundle asks the cache first; on a miss
 * it opens what the manifest lists as dependencies, then the bundle itself, and last tells the
 * cache how long to keep it. Init has to find a manifest before the first miss. A file that does
 * not open or read is exchanged once for the one that the replacement callback names, and the path
 * index and the cache entry are changed with it, so later loads use the new file.
 */
#include "framework/resources/LoaderAB.h"

#include "core/Console.h"
#include "framework/scene/SceneManagerNG.h"
#include "platform/scene/Blueprint.h"

#include <stdexcept>

namespace brigade
{

void LoaderAB::Init()
{
    // A copy, because the extension may be cut off below while the cached answer has to stay
    // whole.
    std::string path = GetABPath("manifest");
    if (path.empty())
        return;

    // The index may list the manifest like any bundle, but its file has no extension.
    if (path.ends_with(AssetPath::BundleExtension))
        path.resize(path.size() - AssetPath::BundleExtension.size());

    const auto read = [](const std::shared_ptr<Bundle>& bundle)
    { return bundle ? bundle->Load<BundleManifest>(BundleManifest::FileName) : nullptr; };
    // A throw skips the assignment, so in a fresh loader mManifest is still null and the
    // replacement gets its turn.
    try
    {
        mManifest = read(Bundle::Open(path));
    }
    catch (const std::exception& error)
    {
        Console::Write(LogLevel::Error, error.what() + (": " + path));
    }
    if (!mManifest)
        mManifest = read(OpenReplacement("manifest"));
    if (!mManifest)
        throw std::runtime_error("LoadConfigs " + path);
}

const std::string& LoaderAB::GetABPath(const std::string& bundle)
{
    // A bundle without a file is remembered too, as an empty path, so one that enters the index
    // later is not seen before Clear.
    const auto [answer, isNew] = mFoundFiles.try_emplace(bundle);
    if (const auto file = sBundleFiles.find(bundle); isNew && file != sBundleFiles.end())
        answer->second = file->second;
    return answer->second;
}

std::shared_ptr<Bundle> LoaderAB::OpenBundle(const std::string& name, ResLoaderType loaderType)
{
    AssetCacheAB* entry = mCache.Find(name);
    if (!entry)
    {
        if (!mManifest)
            throw std::runtime_error("There is no bundle manifest");
        // Open does not open dependencies itself, so only the names listed here are opened, and
        // those already in the cache are passed over.
        for (const std::string& dependency : mManifest->DependenciesOf(name))
            if (!mCache.Find(dependency))
                Open(dependency);
        entry = &Open(name);
    }

    // Holds a share before the cache closes anything, so the bundle lives on for the caller even
    // if its entry goes.
    std::shared_ptr<Bundle> bundle = entry->bundle;
    if (loaderType == ResLoaderType::Temp)
        mCache.CloseUnneeded();
    else
        mCache.Keep(*entry, loaderType);

    // A bundle that failed to open still has an entry, with a null pointer, so repeated loads end
    // here without trying the file again.
    if (!bundle)
        throw std::runtime_error("The bundle " + name + " is not open");
    return bundle;
}

void LoaderAB::LoadScene(const std::string& path, ResLoaderType loaderType)
{
    const auto scene = FindScene(path, loaderType);
    // Registered first, because the loading call that follows is given only the name.
    SceneManager::AddScene(scene->Name(), scene);
    SceneManagerNG::LoadScene(scene->Name(), LoadSceneMode::Single);
}

std::shared_ptr<const SceneLoading> LoaderAB::LoadSceneAsync(const std::string& path, ResLoaderType loaderType)
{
    const auto scene = FindScene(path, loaderType);
    SceneManager::AddScene(scene->Name(), scene);
    return SceneManagerNG::LoadSceneAsync(scene->Name(), LoadSceneMode::Single);
}

std::shared_ptr<Blueprint> LoaderAB::FindScene(const std::string& path, ResLoaderType loaderType)
{
    const auto findFirst = [&](Bundle& bundle)
    {
        for (const std::string& name : bundle.AssetNames())
            if (name.ends_with(".scene"))
                return bundle.Load<Blueprint>(name);
        // Throwing instead of returning null makes Read try a replacement file for a bundle
        // without a scene.
        throw std::runtime_error("its bundle has no scene");
    };
    try
    {
        return Read(AssetPath::BundleOf(AssetPath::Normalise(path)), loaderType, findFirst);
    }
    catch (const std::exception& error)
    {
        throw std::runtime_error("The scene " + path + " does not load: " + error.what());
    }
}

void LoaderAB::RemoveScene(const std::string& path)
{
    mCache.Remove(AssetPath::BundleOf(AssetPath::Normalise(path)));
}

// Uses mManifest unchecked: OpenBundle has made sure of it before it calls this.
AssetCacheAB& LoaderAB::Open(const std::string& name)
{
    auto bundle = Bundle::Open(GetABPath(name));
    if (!bundle)
        bundle = OpenReplacement(name);
    // The entry is added even so, which lets a bundle open although one of its dependencies is
    // missing.
    if (!bundle)
        Console::Write(LogLevel::Error, "_LoadAB " + name);
    // A dependency need not have an entry of its own in the manifest.
    return mCache.Add(name, std::move(bundle),
                      mManifest->Lists(name) ? mManifest->DependenciesOf(name) : std::vector<std::string>());
}

std::shared_ptr<Bundle> LoaderAB::OpenReplacement(const std::string& name)
{
    // Once: an asset that is faulty in a sound bundle fails at each load, and the answer takes long.
    const bool isNew = mReplaced.insert(name).second;
    const std::string path = isNew && sReplacement ? sReplacement(GetABPath(name)) : std::string();
    if (path.empty())
        return nullptr;
    // mFoundFiles would otherwise go on answering with the old path; the shared index carries the
    // new one past Clear and to other loaders.
    mFoundFiles[name] = sBundleFiles[name] = path;
    auto bundle = Bundle::Open(path);
    // There is an entry when the fault showed only on reading an asset. When Open calls this there
    // is none yet, and Open adds it with the result.
    if (AssetCacheAB* const entry = mCache.Find(name))
        entry->bundle = bundle;
    return bundle;
}

// The manifest stays, so bundles can be opened again without another Init. As mReplaced is
// emptied, each bundle may ask for a replacement once more.
void LoaderAB::Clear()
{
    mCache.Clear();
    mFoundFiles.clear();
    mReplaced.clear();
}

} // namespace brigade
