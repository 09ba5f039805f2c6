#pragma once

#include "battle/stages/AbstractStageMode.h"
#include "battle/stages/conditions/OverObserver.h"
#include "battle/types/FightMode.h"
#include "battle/types/FireType.h"
#include "core/Singleton.h"

#include <functional>
#include <memory>
#include <span>
#include <vector>

namespace RES
{
class PB_BattleInfo;
}

namespace brigade
{

/// Owns the rules of the running battle: its stage mode, and the end conditions that the mode asks for.
class LogicStageManager : public Singleton<LogicStageManager>
{
public:
    /// Chooses the mode of the engine's stage and initialises it. False when the stage has no valid fight mode or lacks
    /// that mode's row, which is logged: the battle must be refused.
    bool Initialize();

    /// Play begins. The stage clock has run since the first step, so nothing is left to do.
    void Start() {}

    /// Steps the mode, then every end condition, unless the clock is stopped.
    void Update(FP deltaTime);

    /// Starts or stops the stage clock, and with it the mode and the end conditions.
    void ChangeCountDown(bool start);
    bool IsClockRunning() const { return mStartTimeCount; }

    /// Calls back after so many milliseconds of battle time; while the clock stands, from its next start on.
    void AddTimer(FP duration, std::function<void()> onComplete);

    /// Asks the mode to end the battle.
    void RaceOver();

    /// Runs the mode's game over.
    void EndBattle();

    /// Drops the end conditions and clears the mode, which stays until the next battle replaces it.
    void Clear() override;

    /// Makes an end condition and starts it. An unknown type is logged and left out.
    void AddOverObserver(OverConditionType type, int param, int id, OverConditionWinType outcomeType,
                         std::span<const int> startParam, std::span<const int> spParam, Team team);

    /// The end conditions, in the order in which they were added and are stepped.
    std::span<const std::unique_ptr<OverObserver>> GetOverObservers() const { return mOverObservers; }

    /// The value of the first end condition of a type; 0 when there is none.
    int GetObserverValue(OverConditionType type) const;

    /// When a watched battle ended, counted from the start of its room; 0 while it goes on.
    int EndTime() const;

    /// The stage mode; null before the first battle.
    AbstractStageMode* RaceMode() const { return mRaceMode.get(); }

    /// The mode's elapsed time in milliseconds; 0 without a mode.
    int ElapsedTime() const { return mRaceMode ? mRaceMode->ElapsedTime() : 0; }

    /// Whether less than a minute is left of the order book's battle time; false until there is a book.
    bool InLastMinute() const;

    /// The battle's stage row, and its fight mode.
    const RES::PB_BattleInfo* DataStage() const { return mDataStage; }
    FightMode BattleMode() const { return mBattleMode; }

    /// How fire behaves on this stage.
    FireType GetFireType() const { return mFireType; }
    void SetFireType(FireType fireType) { mFireType = fireType; }

private:
    struct WaitingTimer
    {
        FP duration;
        std::function<void()> onComplete;
    };

    bool StartModeOfStage();
    bool StartMode(const DataFormula* data, std::unique_ptr<AbstractStageMode> (*newMode)());

    std::unique_ptr<AbstractStageMode> mRaceMode;
    std::vector<std::unique_ptr<OverObserver>> mOverObservers;
    std::vector<WaitingTimer> mWaitingTimers; ///< for the clock to start
    const RES::PB_BattleInfo* mDataStage = nullptr;
    FightMode mBattleMode = FightMode::Invalid;
    FireType mFireType = FireType::NotBurn;
    bool mStartTimeCount = false;
};

} // namespace brigade
