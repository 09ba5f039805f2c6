#pragma once

#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "config/DataManager.h"
#include "support/battle/Kitchen.h"

#include "element.pb.h"

namespace brigade
{

/// A kitchen whose only orders are those that the test places.
class QueryKitchen : public Kitchen
{
public:
    /// The sample formulas.
    enum Dish
    {
        Stew = 1,
        Salad = 2,
        Shake = 3,
        Sashimi = 4,
        FishermansPlate = 8,
        Pizza = 11,
        TomatoSlices = 14
    };

    explicit QueryKitchen(std::string_view plan, const RoomSetup& setup = {})
        : Kitchen(plan, setup,
                  {{"order", "id_key: " + std::to_string(setup.stage) + " first_order_count: 0 min_order_count: 0"}})
    {
    }

    /// Adds an order for the first team.
    static Order& Place(Dish dish)
    {
        return *OrderManager::Instance()->GenerateOrder(DataManager::Instance()->Get<RES::PB_Formula>(dish),
                                                        Team::TeamA, nullptr, false);
    }

    int Guid(std::string_view key) const { return At(key).GetGuid(); }

    /// The utensil on top of a station.
    Utensil& UtensilOn(std::string_view key) const { return dynamic_cast<Utensil&>(*At(key).GetTopContent()); }
};

} // namespace brigade
