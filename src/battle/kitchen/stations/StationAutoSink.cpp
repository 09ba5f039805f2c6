/*
 * Washes dirty plates while a chef works at the sink. They wait as guids in mDirtyPlates, apart
 * from the station's normal contents: Receive adds at the front and ExecuteWorkValue washes at the
 * back, so the oldest goes first. Progress gathers in mValueWash until it reaches mLimitWash; then
 * the plate becomes clean and joins the contents.
 */
#include "battle/kitchen/stations/StationAutoSink.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/properties/PropertyData.h"
#include "battle/stages/AbstractStageMode.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "config/DataManager.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

#include "battleinfo.pb.h"

namespace brigade
{

void StationAutoSink::Reset(const MapRecord& record, int resId)
{
    Station::Reset(record, resId);
    mLimitWash = DataManager::Instance()->GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_WASH_LIMIT);
}

void StationAutoSink::Clear()
{
    EvolutionManager::LogTrack(TraceId::SinkClear);
    mValueWash = 0;
    // Only forgets the waiting plates; releasing them is done in ClearContent.
    mDirtyPlates.clear();
    Station::Clear();
}

void StationAutoSink::Rebuild2()
{
    Station::Rebuild2();
    // Runs from the oldest plate to the newest, so the view receives them in the order in which
    // they arrived.
    for (auto plate = mDirtyPlates.rbegin(); plate != mDirtyPlates.rend(); ++plate)
        DispatchEvent(EventToView::EVT_CONTAINER_PUTIN2, GetGuid(), *plate, false);
}

void StationAutoSink::PutContent(AbstractMoveable* content, int handler, bool top)
{
    EvolutionManager::LogTrack(TraceId::SinkPutContent, handler, top);
    // A dirty plate does not pass through Station::PutContent and so does not become content of
    // the sink; clean plates and other things do.
    if (auto* const plate = As<UtensilPlate>(content); plate && plate->GetPlateState() == PlateState::Dirty)
        Receive(plate, handler);
    else
        Station::PutContent(content, handler, top);
}

void StationAutoSink::Receive(UtensilPlate* plate, int handler)
{
    GameInfoRecorder& recorder = *GameInfoRecorder::Instance();
    recorder.UseAutomaticStation(this, handler, plate);
    recorder.RecordPutDityPlateToAutoSinkCount(handler, plate);
    const AbstractStageMode* const stage = LogicStageManager::Instance()->RaceMode();
    // Without a race mode the event carries a time of 0.
    LogicEventManager.DispatchEvent(EventToLogic::EVT_WASH_PLATE, GetTeam(), stage ? stage->ElapsedTime() : 0);

    ChangeHandler(handler);
    mDirtyPlates.insert(mDirtyPlates.begin(), plate->GetGuid());
    DispatchEvent(EventToView::EVT_CONTAINER_PUTIN2, GetGuid(), plate->GetGuid(), false);
    recorder.RecorderWashPlate(handler);
}

void StationAutoSink::TakeContent(AbstractMoveable* content, int handler)
{
    EvolutionManager::LogTrack(TraceId::SinkTakeContent, handler);
    Station::TakeContent(content, handler);
    GameInfoRecorder::Instance()->RecordTakePlateFromAutoSinkCount(handler, content);
}

void StationAutoSink::ClearContent()
{
    EvolutionManager::LogTrack(TraceId::SinkClearContent);
    Station::ClearContent();

    // A waiting plate has no holder to tell of its release, so it may be gone already.
    while (!mDirtyPlates.empty())
    {
        AbstractMoveable* const plate = MoveableManager::Instance()->GetMoveable(mDirtyPlates.back());
        // Removed from the list before its release, so the list does not name a plate that is
        // being released.
        mDirtyPlates.pop_back();
        if (plate)
            plate->Release();
    }
}

bool StationAutoSink::TryBeginWork(Player* player, bool valid)
{
    // Washing needs a chef who can enter the wash state and is of the same team, and at least one
    // waiting plate. With valid false only the answer is given and no work starts.
    if (!player->AbleTransitionState(PlayerStateType::Wash) || !CheckSameTeam(player, player->GetGuid()) ||
        HasWorkingPlayer(player) || mDirtyPlates.empty())
        return false;

    if (valid)
    {
        AddWorker(player);
        player->WorkStart(this, PlayerStateType::Wash);
    }
    return true;
}

void StationAutoSink::StopWork(Player* player)
{
    Station::StopWork(player);
    player->StopWorkState(PlayerStateType::Wash, PlayerStateData::StopWork);
}

FP StationAutoSink::CalcWorkSpeed(FP deltaTime)
{
    // The property is the work done per 1000 units of deltaTime: a value of 50 over 20 units gives
    // 1.
    return Data()->GetPropertyValue(CPropType::StationWashValue) * deltaTime / 1000;
}

bool StationAutoSink::ExecuteWorkValue(FP speed)
{
    EvolutionManager::LogTrack(TraceId::SinkExecuteWork, speed);
    // True means that there is nothing left to wash, false that work goes on.
    if (mDirtyPlates.empty())
        return true;

    const int guid = mDirtyPlates.back();
    mValueWash += speed;
    // Sent as a percentage and not capped. With a limit of 100, going from 95 by 10 sends 105; the
    // surplus 5 is then dropped, and the next plate starts from 0.
    DispatchEvent(EventToView::EVT_UPDATE_PROGRESS, guid, mValueWash / mLimitWash * 100);
    if (mValueWash < mLimitWash)
        return false;

    mValueWash = 0;
    std::erase(mDirtyPlates, guid);
    DispatchEvent(EventToView::EVT_CONTAINER_TAKEOUT2, GetGuid(), guid);
    // A plate released while it waited is not found; it has left the list and the view all the
    // same, and washing moves on to the next.
    if (auto* const plate = MoveableManager::Instance()->Get<UtensilPlate>(guid))
    {
        plate->ChangePlateState(PlateState::Clean);
        // As Station::PutContent, which would count another use for the last handler.
        EvolutionManager::LogTrack(TraceId::StationPutContent, LastHandler(), false);
        AbstractContainer::PutContent(plate, LastHandler(), false); // NOLINT(bugprone-parent-virtual-call)
    }
    return mDirtyPlates.empty();
}

void StationAutoSink::WorkDone()
{
    EvolutionManager::LogTrack(TraceId::SinkWorkDone);
    EndWorkStates(PlayerStateType::Wash);
    Station::WorkDone();
}

} // namespace brigade
