/*
 * Plays the slot machine mode, where teams spend coins on spins that yield an order of some
 * quality and a handful of foods. A spin has two steps: RandomOrderHandle draws the order and
 * fills the foods, then OnSlotMachineUpdateOrder puts it in a list. The coins of a team are its
 * score, so a serve pays into the same number that spins use up. The tests change rates and shares
 * through config rows to make the outcome predictable.
 */
#include "OrderKitchen.h"

#include "battle/orders/OrderSlotMachineMode.h"

#include <map>

namespace brigade
{
namespace
{

class SlotKitchen : public OrderKitchen
{
public:
    explicit SlotKitchen(const std::string& rules = "", TableRowTexts rows = {})
        : OrderKitchen({.stage = Stages::SlotMachine}, WithRules(rules, std::move(rows)))
    {
    }

    static OrderSlotMachineMode& Book() { return *Orders().SlotMachineMode(); }

    /// Draws and lists an order of that quality and dish.
    Order& Spin(OrderQuality quality, int dish = Shake)
    {
        // The quality is passed one higher than its enum value. The result is dereferenced at
        // once, so this helper is only for draws that do yield an order.
        Order& order = *Orders().RandomOrderHandle(Team::TeamA, foods, static_cast<int>(quality) + 1, dish);
        Orders().OnSlotMachineUpdateOrder(Team::TeamA, &order);
        return order;
    }

    /// How often each quality comes in a thousand draws.
    static std::map<OrderQuality, int> DrawQualities()
    {
        std::map<OrderQuality, int> counts;
        // These draws list no order, so the chances stay the same for the whole thousand.
        for (int i = 0; i < 1000; ++i)
            ++counts[Book().GetOrderQuality(Team::TeamA)];
        return counts;
    }

    // Holds the foods of the latest spin only, since each spin writes over them.
    std::array<int, 4> foods{};

private:
    static TableRowTexts WithRules(const std::string& rules, TableRowTexts rows)
    {
        rows.emplace_back("bm_slotmachine", "id: 1005 " + rules);
        return rows;
    }
};

TEST(SlotMachineBook, ASpinMovesCoinsIntoThePoolDownToTheLast)
{
    SlotKitchen kitchen("player_golds: 10");
    EXPECT_THAT(kitchen.Ids(), ElementsAre());
    ASSERT_TRUE(kitchen.Orders().EnableUseSlotMachine(Team::TeamA));

    // All 10 coins go into the pool, which then holds 110. Nothing is left for a second spin, and
    // the other team's coins are untouched.
    kitchen.Orders().UseSlotMachine(Team::TeamA);
    EXPECT_EQ(kitchen.Orders().GetGoldPoolNumber(), 110);
    EXPECT_FALSE(kitchen.Orders().EnableUseSlotMachine(Team::TeamA));
    EXPECT_EQ(kitchen.Orders().TeamGoldNumber(Team::TeamB), 10);
}

TEST(SlotMachineBook, ListsByQualityAndPushesTheOldestNormalOrderOut)
{
    using enum OrderQuality;
    SlotKitchen kitchen;
    for (const OrderQuality quality : {Gold, Normal, Silver, Normal, Silver, Gold, Normal, Normal})
        kitchen.Spin(quality);
    // Normal orders come first, then silver, then gold. The fourth normal order, 8, pushed out the
    // oldest one, 2, so a list keeps three of them.
    EXPECT_THAT(kitchen.Ids(), ElementsAre(4, 7, 8, 5, 3, 1, 6));

    // A dish goes to the first order of the best quality.
    kitchen.Serve(*kitchen.Orders().GetOrder(4, Team::TeamA));
    EXPECT_THAT(kitchen.Ids(), ElementsAre(4, 7, 8, 5, 3, 6));
    // Order 1 was served, yet the amount stays at 2: it counts the gold orders received, not those
    // still open.
    EXPECT_EQ(kitchen.Orders().GetGoldOrderAmount(Team::TeamA), 2);
    EXPECT_EQ(kitchen.Orders().GetGoldFinishedOrderNumber(Team::TeamA), 1);
}

TEST(SlotMachineBook, BetterOrdersWinAShareOfThePool)
{
    // A shake is worth 45 and 8 in tips.
    for (const auto& [quality, score, pool] :
         {std::tuple(OrderQuality::Normal, 53, 1000), std::tuple(OrderQuality::Silver, 153, 950),
          std::tuple(OrderQuality::Gold, 53, 1000)})
    {
        // Silver wins 10 percent of 1000, so 53 + 100 = 153, and the pool becomes 1000 - 100 + 50
        // = 950. A gold share of zero pays nothing, and then the 50 is not added either.
        SlotKitchen kitchen("player_golds: 0 openning_pot: 1000 sliver_menu_percentage: 10 gold_menu_percentage: 0 "
                            "pool_add_number: 50");
        kitchen.Serve(kitchen.Spin(quality));
        EXPECT_EQ(kitchen.Score(), score);
        EXPECT_EQ(kitchen.Orders().GetGoldPoolNumber(), pool);
    }
}

TEST(SlotMachineBook, ATimeOutTakesTheOrderAndNothingElse)
{
    // The automatic income is switched off, since it would hide whether the timeouts cost any
    // coins.
    SlotKitchen kitchen("player_golds: 50",
                        {{"battle_option_client", "id_key: SLOT_MACHINE_AUTO_INCREMENT_GOLD arg1: 0"}});
    kitchen.Spin(OrderQuality::Normal, Shake);
    kitchen.Spin(OrderQuality::Normal, TomatoSlices);
    kitchen.Spin(OrderQuality::Normal, TomatoSlices);
    kitchen.Run(Seconds(61));

    // Both orders of tomato slices have run out after 61 seconds, while the shake has more time.
    EXPECT_THAT(kitchen.Ids(), ElementsAre(1));
    EXPECT_EQ(kitchen.Score(), 50);
}

TEST(SlotMachineBook, AQualityThatTheTeamHoldsPassesItsChanceOn)
{
    SlotKitchen kitchen("rate_of_gold_formula: 10 rate_of_silver_formula: 20 rate_of_common_formula: 70");
    auto counts = kitchen.DrawQualities();
    // The rates add up to 100, so a thousand draws should give ten times each rate.
    EXPECT_NEAR(counts[OrderQuality::Silver], 200, 50);
    EXPECT_NEAR(counts[OrderQuality::Gold], 100, 40);

    kitchen.Spin(OrderQuality::Silver);
    counts = kitchen.DrawQualities();
    EXPECT_EQ(counts[OrderQuality::Silver], 0);
    // Gold takes over the chance of silver: 10 + 20 = 30 percent. Once gold is held as well,
    // everything falls to normal.
    EXPECT_NEAR(counts[OrderQuality::Gold], 300, 50);

    kitchen.Spin(OrderQuality::Gold);
    EXPECT_EQ(kitchen.DrawQualities()[OrderQuality::Normal], 1000);
}

TEST(SlotMachineBook, GoldGrowsLikelierWithEveryOrder)
{
    // Gold starts at zero and normal has no rate, so silver is certain until an order has been
    // listed.
    SlotKitchen kitchen("rate_of_gold_formula: 0 rate_of_gold_formula_increment: 7 rate_of_silver_formula: 1 "
                        "rate_of_common_formula: 0");
    EXPECT_EQ(kitchen.DrawQualities()[OrderQuality::Silver], 1000);

    // Seven in eight now.
    kitchen.Spin(OrderQuality::Normal);
    int draws = 1;
    // Tries nine draws at most. Missing gold in all of them has a chance of one in 8 to the ninth
    // power.
    while (draws < 10 && kitchen.Book().GetOrderQuality(Team::TeamA) != OrderQuality::Gold)
        ++draws;
    EXPECT_LT(draws, 10);
}

TEST(SlotMachineBook, SharesThatRoundBelowOneDrawNothing)
{
    using enum TraceId;
    const SlotKitchen kitchen("rate_of_gold_formula: 1 rate_of_silver_formula: 1 rate_of_common_formula: 1");
    // Three equal rates leave no quality to be drawn. The draw is still traced once, and normal is
    // the fallback.
    EXPECT_THAT(TracedBy([&] { EXPECT_EQ(kitchen.Book().GetOrderQuality(Team::TeamA), OrderQuality::Normal); }),
                ElementsAre(SlotMachineQualityDraw));
}

TEST(SlotMachineBook, ASpinDropsSoManyUsefulFoodsAsItsWeightRowSays)
{
    SlotKitchen kitchen("", {{"bm_slotmachine_weight", "id: 1 weight: 0"}});
    kitchen.Spin(OrderQuality::Normal, TomatoSlices);
    // One tomato serves the listed order, so the other three foods must be berries or milk.
    EXPECT_EQ(std::ranges::count(kitchen.foods, Tomato), 1);
    EXPECT_THAT(kitchen.foods, testing::Each(testing::AnyOf(Tomato, Berries, Milk)));

    // The orders now need all foods of the stage and one more, so none is useless.
    kitchen.Spin(OrderQuality::Normal, Shake);
    // The pizza is what lets dough appear among the foods, and only this last spin is checked.
    kitchen.Spin(OrderQuality::Gold, Pizza);
    EXPECT_THAT(kitchen.foods, testing::Each(testing::AnyOf(Tomato, Berries, Milk, Dough)));
}

TEST(SlotMachineBook, ASpinWithoutADishGivesNoOrder)
{
    SlotKitchen kitchen("", {{"order", "id_key: 1005 spec_order_group_id: 0"}});
    // The 3 stands for quality 2, which the error names. Spin would dereference the null, so the
    // draw is called directly.
    EXPECT_EQ(kitchen.Orders().RandomOrderHandle(Team::TeamA, kitchen.foods, 3, -1), nullptr);
    EXPECT_THAT(kitchen.Errors(), testing::HasSubstr("no dish of quality 2"));
}

TEST(SlotMachineBook, ANeutralMachinesListKeepsItsLimitToo)
{
    SlotKitchen kitchen;
    // The orders are drawn for team A but listed under no team. Five spins leave the newest three.
    for (int spin = 0; spin < 5; ++spin)
        kitchen.Orders().OnSlotMachineUpdateOrder(
            Team::NoTeam, kitchen.Orders().RandomOrderHandle(Team::TeamA, kitchen.foods, 1, Shake));
    EXPECT_THAT(kitchen.Ids(Team::NoTeam), ElementsAre(3, 4, 5));
}

} // namespace
} // namespace brigade
