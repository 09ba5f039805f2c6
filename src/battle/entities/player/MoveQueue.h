#pragma once

#include "fixedpoint/FPVector.h"

#include <optional>
#include <span>
#include <vector>

namespace brigade
{

/// One step's worth of a chef's movement input.
struct PredictionLogicData
{
    int ClientFrame = 0;       ///< the frame that its sender predicted; 0 for a robot's entry, which acts in every step
    bool ExecuteDone = false;  ///< an entry with a frame acts once
    FPVector AxisOriginal;     ///< the received direction, normalised
    FPVector Axis;             ///< the direction to execute: the sum of two when entries were merged
    bool ExecuteExtra = false; ///< merged
};

/// A chef's movement entries: the current one and those that wait. A long queue drains by merging entries.
class MoveQueue
{
public:
    MoveQueue();

    /// Queues a stick command for its frame and the next; false when the queue is full.
    bool PushStick(FPVector direction, int frame);
    /// Replaces all waiting entries by one without a frame.
    void Replace(FPVector direction);
    /// Entries of earlier frames will be discarded.
    void InvalidateBefore(int frame) { mInvalidFrame = frame; }
    /// Picks this step's entry. True when it is the first one ever, and a stick's.
    bool Advance();
    void Clear();

    /// Null until the first entry is consumed.
    PredictionLogicData* Current() { return mCurrent ? &*mCurrent : nullptr; }
    const PredictionLogicData* Current() const { return mCurrent ? &*mCurrent : nullptr; }
    std::span<const PredictionLogicData> Waiting() const { return mWaiting; }

private:
    PredictionLogicData Pop();

    std::optional<PredictionLogicData> mCurrent;
    std::vector<PredictionLogicData> mWaiting;
    int mBacklogSteps = 0; ///< steps with a backlog since the last merge
    int mInvalidFrame = 0;
};

} // namespace brigade
