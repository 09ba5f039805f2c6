/*
 * Closes cells from the open list one by one and relaxes their neighbours until the end cell is
 * closed, then traces the path back from it. The end is tested on closing, not on first sight,
 * because a cheaper way to it may still turn up.
 */
#include "battle/map/grid/AStarFinder.h"

#include "battle/map/LatticeManager.h"
#include "battle/map/grid/OpenList.h"

namespace brigade
{

bool AStarFinder::FindPath(const AStarParam& param, std::vector<FPVector2>& outPath)
{
    if (!param.StartGrid() || !param.EndGrid())
        return false;

    OpenList open(param);
    const auto neighbours = ClassPoolManager::Take<std::vector<Grid*>>();
    while (Grid* const cell = open.CloseNext())
    {
        if (cell == param.EndGrid())
            return cell->Backtrace(outPath);

        neighbours->clear();
        LatticeManager::Instance()->GetNeighbors(*cell, param.GetDiagonalMovement(), *neighbours);
        for (Grid* next : *neighbours)
        {
            const bool isSide = next->GridX() == cell->GridX() || next->GridZ() == cell->GridZ();
            open.Relax(*next, *cell, isSide ? FP::One : FP::Sqrt_2);
        }
    }
    return false;
}

} // namespace brigade
