#pragma once

#include "battle/ai/queries/AiFilters.h"
#include "battle/types/ContainerType.h"
#include "battle/types/CookingFoodAction.h"
#include "battle/types/Team.h"
#include "core/PooledList.h"

#include <span>
#include <vector>

namespace RES
{
class PB_Element;
}

namespace brigade
{

class AbstractContainer;
class AbstractMoveable;
class Food;
class Order;

/// The filters, pickers and multiset operations that all kitchen queries of the computer chefs are made of.
///
/// Rules of all queries: `player` is the asking chef, never null. An object is answered by its guid, 0 for none. Lists
/// keep the registry's order unless said otherwise. A `retArray` is cleared first. Nothing in the kitchen changes.
/// The templates exist for lists of AbstractMoveable, AbstractContainer, Station and Food.
class AiTool
{
public:
    static constexpr int PIZZA_SKIN_ID = 91;      ///< the element that a pizza is assembled on
    static constexpr int HAMBURGER_SKIN_ID = 170; ///< the element that a hamburger is assembled on

    // Filters

    /// Whether a team is in that camp, seen from the chef's team.
    static bool CheckCampState(Team playerTeam, Team team, AI_CampType campType);
    /// Removes the containers whose own team is not in that camp.
    static void FilterCampState(Team playerTeam, std::vector<AbstractContainer*>& containerList, AI_CampType campType);
    /// Whether the container is as empty or full as asked.
    static bool CheckEmptyState(AbstractContainer* container, AI_EmptyType bcEmptyType);
    /// Whether the container's root is in that area, given the exchange tables.
    static bool CheckAreaType(AbstractContainer* container, std::span<AbstractContainer* const> exchangeTableList,
                              AI_AreaType bcAreaType);
    /// The same with the exchange tables of the chef's team; false for no container.
    static bool CheckAreaType(AbstractMoveable* player, AbstractContainer* container, AI_AreaType bcAreaType);
    /// Whether the object's root is as reachable as asked.
    static bool CheckReachable(AbstractMoveable* player, AbstractMoveable* object, AI_ReachableType reachable);
    /// Removes the containers that do not pass; reachability is asked last, and only of those still left.
    static void FilterContainers(AbstractMoveable* player, std::vector<AbstractContainer*>& containerList,
                                 const ContainerFilter& filter);

    // Containers by type

    /// All containers of the types, type after type.
    static PooledList<AbstractContainer*> GetContainerList(std::span<const ContainerType> typeList);
    /// Those of them that pass the filter.
    static PooledList<AbstractContainer*>
    GetContainerList(AbstractMoveable* player, std::span<const ContainerType> typeList, const ContainerFilter& filter);
    static PooledList<AbstractContainer*> GetContainerList(AbstractMoveable* player, ContainerType containerType,
                                                           const ContainerFilter& filter);
    /// The guids of that list.
    static void GetContainers(AbstractMoveable* player, std::span<const ContainerType> typeList,
                              const ContainerFilter& filter, std::vector<int>& retArray);
    static void GetContainers(AbstractMoveable* player, ContainerType containerType, const ContainerFilter& filter,
                              std::vector<int>& retArray);
    /// What FilterTarget picks from that list.
    static int GetContainer(AbstractMoveable* player, std::span<const ContainerType> typeList,
                            const ContainerFilter& filter);
    static int GetContainer(AbstractMoveable* player, ContainerType containerType, const ContainerFilter& filter);

    // Picking, sorting and copying

    /// The nearest reachable entry, the earlier of two; with Canot simply the first entry.
    template <class T>
    static int FilterTarget(AbstractMoveable* player, const std::vector<T*>& targetList,
                            AI_ReachableType reachable = AI_ReachableType::None);
    /// The nearest reachable entry, else the first.
    template <class T>
    static int FilterOne(AbstractMoveable* player, const std::vector<T*>& containerList);
    /// Nearest first, by a selection sort, which fixes the order of ties.
    template <class T>
    static void SortByDistance(AbstractMoveable* player, std::vector<T*>& list);
    /// A comparison that puts longer lists first: negative when left is longer.
    static int SortByListCount(std::span<const int> left, std::span<const int> right);
    /// Replaces dest by the objects' guids.
    template <class T>
    static void CopyTo(const std::vector<T*>& source, std::vector<int>& dest);
    /// Replaces dest by the guids of both lists, one after the other.
    template <class T>
    static void CopyTo(const std::vector<T*>& source1, const std::vector<T*>& source2, std::vector<int>& dest);

    // Contents and teams

    /// The top of the container's stack, looking through containers in it; an empty container is its own top.
    static AbstractMoveable* GetTopContent(AbstractContainer* container);
    /// That top when it is a food, else null.
    static Food* GetFoodInContainer(AbstractContainer* container);
    /// The guid of that food.
    static int GetFoodIdInContainer(AbstractContainer* container);
    static int GetFoodIdInContainer(int guid);
    /// The other chef of a chef's team.
    static int GetTeamMate(int playerGuid);
    /// The chefs of the other teams.
    static void GetEnemy(AbstractMoveable* player, std::vector<int>& retArray);
    /// How many of its orders, from the first on, the chef may work on.
    static int GetPlayerMaxProcessOrderCount(AbstractMoveable* player, std::span<Order* const> orders);
    /// Whether the target's station is charged by the thunder skill and the chef avoids such stations.
    static bool IsInfluenceByThorSkill(AbstractMoveable* player, AbstractMoveable* target);

    // Multisets of element ids

    /// Appends the elements' ids.
    static void AddIds(std::span<const RES::PB_Element* const> elementList, std::vector<int>& idList);
    /// Appends the elements' food sources.
    static void AddSourceIds(std::span<const RES::PB_Element* const> elementList, std::vector<int>& idList);
    /// Whether left has every id of right, counting repeats.
    static bool ContainAll(std::span<const int> left, std::span<const int> right);
    /// Removes the ids of right from left; stops with false at the first that is missing.
    static bool SubAll(std::vector<int>& left, std::span<const int> right);
    /// Removes all ids of right from left, or none.
    static bool TrySubAll(std::vector<int>& left, std::span<const int> right);

    // Mixing

    /// Whether two objects of different stacks, or their roots, could be mixed in either direction.
    static bool CanMix(AbstractMoveable* left, AbstractMoveable* right);
    /// The plate or food that the food should be combined with for an order, else a free clean plate.
    static int GetContainerCanMixTargetFood(AbstractMoveable* player, int foodGuid);
    /// A reachable plate or food that can be combined with the container's food for an order.
    static int GetFoodCanMixInTargetContainer(AbstractMoveable* player, int containerId);
    /// Whether the food may be added to the container.
    static bool CheckFoodCanMixInTargetContainer(AbstractMoveable* player, int containerId, int foodId);
    /// The action that the order needs next on the food.
    static CookingFoodAction GetFoodActionType(Food* food, Order* order);
    /// Whether the order still needs some action on the element.
    static bool CheckNeedAction(AbstractMoveable* player, int elementId, int orderId);
};

} // namespace brigade
