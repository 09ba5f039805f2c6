/*
 * Plays short battles in the fight modes and checks which orders a team sees, what a serve or a
 * timeout does to the score, and what a finished battle leaves behind. Config rows given to the
 * kitchen change the sample tables, and its constructor already runs the battle once, so the
 * opening orders are there when a test begins. In the score race, ids rise across the lists of
 * both teams, so an expected id also tells how many orders came before it. The managers are
 * singletons, so each battle has to end before the next one is built.
 */
#include "OrderKitchen.h"

#include "battle/engine/room/GameRoom.h"
#include "battle/orders/OrderPVEMode.h"
#include "battle/orders/OrderUtil.h"
#include "battle/tables/DataFormula.h"
#include "events/EventToLogic.h"

#include <set>

#include "battle_mode_info.pb.h"

namespace brigade
{
namespace
{

TEST(FormulaDraw, GoesByWeightAndDrawsNothingWithout)
{
    using enum TraceId;
    const OrderKitchen kitchen;
    std::array<RES::SingleOrderConfig, 3> entries;
    entries[1].set_order_weight(3);
    entries[2].set_order_weight(1);
    const std::array<const RES::SingleOrderConfig*, 3> list{&entries[0], &entries[1], &entries[2]};

    std::array<int, 3> counts{};
    // The position of the drawn entry is its index, and at() throws if the pointer lies outside
    // the array.
    for (int i = 0; i < 400; ++i)
        ++counts.at(OrderUtil::RanFormula(list, Team::TeamA) - entries.data());
    EXPECT_EQ(counts[0], 0);
    // Three quarters of the weight should give 300 of 400 draws. The margin of 40 is more than
    // four standard deviations.
    EXPECT_NEAR(counts[1], 300, 40);

    // A list whose weights add up to nothing gives null, yet the draw still shows up in the trace.
    const auto weightless = std::span(list).first(1);
    EXPECT_THAT(TracedBy([&] { EXPECT_EQ(OrderUtil::RanFormula(weightless, Team::TeamA), nullptr); }),
                ElementsAre(FormulaDraw));
}

TEST(OrderBook, OpensWithSeveralOrdersThenFillsUpOneByOne)
{
    OrderKitchen kitchen({}, {{"order", "id_key: 1001 max_order_count: 3 order_refresh_param3: 2"}});
    EXPECT_THAT(kitchen.Ids(Team::TeamA), ElementsAre(1, 2));
    EXPECT_THAT(kitchen.Ids(Team::TeamB), ElementsAre(3, 4));
    EXPECT_EQ(kitchen.Dishes().front(), Salad);

    // 10 * e^-2 + 2 seconds after the second order.
    ASSERT_TRUE(kitchen.RunUntil([&] { return kitchen.Ids().size() == 3; }));
    EXPECT_NEAR(kitchen.Step(), Seconds(3.353) + 3, 1);

    // A full list takes the next order one second after a serve, however long it has been due.
    kitchen.Run(Seconds(10));
    kitchen.Serve(*kitchen.Orders().GetOrder(1, Team::TeamA));
    // The list is still one short after these 30 steps, and the next run brings the new order.
    // Together the two checks pin down the moment.
    kitchen.Run(30);
    EXPECT_THAT(kitchen.Ids(), ElementsAre(2, 5));
    kitchen.Run();
    // Order 6 filled the other team's list, so the next one for this team is 7.
    EXPECT_THAT(kitchen.Ids(), ElementsAre(2, 5, 7));
    EXPECT_EQ(kitchen.Errors(), "");
}

TEST(OrderBook, AServedOrderStillCountsTowardsTheMinimum)
{
    // The first serve finds orders 1 and 2 in the list, which is enough, so nothing is added. At
    // the second serve only order 2 is left to count, one below the minimum, and order 5 comes at
    // once.
    OrderKitchen kitchen({}, {{"order", "id_key: 1001 min_order_count: 2"}});
    kitchen.Serve(*kitchen.Orders().GetOrder(1, Team::TeamA));
    EXPECT_THAT(kitchen.Ids(), ElementsAre(2));
    kitchen.Serve(*kitchen.Orders().GetOrder(2, Team::TeamA));
    EXPECT_THAT(kitchen.Ids(), ElementsAre(5));
}

TEST(OrderBook, BadRowsGiveNoOrders)
{
    // The first two rows fail in the draw itself. The third can be drawn, but its id leads to no
    // formula.
    for (const auto& [row, error] :
         {std::pair("order_id: 2 order_weight: 0 order_group_id: -1", "GenerateNextFormula Error"),
          std::pair("order_id: 2 order_weight: 1 order_group_id: 5", "GenerateNextFormula Error"),
          std::pair("order_id: 99 order_weight: 1 order_group_id: -1", "formula not found: 99")})
    {
        for (const int stage : {Stages::ScoreRace, Stages::LiveRace})
        {
            OrderKitchen kitchen({.stage = stage}, {{"order", "id_key: 1003 order_group_id: 1"},
                                                    {"battle_order_config",
                                                     "id: 1 single_order_config_array {" + std::string(row) + "}"}});
            EXPECT_THAT(kitchen.Ids(), ElementsAre());
            EXPECT_THAT(kitchen.Errors(), testing::HasSubstr(error));

            // The errors of the opening orders are dropped here, so whatever is logged from now on
            // would be a repeat.
            kitchen.log.lines.clear();
            kitchen.Run(Seconds(1));
            EXPECT_EQ(kitchen.Errors(), "") << "once for each team is enough";
        }
    }
}

TEST(OrderBook, NamesADishThatWouldRunOutInEveryStep)
{
    // In the customer race, the clock of an order never runs.
    for (const auto& [stage, lines] : {std::pair(Stages::ScoreRace, 1), std::pair(Stages::CustomerRace, 0)})
    {
        // Two formulas have no time to count down, yet the log may hold just one line for both.
        OrderKitchen kitchen({.stage = stage}, {{"formula", "id_key: 2 order_count_down_time: 0"},
                                                {"formula", "id_key: 4 order_count_down_time: 0"}});
        EXPECT_EQ(std::ranges::count(kitchen.Errors(), '\n'), lines) << kitchen.Errors();
    }
}

/// Hears what the end conditions hear of a serve.
struct ServeListener
{
    void OnServe(Team, bool wasFirst, int, int dish) { serves.emplace_back(wasFirst, dish); }

    std::vector<std::pair<bool, int>> serves;
    // Declared after the list it fills: members are destroyed in reverse order, so the
    // subscription ends while the list still exists.
    Subscription subscription =
        LogicEventManager.Subscribe(EventToLogic::EVT_FINISH_ORDER_LOGIC, Listen<&ServeListener::OnServe>(this));
};

TEST(OrderBook, TellsTheEndConditionsOfEveryServeWhateverTheFightMode)
{
    for (const int stage : Stages::All)
    {
        SCOPED_TRACE(stage);
        OrderKitchen kitchen({.stage = stage}, WithoutTimedOrders(stage));
        // Built after the kitchen, so it hears only the serves below and stops listening before
        // the battle is torn down.
        const ServeListener listener;
        // The stew stands ahead of the salad, so serving the salad is not a serve of the first
        // order.
        kitchen.Add(Stew);
        kitchen.Serve(kitchen.Add(Salad));
        // The front id is looked up because some modes list orders of their own besides the added
        // ones. For the same reason, only the flag of this serve is checked below.
        kitchen.Serve(*kitchen.Orders().GetOrder(kitchen.Ids().front(), Team::TeamA));
        ASSERT_EQ(listener.serves.size(), 2U);
        EXPECT_EQ(listener.serves[0], std::pair(false, int{Salad}));
        EXPECT_TRUE(listener.serves[1].first);
    }
}

TEST(ScoreRaceBook, ScoresTheWholePartOfValuePlusTips)
{
    // Half of 31 is 15.5, and with 2.5 in tips the sum is exactly 18. Cutting each part to a whole
    // number first would give 15 + 2 = 17.
    OrderKitchen kitchen({}, WithoutTimedOrders(Stages::ScoreRace, {{"formula", "id_key: 2 order_base_price: 31"}}));
    const ServeListener listener;
    kitchen.Add(Stew);
    Order& salad = kitchen.Add(Salad);

    // Without a plate, 15.5 and 2.5.
    kitchen.Orders().FinishOrder(&kitchen.Chef(), &kitchen.At<StationCustomer>("G"), &salad, nullptr, false);
    EXPECT_EQ(kitchen.Score(), 18);
    EXPECT_TRUE(salad.HasFinish() && salad.IsDestroyed());
    EXPECT_THAT(listener.serves, ElementsAre(std::pair(false, Salad)));
    // The serve has already taken the order off the list, so a second removal finds nothing.
    EXPECT_FALSE(kitchen.Orders().Mode()->RemoveOrder(&salad, true));
}

TEST(ScoreRaceBook, ATimeOutCostsPointsAndYieldsToAFresherOrder)
{
    OrderKitchen kitchen({}, WithoutTimedOrders(Stages::ScoreRace));
    // Gives the timeout something to take from: 25 - 10 = 15.
    TeamManager::Instance()->AddScore(Team::TeamA, 25, 0);
    Order& old = kitchen.Add(Salad);
    kitchen.Add(Salad);

    old.AddTime(60'000);
    EXPECT_EQ(kitchen.Score(), 15);
    // Serve only brings the dish, and the book picks the order. Both are salads, so the fresh one
    // goes and the order that timed out stays.
    kitchen.Serve(old);
    EXPECT_THAT(kitchen.Ids(), ElementsAre(old.OrderId()));
}

TEST(LiveRaceBook, AllTeamsGetOneSequenceAndNoScore)
{
    using enum TraceId;
    OrderKitchen kitchen({.stage = Stages::LiveRace});
    // Team B goes first here, so equal lists cannot come from both teams being refreshed in turn.
    for (const Team team : {Team::TeamB, Team::TeamA})
        for (int i = 0; i < 10; ++i)
            kitchen.Orders().RefreshTeamOrder(team);
    EXPECT_EQ(kitchen.Dishes(Team::TeamA), kitchen.Dishes(Team::TeamB));

    // Team B moves on to the next dish first. Team A then takes that same dish from the sequence,
    // so its trace shows no FormulaDraw.
    kitchen.Orders().RefreshTeamOrder(Team::TeamB);
    EXPECT_THAT(TracedBy([&] { kitchen.Orders().RefreshTeamOrder(Team::TeamA); }),
                ElementsAre(OrderReset, EventObject));

    kitchen.Serve(*kitchen.Orders().GetOrder(1, Team::TeamA));
    EXPECT_EQ(kitchen.Ids().front(), 2);
    EXPECT_EQ(kitchen.Score(), 0);

    kitchen.Orders().Mode()->DeleteTeamOrder(Team::TeamB);
    EXPECT_THAT(kitchen.Ids(Team::TeamB), ElementsAre());
}

TEST(EndlessBook, AnyServeScoresForTeamAAndRefillsTwice)
{
    OrderKitchen kitchen({.stage = Stages::Endless},
                         WithoutTimedOrders(Stages::Endless, {{"order", "id_key: 1004 min_order_count: 3"}}));
    // Seat 1 is the chef of team B, who serves an order listed for team A.
    kitchen.Serve(kitchen.Add(Stew, Team::TeamA), 1);

    EXPECT_EQ(kitchen.Score(Team::TeamA), 70);
    EXPECT_EQ(kitchen.Score(Team::TeamB), 0);
    EXPECT_THAT(kitchen.Ids(), ElementsAre(2, 3));

    // The same order is found through team B too. Its timeout costs points but leaves it in the
    // list.
    kitchen.Orders().GetOrder(2, Team::TeamB)->TimeOut();
    EXPECT_LT(kitchen.Score(), 70);
    EXPECT_THAT(kitchen.Ids(), ElementsAre(2, 3));
}

TEST(EndlessBook, AServePausesTheOrdersOfTheChefsTeam)
{
    // A minimum of zero keeps the serve itself from refilling the list, so a new order can only
    // come from a timer.
    OrderKitchen kitchen({.stage = Stages::Endless}, {{"order", "id_key: 1004 first_order_count: 2 min_order_count: 0 "
                                                                "max_order_count: 2 order_refresh_param3: 2"}});
    kitchen.Run(Seconds(12));
    ASSERT_EQ(kitchen.Ids().size(), 2U);

    // The other team's list has long been due.
    kitchen.Serve(*kitchen.Orders().GetOrder(kitchen.Ids().front(), Team::TeamA), 1);
    EXPECT_EQ(kitchen.Ids().size(), 1U);
    // The serve held back the timer of team B alone, so the one that is due fills the gap at once.
    kitchen.Run();
    EXPECT_EQ(kitchen.Ids().size(), 2U);
}

TEST(PveBook, OnlyDifficultyTwoIsHard)
{
    for (const auto& [difficulty, rules] : {std::pair(0, 1006), {1, 1006}, {2, 1016}, {3, 1006}})
    {
        const int chosen = difficulty;
        // The difficulty has to be set before the battle is initialised, because the mode picks
        // its rules then.
        const OrderKitchen kitchen(
            {.stage = Stages::Pve, .beforeInit = [chosen] { GameRoom::Instance()->PVEDifficulty = chosen; }}, {},
            "T A G");
        EXPECT_EQ(kitchen.Orders().Mode()->Data()->Id(), rules);
    }
}

TEST(PveBook, TheOpeningOrdersWaitForTheStory)
{
    OrderKitchen kitchen({.stage = Stages::Pve, .beforeInit = [] { GameRoom::Instance()->HasPVEStory = true; }}, {},
                         "T A G");
    kitchen.Run(Seconds(1));
    EXPECT_THAT(kitchen.Ids(), ElementsAre());

    // A whole second brought no order, so the three that follow come from this call and not from
    // the clock.
    kitchen.Orders().ContinuePrepareOrder();
    kitchen.Run();
    EXPECT_THAT(kitchen.Ids(), ElementsAre(1, 2, 3));
}

TEST(PveBook, ACatsOrderBelongsToNoTeamAndIsWorthNoScore)
{
    OrderKitchen kitchen({.stage = Stages::Pve}, WithoutTimedOrders(Stages::Pve), "T A G");
    // Without points on the board, a timeout that wrongly cost something might not show.
    TeamManager::Instance()->AddScore(Team::TeamA, 25, 0);
    OrderManager& orders = kitchen.Orders();
    const Station& cat = kitchen.At("T");
    Order* const order = orders.PveMode()->GenerateLuckyCatOrder(kitchen.Formula(Salad), &cat);
    const Food& salad =
        kitchen.PutFood(kitchen.PutUtensil(kitchen.Chef(), ContainerType::Plate), {SlicedTomato, SlicedCucumber});

    // A plate is matched either against a team's list or against the cat's order, and the two do
    // not mix. A lookup by id finds the cat's order all the same.
    EXPECT_EQ(orders.CheckFood(&salad, Team::TeamA), nullptr);
    EXPECT_EQ(orders.CheckLuckCatFood(cat.GetGuid(), &salad), order);
    EXPECT_EQ(orders.GetOrder(order->OrderId(), Team::TeamA), order);

    orders.FinishLuckyCatOrder(cat.GetGuid());
    EXPECT_EQ(orders.CheckLuckCatFood(cat.GetGuid(), &salad), nullptr);

    // One that expires is gone, and expires only once.
    const Order* const expiring = orders.PveMode()->GenerateLuckyCatOrder(kitchen.Formula(Salad), &cat);
    kitchen.Run(Seconds(125));
    // The order can still be read after it expired, and the count shows that the long run did not
    // time it out again.
    EXPECT_EQ(expiring->TimeOutTimes(), 1);
    EXPECT_EQ(orders.CheckLuckCatFood(cat.GetGuid(), &salad), nullptr);
    EXPECT_EQ(kitchen.Score(), 25);
}

TEST(OrderManager, ForgetsEverythingOfABattle)
{
    for (const int stage : Stages::All)
    {
        const auto play = [stage]
        {
            OrderKitchen kitchen({.stage = stage});
            std::array<int, 2> foods{};
            kitchen.Orders().OnSlotMachineUpdateOrder(Team::TeamA,
                                                      kitchen.Orders().RandomOrderHandle(Team::TeamA, foods, 0, -1));
            kitchen.Serve(*kitchen.Orders().GetOrder(kitchen.Ids().front(), Team::TeamA));
            kitchen.Run(Seconds(30));
            kitchen.Orders().StopPrepareOrder();
            return kitchen.Hash();
        };
        // The first kitchen is gone before the second is built, so equal hashes mean that no ids,
        // timers or draws were carried over.
        EXPECT_EQ(play(), play()) << stage;
        // The accessors are static, so they can be asked after the battle has ended.
        EXPECT_EQ(OrderKitchen::Orders().Mode(), nullptr);
        EXPECT_THAT(OrderKitchen::Ids(), ElementsAre());
    }
}

TEST(OrderManager, GivesBackThePropertiesOfOrdersThatNobodyServed)
{
    const auto play = []
    {
        OrderKitchen kitchen({.stage = Stages::Pve}, WithoutTimedOrders(Stages::Pve), "T A G");
        const Station& cat = kitchen.At("T");
        const auto askCat = [&]
        { return kitchen.Orders().PveMode()->GenerateLuckyCatOrder(kitchen.Formula(Salad), &cat); };

        // One that is listed, one that is replaced, and one that goes to its pool in mid-battle.
        std::set sets{kitchen.Add(Stew).Data(), askCat()->Data(), askCat()->Data()};
        // Ends the order that replaced the cat's first one, while the stew stays listed until the
        // kitchen is torn down.
        kitchen.Orders().FinishLuckyCatOrder(cat.GetGuid());
        return sets;
    };
    const auto first = play();
    // Only addresses are compared, nothing is read through them. Properties that were not given
    // back would make the second battle use others. A set is used because the order of reuse does
    // not matter.
    EXPECT_EQ(play(), first);
}

} // namespace
} // namespace brigade
