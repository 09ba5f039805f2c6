/*
 * Keeps one player's commands in order of arrival and hands them out frame by frame. Add bounds
 * the queue. Take walks it from the front, where a press that must wait holds up whatever came
 * after it, and TakeMoves settles which of the leading moves go out and which are dropped. Take
 * also counts down the chef's steps, one a call, and the pacing rests on that count.
 */
#include "support/standin/CommandPacer.h"

#include <algorithm>

namespace brigade
{

namespace
{

constexpr int StepsOfMove = 2;
constexpr int Portion = 4;
constexpr int MaxMoves = 23; ///< a chef queues no more
constexpr int MaxPresses = 12;
constexpr int StepsOfJitter = 4; ///< a press comes up to so many early

bool IsMove(const ProtoComm::SingleCommand& command)
{
    return command.command_type() == ProtoComm::OPERATE_COMMAND_TYPE_JOYSTICK;
}

bool IsStop(const ProtoComm::SingleCommand& command)
{
    return IsMove(command) && (command.args_size() < 2 || (command.args(0) == 0 && command.args(1) == 0));
}

/// The step for which its player made it; any number, if his client lies.
int64_t StepOf(const ProtoComm::SingleCommand& move)
{
    return move.args_size() > 2 ? move.args(2) : 0;
}

} // namespace

void CommandPacer::Add(const ProtoComm::SingleCommand& command)
{
    const auto moves = std::ranges::count_if(mWaiting, IsMove);
    if (!IsMove(command) && std::ssize(mWaiting) - moves >= MaxPresses)
        return;
    // At the limit the oldest move makes room, so that the newest, perhaps the stop, still gets
    // in.
    if (IsMove(command) && moves >= MaxMoves)
        mWaiting.erase(std::ranges::find_if(mWaiting, IsMove));
    mWaiting.push_back(command);
}

std::vector<ProtoComm::SingleCommand> CommandPacer::Take()
{
    if (--mStepsLeft < 0 && mIsRunning)
        ++mRunUntil;

    std::vector<ProtoComm::SingleCommand> taken;
    while (!mWaiting.empty())
    {
        if (IsMove(mWaiting.front()))
        {
            if (mStepsLeft > 0 && HasBacklog())
                break;
            TakeMoves(taken);
        }
        else
        {
            // A press may go out with up to 4 steps left, but once held back it waits for 0.
            mIsLate = mStepsLeft > (mIsLate ? 0 : StepsOfJitter);
            if (mIsLate)
                break;
            taken.push_back(mWaiting.front());
            mWaiting.pop_front();
        }
    }
    return taken;
}

void CommandPacer::TakeMoves(std::vector<ProtoComm::SingleCommand>& taken)
{
    // After a move of step 100, mRunUntil is 102, and 105 after three frames on his own. Of a
    // backlog, moves 102 and 104 are then dropped.
    while (HasBacklog() && StepOf(mWaiting.front()) < mRunUntil)
        mWaiting.pop_front();
    // Also who lets go just after a press has stopped.
    const bool isStillRunning = HasBacklog() && std::none_of(EndOfMoves() - 1, mWaiting.end(), IsStop);
    if (isStillRunning && mIsCatchingUp)
        mWaiting.erase(mWaiting.begin(), EndOfMoves() - Portion);
    mIsCatchingUp = isStillRunning && !mIsCatchingUp;

    // With a backlog no steps are left here, so more than 4 moves wait and a portion is there to
    // take.
    const auto end = mIsCatchingUp ? mWaiting.begin() + Portion : EndOfMoves();
    mIsRunning = !IsStop(*(end - 1));
    mRunUntil = mIsRunning ? std::max(mRunUntil, StepOf(*(end - 1)) + StepsOfMove) : 0;
    mStepsLeft = std::max(mStepsLeft, 0) + static_cast<int>(end - mWaiting.begin()) * StepsOfMove;
    taken.insert(taken.end(), mWaiting.begin(), end);
    mWaiting.erase(mWaiting.begin(), end);
}

CommandPacer::Commands::iterator CommandPacer::EndOfMoves()
{
    return std::ranges::find_if_not(mWaiting, IsMove);
}

bool CommandPacer::HasBacklog()
{
    // 2 steps left and 3 moves make 8, which is no backlog; a fourth move makes 10.
    return std::max(mStepsLeft, 0) + (EndOfMoves() - mWaiting.begin()) * StepsOfMove > Portion * StepsOfMove;
}

} // namespace brigade
