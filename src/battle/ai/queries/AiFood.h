#pragma once

#include "battle/ai/queries/AiTool.h"
#include "battle/types/KitchenUtensilState.h"

#include <optional>

namespace brigade
{

/// What the computer chefs ask about foods; see AiTool for the rules. A food's camp is that of its root.
class AiFood
{
public:
    /// A filter of working states; no list lets every food pass, an empty list none.
    using StateFilter = std::optional<std::span<const KitchenUtensilState>>;

    /// The foods in containers that pass the filter.
    static PooledList<Food*> GetFoodList(AbstractMoveable* player, const ContainerFilter& filter,
                                         StateFilter states = std::nullopt);
    /// The foods that pass and that nobody carries: those on exchange tables, then the others, nearest first.
    static void GetAllFood(AbstractMoveable* player, ContainerFilter filter, StateFilter states,
                           std::vector<int>& retArray);
    /// The own and neutral foods that can be counted on: not those of idle chefs, nor those passing on conveyors.
    static PooledList<Food*> GetFoodsOnHand(AbstractMoveable* player);

    /// Comparisons by the number of elements: negative when a comes first.
    static int SortFoodByElementCountAscending(Food* a, Food* b);
    static int SortFoodByElementCountDescending(Food* a, Food* b);
    /// Replaces containers by their food, drops what is no food, and puts the fewest elements first.
    static void SortFoodArrayByElementCountAscending(std::vector<int>& guids);

    /// The raw element behind each of the food's elements; AddSourceList appends them.
    static PooledList<int> GetSources(Food* food);
    static void AddSourceList(Food* food, std::vector<int>& list);
    /// Whether the food, which may be null, has one element and that comes from the raw one.
    static bool IsMadeOfOnly(const Food* food, int sourceId);
    /// A copy of the food's element ids.
    static PooledList<int> GetElementList(Food* food);

    /// The nearest reachable food of another team on a conveyor, if the chef has a free table for it.
    static int GetFightForConveyFood(AbstractMoveable* player);
    /// The nearest reachable burnt food.
    static int GetAReachableOverCookFood(AbstractMoveable* player);

    /// The action that the order needs next on the food's first element.
    static CookingFoodAction GetFoodAction(Order* order, Food* food);
    /// The same for the food's target order.
    static CookingFoodAction GetFoodAction(AbstractMoveable* player, Food* food);
    /// Whether a food that is no longer raw must still be cut for its target order.
    static bool IsForAnotherCut(AbstractMoveable* player, Food* food);
};

} // namespace brigade
