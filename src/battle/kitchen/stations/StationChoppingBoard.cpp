#include "battle/kitchen/stations/StationChoppingBoard.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/statistics/FoodTrack.h"
#include "events/EventToLogic.h"

namespace brigade
{

bool StationChoppingBoard::TryBeginWork(Player* player, bool valid)
{
    if (!player->AbleTransitionState(PlayerStateType::Cut) || !CheckSameTeam(player, player->GetGuid()) ||
        HasWorkingPlayer(player))
        return false;

    auto* const food = As<Food>(GetTopContent());
    if (!food || !food->CanAction(ContainerType::ChoppingBoard))
        return false;
    if (!valid)
        return true;

    AddWorker(player);
    // Marks the food as begun, even if the chef leaves before his first chop.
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

    food->AddFoodValue(speed);
    return !food->CanAction(ContainerType::ChoppingBoard);
}

void StationChoppingBoard::WorkDone()
{
    EvolutionManager::LogTrack(TraceId::ChoppingBoardWorkDone);
    if (const auto* const food = As<Food>(GetTopContent()))
        RecordFinishedChop(*food, WorkingPlayers());
    EndWorkStates(PlayerStateType::Cut);
    Station::WorkDone();
}

bool StationChoppingBoard::ShowSpecialTips(AbstractContainer* other)
{
    const AbstractMoveable* const content = GetInsideContent();
    if (!content)
        return false;

    const KitchenUtensilState state = content->WorkingState();
    return (state == KitchenUtensilState::Idle || state == KitchenUtensilState::Working) &&
           ShowTip(other, "Interactive_Prompts_6");
}

} // namespace brigade
