#pragma once

#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "battle/stages/TeamManager.h"
#include "config/DataManager.h"
#include "support/FixedPoint.h"
#include "support/battle/Kitchen.h"
#include "support/battle/TracedBy.h"

#include <gmock/gmock.h>

#include "element.pb.h"

namespace brigade
{

using testing::ElementsAre;

/// Sample formulas.
enum Dish
{
    Stew = 1,
    Salad = 2,
    Shake = 3,
    Pizza = 11,
    TomatoSlices = 14
};

/// Two teams around one neutral customer table, whose first orders have come.
class OrderKitchen : public Kitchen
{
public:
    explicit OrderKitchen(const RoomSetup& setup = {}, const TableRowTexts& rows = {},
                          std::string_view plan = "T A G B T")
        : Kitchen(plan, setup, rows)
    {
        Run();
    }

    static OrderManager& Orders() { return *OrderManager::Instance(); }
    static int Score(Team team = Team::TeamA) { return TeamManager::Instance()->GetScore(team); }
    static const RES::PB_Formula* Formula(int dish) { return DataManager::Instance()->Get<RES::PB_Formula>(dish); }

    static Order& Add(int dish, Team team = Team::TeamA)
    {
        return *Orders().GenerateOrder(Formula(dish), team, nullptr, false);
    }

    /// The ids and the dishes of the orders that a team sees.
    static std::vector<int> Ids(Team team = Team::TeamA)
    {
        return Map(team, [](const Order& order) { return order.OrderId(); });
    }
    static std::vector<int> Dishes(Team team = Team::TeamA)
    {
        return Map(team, [](const Order& order) { return order.Formula()->id_key(); });
    }

    /// A chef brings the dish of an order to the table, on a plate. Runs no step.
    void Serve(const Order& order, int seat = 0)
    {
        Utensil& plate =
            PutUtensil(Chef(seat), ContainerType::Plate, {order.ElementIds().begin(), order.ElementIds().end()});
        Food* const food = As<Food>(plate.GetTopContent());
        auto& table = At<StationCustomer>("G");
        Order* const matched = Orders().CustomerMode() ? Orders().CheckFoodByStation(&table, food)
                                                       : Orders().CheckFood(food, Chef(seat).GetTeam());
        if (matched)
            Orders().FinishOrder(&Chef(seat), &table, matched, food, true);
        plate.Release();
    }

private:
    template <class Function>
    static std::vector<int> Map(Team team, const Function& function)
    {
        std::vector<Order*> orders;
        Orders().GetOrders(team, orders);
        std::vector<int> values;
        for (const Order* order : orders)
            values.push_back(function(*order));
        return values;
    }
};

/// A stage's rules with no orders but those that the test adds.
inline TableRowTexts WithoutTimedOrders(int stage, TableRowTexts more = {})
{
    more.insert(more.begin(), {"order", "id_key: " + std::to_string(stage) +
                                            " first_order_count: 0 min_order_count: 0 max_order_count: 0"});
    return more;
}

} // namespace brigade
