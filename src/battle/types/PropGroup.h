#pragma once

namespace brigade
{

/// The kinds of owner of a property set.
enum class PropGroup : int
{
    NoGroup = 0,
    Player = 1,
    Team = 2,
    Station = 3,
    Order = 4,
    Utensil = 5,
    Food = 6
};

} // namespace brigade
