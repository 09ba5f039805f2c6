/*
 * Decodes image bytes into a sprite and falls back to a plain grey one when that fails, so Parse
 * never returns null.
 */
#include "platform/render/Sprite.h"

#include "core/Console.h"

#include <algorithm>
#include <string>

namespace brigade
{

std::shared_ptr<Sprite> Sprite::Parse(std::string_view bytes, std::string_view name)
{
    // The size is provisional: LoadImage replaces it when decoding succeeds.
    auto sprite = std::make_shared<Sprite>(1, 1);
    sprite->hasMipmaps = true;
    if (sprite->LoadImage(bytes))
        return sprite;
    Console::Write(LogLevel::Warning, "The image " + std::string(name) + " is damaged");
    return MakeStandIn();
}

std::shared_ptr<Sprite> Sprite::MakeStandIn()
{
    auto sprite = std::make_shared<Sprite>(50, 50);
    std::ranges::fill(sprite->Pixels(), Color32::Of({0.7f, 0.7f, 0.7f, 1}));
    return sprite;
}

} // namespace brigade
