#pragma once

#include "platform/assets/Asset.h"
#include "platform/scene/Color.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace brigade
{

/// Colours by name: `{"wood": "#E2A862"}`.
class Palette : public Asset
{
public:
    /// The palette whose names every asset may use.
    static constexpr std::string_view Path = "Common/@common/Colors.palette";

    /// Reads such a text. Throws for anything else.
    static std::shared_ptr<Palette> Parse(std::string_view text);

    /// The colour of "#RRGGBB", "#RRGGBBAA" or a name; "ink/0.5" is ink at half its opacity. Throws when there is none.
    static Color ColorOf(std::string_view text);

private:
    std::map<std::string, Color, std::less<>> mColors;
};

} // namespace brigade
