/*
 * Puts the questions a computer-driven chef asks about its kitchen: which table, plate, food or
 * tool suits the next action. Each test draws a kitchen, places utensils, foods or orders, and
 * compares the guid that comes back, with 0 standing for no match. The tests then alter one thing
 * at a time and ask again, so the order of the lines matters: later expectations build on what
 * earlier ones have put down.
 */
#include "battle/ai/queries/AiFood.h"
#include "battle/ai/queries/AiPlate.h"
#include "battle/ai/queries/AiStation.h"
#include "battle/ai/queries/AiUtensil.h"

#include "QueryKitchen.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/utensils/UtensilPlate.h"

#include <gtest/gtest.h>

namespace brigade
{
namespace
{

using Guids = std::vector<int>;
using enum AI_CampType;
// Passed where reach must not narrow the count.
constexpr auto AnyReach = AI_ReachableType::None;

TEST(AiTool, ComparesIdsAsMultisets)
{
    // Each id is used up once: 1, 1, 2 covers 1, 2, but 1, 2 does not cover 1, 1.
    EXPECT_TRUE(AiTool::ContainAll(Guids{1, 1, 2}, Guids{1, 2}));
    EXPECT_FALSE(AiTool::ContainAll(Guids{1, 2}, Guids{1, 1}));
    EXPECT_TRUE(AiTool::ContainAll({}, {}));

    Guids ids{1, 2, 3, 1};
    // The 4 is missing, so nothing is taken, not even the 2 that is there. The next call proves
    // it: removing the first 1 leaves 2, 3, 1.
    EXPECT_FALSE(AiTool::TrySubAll(ids, Guids{2, 4}));
    EXPECT_TRUE(AiTool::TrySubAll(ids, Guids{1}));
    EXPECT_EQ(ids, (Guids{2, 3, 1}));
    // SubAll has no such guard. It removes 2, stops at the missing 4 and never gets to 3, so 3, 1
    // remains although the call fails.
    EXPECT_FALSE(AiTool::SubAll(ids, Guids{2, 4, 3}));
    EXPECT_EQ(ids, (Guids{3, 1}));
}

TEST(AiStation, FiltersByCampAreaEmptinessAndReach)
{
    // Two chefs of one team share e; their neighbour shares n with the second.
    QueryKitchen kitchen(R"(# # # # # # # # # #
                            o A . e A f n B h #
                            # # # # . . # # # #
                            # # # # # # # # # #
                            o: Table
                            e: Table
                            f: Floor
                            n: Table
                            h: Table)");
    Kitchen::PutUtensil(kitchen.At("o"), ContainerType::Plate);
    const auto tables = [&](const ContainerFilter& filter)
    {
        // The leftover 7 must be gone after the call, as GetTables has to replace the contents of
        // the list rather than append to them.
        Guids guids{7};
        AiStation::GetTables(&kitchen.Chef(), filter, guids);
        std::string keys;
        for (const int guid : guids)
            keys += MoveableManager::Instance()->Get<Station>(guid)->Key().front();
        return keys;
    };
    // The floor cell f is not a table and is missing from the full list.
    EXPECT_EQ(tables({}), "oenh");
    EXPECT_EQ(tables({.camp = Ally}), "oe");
    // The table n is listed as an enemy table and as a neutral one, because it stands between the
    // teams. It is no ally table, although a teammate can get to it.
    EXPECT_EQ(tables({.camp = Enemy}), "nh");
    EXPECT_EQ(tables({.camp = Neutral}), "n");
    EXPECT_EQ(tables({.camp = Ally_Neutral}), "oen");
    // A camp value outside the enumeration matches nothing instead of everything.
    EXPECT_EQ(tables({.camp = AI_CampType{9}}), "");
    EXPECT_EQ(tables({.fill = AI_EmptyType::Full}), "o");
    // Of the empty tables, e drops out as an exchange table, which leaves n and h. The plate on o
    // makes that one full.
    EXPECT_EQ(tables({.fill = AI_EmptyType::Empty, .area = AI_AreaType::Normal}), "nh");
    // Only the table shared by two chefs of one team is an exchange table; n, shared with the
    // neighbour, is not.
    EXPECT_EQ(tables({.area = AI_AreaType::Exchange}), "e");
    EXPECT_EQ(tables({.area = AI_AreaType::Customer}), "");
    EXPECT_EQ(tables({.reach = AI_ReachableType::Can}), "oe");
    EXPECT_EQ(tables({.reach = AI_ReachableType::Canot}), "nh");

    // Picking one asks for a reachable table, unless told otherwise.
    Player* const chef = &kitchen.Chef();
    EXPECT_EQ(AiStation::GetTable(chef, {.camp = Enemy}), 0);
    // Of the two enemy tables n is the nearer one, at x = 6 against 8.
    EXPECT_EQ(AiStation::GetTable(chef, {.reach = AI_ReachableType::Canot, .camp = Enemy}), kitchen.Guid("n"));
    // FilterOne answers the first entry of this list, although n stands nearer.
    EXPECT_EQ(AiTool::FilterOne(chef, std::vector{&kitchen.At("h"), &kitchen.At("n")}), kitchen.Guid("h"));

    // Foods on exchange tables come first. A food has no position of its own, so the others tie.
    const int handedOver = Kitchen::PutFood(kitchen.At("e"), {Tomato}).GetGuid();
    const int neutral = Kitchen::PutFood(kitchen.At("n"), {Tomato}).GetGuid();
    const int own = Kitchen::PutFood(kitchen.UtensilOn("o"), {SlicedTomato}).GetGuid();
    // Neither this food, on a table of the enemy alone, nor the one in the chef's own hand may
    // appear in the list.
    Kitchen::PutFood(kitchen.At("h"), {Tomato});
    Kitchen::PutFood(*chef, {Tomato});
    Guids foods;
    AiFood::GetAllFood(chef, {.camp = Ally_Neutral}, std::nullopt, foods);
    EXPECT_EQ(foods, (Guids{handedOver, neutral, own}));
}

TEST(AiTool, SortsByDistanceWithTheTiesOfASelectionSort)
{
    QueryKitchen kitchen(R"(# # # K # # #
                            t . . A . . c)");
    kitchen.Chef().SetPosition({3, 0, 0});
    std::vector stations{&kitchen.At("t"), &kitchen.At("c"), &kitchen.At("K")};
    AiTool::SortByDistance(&kitchen.Chef(), stations);
    // The stations t and c are both three columns from the chef and tie. Selecting K first swaps
    // it with t, which puts t behind c; a stable sort would keep t ahead.
    EXPECT_EQ(stations, (std::vector{&kitchen.At("K"), &kitchen.At("c"), &kitchen.At("t")}));
}

TEST(AiPlate, AnswersTheTopOfAStackAndKnowsWhatIsCarried)
{
    QueryKitchen kitchen("P . A . T");
    const int stack = kitchen.At("P").ContentCount();
    Player* const chef = &kitchen.Chef();
    // The chef now carries one clean plate on top of what the stack holds.
    Kitchen::PutUtensil(*chef, ContainerType::Plate);
    const auto count = [&](AI_PlateType state, AI_ReachableType reach, bool carried)
    { return AiPlate::GetPlateCount(chef, state, {.reach = reach, .camp = Ally, .carried = carried}); };
    EXPECT_EQ(count(AI_PlateType::Clean, AnyReach, false), stack);
    EXPECT_EQ(count(AI_PlateType::Clean, AnyReach, true), stack + 1);
    // The stack is within reach and drops out, but the carried plate is counted whatever the reach
    // filter says.
    EXPECT_EQ(count(AI_PlateType::Clean, AI_ReachableType::Canot, true), 1);
    EXPECT_EQ(count(AI_PlateType::Dirty, AnyReach, true), 0);
    // The answer is the plate on top of the stack, not the one in the chef's hand.
    EXPECT_EQ(AiPlate::GetPlate(chef, AI_PlateType::Clean, {.camp = Ally}), kitchen.UtensilOn("P").GetGuid());
}

TEST(AiPlate, KnowsWhenADirtyPlateLiesOnAllCleanOnes)
{
    QueryKitchen kitchen("P . A . T");
    Player* const chef = &kitchen.Chef();
    EXPECT_FALSE(AiPlate::CheckCleanPlatesAreBuried(chef));
    // Only the top plate turns dirty. The clean ones beneath are still there but can't be taken.
    dynamic_cast<UtensilPlate&>(kitchen.UtensilOn("P")).ChangePlateState(PlateState::Dirty);
    EXPECT_TRUE(AiPlate::CheckCleanPlatesAreBuried(chef));
    Kitchen::PutUtensil(*chef, ContainerType::Plate);
    // A clean plate in a hand is enough to say no, even though the stack is still covered.
    EXPECT_FALSE(AiPlate::CheckCleanPlatesAreBuried(chef)) << "one is in use";
}

TEST(AiStation, FindsTheToolOfTheNextAction)
{
    QueryKitchen kitchen(R"(# K V O T #
                            T A . . . V
                            # # # # # #)");
    Player* const chef = &kitchen.Chef();
    const int stew = QueryKitchen::Place(QueryKitchen::Stew).OrderId();
    const int pizza = QueryKitchen::Place(QueryKitchen::Pizza).OrderId();
    Utensil& nearPot = kitchen.UtensilOn("V1");
    Utensil& farPot = kitchen.UtensilOn("V2");
    const int slices = Kitchen::PutFood(kitchen.At("T1"), {SlicedTomato}).GetGuid();

    // For the stew a whole tomato goes to the board and a sliced one to a pot, the nearer of two
    // empty ones.
    EXPECT_EQ(AiStation::GetElementActionTool(chef, Tomato, stew), kitchen.Guid("K"));
    EXPECT_EQ(AiStation::GetFoodActionTool(chef, slices, stew), nearPot.GetGuid());
    EXPECT_EQ(AiStation::GetFoodActionTool(chef, slices, pizza), 0) << "an oven takes only the whole dish";
    // The oven is the right station for the pizza, so this check says yes even though the search
    // above finds no tool for the slices alone.
    EXPECT_TRUE(AiStation::CheckIsFoodActionStation(chef, slices, kitchen.Guid("O"), pizza));
    EXPECT_FALSE(AiStation::CheckIsFoodActionStation(chef, slices, kitchen.Guid("O"), stew));
    EXPECT_TRUE(AiTool::CheckNeedAction(chef, SlicedTomato, stew));
    // The number 99 belongs to none of the orders placed here.
    EXPECT_FALSE(AiTool::CheckNeedAction(chef, SlicedTomato, 99));

    Kitchen::PutFood(farPot, {BoiledPotato});
    EXPECT_EQ(AiStation::GetFoodActionTool(chef, slices, stew), farPot.GetGuid()) << "a started pot beats an empty one";
    Kitchen::PutFood(nearPot, {BoiledTomato});
    // The near pot has its tomato already, so the slices still belong in the far pot, which holds
    // only potato.
    EXPECT_EQ(AiStation::GetFoodActionTool(chef, slices, stew), farPot.GetGuid());

    EXPECT_EQ(AiStation::GetAChoppingBoardNeedCut(chef), 0);
    Kitchen::PutFood(kitchen.At("K"), {Potato});
    EXPECT_EQ(AiStation::GetElementActionTool(chef, Tomato, stew), 0) << "nothing joins a food on a board";
    EXPECT_EQ(AiStation::GetAChoppingBoardNeedCut(chef), kitchen.Guid("K"));
    kitchen.Use("K");
    // Once the board has been used it no longer counts as waiting for someone, but
    // GetChoppingBoard still finds it when its last argument is true.
    EXPECT_EQ(AiStation::GetAChoppingBoardNeedCut(chef), 0);
    EXPECT_EQ(AiStation::GetChoppingBoard(chef, {}, true), kitchen.Guid("K"));
}

TEST(AiStation, FetchesFromAConveyorElseFromAnUncoveredBox)
{
    QueryKitchen kitchen(R"(# t # t ^ #
                            T A . . . T
                            # # # # # #)");
    Player* const chef = &kitchen.Chef();
    // Only tomato boxes stand in this kitchen, so a potato has no source.
    EXPECT_EQ(AiStation::GetATableWhichContainsSourceFood(chef, Potato), 0);
    EXPECT_EQ(AiStation::GetATableWhichContainsSourceFood(chef, Tomato), kitchen.Guid("t1"));
    // A plate on the nearer box covers it, and the answer moves on to the second box.
    Kitchen::PutUtensil(kitchen.At("t1"), ContainerType::Plate);
    EXPECT_EQ(AiStation::GetATableWhichContainsSourceFood(chef, Tomato), kitchen.Guid("t2"));

    Food& passing = Kitchen::PutFood(kitchen.At("^"), {SlicedTomato});
    // The sliced tomato on the conveyor serves a request for Tomato, and it is preferred to the
    // free box t2.
    EXPECT_EQ(AiStation::GetATableWhichContainsSourceFood(chef, Tomato), kitchen.Guid("^"));
    EXPECT_EQ(AiStation::GetAFoodOnConvey(chef, Tomato), passing.GetGuid());
    EXPECT_TRUE(AiFood::GetFoodsOnHand(chef).empty());

    EXPECT_EQ(AiFood::GetFightForConveyFood(chef), 0);
    // The food on the conveyor becomes worth fighting for only once it is marked as TeamB's.
    passing.SetTeam(Team::TeamB);
    EXPECT_EQ(AiFood::GetFightForConveyFood(chef), passing.GetGuid());
    // T1 and T2 are the only plain tables, so filling both leaves no place to put the food down.
    Kitchen::PutFood(kitchen.At("T1"), {Potato});
    Kitchen::PutFood(kitchen.At("T2"), {Potato});
    EXPECT_EQ(AiFood::GetFightForConveyFood(chef), 0) << "nowhere to put it";
}

TEST(AiUtensil, WatchesAPotFromRawToBurnt)
{
    QueryKitchen kitchen(R"(# V F P #
                            T A . . T
                            # # # # #)");
    Player* const chef = &kitchen.Chef();
    QueryKitchen::Place(QueryKitchen::Stew);
    Utensil& pot = kitchen.UtensilOn("V");
    EXPECT_FALSE(AiUtensil::HasNeedPlateCooker(chef));
    Food& stew = Kitchen::PutFood(pot, {BoiledTomato, BoiledPotato});
    // A plate is wanted as soon as the pot holds both foods, while the dish-up questions stay
    // negative until the stew is complete.
    EXPECT_TRUE(AiUtensil::HasNeedPlateCooker(chef));
    EXPECT_EQ(AiUtensil::GetAUtensilNeedDishUp(chef), 0);
    EXPECT_FALSE(AiUtensil::CheckCookerCanDishUpByPlate(chef, pot.GetGuid()));

    stew.ChangeWorkingState(KitchenUtensilState::Complete);
    EXPECT_EQ(AiUtensil::GetAUtensilNeedDishUp(chef), pot.GetGuid());
    // This answers the guid of the station, whereas the line above answers the guid of the pot on
    // it.
    EXPECT_EQ(AiUtensil::GetCookerCanDishUpToServe(chef), kitchen.Guid("V"));
    EXPECT_TRUE(AiUtensil::CheckCookerCanDishUpByPlate(chef, pot.GetGuid()));

    // The pot still stands on its own stove, so there is no empty one to offer.
    EXPECT_EQ(AiUtensil::GetCookerEmptyCookStation(chef, pot.GetGuid()), 0);
    // Carries the pot from the stove to T1. The stew stays complete, but a pot off its stove is no
    // longer offered for dishing up, and V becomes the empty station for it.
    kitchen.At("V").TakeContent(&pot, 0);
    kitchen.At("T1").PutContent(&pot, 0, true);
    EXPECT_EQ(AiUtensil::GetAUtensilNeedDishUp(chef), 0) << "off the fire";
    EXPECT_EQ(AiUtensil::GetCookerEmptyCookStation(chef, pot.GetGuid()), kitchen.Guid("V"));

    EXPECT_EQ(AiFood::GetAReachableOverCookFood(chef), 0);
    stew.ChangeWorkingState(KitchenUtensilState::OverCooked);
    // An overcooked food is found by its state, even though its pot now stands on a plain table.
    EXPECT_EQ(AiFood::GetAReachableOverCookFood(chef), stew.GetGuid());
    EXPECT_FALSE(AiUtensil::HasNeedPlateCooker(chef));
}

TEST(AiTool, PairsFoodsThatAnOrderNeedsTogether)
{
    QueryKitchen kitchen(R"(# T T T P V #
                            # A . . . . #
                            # # # # # # #)");
    Player* const chef = &kitchen.Chef();
    const int tomato = Kitchen::PutFood(kitchen.At("T1"), {SlicedTomato}).GetGuid();
    Utensil& plate = Kitchen::PutUtensil(kitchen.At("T2"), ContainerType::Plate, {SlicedCucumber});
    const int freePlate = kitchen.UtensilOn("P").GetGuid();
    // With no order that joins tomato and cucumber, the started plate is passed over for the empty
    // one.
    EXPECT_EQ(AiTool::GetContainerCanMixTargetFood(chef, tomato), freePlate) << "nobody has ordered a salad";
    EXPECT_FALSE(AiTool::CheckFoodCanMixInTargetContainer(chef, plate.GetGuid(), tomato));

    QueryKitchen::Place(QueryKitchen::Salad);
    // The salad makes the started plate the better place, and the pairing is found from either
    // side: from the tomato and from the plate.
    EXPECT_EQ(AiTool::GetContainerCanMixTargetFood(chef, tomato), plate.GetGuid());
    EXPECT_TRUE(AiTool::CheckFoodCanMixInTargetContainer(chef, plate.GetGuid(), tomato));
    EXPECT_EQ(AiTool::GetFoodCanMixInTargetContainer(chef, plate.GetGuid()), tomato);
    EXPECT_EQ(AiTool::GetContainerCanMixTargetFood(chef, AiTool::GetFoodIdInContainer(&plate)), 0)
        << "a food on a bare table is not built upon";
    // T2 is the table the plate stands on, and a container does not mix with its own station.
    EXPECT_FALSE(AiTool::CanMix(&plate, &kitchen.At("T2")));

    QueryKitchen::Place(QueryKitchen::Stew);
    const int pot = kitchen.UtensilOn("V").GetGuid();
    Food& potato = Kitchen::PutFood(kitchen.At("T3"), {SlicedPotato});
    // The stew needs its potato boiled, so the slices fit into the pot but not onto the empty
    // plate.
    EXPECT_TRUE(AiTool::CheckFoodCanMixInTargetContainer(chef, pot, potato.GetGuid()));
    EXPECT_FALSE(AiTool::CheckFoodCanMixInTargetContainer(chef, freePlate, potato.GetGuid()));
}

} // namespace
} // namespace brigade
