#include "platform/assets/Bundle.h"

#include "core/Console.h"
#include "platform/assets/BundleManifest.h"
#include "platform/audio/AudioClip.h"
#include "platform/render/Sprite.h"
#include "platform/render/SpriteAtlas.h"
#include "platform/scene/Blueprint.h"

#include <exception>

namespace brigade
{

namespace
{

/// The file extensions whose assets have a kind of their own; any other file is a TextAsset.
struct Kind
{
    std::string_view extension;
    std::shared_ptr<Asset> (*read)(std::string bytes);
};

template <class T>
std::shared_ptr<Asset> Parse(std::string bytes)
{
    return T::Parse(bytes);
}

constexpr Kind Kinds[] = {
    {".model", &Parse<Blueprint>},
    {".scene", &Parse<Blueprint>},
    {".wav", &Parse<AudioClip>},
    {".ogg", &Parse<AudioClip>},
    {".png", [](std::string bytes) -> std::shared_ptr<Asset> { return std::make_shared<Sprite>(std::move(bytes)); }},
    {".spriteatlas", &Parse<SpriteAtlas>},
    {".manifest", &Parse<BundleManifest>},
};

std::shared_ptr<Asset> MakeAsset(std::string_view name, std::string bytes)
{
    for (const Kind& kind : Kinds)
        if (name.ends_with(kind.extension))
            return kind.read(std::move(bytes));
    return std::make_shared<TextAsset>(std::move(bytes));
}

} // namespace

std::shared_ptr<Bundle> Bundle::Open(const std::string& path)
{
    try
    {
        return std::shared_ptr<Bundle>(new Bundle(path));
    }
    catch (const std::exception& error)
    {
        Console::Write(LogLevel::Error, "The bundle " + path + " does not open: " + error.what());
        return nullptr;
    }
}

Bundle::Bundle(const std::string& path) : mFile(path)
{
    for (const ZipReader::Entry& entry : mFile.Entries())
    {
        mAssets.try_emplace(entry.name, Held{mNames.size(), nullptr});
        mNames.push_back(entry.name);
    }
}

void Bundle::UnloadUnused()
{
    for (auto& [name, held] : mAssets)
        if (held.asset.use_count() == 1)
            held.asset.reset();
}

std::shared_ptr<Asset> Bundle::Find(std::string_view name)
{
    const auto found = mAssets.find(name);
    if (found == mAssets.end())
        return nullptr;

    auto& [index, asset] = found->second;
    if (!asset)
    {
        asset = MakeAsset(name, mFile.Read(index));
        asset->mName = name;
    }
    return asset;
}

} // namespace brigade
