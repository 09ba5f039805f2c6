#pragma once

#include "battle/ai/queries/AiTool.h"
#include "fixedpoint/FP.h"

namespace brigade
{

/// What the computer chefs ask about orders; see AiTool for the rules. The recipe of a hidden order is the chef's
/// guess.
class AiOrder
{
public:
    /// The orders of the chef's team, the most urgent first; while lucky cats ask for something, only theirs.
    static PooledList<Order*> GetOrderList(AbstractMoveable* player);
    /// The orders of the lucky cats.
    static PooledList<Order*> GetLuckyCatOrders(AbstractMoveable* player);
    /// Brings orders into the working order of the fight mode.
    static void SortOrder(std::vector<Order*>& orders, Team team);
    /// The working orders: what runs out first, what has the fewest elements, gold before silver.
    static void SortByTimeLeft(std::vector<Order*>& orders, Team team);
    static void SortByElementCount(std::vector<Order*>& orders, Team team);
    static void SortByQuality(std::vector<Order*>& orders, Team team);
    /// The working order of the customer race: fully known hidden orders early, the other hidden ones last.
    static void SortOrderInGrab(std::vector<Order*>& orders, Team team);

    /// The milliseconds until the order runs out.
    static FP TimeLeft(const Order& order);

    /// The first order within the chef's limit that needs the food, or null.
    static Order* GetTargetOrder(AbstractMoveable* player, Food* food);
    static Order* GetTargetOrder(AbstractMoveable* player, int foodGuid);
    /// The first that needs both foods together.
    static Order* GetTargetOrder(AbstractMoveable* player, Food* food, Food* secondFood);

    /// Whether the food is exactly the order's dish.
    static bool IsOrderFood(AbstractMoveable* player, Order* order, Food* food);
    /// Whether the food is a part of the order's dish, but not all of it.
    static bool IsPartialOrderFood(AbstractMoveable* player, Order* order, Food* food);
    /// Whether the order's sources contain the given ones, those of a food, or those of two foods together.
    static bool IsOrderNeed(AbstractMoveable* player, Order* order, std::span<const int> sources);
    static bool IsOrderNeed(AbstractMoveable* player, Order* order, Food* food);
    static bool IsOrderNeed(AbstractMoveable* player, Order* order, Food* food, Food* secondFood);
    /// Whether any order needs the food, beyond the chef's limit too.
    static bool IsOrderNeed(AbstractMoveable* player, Food* food);

    /// The raw element behind each of the order's elements; Add appends them.
    static PooledList<int> GetSources(AbstractMoveable* player, Order* order);
    static void AddSources(AbstractMoveable* player, Order* order, std::vector<int>& list);
    /// The ids of the order's elements; Add appends them.
    static PooledList<int> GetElementList(AbstractMoveable* player, Order* order);
    static void AddElementList(AbstractMoveable* player, Order* order, std::vector<int>& list);

    /// Finds a raw element that an order lacks, that the team mate is not fetching and that the chef can get.
    static bool GetSourceFoodCurrentOrderNeeded(AbstractMoveable* player, int& elementId, int& orderId);
};

} // namespace brigade
