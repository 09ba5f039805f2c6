/*
 * Holds the settings of a grid search: two cells, the diagonal rule and the heuristic, plus two
 * more choices for jump points. Cells are looked up from positions by Init or ResetPos, so one of
 * these must come before a search. ResetPos changes only the cells, which lets one set of rules
 * serve several searches.
 */
#include "battle/map/grid/SearchParam.h"

#include "battle/map/LatticeManager.h"

namespace brigade
{

void ParamBase::Init(DiagonalMovement diagonalMovement, HeuristicMode mode)
{
    SetHeuristic(mode);
    mDiagonalMovement = diagonalMovement;
    mStartGrid = mEndGrid = nullptr;
}

void ParamBase::Init(FPVector2 startPos, FPVector2 endPos, DiagonalMovement diagonalMovement, HeuristicMode mode)
{
    Init(diagonalMovement, mode);
    // Must follow the shorter Init, which sets both cells to null.
    ResetPos(startPos, endPos);
}

void ParamBase::ResetPos(FPVector2 startPos, FPVector2 endPos)
{
    mStartGrid = LatticeManager::Instance()->GetGridByPos(startPos.X, startPos.Y);
    mEndGrid = LatticeManager::Instance()->GetGridByPos(endPos.X, endPos.Y);
}

void ParamBase::Reset()
{
    // The heuristic is left as it was last set.
    mDiagonalMovement = DiagonalMovement::Always;
    mStartGrid = mEndGrid = nullptr;
}

DiagonalMovement ParamBase::GetDiagonalMovement(bool crossCorners, bool crossAdjacentPoint)
{
    // Without crossCorners the second switch has no effect: (false, true) gives
    // OnlyWhenNoObstacles just as (false, false) does.
    if (!crossCorners)
        return DiagonalMovement::OnlyWhenNoObstacles;
    return crossAdjacentPoint ? DiagonalMovement::Always : DiagonalMovement::IfAtLeastOneWalkable;
}

void ParamBase::SetHeuristic(HeuristicMode mode)
{
    switch (mode)
    {
    case HeuristicMode::MANHATTAN:
        mHeuristic = Heuristic::Manhattan;
        break;
    case HeuristicMode::EUCLIDEAN:
        mHeuristic = Heuristic::Euclidean;
        break;
    case HeuristicMode::CHEBYSHEV:
        mHeuristic = Heuristic::Chebyshev;
        break;
    // A mode without a case of its own gets the heuristic that a new object starts with.
    default:
        mHeuristic = Heuristic::Grid;
    }
}

void JumpPointParam::Init(FPVector2 startPos, FPVector2 endPos, DiagonalMovement diagonalMovement, HeuristicMode mode,
                          EEndNodeUnWalkable allowEndNodeUnWalkable, EIterationType iterType)
{
    Init(startPos, endPos, diagonalMovement, mode);
    mEndNodeUnWalkable = allowEndNodeUnWalkable;
    mIterType = iterType;
}

void JumpPointParam::Reset()
{
    // A reset object differs from a new one, which starts with ALLOW and LOOP.
    ParamBase::Reset();
    mEndNodeUnWalkable = EEndNodeUnWalkable::DISALLOW;
    mIterType = EIterationType::RECURSIVE;
}

} // namespace brigade
