/*
 * Finds objects and numbers for the chefs' AI, with 0 as the answer when there is nothing to
 * return. The simple lookups turn one guid into another, while the searches for surplus food
 * compare what lies in the kitchen with what the orders need. Those on stations keep a tally:
 * GetAllOrderSources lists the needed sources, Claim strikes off what a food covers, and a food
 * that can no longer claim its share is surplus. The sequence of claims therefore decides which
 * food is given up. GetRandomEmptyTable also draws from the team's random stream.
 */
#include "battle/ai/decisions/Function.h"

#include "battle/ai/decisions/AiExtension.h"
#include "battle/ai/decisions/PlayerAiComponent.h"
#include "battle/ai/navigation/PolyPathFindingManager.h"
#include "battle/ai/navigation/PolyPathMath.h"
#include "battle/ai/queries/AiFood.h"
#include "battle/ai/queries/AiOrder.h"
#include "battle/ai/queries/AiPlate.h"
#include "battle/ai/queries/AiStation.h"
#include "battle/ai/queries/AiTool.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/RandomManager.h"
#include "battle/entities/food/Food.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/stages/AbstractStageMode.h"
#include "battle/stages/LogicStageManager.h"

#include <algorithm>

namespace brigade
{

namespace
{

// Both calls add to one list, so tables come before chopping boards. A random index into the
// result depends on that sequence.
PooledList<AbstractContainer*> EmptyWorkSurfaces(Team team)
{
    PooledList<AbstractContainer*> surfaces;
    MoveableManager::Instance()->GetContentContainers(ContainerType::Table, team, false, surfaces);
    MoveableManager::Instance()->GetContentContainers(ContainerType::ChoppingBoard, team, false, surfaces);
    return surfaces;
}

/// Whether walking to the table would get the chef out of somebody's way.
bool IsWorthWalkingTo(const Station& table, FPVector from, const std::vector<const PathPolygon*>& areas)
{
    // Corners and tables less than 2 units away are refused, since going there would hardly move
    // the chef; exactly 2 is far enough. The table must also lie inside at least one of the areas,
    // judged on the floor plane without height.
    if (LatticeManager::Instance()->IsCorner(table, from) || FPVector::Distance(table.Position(), from) < FP::Two)
        return false;
    return std::ranges::any_of(areas, [&](const PathPolygon* area)
                               { return PolyPathMath::insideOrthogon(area->GetPolyList(), table.Position().ToXZ()); });
}

/// The foods on top of the team's stations.
PooledList<Food*> FoodsOnStations(Team team)
{
    PooledList<Station*> stations;
    MoveableManager::Instance()->GetAllTeamStationList(team, stations);
    PooledList<Food*> foods;
    for (Station* station : stations)
    {
        // A station contributes at most one food, which may lie inside a plate or a cooker on it.
        // The result keeps the sequence of the stations, on which the backward walks below rely.
        if (Food* const food = AiTool::GetFoodInContainer(station))
            foods.push_back(food);
    }
    return foods;
}

bool IsPlated(const Food& food)
{
    // Only the direct holder counts; the station under the plate is not looked at.
    return As<UtensilPlate>(food.Parent()) != nullptr;
}

/// Strikes a food's sources off what the orders need, if they need all of them.
bool Claim(std::vector<int>& needed, Food* food)
{
    // It is all or nothing. With {1, 1, 2} needed, a food of {1, 2} leaves {1} and succeeds; a
    // second such food fails and leaves {1} untouched.
    return AiTool::TrySubAll(needed, AiFood::GetSources(food));
}

} // namespace

int Function::GetAEmptyStationCanPutTo(int player, AI_AreaType areaType, int itemGuid)
{
    static constexpr ContainerType stationTypes[] = {ContainerType::Table, ContainerType::Convey};

    AbstractMoveable* const chef = AiExtension::GetMoveable(player);
    AbstractMoveable* const item = AiExtension::GetMoveable(itemGuid);
    if (!chef || !item)
        return 0;

    PooledList<AbstractContainer*> stations = AiStation::GetStationList(
        chef, stationTypes,
        {.fill = AI_EmptyType::Empty, .area = areaType, .reach = AI_ReachableType::Can, .camp = AI_CampType::Ally});
    // The filters above choose stations by place and emptiness alone; whether a station takes this
    // particular item must be asked one by one.
    std::erase_if(stations, [&](AbstractContainer* station) { return !station->CanPut(item, player); });
    return AiTool::FilterOne(chef, stations);
}

int Function::GetDistanceXz(int entityA, int entityB)
{
    AbstractMoveable* const a = AiExtension::GetMoveable(entityA);
    AbstractMoveable* const b = AiExtension::GetMoveable(entityB);
    if (!a || !b)
        return 0;

    // Outermost holders are compared, so two items on the same station are 0 apart. A missing
    // object gives 0 as well, so callers that must tell the two apart have to test the guids
    // first.
    FPVector difference = b->GetRoot()->Position() - a->GetRoot()->Position();
    difference.Y = 0;
    return difference.Magnitude().AsInt();
}

int Function::GetFoodFromTargetTableBySourceFoodId(int table, int element)
{
    const AbstractContainer* const container = MoveableManager::Instance()->GetContainer(table);
    if (!container)
        return 0;

    // The first match in content order wins; a mixed food that merely includes the element does
    // not match.
    for (AbstractMoveable* content : container->GetContents())
    {
        if (AiFood::IsMadeOfOnly(As<Food>(content), element))
            return content->GetGuid();
    }
    return 0;
}

int Function::GetIdleTime(AbstractMoveable* player, IdleType idleType)
{
    const PlayerAiComponent* const robot = PlayerAiComponent::Of(player);
    // This is the duration from the same record whose probability CheckPlayerNeedIdle draws
    // against, so both must be asked with the same idle type.
    return robot ? robot->GetIdleProbability(idleType).milliSeconds : 0;
}

int Function::GetParent(int guid)
{
    const AbstractMoveable* const object = AiExtension::GetMoveable(guid);
    return object ? AiExtension::GuidOf(object->Parent()) : 0;
}

int Function::GetRoot(int guid)
{
    AbstractMoveable* const object = AiExtension::GetMoveable(guid);
    return object ? object->GetRoot()->GetGuid() : 0;
}

int Function::GetTopContent(int guid)
{
    const AbstractContainer* const container = MoveableManager::Instance()->GetContainer(guid);
    return container ? AiExtension::GuidOf(container->GetTopContent()) : 0;
}

int Function::GetStageElapsedTime()
{
    const AbstractStageMode* const mode = LogicStageManager::Instance()->RaceMode();
    return mode ? mode->ElapsedTime() : 0;
}

int Function::GetRandomEmptyTable(AbstractMoveable* player)
{
    EvolutionManager::LogTrack(TraceId::AiGetRandomEmptyTable);
    if (!player)
        return 0;

    PooledList<const PathPolygon*> areas;
    PolyPathFindingManager::Instance()->GetTablePoly(player, areas);
    if (areas.empty())
        return 0;

    PooledList<AbstractContainer*> tables = EmptyWorkSurfaces(player->GetTeam());
    std::erase_if(tables, [&](AbstractContainer* table)
                  { return !IsWorthWalkingTo(static_cast<Station&>(*table), player->Position(), areas); });
    // If the filter leaves nothing, the list is built afresh and any empty surface will do, even a
    // near one or a corner.
    if (tables.empty())
        tables = EmptyWorkSurfaces(player->GetTeam());
    if (tables.empty())
        return 0;
    // The upper bound is exclusive, as the result is used as an index, so the list must not be
    // empty here. The earlier returns take no number from the team's stream.
    return tables[RandomManager::Instance()->Range(0, static_cast<int>(tables.size()), player->GetTeam())]->GetGuid();
}

void Function::GetUselessFood(AbstractMoveable* player, std::vector<int>& retArray)
{
    // The caller's array is emptied before any return, so results of an earlier call cannot
    // remain.
    retArray.clear();
    if (!player)
        return;

    AiTool::CopyTo(AiFood::GetFoodsOnHand(player), retArray);
    AiFood::SortFoodArrayByElementCountAscending(retArray);
    if (retArray.empty())
        return;

    // Each order claims the most advanced food that it can use.
    for (Order* order : AiOrder::GetOrderList(player))
    {
        // A food is of use to an order if it completes it or can still grow into it.
        const auto usable = [&](int guid)
        {
            Food* const food = AiExtension::Get<Food>(guid);
            return AiOrder::IsOrderFood(player, order, food) || AiOrder::IsPartialOrderFood(player, order, food);
        };
        // The array runs from few elements to many, so searching from the back finds the most
        // advanced food. With tomato and tomato with lettuce on hand, and one order for tomato,
        // lettuce and bread, the second is claimed and the plain tomato remains as useless.
        const auto claimed = std::find_if(retArray.rbegin(), retArray.rend(), usable);
        if (claimed != retArray.rend())
            retArray.erase(std::prev(claimed.base()));
    }
}

int Function::GetUselessPlate(AbstractMoveable* player)
{
    if (!player)
        return 0;

    // Only filled plates that the chef can reach and that nobody carries are considered. The first
    // whose food no order needs is returned, even if others qualify.
    for (AbstractContainer* plate : AiPlate::GetPlateList(player, AI_PlateType::None,
                                                          {.fill = AI_EmptyType::Full,
                                                          .reach = AI_ReachableType::Can,
                                                          .camp = AI_CampType::Ally_Neutral,
                                                          .carried = false}))
    {
        Food* const food = AiTool::GetFoodInContainer(plate);
        if (food && !AiOrder::IsOrderNeed(player, food))
            return plate->GetGuid();
    }
    return 0;
}

int Function::GetUselessFoodInPlate(AbstractMoveable* player)
{
    // A plate whose food no order needs is the clearest case and ends the search. A missing chef
    // also leaves here, with 0.
    if (const int plate = GetUselessPlate(player); plate > 0 || !player)
        return plate;

    // The foods that lie on no plate are counted first.
    const PooledList<Food*> foods = FoodsOnStations(player->GetTeam());
    PooledList<int> needed = GetAllOrderSources(player);
    for (Food* food : foods)
    {
        if (!IsPlated(*food) && AiOrder::IsOrderNeed(player, food))
            Claim(needed, food);
    }
    // The plated foods share what the loose ones left over. With one tomato still needed and two
    // plates of tomato, the later station's plate claims it and the earlier one is returned. Food
    // that no order needs is returned without touching the tally. Unlike the first search, this
    // one does not ask whether the chef can reach the plate.
    for (auto food = foods.rbegin(); food != foods.rend(); ++food)
    {
        if (IsPlated(**food) && !(AiOrder::IsOrderNeed(player, *food) && Claim(needed, *food)))
            return (*food)->Parent()->GetGuid();
    }
    return 0;
}

int Function::GetUselessFoodOnStation(AbstractMoveable* player)
{
    if (!player)
        return 0;

    // Here the plated foods are counted first.
    PooledList<int> needed = GetAllOrderSources(player);
    PooledList<Food*> loose;
    for (Food* food : FoodsOnStations(player->GetTeam()))
    {
        // Food directly on a station is set aside until the loop ends, so that all needed plated
        // foods have claimed first, wherever they stand. One that no order needs is returned at
        // once. Food in a cooker belongs to neither group and does not change the tally.
        if (food->Parent()->Is<Station>())
        {
            if (!AiOrder::IsOrderNeed(player, food))
                return food->Parent()->GetGuid();
            loose.push_back(food);
        }
        else if (IsPlated(*food) && AiOrder::IsOrderNeed(player, food))
            Claim(needed, food);
    }
    for (auto food = loose.rbegin(); food != loose.rend(); ++food)
    {
        // Whatever the plates already cover cannot be claimed again, so the first loose food that
        // fails is surplus. The result is the guid of its station, not of the food.
        if (!Claim(needed, *food))
            return (*food)->GetRoot()->GetGuid();
    }
    return 0;
}

PooledList<int> Function::GetAllOrderSources(AbstractMoveable* player)
{
    PooledList<int> sources;
    // The sources of all orders go into one list, which the callers use up as a tally; each call
    // builds a new one, so claims do not carry over.
    for (Order* order : AiOrder::GetOrderList(player))
        AiOrder::AddSources(player, order, sources);
    return sources;
}

} // namespace brigade
