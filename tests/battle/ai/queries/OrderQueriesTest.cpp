/*
 * Checks how robots rank orders, match food to them, choose the next raw ingredient and deduce a
 * customer's hidden order. LooseOrders feeds hand-made orders straight to the sorting,
 * QueryKitchen places orders with the real order manager, and HiddenOrder plays a customer race up
 * to its special order. The stage of the kitchen that stands at the time decides how orders are
 * sorted, so each case builds its kitchen first.
 */
#include "battle/ai/queries/AiOrder.h"

#include "QueryKitchen.h"
#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/queries/AICookStepManager.h"
#include "battle/ai/queries/AiFood.h"
#include "battle/ai/queries/AiGuessOrderData.h"
#include "battle/kitchen/stations/StationCustomer.h"

#include <deque>
#include <fmt/core.h>
#include <gtest/gtest.h>

namespace brigade
{
namespace
{

constexpr std::string_view Pantry = R"(# t c p T T #
                                       T A . . A . G
                                       # # # # # # #)";

/// Orders that are in no book, named by letters.
class LooseOrders
{
public:
    Order& Add(QueryKitchen::Dish dish, bool special = false)
    {
        Order& order = mOrders.emplace_back();
        // The id is the count after adding, so the first order gets 1, the second 2, and Sorted
        // can turn ids back into letters.
        order.Reset(*DataManager::Instance()->Get<RES::PB_Formula>(dish), Team::TeamA, static_cast<int>(mOrders.size()),
                    nullptr, special);
        return order;
    }

    std::string Sorted()
    {
        std::vector<Order*> list;
        for (Order& order : mOrders)
            list.push_back(&order);
        AiOrder::SortOrder(list, Team::TeamA);
        std::string letters;
        // Id 1 becomes A and id 3 becomes C, so the result shows where each added order ended up.
        for (const Order* const order : list)
            letters += static_cast<char>('A' + order->OrderId() - 1);
        return letters;
    }

    ~LooseOrders()
    {
        for (Order& order : mOrders)
            order.OnDestroy();
    }

private:
    // A deque leaves its elements in place when it grows at the end, so references returned by Add
    // stay valid.
    std::deque<Order> mOrders;
};

// Each case adds orders A, B, C and so on and reads the sorted letters. Every LooseOrders is
// declared after its kitchen and is therefore destroyed before it.
TEST(AiOrder, EachModeHasItsWorkingOrderAndItsTies)
{
    using enum QueryKitchen::Dish;
    {
        Kitchen kitchen(Pantry);
        LooseOrders orders;
        for (const int waited : {1000, 1000, 3000})
            orders.Add(Salad).SetTime(waited);
        // C has the highest time and comes first. A and B tie at 1000, and the later one wins.
        EXPECT_EQ(orders.Sorted(), "CBA");
    }
    {
        Kitchen kitchen({.stage = Stages::LiveRace});
        LooseOrders orders;
        for (const auto dish : {Salad, FishermansPlate, Sashimi})
            orders.Add(dish);
        // Sashimi goes first, then the salad, then the fisherman's plate.
        EXPECT_EQ(orders.Sorted(), "CAB");
    }
    {
        Kitchen kitchen({.stage = Stages::SlotMachine});
        LooseOrders orders;
        for (const auto quality : {OrderQuality::Gold, OrderQuality::Gold, OrderQuality::Normal, OrderQuality::Silver})
            orders.Add(Salad).SetQuality(quality);
        // Gold comes before silver and silver before normal. The two gold orders tie, and again
        // the later one leads.
        EXPECT_EQ(orders.Sorted(), "BADC");
    }
    Kitchen kitchen({.stage = Stages::CustomerRace});
    LooseOrders orders;
    orders.Add(FishermansPlate, true);
    orders.Add(Sashimi, true);
    orders.Add(Salad);
    // The normal order precedes both special ones although it was added last. Among the special
    // ones sashimi leads, as in the live race.
    EXPECT_EQ(orders.Sorted(), "CBA");
}

TEST(AiOrder, MatchesFoodsWithTheFirstTwoOrders)
{
    QueryKitchen kitchen(Pantry);
    Player* const chef = &kitchen.Chef();
    Order& stew = QueryKitchen::Place(QueryKitchen::Stew);
    Order& salad = QueryKitchen::Place(QueryKitchen::Salad);
    QueryKitchen::Place(QueryKitchen::Shake);

    Food& tomato = Kitchen::PutFood(kitchen.At("T1"), {SlicedTomato});
    Food& potato = Kitchen::PutFood(kitchen.At("T2"), {Potato});
    Utensil& plate = Kitchen::PutUtensil(kitchen.At("T3"), ContainerType::Plate, {SlicedTomato, SlicedCucumber});
    Food* const dish = AiTool::GetFoodInContainer(&plate);
    // The sliced tomato could go into the stew as well, but the salad is ahead of it in line.
    EXPECT_EQ(AiOrder::GetTargetOrder(chef, &tomato), &salad) << "it runs out first";
    EXPECT_EQ(AiOrder::GetTargetOrder(chef, &potato), nullptr) << "the stew is third in line";
    // Unlike the target order, this check looks past the first two, so the potato counts for the
    // stew.
    EXPECT_TRUE(AiOrder::IsOrderNeed(chef, &potato));
    EXPECT_TRUE(AiOrder::IsOrderNeed(chef, &stew, &tomato, &potato));
    // The dish already holds the salad's sliced tomato, so a second one has no place beside it.
    EXPECT_FALSE(AiOrder::IsOrderNeed(chef, &salad, &tomato, dish));

    // The two checks exclude each other: a complete dish is not partial, and a lone sliced tomato
    // is only partial. For the stew the sliced tomato is neither, though the stew can still use
    // it.
    EXPECT_TRUE(AiOrder::IsOrderFood(chef, &salad, dish) && !AiOrder::IsPartialOrderFood(chef, &salad, dish));
    EXPECT_TRUE(!AiOrder::IsOrderFood(chef, &salad, &tomato) && AiOrder::IsPartialOrderFood(chef, &salad, &tomato));
    EXPECT_FALSE(AiOrder::IsOrderFood(chef, &stew, &tomato) || AiOrder::IsPartialOrderFood(chef, &stew, &tomato));

    std::vector guids{plate.GetGuid(), kitchen.Guid("G"), potato.GetGuid(), 5};
    AiFood::SortFoodArrayByElementCountAscending(guids);
    // The plate is replaced by the food on it, while the station and the unknown guid 5 drop out.
    // The potato has one element and the dish two, so the potato comes first.
    EXPECT_EQ(guids, (std::vector{potato.GetGuid(), dish->GetGuid()}));

    std::vector<AIContainerType> kinds;
    EXPECT_TRUE(AICookStepManager::Instance()->CheckIntermediate(Team::TeamA, kinds));
    EXPECT_EQ(kinds, (std::vector{AIContainerType::Pot, AIContainerType::MixingBowl}));
}

TEST(AiOrder, CountsEachFoodOnceAndLeavesTheMateItsErrand)
{
    QueryKitchen kitchen(Pantry);
    using Errand = std::pair<int, int>;
    const auto errand = [&]
    {
        // Starts at -1 so that a result of 0 proves the query wrote both values even when it found
        // nothing.
        Errand found{-1, -1};
        const bool any = AiOrder::GetSourceFoodCurrentOrderNeeded(&kitchen.Chef(), found.first, found.second);
        EXPECT_EQ(any, found.first != 0);
        return found;
    };
    EXPECT_EQ(errand(), Errand(0, 0));

    const int salad = QueryKitchen::Place(QueryKitchen::Salad).OrderId();
    QueryKitchen::Place(QueryKitchen::Shake);
    const int stew = QueryKitchen::Place(QueryKitchen::Stew).OrderId();
    EXPECT_EQ(errand(), Errand(Tomato, salad));
    Kitchen::PutFood(kitchen.At("T1"), {SlicedTomato});
    // The sliced tomato on the table covers the salad's need, which leaves the cucumber.
    EXPECT_EQ(errand(), Errand(Cucumber, salad));

    // This kitchen has nothing for the shake.
    AiManager::Instance()->RecordPlayerTakeSourceFoodBegin(&kitchen.Chef(1), Cucumber);
    // The mate is fetching the cucumber, so the salad needs nothing more. The tomato on the table
    // is already counted for the salad, so the stew needs one of its own.
    EXPECT_EQ(errand(), Errand(Tomato, stew));
}

// A tomato lies on a station of each kind. On a plain table it satisfies the order and nothing has
// to be fetched; on the other three it is out of reach for robots, so a new one is still needed.
TEST(AiOrder, CountsNoFoodThatRobotsCannotTake)
{
    for (const std::string_view keeper : {"Slime", "Flowerpot", "DeciduousFlowerpot", "Table"})
    {
        // The doubled braces come out of fmt as single ones, which the plan's station definition
        // needs.
        QueryKitchen kitchen(fmt::format("T t T q T\nT A . . G\nT T T T T\nq: {} {{ stationId: \"2\" }}", keeper));
        Kitchen::PutFood(kitchen.At("q"), {Tomato});
        QueryKitchen::Place(QueryKitchen::TomatoSlices);
        int element = 0, order = 0;
        EXPECT_EQ(AiOrder::GetSourceFoodCurrentOrderNeeded(&kitchen.Chef(), element, order), keeper != "Table");
    }
}

/// A customer race whose one table hides fish and chips or the fisherman's plate.
class HiddenOrder : public Kitchen
{
public:
    // Normal orders are drawn from menu 2 and the special one from menu 3. Menu 3 has two
    // formulas, so a guess has two candidates to choose between.
    HiddenOrder()
        : Kitchen("T A . G . B T", {.stage = Stages::CustomerRace},
                  {{"order", "id_key: 1002 max_order_count: 3 order_group_id: 2 spec_order_group_id: 3"},
                   MenuRow(2, {4, 5, 7}),
                   MenuRow(3, {6, 8})})
    {
        Run();
    }

    /// Serves the table's normal orders as that chef, whose team learns one element with each.
    void ServeNormalOrders(int seat)
    {
        auto& table = At<StationCustomer>("G");
        OrderManager& orders = *OrderManager::Instance();
        // Relies on the special order coming to the front once the normal ones are served, and on
        // the list never being empty before that.
        while (!AiOrder::GetOrderList(&Chef(seat)).front()->Special())
        {
            Order* const order = AiOrder::GetOrderList(&Chef(seat)).front();
            orders.FinishOrder(&Chef(seat), &table, order,
                               &Dish({order->ElementIds().begin(), order->ElementIds().end()}), true);
        }
    }

    Food& Dish(const std::vector<int>& elements)
    {
        // Only one dish exists at a time, so a reference from an earlier call must not be used
        // after the next one.
        At("T").ClearContent();
        return *AiTool::GetFoodInContainer(&PutUtensil(At("T"), ContainerType::Plate, elements));
    }

    static std::vector<int> Of(const AiGuessOrderData& guess)
    {
        // The guess adds to the list it is given, so an empty result means that there is no guess.
        std::vector<int> ids;
        guess.AddGuessElements(ids);
        return ids;
    }

    static std::vector<int> Truth()
    {
        const auto ids = OrderManager::Instance()->GetFinalOrders().front()->ElementIds();
        return {ids.begin(), ids.end()};
    }
};

TEST(AiGuessOrderData, LearnsFromRevealedElements)
{
    HiddenOrder kitchen;
    AiGuessOrderData server(&kitchen.Chef(0));
    AiGuessOrderData rival(&kitchen.Chef(1));
    // The true dish is refused before the special order is on display. This must not strike it
    // from the candidates, as the rival still arrives at it below.
    rival.PlayerServeHandle(Team::TeamA, &kitchen.Dish(HiddenOrder::Truth()), false);
    rival.Update();
    EXPECT_TRUE(HiddenOrder::Of(rival).empty()) << "not on display yet";

    kitchen.ServeNormalOrders(0);
    server.Update();
    rival.Update();
    EXPECT_EQ(HiddenOrder::Of(server), HiddenOrder::Truth());
    EXPECT_EQ(HiddenOrder::Of(rival), HiddenOrder::Truth()) << "the number of elements gives it away";

    // A human has no guess.
    const auto orders = AiOrder::GetOrderList(&kitchen.Chef(0));
    EXPECT_TRUE(AiOrder::GetSources(&kitchen.Chef(0), orders.front()).empty());
}

// Starts with two candidates, fish and chips first. A refusal strikes the candidate that equals
// the dish, while an accepted dish or one that matches no candidate strikes nothing.
TEST(AiGuessOrderData, StrikesRefusedDishesAndStartsOverWhenNoneIsLeft)
{
    HiddenOrder kitchen;
    kitchen.ServeNormalOrders(0);
    AiGuessOrderData guess(&kitchen.Chef(1));
    guess.Update();
    const auto after = [&](const std::vector<int>& dish, bool accepted)
    {
        guess.PlayerServeHandle(Team::TeamA, &kitchen.Dish(dish), accepted);
        return HiddenOrder::Of(guess);
    };
    const std::vector<int> first{Chips, FriedFish};
    const std::vector<int> second{Chips, SlicedCucumber, FriedFish};
    EXPECT_EQ(after(first, true), first);
    EXPECT_EQ(after({Chips}, false), first);
    EXPECT_EQ(after(first, false), second);
    // Both candidates are struck now, which leaves no guess until the next refusal.
    EXPECT_EQ(after(second, false), std::vector<int>{});
    // This refusal brings both candidates back. Chips alone equal neither, so the first one is the
    // guess again.
    EXPECT_EQ(after({Chips}, false), first);
}

} // namespace
} // namespace brigade
