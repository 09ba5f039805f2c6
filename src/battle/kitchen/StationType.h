#pragma once

namespace brigade
{

/// The kinds of station in a map file. They share their numbers with ContainerType.
enum class StationType : int
{
    NoType = 0,
    Wall = 1,
    FoodBasket = 2,
    FoodCreator = 3,
    SlotMachine = 4,
    Table = 10,
    FoodBox = 20,
    Convey = 30,
    ChoppingBoard = 60,
    PlateTable = 70,
    Bin = 90,
    Blender = 100,
    Fridge = 120,
    Stove = 130,
    Sink = 140,
    CustomerTable = 150,
    FoodSteamer = 160,
    RiceCooker = 170,
    Oil = 200,
    Oven = 220,
    PortalEnter = 230,
    PortalExit = 240,
    StationGroup = 250,
    StationCustom = 260,
    FishingRod = 270,
    Bonfire = 280,
    Sakura = 290,
    HugeFood = 310,
    Flowerpot = 320,
    DeciduousFlowerpot = 321,
    LuckyCat = 330,
    Slime = 340,
    Spray = 350,
};

/// Whether and how chefs can move a station.
enum class PlayerHandle : int
{
    None = 0,
    Push = 1, ///< welded to a chef and dragged over the floor
    Take = 2, ///< lifted, carried and put down
};

} // namespace brigade
