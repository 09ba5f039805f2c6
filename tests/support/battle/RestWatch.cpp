/*
 * Samples the chefs at intervals and measures how long a robot stays passive while there is work
 * for him. Observe compares hands and place with what it noted before, and asks HasWork only about
 * a robot that seems idle. HasWork gathers the usable food once and lets the open orders claim it
 * one after another, so that one piece of food does not count for two orders. CanAdvance then
 * looks for a next step: serving, plating, fetching an ingredient or putting it into a free tool.
 * What it finds decides whether the current rest grows or starts anew.
 */
#include "support/battle/RestWatch.h"

#include "battle/ai/decisions/AiComponent.h"
#include "battle/ai/navigation/PolyPathFindingManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationFishingRod.h"
#include "battle/kitchen/stations/StationFoodBox.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "support/battle/Cook.h"

#include <algorithm>

#include "element.pb.h"

namespace brigade
{
namespace
{

/// What the chef can get at from where he was born, wherever he may have strayed.
bool IsWithinReach(const Player& chef, AbstractMoveable& object)
{
    return PolyPathFindingManager::Instance()->CheckCanReachTarget(object.GetRoot()->GetGuid(),
                                                                   chef.RebornPosition().ToXZ(), true);
}

/// Whether somebody else, or a cooker, has the food in hand.
bool IsInProgress(const Player& chef, Food& food)
{
    if (food.WorkingState() == KitchenUtensilState::Working)
        return true;
    const AbstractMoveable* const root = food.GetRoot();
    const auto* const station = As<Station>(root);
    // On a station the food is busy while anybody works there, the chef included. Elsewhere it is
    // busy unless the chef himself is its root, so food in a teammate's hands counts as busy too.
    return station ? !station->WorkingPlayers().empty() : root != &chef;
}

std::vector<Food*> FoodsOf(const Player& chef)
{
    using enum ContainerType;
    std::vector<Food*> foods;
    for (Food* food : MoveableManager::Instance()->GetAllFood())
    {
        auto* const root = As<AbstractContainer>(food->GetRoot());
        if (!root || food->WorkingState() == KitchenUtensilState::OverCooked)
            continue;
        const ContainerType kind = root->GetContainerType();
        // From these containers the food does not come back for an order, so it must not strike
        // elements from one.
        const bool isGone = kind == Bin || kind == CustomerTable || kind == LuckyCat || kind == Slime ||
                            kind == Flowerpot || kind == DeciduousFlowerpot || kind == Convey;
        // Food that a player holds counts by team and not by distance, since the holder may walk;
        // other food counts by whether its root can be reached.
        if (!isGone && (kind == ContainerType::Player ? root->GetTeam() == chef.GetTeam() : IsWithinReach(chef, *root)))
            foods.push_back(food);
    }
    // The largest come first because CanAdvance claims greedily: a dish with three elements should
    // be matched before loose pieces take its places.
    std::ranges::stable_sort(foods, std::greater(), [](const Food* food) { return food->ElementIds().size(); });
    return foods;
}

/// Strikes the food's elements from the list if it has them all.
bool Supplies(const Food& food, std::vector<int>& missing)
{
    // Works on a copy, so that a food which fits only in part leaves the list as it was. With 1,
    // 2, 2 missing, a food of 2 and 3 strikes one 2, fails at 3, and all three are still missing.
    // Duplicates are struck one by one.
    std::vector<int> rest = missing;
    for (const int element : food.ElementIds())
    {
        const auto found = std::ranges::find(rest, element);
        if (found == rest.end())
            return false;
        rest.erase(found);
    }
    missing = rest;
    return true;
}

// A supply has to be empty at the moment: a station that gives out the element but has something
// on it does not count, nor does a fishing rod that cannot work now.
bool HasSupply(const Player& chef, int element)
{
    return std::ranges::any_of(MoveableManager::Instance()->GetAllStation(),
                               [&](Station* station)
                               {
                                   const auto* const rod = As<StationFishingRod>(station);
                                   return station->ElementId() == element && !station->HasContent() &&
                                          (As<FoodSupply>(station) || (rod && rod->AbleWork())) &&
                                          IsWithinReach(chef, *station);
                               });
}

bool CanReach(const Player& chef, std::initializer_list<ContainerType> kinds)
{
    return std::ranges::any_of(kinds,
                               [&](ContainerType kind)
                               {
                                   return std::ranges::any_of(MoveableManager::Instance()->GetAllContainers(kind),
                                                              [&](AbstractContainer* one)
                                                              { return IsWithinReach(chef, *one); });
                               });
}

bool HasFreeTool(const Player& chef, CookingFoodAction action)
{
    // The cast relies on an action having the same number as the container type that performs it;
    // the two enums must be changed together.
    return std::ranges::any_of(MoveableManager::Instance()->GetAllContainers(static_cast<ContainerType>(action)),
                               [&](AbstractContainer* tool)
                               { return !tool->HasContent() && IsWithinReach(chef, *tool); });
}

/// Whether the chef could do the next step of an order at once.
bool CanAdvance(const Player& chef, const Order& order, std::vector<Food*>& foods)
{
    std::vector<int> missing(order.ElementIds().begin(), order.ElementIds().end());
    bool isInProgress = false;
    size_t parts = 0;
    bool isServed = false;
    // Claims finished parts for this order and removes them from the shared list, which also keeps
    // later orders from using them. For an order of 1, 2, 3 and foods {1, 2}, {2}, {3}, the first
    // and last are claimed, the loose 2 stays, and parts is 2.
    std::erase_if(foods,
                  [&](Food* food)
                  {
                      const bool isPart = Supplies(*food, missing);
                      isInProgress = isInProgress || (isPart && IsInProgress(chef, *food));
                      parts += isPart;
                      isServed = isServed || (isPart && As<UtensilPlate>(food->Parent()));
                      return isPart;
                  });
    // Nothing is missing any more. One part on a plate only has to be served; several parts, or
    // one without a plate, need a plate within reach. While a part is still in progress the chef
    // can but wait, which is no rest.
    if (missing.empty())
        return !isInProgress &&
               (parts == 1 && isServed ? CanReach(chef, {ContainerType::CustomerTable, ContainerType::LuckyCat})
                                       : CanReach(chef, {ContainerType::Plate}));

    for (size_t i = 0; i < order.ElementIds().size(); ++i)
    {
        // Strikes each lacking element once, so that duplicates are paired properly: for an order
        // of 5, 5 with one 5 missing, the first pass handles it and the second goes on. Element
        // and source ids are read by the same index.
        const auto lacking = std::ranges::find(missing, order.ElementIds()[i]);
        if (lacking == missing.end())
            continue;
        missing.erase(lacking);

        const int source = order.ElementSourceIds()[i];
        const auto action = [&](const Food& food)
        { return OrderManager::Instance()->GetFoodAction(food.ElementIds().front(), &order); };
        // Looks for a single ingredient that comes from the right source and still has an action
        // ahead of it for this order.
        const auto food = std::ranges::find_if(foods,
                                               [&](const Food* one)
                                               {
                                                   return one->ElementIds().size() == 1 &&
                                                          one->ElementDbs().front()->food_source() == source &&
                                                          action(*one) != CookingFoodAction::NoAction;
                                               });
        if (food == foods.end())
        {
            // With no such ingredient about, fetching one is the next step; if that is impossible,
            // another element may still offer work.
            if (HasSupply(chef, source))
                return true;
            continue;
        }
        // The reference is to the food itself and so outlives the erased list entry. The food is
        // claimed even if it is busy or lacks a free tool, so that no later element or order
        // counts it again.
        Food& next = **food;
        foods.erase(food);
        if (!IsInProgress(chef, next) && HasFreeTool(chef, action(next)))
            return true;
    }
    return false;
}

/// Whether an open order lacks something that the chef could do at once.
bool HasWork(const Player& chef)
{
    std::vector<Order*> orders;
    OrderManager::Instance()->GetLuckyCatOrders(orders);
    // Team orders matter only when there are no lucky cat orders.
    if (orders.empty())
        OrderManager::Instance()->GetOrders(chef.GetTeam(), orders);
    if (orders.empty())
        return false;
    std::vector<Food*> foods = FoodsOf(chef);
    // The orders share the list, so the earlier ones have first claim on the food. Special orders
    // are passed over and claim nothing.
    return std::ranges::any_of(orders, [&](const Order* order)
                               { return !order->Special() && CanAdvance(chef, *order, foods); });
}

bool IsAtWork(const Player& chef)
{
    return chef.AIComponent()->IsRobot() && chef.AIComponent()->AiEnable() && !chef.Failed() &&
           !chef.CheckInState(PlayerStateType::Death);
}

} // namespace

void RestWatch::Observe(const LocalBattle& battle)
{
    constexpr int Interval = 10;
    if (battle.Step() % Interval != 0)
        return;

    const auto chefs = MoveableManager::Instance()->GetAllPlayers();
    mChefs.resize(chefs.size());
    for (int seat = 0; seat < std::ssize(chefs); ++seat)
    {
        const Player& player = *chefs[seat];
        Chef& chef = mChefs[seat];
        const std::vector<int> hands = Cook::HandsOf(player);
        // Hands are compared with the previous look, but the place with where the rest began. Slow
        // drifting therefore adds up and ends the rest beyond 3 units, while treading to and fro
        // does not.
        const bool acts =
            player.OperationStation() || hands != chef.hands || FPVector::Distance(player.Position(), chef.place) > 3;
        chef.hands = hands;
        // Counts looks, not steps, and before the test for rest, so that busy looks enter the
        // share as well.
        mObserved += IsAtWork(player);
        if (acts || !IsAtWork(player) || !HasWork(player))
        {
            // Starts a new rest of 0 steps here, which is also what RestOf reports for a chef who
            // acts or has nothing to do.
            chef.rest = {.seat = seat, .begin = battle.Step()};
            chef.place = player.Position();
            continue;
        }

        chef.rest.steps = battle.Step() - chef.rest.begin;
        // Adds one look, the same unit as mObserved, once the rest exceeds five seconds.
        mRested += chef.rest.steps > Seconds(5);
        if (chef.rest.steps > mLongest.steps)
            mLongest = chef.rest;
    }
}

} // namespace brigade
