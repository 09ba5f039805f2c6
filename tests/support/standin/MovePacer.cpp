/*
 * Paces the stick commands of one player by the steps his chef still has to run. Add keeps the
 * newest 24, and Take, which counts one step a call, returns nothing, everything or a portion of
 * them. Of a long backlog, one call takes the oldest 4, and the next that takes any keeps just the
 * newest 4 if he still runs.
 */
#include "support/standin/MovePacer.h"

#include <algorithm>

namespace brigade
{

namespace
{

constexpr int StepsOfMove = 2;
constexpr int Portion = 4;
constexpr size_t MaxWaiting = 24; ///< more than a client sends before it notices that the line is down

bool IsStop(const ProtoComm::SingleCommand& move)
{
    return move.args_size() < 2 || (move.args(0) == 0 && move.args(1) == 0);
}

/// The step for which its player made it.
int StepOf(const ProtoComm::SingleCommand& move)
{
    return move.args_size() > 2 ? move.args(2) : 0;
}

} // namespace

void MovePacer::Add(const ProtoComm::SingleCommand& move)
{
    mWaiting.push_back(move);
    if (mWaiting.size() > MaxWaiting)
        mWaiting.pop_front();
}

std::vector<ProtoComm::SingleCommand> MovePacer::Take()
{
    if (--mStepsLeft < 0 && mIsRunning)
        ++mRunUntil;
    if (mWaiting.empty() || (mStepsLeft > 0 && HasBacklog()))
        return {};

    // The loop ends as soon as the backlog does, with 4 commands left, so taken is not empty
    // below.
    while (HasBacklog() && StepOf(mWaiting.front()) < mRunUntil)
        mWaiting.pop_front();
    const bool isStillRunning = HasBacklog() && !IsStop(mWaiting.back());
    if (isStillRunning && mIsCatchingUp)
        mWaiting.erase(mWaiting.begin(), mWaiting.end() - Portion);
    mIsCatchingUp = isStillRunning && !mIsCatchingUp;

    const auto end = mIsCatchingUp ? mWaiting.begin() + Portion : mWaiting.end();
    std::vector<ProtoComm::SingleCommand> taken(mWaiting.begin(), end);
    mWaiting.erase(mWaiting.begin(), end);
    mIsRunning = !IsStop(taken.back());
    mRunUntil = StepOf(taken.back()) + StepsOfMove;
    // Three commands taken with 1 step left make 7.
    mStepsLeft = std::max(mStepsLeft, 0) + static_cast<int>(taken.size()) * StepsOfMove;
    return taken;
}

bool MovePacer::HasBacklog() const
{
    return std::max(mStepsLeft, 0) + std::ssize(mWaiting) * StepsOfMove > Portion * StepsOfMove;
}

} // namespace brigade
