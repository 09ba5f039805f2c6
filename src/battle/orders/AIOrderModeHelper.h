#pragma once

#include "battle/types/AIContainerType.h"
#include "battle/types/CookingFoodAction.h"
#include "battle/types/Team.h"
#include "core/OrderedMap.h"

#include <span>
#include <vector>

namespace brigade
{

class Food;
class Order;
class OrderBaseMode;

/// Tells the computer chefs what has to happen to a food on its way to an order.
class AIOrderModeHelper
{
public:
    /// Records the cooking steps from the raw foods to every element of the stage's normal dishes.
    void Init(const OrderBaseMode& orderMode);
    void Reset();

    /// The recorded actions that start from an element; chains that share a step list it once each.
    std::span<const CookingFoodAction> GetFoodAction(int foodId) const;

    /// The next action on an element's way to an order.
    static CookingFoodAction GetFoodAction(int elementId, const Order* order);

    /// What a recorded action makes of an element, or 0.
    int GetNextFoodId(int foodId, CookingFoodAction action) const;

    /// Appends the elements that belong in a kind of container for an order; nothing for a final order.
    static void GetOrderInContainerIds(const Order* order, AIContainerType type, std::vector<int>& outList);

    /// The same in the customer race, where a guess, if there is one, stands in for a final order's elements.
    static void GetOrderInContainerIdsCustomer(const Order* order, AIContainerType type,
                                               const std::vector<int>* guessOrder, std::vector<int>& outList);

    /// The first of the orders that a food fulfils, or null.
    static Order* CheckFood(std::span<Order* const> orders, const Food* food);

    /// Customer race: the same, else what CheckSurfaceFoodCustomer finds.
    Order* CheckFoodCustomer(std::span<Order* const> orders, const Food* food, Team team,
                             std::span<const int> trialIds) const;

    /// Customer race: an untried final order on display that the food may be, by what the team knows of it.
    Order* CheckSurfaceFoodCustomer(const Food* food, Team team, std::span<const int> trialIds) const;

private:
    /// The steps that start from one element.
    struct CookSteps
    {
        std::vector<CookingFoodAction> actions;
        std::vector<int> results;
    };

    void SetCookActions();
    void RecordChain(int sourceId, int elementId);
    bool CheckCustomerRace() const;

    const OrderBaseMode* mOrderMode = nullptr;
    OrderedMap<int, CookSteps> mCookActions;
};

} // namespace brigade
