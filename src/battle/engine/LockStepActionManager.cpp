#include "battle/engine/LockStepActionManager.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/StepAction.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/ports/BattleFiles.h"
#include "battle/ports/BattleServer.h"
#include "battle/ports/BattleTelemetry.h"
#include "core/Debugger.h"
#include "events/EventBus.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

#include <algorithm>
#include <exception>
#include <utility>

namespace brigade
{

namespace
{

/// Whether a step may run only once it was received.
bool WaitsForSteps(const EngineBattle& engine)
{
    return engine.CheckNeedServer() || engine.GetLockStepMode() == LockStepMode::Observer;
}

} // namespace

void LockStepActionManager::Initialize()
{
    for (const Entry& entry : mEntries)
        Recycle(entry.commands);
    mEntries.clear();
    mSteps = {};
    IsInit = true;
}

void LockStepActionManager::Clear()
{
    Initialize();
    mStick = {};
    IsInit = false;
}

void LockStepActionManager::AddLockStepAction(int seat, const SingleCommand& command)
{
    // The running step has taken its commands already.
    const int step = EngineBattle::Instance()->StepCountClient();
    AddLockStepAction(step == mSteps.taken ? step + 1 : step, seat, command);
}

void LockStepActionManager::AddLockStepAction(int step, int seat, const SingleCommand& command)
{
    Entry* const entry = Enter(step);
    if (!entry)
        return;
    BattleFrame& commands = CommandsOf(*entry);
    commands.AddSeat(seat);
    commands.AddCommand(command);
}

void LockStepActionManager::AddLockStepAction(const BattleFrame& received)
{
    Entry* const entry = Enter(received.step);
    if (!entry)
        return;

    const EngineBattle& engine = *EngineBattle::Instance();
    if (engine.GetLockStepMode() != LockStepMode::LocalServerTime)
        Recycle(std::exchange(entry->commands, nullptr));
    for (size_t i = 0; i < received.SeatCount(); ++i)
    {
        BattleFrame& commands = CommandsOf(*entry);
        commands.AddSeat(received.Seat(i).seat);
        for (const SingleCommand& command : received.Seat(i).commands)
            commands.AddCommand(command);
    }

    if (WaitsForSteps(engine))
        TrackGaps(received.step);
    mSteps.server = std::max(mSteps.server, received.step);
}

bool LockStepActionManager::ReadyForNextStep() const
{
    const EngineBattle& engine = *EngineBattle::Instance();
    const int step = engine.StepCountClient();
    if (IsKnown(step) || !WaitsForSteps(engine))
        return true;
    if (engine.CheckNeedServer() && IsKnown(step + 1))
        Debugger::LogError("Notify Action Missing{0}", step);
    return false;
}

void LockStepActionManager::GameFrameTurn()
{
    const EngineBattle& engine = *EngineBattle::Instance();
    const int step = engine.StepCountClient();
    mSteps.taken = step;
    if (!IsKnown(step) || !mEntries[step].commands)
        return;

    // Taken out first: a command's listeners may store more.
    BattleFrame* const frame = std::exchange(mEntries[step].commands, nullptr);
    frame->step = step;
    for (size_t i = 0; i < frame->SeatCount(); ++i)
        RunUnitActions(frame->Seat(i));
    if (engine.GetLockStepMode() == LockStepMode::LocalServerTime)
        BattleFiles::Instance().CacheFrame(*frame);
    Recycle(frame);
}

void LockStepActionManager::RunUnitActions(SeatCommands entry)
{
    Player* const chef = MoveableManager::Instance()->GetPlayerByIndex(entry.seat);
    if (!chef)
    {
        Debugger::LogError("Not Found Unit {0}", entry.seat);
        return;
    }
    if (chef->Failed())
        return;

    chef->ResetMonitorOption();
    LogicEventManager.DispatchEvent(EventToLogic::EVT_PLAYER_OPTION, chef);
    for (const SingleCommand& command : entry.commands)
    {
        try
        {
            if (StepAction::Action(command, *chef))
                BattleTelemetry::Instance().OptionMonitor(entry.seat, command);
        }
        catch (const std::exception& failure)
        {
            Debugger::LogError(failure.what());
        }
    }
}

void LockStepActionManager::EnsureStepCountAxes(int frame)
{
    mSteps.axes = std::max(mSteps.axes, frame);
}

void LockStepActionManager::AxesPredictionBegin()
{
    if (mSteps.axes == 0)
        return;
    const EngineBattle& engine = *EngineBattle::Instance();
    mSteps.axes = engine.CheckPredictionEnable() ? mSteps.axes + 1 : engine.StepCountClient();
    TryGenOptionAxes(mSteps.axes);
    EventManager.DispatchEvent(EventToView::EVT_BATTLE_PREDICTION_BEGIN);
}

// Like the one above, these events are not traced: each client raises them at times of its own.

void LockStepActionManager::AxisPredictionRevise()
{
    EventManager.DispatchEvent(EventToView::EVT_BATTLE_PREDICTION_REVISE);
}

void LockStepActionManager::AxesPredictionEnd()
{
    EventManager.DispatchEvent(EventToView::EVT_BATTLE_PREDICTION_END);
}

void LockStepActionManager::TryGenOptionAxes(int frame)
{
    const EngineBattle& engine = *EngineBattle::Instance();
    const MoveableManager& objects = *MoveableManager::Instance();

    // A held stick repeats its command, and exactly one follows its release, unless that gets lost.
    const bool atRest =
        AxesDirection::Same(mStick.previousAxes, {}) && AxesDirection::Same(mStick.axes, {}) && !IsStopLost();
    const bool tooSoon = frame < mStick.command.PredictionFrame + AxesDirection::COUNT_PER_AXES;
    if (!engine.EngineLoadingReady() || atRest || tooSoon || !objects.CheckSelfCanMove())
        return;

    mStick.previousAxes = mStick.axes;
    mStick.command = AxesDirection(mStick.axes, frame);
    const SingleCommand command = MadeAxesData(mStick.command);
    if (engine.GetLockStepMode() >= LockStepMode::LocalServer)
        BattleServer::Instance().SendCommand(command);
    if (engine.GetLockStepMode() != LockStepMode::Server)
        AddLockStepAction(frame, objects.GetPlayerSeatIndex(), command);
    EventManager.DispatchEvent(EventToView::EVT_PLAYER_MOVE, mStick.command);
}

void LockStepActionManager::ReleaseStick()
{
    mStick.axes = {};
    if (AxesDirection::Same(std::exchange(mStick.previousAxes, {}), {}))
        return;
    mStick.command = AxesDirection({}, std::max(mSteps.axes, mStick.command.PredictionFrame + 1));
    if (EngineBattle::Instance()->GetLockStepMode() >= LockStepMode::LocalServer)
        BattleServer::Instance().SendCommand(MadeAxesData(mStick.command));
}

/// Whether the last stop has not run, or the chef runs all the same. It may be lost while the line is down, and a throw
/// discards the queued moves. A robot that gives him back in mid-run leaves him running.
bool LockStepActionManager::IsStopLost() const
{
    constexpr int StepsUntilLost = 30;

    const EngineBattle& engine = *EngineBattle::Instance();
    Player* const chef = MoveableManager::Instance()->GetSelfPlayer();
    if (engine.GetLockStepMode() != LockStepMode::Server || !chef || chef->Offline() || chef->Failed() ||
        engine.StepCountClient() <= mStick.command.PredictionFrame + StepsUntilLost)
        return false;
    const PredictionLogicData* const move = chef->GetPredictionLogicData();
    const bool hasRun = (move ? move->ClientFrame : 0) >= mStick.command.PredictionFrame;
    return chef->PredictionLogicQueue().empty() && (!hasRun || chef->MoveDirection() != FPVector::Zero);
}

SingleCommand LockStepActionManager::MadeAxesData(AxesDirection axes)
{
    return {.type = OperateCommandType::Joystick, .args = {axes.X, axes.Z, axes.PredictionFrame}};
}

bool LockStepActionManager::IsKnown(int step) const
{
    return static_cast<size_t>(step) < mEntries.size() && mEntries[step].known;
}

/// Marks a step as known and gives its entry; null when nothing may be stored for it.
LockStepActionManager::Entry* LockStepActionManager::Enter(int step)
{
    if (!IsInit)
        return nullptr;
    if (step < 0 || step > MaxStep)
    {
        Debugger::LogError("Step {0} is out of range", step);
        return nullptr;
    }
    if (static_cast<size_t>(step) >= mEntries.size())
        mEntries.resize(step + 1);
    mEntries[step].known = true;
    return &mEntries[step];
}

BattleFrame& LockStepActionManager::CommandsOf(Entry& entry)
{
    if (entry.commands)
        return *entry.commands;
    if (mIdleFrames.empty())
        mIdleFrames.push_back(&mFrames.emplace_back());
    entry.commands = mIdleFrames.back();
    mIdleFrames.pop_back();
    return *entry.commands;
}

void LockStepActionManager::Recycle(BattleFrame* commands)
{
    if (!commands)
        return;
    commands->Clear();
    mIdleFrames.push_back(commands);
}

void LockStepActionManager::TrackGaps(int step)
{
    // A late step that leaves an earlier gap must not hide the later one.
    if (step > 1 && !IsKnown(step - 1))
        mSteps.hiatus = std::max(mSteps.hiatus, step - 1);
    if (step == mSteps.beginHiatus)
        ++mSteps.beginHiatus;
}

} // namespace brigade
