#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "common_struct.pb.h"

namespace brigade
{

/// Decides which of a player's commands get into which frame. While the line is steady, each gets into the next.
///
/// After a stall, a second's commands come at once, spread over a few frames. With all moves in his queue, the chef
/// would trail his player for many seconds. So those are dropped during which he ran on by himself, and he gets the
/// rest in portions: all of them if his player has stopped by then, since they lead to where that player sees him, and
/// else only the newest. A press waits until he has got there.
class CommandPacer
{
public:
    /// Drops a press when too many wait.
    void Add(const ProtoComm::SingleCommand& command);

    /// The commands for the next frame, oldest first. To be called once a frame.
    std::vector<ProtoComm::SingleCommand> Take();

private:
    using Commands = std::deque<ProtoComm::SingleCommand>;

    /// The end of the moves that come before the first press.
    Commands::iterator EndOfMoves();
    /// Whether the chef would have more than a portion of them to run.
    bool HasBacklog();
    /// Picks from those moves.
    void TakeMoves(std::vector<ProtoComm::SingleCommand>& taken);

    Commands mWaiting;
    int mStepsLeft = 0;         ///< until the chef has run all that was taken; negative since then
    int64_t mRunUntil = 0;      ///< the step of his player's clock that he has got to; 0 while he stands
    bool mIsRunning = false;    ///< the last move that was taken has a direction
    bool mIsLate = false;       ///< a press waits for him
    bool mIsCatchingUp = false; ///< the first portion of a backlog was taken
};

} // namespace brigade
