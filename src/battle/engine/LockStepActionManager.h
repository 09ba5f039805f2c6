#pragma once

#include "battle/engine/AxesDirection.h"
#include "core/Singleton.h"
#include "data/BattleFrame.h"

#include <deque>
#include <vector>

namespace brigade
{

/// The command store: keeps the commands of each step until it runs, knows which steps are missing, and turns the local
/// stick into commands. Nothing is stored before Initialize.
class LockStepActionManager : public Singleton<LockStepActionManager>
{
public:
    /// No battle lasts this long, more than a day; a step beyond it is logged and dropped.
    static constexpr int MaxStep = 1 << 22;

    /// Empties the store and opens it.
    void Initialize();

    /// Empties the store, closes it and releases the stick.
    void Clear() override;

    /// Stores a local command of a seat for the next step.
    void AddLockStepAction(int seat, const SingleCommand& command);

    /// Stores a local command of a seat for any step, after those it has.
    void AddLockStepAction(int step, int seat, const SingleCommand& command);

    /// Stores a received step. It replaces what is stored for that step, except in the mode LocalServerTime.
    void AddLockStepAction(const BattleFrame& received);

    /// Whether the next step may run: its commands are there, or the mode waits for none.
    bool ReadyForNextStep() const;

    /// Runs the commands of the current step, seat by seat.
    void GameFrameTurn();

    /// Runs the commands of one seat.
    void RunUnitActions(SeatCommands entry);

    /// Keeps the local input from falling behind a step.
    void EnsureStepCountAxes(int frame);

    /// Moves the local input on by a step, and tells the view.
    void AxesPredictionBegin();

    /// Tells the view that a step has run.
    void AxisPredictionRevise();

    /// Tells the view that the steps of this frame have run.
    void AxesPredictionEnd();

    /// Makes the stick command for a step, if one is due, and sends or stores it as the mode says.
    void TryGenOptionAxes(int frame);

    /// Releases a held stick, and tells the server: the other clients' battle goes on.
    void ReleaseStick();

    /// A stick value as a command.
    static SingleCommand MadeAxesData(AxesDirection axes);

    /// The step of the local input; ahead of the simulation while it is predicted.
    int StepCountAxes() const { return mSteps.axes; }
    void SetStepCountAxes(int step) { mSteps.axes = step; }

    /// The highest step received.
    int StepCountServer() const { return mSteps.server; }
    void SetStepCountServer(int step) { mSteps.server = step; }

    /// The highest step that was found missing.
    int StepCountHiatus() const { return mSteps.hiatus; }
    void SetStepCountHiatus(int step) { mSteps.hiatus = step; }

    /// The first step that has not come in sequence.
    int StepCountBeginHiatus() const { return mSteps.beginHiatus; }
    void SetStepCountBeginHiatus(int step) { mSteps.beginHiatus = step; }

    /// The stick's direction in world space.
    Vector3 Axes() const { return mStick.axes; }
    void SetAxes(Vector3 axes) { mStick.axes = axes; }

    /// The last stick command.
    AxesDirection CurrentAxes() const { return mStick.command; }

private:
    struct Counters
    {
        int axes = 0;
        int server = 0;
        int hiatus = 0;
        int beginHiatus = 1;
        int taken = 0; ///< the last step whose commands were taken out to run
    };

    struct Stick
    {
        Vector3 axes;
        Vector3 previousAxes; ///< when the last command was made
        AxesDirection command;
    };

    struct Entry
    {
        bool known = false;              ///< received, or given a local command
        BattleFrame* commands = nullptr; ///< null when there are none, or they have run
    };

    bool IsStopLost() const;
    bool IsKnown(int step) const;
    Entry* Enter(int step);
    BattleFrame& CommandsOf(Entry& entry);
    void Recycle(BattleFrame* commands);
    void TrackGaps(int step);

    Counters mSteps;
    Stick mStick;
    std::vector<Entry> mEntries;     ///< by step
    std::deque<BattleFrame> mFrames; ///< all that were ever needed at once
    std::vector<BattleFrame*> mIdleFrames;
};

} // namespace brigade
