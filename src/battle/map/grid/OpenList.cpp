/*
 * Keeps the open set of a grid search: the constructor resets the lattice and seeds the heap with
 * the start cell, then the search takes cells with CloseNext and offers their neighbours to Relax.
 * Costs, parents and flags live in the cells themselves, so two searches over one lattice must not
 * overlap.
 */
#include "battle/map/grid/OpenList.h"

#include "battle/map/LatticeManager.h"

#include <cstdlib>

namespace brigade
{

OpenList::OpenList(const ParamBase& param) : mParam(param)
{
    LatticeManager::Instance()->ResetFindPathInfo();
    mHeap->Clear();
    mHeap->Enqueue(param.StartGrid());
    param.StartGrid()->SetIsOpened(true);
}

Grid* OpenList::CloseNext()
{
    Grid* const cell = mHeap->Dequeue();
    if (cell)
        cell->SetIsClosed(true);
    return cell;
}

void OpenList::Relax(Grid& cell, Grid& parent, FP stepCost)
{
    const FP cost = parent.StartToCurLen() + stepCost;
    // A closed cell is final. On equal cost the first parent stays: a second way of 14 to a cell
    // already reached at 14 changes nothing.
    if (cell.IsClosed() || (cell.IsOpened() && cost >= cell.StartToCurLen()))
        return;

    // The estimate depends only on the cell and the goal, so it is worked out once and reused when
    // a cheaper way turns up.
    if (!cell.CurToEndLen())
        cell.SetCurToEndLen(Estimate(cell, *mParam.EndGrid()));
    cell.SetStartToCurLen(cost);
    cell.SetStartToEndLen(cost + *cell.CurToEndLen());
    cell.SetPathParent(&parent);
    if (cell.IsOpened())
        return;
    mHeap->Enqueue(&cell);
    cell.SetIsOpened(true);
}

FP OpenList::Estimate(const Grid& from, const Grid& to) const
{
    return mParam.HeuristicFunc()(std::abs(from.GridX() - to.GridX()), std::abs(from.GridZ() - to.GridZ()));
}

} // namespace brigade
