// The kinds of asset of all rooms, which bundles may hold.

#include "platform/animation/AnimatorController.h"
#include "platform/assets/Bundle.h"
#include "platform/assets/BundleManifest.h"
#include "platform/audio/AudioClip.h"
#include "platform/io/JsonMistakes.h"
#include "platform/render/Material.h"
#include "platform/render/ModelIcon.h"
#include "platform/render/Sprite.h"
#include "platform/render/SpriteAtlas.h"
#include "platform/scene/Blueprint.h"
#include "platform/scene/Palette.h"
#include "platform/text/Font.h"

namespace brigade
{

namespace
{

/// The file extensions whose assets have a kind of their own; any other file is a TextAsset.
struct Kind
{
    std::string_view extension;
    std::shared_ptr<Asset> (*read)(const std::string& name, const std::string& bytes);
};

template <class T>
std::shared_ptr<Asset> Parse(const std::string& /*name*/, const std::string& bytes)
{
    return T::Parse(bytes);
}

template <class T>
std::shared_ptr<Asset> ReadJson(const std::string& name, const std::string& bytes)
{
    const JsonDocument json = JsonMistakes::Parse(bytes);
    JsonMistakes mistakes;
    const JsonMistakes::File file(name);
    auto asset = T::Read(json);
    mistakes.Report(name, json);
    return asset;
}

constexpr Kind Kinds[] = {
    {".model", &Parse<Blueprint>},
    {".scene", &Parse<Blueprint>},
    {".clip", &ReadJson<AnimationClip>},
    {".controller", &ReadJson<AnimatorController>},
    {".wav", &Parse<AudioClip>},
    {".ogg", &Parse<AudioClip>},
    {".icon", &ReadJson<ModelIcon>},
    {".ttf", &Parse<Font>},
    {".otf", &Parse<Font>},
    {".mat", &ReadJson<Material>},
    {".shader", &Parse<Shader>},
    {".palette", &Parse<Palette>},
    {".spriteatlas", &Parse<SpriteAtlas>},
    {".manifest", &Parse<BundleManifest>},
};

} // namespace

std::shared_ptr<Asset> Bundle::MakeAsset(std::string_view name, std::string bytes)
{
    // A damaged image does not throw, so it needs its name for the log.
    if (name.ends_with(".png"))
        return Sprite::Parse(bytes, name);
    for (const Kind& kind : Kinds)
        if (name.ends_with(kind.extension))
            return kind.read(std::string(name), bytes);
    return std::make_shared<TextAsset>(std::move(bytes));
}

} // namespace brigade
