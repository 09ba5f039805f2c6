#pragma once

#include "core/Port.h"

#include <string>
#include <string_view>

namespace brigade
{

/// The texts of the player's language.
class BattleTexts : public Port<BattleTexts>
{
public:
    /// The text of a key; by default the key itself.
    virtual std::string GetString(std::string_view key, bool /*logMissing*/) { return std::string(key); }
};

} // namespace brigade
