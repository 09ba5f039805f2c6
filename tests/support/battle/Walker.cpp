/*
 * Turns a goal into stick directions, one decision per call. Both Approach methods work out where
 * the chef is now, choose a direction and hand it to Steer, which remembers between calls whether
 * the chef was moving. For a station beyond the neighbouring cells, NextCell searches the lattice
 * anew each time, so the way adapts as other chefs move.
 */
#include "support/battle/Walker.h"

#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/map/LatticeManager.h"

#include <utility>

namespace brigade
{

namespace
{

FPVector Flat(FPVector vector)
{
    return {vector.X, 0, vector.Z};
}

} // namespace

bool Walker::Approach(FPVector place)
{
    // A stick command lasts two steps, in which a chef walks less than twice this far.
    const FP closeEnough = FP(2) / 10;
    const FPVector offset = Flat(place - mBattle.Chef(mSeat).Position());
    return Steer(offset.Magnitude() > closeEnough ? offset.Normalized() : FPVector());
}

bool Walker::Approach(const Station& station)
{
    Player& chef = mBattle.Chef(mSeat);
    const Cell here = CellOf(chef.Position());
    // Within one cell, counted along the axes, no search is needed: the chef walks at the station
    // until it is highlighted.
    const Cell target = CellOf(station.Position());
    if (std::abs(here.x - target.x) + std::abs(here.z - target.z) <= 1)
        return Steer(chef.GetHighLightTarget() == &station ? FPVector()
                                                           : Flat(station.Position() - chef.Position()).Normalized());

    const auto next = NextCell(here, target);
    Steer(next ? Flat(FPVector(next->x, 0, next->z) - chef.Position()).Normalized() : FPVector());
    return false;
}

Cell Walker::CellOf(FPVector position)
{
    return {FP::Round(position.X).AsInt(), FP::Round(position.Z).AsInt()};
}

bool Walker::IsFloor(Cell cell)
{
    // Plans start at (0, 0), and none is this large; the lattice logs what lies beyond it.
    constexpr int limit = 90;
    return cell.x >= 0 && cell.z >= 0 && cell.x < limit && cell.z < limit &&
           LatticeManager::Instance()->IsWalkableAt(cell.x, cell.z);
}

std::optional<Cell> Walker::NextCell(Cell from, Cell target)
{
    // Cells with chefs count as seen, so the search goes around them. The walking chef's own cell
    // is among them, so the loop must compare with from before it tries to insert.
    CellSet seen;
    for (const Player* chef : MoveableManager::Instance()->GetAllPlayers())
        seen.insert(CellOf(chef->Position()));

    // Breadth first from the target.
    std::vector<Cell> open{target};
    for (size_t i = 0; i < open.size(); ++i)
        for (const Cell side : Sides)
        {
            const Cell cell = open[i] + side;
            // Searching backwards makes the cell that touches from the next step: for target (5,
            // 3) and from (3, 3), a free (4, 3) joins open and is returned.
            if (cell == from)
                return open[i];
            if (seen.insert(cell).second && IsFloor(cell))
                open.push_back(cell);
        }
    return std::nullopt;
}

bool Walker::Steer(FPVector direction)
{
    // After a movement, the first zero direction is sent as a stop and answers false. The next one
    // sends nothing and answers true.
    const bool wasMoving = std::exchange(mIsMoving, direction != FPVector());
    if (wasMoving || mIsMoving)
        mBattle.Stick(mSeat, direction);
    return !wasMoving && !mIsMoving;
}

} // namespace brigade
