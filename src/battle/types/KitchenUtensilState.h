#pragma once

namespace brigade
{

/// How far the cooking of a food has come.
enum class KitchenUtensilState : int
{
    Idle = 0,
    Working = 2,
    Stop = 3,
    Complete = 4,
    Warning = 5,
    OverCooked = 6
};

} // namespace brigade
