/*
 * Checks how a single order ages, pays and matches food, and how the order manager walks the
 * recipes between raw foods and finished dishes. A test builds an OrderKitchen, adds the order it
 * needs and then moves that order's clock by hand or lets the kitchen run. Table rows passed along
 * with the stage replace the recipe fields that a test depends on, so its numbers hold whatever
 * the real tables say.
 */
#include "OrderKitchen.h"

#include "battle/properties/TeamData.h"
#include "battle/stages/TeamController.h"

namespace brigade
{
namespace
{

TEST(Order, WarnsThenTimesOutAndStartsAgain)
{
    OrderKitchen kitchen({}, WithoutTimedOrders(Stages::ScoreRace));
    Order& order = kitchen.Add(Salad);

    // The salad's full wait is 60'000, since 45'000 is three quarters of it. The reminder comes
    // exactly at that mark and not one unit before.
    order.AddTime(44'999);
    EXPECT_FALSE(order.Reminded());
    order.AddTime(1);
    EXPECT_TRUE(order.Reminded());
    EXPECT_EQ(order.TimePercent(), FP::Ratio(3, 4));

    // While the count is stopped, added time is dropped and not saved up. The later 15'000
    // therefore lands exactly on 60'000, which counts as one time-out and takes the reminder back.
    order.ChangeStopTimeCount(true);
    order.AddTime(20'000);
    EXPECT_EQ(order.Time(), 45'000);

    order.ChangeStopTimeCount(false);
    order.AddTime(15'000);
    EXPECT_EQ(order.TimeOutTimes(), 1);
    EXPECT_FALSE(order.Reminded());
    order.AddTime(30'000);
    EXPECT_EQ(order.TimePercent(), 0);
    EXPECT_EQ(order.GetGain(&kitchen.Chef(), true).tips, 5);
}

TEST(Order, RecoveryRunsTheClockBackAsFarAsZero)
{
    OrderKitchen kitchen({}, WithoutTimedOrders(Stages::ScoreRace));
    Order& order = kitchen.Add(Salad);
    order.AddTime(50'000);
    order.Data()->SetPropOpValue(CPropType::FormulaTimeRecoverySpeed, PropOPType::B, 3);

    // Recovery is subtracted from the normal pace: at speed 3 the clock moves by 1 - 3 = -2 times
    // the time added, so 10'000 turns 50'000 into 30'000. That is below the reminder's mark of
    // 45'000, so the reminder goes as well.
    order.AddTime(10'000);
    EXPECT_EQ(order.Time(), 30'000);
    EXPECT_FALSE(order.Reminded());
    // Another 20'000 would take 40'000 from the 30'000 left; the clock stops at zero.
    order.AddTime(20'000);
    EXPECT_EQ(order.Time(), 0);
}

TEST(Order, TipsFallWithTheWaitAndNoPlateHalvesEverything)
{
    OrderKitchen kitchen({},
                         WithoutTimedOrders(Stages::ScoreRace, {{"formula", "id_key: 1 order_count_down_time: 135"}}));
    Order& order = kitchen.Add(Stew);
    Player* const chef = &kitchen.Chef();

    // Two elements: they fall from 35 on.
    order.SetTime(35);
    EXPECT_EQ(order.GetGain(chef, true).tips, 10);
    // The fall is spread over the 100 between 35 and 135. At 85 half of it is left, so 10 becomes
    // 5.
    order.SetTime(85);
    EXPECT_EQ(order.GetGain(chef, true).tips, 5);
    // With a plate the dish is worth 60 and the tips 5; without one the sum is halved, (60 + 5) /
    // 2 = 32.5.
    EXPECT_EQ(order.GetGain(chef, false).Total(), FP::Ratio(65, 2));

    // The cuisine raises the value, the income both.
    TeamData& team = *TeamManager::Instance()->GetTeamController(Team::TeamA)->Data();
    team.AddPropOpValue(CPropType::TeamBoilBasePriceRatio, PropOPType::D, FP::Half);
    team.AddPropOpValue(CPropType::TeamIncomeRatio, PropOPType::D, 1);
    // The ratios multiply and are not summed first: 60 * 1.5 * 2 = 180, where a sum would give
    // 150. The tips only see the income, 5 * 2 = 10.
    EXPECT_EQ(order.GetGain(chef, true).value, 180);
    EXPECT_EQ(order.GetGain(chef, true).tips, 10);

    // The chef's own share raises the tips alone.
    chef->Data()->AddPropOpValue(CPropType::PlayerTipsRatio, PropOPType::D, FP::Half);
    EXPECT_EQ(order.GetGain(chef, true).value, 180);
    // The chef's ratio comes on top of the team's income, 10 * 1.5 = 15.
    EXPECT_EQ(order.GetGain(chef, true).tips, 15);
}

TEST(Order, OnAClockOfMillisecondsTheTipsFallOverTheWholeWait)
{
    OrderKitchen kitchen({}, WithoutTimedOrders(Stages::ScoreRace));
    const Order& order = kitchen.Add(Salad);
    kitchen.Run(2);
    // There is no grace period here: two steps are enough to push the degree below zero. After 30
    // of the 60 seconds it has reached half.
    EXPECT_LT(order.TipsDegree(), 0);
    kitchen.Run(Seconds(30) - 2);
    EXPECT_NEAR(order.TipsDegree().AsDouble(), -0.5, 0.001);
}

TEST(Order, MatchesItsElementsAsAMultiset)
{
    OrderKitchen kitchen(
        {}, WithoutTimedOrders(
                Stages::ScoreRace,
                {{"formula", "id_key: 1 element_ids: [22, 12, 12] mix_element_ids: 21 element_operation_icon: 5"}}));
    const Order& order = kitchen.Add(Stew);

    EXPECT_TRUE(order.Matches(std::vector{12, 12, 22}));
    EXPECT_FALSE(order.Matches(std::vector{12, 22, 22}));
    EXPECT_FALSE(order.Matches(std::vector{12, 22}));

    // HasOrder sorts the caller's vector in place, so a caller must not rely on its old order
    // afterwards.
    std::vector<int> asked{12, 22, 12};
    EXPECT_TRUE(kitchen.Orders().HasOrder(Team::TeamA, asked));
    EXPECT_THAT(asked, ElementsAre(12, 12, 22));

    EXPECT_EQ(order.GetElementIntermediatedId(12), 0);
    EXPECT_EQ(order.GetSourceIdByIntermediateId(21), Potato);
    // The row names one icon for three elements; the missing ones are filled up with 0.
    EXPECT_THAT(order.GetElementsAction(), ElementsAre(5, 0, 0));
}

TEST(OrderChains, LeadFromRawFoodsToTheStagesDishes)
{
    OrderKitchen kitchen({}, WithoutTimedOrders(Stages::ScoreRace));
    const OrderManager& orders = kitchen.Orders();
    using enum CookingFoodAction;

    // The salad and the stew both cut a tomato.
    EXPECT_TRUE(std::ranges::equal(orders.GetFoodAction(Tomato), std::vector{Cut, Cut}));
    EXPECT_TRUE(orders.GetFoodAction(BoiledTomato).empty());
    EXPECT_EQ(orders.GetNextFoodId(SlicedTomato, Boil), BoiledTomato);
    // Given an order, the lookup answers for that dish alone: a sliced tomato is boiled for the
    // stew, but is already done for the salad.
    EXPECT_EQ(orders.GetFoodAction(SlicedTomato, &kitchen.Add(Stew)), Boil);
    EXPECT_EQ(orders.GetFoodAction(SlicedTomato, &kitchen.Add(Salad)), NoAction);
}

TEST(OrderChains, TellWhatBelongsInEachContainer)
{
    OrderKitchen kitchen({.stage = Stages::SlotMachine});
    const Order& iceCream = kitchen.Add(12);
    const auto idsIn = [&](AIContainerType type)
    {
        std::vector<int> ids;
        kitchen.Orders().GetOrderInContainerIds(&iceCream, type, ids);
        return ids;
    };

    // The ids are the foods as they go into the container: the frozen ones onto the plate, and for
    // the bowl the state before blending.
    EXPECT_THAT(idsIn(AIContainerType::Plate), ElementsAre(FrozenBerries, FrozenMilk));
    EXPECT_THAT(idsIn(AIContainerType::MixingBowl), ElementsAre(SlicedBerries, Milk));
    EXPECT_THAT(idsIn(AIContainerType::Pot), ElementsAre());

    // Without a guess even the mixing container is found by walking back.
    std::vector<int> ids;
    kitchen.Orders().GetOrderInContainerIdsCustomer(&iceCream, AIContainerType::MixingBowl, nullptr, ids);
    EXPECT_THAT(ids, ElementsAre(BlendedBerries, BlendedMilk));
}

TEST(OrderChains, ACycleOfRecipesHangsNothing)
{
    const TableRowTexts cycle = {{"elements_transform", "id: 1 element_id: 12"}};
    OrderKitchen kitchen({}, cycle);
    std::vector<int> ids;
    // The row bends the recipes into a loop. The walk has to come back with nothing found; if it
    // followed the loop blindly, this call would never return.
    kitchen.Orders().GetOrderInContainerIds(&kitchen.Add(Stew), AIContainerType::Pan, ids);
    EXPECT_TRUE(ids.empty());
}

} // namespace
} // namespace brigade
