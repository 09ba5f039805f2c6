/*
 * Keeps a chef's movement input in order and hands out at most one entry per step. Advance pops
 * the front entry into the current one, which stays in place when nothing waits. Pop needs a
 * filled queue, which Advance makes sure of.
 */
#include "battle/entities/player/MoveQueue.h"

namespace brigade
{
namespace
{

// With 45 entries a push is still taken and brings them to 47, the room that the constructor
// reserves.
constexpr size_t MaxWaitingBeforePush = 45;
constexpr size_t NormalWaiting = 2; ///< one command
constexpr int BacklogStepsBeforeMerge = 31;

} // namespace

MoveQueue::MoveQueue()
{
    mWaiting.reserve(MaxWaitingBeforePush + 2);
}

bool MoveQueue::PushStick(FPVector direction, int frame)
{
    if (mWaiting.size() > MaxWaitingBeforePush)
        return false;
    const FPVector axis = direction.Normalized();
    mWaiting.push_back({.ClientFrame = frame, .AxisOriginal = axis, .Axis = axis});
    mWaiting.push_back({.ClientFrame = frame + 1, .AxisOriginal = axis, .Axis = axis});
    return true;
}

void MoveQueue::Replace(FPVector direction)
{
    const FPVector axis = direction.Normalized();
    mWaiting.assign(1, {.AxisOriginal = axis, .Axis = axis});
}

bool MoveQueue::Advance()
{
    if (!mWaiting.empty() && mWaiting.front().ClientFrame == 0)
    {
        mCurrent = Pop();
        return false;
    }

    while (!mWaiting.empty() && mWaiting.front().ClientFrame < mInvalidFrame)
        Pop();
    if (mWaiting.empty())
        return false;

    // The steps counted need not be consecutive. On the 32nd with more than two entries waiting,
    // two become one with their directions added, so (1, 0, 0) twice gives (2, 0, 0).
    if (mCurrent && mWaiting.size() > NormalWaiting && ++mBacklogSteps > BacklogStepsBeforeMerge)
    {
        mBacklogSteps = 0;
        const FPVector skipped = Pop().AxisOriginal;
        mCurrent = Pop();
        mCurrent->Axis = mCurrent->AxisOriginal + skipped;
        mCurrent->ExecuteExtra = true;
        return false;
    }

    const bool isFirst = !mCurrent;
    mCurrent = Pop();
    return isFirst;
}

void MoveQueue::Clear()
{
    mCurrent.reset();
    mWaiting.clear();
    mBacklogSteps = 0;
    mInvalidFrame = 0;
}

PredictionLogicData MoveQueue::Pop()
{
    const PredictionLogicData first = mWaiting.front();
    mWaiting.erase(mWaiting.begin());
    return first;
}

} // namespace brigade
