/*
 * Runs the stations that make food or orders by themselves: creator windows, slot machines and
 * flowerpots with their spray. Helpers build kitchens whose table rows fix the times, so that the
 * tests can count steps until something appears. A producer puts its goods on the square in front
 * of it, or keeps them itself as a flowerpot does. Counting over a longer time therefore means
 * clearing that square after every step.
 */
#include "StationKitchen.h"
#include "battle/kitchen/stations/StationDeciduousFlowerpot.h"
#include "battle/kitchen/stations/StationFoodCreator.h"
#include "battle/kitchen/stations/StationSlotMachine.h"
#include "battle/kitchen/stations/StationSpray.h"
#include "battle/orders/Order.h"

namespace brigade
{
namespace
{

/// Clears the table in front of a producer in every step, and counts what was on it.
int CollectFor(Kitchen& kitchen, int steps)
{
    int count = 0;
    for (; steps > 0; --steps)
    {
        kitchen.Run();
        count += kitchen.At("T").ContentCount();
        kitchen.At("T").ClearContent();
    }
    return count;
}

// The given text completes the row of the window, so a test chooses what starts the food and which
// elements it may draw. Returning the kitchen as a temporary builds it in the caller's place,
// without a copy or a move.
Kitchen WindowKitchen(const std::string& row)
{
    return Kitchen(
        "w T G\nA . .\nw: FoodCreator east", {},
        {{"battle_info", "id: 1001 battle_element_exit_id_array: 9"},
         {"battle_element_exit", "id: 9 foodcreator_id: 1 first_element_time: 510 element_interval: 300 " + row}});
}

// While the table is full, an update of more than three intervals leaves no trace, not even of a
// random draw. Once cleared, the table gets 10 foods in 100 steps, with no extra ones for the time
// it was blocked.
TEST(FoodCreator, ADefaultWindowKeepsItsRhythmAndDrawsOnlyForAFreeSquare)
{
    Kitchen kitchen =
        WindowKitchen("default_create_food: true element_id_weights_array { element_id: 10441 element_weight: 1 }");
    Station& table = kitchen.At("T");
    EXPECT_EQ(StepsUntil(kitchen, [&] { return table.HasContent(); }), 15);
    EXPECT_TRUE(table.GetTopContent()->Is<UtensilPlate>());
    EXPECT_THAT(kitchen.ElementsIn(table), ElementsAre(SlicedTomato, SlicedCucumber));

    EXPECT_THAT(TracedBy([&] { kitchen.At("w").Update(1000); }), IsEmpty());
    table.ClearContent();
    EXPECT_EQ(CollectFor(kitchen, 100), 10);
}

// Nothing comes until an order is handed in. The first order then yields 4 foods and the second 3,
// so what is left over after the first is not paid again.
TEST(FoodCreator, ATriggeredWindowPaysEachOrderAndTheRemainderOnce)
{
    Kitchen kitchen =
        WindowKitchen("trigger_create_time: 1000 element_id_weights_array { element_id: 10 element_weight: 1 }");
    kitchen.At<StationFoodCreator>("w").SetCreateFood(Team::TeamB);
    EXPECT_EQ(CollectFor(kitchen, 90), 0);

    for (const int foods : {4, 3})
    {
        HandOrderedSalad(kitchen, nullptr);
        kitchen.Use("G");
        EXPECT_EQ(CollectFor(kitchen, 90), foods);
    }
}

TEST(FoodCreator, AnEmptyListIsLoggedOnceAndMakesNothing)
{
    Kitchen kitchen = WindowKitchen("default_create_food: true");
    EXPECT_THAT(kitchen.Errors(), HasSubstr("food list of station 1"));
    // Drops the message from the setup, so that the last check sees only what the 90 steps add.
    kitchen.log.lines.clear();
    EXPECT_EQ(CollectFor(kitchen, 90), 0);
    EXPECT_EQ(kitchen.Errors(), "");
}

constexpr std::string_view SlotPlan = "z T G\nA . .\nz: SlotMachine east";

// A spin costs 10 of the 50 coins, and the machine refuses work while it rolls. The order, with
// the formula 11 set beforehand, is listed only after 60 steps.
TEST(SlotMachineStation, ListsTheOrderWhenTheRollEndsAndQueuesItsIngredients)
{
    Kitchen kitchen(SlotPlan, {.stage = Stages::SlotMachine}, {{"bm_slotmachine", "id: 1005 player_golds: 50"}});
    auto& machine = kitchen.At<StationSlotMachine>("z");
    OrderManager& orders = *OrderManager::Instance();

    machine.SetNextOrderQuality(3, 11);
    kitchen.Use("z");
    EXPECT_EQ(orders.TeamGoldNumber(Team::TeamA), 40);
    EXPECT_FALSE(machine.TryBeginWork(&kitchen.Chef(), false));
    EXPECT_EQ(StepsUntil(kitchen, [&] { return orders.GetOrdersCount(Team::TeamA) == 1; }), 60);
    EXPECT_TRUE(kitchen.At("T").HasContent());
    EXPECT_EQ(orders.GetOrders(Team::TeamA)[0]->Formula()->id_key(), 11);

    // What the tutorial sets holds for one spin.
    machine.SetEnableGenerateOrder(false);
    // The first spin lists nothing, so the count stays at 1; the second brings it to 2, because
    // the switch has worn off.
    for (const int listed : {1, 2})
    {
        kitchen.Use("z");
        kitchen.Run(Seconds(3));
        EXPECT_EQ(orders.GetOrdersCount(Team::TeamA), listed);
    }
    // The table was never cleared during the three spins, so their ingredients had to wait.
    // Clearing it in every step lets all 6 come out.
    EXPECT_EQ(CollectFor(kitchen, 30), 6);
}

// Player 1 belongs to TeamB, so the order must go to his team and not to TeamA or to no team.
TEST(SlotMachineStation, OneThatTeamsShareServesWhoeverPays)
{
    Kitchen kitchen("z T G\nA . B\nz: SlotMachine east", {.stage = Stages::SlotMachine});
    const OrderManager& orders = *OrderManager::Instance();
    kitchen.Use("z", 1);
    kitchen.Run(Seconds(3));
    EXPECT_EQ(orders.GetOrdersCount(Team::TeamB), 1);
    EXPECT_EQ(orders.GetOrdersCount(Team::TeamA) + orders.GetOrdersCount(Team::NoTeam), 0);
}

// With 9 coins he is one short of the price of 10. The machine must stay free, and the tip is the
// third value of the event.
TEST(SlotMachineStation, TellsAChefWithoutCoins)
{
    Kitchen kitchen(SlotPlan, {.stage = Stages::SlotMachine, .viewEvents = true},
                    {{"bm_slotmachine", "id: 1005 player_golds: 9"}});
    HeardEvents<int, int, std::string_view> tips(EventToView::EVT_SHOW_TIPS);
    kitchen.Use("z");
    EXPECT_FALSE(kitchen.At<StationSlotMachine>("z").IsOccupied());
    EXPECT_THAT(tips.Column<2>(), ElementsAre("SlotMachine_NoCoin_Alert"));
}

using FlowerpotState = StationFlowerpot::FlowerpotState;

// Lower and upper bounds are equal and the offset is 0, so the random times are fixed and steps
// can be counted. The spray names both pots by their keys.
Kitchen GardenKitchen()
{
    return Kitchen(
        R"(W w Q
                      A . .
                      W: Flowerpot { stationId: "2" }
                      w: DeciduousFlowerpot { stationId: "2" }
                      Q: Spray { deciduous_flowerpot { key: "w1" } deciduous_flowerpot { key: "W1" } })",
        {.stage = Stages::Pve},
        {{"battle_element_exit", "id: 2 first_element_time: 500 element_interval: 1010 random_time_offset: 0"},
         OptionRow("MIN_RANDOM_DROPPED_TIME", 5010),
         OptionRow("MAX_RANDOM_DROPPED_TIME", 5010),
         OptionRow("MIN_RANDOM_WATERING_TIME", 6000),
         OptionRow("MAX_RANDOM_WATERING_TIME", 6000)});
}

// The first ingredient takes 45 steps, and ten more seconds add no second one. After the tomato is
// taken, the next needs 29 steps, about one interval of 1010 ms, so the waiting time earned
// nothing in advance.
TEST(Flowerpot, GrowsOneIngredientAtATime)
{
    Kitchen kitchen = GardenKitchen();
    Station& pot = kitchen.At("W");
    EXPECT_EQ(StepsUntil(kitchen, [&] { return pot.HasContent(); }), 45);
    kitchen.Run(Seconds(10));
    EXPECT_EQ(pot.ContentCount(), 1);

    kitchen.Use("W");
    EXPECT_THAT(kitchen.ElementsIn(kitchen.Chef()), ElementsAre(Tomato));
    kitchen.Use("W");
    EXPECT_TRUE(kitchen.Chef().HasContent()) << "nothing goes back in";
    EXPECT_EQ(StepsUntil(kitchen, [&] { return pot.HasContent(); }), 29);
}

// The pot wilts after 150 steps, five seconds. One complete spray leaves it wilted and the second
// makes it mature. In between, a finished spray takes no new work until it is idle again.
TEST(Flowerpot, AWiltedOneLosesItsIngredientAndRecoversOverTwoSprays)
{
    Kitchen kitchen = GardenKitchen();
    auto& pot = kitchen.At<StationFlowerpot>("w");
    Station& spray = kitchen.At("Q");
    EXPECT_EQ(StepsUntil(kitchen, [&] { return pot.State() == FlowerpotState::DROPPED; }), 150);
    EXPECT_FALSE(pot.HasContent());

    for (const FlowerpotState after : {FlowerpotState::DROPPED, FlowerpotState::MATURE})
    {
        kitchen.Use("Q");
        ASSERT_TRUE(kitchen.RunUntil([&] { return spray.WorkingState() == KitchenUtensilState::Complete; }));
        EXPECT_FALSE(spray.TryBeginWork(&kitchen.Chef(), false));
        kitchen.RunUntil([&] { return spray.WorkingState() == KitchenUtensilState::Idle; });
        EXPECT_EQ(pot.State(), after);
    }
}

// The 19 steps before the break are not lost: after three idle seconds, the second turn needs only
// 25 more.
TEST(Spray, GoesOnWhereTheLastChefStopped)
{
    Kitchen kitchen = GardenKitchen();
    Station& spray = kitchen.At("Q");
    kitchen.Use("Q");
    kitchen.Run(19);
    kitchen.Chef().WorkStop();
    kitchen.Run(Seconds(3));
    EXPECT_EQ(spray.WorkingState(), KitchenUtensilState::Idle);

    kitchen.Use("Q");
    EXPECT_EQ(StepsUntil(kitchen, [&] { return spray.WorkingState() == KitchenUtensilState::Complete; }), 25);
    EXPECT_FALSE(kitchen.Chef().CheckInState(PlayerStateType::Wash));
}

// The second pot must wilt after the same 150 steps as one that was never watered, although the
// battle before it ended with a complete spray.
TEST(Flowerpot, TheWaterOfOneBattleDoesNotReachTheNext)
{
    {
        Kitchen kitchen = GardenKitchen();
        kitchen.Use("Q");
        kitchen.Run(Seconds(3));
        ASSERT_EQ(kitchen.At("Q").WorkingState(), KitchenUtensilState::Complete);
    }
    Kitchen kitchen = GardenKitchen();
    EXPECT_EQ(StepsUntil(kitchen, [&] { return kitchen.At<StationFlowerpot>("w").State() == FlowerpotState::DROPPED; }),
              150);
}

} // namespace
} // namespace brigade
