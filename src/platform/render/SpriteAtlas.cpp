/*
 * Reads a flat JSON object of names and paths into a sorted map and finds paths in it by name.
 */
#include "platform/render/SpriteAtlas.h"

#include "platform/io/JsonMistakes.h"

namespace brigade
{

std::shared_ptr<SpriteAtlas> SpriteAtlas::Parse(std::string_view text)
{
    const JsonDocument json = JsonMistakes::Parse(text);
    auto atlas = std::make_shared<SpriteAtlas>();
    // If a name occurs twice, its first path stays, since emplace does not overwrite.
    for (const auto& [name, path] : json.GetObject())
        atlas->mPaths.emplace(name.Get<std::string>(), path.Get<std::string>());
    return atlas;
}

std::string SpriteAtlas::PathOf(std::string_view name) const
{
    const auto found = mPaths.find(name);
    return found == mPaths.end() ? std::string() : found->second;
}

} // namespace brigade
