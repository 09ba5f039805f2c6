#include "platform/render/Sprite.h"

#include "core/Console.h"

#include <string>

namespace brigade
{

std::shared_ptr<Sprite> Sprite::Parse(std::string_view bytes)
{
    auto sprite = std::make_shared<Sprite>(1, 1);
    sprite->hasMipmaps = true;
    if (!sprite->LoadImage(bytes))
    {
        Console::Write(LogLevel::Warning, "An image of " + std::to_string(bytes.size()) + " bytes is damaged");
        sprite->SetPixel(0, 0, {0.7f, 0.7f, 0.7f, 1});
    }
    return sprite;
}

} // namespace brigade
