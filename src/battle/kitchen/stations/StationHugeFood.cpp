/*
 * Lets several chefs cut one big food at the same time, each with a progress of their own in
 * mCuts. TryBeginWork enters a chef, CalcWorkSpeed adds the chops, ExecuteWorkValue tells whether
 * anybody has a full portion, and WorkDone hands out the portions and shrinks the food. The food
 * goes from FULL through HALF and TINY to NOTHING, where it refuses work until ResetHugeFood
 * refills it. mWorkedPlayers remembers whose progress the view has to be told about.
 */
#include "battle/kitchen/stations/StationHugeFood.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/map/movers/MoveComponent.h"
#include "battle/statistics/FoodTrack.h"
#include "core/Debugger.h"
#include "events/EventToView.h"

#include <algorithm>
#include <utility>

#include "PB_MapStationData.pb.h"
#include "battleinfo.pb.h"

namespace brigade
{

void StationHugeFood::Reset(const MapRecord& record, int resId)
{
    EvolutionManager::LogTrack(TraceId::HugeFoodReset, resId);
    Station::Reset(record, resId);
    if (!PbStation())
        Debugger::LogError("Huge food {0} cannot be cut: its kind has no station row.", Key());
}

void StationHugeFood::Clear()
{
    EvolutionManager::LogTrack(TraceId::HugeFoodClear);
    mLife = {};
    mCuts.clear();
    mWorkedPlayers.clear();
    Station::Clear();
}

void StationHugeFood::Rebuild2()
{
    Station::Rebuild2();
    DispatchEvent(EventToView::EVT_HUGE_FOOD_CHANGE_STEATE, GetGuid(), static_cast<int>(mLife.state));
    DispatchEvent(EventToView::EVT_ITEM_MOVING, GetGuid(), mLife.moving);
    // The list can hold chefs whose cut was dropped by a refill; OnSyncProgress passes over them.
    for (const Player* const player : mWorkedPlayers)
        OnSyncProgress(player);
}

void StationHugeFood::SetMoveEvent()
{
    if (MoveComponent* const mover = GetMoveComponent())
    {
        mover->SetMovingAction([this] { SetMoving(true); });
        mover->SetStopAction([this] { SetMoving(false); });
    }
}

void StationHugeFood::SetMoving(bool moving)
{
    if (std::exchange(mLife.moving, moving) != moving)
        DispatchEvent(EventToView::EVT_ITEM_MOVING, GetGuid(), moving);
}

void StationHugeFood::SetCurState(HugeFoodState state)
{
    if (std::exchange(mLife.state, state) != state)
        DispatchEvent(EventToView::EVT_HUGE_FOOD_CHANGE_STEATE, GetGuid(), static_cast<int>(state));
}

void StationHugeFood::ResetHugeFood()
{
    ForEachWorkerLastFirst([](Player* player) { player->WorkStop(); });
    // Must come before mLife is reset: SetCurState compares with the old state, and sends no event
    // if it finds no change.
    SetCurState(HugeFoodState::FULL);
    for (const Player* const player : mWorkedPlayers)
        ShowProgress(player, 100);
    // The movement flag is carried over because a refill does not stop the mover, which would not
    // report again that it is moving.
    mLife = {.moving = mLife.moving};
    mCuts.clear();
    ClearWorkers();
}

bool StationHugeFood::TryBeginWork(Player* player, bool valid)
{
    // Without a station row nobody gets a cut, and this keeps the later reads of PbStation() from
    // being reached.
    if (!player->AbleTransitionState(PlayerStateType::Cut) || !CheckSameTeam(player, player->GetGuid()) ||
        mLife.state == HugeFoodState::NOTHING || !PbStation())
        return false;
    if (!valid)
        return true;

    if (!HasWorkingPlayer(player))
        AddWorker(player);
    // StopWork leaves the cut in place, so a chef who stopped at 30 and comes back goes on from
    // 30.
    if (!FindCut(player))
    {
        mCuts.push_back({player, 0});
        mWorkedPlayers.push_back(player);
    }
    player->WorkStart(this, PlayerStateType::Cut);
    return true;
}

void StationHugeFood::StopWork(Player* player)
{
    if (!HasWorkingPlayer(player))
        return;
    Station::StopWork(player);
    player->StopWorkState(PlayerStateType::Cut, PlayerStateData::StopWork);
}

FP StationHugeFood::CalcWorkSpeed(FP /*deltaTime*/)
{
    for (size_t i = 0; i < WorkingPlayers().size(); ++i)
    {
        Player* const player = WorkingPlayers()[i];
        // No value means that this chef has no chop to add in this step.
        const std::optional<FP> chop = Chop(player);
        if (Cut* const cut = FindCut(player); chop && cut)
        {
            cut->value += *chop;
            OnSyncProgress(player);
        }
    }
    // The progress is already in the cuts, so this is a fixed number that ExecuteWorkValue merely
    // traces.
    return 1;
}

bool StationHugeFood::ExecuteWorkValue(FP speed)
{
    EvolutionManager::LogTrack(TraceId::HugeFoodExecuteWork, speed);
    return std::ranges::any_of(WorkingPlayers(), [this](const Player* player) { return HasCutPortion(player); });
}

void StationHugeFood::WorkDone()
{
    EvolutionManager::LogTrack(TraceId::HugeFoodWorkDone);
    // Dismiss takes chefs off the worker list during the loop, hence the order from last to first.
    // If Shrink uses up the food midway, mCuts is emptied, and a chef whose turn comes after that
    // has no cut and gets no portion.
    ForEachWorkerLastFirst(
        [this](Player* player)
        {
            if (!HasCutPortion(player))
                return;
            // The cutting has to end before GivePortion moves the chef to Serve.
            Dismiss(player);
            GivePortion(player);
            if (!PbMapStation()->infinite_food())
                Shrink();
        });
}

// Use the pointer at once: adding or erasing a cut can make it invalid.
StationHugeFood::Cut* StationHugeFood::FindCut(const Player* player)
{
    const auto found = std::ranges::find(mCuts, player, &Cut::player);
    return found == mCuts.end() ? nullptr : &*found;
}

bool StationHugeFood::HasCutPortion(const Player* player)
{
    const Cut* const cut = FindCut(player);
    return cut && cut->value >= PbStation()->single_cut_value();
}

void StationHugeFood::OnSyncProgress(const Player* player)
{
    // With 40 needed for a portion, a cut of 30 shows 75 percent. A last chop may overshoot: 50
    // shows 125.
    if (const Cut* const cut = FindCut(player))
        ShowProgress(player, 100 * cut->value / PbStation()->single_cut_value());
}

void StationHugeFood::ShowProgress(const Player* player, FP percent)
{
    DispatchEvent(EventToView::EVT_UPDATE_OWNER_PROGRESS, GetGuid(), player->GetGuid(), percent);
}

void StationHugeFood::Dismiss(Player* player)
{
    player->WorkEnd();
    // Drops any surplus as well, so the next portion starts from 0.
    std::erase_if(mCuts, [&](const Cut& cut) { return cut.player == player; });
    // Once only: a chef who began before and after a refill is listed twice.
    if (const auto found = std::ranges::find(mWorkedPlayers, player); found != mWorkedPlayers.end())
        mWorkedPlayers.erase(found);
    Station::StopWork(player);
}

void StationHugeFood::GivePortion(Player* player)
{
    if (!Food::TryGenContentTo(player, ElementId(), player->GetGuid(), true))
        return;

    player->Transition2State(PlayerStateType::Serve);
    // The chef's top content need not be a food; the cutter and the chop are recorded only if it
    // is.
    if (auto* const food = As<Food>(player->GetTopContent()))
    {
        food->GetFoodTrack()->AddCutter(player->PlayerId());
        RecordFinishedChop(*food, {&player, 1});
        food->GetFoodTrack()->RecorderChopFood(food, player->GetGuid());
    }
}

// outputTotal counts portions since the last refill, outputStep those at the present size. With a
// total of 6 and stage values 2 and 3, the food turns HALF after portion 2, TINY after portion 5,
// and NOTHING with portion 6.
void StationHugeFood::Shrink()
{
    ++mLife.outputStep;
    if (++mLife.outputTotal >= PbStation()->output_total_value())
    {
        OnStopAllWorker();
        return;
    }

    const auto& portionsPerSize = PbStation()->stage_change_values();
    // Without stage values the food keeps its size until it is used up.
    if (portionsPerSize.empty() || mLife.outputStep < portionsPerSize[mLife.stateIndex])
        return;
    mLife.outputStep = 0;
    SetCurState(mLife.state == HugeFoodState::FULL ? HugeFoodState::HALF : HugeFoodState::TINY);
    // Stops at the last entry, so the index stays valid and that value serves for any further
    // stage.
    mLife.stateIndex = std::min(mLife.stateIndex + 1, portionsPerSize.size() - 1);
}

void StationHugeFood::OnStopAllWorker()
{
    ForEachWorkerLastFirst(
        [this](Player* player)
        {
            player->WorkStop();
            ShowProgress(player, 100);
        });
    ClearWorkers();
    mCuts.clear();
    // From here TryBeginWork turns every chef away.
    SetCurState(HugeFoodState::NOTHING);
}

bool StationHugeFood::ShowEmptyHandTips(AbstractContainer* other)
{
    return other->HasContent() && ShowTip(other, "Interactive_Prompts_17");
}

bool StationHugeFood::ShowSpecialTips(AbstractContainer* other)
{
    return mLife.state == HugeFoodState::NOTHING && ShowTip(other, "Interactive_Prompts_16");
}

} // namespace brigade
