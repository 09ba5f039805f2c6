#pragma once

#include "battle/map/DiagonalMovement.h"
#include "battle/map/grid/Heuristic.h"
#include "fixedpoint/FPVector2.h"

namespace brigade
{

class Grid;

/// What every grid search is told. Positions are X and Z of the floor.
class ParamBase
{
public:
    virtual ~ParamBase() = default;

    /// Sets the rules and forgets both cells.
    void Init(DiagonalMovement diagonalMovement, HeuristicMode mode);
    void Init(FPVector2 startPos, FPVector2 endPos, DiagonalMovement diagonalMovement, HeuristicMode mode);

    /// Takes the cells under two positions.
    void ResetPos(FPVector2 startPos, FPVector2 endPos);

    /// Allows every diagonal step and forgets both cells.
    virtual void Reset();

    Grid* StartGrid() const { return mStartGrid; }
    Grid* EndGrid() const { return mEndGrid; }
    DiagonalMovement GetDiagonalMovement() const { return mDiagonalMovement; }

    /// The rule that two common switches stand for.
    static DiagonalMovement GetDiagonalMovement(bool crossCorners, bool crossAdjacentPoint);

    HeuristicDelegate HeuristicFunc() const { return mHeuristic; }
    void SetHeuristic(HeuristicMode mode);

private:
    Grid* mStartGrid = nullptr;
    Grid* mEndGrid = nullptr;
    DiagonalMovement mDiagonalMovement = DiagonalMovement::Always;
    HeuristicDelegate mHeuristic = Heuristic::Grid;
};

/// What an A* search is told.
class AStarParam final : public ParamBase
{
};

/// Whether a jump-point search may end on a blocked cell.
enum class EEndNodeUnWalkable : int
{
    ALLOW = 0,
    DISALLOW = 1
};

/// The two forms of the jump step. They differ in one rule: under OnlyWhenNoObstacles, a diagonal move that faces two
/// blocked sides stops at a jump point only in the recursive form.
enum class EIterationType : int
{
    LOOP = 0,
    RECURSIVE = 1
};

/// What a jump-point search is told.
class JumpPointParam final : public ParamBase
{
public:
    void Init(FPVector2 startPos, FPVector2 endPos, DiagonalMovement diagonalMovement, HeuristicMode mode,
              EEndNodeUnWalkable allowEndNodeUnWalkable, EIterationType iterType);
    using ParamBase::Init;
    void Reset() override;

    EEndNodeUnWalkable IsEndNodeUnWalkable() const { return mEndNodeUnWalkable; }
    EIterationType IterType() const { return mIterType; }

private:
    EEndNodeUnWalkable mEndNodeUnWalkable = EEndNodeUnWalkable::ALLOW;
    EIterationType mIterType = EIterationType::LOOP;
};

} // namespace brigade
