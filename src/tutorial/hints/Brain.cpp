/*
 * Works out what a chef could do next for an order, from a snapshot taken in the constructor: the
 * unserved foods, their element ids and the ids the order wants. The queries compare the two id
 * lists, either as finished elements or reduced to their raw sources, and pick objects through
 * GetNearestObject. The lists are not refreshed afterwards, while containers are looked up anew in
 * each query.
 */
#include "tutorial/hints/Brain.h"

#include "battle/ai/queries/AiOrder.h"
#include "battle/ai/queries/AiTool.h"
#include "battle/engine/DbStageManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/kitchen/stations/StationFoodBox.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/orders/Order.h"
#include "config/DataManager.h"

#include <algorithm>
#include <functional>

#include "element.pb.h"

namespace brigade
{

namespace
{

bool HasId(const std::vector<int>& ids, int id)
{
    return std::ranges::find(ids, id) != ids.end();
}

/// The first id that is left when each present one has struck out one of the wanted; 0 for none.
int FirstMissing(std::vector<int> wanted, const std::vector<int>& present)
{
    // Each present id strikes out one wanted id at most, so duplicates count: of {5, 5, 7} with
    // {5} present, {5, 7} is left and the answer is 5.
    for (const int id : present)
        if (const auto found = std::ranges::find(wanted, id); found != wanted.end())
            wanted.erase(found);
    return wanted.empty() ? 0 : wanted.front();
}

std::vector<int> SourcesOf(std::vector<int> elements)
{
    std::ranges::transform(elements, elements.begin(), Brain::ConvertToSourceId);
    return elements;
}

/// Whether a knife makes one element out of another, or nothing has to.
bool CanBeCutInto(int id, int wanted)
{
    const DbStageManager& recipes = *DbStageManager::Instance();
    // Wrong recipes may form a cycle.
    for (size_t cuts = 0; id != wanted; ++cuts)
    {
        // Id 0 ends a chain of cuts. A chain longer than the number of elements must have repeated
        // one, so it is given up as a cycle.
        if (id == 0 || cuts > recipes.Elements().size())
            return false;
        id = recipes.GetNextElementId(id, CookingFoodAction::Cut);
    }
    return true;
}

bool NeedsNoCooker(const RES::PB_Element* element)
{
    // The element's source has to reach it by cuts alone; a source that is the element itself
    // passes with no cut.
    return CanBeCutInto(element->food_source(), element->id());
}

} // namespace

Brain::Brain(Player& player) : mPlayer(player)
{
    using enum ContainerType;
    for (const ContainerType type : {Plate, Player, Table, ChoppingBoard})
        GetStationsFood(type);
    // The order must be known before the ids are filtered below, because the filter asks what can
    // still be cut into one of its elements.
    GetCurrentOrder();

    // What a cooker has changed is no ingredient any more.
    const auto isIngredient = [&](int id)
    { return std::ranges::any_of(mOrderElements, [&](int wanted) { return CanBeCutInto(id, wanted); }); };
    // Without an order nothing counts as an ingredient and the list becomes empty. mAllFoods is
    // not filtered, so GetFoodToClear can still find food that the order has no use for.
    std::erase_if(mAllElements, std::not_fn(isIngredient));
}

void Brain::GetStationsFood(ContainerType type)
{
    for (AbstractContainer* const container : OwnContainers(type))
    {
        // Plates belong to no team, but whoever holds them does.
        Food* const food = AiTool::GetFoodInContainer(container);
        if (!food || IsServed(*food) ||
            !AiTool::CheckCampState(mPlayer.GetTeam(), food->GetRoot()->GetTeam(), AI_CampType::Ally_Neutral))
            continue;
        mAllFoods.push_back(food);
        mAllElements.insert(mAllElements.end(), food->ElementIds().begin(), food->ElementIds().end());
    }
}

void Brain::GetCurrentOrder()
{
    // The first order in the list that needs no cooker is taken. When there is none,
    // mOrderElements stays empty, and HasOrder, CanFinishOrder and CanComposeOrder are false.
    for (const Order* const order : AiOrder::GetOrderList(&mPlayer))
        if (std::ranges::all_of(order->GetDataElements(), NeedsNoCooker))
            return order->GetDataElementIds(mOrderElements);
}

bool Brain::IsServed(AbstractMoveable& object)
{
    return As<StationCustomer>(object.GetRoot()) != nullptr;
}

bool Brain::IsOnBoard(const AbstractMoveable& object)
{
    return object.Parent() && object.Parent()->GetContainerType() == ContainerType::ChoppingBoard;
}

std::vector<AbstractContainer*> Brain::OwnContainers(ContainerType type) const
{
    std::vector<AbstractContainer*> containers;
    MoveableManager::Instance()->GetContainers(type, mPlayer.GetTeam(), containers);
    return containers;
}

bool Brain::CanFinishOrder() const
{
    const std::vector<int> sources = SourcesOf(mAllElements);
    // An element without a known source converts to 0, which must not match another unknown one.
    // Only presence is checked here, not the number of pieces; GetFoodNeedTake counts them.
    return !mOrderElements.empty() &&
           std::ranges::all_of(SourcesOf(mOrderElements), [&](int id) { return id != 0 && HasId(sources, id); });
}

bool Brain::CanComposeOrder() const
{
    return !mOrderElements.empty() &&
           std::ranges::all_of(mOrderElements, [&](int id) { return HasId(mAllElements, id); });
}

int Brain::GetFoodNeedPlate() const
{
    const auto* const plate = As<UtensilPlate>(mPlayer.GetTopContent());
    if (!plate)
        return 0;
    const Food* const food = As<Food>(plate->GetTopContent());
    // An empty plate lacks everything, so the answer is then the order's first element. With 11
    // and 12 ordered and 11 on the plate, it is 12.
    return FirstMissing(mOrderElements, food ? food->ElementIds() : std::vector<int>());
}

int Brain::GetFoodNeedCut() const
{
    // The comparison is between finished elements, so a raw piece does not strike out its cut
    // form. Only the result is converted to the source to fetch.
    return ConvertToSourceId(FirstMissing(mOrderElements, mAllElements));
}

int Brain::GetFoodNeedTake() const
{
    // Both sides are reduced to sources first, so a piece counts whether it is cut or not. If two
    // ordered elements come from source 3 and one such piece exists, {3, 3} against {3} leaves 3.
    return FirstMissing(SourcesOf(mOrderElements), SourcesOf(mAllElements));
}

bool Brain::CanUseSource(int source) const
{
    return HasId(mOrderElements, source) || GetAStationEmpty(ContainerType::ChoppingBoard);
}

int Brain::ConvertToSourceId(int elementId)
{
    const auto* const element = DataManager::Instance()->Get<RES::PB_Element>(elementId, Missing::IsWarning);
    return element ? element->food_source() : 0;
}

// Squared distances suffice for comparing. They are measured to the candidate's root, and the
// condition is asked only of candidates nearer than the best so far. On a tie the earlier
// candidate stays.
template <class T, class Condition>
AbstractMoveable* Brain::GetNearestObject(const std::vector<T*>& candidates, Condition condition) const
{
    AbstractMoveable* nearest = nullptr;
    FP best = FP::MaxValue;
    for (T* const candidate : candidates)
    {
        const FP distance = (candidate->GetRoot()->Position() - mPlayer.Position()).SquareMagnitude();
        if (distance < best && condition(candidate))
        {
            best = distance;
            nearest = candidate;
        }
    }
    return nearest;
}

AbstractMoveable* Brain::GetFoodEntity(int elementId) const
{
    // The root is the outermost holder, so food on a plate that a chef carries is left out too.
    return GetNearestObject(mAllFoods, [&](Food* food)
                            { return HasId(food->ElementIds(), elementId) && !food->GetRoot()->Is<Player>(); });
}

AbstractMoveable* Brain::GetFoodToClear() const
{
    const auto isFree = [&](AbstractContainer* table)
    { return !table->HasContent() && AiTool::CheckReachable(&mPlayer, table, AI_ReachableType::Can); };
    // Clearing a board makes sense only when all are occupied and the food can be put down on an
    // empty table within reach.
    if (GetAStationEmpty(ContainerType::ChoppingBoard) ||
        std::ranges::none_of(OwnContainers(ContainerType::Table), isFree))
        return nullptr;

    // Food that the board can still work on is not finished and stays where it is.
    const auto isCut = [](const Food* food)
    { return IsOnBoard(*food) && !food->CanAction(ContainerType::ChoppingBoard); };
    // The food's first element alone decides whether the order wants it.
    const auto isUseless = [&](const Food* food)
    { return isCut(food) && !HasId(mOrderElements, food->ElementIds().front()); };
    AbstractMoveable* const useless = GetNearestObject(mAllFoods, isUseless);
    // If the order wants all the cut foods, the nearest one is still moved, since the board is
    // needed.
    return useless ? useless : GetNearestObject(mAllFoods, isCut);
}

AbstractMoveable* Brain::GetFoodBox(int source) const
{
    const auto supplies = [&](AbstractContainer* container)
    {
        const auto* const box = As<StationFoodBox>(container);
        return box && box->ElementId() == source;
    };
    const std::vector<AbstractContainer*> boxes = OwnContainers(ContainerType::FoodBox);
    // An occupied box is the second choice, even when it is nearer than a free one.
    AbstractMoveable* const free =
        GetNearestObject(boxes, [&](AbstractContainer* box) { return supplies(box) && !box->HasContent(); });
    return free ? free : GetNearestObject(boxes, supplies);
}

AbstractMoveable* Brain::GetAStation(ContainerType type) const
{
    return GetNearestObject(OwnContainers(type), [](const AbstractContainer*) { return true; });
}

AbstractMoveable* Brain::GetAStationEmpty(ContainerType type) const
{
    // CanUseSource and GetFoodToClear use the null answer as a test that no board is free.
    return GetNearestObject(OwnContainers(type), [](const AbstractContainer* each) { return !each->HasContent(); });
}

} // namespace brigade
