#pragma once

#include "battle/engine/EnginePeriod.h"
#include "battle/engine/LockStepMode.h"
#include "battle/types/FightMode.h"
#include "core/Singleton.h"
#include "fixedpoint/FP.h"

#include <cstdint>
#include <functional>
#include <memory>

namespace PB_MapStationData
{
class PB_MapStations;
} // namespace PB_MapStationData

namespace RES
{
class PB_BattleInfo;
} // namespace RES

namespace brigade
{

/// The battle: builds it from the room and a map, runs its steps in their fixed order, ends and clears it.
class EngineBattle : public Singleton<EngineBattle>
{
public:
    /// How many steps the predicted input may lead the server before the network counts as lost.
    static constexpr int PredictionStepCount = 45;

    EngineBattle();
    ~EngineBattle() override;

    // The life of a battle.

    /// Holds the tables until ClearBattle, and loads the rows and recipes of the room's stage. False, and logged, when
    /// the stage cannot be played.
    bool PrepareBattle();

    /// Builds the battle of the room on a copy of the map, preparing it first. Modes without a server
    /// begin at once. False, and logged, when the battle is refused: the period stays None.
    bool InitBattle(const PB_MapStationData::PB_MapStations& map);

    /// Starts the clock and the command store.
    void BeginBattle();

    /// Runs one step, or the end or the round reset that was asked for instead.
    void UpdateBattle(FP deltaTime);

    /// One step of the simulation.
    void Update(FP deltaTime);

    /// Starts the joystick delay.
    void RunningBattle();

    /// Starts play: the stage, the orders and the computer chefs.
    void RealRunningBattle();

    /// Sets the kitchen up for the next round.
    void ResetBattle();

    /// Ends the battle and reports it.
    void EndBattle();

    /// Stops all stepping, without a result.
    void ForceEndBattle();

    /// Releases everything of the battle. What belongs to the room stays: the mode and the re-entry count.
    void ClearBattle();
    void Clear() override { ClearBattle(); }

    /// Makes every object announce itself to a new view, untraced.
    void Rebuild();

    /// Calls back after so many milliseconds of simulated time. A failure of the callback is logged.
    void AddTimer(FP duration, std::function<void()> onComplete);

    // What the lockstep clock drives.

    /// Runs up to `total` steps whose commands are there, but none beyond step `limit`.
    void TryUpdateMultiFrame(int total, int limit);

    /// Catches up by at most `total` steps; true when the simulation has caught up.
    bool TryUpdateToRealFrame(int total);

    /// Asks the server for the steps that are missing, unless a request is outstanding.
    void RepairMissingFrame();

    /// A request that went out on an earlier connection will never be answered: allows the next one.
    void OnNewConnection() { mBattle.flagHistoryRequesting = false; }

    // Questions.

    /// Whether a battle server drives the battle.
    bool CheckNeedServer() const { return mLockStepMode > LockStepMode::License; }

    /// Whether the local player only watches: somebody else's battle, or stored commands.
    bool IsWatched() const { return mLockStepMode == LockStepMode::Observer || mLockStepMode == LockStepMode::Replay; }

    /// Whether a battle runs that other clients compute too: only the step may change it.
    bool SharedBattleRuns() const;

    /// Whether the local player's input is taken.
    bool CheckCanInput() const;

    /// Whether the local chef's movement is predicted.
    bool CheckPredictionEnable() const { return mPredictionEnable && mLockStepMode == LockStepMode::Server; }

    /// How many steps lie between the simulation and the last missing one.
    int GetHistoryFrameCount() const;

    /// The steps still to catch up on; -1 before the first step, -2 without a battle, -3 after its settlement.
    int CheckLoadingReady() const;

    /// Whether an observer has enough steps ahead to fast-forward.
    bool OBCanSpeedUp() const;

    // State.

    /// The number of the running step, or between steps of the next one. The first is 1.
    int StepCountClient() const { return mBattle.stepCountClient; }
    void SetStepCountClient(int step) { mBattle.stepCountClient = step; }

    /// The length of a step in milliseconds.
    FP FrameLength() const { return mBattle.frameLength; }

    /// The row of the stage; null without a battle.
    const RES::PB_BattleInfo* DataStage() const { return mBattle.dataStage; }

    /// The fight mode of the stage.
    FightMode GetFightMode() const { return mBattle.fightMode; }
    void SetFightMode(FightMode mode) { mBattle.fightMode = mode; }

    /// How steps are fed; set before InitBattle.
    LockStepMode GetLockStepMode() const { return mLockStepMode; }
    void SetLockStepMode(LockStepMode mode) { mLockStepMode = mode; }

    /// The period of the battle.
    EnginePeriod GetEnginePeriod() const { return mBattle.period; }
    void SetEnginePeriod(EnginePeriod period) { mBattle.period = period; }

    /// Changes the period only when it is `previous`.
    void SwitchEnginePeriod(EnginePeriod previous, EnginePeriod next);

    /// The simulation has caught up, and live play is on.
    bool EngineLoadingReady() const { return mBattle.engineLoadingReady; }
    void SetEngineLoadingReady(bool ready);

    /// The engine ended the battle itself.
    bool EngineDoneSelf() const { return mBattle.engineDoneSelf; }

    /// ForceEndBattle has ended the battle, whatever the server reports afterwards.
    bool IsForceEnded() const { return mBattle.forceEnded; }

    /// The server has fallen too far behind the predicted input.
    bool FlagNetworkDisconnect() const { return mBattle.flagNetworkDisconnect; }
    void SetFlagNetworkDisconnect(bool lost) { mBattle.flagNetworkDisconnect = lost; }

    /// A request for missing steps is outstanding; its response clears this.
    bool FlagHistoryRequesting() const { return mBattle.flagHistoryRequesting; }
    void SetFlagHistoryRequesting(bool requesting) { mBattle.flagHistoryRequesting = requesting; }

    /// A catch-up after reconnecting has been reported.
    bool ReconnectRebuild() const { return mBattle.reconnectRebuild; }

    /// The playback speed; only values above 1 count.
    float FrameSpeed() const { return mBattle.frameSpeed; }
    void SetFrameSpeed(float speed) { mBattle.frameSpeed = speed; }

    /// While set, the clock runs no steps.
    bool Paused() const { return mBattle.paused; }
    void SetPaused(bool paused) { mBattle.paused = paused; }

    /// The tutorial holds the ready-go presentation back.
    bool StopReadyCook() const { return mBattle.stopReadyCook; }
    void SetStopReadyCook(bool stop) { mBattle.stopReadyCook = stop; }

    /// When the observed battle ended; 0 while it goes on.
    int64_t ObserverEndTime() const { return mBattle.observerEndTime; }
    void SetObserverEndTime(int64_t time) { mBattle.observerEndTime = time; }

    /// InitBattle begins the battle without waiting for the server's start notice.
    bool AutoBeginBattle() const { return mAutoBeginBattle; }
    void SetAutoBeginBattle(bool begin) { mAutoBeginBattle = begin; }

    /// How many desync notices were handled in this room.
    int ReEnterTimes() const { return mReEnterTimes; }
    void SetReEnterTimes(int times) { mReEnterTimes = times; }

    /// How many of them are handled at most.
    int ReEnterMaxTimes() const { return mReEnterMaxTimes; }
    void SetReEnterMaxTimes(int times) { mReEnterMaxTimes = times; }

    /// The debug switch of the prediction.
    bool PredictionEnable() const { return mPredictionEnable; }
    void SetPredictionEnable(bool enable) { mPredictionEnable = enable; }

private:
    /// What ends with the battle.
    struct State
    {
        int stepCountClient = 0;
        FP frameLength = 60;
        const RES::PB_BattleInfo* dataStage = nullptr;
        FightMode fightMode = FightMode::Invalid;
        EnginePeriod period = EnginePeriod::None;
        ReadyPeriod readyPeriod = ReadyPeriod::None;
        float frameSpeed = 1;
        bool paused = false;
        bool stopReadyCook = false;
        bool engineDoneSelf = false;
        bool forceEnded = false;
        bool engineLoadingReady = false;
        bool flagNetworkDisconnect = false;
        bool flagHistoryRequesting = false;
        bool reconnectRebuild = false;
        FP observerRequestInterval = 0; ///< milliseconds until the next page may be asked for
        int observerTimeDelay = 0;      ///< seconds
        int64_t observerEndTime = 0;
    };

    /// What the battle keeps alive for its objects.
    struct Resources;

    bool TryBuild();
    bool InitManagers();
    bool InitKitchen();
    static void ClearManagers();
    bool IsOver() const { return mBattle.period > EnginePeriod::FlagEnd; }
    bool CanAdvance() const;
    void LimitObserverSpeed();
    void RepairObserverFrames();
    void RepairServerFrames();

    State mBattle;
    std::unique_ptr<Resources> mResources;
    LockStepMode mLockStepMode = LockStepMode::None;
    bool mAutoBeginBattle = false;
    bool mPredictionEnable = true;
    int mReEnterTimes = 0;
    int mReEnterMaxTimes = 1;
};

} // namespace brigade
