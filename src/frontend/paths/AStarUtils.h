#pragma once

#include "frontend/paths/AStarNode.h"

#include <optional>

namespace brigade
{

/// The restaurant's floor, which its scripts open cell by cell and search for walking paths.
class AStarUtils : public AStarGrid<AStarNode, 10>
{
public:
    AStarUtils(int numCols, int numRows, bool isFourWay) : AStarGrid(numCols, numRows, isFourWay, &ManhattanHeuristic)
    {
    }

    static int GetNodeKey(int nodeX, int nodeY) { return nodeX << 16 | nodeY; }

    // These three log a cell outside the grid.
    void SetNodePassable(int nodeX, int nodeY, bool passable);
    std::shared_ptr<AStarUnit> AddUnit(int nodeX, int nodeY,
                                       bool isPassable); ///< answers it even if the cell refuses it
    void RemoveUnit(int nodeX, int nodeY, const std::shared_ptr<AStarUnit>& unit);

    /// From the start, which may be closed, to the end. Empty when there is no path, or when they are the same.
    Path FindPath(AStarNode* startNode, AStarNode* endNode);

    /// The same, but nothing when the end is closed or outside.
    std::optional<Path> FindPath(int beginX, int beginY, int endX, int endY);

    /// The cells of all paths from the start that cost no more than the limit.
    Path WalkableRange(AStarNode* startNode, int costLimit);

    /// Closes every cell.
    void Clear();

private:
    AStarNode* GetNodeOrLog(int nodeX, int nodeY) const;
};

} // namespace brigade
