/*
 * Answers questions about foods by filtering the registry of all foods and then ranking or
 * reducing what is left. GetFoodList is the common first stage: it judges a food by its root
 * container, and the other searches add their own conditions to it. The remaining methods compare
 * foods by their elements, trace these back to raw sources, or ask the order manager what must be
 * done next. Nothing is kept between calls, so each result holds only for the moment.
 */
#include "battle/ai/queries/AiFood.h"

#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/queries/AiOrder.h"
#include "battle/ai/queries/AiStation.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationConvey.h"
#include "battle/orders/OrderManager.h"
#include "battle/types/KindTraits.h"
#include "core/InsertionSort.h"

#include <algorithm>

#include "element.pb.h"

namespace brigade
{

// Area, camp and reach are tested on the root, so a food on a plate is judged by whatever holds
// the plate. The filter's fill has no effect here.
PooledList<Food*> AiFood::GetFoodList(AbstractMoveable* player, const ContainerFilter& filter, StateFilter states)
{
    PooledList<Food*> foods;
    for (Food* const food : MoveableManager::Instance()->GetAllFood())
    {
        auto* const root = As<AbstractContainer>(food->GetRoot());
        if (!AiTool::CheckAreaType(player, root, filter.area) ||
            !AiTool::CheckCampState(player->GetTeam(), root->GetTeam(), filter.camp))
            continue;
        // A missing list skips this test, while an empty list counts 0 for each food and so
        // rejects it.
        if (states && std::ranges::count(*states, food->WorkingState()) == 0)
            continue;
        if ((filter.carried || !root->Is<Player>()) && AiTool::CheckReachable(player, root, filter.reach))
            foods.push_back(food);
    }
    return foods;
}

void AiFood::GetAllFood(AbstractMoveable* player, ContainerFilter filter, StateFilter states,
                        std::vector<int>& retArray)
{
    // The filter is a copy, so the caller's own setting stays as it was.
    filter.carried = false;
    PooledList<Food*> handedOver;
    PooledList<Food*> others;
    // Exchange tables are recognised by the food's direct parent here, not by its root. Only the
    // others are sorted by distance, the first group keeps the registry's order.
    for (Food* const food : GetFoodList(player, filter, states))
        (AiTool::CheckAreaType(player, food->Parent(), AI_AreaType::Exchange) ? handedOver : others).push_back(food);
    AiTool::SortByDistance(player, others);
    AiTool::CopyTo(handedOver, others, retArray);
}

PooledList<Food*> AiFood::GetFoodsOnHand(AbstractMoveable* player)
{
    const AiManager& ai = *AiManager::Instance();
    // A food in a chef's hands is decided by that chef alone. Otherwise containers that keep food
    // rule it out, and a conveyor does so unless it is one of the team's exchange tables.
    const auto isOutOfPlay = [&](Food* food)
    {
        if (const auto* const chef = As<Player>(food->GetRoot()))
            return ai.IsHangup(chef);
        if (KindTraits::Has(As<AbstractContainer>(food->GetRoot())->GetContainerType(), KindTraits::KeepsFood))
            return true;
        const auto* const convey = As<StationConvey>(food->GetRoot());
        return convey && !AiStation::IsExchangeConvey(ai.GetTeamExchangeTables(player->GetTeam()), convey);
    };
    auto foods = GetFoodList(player, {.camp = AI_CampType::Ally_Neutral});
    std::erase_if(foods, isOutOfPlay);
    return foods;
}

int AiFood::SortFoodByElementCountAscending(Food* a, Food* b)
{
    // With 2 and 5 elements the result is -3, so the first food goes before the second; equal
    // counts give 0.
    return a->GetFoodMaterialCount() - b->GetFoodMaterialCount();
}

int AiFood::SortFoodByElementCountDescending(Food* a, Food* b)
{
    return SortFoodByElementCountAscending(b, a);
}

void AiFood::SortFoodArrayByElementCountAscending(std::vector<int>& guids)
{
    const MoveableManager& registry = *MoveableManager::Instance();
    PooledList<Food*> foods;
    for (const int guid : guids)
    {
        // A guid is tried as a container first and as a food second. Guids that are neither, and
        // containers without food, vanish from the list.
        AbstractContainer* const container = registry.GetContainer(guid);
        if (Food* const food = container ? AiTool::GetFoodInContainer(container) : registry.Get<Food>(guid))
            foods.push_back(food);
    }
    InsertionSort(foods, [](Food* a, Food* b) { return SortFoodByElementCountAscending(a, b) < 0; });
    AiTool::CopyTo(foods, guids);
}

PooledList<int> AiFood::GetSources(Food* food)
{
    PooledList<int> sources;
    AddSourceList(food, sources);
    return sources;
}

void AiFood::AddSourceList(Food* food, std::vector<int>& list)
{
    if (food)
        AiTool::AddSourceIds(food->ElementDbs(), list);
}

bool AiFood::IsMadeOfOnly(const Food* food, int sourceId)
{
    // Two elements from the same source do not pass, since the count must be exactly one.
    return food && food->ElementDbs().size() == 1 && food->ElementDbs().front()->food_source() == sourceId;
}

PooledList<int> AiFood::GetElementList(Food* food)
{
    PooledList<int> elements;
    if (food)
        elements.assign(food->ElementIds().begin(), food->ElementIds().end());
    return elements;
}

int AiFood::GetFightForConveyFood(AbstractMoveable* player)
{
    // Without an empty, reachable table of the own team there is nowhere to put the catch, so 0 is
    // returned before any conveyor is searched.
    if (AiStation::GetTable(
            player, {.fill = AI_EmptyType::Empty, .reach = AI_ReachableType::Can, .camp = AI_CampType::Ally}) == 0)
        return 0;

    const auto conveys = AiStation::GetStationList(player, ContainerType::Convey,
                                                   {.fill = AI_EmptyType::Full, .camp = AI_CampType::Ally_Neutral});
    PooledList<Food*> foods;
    for (AbstractContainer* const convey : conveys)
    {
        Food* const food = AiTool::GetFoodInContainer(convey);
        // The conveyor must be own or neutral, but the food on it must belong to neither: the two
        // teams are checked separately.
        if (food && !AiTool::CheckCampState(player->GetTeam(), food->GetTeam(), AI_CampType::Ally_Neutral))
            foods.push_back(food);
    }
    return AiTool::FilterTarget(player, foods);
}

int AiFood::GetAReachableOverCookFood(AbstractMoveable* player)
{
    constexpr std::array StateRubbish{KitchenUtensilState::OverCooked};
    return AiTool::FilterTarget(
        player, GetFoodList(player, {.camp = AI_CampType::Ally_Neutral, .carried = false}, StateRubbish));
}

CookingFoodAction AiFood::GetFoodAction(Order* order, Food* food)
{
    if (!food || food->ElementIds().empty())
        return CookingFoodAction::NoAction;
    // Only the first element decides, so a food of several elements gets the action for its front
    // one.
    return OrderManager::Instance()->GetFoodAction(food->ElementIds().front(), order);
}

CookingFoodAction AiFood::GetFoodAction(AbstractMoveable* player, Food* food)
{
    return GetFoodAction(AiOrder::GetTargetOrder(player, food), food);
}

bool AiFood::IsForAnotherCut(AbstractMoveable* player, Food* food)
{
    // Raw food is ruled out before the target order is looked up.
    return food && !food->IsSourceFood() && GetFoodAction(player, food) == CookingFoodAction::Cut;
}

} // namespace brigade
