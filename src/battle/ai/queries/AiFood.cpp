#include "battle/ai/queries/AiFood.h"

#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/queries/AiOrder.h"
#include "battle/ai/queries/AiStation.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationConvey.h"
#include "battle/orders/OrderManager.h"
#include "core/InsertionSort.h"

#include <algorithm>

#include "element.pb.h"

namespace brigade
{

PooledList<Food*> AiFood::GetFoodList(AbstractMoveable* player, AI_AreaType areaType, AI_ReachableType reachable, AI_CampType campType, StateFilter states, bool containPlayer)
{
    PooledList<Food*> foods;
    for (Food* const food : MoveableManager::Instance()->GetAllFood())
    {
        auto* const root = As<AbstractContainer>(food->GetRoot());
        if (!AiTool::CheckAreaType(player, root, areaType) || !AiTool::CheckCampState(player->GetTeam(), root->GetTeam(), campType))
            continue;
        if (states && std::ranges::count(*states, food->WorkingState()) == 0)
            continue;
        if ((containPlayer || !root->Is<Player>()) && AiTool::CheckReachable(player, root, reachable))
            foods.push_back(food);
    }
    return foods;
}

void AiFood::GetAllFood(AbstractMoveable* player, AI_AreaType areaType, AI_ReachableType reachable, AI_CampType campType, StateFilter states, std::vector<int>& retArray)
{
    PooledList<Food*> handedOver;
    PooledList<Food*> others;
    for (Food* const food : GetFoodList(player, areaType, reachable, campType, states, false))
        (AiTool::CheckAreaType(player, food->Parent(), AI_AreaType::Exchange) ? handedOver : others).push_back(food);
    AiTool::SortByDistance(player, others);
    AiTool::CopyTo(handedOver, others, retArray);
}

PooledList<Food*> AiFood::GetFoodsOnHand(AbstractMoveable* player)
{
    const AiManager& ai = *AiManager::Instance();
    const auto isOutOfPlay = [&](Food* food)
    {
        if (const auto* const chef = As<Player>(food->GetRoot()))
            return ai.IsHangup(chef);
        const auto* const convey = As<StationConvey>(food->GetRoot());
        return convey && !AiStation::IsExchangeConvey(ai.GetTeamExchangeTables(player->GetTeam()), convey);
    };
    auto foods = GetFoodList(player, AI_AreaType::None, AI_ReachableType::None, AI_CampType::Ally_Neutral, std::nullopt, true);
    std::erase_if(foods, isOutOfPlay);
    return foods;
}

int AiFood::SortFoodByElementCountAscending(Food* a, Food* b)
{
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
    if (AiStation::GetTable(player, AI_EmptyType::Empty, AI_AreaType::None, AI_ReachableType::Can, AI_CampType::Ally) == 0)
        return 0;

    const auto conveys = AiStation::GetStationList(player, ContainerType::Convey, AI_EmptyType::Full, AI_AreaType::None, AI_ReachableType::None, AI_CampType::Ally_Neutral);
    PooledList<Food*> foods;
    for (AbstractContainer* const convey : conveys)
    {
        Food* const food = AiTool::GetFoodInContainer(convey);
        if (food && !AiTool::CheckCampState(player->GetTeam(), food->GetTeam(), AI_CampType::Ally_Neutral))
            foods.push_back(food);
    }
    return AiTool::FilterTarget(player, foods);
}

int AiFood::GetAReachableOverCookFood(AbstractMoveable* player)
{
    constexpr std::array StateRubbish{KitchenUtensilState::OverCooked};
    return AiTool::FilterTarget(player, GetFoodList(player, AI_AreaType::None, AI_ReachableType::None, AI_CampType::Ally_Neutral, StateRubbish, false));
}

CookingFoodAction AiFood::GetFoodAction(Order* order, Food* food)
{
    if (!food || food->ElementIds().empty())
        return CookingFoodAction::NoAction;
    return OrderManager::Instance()->GetFoodAction(food->ElementIds().front(), order);
}

CookingFoodAction AiFood::GetFoodAction(AbstractMoveable* player, Food* food)
{
    return GetFoodAction(AiOrder::GetTargetOrder(player, food), food);
}

} // namespace brigade
