/*
 * Finds stations, tools and ingredient sources for a computer chef. A question gathers containers
 * by type and filter, drops the unfit ones with a predicate, and lets AiTool pick one or sort them
 * by distance. Single picks come back as an int, with 0 for no match, so that fallbacks can be
 * chained. For cooking, the order and the food give an action, the action gives a container type,
 * and that type leads to the tool. No state is held here; orders and containers come from the
 * managers on each call.
 */
#include "battle/ai/queries/AiStation.h"

#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/queries/AiFood.h"
#include "battle/ai/queries/AiOrder.h"
#include "battle/ai/queries/AiUtensil.h"
#include "battle/engine/DbStageManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/kitchen/stations/StationChoppingBoard.h"
#include "battle/kitchen/stations/StationFishingRod.h"
#include "battle/kitchen/stations/StationHugeFood.h"
#include "battle/orders/OrderManager.h"
#include "core/InsertionSort.h"

#include <algorithm>
#include <functional>

namespace brigade
{
namespace
{

/// The own and neutral tools of a type that no chef carries.
PooledList<AbstractContainer*> UsableTools(AbstractMoveable* player, ContainerType type, AI_EmptyType emptiness)
{
    return AiTool::GetContainerList(player, type,
                                    {.fill = emptiness, .camp = AI_CampType::Ally_Neutral, .carried = false});
}

PooledList<AbstractContainer*> StationsOfTypeOrAll(AbstractMoveable* player, ContainerType type,
                                                   const ContainerFilter& filter)
{
    if (type == ContainerType::NoType)
        return AiStation::GetStationList(player, filter);
    return AiStation::GetStationList(player, type, filter);
}

// Takes the list by value, so a temporary or moved list is trimmed in place. The survivors keep
// their order, so a list sorted beforehand stays sorted.
template <class Predicate>
PooledList<AbstractContainer*> Keep(PooledList<AbstractContainer*> containers, Predicate predicate)
{
    std::erase_if(containers, std::not_fn(predicate));
    return containers;
}

int NearestThatYields(AbstractMoveable* player, ContainerType type, int elementId)
{
    const auto yieldsIt = [&](AbstractContainer* station) { return AiStation::WorkYields(station, elementId); };
    return AiTool::FilterTarget(player, Keep(AiStation::UsableStations(player, type), yieldsIt));
}

int ElementCountIn(AbstractContainer* container)
{
    const Food* const food = AiTool::GetFoodInContainer(container);
    return food ? food->GetFoodMaterialCount() : 0;
}

/// Nothing can be added to these while they work, so they take only whole dishes.
bool TakesOnlyWholeDishes(ContainerType tool)
{
    return KindTraits::Has(tool, KindTraits::CooksItself);
}

bool HasAllSourcesOf(AbstractMoveable* player, Order* order, Food* food)
{
    const auto needed = AiOrder::GetSources(player, order);
    const auto present = AiFood::GetSources(food);
    // The sizes must match because containment alone would accept a part: for an order of sources
    // 1, 2 and 3, a food of 1 and 2 is contained, but 3 and 2 differ, so it is not whole yet.
    return needed.size() == present.size() && AiTool::ContainAll(needed, present);
}

PooledList<AbstractContainer*> ToolsWhoseFoodItCanJoin(AbstractMoveable* player, ContainerType type, Food* food)
{
    auto tools = UsableTools(player, type, AI_EmptyType::Full);
    InsertionSort(tools, [](auto* a, auto* b) { return AiStation::SortContainerByFoodElementCount(a, b) < 0; });
    const auto canJoin = [&](AbstractContainer* tool)
    {
        // The foods must be able to mix at all, and one order within the chef's limit must need
        // both together; otherwise the mixture would serve no order.
        Food* const held = AiTool::GetFoodInContainer(tool);
        return AiTool::CanMix(held, food) && AiOrder::GetTargetOrder(player, food, held);
    };
    return Keep(std::move(tools), canJoin);
}

} // namespace

PooledList<AbstractContainer*> AiStation::GetStationList(AbstractMoveable* player, ContainerType stationType,
                                                         const ContainerFilter& filter)
{
    return AiTool::GetContainerList(player, stationType, filter);
}

PooledList<AbstractContainer*> AiStation::GetStationList(AbstractMoveable* player,
                                                         std::span<const ContainerType> stationTypes,
                                                         const ContainerFilter& filter)
{
    return AiTool::GetContainerList(player, stationTypes, filter);
}

PooledList<AbstractContainer*> AiStation::GetStationList(AbstractMoveable* player, const ContainerFilter& filter)
{
    // Only the two single camps drop the groups; Ally_Neutral, for one, keeps them in.
    const bool withGroups = filter.camp != AI_CampType::Ally && filter.camp != AI_CampType::Neutral;
    PooledList<AbstractContainer*> stations;
    for (Station* const station : MoveableManager::Instance()->GetAllStation())
    {
        if (withGroups || station->GetContainerType() != ContainerType::StationGroup)
            stations.push_back(station);
    }
    AiTool::FilterContainers(player, stations, filter);
    return stations;
}

PooledList<AbstractContainer*> AiStation::UsableStations(AbstractMoveable* player, ContainerType type,
                                                         AI_EmptyType emptiness)
{
    return GetStationList(player, type, {.fill = emptiness, .camp = AI_CampType::Ally_Neutral});
}

int AiStation::GetStation(AbstractMoveable* player, ContainerType stationType, const ContainerFilter& filter)
{
    return AiTool::FilterTarget(player, StationsOfTypeOrAll(player, stationType, filter), filter.reach);
}

void AiStation::GetStations(AbstractMoveable* player, ContainerType stationType, const ContainerFilter& filter,
                            std::vector<int>& retArray)
{
    auto stations = StationsOfTypeOrAll(player, stationType, filter);
    AiTool::SortByDistance(player, stations);
    AiTool::CopyTo(stations, retArray);
}

void AiStation::GetStations(AbstractMoveable* player, const ContainerFilter& filter, std::vector<int>& retArray)
{
    GetStations(player, ContainerType::NoType, filter, retArray);
}

int AiStation::GetTable(AbstractMoveable* player, const ContainerFilter& filter)
{
    return GetStation(player, ContainerType::Table, filter);
}

void AiStation::GetTables(AbstractMoveable* player, const ContainerFilter& filter, std::vector<int>& retArray)
{
    GetStations(player, ContainerType::Table, filter, retArray);
}

int AiStation::GetChoppingBoard(AbstractMoveable* player, const ContainerFilter& filter, bool workingState)
{
    auto boards = GetStationList(player, ContainerType::ChoppingBoard, filter);
    // Keeps the boards whose state equals workingState: true leaves those in use, false the idle
    // ones. There is no value for "either".
    std::erase_if(boards, [&](AbstractContainer* board) { return ChoppingBoardIsWorking(board) != workingState; });
    return AiTool::FilterTarget(player, boards, filter.reach);
}

void AiStation::GetChoppingBoards(AbstractMoveable* player, const ContainerFilter& filter, std::vector<int>& retArray)
{
    GetStations(player, ContainerType::ChoppingBoard, filter, retArray);
}

bool AiStation::ChoppingBoardIsWorking(AbstractContainer* container)
{
    return As<StationChoppingBoard>(container) && container->CheckWorking();
}

PooledList<AbstractContainer*> AiStation::GetCookingStationList(AbstractMoveable* player, AI_EmptyType bcEmpty,
                                                                std::span<const KitchenUtensilState> states,
                                                                std::span<const ContainerType> types)
{
    // The span may point to CookerAndUtensilTypes because that array is static and outlives the
    // call.
    if (types.empty())
        types = CookerAndUtensilTypes;
    return AiUtensil::GetUtensilList(player, states, types,
                                     {.fill = bcEmpty, .camp = AI_CampType::Ally_Neutral, .carried = false});
}

std::vector<int>& AiStation::GetCookingStations(AbstractMoveable* player, AI_EmptyType bcEmpty,
                                                std::span<const KitchenUtensilState> states,
                                                std::span<const ContainerType> types, std::vector<int>& retArray)
{
    auto cookers = GetCookingStationList(player, bcEmpty, states, types);
    AiTool::SortByDistance(player, cookers);
    AiTool::CopyTo(cookers, retArray);
    return retArray;
}

ContainerType AiStation::GetFoodActionContainerType(CookingFoodAction foodAction)
{
    // The cast works because an action that has a tool shares its number with that container type,
    // so both enums have to be kept in step. A number that belongs to no tool becomes NoType.
    const auto tool = static_cast<ContainerType>(foodAction);
    return KindTraits::Has(tool, KindTraits::AnyTool) ? tool : ContainerType::NoType;
}

CookingFoodAction AiStation::GetFoodAction(Order* order, Food* food)
{
    return AiFood::GetFoodAction(order, food);
}

CookingFoodAction AiStation::GetFoodAction(AbstractMoveable* player, Food* food)
{
    return AiFood::GetFoodAction(player, food);
}

// An empty tool is preferred here, unlike in GetFoodActionTool, which looks for a started one
// first.
int AiStation::GetElementActionTool(AbstractMoveable* player, int elementId, int orderId)
{
    Order* const order = OrderManager::Instance()->GetOrder(orderId, player->GetTeam());
    const CookingFoodAction action = OrderManager::Instance()->GetFoodAction(elementId, order);
    if (action == CookingFoodAction::NoAction)
        return 0;

    const ContainerType type = GetFoodActionContainerType(action);
    const int emptyTool = AiTool::FilterOne(player, UsableTools(player, type, AI_EmptyType::Empty));
    // Cutting ends here even without an empty board: an element is not added to food that already
    // lies on one.
    if (emptyTool != 0 || action == CookingFoodAction::Cut)
        return emptyTool;

    const auto canJoin = [&](AbstractContainer* tool)
    {
        Food* const held = AiTool::GetFoodInContainer(tool);
        if (!held)
            return false;
        // The element is not a food yet, so its id is added to a local list of the held sources. A
        // pan holding source 3 can take 5 if the order's sources are 3, 5 and 8, but not if they
        // are 3 and 8.
        auto sources = AiFood::GetSources(held);
        sources.push_back(elementId);
        return AiOrder::IsOrderNeed(player, order, sources);
    };
    return AiTool::FilterOne(player, Keep(UsableTools(player, type, AI_EmptyType::Full), canJoin));
}

int AiStation::GetFoodActionTool(AbstractMoveable* player, int foodGuid, int orderId)
{
    Food* const food = MoveableManager::Instance()->Get<Food>(foodGuid);
    // The food's parent is read further down, so a food that is not found or lies in no container
    // has to end here.
    if (!food || !food->Parent())
        return 0;

    Order* order = OrderManager::Instance()->GetOrder(orderId, player->GetTeam());
    // If orderId finds nothing, the first order within the chef's limit that needs the food takes
    // its place.
    if (!order)
        order = AiOrder::GetTargetOrder(player, food);
    const ContainerType type = GetFoodActionContainerType(GetFoodAction(order, food));
    // Nothing can be added to a tool that cooks by itself, so the food has to hold all the order's
    // sources first; other tools take a part as well. NoType is tested first, so the sources are
    // compared only when there is a tool.
    if (type == ContainerType::NoType || (TakesOnlyWholeDishes(type) && !HasAllSourcesOf(player, order, food)))
        return 0;

    // This comes before the test of the food's own container, so a food in one pan may still move
    // into another pan whose content it can join.
    if (const auto started = ToolsWhoseFoodItCanJoin(player, type, food); !started.empty())
        return AiTool::FilterOne(player, started);
    // A food already in the right kind of tool gains nothing from an empty one of the same kind.
    // Without this test a chef could carry it from pan to pan.
    if (food->Parent()->GetContainerType() == type)
        return 0;

    const auto takesIt = [&](AbstractContainer* tool) { return AiTool::CanMix(tool, food); };
    return AiTool::FilterOne(player, Keep(UsableTools(player, type, AI_EmptyType::Empty), takesIt));
}

bool AiStation::CheckIsFoodActionStation(AbstractMoveable* player, int foodGuid, int stationGuid, int orderId)
{
    const AbstractContainer* const station = MoveableManager::Instance()->GetContainer(stationGuid);
    if (!station || !AiTool::CheckCampState(player->GetTeam(), station->GetTeam(), AI_CampType::Ally_Neutral))
        return false;

    Order* const order = OrderManager::Instance()->GetOrder(orderId, player->GetTeam());
    // Unlike GetFoodActionTool, this does not fall back on a target order; the action is worked
    // out for just what orderId finds.
    const CookingFoodAction action = GetFoodAction(order, MoveableManager::Instance()->Get<Food>(foodGuid));
    return action != CookingFoodAction::NoAction && GetFoodActionContainerType(action) == station->GetContainerType();
}

bool AiStation::WaitsForKnife(AbstractMoveable* player, const AbstractContainer* station)
{
    const auto* const board = As<StationChoppingBoard>(station);
    return board && !board->CheckCanWork() &&
           GetFoodAction(player, As<Food>(board->GetTopContent())) == CookingFoodAction::Cut;
}

bool AiStation::WorkYields(const AbstractContainer* station, int elementId)
{
    // A rod is settled here either way: with another element, or while it is not ready, it gives
    // false and is not tried as a giant food.
    if (const auto* const rod = As<StationFishingRod>(station))
        return rod->ElementId() == elementId && rod->AbleWork();

    // The wanted element is what comes off, not what the giant food itself is: the giant's own
    // element must turn into it by cutting, and no other action counts.
    const auto* const giant = As<StationHugeFood>(station);
    return giant && giant->CurState() != StationHugeFood::HugeFoodState::NOTHING &&
           DbStageManager::Instance()->GetInvertElementTransformAction(giant->ElementId(), elementId) ==
               CookingFoodAction::Cut;
}

int AiStation::SortContainerByFoodElementCount(AbstractContainer* left, AbstractContainer* right)
{
    // Right minus left gives the descending order: 1 element on the left and 3 on the right make
    // 2, a positive result, so the left one goes behind.
    return ElementCountIn(right) - ElementCountIn(left);
}

// Kind goes before distance: a reachable box wins over a nearer rod, and a rod over a nearer giant
// food.
int AiStation::GetAFoodBoxWhichCanGetElement(AbstractMoveable* player, int elementId)
{
    PooledList<AbstractContainer*> boxes;
    for (const ContainerType type : {ContainerType::FoodBox, ContainerType::FoodBasket})
        MoveableManager::Instance()->GetFoodContainers(type, player->GetTeam(), elementId, boxes);
    std::erase_if(boxes, std::mem_fn(&AbstractContainer::HasContent));

    if (const int box = AiTool::FilterTarget(player, boxes))
        return box;
    if (const int rod = GetAStationFishingRogCanGetElement(player, elementId))
        return rod;
    return GetAStationHugeFoodCanGetElement(player, elementId);
}

int AiStation::GetAStationFishingRogCanGetElement(AbstractMoveable* player, int elementId)
{
    return NearestThatYields(player, ContainerType::FishingRod, elementId);
}

int AiStation::GetAStationHugeFoodCanGetElement(AbstractMoveable* player, int elementId)
{
    return NearestThatYields(player, ContainerType::HugeFood, elementId);
}

int AiStation::GetAFoodOnConvey(AbstractMoveable* player, int elementId)
{
    // The foods are collected, not their conveyors, so the result names the food itself.
    PooledList<Food*> foods;
    for (AbstractContainer* const convey : UsableStations(player, ContainerType::Convey, AI_EmptyType::Full))
    {
        if (Food* const food = AiTool::GetFoodInContainer(convey); AiFood::IsMadeOfOnly(food, elementId))
            foods.push_back(food);
    }
    return AiTool::FilterTarget(player, foods);
}

int AiStation::GetATableWhichContainsSourceFood(AbstractMoveable* player, int elementId)
{
    const auto conveys =
        GetStationList(player, ContainerType::Convey,
                       {.fill = AI_EmptyType::Full, .area = AI_AreaType::Normal, .camp = AI_CampType::Ally_Neutral});

    // Processed foods come first, and so win a tie with raw ones.
    PooledList<AbstractContainer*> targets;
    // Both calls add to one list and split it by raw or not, so no conveyor gets in twice.
    // Distance still decides first: a nearer raw food beats a processed one farther away.
    AddStationFood(targets, conveys, elementId, false);
    AddStationFood(targets, conveys, elementId, true);
    const int convey = AiTool::FilterTarget(player, targets);
    return convey != 0 ? convey : GetAFoodBoxWhichCanGetElement(player, elementId);
}

void AiStation::AddStationFood(std::vector<AbstractContainer*>& targetList,
                               std::span<AbstractContainer* const> stationList, int elementId, bool isSourceFood)
{
    for (AbstractContainer* const station : stationList)
    {
        Food* const food = AiTool::GetFoodInContainer(station);
        // The root must be the station itself, so food in a container that is carried or stands
        // inside something else is passed over.
        if (AiFood::IsMadeOfOnly(food, elementId) && food->GetRoot() == station && food->IsSourceFood() == isSourceFood)
            targetList.push_back(station);
    }
}

bool AiStation::IsExchangeConvey(std::span<AbstractContainer* const> teamExchangeTables,
                                 const AbstractContainer* convey)
{
    return std::ranges::count(teamExchangeTables, convey) > 0;
}

int AiStation::GetATableCanPutTargetFood(AbstractMoveable* player, int /*element*/)
{
    // Tables come first whatever the distance. A chopping board is taken only if no empty table
    // can be reached, which leaves the boards free for cutting.
    if (const int table =
            AiTool::FilterTarget(player, UsableStations(player, ContainerType::Table, AI_EmptyType::Empty)))
        return table;
    return AiTool::FilterTarget(player, UsableStations(player, ContainerType::ChoppingBoard, AI_EmptyType::Empty));
}

int AiStation::GetAChoppingBoardNeedCut(AbstractMoveable* player)
{
    const auto waitsForKnife = [&](AbstractContainer* board) { return WaitsForKnife(player, board); };
    // The Full filter leaves empty boards out before WaitsForKnife looks at the food on top.
    return AiTool::FilterTarget(
        player, Keep(UsableStations(player, ContainerType::ChoppingBoard, AI_EmptyType::Full), waitsForKnife));
}

} // namespace brigade
