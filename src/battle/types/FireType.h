#pragma once

namespace brigade
{

/// Whether a utensil burns, and whether its fire spreads.
enum class FireType : int
{
    NotBurn = 0,
    NotSpread = 1,
    Spread = 2
};

} // namespace brigade
