#pragma once

#include "battle/map/Grid.h"
#include "battle/map/grid/MinHeap.h"
#include "battle/map/grid/SearchParam.h"
#include "core/ClassPoolManager.h"

namespace brigade
{

/// The open cells of one search, which owns the search marks of the whole lattice while it runs.
class OpenList
{
public:
    /// Wipes the marks and opens the start cell. Both cells must exist.
    explicit OpenList(const ParamBase& param);

    /// Closes and returns the most promising cell; null when none is left.
    Grid* CloseNext();

    /// Records a way to a cell unless a way that is no longer is known. A cell keeps its place in the heap when its
    /// cost drops.
    void Relax(Grid& cell, Grid& parent, FP stepCost);

    /// The heuristic's distance between two cells.
    FP Estimate(const Grid& from, const Grid& to) const;

private:
    const ParamBase& mParam;
    Pooled<MinHeap<Grid>> mHeap = ClassPoolManager::Take<MinHeap<Grid>>();
};

} // namespace brigade
