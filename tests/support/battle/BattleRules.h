#pragma once

#include <string>

namespace brigade
{

/// What holds between any two steps of a battle, whoever plays it and however badly.
class BattleRules
{
public:
    /// Names the first object that breaks a rule, and the rule; empty when all hold.
    static std::string FirstBreach();
};

} // namespace brigade
