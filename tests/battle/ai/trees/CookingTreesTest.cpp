/*
 * Lets robots play in small kitchens and checks what their behaviour trees achieve: dishes served,
 * pots saved, useless food binned and bonfires kept burning. Most tests draw a plan, choose the
 * orders, put some obstacle in place by hand and run the battle until a condition holds or time is
 * up. The robots setting lists the seats that robots play from the start; a human chef does
 * nothing by himself, but once set offline his seat is played by a robot too. Unexpected errors in
 * the kitchen's log fail several of the tests even when the dish was served.
 */
#include "battle/ai/decisions/AdamAgent.h"
#include "battle/ai/decisions/Condition.h"
#include "battle/ai/decisions/RobotKitchen.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/stations/StationBonfire.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/orders/OrderManager.h"
#include "battle/orders/OrderPVEMode.h"
#include "battle/stages/npcs/NpcMarmot.h"

#include "PB_MapStationData.pb.h"

#include <gtest/gtest.h>

namespace brigade::robots
{
namespace
{

// Needs no kitchen, so a failure here points at the trees themselves rather than at a battle.
TEST(Trees, AreSound)
{
    EXPECT_NO_THROW(CommonCharacterAgent::Trees());
}

// Plays the same battle twice, once without view events from seat 0 and once with them from seat
// 3. Equal hashes show that neither the view nor the local seat influences the simulation.
TEST(CookingTrees, BothTeamsCookAndServeInTheFirstKitchen)
{
    const auto play = [](bool viewEvents, int ownSeat)
    {
        Kitchen kitchen({.robots = "0123", .ownSeat = ownSeat, .viewEvents = viewEvents});
        EXPECT_TRUE(kitchen.RunToEnd());
        // Seats 0 and 1 cook for one team, seats 2 and 3 for the other.
        EXPECT_GE(DishesOf(kitchen, 0) + DishesOf(kitchen, 1), 5);
        EXPECT_GE(DishesOf(kitchen, 2) + DishesOf(kitchen, 3), 5);
        EXPECT_EQ(kitchen.Errors(), "");
        return kitchen.Hash();
    };
    const uint64_t first = play(false, 0);
    EXPECT_EQ(play(true, 3), first);
}

TEST(CookingTrees, ARobotCooksWithEveryKindOfTool)
{
    // Each dish gets a fresh kitchen with the same stations, so one that fails leaves nothing
    // behind for the next.
    for (const Dish dish : {Stew, Shake, FishermansPlate, Sushi, Dumplings, Pizza, IceCream})
    {
        Kitchen kitchen(R"(# t p c b m f r d T #
                           K . . . . . . . . . P
                           K . . . . A . . . . G
                           X . . . . . . . . . S
                           T . . . . . . . . . T
                           # V F Y L R E O I T #)",
                        {.robots = "0"}, OrdersOf(dish, 1));
        EXPECT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 0) == 1; })) << dish;
        EXPECT_EQ(kitchen.Errors(), "");
    }
}

TEST(CookingTrees, ARobotServesTwoOrdersForTheSameDishInTurn)
{
    Kitchen kitchen(R"(T t p f d T T
                       K . . . . . P
                       X . . A . . G
                       T . . . . . S
                       T E T T T T T)",
                    {.robots = "0"}, OrdersOf(Dumplings, 2));
    EXPECT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 0) == 2; }, Seconds(120)));
}

// The sashimi needs fish from the pond and the soup needs the huge food carved. After the first
// plates are used up, the remaining sashimi can be served only on washed ones.
TEST(CookingTrees, ARobotFishesAndCarvesAndWashesUp)
{
    // More dishes than the kitchen has plates.
    for (const auto& [dish, count] : {std::pair{Sashimi, 6}, {PumpkinSoup, 1}})
    {
        Kitchen kitchen(R"(~ ~ o ~ ~ ~ ~
                           T T j p H V T
                           K . . . . . P
                           T . . A . . G
                           X . . . . . S
                           T T T T T T T
                           o: Fishpond { elementId: 60 }
                           j: FishingRod west { elementId: 60 }
                           H: HugeFood { elementId: 81 })",
                        {.robots = "0"}, OrdersOf(dish, 1));
        // An ordinary copy for the lambda, because some compilers do not accept a structured
        // binding in a capture.
        const int wanted = count;
        // The number given to OrdersOf does not limit the total, so six sashimi can be served
        // although it is 1.
        EXPECT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 0) == wanted; }, Seconds(170))) << dish;
        EXPECT_EQ(kitchen.Errors(), "");
    }
}

TEST(CookingTrees, ARobotEmptiesABurntPotAndPutsItBack)
{
    Kitchen kitchen(R"(T T T V T
                       X . A . T
                       T T T T T)",
                    {.robots = "0"}, OrdersOf(Salad, 1));
    auto& pot = dynamic_cast<Utensil&>(*kitchen.At("V").GetTopContent());
    // Takes the robot out of play, or it could rescue the pot before the food burns.
    MindOf(kitchen).CleanupPlayer();
    Kitchen::PutFood(pot, {BoiledTomato});
    ASSERT_TRUE(kitchen.RunUntil([&] { return pot.WorkingState() == KitchenUtensilState::OverCooked; }));

    // Puts a robot in charge of the seat again, now that the pot is burnt.
    kitchen.Chef().SetOffline();
    // Both parts are needed: the pot is empty as soon as it is tipped out, but until it is put
    // back its parent is not the stove.
    EXPECT_TRUE(kitchen.RunUntil([&] { return !pot.HasContent() && pot.Parent() == &kitchen.At("V"); }, Seconds(15)));
}

TEST(CookingTrees, ARobotServesTheLuckyCatBeforeTheGuests)
{
    Kitchen kitchen(R"(T t p T U T
                       K . . . . P
                       V . A . . G
                       T X T S T T
                       U: LuckyCat { stationId: "3" team_a_convey { key: "T1" } })",
                    {.stage = Stages::Pve, .robots = "0"},
                    {{"battle_option_client", "id_key: BATTLE_OPTION_CLIENT_TYPE_LUCKY_CAT_ORDER_TIME arg1: 1000"},
                     MenuRow(8, {Stew})});
    const OrderPVEMode& orders = *OrderManager::Instance()->PveMode();
    // Null while the cat has no order, so the pointer itself serves as the condition for RunUntil.
    const auto catsOrder = [&] { return orders.GetLuckCatOrder(kitchen.At("U").GetGuid()); };
    ASSERT_TRUE(kitchen.RunUntil(catsOrder, Seconds(3)));
    EXPECT_TRUE(kitchen.RunUntil([&] { return !catsOrder(); }, Seconds(40)));
    // The cat's dish does not count here, so zero means that no guest was served before it.
    EXPECT_EQ(DishesOf(kitchen, 0), 0);
}

TEST(CookingTrees, ABoiledTomatoThatNobodyWantsStopsNoRobot)
{
    Kitchen kitchen(R"(T t c T T T T
                       K . . . . . P
                       V . . A . . T
                       X . . . . . G
                       T T T S T T T)",
                    {.robots = "0"}, OrdersOf(Salad, 1));
    // The pot stands on a table with food that the salad does not take, so the robot has to cook
    // around it.
    Kitchen::PutUtensil(kitchen.At("T2"), ContainerType::Pot, {BoiledTomato});
    EXPECT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 0) == 1; }, Seconds(40)));
}

TEST(CookingTrees, ADirtyPlateOnTheCleanOnesStopsNoRobot)
{
    Kitchen kitchen(R"(T t c T T T T
                       K . . . . . P
                       T . . A . . T
                       X . . . . . G
                       T T T S T T T)",
                    {.robots = "0"}, OrdersOf(Salad, 1));
    // Only the top plate of the pile changes. The cast throws if anything but a plate lies there.
    dynamic_cast<UtensilPlate&>(*kitchen.At("P").GetTopContent()).ChangePlateState(PlateState::Dirty);
    EXPECT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 0) == 1; }));
}

// The chef is human during the setup, so nobody touches the pot or the plates until everything is
// in place.
TEST(CookingTrees, ADishOnTheCleanPlatesStopsNoRobot)
{
    // Nothing burns here, so the potato that nobody wants stays in the pot.
    Kitchen kitchen(R"(T t c T T T T
                       K . . . . . P
                       T . . A . . T
                       X . . . . . G
                       T T T S T V T)",
                    {.stage = Stages::School}, {MenuRow(8, {Salad})});
    auto& pot = dynamic_cast<Utensil&>(*kitchen.At("V").GetTopContent());
    Kitchen::PutFood(pot, {BoiledPotato});
    ASSERT_TRUE(kitchen.RunUntil([&] { return pot.WorkingState() == KitchenUtensilState::Complete; }));
    // Goes onto the top plate of the pile, which therefore no longer holds a clean plate on top.
    // The separate plate on the table gives the robot another one to use.
    Kitchen::PutFood(dynamic_cast<UtensilPlate&>(*kitchen.At("P").GetTopContent()), {SlicedTomato});
    Kitchen::PutUtensil(kitchen.At("T2"), ContainerType::Plate);

    // From here on a robot plays the seat and has to serve the salad in spite of both obstacles.
    kitchen.Chef().SetOffline();
    EXPECT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 0) == 1; }));
    EXPECT_EQ(kitchen.Errors(), "");
}

// The two shared tables and the wall cut the kitchen in half. The ingredients and the board are on
// the left with the idle chef, the plates and the counter on the right with the robot. With a
// plate on both tables nothing could be passed across until the robot clears one.
TEST(CookingTrees, PlatesOnAllSharedTablesStopNoTeam)
{
    Kitchen kitchen(R"(T t c T T T T
                       K . . x . . P
                       T . A x . a G
                       X . . # . . T
                       T T T T T T T
                       a: ChefA
                       x: Table)",
                    {.robots = "1"}, OrdersOf(Salad, 1));
    for (const char* table : {"x1", "x2"})
        Kitchen::PutUtensil(kitchen.At(table), ContainerType::Plate, {SlicedTomato});
    ASSERT_TRUE(kitchen.RunUntil([&] { return !kitchen.At("x1").HasContent() || !kitchen.At("x2").HasContent(); }));
    // Plays the part of the left chef, who would pass the cucumber over. If x1 is still occupied
    // then x2 is the table that was cleared, and the other way round.
    Kitchen::PutFood(kitchen.At(kitchen.At("x1").HasContent() ? "x2" : "x1"), {SlicedCucumber});
    EXPECT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 1) == 1; }));
}

// The plan has no pile of plates, so the robot can serve the stew only after getting the cucumber
// off this one.
TEST(CookingTrees, UselessFoodOnTheOnlyPlateStopsNoRobot)
{
    Kitchen kitchen(R"(T t p T T T T
                       K . . . . . T
                       T . . A A . G
                       X . . . . . T
                       T T T S T V T)",
                    {.robots = "0"}, OrdersOf(Stew, 1));
    Kitchen::PutUtensil(kitchen.At("T2"), ContainerType::Plate, {SlicedCucumber});
    EXPECT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 0) == 1; }));
}

TEST(CookingTrees, AnIdlePlayerAtABoardStopsNoRobot)
{
    // In the corner nobody can push him aside.
    Kitchen kitchen(R"(T T T S T T T
                       X . . . . . P
                       K . . A . A T
                       K . . . . . G
                       T t p V T T T)",
                    {.robots = "0"}, OrdersOf(Stew, 1));
    // Seat 1 blocks the second board for the whole battle, which leaves the robot only the first.
    kitchen.StandAt("K2", 1);
    // Three dishes, so the robot has to get along with the blocked board again and again and not
    // just once.
    EXPECT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 0) == 3; }, Seconds(150)));
}

// Neither form of potato belongs in a salad, and with both boards covered no tomato or cucumber
// can be cut until one is cleared.
TEST(CookingTrees, FoodThatAPlayerLeavesOnAllBoardsStopsNoRobot)
{
    // Also after the player has left.
    for (const Element food : {Potato, SlicedPotato})
        for (const bool isOffline : {false, true})
        {
            SCOPED_TRACE(testing::Message() << food << (isOffline ? " offline" : " idle"));
            Kitchen kitchen(R"(T t c T T T T
                               K . . . . . P
                               K . A . . A G
                               X . . . . . S
                               T T T T T T T)",
                            {.robots = "0"}, OrdersOf(Salad, 1));
            for (const char* board : {"K1", "K2"})
                Kitchen::PutFood(kitchen.At(board), {food});
            if (isOffline)
                kitchen.Chef(1).SetOffline();
            // When the player is offline a robot plays his seat as well, so the dish may come from
            // either chef.
            EXPECT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 0) + DishesOf(kitchen, 1) == 1; }));
            EXPECT_EQ(kitchen.Errors(), "");
        }
}

TEST(CookingTrees, ARobotSpinsForOrdersOnceFiveSecondsHavePassed)
{
    Kitchen kitchen({.stage = Stages::SlotMachine, .robots = "0"});
    const OrderManager& orders = *OrderManager::Instance();
    const int gold = orders.TeamGoldNumber(Team::TeamA);

    kitchen.Run(Seconds(5));
    // No gold is spent in the first five seconds.
    EXPECT_EQ(orders.TeamGoldNumber(Team::TeamA), gold);
    // Stops at the first change of the gold, so the difference checked next is the price of a
    // single spin.
    ASSERT_TRUE(kitchen.RunUntil([&] { return orders.TeamGoldNumber(Team::TeamA) != gold; }, Seconds(5)));
    EXPECT_EQ(orders.TeamGoldNumber(Team::TeamA), gold - Condition::SlotMachineCost());
    EXPECT_FALSE(Condition::CheckCanShakeSlotMachine(&kitchen.Chef())) << "it is rolling";
}

TEST(CookingTrees, ARobotThatDawdlesServesLater)
{
    // Returns the step at which the first dish is served. The plan, the robot and the orders are
    // the same in each run, so only the behaviour settings can move it.
    const auto firstServe = [](const std::string& behaviour)
    {
        Kitchen kitchen(R"(T t c T T T T
                           K . . . . . P
                           T . . A . . T
                           X . . . . . G
                           T T T S T T T)",
                        {.robots = "0"}, OrdersOf(Salad, 1, Behaviour(behaviour)));
        EXPECT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 0) == 1; }));
        return kitchen.Step();
    };
    const int eager = firstServe("");
    EXPECT_GT(firstServe("cut_idle_probability: 10000 cut_idle_time: 3000"), eager + Seconds(5));
}

// A column of tables and walls separates the chefs. The ingredients and the board are on the left,
// the stove, the plates and the counter on the right, so neither can finish a stew alone. All
// dishes count for seat 1, which is on the counter's side.
TEST(CookingTrees, TeamMatesHandFoodOverASharedTable)
{
    Kitchen kitchen(R"(T t p T # T V T T
                       K . . . T . . . P
                       T . A . T . A . G
                       X . . . T . . . S
                       T T T T # T X T T)",
                    {.robots = "01"}, OrdersOf(Stew, 2));

    EXPECT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 1) == 2; }, Seconds(120)));
    EXPECT_EQ(kitchen.Errors(), "");
}

// The stove is near the right end of the row. Seat 1 starts closer to it than seat 0, so the
// rescue falls to seat 1 while seat 0 stays in its usual tree.
TEST(CookingTrees, TheNearestRobotSavesABoilingPot)
{
    Kitchen kitchen(R"(T T T T T T T V T
                       T A . . A . . . T
                       T T T T T T T T T)",
                    {.robots = "01"}, OrdersOf(Salad, 1));
    auto& pot = dynamic_cast<Utensil&>(*kitchen.At("V").GetTopContent());
    Kitchen::PutFood(pot, {BoiledTomato});

    ASSERT_TRUE(kitchen.RunUntil([&] { return pot.WorkingState() == KitchenUtensilState::Warning; }));
    EXPECT_TRUE(AiManager::Instance()->IsProcessingCookerWarning(&kitchen.Chef(1)));
    EXPECT_EQ(TreeOf(kitchen, 0), "CommonCharacter");

    // Lifting the pot off the stove is the rescue, so its parent becomes the chef.
    EXPECT_TRUE(kitchen.RunUntil([&] { return pot.Parent() == &kitchen.Chef(1); }, Seconds(3)));
    // The claim on the pot has to end with the rescue, so that it does not outlast the danger.
    EXPECT_FALSE(AiManager::Instance()->HasProcessCookerWarningPlayer(pot.GetGuid()));
    // The food was saved in time and is still what was put in.
    EXPECT_EQ(Kitchen::ElementsIn(pot), std::vector<int>{BoiledTomato});
}

// The potato is no use for a salad. After the robot is reported stuck it throws the potato away if
// the other seat is a robot too, and leaves it on the table otherwise.
TEST(CookingTrees, AStuckRobotBinsUselessFoodOnlyBesideAnotherRobot)
{
    for (const std::string robots : {"0", "01"})
    {
        Kitchen kitchen(R"(T T T T T T
                           X . A . . T
                           T . . . A T
                           T T T T T T)",
                        {.robots = robots}, OrdersOf(Salad, 1));
        Kitchen::PutFood(kitchen.At("T2"), {Potato});
        // Gives the robot a few steps in its normal tree before it is told that it is stuck.
        kitchen.Run(3);

        MindOf(kitchen).OnAiStupid();
        kitchen.Run(Seconds(5));
        EXPECT_EQ(kitchen.At("T2").HasContent(), robots == "0") << robots;
        // Being stuck is temporary, so the robot must be back in its normal tree by now.
        EXPECT_EQ(TreeOf(kitchen), "CommonCharacter");
    }
}

TEST(KeeperTree, KeepsTheBonfiresAlight)
{
    Kitchen kitchen(RoomSetup{.stage = Stages::Endless});
    kitchen.Run(Seconds(20));
    // The bonfires are checked once a second after the first twenty, and a battle that ends
    // earlier ends the checks too. ASSERT stops at the first fire that goes out, and the message
    // gives the second.
    for (int second = 20; second < 120 && !kitchen.IsOver(); ++second)
    {
        ASSERT_GT(kitchen.At<StationBonfire>("N1").FirePowerLevel(), 0) << second;
        ASSERT_GT(kitchen.At<StationBonfire>("N2").FirePowerLevel(), 0) << second;
        kitchen.Run(Seconds(1));
    }
}

TEST(KeeperTree, RestsTwoSecondsUnlessTheMapSaysOtherwise)
{
    Kitchen kitchen(R"(T T T T
                       T A M T
                       T T T T
                       M: Npc { restTime1: 20 })",
                    {.stage = Stages::Endless});
    std::vector<NpcMarmot*> keepers;
    MoveableManager::Instance()->GetItemsByType(keepers);
    // The lookups below use the first keeper, so the test must stop here if the plan did not
    // produce exactly one.
    ASSERT_EQ(keepers.size(), 1u);

    // The keeper's timing is looked up by its guid, so the values set for it in the plan can take
    // effect.
    EXPECT_EQ(AdamAgent::GetPutBonFireIdleTime(keepers[0]->GetGuid()), 0);
    EXPECT_EQ(AdamAgent::GetPutBonFireDelta(keepers[0]->GetGuid()), 60);
}

} // namespace
} // namespace brigade::robots
