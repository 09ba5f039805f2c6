#pragma once

#include "frontend/paths/SimpleAStarNode.h"

namespace brigade
{

/// A grid whose cells begin open, searched with the exact diagonal estimate.
class SimpleAStarManager : public AStarGrid<SimpleAStarNode, 100>
{
public:
    SimpleAStarManager(int numCols, int numRows, bool isFourWay)
        : AStarGrid(numCols, numRows, isFourWay, &DiagonalHeuristic)
    {
    }

    void SetIsFourWay(bool isFourWay)
    {
        if (std::exchange(mIsFourWay, isFourWay) != isFourWay)
            RefreshLinksOfAllNodes();
    }

    /// From the end back to the start, both included; empty when there is no path.
    Path FindPath(SimpleAStarNode* startNode, SimpleAStarNode* endNode) { return SearchBackwards(startNode, endNode); }

    /// The cells of the paths to all that can be reached, and whose estimate from the start is within the limit.
    Path WalkableRange(SimpleAStarNode* startNode, int costLimit)
    {
        return CollectRange(startNode, costLimit,
                            [&](SimpleAStarNode& target) { return FindPath(startNode, &target); });
    }
};

} // namespace brigade
