#pragma once

#include "battle/entities/AbstractEventable.h"
#include "battle/types/OverConditionWinType.h"
#include "battle/types/Team.h"
#include "fixedpoint/FP.h"

#include <memory>

namespace brigade
{

class DataFormula;
struct BattleStatistics;

/// The rules by which a battle ends and is won. The base holds the stage clock, the stars and the usual game over.
class AbstractStageMode : public AbstractEventable
{
public:
    /// The sounds of the last seconds on the stage's clock, as resource ids.
    static constexpr int CountdownSound = 30003023;
    static constexpr int LastSecondSound = 30001083;

    AbstractStageMode();
    ~AbstractStageMode() override;

    /// Sets the clock to the battle time and schedules the final-time buff. The data is of the mode's own kind.
    virtual void Initialize(const DataFormula* data);

    /// Moves the clock by the whole milliseconds of a step.
    virtual void Update(FP deltaTime);

    /// Decides the battle and asks the engine to end it. False when that has happened before.
    virtual bool SetDone();

    /// For the developers' command to win or lose: lets a team do so when SetDone follows. The command itself has
    /// already changed the scores.
    virtual void Decide(Team /*team*/, bool /*wins*/) {}

    /// Reports the finished battle; the engine calls it in place of the step after SetDone.
    virtual void GameOver();

    void Clear() override;

    /// The opening story has ended. Only stages with a story do anything here, and in the next two.
    virtual void StartBattle() {}

    /// The closing story has ended.
    virtual void SetStoryDone() {}

    /// Reports a battle that had no battle server.
    virtual void SendGameResult() {}

    /// What a serve adds to a team's clock in a live race: never beyond the battle time.
    virtual FP GetIncreaseTime(FP curTime) const;

    /// What a serve takes from another team's clock: at most what is left.
    virtual FP GetReduceTime(FP leftTime) const;

    /// What an expired order takes from its team's clock: at most what is left.
    virtual FP GetOrderOutReduceTime(FP leftTime) const;

    /// All stars: those of thresholds passed and those of the current score.
    virtual int GetStarCount() const { return mStartCount + mScoreStarCount; }

    /// The stars won and lost by passing thresholds; setting them tells the scripts.
    int StartCount() const { return mStartCount; }
    void SetStartCount(int count);

    /// The stars that the current score is worth.
    int ScoreStarCount() const { return mScoreStarCount; }
    void SetScoreStarCount(int count) { mScoreStarCount = count; }

    /// The time left, in milliseconds; it may go below 0.
    int Seconds() const { return mSeconds; }
    void SetSeconds(int milliseconds) { mSeconds = milliseconds; }

    /// The time run, in milliseconds.
    int ElapsedTime() const { return mElapsedTime; }

    /// Whether the end is decided.
    bool CheckDone() const { return mDone; }

    /// Whether the final-time buff is on.
    bool InSuperMode() const { return mInSuperMode; }

    /// The mode's order configuration; null after Clear.
    const DataFormula* DataRace() const { return mDataRace; }

    /// The report that was sent last, or null.
    const BattleStatistics* SettleMsg() const { return mSettleMsg.get(); }

    /// Plays a sound on entering each of the last five seconds.
    void LeftSecondsAudio();

protected:
    /// Adds the end condition that ends the battle when the clock has run out.
    void AddClockCondition(OverConditionWinType outcome) const;

    /// Builds the report and keeps it as SettleMsg.
    const BattleStatistics& Settle(bool isEnd);

    /// Tells the monitoring service and the game server how the battle went, as far as each must know.
    static void ReportOutcome();

    /// Whether the local player's team has won.
    static bool LocalTeamWon();

private:
    static constexpr int NoAlarm = -1000;

    void StartSuperMode();

    const DataFormula* mDataRace = nullptr;
    std::unique_ptr<BattleStatistics> mSettleMsg;
    int mStartCount = 0;
    int mScoreStarCount = 0;
    int mSeconds = 0;
    int mElapsedTime = 0;
    int mLastAlarmSecond = NoAlarm;
    bool mDone = false;
    bool mInSuperMode = false;
};

} // namespace brigade
