/*
 * Ranks a team's orders and matches foods against them. GetOrderList yields the orders by
 * priority, and the searches walk it from the front, so its sequence decides which order a food is
 * meant for. Matching works on two levels: by raw sources, to learn whether a food can still serve
 * an order, and by element ids, to learn whether it already fits. Special orders take both lists
 * from the chef's own guess instead of the order's data. GetSourceFoodCurrentOrderNeeded combines
 * all this to choose the next raw element to fetch.
 */
#include "battle/ai/queries/AiOrder.h"

#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/decisions/PlayerAiComponent.h"
#include "battle/ai/queries/AiFood.h"
#include "battle/ai/queries/AiGuessOrderData.h"
#include "battle/ai/queries/AiStation.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "battle/stages/FightModeParts.h"
#include "battle/stages/LogicStageManager.h"
#include "core/InsertionSort.h"

#include <algorithm>

namespace brigade
{
namespace
{

/// Not stable, and the order in which it leaves ties is one that all clients must share.
template <class GoesBefore>
void ExchangeSort(std::vector<Order*>& orders, GoesBefore goesBefore)
{
    for (size_t i = 0; i < orders.size(); ++i)
    {
        for (size_t j = i + 1; j < orders.size(); ++j)
        {
            // Element counts 2, 2, 1 show how ties move: the 1 swaps with the first 2, which lands
            // behind the second. Another sorting method would leave them differently.
            if (goesBefore(*orders[j], *orders[i]))
                std::swap(orders[i], orders[j]);
        }
    }
}

bool RunsOutSooner(const Order& a, const Order& b)
{
    return AiOrder::TimeLeft(a) < AiOrder::TimeLeft(b);
}

bool HasFewerElements(const Order& a, const Order& b)
{
    return a.GetElementsCount() < b.GetElementsCount();
}

/// Also true for two gold orders, which therefore swap.
bool IsWorthMore(const Order& a, const Order& b)
{
    // Three gold orders A, B, C end up as C, B, A. As the test holds both ways for two gold
    // orders, it is no strict ordering and must not be given to std::sort.
    return a.Quality() == OrderQuality::Gold ||
           (a.Quality() == OrderQuality::Silver && b.Quality() == OrderQuality::Normal);
}

const AiGuessOrderData* GuessOf(const AbstractMoveable* player)
{
    const PlayerAiComponent* const component = PlayerAiComponent::Of(player);
    return component ? component->GuessOrderData() : nullptr;
}

Order* FirstOrderThatNeeds(AbstractMoveable* player, std::span<const int> sources)
{
    const auto orders = AiOrder::GetOrderList(player);
    // Only the leading orders that the chef may work on are tried, so null can also mean that an
    // order further down needs the sources. The count must not exceed the list's size.
    for (Order* const order : std::span(orders).first(AiTool::GetPlayerMaxProcessOrderCount(player, orders)))
    {
        if (AiOrder::IsOrderNeed(player, order, sources))
            return order;
    }
    return nullptr;
}

PooledList<int> SourcesOfBoth(Food* food, Food* secondFood)
{
    // Both foods go into one list, so a single order must need them together.
    auto sources = AiFood::GetSources(food);
    AiFood::AddSourceList(secondFood, sources);
    return sources;
}

/// How many of the order's elements the food lacks; none when it is no part of the dish.
std::optional<size_t> CountMissingElements(AbstractMoveable* player, Order* order, Food* food)
{
    if (!order || !food)
        return std::nullopt;
    const auto elements = AiOrder::GetElementList(player, order);
    // An order of 4 elements and a food with 3 of them give 1, and a complete dish gives 0. An
    // element foreign to the order gives no number at all, which callers must tell apart from 0.
    if (!AiTool::ContainAll(elements, food->ElementIds()))
        return std::nullopt;
    return elements.size() - food->ElementIds().size();
}

/// Whether each of the food's elements is in the order, or can still become one that is. A hidden order is a guess.
bool CanEndIn(AbstractMoveable* player, Order* order, const Food& food)
{
    if (order->Special())
        return true;
    const auto elements = AiOrder::GetElementList(player, order);
    return std::ranges::all_of(food.ElementIds(),
                               [&](int id)
                               {
                                   return std::ranges::count(elements, id) > 0 ||
                                          OrderManager::Instance()->GetFoodAction(id, order) !=
                                              CookingFoodAction::NoAction;
                               });
}

/// The raw element that the chef's team mate is on its way to, or 0.
int ElementFetchedByMate(const AbstractMoveable& player)
{
    AiManager& ai = *AiManager::Instance();
    const Player* const mate = ai.GetTeamMate(player.GetGuid());
    return mate ? ai.GetBlackBoard(player.GetTeam()).GetInt(AiBlackBoardKey::GetTakeSourceFoodKeyStr(mate->GetGuid()))
                : 0;
}

/// Strikes from `needed` what the foods supply, the last food first. A food that is used leaves the list.
void ClaimFoods(std::vector<int>& needed, std::vector<Food*>& foods)
{
    // Going backwards keeps the index valid, as erasing shifts only foods already visited. It
    // stops once nothing is needed, which leaves the remaining foods to later orders.
    for (size_t i = foods.size(); i-- > 0 && !needed.empty();)
    {
        if (AiTool::TrySubAll(needed, AiFood::GetSources(foods[i])))
            foods.erase(foods.begin() + i);
    }
}

} // namespace

PooledList<Order*> AiOrder::GetOrderList(AbstractMoveable* player)
{
    // If there are any lucky cat orders, they hide the team's normal ones entirely and are
    // returned unsorted.
    auto orders = GetLuckyCatOrders(player);
    if (orders.empty())
    {
        OrderManager::Instance()->GetOrders(player->GetTeam(), orders);
        SortOrder(orders, player->GetTeam());
    }
    return orders;
}

PooledList<Order*> AiOrder::GetLuckyCatOrders(AbstractMoveable* /*player*/)
{
    PooledList<Order*> orders;
    OrderManager::Instance()->GetLuckyCatOrders(orders);
    return orders;
}

void AiOrder::SortOrder(std::vector<Order*>& orders, Team team)
{
    const FightModeParts* const mode = FightModeParts::Find(LogicStageManager::Instance()->BattleMode());
    // A mode without a sorting function leaves the orders as the order manager gave them.
    if (mode && mode->sortOrders)
        mode->sortOrders(orders, team);
}

void AiOrder::SortByTimeLeft(std::vector<Order*>& orders, Team /*team*/)
{
    ExchangeSort(orders, RunsOutSooner);
}

void AiOrder::SortByElementCount(std::vector<Order*>& orders, Team /*team*/)
{
    ExchangeSort(orders, HasFewerElements);
}

void AiOrder::SortByQuality(std::vector<Order*>& orders, Team /*team*/)
{
    ExchangeSort(orders, IsWorthMore);
}

void AiOrder::SortOrderInGrab(std::vector<Order*>& orders, Team team)
{
    const auto unknown = [&](size_t index) { return orders[index]->UnKnowElementsCount(team); };
    const auto isKnown = [&](size_t index) { return orders[index]->Special() && unknown(index) == 0; };
    // Writing i + 1 on the left keeps an empty list from wrapping the unsigned size below zero.
    for (size_t i = 0; i + 1 < orders.size(); ++i)
    {
        if (isKnown(i))
            continue;

        // Each test sees what the one before has moved, so a known order may lose its place again at once.
        for (size_t j = i + 1; j < orders.size(); ++j)
        {
            // With i = 0 and j = 2, a, b, c becomes c, a, b: unlike a swap, this keeps the
            // sequence of those passed over. Afterwards index j names a different order.
            const auto moveToFront = [&]
            { std::rotate(orders.begin() + i, orders.begin() + j, orders.begin() + j + 1); };
            if (isKnown(j))
                moveToFront();
            if (!orders[i]->Special())
                continue;
            if (!orders[j]->Special())
                moveToFront();
            // Two hidden orders with 3 and 1 unknown elements change places, so the better known
            // one comes first.
            if (unknown(j) < unknown(i))
                moveToFront();
        }
    }
}

FP AiOrder::TimeLeft(const Order& order)
{
    return order.OrderWaitTime() - order.Time();
}

Order* AiOrder::GetTargetOrder(AbstractMoveable* player, Food* food)
{
    return food ? FirstOrderThatNeeds(player, AiFood::GetSources(food)) : nullptr;
}

Order* AiOrder::GetTargetOrder(AbstractMoveable* player, int foodGuid)
{
    return GetTargetOrder(player, MoveableManager::Instance()->Get<Food>(foodGuid));
}

Order* AiOrder::GetTargetOrder(AbstractMoveable* player, Food* food, Food* secondFood)
{
    return food && secondFood ? FirstOrderThatNeeds(player, SourcesOfBoth(food, secondFood)) : nullptr;
}

bool AiOrder::IsOrderFood(AbstractMoveable* player, Order* order, Food* food)
{
    // An empty optional equals no number, so a missing order, a missing food or a foreign element
    // gives false.
    return CountMissingElements(player, order, food) == 0U;
}

bool AiOrder::IsPartialOrderFood(AbstractMoveable* player, Order* order, Food* food)
{
    // An empty optional compares as less than any value, so a food that does not fit is not
    // partial either.
    return CountMissingElements(player, order, food) > 0U;
}

bool AiOrder::IsOrderNeed(AbstractMoveable* player, Order* order, std::span<const int> sources)
{
    // Sources are compared, not elements, so a raw food already counts for an order that wants it
    // processed. IsOrderFood is the stricter test.
    return order && AiTool::ContainAll(GetSources(player, order), sources);
}

bool AiOrder::IsOrderNeed(AbstractMoveable* player, Order* order, Food* food)
{
    return food && IsOrderNeed(player, order, AiFood::GetSources(food));
}

bool AiOrder::IsOrderNeed(AbstractMoveable* player, Order* order, Food* food, Food* secondFood)
{
    return food && secondFood && IsOrderNeed(player, order, SourcesOfBoth(food, secondFood));
}

bool AiOrder::IsOrderNeed(AbstractMoveable* player, Food* food)
{
    const auto orders = GetOrderList(player);
    // Unlike GetTargetOrder, this looks at the whole list, beyond the number of orders that the
    // chef may work on.
    return std::ranges::any_of(orders, [&](Order* order) { return IsOrderNeed(player, order, food); });
}

PooledList<int> AiOrder::GetSources(AbstractMoveable* player, Order* order)
{
    PooledList<int> sources;
    AddSources(player, order, sources);
    return sources;
}

void AiOrder::AddSources(AbstractMoveable* player, Order* order, std::vector<int>& list)
{
    if (!order)
        return;
    // A special order adds nothing when the chef has no guess, or when that guess is still empty.
    if (!order->Special())
        AiTool::AddSourceIds(order->GetDataElements(), list);
    else if (const AiGuessOrderData* const guess = GuessOf(player))
        guess->AddGuessSources(list);
}

PooledList<int> AiOrder::GetElementList(AbstractMoveable* player, Order* order)
{
    PooledList<int> elements;
    AddElementList(player, order, elements);
    return elements;
}

void AiOrder::AddElementList(AbstractMoveable* player, Order* order, std::vector<int>& list)
{
    if (!order)
        return;
    if (!order->Special())
        AiTool::AddIds(order->GetDataElements(), list);
    else if (const AiGuessOrderData* const guess = GuessOf(player))
        guess->AddGuessElements(list);
}

bool AiOrder::GetSourceFoodCurrentOrderNeeded(AbstractMoveable* player, int& elementId, int& orderId)
{
    // Both results are reset first, so they are 0 whenever the search fails.
    elementId = 0;
    orderId = 0;
    auto foods = AiFood::GetFoodsOnHand(player);
    // ClaimFoods reads the list from its end, so this ascending sort makes it use the foods with
    // the most elements first.
    InsertionSort(foods, [](Food* a, Food* b) { return AiFood::SortFoodByElementCountAscending(a, b) < 0; });
    const std::array fetchedByMate{ElementFetchedByMate(*player)};
    const auto orders = GetOrderList(player);

    // A boiled tomato passes for the sliced one that an order wants. Other orders get a robot going again; without any,
    // it looks closer once it has waited in vain.
    if (orders.size() == 1 && AiManager::Instance()->HasLongRested(player))
        std::erase_if(foods, [&](const Food* food) { return !CanEndIn(player, orders.front(), *food); });

    for (Order* const order : orders)
    {
        auto needed = GetSources(player, order);
        // The list of foods is shared by all rounds, so what an earlier order claims is gone for
        // later ones. If an order needs 1, 2 and 3, a food made of 1 and 2 is on hand and the mate
        // fetches 3, nothing is left and the next order has its turn.
        ClaimFoods(needed, foods);
        AiTool::SubAll(needed, fetchedByMate);
        for (const int id : needed)
        {
            // An element that no table offers is passed over, so the choice may fall on a later
            // element or a less urgent order.
            if (AiStation::GetATableWhichContainsSourceFood(player, id) > 0)
            {
                elementId = id;
                orderId = order->OrderId();
                return true;
            }
        }
    }
    return false;
}

} // namespace brigade
