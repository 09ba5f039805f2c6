#pragma once

namespace brigade
{

/// The kinds of battle object that behaviour trees ask for; containers have the number of their ContainerType.
enum class EntityType : int
{
    Food = 1,
    Table = 10,
    FoodBox = 20,
    Convey = 30,
    Plate = 40,
    ChoppingBoard = 60,
    Player = 80,
    Fridge = 120,
    FoodSteamer = 160,
    Oven = 220,
    FishingRod = 270,
    HugeFood = 310
};

} // namespace brigade
