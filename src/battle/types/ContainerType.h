/*
 * Numbers the kinds of container; other enums and the tables' rows rely on the values, so an
 * existing number must not change.
 */
#pragma once

namespace brigade
{

/// The kinds of container. Station types and cooking actions use the same numbers.
enum class ContainerType : int
{
    NoType = 0,
    FoodBasket = 2,
    FoodCreator = 3,
    FoodSlotMachine = 4,
    Table = 10,
    FoodBox = 20,
    Convey = 30,
    Plate = 40,
    Pot = 50,
    ChoppingBoard = 60,
    PlateTable = 70,
    Player = 80,
    Bin = 90,
    Blender = 100,
    MixingBowl = 110,
    Fridge = 120,
    Stove = 130,
    Sink = 140,
    CustomerTable = 150,
    FoodSteamer = 160,
    RiceCooker = 170,
    // CookRice and the computer chefs' RiceCookerInner share this number, not that of the
    // RiceCooker.
    RiceCookerInner = 180,
    Pan = 190,
    Oil = 200,
    FryingBasket = 210,
    Oven = 220,
    PortalEnter = 230,
    PortalExit = 240,
    StationGroup = 250,
    StationCustom = 260,
    FishingRod = 270,
    Bonfire = 280,
    Sakura = 290,
    Npc = 300,
    HugeFood = 310,
    Flowerpot = 320,
    // Breaks the step of ten, so a kind cannot be derived by dividing its number by 10.
    DeciduousFlowerpot = 321,
    LuckyCat = 330,
    Slime = 340,
    Spray = 350
};

} // namespace brigade
