#pragma once

#include "battle/types/Team.h"

#include <span>

namespace RES
{
class SingleOrderConfig;
} // namespace RES

namespace brigade
{

/// The draw of an order's dish.
class OrderUtil
{
public:
    /// Draws an entry by its weight from a team's random stream; null when no entry has any weight.
    static const RES::SingleOrderConfig* RanFormula(std::span<const RES::SingleOrderConfig* const> formulas, Team team);
};

} // namespace brigade
