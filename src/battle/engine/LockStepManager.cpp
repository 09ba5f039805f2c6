#include "battle/engine/LockStepManager.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/ports/BattleTelemetry.h"
#include "core/Clock.h"
#include "core/Debugger.h"
#include "events/EventBus.h"

#include <algorithm>
#include <utility>

namespace brigade
{

namespace
{

/// By how much the clock speeds up when the server is so many steps ahead.
double CatchUpSpeed(int serverLead)
{
    if (serverLead > 30)
        return 10;
    return serverLead > 4 ? 2 : 1;
}

} // namespace

void LockStepManager::Initialize()
{
    mState = {.running = true,
              .timeScale = mState.timeScale,
              .frameLength = EngineBattle::Instance()->FrameLength().AsDouble()};
    ResetCacheElapsedMs();
}

void LockStepManager::Update()
{
    if (!mState.running)
        return;

    EngineBattle& engine = *EngineBattle::Instance();
    const double deltaTime = GetStopWatchTimeDelta();
    const EnginePeriod period = engine.GetEnginePeriod();
    if (engine.Paused() || period == EnginePeriod::None || period == EnginePeriod::Settle)
        return;

    // Whoever leaves the battle closes the connection himself.
    if (engine.FlagNetworkDisconnect() && period != EnginePeriod::FlagEnd)
        WaitForServer();
    else if (!engine.EngineLoadingReady())
        CatchUp();
    else if (engine.CheckPredictionEnable())
        Predict(deltaTime);
    else
        StepWithoutPrediction(deltaTime);

    BattleTelemetry::Instance().UpdateSystemInfo();
    if (engine.CheckNeedServer() && (engine.EngineLoadingReady() || engine.FlagNetworkDisconnect()))
        BattleTelemetry::Instance().Update(deltaTime);

    EventManager.RemoveListenerOnFrameEnd();
    LogicEventManager.RemoveListenerOnFrameEnd();
}

double LockStepManager::GetStopWatchTimeDelta()
{
    const double before = mState.cacheElapsedMs;
    ResetCacheElapsedMs();
    return (mState.cacheElapsedMs - before) * mState.timeScale;
}

void LockStepManager::ResetCacheElapsedMs()
{
    mState.cacheElapsedMs = Clock::RealTime() * 1000;
}

void LockStepManager::Clear()
{
    EvolutionManager::LogTrack(TraceId::LockStepClear);
    mState = {};
}

void LockStepManager::WaitForServer()
{
    const LockStepActionManager& store = *LockStepActionManager::Instance();
    if (store.StepCountServer() >= store.StepCountAxes())
        EngineBattle::Instance()->SetFlagNetworkDisconnect(false);
}

void LockStepManager::CatchUp()
{
    EngineBattle& engine = *EngineBattle::Instance();
    engine.RepairMissingFrame();
    if (!engine.TryUpdateToRealFrame(QuickStepCount))
        return;
    mState.accumulateTime = 0;
    mState.accumulateOffsetTime = 0;
    engine.SetEngineLoadingReady(true);
}

void LockStepManager::Predict(double deltaTime)
{
    EngineBattle& engine = *EngineBattle::Instance();
    LockStepActionManager& store = *LockStepActionManager::Instance();

    mState.accumulateTime += deltaTime;
    if (store.StepCountServer() + EngineBattle::PredictionStepCount < store.StepCountAxes())
    {
        Debugger::LogError("Network Disconnect");
        engine.SetFlagNetworkDisconnect(true);
        engine.SetEngineLoadingReady(false);
        return;
    }
    if (engine.GetEnginePeriod() > EnginePeriod::FlagEnd)
        return;

    // A backlog is no drift: at one step a frame, the player would lag for as long again as the outage lasted.
    if (store.StepCountAxes() + EngineBattle::PredictionStepCount < store.StepCountServer())
    {
        engine.SetEngineLoadingReady(false);
        return;
    }

    // The local input follows real time.
    if (mState.accumulateTime > mState.frameLength)
        BattleTelemetry::Instance().FrameCacheMonitor();
    for (; mState.accumulateTime > mState.frameLength; mState.accumulateTime -= mState.frameLength)
        store.AxesPredictionBegin();

    // The simulation follows the server, but never passes the input.
    engine.RepairMissingFrame();
    engine.TryUpdateMultiFrame(QuickStepCount, store.StepCountAxes());
    store.AxesPredictionEnd();
    if (!IsServerSilent(deltaTime))
        CorrectDrift();
}

/// An outage is no drift either. Corrected as one, it would hold the input just short of where it is noticed.
bool LockStepManager::IsServerSilent(double deltaTime)
{
    constexpr int SilentSteps = 5;
    const LockStepActionManager& store = *LockStepActionManager::Instance();
    const bool isHeard = std::exchange(mState.lastServerStep, store.StepCountServer()) != store.StepCountServer();
    mState.silentTime = isHeard ? 0 : mState.silentTime + deltaTime;
    return mState.silentTime > SilentSteps * mState.frameLength && store.StepCountServer() < store.StepCountAxes();
}

/// Moves the local input a step towards the server once they have differed for long enough.
void LockStepManager::CorrectDrift()
{
    const LockStepActionManager& store = *LockStepActionManager::Instance();
    mState.accumulateOffsetTime += (store.StepCountServer() - store.StepCountAxes()) * AccumulateAppend;

    double shift = 0;
    if (mState.accumulateOffsetTime >= 2 * mState.frameLength)
        shift = mState.frameLength;
    else if (mState.accumulateOffsetTime <= -2 * mState.frameLength)
        shift = -mState.frameLength;
    mState.accumulateOffsetTime -= shift;
    mState.accumulateTime += shift;
}

void LockStepManager::StepWithoutPrediction(double deltaTime)
{
    EngineBattle& engine = *EngineBattle::Instance();
    LockStepActionManager& store = *LockStepActionManager::Instance();

    mState.frameLength = engine.FrameLength().AsDouble();
    if (engine.FrameSpeed() > 1)
        mState.frameLength /= engine.FrameSpeed();
    else if (engine.CheckNeedServer())
        mState.frameLength /= CatchUpSpeed(store.StepCountServer() - engine.StepCountClient());
    else
        deltaTime = std::min(deltaTime, 2 * mState.frameLength); // no burst of steps after a stall
    mState.accumulateTime += deltaTime;

    // What the views smooth moves on in a frame without a step, too.
    if (mState.accumulateTime <= mState.frameLength)
        return store.AxesPredictionEnd();

    BattleTelemetry::Instance().FrameCacheMonitor();
    for (; mState.accumulateTime > mState.frameLength; mState.accumulateTime -= mState.frameLength)
    {
        store.AxesPredictionBegin();
        engine.RepairMissingFrame();
        engine.TryUpdateMultiFrame(1, store.StepCountAxes());
        store.AxesPredictionEnd();
    }
}

} // namespace brigade
