/*
 * Decides which foods, plates and containers a chef can bring together for an order. Both partner
 * searches walk the foods sorted by element count, test each candidate against the orders and the
 * mixing rules, and let MixingPartner choose among those that pass. The search that starts from a
 * food can fall back on a free clean plate, while the one that starts from a container can't. The
 * yes-or-no check for a given food and container shares the same tests, and adds a rule for
 * containers that hold no food yet.
 */
#include "battle/ai/queries/AiTool.h"

#include "battle/ai/decisions/Condition.h"
#include "battle/ai/queries/AiFood.h"
#include "battle/ai/queries/AiOrder.h"
#include "battle/ai/queries/AiPlate.h"
#include "battle/ai/queries/AiStation.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/kitchen/utensils/Utensil.h"
#include "battle/orders/OrderManager.h"
#include "core/InsertionSort.h"

#include <algorithm>

namespace brigade
{
namespace
{

// Asks in one direction only, which is why CanMix calls it again with the two sides exchanged.
bool WouldReceive(AbstractMoveable* receiver, AbstractMoveable* content)
{
    return receiver->TryMix(content, 0, false, false);
}

bool LiesOnPlate(const Food& food)
{
    // Only the direct parent counts. A true result also proves that there is a parent, which
    // MixingPartner relies on.
    return food.Parent() && food.Parent()->GetContainerType() == ContainerType::Plate;
}

/// A food is built upon only in a utensil, unless it is the base of a pizza or a hamburger.
bool CanBeBuiltUpon(const Food& food)
{
    const auto isBase = [](int id) { return id == AiTool::PIZZA_SKIN_ID || id == AiTool::HAMBURGER_SKIN_ID; };
    return As<Utensil>(food.Parent()) || std::ranges::any_of(food.ElementIds(), isBase);
}

bool AreCombinableForOrder(AbstractMoveable* player, Food* food, Food* other)
{
    // The orders are looked through much faster than the rules of mixing.
    return AiOrder::GetTargetOrder(player, food, other) && AiTool::CanMix(food, other) &&
           !AiFood::IsForAnotherCut(player, food) && !AiFood::IsForAnotherCut(player, other);
}

/// Whether the food could be fetched from where it lies and brought to the container.
bool CanBeBrought(AbstractMoveable* player, Food& food, AbstractContainer& container)
{
    // A shared root means the food is already in the container's stack. A food whose root is the
    // chef is in hand and needs no fetching.
    return food.GetRoot() != container.GetRoot() && food.GetRoot() != player;
}

/// The best of the foods offered: the plate of the first that lies on one, else the first.
class MixingPartner
{
public:
    void Consider(const Food& food)
    {
        // Each slot is written once, so the first offer of its kind wins and the order of the
        // calls matters. A food on a plate is remembered by the plate's guid, a loose one by its
        // own.
        int& first = LiesOnPlate(food) ? mPlate : mFood;
        if (first == 0)
            first = LiesOnPlate(food) ? food.Parent()->GetGuid() : food.GetGuid();
    }

    // A plate wins even when it was offered later: a loose food followed by one on a plate gives
    // the plate.
    int Guid() const { return mPlate != 0 ? mPlate : mFood; }

private:
    int mPlate = 0;
    int mFood = 0;
};

PooledList<Food*> FoodsWithMostElementsFirst(AbstractMoveable* player, AI_ReachableType reachable)
{
    auto foods = AiFood::GetFoodList(player, {.reach = reachable, .camp = AI_CampType::Ally_Neutral, .carried = false});
    // The comparison returns a signed number; testing it for below zero turns it into the strict
    // "goes before" that a sort needs.
    InsertionSort(foods, [](Food* a, Food* b) { return AiFood::SortFoodByElementCountDescending(a, b) < 0; });
    return foods;
}

int FreePlateFor(AbstractMoveable* player, Food* food)
{
    auto plates =
        AiPlate::GetPlateList(player, AI_PlateType::Clean,
                              {.fill = AI_EmptyType::Empty, .camp = AI_CampType::Ally_Neutral, .carried = false});
    AiPlate::FilterNotTopPlate(plates);
    // The first plate stands for all of them in the mixing test, but the guid returned is that of
    // the nearest reachable plate, which may be another one.
    return !plates.empty() && AiTool::CanMix(food, plates.front()) ? AiTool::FilterOne(player, plates) : 0;
}

} // namespace

bool AiTool::CanMix(AbstractMoveable* left, AbstractMoveable* right)
{
    if (!left || !right)
        return false;
    AbstractMoveable* const leftRoot = left->GetRoot();
    AbstractMoveable* const rightRoot = right->GetRoot();
    // This also covers an object compared with itself, so a search may meet its own target in the
    // list without choosing it.
    if (leftRoot == rightRoot)
        return false;

    // Tries the two objects, then their roots, then each object with the other's root, and stops
    // at the first pair that works.
    return WouldReceive(left, right) || WouldReceive(right, left) || WouldReceive(leftRoot, rightRoot) ||
           WouldReceive(rightRoot, leftRoot) || WouldReceive(left, rightRoot) || WouldReceive(right, leftRoot);
}

int AiTool::GetContainerCanMixTargetFood(AbstractMoveable* player, int foodGuid)
{
    Food* const target = MoveableManager::Instance()->Get<Food>(foodGuid);
    if (!target || !target->Parent() || AiFood::IsForAnotherCut(player, target))
        return 0;

    MixingPartner partner;
    // Reachable foods are offered first and so win within their kind. Across kinds the plate still
    // wins: an unreachable plate is preferred to a reachable loose food.
    for (const AI_ReachableType reachable : {AI_ReachableType::Can, AI_ReachableType::Canot})
    {
        for (Food* const candidate : FoodsWithMostElementsFirst(player, reachable))
        {
            if (CanBeBuiltUpon(*candidate) && AreCombinableForOrder(player, candidate, target))
                partner.Consider(*candidate);
        }
    }
    // The free plate is looked for only if no partner was found and the food isn't on a plate yet.
    // A plated food without a partner gives 0.
    return partner.Guid() != 0 || LiesOnPlate(*target) ? partner.Guid() : FreePlateFor(player, target);
}

int AiTool::GetFoodCanMixInTargetContainer(AbstractMoveable* player, int containerId)
{
    AbstractContainer* const container = MoveableManager::Instance()->GetContainer(containerId);
    Food* const target = GetFoodInContainer(container);
    // A missing container ends here too, because its food is null. The loop below can therefore
    // dereference the container.
    if (!target)
        return 0;

    MixingPartner partner;
    for (Food* const candidate : FoodsWithMostElementsFirst(player, AI_ReachableType::Can))
    {
        // A source food in the container rules out all candidates, so the result is then 0.
        if (CanBeBrought(player, *candidate, *container) && !target->IsSourceFood() &&
            AreCombinableForOrder(player, candidate, target) &&
            !Condition::CheckCanMakeExcessFood(player, containerId, candidate->GetGuid()))
            partner.Consider(*candidate);
    }
    return partner.Guid();
}

bool AiTool::CheckFoodCanMixInTargetContainer(AbstractMoveable* player, int containerId, int foodId)
{
    AbstractContainer* const container = MoveableManager::Instance()->GetContainer(containerId);
    Food* const food = MoveableManager::Instance()->Get<Food>(foodId);
    if (!container || !food || !CanBeBrought(player, *food, *container) || food->IsSourceFood())
        return false;

    // With food inside, the two foods must combine for an order without making excess. Otherwise
    // the container's type must be the one where the food's next action takes place.
    if (Food* const held = GetFoodInContainer(container))
        return AreCombinableForOrder(player, food, held) &&
               !Condition::CheckCanMakeExcessFood(player, containerId, foodId);
    return AiStation::GetFoodActionContainerType(AiFood::GetFoodAction(player, food)) == container->GetContainerType();
}

CookingFoodAction AiTool::GetFoodActionType(Food* food, Order* order)
{
    return AiFood::GetFoodAction(order, food);
}

bool AiTool::CheckNeedAction(AbstractMoveable* player, int elementId, int orderId)
{
    const OrderManager& orders = *OrderManager::Instance();
    // The order is looked up within the chef's own team, so the id alone doesn't decide which one
    // is meant.
    return orders.GetFoodAction(elementId, orders.GetOrder(orderId, player->GetTeam())) != CookingFoodAction::NoAction;
}

} // namespace brigade
