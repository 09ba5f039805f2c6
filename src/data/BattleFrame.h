#pragma once

#include "data/SingleCommand.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace brigade
{

/// What one seat does in a step, in the order in which it runs.
struct SeatCommands
{
    int32_t seat = 0; ///< the chef's index in the battle's list of chefs
    std::span<const SingleCommand> commands;
};

/// One lockstep frame: the commands of every seat that acted. A reused frame allocates nothing.
class BattleFrame
{
public:
    int32_t step = 0;

    /// Forgets all seats.
    void Clear()
    {
        mSeats.clear();
        mCommands.clear();
    }

    /// Adds a seat that acted. It counts as active even when no command follows.
    void AddSeat(int32_t seat) { mSeats.push_back({seat, mCommands.size()}); }

    /// Adds a command to the seat that was added last.
    void AddCommand(const SingleCommand& command) { mCommands.push_back(command); }

    size_t SeatCount() const { return mSeats.size(); }

    /// The seats come in the order in which they act.
    SeatCommands Seat(size_t index) const
    {
        const size_t begin = mSeats[index].firstCommand;
        const size_t end = index + 1 < mSeats.size() ? mSeats[index + 1].firstCommand : mCommands.size();
        return {mSeats[index].seat, std::span(mCommands).subspan(begin, end - begin)};
    }

private:
    struct Entry
    {
        int32_t seat;
        size_t firstCommand;
    };

    std::vector<Entry> mSeats;
    std::vector<SingleCommand> mCommands;
};

} // namespace brigade
