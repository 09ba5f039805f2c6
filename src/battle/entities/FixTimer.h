#pragma once

#include "fixedpoint/FP.h"

#include <functional>

namespace brigade
{

/// A countdown in battle time, in milliseconds. A duration of 0 or less never fires and only measures.
class FixTimer
{
public:
    static constexpr int NoId = -1;

    using Action = std::function<void()>;
    using TimerAction = std::function<void(FixTimer&)>;

    /// A timer that only measures. Unlike the other constructors, which end in Reset, it is not traced.
    FixTimer() = default;
    FixTimer(FP duration, Action onComplete, bool loop = false);
    FixTimer(FP duration, TimerAction onComplete, bool loop = false);
    FixTimer(int id, FP duration, TimerAction onComplete, bool loop = false);

    int ID() const { return mId; }
    FP Duration() const { return mDuration; }
    void SetDuration(FP duration) { mDuration = duration; }
    /// The time since the last reset or firing.
    FP ElapsedDuration() const { return mElapsed; }
    /// Completed or cancelled.
    bool IsDone() const { return mIsCompleted || mIsCancelled; }

    /// Starts again from zero; a paused timer stays paused. Traced.
    void Reset();
    /// Fires when the duration is reached. A looped timer drops the overshoot.
    void Update(FP deltaTime);

    /// These three do nothing to a timer that is done.
    void Cancel();
    void Pause();
    void Resume();

private:
    int mId = NoId;
    FP mDuration;
    FP mElapsed;
    Action mOnComplete;
    TimerAction mOnCompleteWithTimer;
    bool mIsLooped = false;
    bool mIsPaused = false;
    bool mIsCancelled = false;
    bool mIsCompleted = false;
};

} // namespace brigade
