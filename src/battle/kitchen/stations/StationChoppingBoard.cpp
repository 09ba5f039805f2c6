/*
 * Lets chefs cut the food on the board, and decides when a complete food is worth another cut.
 * TryBeginWork admits a chef as a worker; CalcWorkSpeed adds up the workers' chops,
 * ExecuteWorkValue puts a value into the food and answers whether the cut is finished, and
 * WorkDone records the result and ends the chefs' cutting state. The list of working players is
 * the shared state: CheckWorking, and with it the lock in CanTakeOut, rests on it.
 */
#include "battle/kitchen/stations/StationChoppingBoard.h"

#include "battle/engine/DbStageManager.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "battle/statistics/FoodTrack.h"
#include "battle/types/KindTraits.h"
#include "core/PooledList.h"
#include "events/EventToLogic.h"

namespace brigade
{

namespace
{

bool IsComplete(const Food& food)
{
    return food.WorkingState() >= KitchenUtensilState::Complete;
}

/// Whether a chef should cut a complete food once more: only for an open order. If an order can also do without this
/// cut, a click takes the food, and the chef has it cut by putting it back.
bool IsToBeCutAgain(const Food& food, Team team, bool isClick)
{
    const OrderManager& book = *OrderManager::Instance();
    PooledList<Order*> orders;
    PooledList<Order*> catOrders;
    book.GetOrders(team, orders);
    book.GetLuckyCatOrders(catOrders);
    orders.insert(orders.end(), catOrders.begin(), catOrders.end());

    const DbStageManager& recipes = *DbStageManager::Instance();
    // Only the first element is looked at, so the food must have at least one.
    const int element = food.ElementIds().front();
    bool isNeededCut = false;
    bool isNeededUncut = false;
    for (const Order* const order : orders)
    {
        for (const int ordered : order->ElementIds())
        {
            // Suppose the food is element 5 and the board turns it into 7. An open order for 7
            // sets isNeededCut, and one for 5 sets isNeededUncut; with both, a click gets false
            // and a put gets true.
            isNeededUncut |= ordered == element;
            for (const ContainerType tool : KindTraits::With<KindTraits::AnyTool>({}))
                if (recipes.LeadsTo(element, static_cast<CookingFoodAction>(tool), ordered))
                    (tool == ContainerType::ChoppingBoard ? isNeededCut : isNeededUncut) = true;
        }
    }
    return isNeededCut && !(isClick && isNeededUncut);
}

} // namespace

bool StationChoppingBoard::TryBeginWork(Player* player, bool valid)
{
    if (!player->AbleTransitionState(PlayerStateType::Cut) || !CheckSameTeam(player, player->GetGuid()) ||
        HasWorkingPlayer(player))
        return false;

    auto* const food = As<Food>(GetTopContent());
    if (!food || !food->CanAction(ContainerType::ChoppingBoard))
        return false;
    // A call with valid false counts as a click here, and returns below before anything has
    // changed.
    if (IsComplete(*food) && !IsToBeCutAgain(*food, player->GetTeam(), !valid))
        return false;
    if (!valid)
        return true;

    AddWorker(player);
    // Marks the food as begun, even if the chef leaves before his first chop.
    if (!IsComplete(*food))
        food->AddFoodValue(0);
    food->GetFoodTrack()->AddCutter(player->PlayerId());
    player->WorkStart(this, PlayerStateType::Cut);
    return true;
}

void StationChoppingBoard::StopWork(Player* player)
{
    Station::StopWork(player);
    player->StopWorkState(PlayerStateType::Cut, PlayerStateData::StopWork);
}

FP StationChoppingBoard::CalcWorkSpeed(FP /*deltaTime*/)
{
    FP sum;
    ForEachWorkerLastFirst(
        [&](Player* player)
        {
            // A worker without a chop in this step adds nothing and sends no event; chops of 3 and
            // 4 give 7.
            if (const std::optional<FP> chop = Chop(player))
            {
                EventManager.DispatchEvent(EventToLogic::EVT_PLAYER_CHOPPING_ACTION, player->GetGuid(), GetGuid(),
                                           *chop);
                sum += *chop;
            }
        });
    return sum;
}

bool StationChoppingBoard::ExecuteWorkValue(FP speed)
{
    EvolutionManager::LogTrack(TraceId::ChoppingBoardExecuteWork, speed);
    auto* const food = As<Food>(GetTopContent());
    if (!food)
        return false;

    // Tested before the value is added, so the chop that completes a food does not also begin the
    // next cut.
    if (IsComplete(*food) && food->CanAction(ContainerType::ChoppingBoard))
        return food->CutAgain(speed);
    food->AddFoodValue(speed);
    return IsComplete(*food) || !food->CanAction(ContainerType::ChoppingBoard);
}

void StationChoppingBoard::WorkDone()
{
    EvolutionManager::LogTrack(TraceId::ChoppingBoardWorkDone);
    // Recorded first, while the list of workers still names the chefs who did the cutting.
    if (const auto* const food = As<Food>(GetTopContent()))
        RecordFinishedChop(*food, WorkingPlayers());
    EndWorkStates(PlayerStateType::Cut);
    Station::WorkDone();
}

bool StationChoppingBoard::CanTakeOut(AbstractMoveable* content, bool exchange)
{
    const auto* const food = As<Food>(content);
    // The lock ends with the cut: once the board has no action left for the food, the base rules
    // alone decide, even if a chef is still listed as a worker.
    const bool isBeingCut = CheckWorking() && food && food->CanAction(ContainerType::ChoppingBoard);
    return !isBeingCut && Station::CanTakeOut(content, exchange);
}

bool StationChoppingBoard::ShowSpecialTips(AbstractContainer* other)
{
    const AbstractMoveable* const content = GetInsideContent();
    if (!content)
        return false;

    const KitchenUtensilState state = content->WorkingState();
    if (state != KitchenUtensilState::Idle && state != KitchenUtensilState::Working)
        return false;

    // A raw pizza is put together on the board, and needs no knife.
    const auto* const food = As<Food>(content);
    const bool isCut = food && !food->CanAction(ContainerType::ChoppingBoard);
    return ShowTip(other, isCut ? "Interactive_Prompts_1" : "Interactive_Prompts_6");
}

} // namespace brigade
