/*
 * Marches along a ray in steps of 0.4, gathers the stations of the cells in which the samples
 * fall, then adds the chefs who stand in those cells. A hit therefore means sharing a cell with a
 * sample, not touching an object's shape.
 */
#include "battle/ai/navigation/Physics.h"

#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/map/LatticeManager.h"

#include <algorithm>

namespace brigade
{
namespace
{

/// Examines the cell of a sample, once; false outside the lattice. Samples are looked up by their whole units.
bool CrossCell(FPVector sample, std::vector<const Grid*>& crossed, std::vector<AbstractMoveable*>& met)
{
    const Grid* const cell = LatticeManager::Instance()->GetGridByPos(FP::Floor(sample.X), FP::Floor(sample.Z));
    if (!cell || std::ranges::count(crossed, cell) > 0)
        return cell != nullptr;

    crossed.push_back(cell);
    for (AbstractMoveable* const station : cell->Stations())
    {
        if (std::ranges::count(met, station) == 0)
            met.push_back(station);
    }
    return true;
}

} // namespace

bool Physics::Raycast(AbstractMoveable* mover, FPVector origin, FPVector direction, FP maxDistance, RaycastHit& hit)
{
    constexpr FP Stride = FP::Ratio(4, 10);
    direction.Normalize();
    hit.hitObjects.clear();

    PooledList<const Grid*> crossed;
    // The count is cut to a whole number: a distance of 1 gives 2.5, so samples at 0 and 0.4, and
    // the end point is examined after the loop.
    const int samples = (maxDistance / Stride).AsInt();
    for (int i = 0; i < samples; ++i)
    {
        // This ends the search before the chefs are added and the mover is taken out, so
        // hitObjects may be empty although the result is true.
        if (!CrossCell(origin + direction * FP(i) * Stride, crossed, hit.hitObjects))
            return true;
    }
    CrossCell(origin + direction * maxDistance, crossed, hit.hitObjects);

    for (Player* const chef : MoveableManager::Instance()->GetAllPlayers())
    {
        const FPVector position = chef->Position();
        // A chef outside the lattice has a null cell, which crossed never holds.
        if (std::ranges::count(crossed, LatticeManager::Instance()->GetGridByPos(position.X, position.Z)) > 0)
            hit.hitObjects.push_back(chef);
    }
    std::erase(hit.hitObjects, mover);
    return !hit.hitObjects.empty();
}

bool Physics::Raycast(AbstractMoveable* mover, FPVector origin, FPVector direction, FP maxDistance)
{
    RaycastHit hit;
    return Raycast(mover, origin, direction, maxDistance, hit);
}

bool Physics::Raycast(FPVector origin, FPVector direction, FP maxDistance)
{
    return Raycast(nullptr, origin, direction, maxDistance);
}

} // namespace brigade
