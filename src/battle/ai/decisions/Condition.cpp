/*
 * Answers questions about the kitchen for the chefs' AI: guids are resolved to live objects, and a
 * failed lookup ends in false before the object is used. The rules about stations, plates and
 * orders come from the query classes, and the tests here combine their answers. The central path
 * is CheckCanPutTo, which asks both objects, then CheckCanMakeExcessFood, then CheckElementCanMix;
 * the serving tests share ReadyFood and depend on the sequence of the order list. Nothing is
 * stored here, but CheckPlayerNeedIdle sets a flag on the chef's AI component and draws a random
 * number, so asking it twice is not the same as asking once.
 */
#include "battle/ai/decisions/Condition.h"

#include "battle/ai/decisions/AiExtension.h"
#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/decisions/PlayerAiComponent.h"
#include "battle/ai/navigation/NavigateComponent.h"
#include "battle/ai/navigation/Physics.h"
#include "battle/ai/queries/AiFood.h"
#include "battle/ai/queries/AiOrder.h"
#include "battle/ai/queries/AiPlate.h"
#include "battle/ai/queries/AiStation.h"
#include "battle/ai/queries/AiTool.h"
#include "battle/ai/queries/AiUtensil.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/RandomManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationChoppingBoard.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/kitchen/stations/StationFoodBox.h"
#include "battle/kitchen/stations/StationSlotMachine.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "battle/ports/ILuaSkillManager.h"
#include "battle/ports/IMissile.h"
#include "battle/properties/PropertyData.h"
#include "battle/stages/LogicStageManager.h"
#include "config/DataManager.h"
#include "core/InsertionSort.h"
#include "fixedpoint/FPLineSegment.h"

#include <algorithm>

#include "battle_mode_info.pb.h"
#include "battleinfo.pb.h"

namespace brigade
{

namespace
{

// Membership by ==, for arrays, spans and pooled lists alike; an empty list contains nothing and
// gives false.
template <class List, class Value>
bool Lists(const List& list, const Value& value)
{
    return std::ranges::count(list, value) > 0;
}

// The order-time tests share this guard: with no chef, or with an empty order list, the answer is
// false and the predicate is not called.
template <class Predicate>
bool AnyOrder(AbstractMoveable* player, const Predicate& holds)
{
    return player && std::ranges::any_of(AiOrder::GetOrderList(player), holds);
}

/// The food of a guid, unless it is half cooked or burnt.
Food* ReadyFood(int guid)
{
    using enum KitchenUtensilState;
    // A guid that belongs to something other than a food gives null here, so callers need just one
    // null test for both a wrong guid and a food in an unfit state.
    Food* const food = AiExtension::Get<Food>(guid);
    return food && Lists(std::array{Idle, Complete, Warning}, food->WorkingState()) ? food : nullptr;
}

/// The mixed foods on the team's stations, the largest first, apart from a food and the container that it is meant for.
PooledList<Food*> OtherDishes(Team team, AbstractContainer& container, const Food& food)
{
    PooledList<Station*> stations;
    MoveableManager::Instance()->GetAllTeamStationList(team, stations);

    PooledList<Food*> dishes;
    for (Station* station : stations)
    {
        // The station that holds the container, or is the outermost holder of it, is skipped: its
        // food is the one about to be changed, so it must not also count as a separate dish.
        if (station == container.Parent() || station == container.GetRoot())
            continue;
        Food* const dish = AiTool::GetFoodInContainer(station);
        // A food of exactly one element is an ingredient rather than a dish under way. The added
        // food is left out by address, since it may itself lie on one of these stations.
        if (dish && dish != &food && dish->ElementDbs().size() != 1)
            dishes.push_back(dish);
    }
    // The caller searches this list from the back to find the smallest usable dish, so the
    // descending sequence is part of the contract.
    InsertionSort(dishes, [](Food* a, Food* b) { return a->ElementDbs().size() > b->ElementDbs().size(); });
    return dishes;
}

/// Whether nothing that passes the test, and that nobody carries, stands close to the straight line from the chef to a
/// target.
template <class Predicate>
bool IsLineClear(AbstractMoveable* player, int targetGuid, const Predicate& isObstacle)
{
    AbstractMoveable* const target = AiExtension::GetMoveable(targetGuid);
    if (!player || !target)
        return false;

    // The line ends at the target's outermost holder, because that is where the chef has to go
    // when the target lies in or on something else.
    const FPLineSegment line(player->Position(), target->GetRoot()->Position());
    return !std::ranges::any_of(MoveableManager::Instance()->GetAllMoveables(),
                                [&](AbstractMoveable* object)
                                {
                                    // Objects are placed by their outermost holder too, and those
                                    // held by a chef are left out, since they move along with that
                                    // chef. The limit is strict: an object exactly half a unit
                                    // from the line does not block it.
                                    const AbstractMoveable* const root = object->GetRoot();
                                    return isObstacle(*object) && !root->Is<Player>() &&
                                           line.Distance(root->Position()) < FP::Half;
                                });
}

} // namespace

void Condition::Clear()
{
    EvolutionManager::LogTrack(TraceId::AiConditionClear);
}

bool Condition::CheckTargetExist(int target)
{
    // The trace comes before the lookup, so a call leaves its record in the state hash even when
    // the answer is false. The other traced tests keep to the same order, ahead of their early
    // returns.
    EvolutionManager::LogTrack(TraceId::AiCheckTargetExist, target);
    return AiExtension::GetMoveable(target) != nullptr;
}

bool Condition::CheckTargetTypeIs(int guid, EntityType type)
{
    // Foods are answered first and do not reach the container comparison. For containers the
    // entity type is cast to a container type, so the two enums must keep equal numbers for the
    // same kind; renumbering one of them alone would break this test.
    if (AiExtension::Get<Food>(guid))
        return type == EntityType::Food;
    const auto* const container = AiExtension::Get<AbstractContainer>(guid);
    return container && container->GetContainerType() == static_cast<ContainerType>(type);
}

bool Condition::CheckTargetIsUtensil(int guid)
{
    // A plate is a Utensil by class as well, so it has to be excluded explicitly.
    return AiExtension::Get<Utensil>(guid) && !AiExtension::Get<UtensilPlate>(guid);
}

bool Condition::CheckTargetCooksItself(int guid)
{
    const auto* const container = AiExtension::Get<AbstractContainer>(guid);
    return container && KindTraits::Has(container->GetContainerType(), KindTraits::CooksItself);
}

bool Condition::CheckTargetPlateTypeIs(int guid, AI_PlateType type)
{
    auto* const plate = AiExtension::Get<UtensilPlate>(guid);
    return plate && AiPlate::CheckPlateState(plate, type);
}

bool Condition::CheckTargetIsRobot(AbstractMoveable* target)
{
    const PlayerAiComponent* const component = PlayerAiComponent::Of(target);
    return component && component->IsRobot();
}

bool Condition::CheckTargetContainerIsEmpty(int container)
{
    // False covers an unknown guid as well as a filled container, so a negated answer does not
    // prove that there is content.
    const AbstractContainer* const found = MoveableManager::Instance()->GetContainer(container);
    return found && !found->HasContent();
}

bool Condition::CheckRootType(int guid, ContainerType type)
{
    // Even with NoType the root must be found and be a container; the wildcard drops just the
    // comparison of types.
    const auto* const root = AiExtension::RootOf<AbstractContainer>(guid);
    return root && (type == ContainerType::NoType || type == root->GetContainerType());
}

bool Condition::CheckAreaType(AbstractMoveable* player, int target, AI_AreaType area)
{
    // The area is judged for the outermost holder, so an item on a table shares the answer of that
    // table.
    auto* const root = AiExtension::RootOf<AbstractContainer>(target);
    return player && root && AiTool::CheckAreaType(player, root, area);
}

bool Condition::CheckIsInSameWorkArea(AbstractMoveable* player, int target)
{
    EvolutionManager::LogTrack(TraceId::AiCheckSameWorkArea, target);
    AbstractContainer* const container = MoveableManager::Instance()->GetContainer(target);
    // The target's work areas are those of the floor cell under its outermost holder, not of the
    // item itself.
    const Grid* const cell = container ? AiExtension::CellAt(container->GetRoot()->Position()) : nullptr;
    const PlayerAiComponent* const robot = PlayerAiComponent::Of(player);
    if (!cell || !robot)
        return false;

    // The masks pass when one contains the other. Target 011 and chef 001 share 001, which is the
    // chef's whole mask, so the answer is true. Target 011 and chef 110 share 010, which equals
    // neither, so the chef passes just when its restrictions are lifted. A mask of 0 on either
    // side passes too, because the shared part is then 0 as well.
    const int shared = cell->WorkAreaMask() & robot->CurrentWorkArea();
    return shared == cell->WorkAreaMask() || shared == robot->CurrentWorkArea() ||
           AiManager::Instance()->IsmRemovePlayerRestrictions(player);
}

bool Condition::CheckCanReachTarget(AbstractMoveable* player, int target)
{
    EvolutionManager::LogTrack(TraceId::AiCheckCanReachTarget, target);
    return AiManager::Instance()->CheckCanReach(player, AiExtension::RootOf<Station>(target));
}

bool Condition::CheckCanReachTargetContainer(AbstractMoveable* player, ContainerType type)
{
    EvolutionManager::LogTrack(TraceId::AiCheckCanReachContainer, type);
    // The query returns the guid of a station, and a value above 0 means that one was found.
    // Neutral stations count along with the team's own.
    return player &&
           AiStation::GetStation(player, type, {.reach = AI_ReachableType::Can, .camp = AI_CampType::Ally_Neutral}) > 0;
}

bool Condition::CheckWorkingStateIs(int target, KitchenUtensilState state)
{
    const AbstractMoveable* const object = AiExtension::GetMoveable(target);
    // Only the question about Working is redirected to the board's own check. Any other state of a
    // board is compared with its stored state, as for other objects.
    if (const auto* const board = As<StationChoppingBoard>(object); board && state == KitchenUtensilState::Working)
        return board->CheckCanWork();
    return object && object->WorkingState() == state;
}

bool Condition::CheckUtensilOnCookerStation(AbstractMoveable* /*player*/, int cooker)
{
    const AbstractContainer* const container = MoveableManager::Instance()->GetContainer(cooker);
    if (!container)
        return false;
    // This comes before the station test because such a cooker is itself the place where it cooks
    // and needs no matching station below it.
    if (KindTraits::Has(container->GetContainerType(), KindTraits::CooksItself))
        return true;

    // A utensil must rest on a station whose type is listed for that kind of utensil. While its
    // outermost holder is not a station, for instance when a chef carries it, the answer is false.
    const Station* const station = AiExtension::RootOf<Station>(cooker);
    return station && container->Is<Utensil>() &&
           Lists(AiUtensil::GetUtensilStationTypeList(container->GetContainerType()), station->GetContainerType());
}

bool Condition::CheckPointValid(FPVector point)
{
    // The zero vector stands for "no point set", so the exact origin is refused even if the floor
    // there is walkable.
    return point != FPVector::Zero && AiExtension::IsWalkable(AiExtension::CellAtFloorOf(point));
}

bool Condition::CheckIsSourceFood(int food)
{
    const Food* const found = AiExtension::Get<Food>(food);
    return found && found->IsSourceFood();
}

bool Condition::CheckFoodElementGroup(int food, ElementGroup group)
{
    // The first test has already proved that the guid is a food, which is why the second lookup is
    // dereferenced without a check. Keep the two in this order.
    return CheckIsSourceFood(food) && AiExtension::Get<Food>(food)->GetSourceFoodGroup() == group;
}

bool Condition::CheckFoodNeedCut(AbstractMoveable* /*player*/, int food)
{
    // The empty test guards front(). The first element alone decides which actions are looked up,
    // so this suits a food of one element rather than a mixed dish.
    const Food* const found = AiExtension::Get<Food>(food);
    return found && !found->IsSourceFood() && !found->ElementIds().empty() &&
           Lists(OrderManager::Instance()->GetFoodAction(found->ElementIds().front()), CookingFoodAction::Cut);
}

bool Condition::CheckChoppingBoardNeedCut(AbstractMoveable* player, int board)
{
    return player && AiStation::WaitsForKnife(player, MoveableManager::Instance()->GetContainer(board));
}

bool Condition::CheckElementIsNeededByOrder(AbstractMoveable* player, int food)
{
    Food* const found = AiExtension::Get<Food>(food);
    return player && found && AiOrder::IsOrderNeed(player, found);
}

bool Condition::CheckFoodCanServe(AbstractMoveable* player, int food)
{
    Food* const dish = ReadyFood(food);
    if (!player || !dish)
        return false;

    // The list is walked in order and the first match of either kind decides. Take a dish of
    // tomato: if an order for tomato and lettuce comes before one for tomato, the dish is held
    // back and the answer is false; with the two orders swapped it is true. Testing for a partial
    // match first makes growing win over serving within one order as well.
    for (Order* order : AiOrder::GetOrderList(player))
    {
        if (AiOrder::IsPartialOrderFood(player, order, dish))
            return false;
        if (AiOrder::IsOrderFood(player, order, dish))
            return true;
    }
    return false;
}

bool Condition::CheckFoodIsLuckCatOrderFood(AbstractMoveable* player, int food)
{
    // Unlike CheckFoodCanServe, this does not hold a dish back for an order that it could still
    // grow into; one completed lucky cat order is enough.
    Food* const dish = ReadyFood(food);
    return player && dish &&
           std::ranges::any_of(AiOrder::GetLuckyCatOrders(player),
                               [&](Order* it) { return AiOrder::IsOrderFood(player, it, dish); });
}

bool Condition::CheckFoodOrderIsPrincessOrder(AbstractMoveable* player, int food)
{
    EvolutionManager::LogTrack(TraceId::AiCheckPrincessOrder, food);
    Food* const dish = ReadyFood(food);
    if (!player || !dish)
        return false;

    for (Order* order : AiOrder::GetOrderList(player))
    {
        // The first order that the dish completes settles the answer, even when that is false. A
        // later princess order for the same dish is not considered, and an order without data
        // counts as not favoured.
        if (AiOrder::IsOrderFood(player, order, dish))
            return order->Data() && order->Data()->ExistState(PRINCESS_ORDER);
    }
    return false;
}

bool Condition::CheckCanTakeASourceFoodFromTarget(int target, int element)
{
    AbstractContainer* const container = MoveableManager::Instance()->GetContainer(target);
    if (!container)
        return false;

    // The tests run from what lies there now to what could come out. Food that is present decides
    // alone, so a supply of the right element that is covered by another food gives false. Without
    // food, a supply answers by its element, and other containers by what work at them yields.
    if (const Food* const food = AiTool::GetFoodInContainer(container))
        return food->IsSourceFood() && food->ElementIds().front() == element;
    if (const auto* const supply = As<FoodSupply>(container))
        return supply->ElementId() == element;
    return AiStation::WorkYields(container, element);
}

bool Condition::CheckElementCanMix(AbstractMoveable* player, int food, int secondFood)
{
    Food* const first = AiExtension::Get<Food>(food);
    Food* const second = AiExtension::Get<Food>(secondFood);
    // Two conditions are joined here: the outermost holders of both foods must allow the mix, and
    // one order must have a use for both foods together. A food whose outermost holder is not a
    // container fails the first.
    return player && first && second &&
           AiTool::CanMix(As<AbstractContainer>(first->GetRoot()), As<AbstractContainer>(second->GetRoot())) &&
           AiOrder::GetTargetOrder(player, first, second);
}

bool Condition::CheckCanMakeExcessFood(AbstractMoveable* player, int container, int food)
{
    Food* const added = AiExtension::Get<Food>(food);
    AbstractContainer* const target = MoveableManager::Instance()->GetContainer(container);
    // With no food in the container, or nothing to add, there is no mixture and so no excess; the
    // answer is false and CheckCanPutTo goes on.
    Food* const present = target ? AiTool::GetFoodInContainer(target) : nullptr;
    if (!player || !added || !present)
        return false;

    // The mix is the combined source list of both foods. It is worked out on a copy, so neither
    // food changes.
    PooledList<int> mix = AiFood::GetSources(added);
    AiFood::AddSourceList(present, mix);
    const auto needsMix = [&](Order* order) { return AiOrder::IsOrderNeed(player, order, mix); };
    const PooledList<Order*> orders = AiOrder::GetOrderList(player);
    // No order has a use for the mixture, so it is surplus whatever else is being prepared.
    if (!std::ranges::any_of(orders, needsMix))
        return true;

    // From the last order on, each is covered by the smallest dish under way that it can use.
    PooledList<Food*> dishes = OtherDishes(player->GetTeam(), *target, *added);
    for (auto order = orders.rbegin(); order != orders.rend(); ++order)
    {
        // Searching backwards through a list sorted from large to small finds the smallest usable
        // dish, which leaves the larger ones for the remaining orders.
        const auto cover = std::find_if(dishes.rbegin(), dishes.rend(),
                                        [&](Food* dish) { return AiOrder::IsOrderNeed(player, *order, dish); });
        // A dish can fill one order, so it is removed once assigned. The base of a reverse
        // iterator points one place further on, hence std::prev. Say two orders need tomato with
        // lettuce: one finished dish covers the last, the first stays open and needs the mix, so
        // the answer is false. With two such dishes both are covered and the mix is excess.
        if (cover != dishes.rend())
            dishes.erase(std::prev(cover.base()));
        else if (needsMix(*order))
            return false;
    }
    return true;
}

bool Condition::CheckCanPutTo(AbstractMoveable* player, int content, int container)
{
    AbstractMoveable* const item = AiExtension::GetMoveable(content);
    AbstractContainer* const target = MoveableManager::Instance()->GetContainer(container);
    // Both sides have to agree: the item must accept the target, and the target must accept the
    // item.
    if (!player || !item || !target || !item->TryPutTo(target, 0, false) || !target->TryMix(item, 0, false, false))
        return false;
    // Plates are utensils by class, so this refuses a plate onto a plate and a cooker onto a
    // plate, whatever they hold.
    if (item->Is<Utensil>() && target->Is<Utensil>())
        return false;
    // Once on a plate the food would miss the further cut that it is meant for, so plates are
    // refused until then.
    if (target->Is<UtensilPlate>() && AiFood::IsForAnotherCut(player, As<Food>(item)))
        return false;

    // What matters for waste is the food that would arrive: the item itself if it is a food,
    // otherwise the food inside it, or 0 if it holds none.
    const int carried = item->Is<Food>() ? content : AiTool::GetFoodIdInContainer(content);
    if (CheckCanMakeExcessFood(player, container, carried))
        return false;

    // The item's own guid, not its food's: a plate or a cooker with food never joins other food this way.
    const int present = AiTool::GetFoodIdInContainer(target);
    // If either side has no food there is nothing to combine, and the acceptance above is enough.
    // Otherwise an order must want the two together.
    return present == 0 || carried == 0 || CheckElementCanMix(player, content, present);
}

bool Condition::CheckCanPickUpTarget(AbstractMoveable* player, int target)
{
    // Picking up is asked as a mix with the chef as the receiver, so what the chef already holds
    // can affect the answer.
    AbstractMoveable* const object = AiExtension::GetMoveable(target);
    return player && object && player->TryMix(object, 0, false, false);
}

bool Condition::CheckHaveOrder(AbstractMoveable* player)
{
    return player && !OrderManager::Instance()->GetOrders(player->GetTeam()).empty();
}

bool Condition::CheckHasOrderLeftTimeLessThan(AbstractMoveable* player, int milliseconds)
{
    // The limit is strict, so an order with exactly that many milliseconds left does not count.
    return AnyOrder(player, [&](const Order* order) { return AiOrder::TimeLeft(*order) < FP(milliseconds); });
}

bool Condition::CheckHasOrderLeftTimeXTimesLeftThanOrderTime(AbstractMoveable* player, int numerator, int denominator)
{
    // The fraction is compared in fixed point. With 1 and 4 the share is 0.25; an order with 12000
    // of its 60000 milliseconds left stands at 0.2 and counts. The denominator must not be 0.
    const FP share = FP(numerator) / FP(denominator);
    return AnyOrder(player,
                    [&](const Order* order) { return AiOrder::TimeLeft(*order) / order->OrderWaitTime() < share; });
}

bool Condition::CheckHasOrderTimeBiggerThan(AbstractMoveable* player, int milliseconds)
{
    return AnyOrder(player, [&](const Order* order) { return order->Time() > FP(milliseconds); });
}

bool Condition::CheckCanServe(AbstractMoveable* player)
{
    EvolutionManager::LogTrack(TraceId::AiCheckCanServe);
    const PlayerAiComponent* const robot = PlayerAiComponent::Of(player);
    if (!robot || !robot->CanServe())
        return false;

    // The query is limited to customer tables, which is what makes the static cast valid. One
    // table is enough, provided that it accepts food, gives score for it and does not bar this
    // particular chef.
    return std::ranges::any_of(AiStation::UsableStations(player, ContainerType::CustomerTable),
                               [&](const AbstractContainer* station)
                               {
                                   const auto& table = static_cast<const StationCustomer&>(*station);
                                   return !table.NotAccept() && !table.AcceptWithoutScore() &&
                                          !table.HasRestrictHandler(player->GetGuid());
                               });
}

bool Condition::CheckNeedPassPlate(AbstractMoveable* player)
{
    Player* const mate = AiManager::Instance()->GetTeamMate(AiExtension::GuidOf(player));
    // Need and reach are asked from the mate's side, but the free exchange table is searched from
    // this chef's side, since this chef puts the plate down. Plates in somebody's hands do not
    // count as available, so one carried clean plate does not cancel the need.
    return mate && AiUtensil::HasNeedPlateCooker(mate) &&
           AiPlate::GetPlateCount(mate, AI_PlateType::Clean,
                                  {.fill = AI_EmptyType::Empty,
                                   .reach = AI_ReachableType::Can,
                                   .camp = AI_CampType::Ally_Neutral,
                                   .carried = false}) < 1 &&
           AiStation::GetTable(
               player,
               {.fill = AI_EmptyType::Empty, .area = AI_AreaType::Exchange, .camp = AI_CampType::Ally_Neutral}) > 0;
}

bool Condition::CheckCanShakeSlotMachine(AbstractMoveable* player)
{
    const auto isFree = [](const AbstractContainer* it)
    { return !static_cast<const StationSlotMachine*>(it)->IsOccupied(); };
    // Only slot machines are queried, as the cast in isFree requires. Gold exactly equal to the
    // price is enough.
    return player && std::ranges::any_of(AiStation::UsableStations(player, ContainerType::FoodSlotMachine), isFree) &&
           OrderManager::Instance()->TeamGoldNumber(player->GetTeam()) >= SlotMachineCost();
}

int Condition::SlotMachineCost()
{
    const RES::PB_BattleInfo* const stage = EngineBattle::Instance()->DataStage();
    if (!stage || LogicStageManager::Instance()->BattleMode() != FightMode::SlotMachine)
        return 0;
    // The price is looked up by stage id; a stage without a row costs 0, like the other fight
    // modes.
    const auto* const row = DataManager::Instance()->Get<RES::PB_BMSlotMachine>(stage->id());
    return row ? row->slot_cost() : 0;
}

bool Condition::CheckPlayerState(AbstractMoveable* player, PlayerStateType state)
{
    EvolutionManager::LogTrack(TraceId::AiCheckPlayerState, state);
    const Player* const chef = As<Player>(player);
    return chef && chef->CheckInState(state);
}

bool Condition::CheckPlayerHasBuffType(int player, AI_BuffType type)
{
    EvolutionManager::LogTrack(TraceId::AiCheckBuffType, player, type);
    const Player* const chef = AiExtension::Get<Player>(player);
    // The stored states use a sign: 1 for a buff, -1 for a debuff, and 0 for None, so None looks
    // for states of type 0 rather than for the absence of states.
    const int status = type == AI_BuffType::Debuff ? -1 : type == AI_BuffType::Buff ? 1 : 0;
    return chef && chef->Data()->HasStateType(status);
}

bool Condition::CheckPlayerHasStateInst(int player, std::string_view stateId)
{
    EvolutionManager::LogTrack(TraceId::AiCheckStateInst, player);
    const AbstractMoveable* const object = AiExtension::GetMoveable(player);
    return object && object->Data() && object->Data()->HasStateInst(stateId);
}

bool Condition::CheckIsSkillInCd(int player)
{
    EvolutionManager::LogTrack(TraceId::AiCheckSkillInCd, player);
    const Player* const chef = AiExtension::Get<Player>(player);
    return chef && chef->IsSkillInCD();
}

bool Condition::CheckNeedDealBubble(std::span<const TalentSkillType> skills)
{
    EvolutionManager::LogTrack(TraceId::AiCheckNeedDealBubble);
    // The skills are tested before the missiles are collected, so a chef without the bubble skill
    // costs no search. The owner and the distance of the bubble play no part.
    if (!Lists(skills, TalentSkillType::Bubble))
        return false;

    PooledList<IMissile*> missiles;
    ILuaSkillManager::Instance().AllMissile(missiles);
    return std::ranges::any_of(missiles,
                               [](const IMissile* missile) { return missile->_missile_id() == MISSILE_BUBBLE; });
}

bool Condition::CheckPlayerNeedIdle(AbstractMoveable* player, IdleType type)
{
    EvolutionManager::LogTrack(TraceId::AiCheckNeedIdle);
    PlayerAiComponent* const robot = PlayerAiComponent::Of(player);
    // The idle at the start is offered once. The flag is set below for any type that gets past
    // this gate, and before the draw, so a lost draw or an earlier question about another idle
    // type uses it up too.
    if (!robot || !robot->IdleEnable() || (type == IdleType::GameStart && robot->GameStartIdle()))
        return false;

    // "At most": even a chance of 0 wins with a draw of 0.
    robot->SetGameStartIdle(true);
    // The draw advances the team's random stream, and it happens only after the gates above.
    // Adding, removing or moving a call shifts the later draws of that team.
    const FP draw = RandomManager::Instance()->Range(0, RobotPersonality::Certain, player->GetTeam());
    return draw <= robot->GetIdleProbability(type).probability;
}

bool Condition::CheckHasDistance(AbstractMoveable* player, int distance)
{
    if (!As<Player>(player) || !player->GetNavigateComponent()->CheckMoveDistanceBiggerThan(distance))
        return false;

    const FPVector heading = player->PhyMoveDirection();
    // This looks at the cell where the move would end. From (2, 0, 1) with heading (1, 0, 0) and
    // distance 3 that is the cell at (5, 0, 1). What lies between is left to the ray below.
    if (!AiExtension::IsWalkable(AiExtension::CellAt(player->Position() + heading.Normalized() * FP(distance))))
        return false;

    RaycastHit hit;
    // Hits on anything but a station are ignored here, so chefs and loose objects do not make the
    // way blocked.
    return !Physics::Raycast(player, player->Position(), heading, distance, hit) ||
           !std::ranges::any_of(hit.hitObjects, [](const AbstractMoveable* object) { return object->Is<Station>(); });
}

bool Condition::CheckNoAllyFoodInPath(AbstractMoveable* player, int target)
{
    // Only food directly in or on one of these holders blocks the line; food inside a cooker does
    // not. The team is taken from the outermost holder, not from the food.
    static constexpr ContainerType openHolders[] = {ContainerType::Plate, ContainerType::Table, ContainerType::FoodBox};
    return IsLineClear(player, target,
                       [&](AbstractMoveable& object)
                       {
                           return object.Is<Food>() && object.Parent() &&
                                  object.GetRoot()->GetTeam() == player->GetTeam() &&
                                  Lists(openHolders, object.Parent()->GetContainerType());
                       });
}

bool Condition::CheckNoAllyUtensilInPath(AbstractMoveable* player, int target)
{
    return IsLineClear(player, target,
                       [&](const AbstractMoveable& object)
                       { return object.Is<Utensil>() && object.GetTeam() == player->GetTeam(); });
}

bool Condition::CheckNoTeamMateInPath(AbstractMoveable* player, int distance)
{
    if (!As<Player>(player))
        return false;

    const FPVector start = player->Position();
    const FPLineSegment way(start, start + player->MoveDirection().Normalized() * FP(distance));
    return !std::ranges::any_of(MoveableManager::Instance()->GetAllPlayers(),
                                [&](const Player* chef)
                                {
                                    // The required gap grows with the size of both chefs: with
                                    // radii of 0.5 each, a mate nearer than 1.5 to the path blocks
                                    // it. Opponents are ignored, and the chef must be skipped
                                    // because its own position is on the path.
                                    return chef != player && chef->GetTeam() == player->GetTeam() &&
                                           way.Distance(chef->Position()) <
                                               (FP::One + FP::Half) * (chef->Radius() + player->Radius());
                                });
}

bool Condition::CheckTargetIsInFront(int player, int target)
{
    const AbstractMoveable* const chef = AiExtension::GetMoveable(player);
    const AbstractMoveable* const object = AiExtension::GetMoveable(target);
    if (!chef || !object)
        return false;

    FPVector towards = object->Position() - chef->Position();
    // Height is dropped before normalizing, so a target on a higher surface can still be straight
    // ahead.
    towards.Y = 0;
    // The gap between two unit vectors is twice the sine of half their angle. At 5 degrees it is
    // about 0.087 and passes the limit of 0.1; at 6 degrees it is about 0.105 and fails.
    return (chef->GetDirection().Normalized() - towards.Normalized()).Magnitude() < FP::EN1;
}

} // namespace brigade
