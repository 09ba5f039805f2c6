/*
 * Counts battle time up to a duration and then calls back, once or in a loop. Update does the
 * work, while the other methods only set the flags and the elapsed time that it reads.
 */
#include "battle/entities/FixTimer.h"

#include "battle/engine/EvolutionManager.h"

namespace brigade
{

FixTimer::FixTimer(FP duration, Action onComplete, bool loop)
    : mDuration(duration), mOnComplete(std::move(onComplete)), mIsLooped(loop)
{
    Reset();
}

FixTimer::FixTimer(FP duration, TimerAction onComplete, bool loop)
    : FixTimer(NoId, duration, std::move(onComplete), loop)
{
}

FixTimer::FixTimer(int id, FP duration, TimerAction onComplete, bool loop)
    : mId(id), mDuration(duration), mOnCompleteWithTimer(std::move(onComplete)), mIsLooped(loop)
{
    Reset();
}

void FixTimer::Reset()
{
    EvolutionManager::LogTrack(TraceId::FixTimerReset);
    mIsCancelled = false;
    mIsCompleted = false;
    mElapsed = 0;
}

void FixTimer::Update(FP deltaTime)
{
    if (IsDone() || mIsPaused)
        return;
    mElapsed += deltaTime;
    if (mDuration <= 0 || mElapsed < mDuration)
        return;

    // The callbacks run before the state changes below, so they still see the full elapsed time. A
    // looped timer of 1000 with steps of 300 fires at 1200 and then starts from 0, not from 200.
    if (mOnComplete)
        mOnComplete();
    if (mOnCompleteWithTimer)
        mOnCompleteWithTimer(*this);

    if (mIsLooped)
        mElapsed = 0;
    else
        mIsCompleted = true;
}

void FixTimer::Cancel()
{
    if (!IsDone())
        mIsCancelled = true;
}

void FixTimer::Pause()
{
    if (!IsDone())
        mIsPaused = true;
}

void FixTimer::Resume()
{
    if (!IsDone())
        mIsPaused = false;
}

} // namespace brigade
