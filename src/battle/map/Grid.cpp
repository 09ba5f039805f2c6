/*
 * Keeps the boxes that stand on one cell and derives from them whether it can be walked on. Adding
 * or removing a box recomputes that flag and so replaces a value set by hand. After a search,
 * Backtrace follows the parent marks back from this cell and turns them into a path.
 */
#include "battle/map/Grid.h"

#include "battle/map/LatticeManager.h"
#include "battle/map/bodies/PhysicsBoxComponent.h"

#include <algorithm>

namespace brigade
{

void Grid::Init(int x, int z, int index)
{
    mState.x = x;
    mState.z = z;
    mState.index = index;
}

void Grid::Reset()
{
    // The index becomes 0 too, so the lattice has to empty the cell's slot first.
    mState = {.x = -1, .z = -1};
    mStations.clear();
    mPhyComs.clear();
    ResetFindPathInfo();
}

FPVector2 Grid::GetPos() const
{
    return LatticeManager::Instance()->GetPosByXZ(GridX(), GridZ());
}

void Grid::AddPhyCom(PhysicsBoxComponent& box)
{
    if (std::ranges::find(mPhyComs, &box) != mPhyComs.end())
        return;
    mPhyComs.push_back(&box);
    if (box.ListedStation())
        mStations.push_back(box.ListedStation());
    mState.isMoveAble = box.GetMoveComponent() != nullptr;
    mState.isWalkAble = CalWalkAble();
}

void Grid::RemovePhyCom(PhysicsBoxComponent& box)
{
    if (std::erase(mPhyComs, &box) == 0)
        return;
    RemoveStation(box.ListedStation());
    mState.isWalkAble = CalWalkAble();
}

void Grid::RemoveStation(const Station* station)
{
    std::erase(mStations, station);
}

bool Grid::CalWalkAble() const
{
    int highest = -1;
    bool isWalkAble = false;
    for (const PhysicsBoxComponent* box : mPhyComs)
    {
        // Only a strictly higher priority takes over. An empty cell, or one whose priorities are
        // all below 0, stays blocked.
        if (box->WalkPriority() <= highest)
            continue;
        highest = box->WalkPriority();
        isWalkAble = box->IsWalkAble();
    }
    return isWalkAble;
}

bool Grid::Backtrace(std::vector<FPVector2>& outPath) const
{
    constexpr FP chefRadius = FP::Ratio(4, 10);
    // A unit of 0.5 is narrow, since 0.25 < 0.4; a unit of 1 is not.
    const bool isNarrow = LatticeManager::Instance()->GridUnit() / 2 < chefRadius;

    outPath.assign(1, GetPos());
    for (const Grid* cell = PathParent(); cell; cell = cell->PathParent())
    {
        if (!isNarrow)
        {
            outPath.push_back(cell->GetPos());
        }
        else if (!cell->AppendCornerPoint(outPath))
        {
            outPath.clear();
            return false;
        }
    }
    std::ranges::reverse(outPath);
    return true;
}

bool Grid::AppendCornerPoint(std::vector<FPVector2>& path) const
{
    LatticeManager& lattice = *LatticeManager::Instance();
    const auto isFree = [&](int dx, int dz) { return lattice.IsWalkableAt(GridX() + dx, GridZ() + dz); };
    if (!(isFree(0, 1) || isFree(0, -1)) || !(isFree(-1, 0) || isFree(1, 0)))
        return false;

    // Away from the first blocked corner that has three free cells opposite.
    const FP half = lattice.GridUnit() / 2;
    for (const auto [dx, dz] : {CellIndex{1, 1}, {1, -1}, {-1, 1}, {-1, -1}})
    {
        // With only (-1, -1) blocked and a unit of 0.5, a cell at (2, 2) yields (2.25, 2.25).
        if (!isFree(-dx, -dz) && isFree(0, dz) && isFree(dx, 0) && isFree(dx, dz))
        {
            path.push_back(GetPos() + FPVector2(dx, dz) * half);
            break;
        }
    }
    return true;
}

} // namespace brigade
