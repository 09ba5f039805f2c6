/*
 * Searches the lattice by jumping: from a closed cell it follows a direction over plain cells and
 * opens only the jump point it reaches. FindPath starts the search, Run closes cells,
 * FindNeighbors prunes the directions by the step that led to the cell, and Jump follows those
 * that remain. The movement rule decides which neighbours are forced and when a diagonal may pass
 * a corner. Parents can lie many cells apart, so GetFullPath is there to fill in the steps between
 * route points.
 */
#include "battle/map/grid/JumpPointFinder.h"

#include "battle/map/LatticeManager.h"
#include "battle/map/grid/OpenList.h"

#include <array>
#include <set>

namespace brigade
{

namespace
{

/// A cell, and the direction of the step that reached it.
struct GridMove
{
    int x;
    int z;
    int dx;
    int dz;

    bool IsDiagonal() const { return dx != 0 && dz != 0; }

    /// The step from this cell in a direction.
    GridMove Toward(int stepX, int stepZ) const { return {x + stepX, z + stepZ, stepX, stepZ}; }
    GridMove Ahead() const { return Toward(dx, dz); }

    /// For a straight move: the step at right angles to it, and the diagonal one between the two. `side` is 1 or -1.
    GridMove Beside(int side) const { return dx == 0 ? Toward(side, 0) : Toward(0, side); }
    GridMove AheadBeside(int side) const { return dx == 0 ? Toward(side, dz) : Toward(dx, side); }
    GridMove BehindBeside(int side) const { return dx == 0 ? Toward(side, -dz) : Toward(-dx, side); }

    // Compares the direction too, so mVisited tells apart moves that reach the same cell from
    // different sides.
    auto operator<=>(const GridMove&) const = default;
};

constexpr std::array<int, 2> BothSides{1, -1};

bool IsFree(GridMove move)
{
    return LatticeManager::Instance()->IsWalkableAt(move.x, move.z);
}

int SignOf(int value)
{
    return (value > 0) - (value < 0);
}

// Holds the state of one search. It refers to the parameters without copying them, so they must
// outlive it, and it reuses its lists from cell to cell. Jump must not touch mNeighbours, which
// IdentifySuccessors is still walking through.
class JumpPointSearch
{
public:
    explicit JumpPointSearch(const JumpPointParam& param)
        : mParam(param), mRule(param.GetDiagonalMovement()), mOpen(param)
    {
    }

    /// Whether the end cell was reached.
    bool Run()
    {
        while (Grid* const cell = mOpen.CloseNext())
            if (cell == mParam.EndGrid() || IdentifySuccessors(*cell))
                return true;
        return false;
    }

private:
    bool CutsCorners() const
    {
        return mRule == DiagonalMovement::Always || mRule == DiagonalMovement::IfAtLeastOneWalkable;
    }

    /// Opens the jump points that a cell leads to. The end cell ends the search at once, better ways or not.
    bool IdentifySuccessors(Grid& cell)
    {
        FindNeighbors(cell);
        for (const GridMove move : mNeighbours)
        {
            Grid* const point = Jump(move);
            // A failed jump gives null but cannot match here, since FindPath has ruled out a null
            // end.
            if (point == mParam.EndGrid())
            {
                point->SetPathParent(&cell);
                return true;
            }
            // A jump can span many cells, so its cost is an estimate between its two ends, not
            // that of a single step.
            if (point)
                mOpen.Relax(*point, cell, mOpen.Estimate(cell, *point));
        }
        return false;
    }

    // Pruning: the steps worth taking from a cell

    void FindNeighbors(const Grid& cell)
    {
        mNeighbours.clear();
        const int x = cell.GridX();
        const int z = cell.GridZ();
        if (const Grid* const parent = cell.PathParent())
        {
            // The parent may be several cells away, so only the signs count: from (2, 5) to (6, 5)
            // the step is (1, 0).
            const GridMove move{x, z, SignOf(x - parent->GridX()), SignOf(z - parent->GridZ())};
            if (move.IsDiagonal())
                AddAfterDiagonal(move);
            else
                AddAfterStraight(move);
            return;
        }

        std::vector<Grid*> around;
        LatticeManager::Instance()->GetNeighbors(cell, mRule, around);
        for (const Grid* next : around)
            mNeighbours.push_back({next->GridX(), next->GridZ(), next->GridX() - x, next->GridZ() - z});
    }

    void AddIf(bool wanted, GridMove move)
    {
        if (wanted && IsFree(move))
            mNeighbours.push_back(move);
    }

    void AddAfterStraight(GridMove move)
    {
        const bool isFreeAhead = IsFree(move.Ahead());
        AddIf(isFreeAhead, move.Ahead());
        if (CutsCorners())
        {
            // Going (1, 0) at (5, 5), a blocked (5, 6) makes the diagonal to (6, 6) worth taking,
            // as no earlier cell offers an equally short way there. With the side blocked, the
            // cell ahead must be free unless the rule is Always.
            for (const int side : BothSides)
                AddIf((isFreeAhead || mRule == DiagonalMovement::Always) && !IsFree(move.Beside(side)),
                      move.AheadBeside(side));
            return;
        }

        if (mRule == DiagonalMovement::OnlyWhenNoObstacles)
            for (const int side : BothSides)
                AddIf(isFreeAhead && IsFree(move.Beside(side)), move.AheadBeside(side));
        // Where corners may not be cut, a turn has to happen in this cell, so both sides stay open
        // to it.
        for (const int side : BothSides)
            AddIf(true, move.Beside(side));
    }

    void AddAfterDiagonal(GridMove move)
    {
        const bool always = mRule == DiagonalMovement::Always;
        const bool alongZ = IsFree(move.Toward(0, move.dz));
        const bool alongX = IsFree(move.Toward(move.dx, 0));
        const bool backX = IsFree(move.Toward(-move.dx, 0));
        const bool backZ = IsFree(move.Toward(0, -move.dz));

        AddIf(alongZ, move.Toward(0, move.dz));
        AddIf(alongX, move.Toward(move.dx, 0));
        AddIf(CanGoOn(move), move.Ahead());
        // Going (1, 1) at (5, 5), this is the step to (4, 6). With corner cutting it is forced by
        // a blocked (4, 5); otherwise both (4, 5) and (5, 6) must be free to pass between them.
        // The next line mirrors it for (6, 4).
        AddIf(CutsCorners() ? !backX && (alongZ || always) : backX && alongZ, move.Toward(-move.dx, move.dz));
        AddIf(CutsCorners() ? !backZ && (alongX || always) : backZ && alongX, move.Toward(move.dx, -move.dz));
    }

    // Jumping

    /// Goes on in a direction up to the first jump point; null when an obstacle comes first.
    Grid* Jump(GridMove move)
    {
        mVisited.clear();
        for (; Enter(move); move = move.Ahead())
        {
            // When only a side jump succeeds, the result is still this cell, because the path
            // turns here.
            if (IsJumpPoint(move) || SideJumpFinds(move))
                return LatticeManager::Instance()->GetGridByIndex(move.x, move.z);
            if (!CanGoOn(move))
                break;
        }
        return nullptr;
    }

    /// Whether a jump that branches off here, or one that branches off that, reaches a jump point.
    bool SideJumpFinds(GridMove from)
    {
        // A stack of moves replaces recursion. Their order does not matter, since the answer is
        // only whether some branch finds a jump point. The starting cell itself has already been
        // tested by Jump.
        mPending.clear();
        PushSideJumps(from);
        while (!mPending.empty())
        {
            const GridMove move = mPending.back();
            mPending.pop_back();
            if (!Enter(move))
                continue;
            if (IsJumpPoint(move))
                return true;
            if (CanGoOn(move))
                mPending.push_back(move.Ahead());
            PushSideJumps(move);
        }
        return false;
    }

    void PushSideJumps(GridMove move)
    {
        // A diagonal move branches into its two straight parts. Straight moves branch only under
        // Never, where each branch can branch again.
        if (move.IsDiagonal())
            mPending.insert(mPending.end(), {move.Toward(0, move.dz), move.Toward(move.dx, 0)});
        else if (mRule == DiagonalMovement::Never)
            mPending.insert(mPending.end(), {move.Beside(-1), move.Beside(1)});
    }

    /// Without diagonal steps the side jumps can go round in a circle: one that meets itself finds nothing.
    bool Enter(GridMove move)
    {
        // A blocked cell is not recorded. The set is shared by the whole jump, so a move that a
        // side jump has already followed in vain also stops the main one.
        return IsFree(move) && (mRule != DiagonalMovement::Never || mVisited.insert(move).second);
    }

    bool CanGoOn(GridMove move) const
    {
        // For a straight move one of these two is the cell itself, which Enter found free. So with
        // corner cutting the move always goes on and the next Enter meets the obstacle, while
        // otherwise the cell ahead must be free.
        const bool alongX = IsFree(move.Toward(move.dx, 0));
        const bool alongZ = IsFree(move.Toward(0, move.dz));
        return CutsCorners() ? alongX || alongZ || mRule == DiagonalMovement::Always : alongX && alongZ;
    }

    bool IsJumpPoint(GridMove move) const
    {
        if (move.x == mParam.EndGrid()->GridX() && move.z == mParam.EndGrid()->GridZ())
            return true;
        if (mRule == DiagonalMovement::Never)
            return !IsFree(move.Ahead());
        return move.IsDiagonal() ? HasForcedAfterDiagonal(move) : HasForcedBeside(move, 1) || HasForcedBeside(move, -1);
    }

    bool HasForcedBeside(GridMove move, int side) const
    {
        // Going (1, 0) at (5, 5) with side 1, corner cutting looks for a free (6, 6) behind a
        // blocked (5, 6). Otherwise the sign is a free (5, 6) after a blocked (4, 6): the first
        // chance to turn that way.
        if (CutsCorners())
            return IsFree(move.AheadBeside(side)) && !IsFree(move.Beside(side));
        return IsFree(move.Beside(side)) && !IsFree(move.BehindBeside(side));
    }

    bool HasForcedAfterDiagonal(GridMove move) const
    {
        if (CutsCorners())
            return (IsFree(move.Toward(-move.dx, move.dz)) && !IsFree(move.Toward(-move.dx, 0))) ||
                   (IsFree(move.Toward(move.dx, -move.dz)) && !IsFree(move.Toward(0, -move.dz)));

        // With both sides blocked the count is 2, which makes a jump point only for RECURSIVE; one
        // blocked side does so for either type.
        const int blockedSides = !IsFree(move.Toward(0, move.dz)) + !IsFree(move.Toward(move.dx, 0));
        return IsFree(move.Ahead()) &&
               (mParam.IterType() == EIterationType::RECURSIVE ? blockedSides > 0 : blockedSides == 1);
    }

    const JumpPointParam& mParam;
    const DiagonalMovement mRule;
    OpenList mOpen;
    std::vector<GridMove> mNeighbours;
    std::vector<GridMove> mPending; ///< side jumps still to follow
    std::set<GridMove> mVisited;    ///< by the current jump
};

/// The number of side or diagonal unit steps that make up an offset; -1 when none do.
int CountUnitSteps(FPVector2 offset)
{
    const FP x = FP::Abs(offset.X);
    const FP z = FP::Abs(offset.Y);
    const FP steps = std::max(x, z);
    const bool isStraightOrDiagonal = x == 0 || z == 0 || x == z;
    // An offset of (3, -3) gives 3 and (0, 0) gives 0, but (2, 1) and (0.5, 0) give -1.
    return isStraightOrDiagonal && steps == FP::Floor(steps) ? steps.AsInt() : -1;
}

} // namespace

bool JumpPointFinder::FindPath(const JumpPointParam& param, std::vector<FPVector2>& outPath)
{
    Grid* const end = param.EndGrid();
    if (!param.StartGrid() || !end)
        return false;

    const bool opensEnd = param.IsEndNodeUnWalkable() == EEndNodeUnWalkable::ALLOW && !end->IsWalkAble();
    // The change is made in the shared lattice, so it must be undone whether or not a path is
    // found; do not return between here and the reset.
    if (opensEnd)
        end->SetIsWalkAble(true);
    const bool found = JumpPointSearch(param).Run() && end->Backtrace(outPath);
    if (opensEnd)
        end->SetIsWalkAble(false);
    return found;
}

bool JumpPointFinder::GetFullPath(std::span<const FPVector2> routeFound, std::vector<FPVector2>& consecutiveGridList)
{
    // Cleared before the route is read, so the route must not be a view of this same list. A route
    // of fewer than two points leaves it empty and still succeeds.
    consecutiveGridList.clear();
    if (routeFound.size() > 1)
        consecutiveGridList.push_back(routeFound.front());

    for (size_t i = 1; i < routeFound.size(); ++i)
    {
        const FPVector2 offset = routeFound[i] - routeFound[i - 1];
        const int steps = CountUnitSteps(offset);
        if (steps < 0)
        {
            consecutiveGridList.clear();
            return false;
        }

        // The steps end exactly on the next route point, from which the following stretch goes on:
        // (1, 1), (4, 1), (4, 3) becomes six points, and a repeated point adds none.
        const FPVector2 unit(FP::Sign(offset.X), FP::Sign(offset.Y));
        for (int step = 0; step < steps; ++step)
            consecutiveGridList.push_back(consecutiveGridList.back() + unit);
    }
    return true;
}

} // namespace brigade
