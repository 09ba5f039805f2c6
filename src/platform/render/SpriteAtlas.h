#pragma once

#include "platform/assets/Asset.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace brigade
{

/// Sprites by short names: `{"coin": "UI/icons/coin.png"}`.
class SpriteAtlas : public Asset
{
public:
    /// Reads such a text. Throws for anything else.
    static std::shared_ptr<SpriteAtlas> Parse(std::string_view text);

    /// The path of the sprite of that name; empty when there is none.
    std::string PathOf(std::string_view name) const;

private:
    std::map<std::string, std::string, std::less<>> mPaths;
};

} // namespace brigade
