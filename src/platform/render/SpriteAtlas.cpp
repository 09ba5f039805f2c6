#include "platform/render/SpriteAtlas.h"

#include "platform/io/JsonMistakes.h"

namespace brigade
{

std::shared_ptr<SpriteAtlas> SpriteAtlas::Parse(std::string_view text)
{
    const auto json = Json::Parse(text);
    if (!json)
        throw std::runtime_error(JsonMistakes::Explain(text));
    auto atlas = std::make_shared<SpriteAtlas>();
    for (const auto& [name, path] : json->GetObject())
        atlas->mPaths.emplace(name.Get<std::string>(), path.Get<std::string>());
    return atlas;
}

std::string SpriteAtlas::PathOf(std::string_view name) const
{
    const auto found = mPaths.find(name);
    return found == mPaths.end() ? std::string() : found->second;
}

} // namespace brigade
