#pragma once

#include "frontend/paths/BinaryHeapUtils.h"
#include "platform/scene/Signal.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <memory>
#include <stdexcept>
#include <vector>

namespace brigade
{

/// What the search needs of a cell.
template <class Node>
struct AStarCell
{
    struct Link
    {
        Node* node;
        int cost;
    };

    const void* grid = nullptr; ///< what the cell belongs to; null once that is destroyed
    int nodeX = 0, nodeY = 0;
    bool walkable = false;
    std::vector<Link> links; ///< to the neighbours that can be entered

    int f = 0, g = 0;           ///< the estimated total cost, and the cost from the start
    Node* parentNode = nullptr; ///< on the best path of the last search that came here
    std::size_t binaryHeapNode = 0;

    /// Generation marks, so that nothing is cleared between two searches: open at a search's number, closed at one
    /// more.
    int searchPathCheckNum = 0;
    int walkableRangeCheckNum = 0;

    /// Asks the grid to link the neighbours anew.
    Signal<Node*> onLinksStale;
};

/// A rectangle of cells, and the A* search over it. Diagonal steps cost 1.4 straight ones and cut no corners.
template <class Node, int StraightCost>
class AStarGrid
{
public:
    using Path = std::vector<Node*>;

    static constexpr int STRAIGHT_COST = StraightCost;
    static constexpr int DIAG_COST = StraightCost * 14 / 10;

    AStarGrid(const AStarGrid&) = delete;
    AStarGrid& operator=(const AStarGrid&) = delete;

    /// Null outside the grid.
    Node* GetNode(int x, int y) const
    {
        return x >= 0 && x < mColumns && y >= 0 && y < mRows ? mNodes[x * mRows + y].get() : nullptr;
    }

    /// Empties the grid. Cells that others still hold lose their links to it.
    void Destroy()
    {
        for (const auto& node : mNodes)
        {
            node->grid = nullptr;
            node->links.clear();
            node->parentNode = nullptr;
            node->onLinksStale.RemoveAllListeners();
            node->Destroy();
        }
        mNodes.clear();
        mColumns = mRows = 0;
    }

protected:
    /// The estimated cost over so many columns and rows.
    using Heuristic = int (*)(int dx, int dy);

    static int ManhattanHeuristic(int dx, int dy) { return (dx + dy) * STRAIGHT_COST; }
    static int DiagonalHeuristic(int dx, int dy)
    {
        return std::min(dx, dy) * DIAG_COST + std::abs(dx - dy) * STRAIGHT_COST;
    }

    AStarGrid(int columns, int rows, bool isFourWay, Heuristic heuristic)
        : mIsFourWay(isFourWay), mColumns(columns), mRows(rows), mHeuristic(heuristic)
    {
        if (columns < 0 || rows < 0 || static_cast<int64_t>(columns) * rows > INT32_MAX)
            throw std::invalid_argument("no grid has that size");
        for (int x = 0; x < columns; ++x)
            for (int y = 0; y < rows; ++y)
            {
                Node* const node = mNodes.emplace_back(std::make_shared<Node>(x, y)).get();
                node->grid = this;
                node->onLinksStale.AddListener([this, node](const Node*) { RefreshLinksOfAdjacentNodes(*node); });
            }
        RefreshLinksOfAllNodes();
    }

    ~AStarGrid() { Destroy(); }

    /// Visits the cells within so many steps along both axes, column by column.
    template <class Visit>
    void ForEachAround(const Node& centre, int radius, Visit visit) const
    {
        const int64_t x0 = centre.nodeX, y0 = centre.nodeY;
        for (auto x = std::max<int64_t>(0, x0 - radius); x <= std::min<int64_t>(mColumns - 1, x0 + radius); ++x)
            for (auto y = std::max<int64_t>(0, y0 - radius); y <= std::min<int64_t>(mRows - 1, y0 + radius); ++y)
                visit(*mNodes[x * mRows + y]);
    }

    void RefreshLinksOfAllNodes()
    {
        for (const auto& node : mNodes)
            RefreshNodeLinks(*node);
    }

    /// The cheapest path that the heuristic finds, from its end back to its start; empty when there is none.
    Path SearchBackwards(Node* start, Node* end)
    {
        Path path;
        if (!Owns(start) || !Owns(end) || !SearchBaseBinaryHeap(*start, *end, mSearchNumber += 2))
            return path;
        // Bounded, since scripts may have changed the marks and costs.
        for (Node* node = end; node && node != start && path.size() < mNodes.size(); node = node->parentNode)
            path.push_back(node);
        path.push_back(start);
        return path;
    }

    /// The cells of every path, from the start to a cell around it, whose last element has an `f` within the limit.
    template <class FindPath>
    Path CollectRange(Node* start, int costLimit, FindPath findPath)
    {
        Path range;
        if (!start)
            return range;
        const int mark = ++mRangeNumber;
        ForEachAround(*start, costLimit / STRAIGHT_COST,
                      [&](Node& target)
                      {
                          if (!target.walkable || target.walkableRangeCheckNum == mark)
                              return;
                          const Path path = findPath(target);
                          if (path.empty() || path.back()->f > costLimit)
                              return;
                          for (Node* const node : path)
                              if (std::exchange(node->walkableRangeCheckNum, mark) != mark)
                                  range.push_back(node);
                      });
        return range;
    }

    std::vector<std::shared_ptr<Node>> mNodes; ///< column by column
    bool mIsFourWay;

private:
    bool Owns(const Node* node) const { return node && GetNode(node->nodeX, node->nodeY) == node; }

    bool IsWalkable(int x, int y) const
    {
        const Node* const node = GetNode(x, y);
        return node && node->walkable;
    }

    void RefreshNodeLinks(Node& node)
    {
        node.links.clear();
        ForEachAround(node, 1,
                      [&](Node& other)
                      {
                          if (&other == &node || !other.walkable)
                              return;
                          if (other.nodeX == node.nodeX || other.nodeY == node.nodeY)
                              node.links.push_back({&other, STRAIGHT_COST});
                          else if (!mIsFourWay && IsWalkable(node.nodeX, other.nodeY) &&
                                   IsWalkable(other.nodeX, node.nodeY))
                              node.links.push_back({&other, DIAG_COST});
                      });
    }

    void RefreshLinksOfAdjacentNodes(const Node& node)
    {
        ForEachAround(node, 1, [this](Node& other) { RefreshNodeLinks(other); });
    }

    bool SearchBaseBinaryHeap(Node& start, const Node& end, int open)
    {
        const int closed = open + 1;
        const auto estimate = [&](const Node& from)
        { return mHeuristic(std::abs(from.nodeX - end.nodeX), std::abs(from.nodeY - end.nodeY)); };

        mOpenList.Reset();
        start.g = 0;
        start.f = estimate(start);
        start.searchPathCheckNum = closed;
        for (Node* current = &start; current != &end;)
        {
            for (const auto [next, cost] : current->links)
            {
                const bool isNew = next->searchPathCheckNum < open;
                if (!isNew && current->g + cost >= next->g)
                    continue;
                // A closed cell takes the better cost too, but is not opened again.
                next->g = current->g + cost;
                next->f = next->g + estimate(*next);
                next->parentNode = current;
                if (isNew)
                {
                    next->searchPathCheckNum = open;
                    mOpenList.InsertNode(*next);
                }
                else if (next->searchPathCheckNum == open)
                    mOpenList.ModifyNode(*next);
            }
            if (mOpenList.IsEmpty())
                return false;
            current = &mOpenList.PopNode();
            current->searchPathCheckNum = closed;
        }
        return true;
    }

    int mColumns, mRows;
    Heuristic mHeuristic;
    BinaryHeapUtils<Node> mOpenList;
    int mSearchNumber = 0;
    int mRangeNumber = 0;
};

} // namespace brigade
