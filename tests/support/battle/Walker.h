#pragma once

#include "plans/Cell.h"
#include "support/battle/LocalBattle.h"

#include <optional>

namespace brigade
{

class Station;

/// Steers a chef by stick commands alone, as a player would. Call it before every second step.
class Walker
{
public:
    Walker(LocalBattle& battle, int seat) : mBattle(battle), mSeat(seat) {}

    /// Heads straight for a place; true once the chef stands there.
    bool Approach(FPVector place);

    /// Heads for a station, around whatever stands on the floor; true once the chef stands in front of it and faces it.
    bool Approach(const Station& station);

    /// The cell of a position, and whether chefs can stand there.
    static Cell CellOf(FPVector position);
    static bool IsFloor(Cell cell);

    /// The first cell on the shortest way to a neighbour of the target.
    static std::optional<Cell> NextCell(Cell from, Cell target);

private:
    /// Sends a direction, and answers whether the chef was already standing and stays so.
    bool Steer(FPVector direction);

    LocalBattle& mBattle;
    int mSeat;
    bool mIsMoving = false;
};

} // namespace brigade
