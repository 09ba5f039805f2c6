#pragma once

namespace brigade
{

/// A way to cook; each has the number of the container that performs it.
enum class CookingFoodAction : int
{
    NoAction = 0,
    Cut = 60,
    Boil = 50,
    Mix = 110,
    Freeze = 120,
    Steam = 160,
    Fry = 190,
    Fried = 210,
    Roast = 220,
    CookRice = 180
};

} // namespace brigade
