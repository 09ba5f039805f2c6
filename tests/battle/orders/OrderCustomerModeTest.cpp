/*
 * Plays the customer race, where each neutral table hides a final order behind a row of normal
 * ones. Serving a normal order tells that team one element of the final dish, and only the final
 * order gives a point. Ids are dealt table by table with the final order first, so with one table
 * it is 1 and the normal ones start at 2.
 */
#include "OrderKitchen.h"

#include <set>

namespace brigade
{
namespace
{

/// Three normal orders a round, and the fisherman's plate at the end.
class CustomerRaceKitchen : public OrderKitchen
{
public:
    // The menu has three normal dishes, 4, 5 and 7, and the last row leaves formula 8 as the final
    // dish. Asking for more than three normal orders therefore exhausts the menu.
    explicit CustomerRaceKitchen(int showAll = 0, int normalOrders = 3, std::string_view plan = "T A G B T")
        : OrderKitchen({.stage = Stages::CustomerRace},
                       {{"order", "id_key: 1002 max_order_count: " + std::to_string(normalOrders)},
                        {"bm_customer", "id: 1002 show_all_order: " + std::to_string(showAll)},
                        MenuRow(2, {4, 5, 7}),
                        {"battle_order_config", "id: 3 single_order_config_array { order_id: 8 order_weight: 1 }"}},
                       plan)
    {
    }

    static Order& Final() { return *Orders().GetFinalOrders().front(); }
};

TEST(CustomerRaceBook, NormalOrdersRevealTheFinalOneWhichWinsThePoint)
{
    CustomerRaceKitchen kitchen;
    Order& finalOrder = kitchen.Final();
    std::set<int> shown;
    for (const int id : {2, 3, 4})
    {
        // The final dish is refused while a normal order waits.
        kitchen.Serve(finalOrder);
        ASSERT_THAT(kitchen.Ids(), ElementsAre(id));
        EXPECT_EQ(kitchen.Orders().GetFinalOrder(kitchen.At("G").GetGuid()), nullptr);
        shown.insert(kitchen.Dishes().front());
        // Team B serves order 3 and team A the other two. That is why team A knows two elements
        // below, while team B still lacks two of three.
        kitchen.Serve(*kitchen.Orders().GetOrder(id), id == 3 ? 1 : 0);
    }
    EXPECT_EQ(shown.size(), 3u);
    EXPECT_THAT(kitchen.Ids(), ElementsAre(1));
    EXPECT_EQ(kitchen.Orders().GetFinalOrder(kitchen.At("G").GetGuid()), &finalOrder);

    std::vector<int> known;
    finalOrder.GetFinalElementIds(Team::TeamA, known);
    EXPECT_THAT(known, ElementsAre(Chips, FriedFish));
    EXPECT_EQ(finalOrder.UnKnowElementsCount(Team::TeamB), 2);
    EXPECT_EQ(kitchen.Score(), 0);

    // Whoever brings the final dish gets the point, even with fewer elements known.
    kitchen.Serve(finalOrder, 1);
    EXPECT_EQ(kitchen.Score(Team::TeamB), 1);
    EXPECT_EQ(kitchen.Errors(), "");
}

TEST(CustomerRaceBook, ShowsAllAtOnceOnlyWhenToldAndNeverAges)
{
    // The value 2 does not count as "show all", only 1 does. This kitchen is a temporary and is
    // gone before the next one is built.
    EXPECT_THAT(CustomerRaceKitchen(2).Ids(), ElementsAre(2));

    CustomerRaceKitchen kitchen(1);
    // With all orders shown, they can be served out of turn.
    kitchen.Serve(*kitchen.Orders().GetOrder(3));
    kitchen.Run(Seconds(5));
    EXPECT_THAT(kitchen.Ids(), ElementsAre(2, 4));
    EXPECT_EQ(kitchen.Orders().GetOrder(2)->Time(), 0);
}

TEST(CustomerRaceBook, ATableThatRunsOutOfDishesGoesOnToItsFinalOrder)
{
    // Four orders are asked of a menu of three dishes, so the fourth finds no different one and is
    // reported.
    const CustomerRaceKitchen kitchen(1, 4);
    EXPECT_THAT(kitchen.Ids(), ElementsAre(2, 3, 4));
    EXPECT_THAT(kitchen.Errors(), testing::HasSubstr("Config Error; Not Found Different Formula\n"));
}

TEST(CustomerRaceBook, EachNeutralTableHasItsOwnOrdersAndANewRoundStartsOver)
{
    CustomerRaceKitchen kitchen(0, 1, R"(G A G B T
                                         T . G . T)");
    EXPECT_THAT(kitchen.Ids(), ElementsAre(2, 4));
    // The two final orders are counted here, though the team does not see them yet.
    EXPECT_EQ(kitchen.Orders().GetOrders(Team::TeamA).size(), 4u);

    // The slot follows from the id alone, also at the second table.
    Order* const second = kitchen.Orders().GetOrder(4);
    // Serve brings its plate to the table that "G" finds, so the order of the second table is
    // finished directly.
    kitchen.Orders().FinishOrder(&kitchen.Chef(), second->PlateStationController(), second, nullptr, true);
    EXPECT_THAT(kitchen.Ids(), ElementsAre(3, 2));
    EXPECT_EQ(kitchen.Orders().GetOrder(3)->TeamArray()[2], Team::TeamA);

    kitchen.Orders().PrepareNextRound();
    kitchen.Run();
    EXPECT_THAT(kitchen.Ids(), ElementsAre());
    kitchen.Orders().PrepareOrder();
    kitchen.Run();
    EXPECT_THAT(kitchen.Ids(), ElementsAre(2, 4));
    // All three elements are unknown again, so what the team learned does not last into the new
    // round.
    EXPECT_EQ(kitchen.Orders().GetFinalOrders()[1]->UnKnowElementsCount(Team::TeamA), 3);
}

TEST(CustomerRaceBook, AGuessMustHoldWhatTheTeamKnows)
{
    CustomerRaceKitchen kitchen(0, 1);
    kitchen.Serve(*kitchen.Orders().GetOrder(2));
    Food& guess =
        kitchen.PutFood(kitchen.PutUtensil(kitchen.Chef(), ContainerType::Plate), {Chips, SlicedCucumber, FriedFish});
    const OrderManager& orders = kitchen.Orders();

    EXPECT_EQ(orders.CheckSurfaceFood(&guess, Team::TeamA, {}), &kitchen.Final());
    EXPECT_EQ(orders.CheckSurfaceFood(&guess, Team::TeamA, std::vector{1}), nullptr);
    // Changes the same food in place. Team A has learned an element that is now missing, while
    // team B knows nothing that could rule the guess out.
    guess.ElementIds()[0] = SlicedTomato;
    EXPECT_EQ(orders.CheckSurfaceFood(&guess, Team::TeamA, {}), nullptr);
    EXPECT_EQ(orders.CheckSurfaceFood(&guess, Team::TeamB, {}), &kitchen.Final());
}

} // namespace
} // namespace brigade
