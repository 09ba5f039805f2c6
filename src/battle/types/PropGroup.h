#pragma once

namespace brigade
{

/// The kinds of owner of a property set.
enum class PropGroup : int
{
    NoGroup = 0,
    PlayerProp = 1,
    TeamProp = 2,
    StationProp = 3,
    OrderProp = 4,
    UtensilProp = 5,
    FoodProp = 6
};

} // namespace brigade
