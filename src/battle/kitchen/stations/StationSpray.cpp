/*
 * Times two phases with one clock, mDurationTime: first the cranking, then the spraying. Chefs
 * enter through TryBeginWork and leave through StopWork, while Update advances the clock and asks
 * for the change of state when a phase is over. ChangeWorkingState ties the side effects to those
 * changes: it turns the water on or off and restarts the clock. The pots are kept as guids, which
 * AfterInit collects from the map's keys.
 */
#include "battle/kitchen/stations/StationSpray.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationDeciduousFlowerpot.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "events/EventToView.h"

#include "PB_MapStationData.pb.h"
#include "battleinfo.pb.h"

namespace brigade
{

void StationSpray::Reset(const MapRecord& record, int resId)
{
    EvolutionManager::LogTrack(TraceId::SprayReset, resId);
    Station::Reset(record, resId);
    mRollingTime = DataManager::Instance()->GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_SPRAY_WORKING_TIME);
    mSprayingTime = DataManager::Instance()->GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_SPRAY_COMPLETE_TIME);
    mDurationTime = 0;
}

void StationSpray::Clear()
{
    EvolutionManager::LogTrack(TraceId::SprayClear);
    mFlowerpotList.clear();
    Station::Clear();
}

void StationSpray::AfterInit()
{
    mFlowerpotList.clear();
    for (const auto& entry : PbMapStation()->deciduous_flowerpot())
    {
        if (const auto* const pot =
                As<StationDeciduousFlowerpot>(MoveableManager::Instance()->GetStationByKey(entry.key())))
            mFlowerpotList.push_back(pot->GetGuid());
        else
            Debugger::LogError("Spray {0} waters no pot: there is none with the key '{1}'", PbMapStation()->key(),
                               entry.key());
    }
}

void StationSpray::Rebuild2()
{
    // While it sprays, the clock measures the spraying, so it would give a false cranking
    // progress.
    if (WorkingState() != KitchenUtensilState::Complete && mDurationTime > 0)
        DispatchEvent(EventToView::EVT_UPDATE_PROGRESS, GetGuid(), RollingProgress());
    Station::Rebuild2();
}

void StationSpray::Update(FP deltaTime)
{
    // The clock advances once per update however many chefs crank, so a second chef does not speed
    // it up.
    Station::Update(deltaTime);

    // The step that ends the cranking counts for the spraying as well.
    if (WorkingState() == KitchenUtensilState::Working && Elapse(deltaTime, mRollingTime))
        ChangeWorkingState(KitchenUtensilState::Complete);
    if (WorkingState() == KitchenUtensilState::Complete && Elapse(deltaTime, mSprayingTime))
        ChangeWorkingState(KitchenUtensilState::Idle);
}

// True only in the step that crosses the end: with a length of 3000 and 2950 spent, a step of 100
// gives 3050 and true. A clock already past the end is left alone and gives false.
bool StationSpray::Elapse(FP deltaTime, FP phaseLength)
{
    if (mDurationTime >= phaseLength)
        return false;
    mDurationTime += deltaTime;
    return mDurationTime >= phaseLength;
}

// The old state picks the branch, so the base class may store the new one only at the end. Going
// from Working to Idle matches neither branch: the clock keeps its value, and the next chef
// resumes there.
bool StationSpray::ChangeWorkingState(KitchenUtensilState state)
{
    if (WorkingState() == KitchenUtensilState::Working && state == KitchenUtensilState::Complete)
    {
        SetWatering(true);
        WorkDone();
        mDurationTime = 0;
    }
    else if (WorkingState() == KitchenUtensilState::Complete && state == KitchenUtensilState::Idle)
    {
        SetWatering(false);
        mDurationTime = 0;
    }
    return Station::ChangeWorkingState(state);
}

void StationSpray::SetWatering(bool watering)
{
    for (const int guid : mFlowerpotList)
    {
        // Looked up anew each time, so a pot that has left the battle is skipped.
        if (auto* const pot = MoveableManager::Instance()->Get<StationDeciduousFlowerpot>(guid))
            watering ? pot->StartWatering() : pot->StopWatering();
    }
}

bool StationSpray::TryBeginWork(Player* player, bool valid)
{
    // Refuses a chef who already cranks here, and everyone while it sprays; another chef may join
    // a cranking in progress.
    if (!player->AbleTransitionState(PlayerStateType::Wash) || HasWorkingPlayer(player) ||
        WorkingState() == KitchenUtensilState::Complete)
        return false;

    if (valid)
    {
        AddWorker(player);
        player->WorkStart(this, PlayerStateType::Wash);
        ChangeWorkingState(KitchenUtensilState::Working);
    }
    return true;
}

void StationSpray::StopWork(Player* player)
{
    Station::StopWork(player);
    player->StopWorkState(PlayerStateType::Wash, PlayerStateData::StopWork);
    // Only the last chef to leave stops the cranking. A spray that is already Complete must run on
    // without chefs.
    if (WorkingPlayers().empty() && WorkingState() == KitchenUtensilState::Working)
        ChangeWorkingState(KitchenUtensilState::Idle);
}

void StationSpray::WorkDone()
{
    EvolutionManager::LogTrack(TraceId::SprayWorkDone);
    EndWorkStates(PlayerStateType::Wash);
    Station::WorkDone();
}

} // namespace brigade
