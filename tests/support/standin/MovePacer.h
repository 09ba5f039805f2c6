#pragma once

#include <deque>
#include <vector>

#include "common_struct.pb.h"

namespace brigade
{

/// Decides which of a player's stick commands get into which frame. While the line is steady, each gets into the next.
///
/// After a stall, a second's commands come at once, spread over a few frames. With all of them in his queue, the chef
/// would trail his player for many seconds. So those are dropped during which he ran on by himself, and he gets the
/// rest in portions: all of them if his player has stopped by then, since they lead to where that player sees him, and
/// else only the newest.
class MovePacer
{
public:
    void Add(const ProtoComm::SingleCommand& move);

    /// The commands for the next frame, oldest first. To be called once a frame.
    std::vector<ProtoComm::SingleCommand> Take();

    /// Forgets those that wait.
    void Clear() { mWaiting.clear(); }

private:
    /// Whether the chef would have more than a portion to run.
    bool HasBacklog() const;

    std::deque<ProtoComm::SingleCommand> mWaiting;
    int mStepsLeft = 0;         ///< until the chef has run all that was taken; negative since then
    int mRunUntil = 0;          ///< the step of his player's clock that he has got to
    bool mIsRunning = false;    ///< the last command that was taken has a direction
    bool mIsCatchingUp = false; ///< the first portion of a backlog was taken
};

} // namespace brigade
