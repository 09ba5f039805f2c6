/*
 * Picks the rules for a stage, then forwards time steps and end requests to the mode it built and
 * to the end conditions. Initialize reads the stage row from the engine and has to succeed before
 * Update steps anything. One flag, mStartTimeCount, gates both stepping and timers: while it is
 * false, Update returns at once and new timers queue here instead of going to the engine. Clear
 * empties the per-battle state but keeps the mode object, which the next Initialize destroys.
 */
#include "battle/stages/LogicStageManager.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/orders/OrderBaseMode.h"
#include "battle/orders/OrderManager.h"
#include "battle/stages/FightModeParts.h"
#include "battle/stages/modes/SchoolRaceMode.h"
#include "battle/tables/BattleTables.h"
#include "battle/tables/DataFormula.h"
#include "core/Debugger.h"

#include <utility>

#include <battleinfo.pb.h>

namespace brigade
{

bool LogicStageManager::Initialize()
{
    // The previous battle's mode goes first, so each path that returns false leaves no mode
    // behind, and Update stays idle even when the clock flag is set.
    mRaceMode.reset();
    mDataStage = EngineBattle::Instance()->DataStage();
    if (!mDataStage)
        return false;

    mBattleMode = static_cast<FightMode>(mDataStage->battle_mode());
    mFireType = static_cast<FireType>(mDataStage->fire_type());
    mStartTimeCount = true;
    return StartModeOfStage();
}

void LogicStageManager::Update(FP deltaTime)
{
    if (!mStartTimeCount || !mRaceMode)
        return;

    // By index: a script that hears a condition may add another.
    mRaceMode->Update(deltaTime);
    // The size is read again on each pass, so a condition added during the loop is stepped in this
    // same Update.
    for (size_t i = 0; i < mOverObservers.size(); ++i)
        mOverObservers[i]->Update(deltaTime);
}

void LogicStageManager::ChangeCountDown(bool start)
{
    mStartTimeCount = start;
    if (!start)
        return;
    // The queue is emptied before the loop begins, so a timer queued meanwhile cannot disturb the
    // iteration. Durations are handed over whole: a timer of 3000 that waited here still runs its
    // full 3000 from now.
    for (WaitingTimer& timer : std::exchange(mWaitingTimers, {}))
        EngineBattle::Instance()->AddTimer(timer.duration, std::move(timer.onComplete));
}

void LogicStageManager::AddTimer(FP duration, std::function<void()> onComplete)
{
    if (mStartTimeCount)
        EngineBattle::Instance()->AddTimer(duration, std::move(onComplete));
    else
        mWaitingTimers.push_back({duration, std::move(onComplete)});
}

void LogicStageManager::RaceOver()
{
    if (mRaceMode)
        mRaceMode->SetDone();
}

void LogicStageManager::EndBattle()
{
    if (mRaceMode)
        mRaceMode->GameOver();
}

void LogicStageManager::Clear()
{
    EvolutionManager::LogTrack(TraceId::LogicStageManagerClear);
    for (const std::unique_ptr<OverObserver>& observer : mOverObservers)
        observer->Clear();
    mOverObservers.clear();
    mWaitingTimers.clear();
    if (mRaceMode)
        mRaceMode->Clear();

    // Reset after the mode's Clear, so DataStage() and BattleMode() still give this battle's
    // values while the mode clears.
    mDataStage = nullptr;
    mBattleMode = FightMode::Invalid;
    mFireType = FireType::NotBurn;
    mStartTimeCount = false;
}

void LogicStageManager::AddOverObserver(OverConditionType type, int param, int id, OverConditionWinType outcomeType,
                                        std::span<const int> startParam, std::span<const int> spParam, Team team)
{
    std::unique_ptr<OverObserver> observer =
        OverObserver::Create({type, param, id, outcomeType, startParam, spParam, team});
    if (!observer)
        return Debugger::LogError("Invalid condition type : {0}", static_cast<int>(type));

    // Start runs before the push, so the condition is not yet visible to GetOverObservers or
    // GetObserverValue while it subscribes.
    observer->Start();
    mOverObservers.push_back(std::move(observer));
}

int LogicStageManager::GetObserverValue(OverConditionType type) const
{
    for (const std::unique_ptr<OverObserver>& observer : mOverObservers)
    {
        if (observer->ObserverType() == type)
            return observer->ObserverValue();
    }
    return 0;
}

int LogicStageManager::EndTime() const
{
    const int64_t endTime = EngineBattle::Instance()->ObserverEndTime();
    // The difference is taken in 64 bits and narrowed afterwards, so only the length of the battle
    // has to fit an int. An end of 1700000 with a start of 1690000 gives 10000.
    return endTime < 1 ? 0 : static_cast<int>(endTime - GameRoom::Instance()->StartTime);
}

bool LogicStageManager::InLastMinute() const
{
    const OrderBaseMode* book = OrderManager::Instance()->Mode();
    // Exactly a minute left does not count: with a battle time of 180000, the result turns true at
    // an elapsed 120001.
    return book && book->Data()->BattleTime() - ElapsedTime() < 60000;
}

bool LogicStageManager::StartModeOfStage()
{
    const GameRoom& room = *GameRoom::Instance();
    const int id = mDataStage->id();
    // A school room is decided first, so the stage's fight mode is not looked up for it. The
    // lambda spells out its return type because it must convert to the plain function pointer that
    // StartMode takes.
    if (room.IsSchool())
        return StartMode(BattleTables::GetDataSchool(id),
                         []() -> std::unique_ptr<AbstractStageMode> { return std::make_unique<SchoolRaceMode>(); });

    const FightModeParts* const parts = FightModeParts::Find(mBattleMode);
    if (!parts)
    {
        Debugger::LogError("Stage {} has the unknown fight mode {}", id, static_cast<int>(mBattleMode));
        return false;
    }
    return StartMode(parts->rules(parts->RulesKey(*mDataStage, room.IsHard())), parts->newStageMode);
}

bool LogicStageManager::StartMode(const DataFormula* data, std::unique_ptr<AbstractStageMode> (*newMode)())
{
    if (!data)
    {
        Debugger::LogError("Stage {} lacks the rows of its mode", mDataStage->id());
        return false;
    }

    // Stored first: the end conditions that the mode makes look for it here.
    mRaceMode = newMode();
    mRaceMode->Initialize(data);
    return true;
}

} // namespace brigade
