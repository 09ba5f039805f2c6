#pragma once

namespace brigade
{

/// Where computer chefs put the foods of a dish together.
enum class AIContainerType : int
{
    NoType = 0,
    Plate = 40,
    Pot = 50,
    MixingBowl = 110,
    Fridge = 120,
    Oven = 220,
    RiceCookerInner = 180,
    Dough = 91,
    Hamburg = 170,
    FryingBasket = 210,
    Pan = 190,
    FoodSteamer = 160
};

} // namespace brigade
