/*
 * Checks the two grid path finders: AStarUtils, whose paths run from start to end, and
 * SimpleAStarManager, whose paths run from end to start. Cells turns a path into text, so a test
 * can state the whole way at once. Units placed on cells decide whether these can be entered and
 * at what cost, and changing a unit changes later searches.
 */
#include "frontend/paths/AStarUtils.h"
#include "frontend/paths/SimpleAStarManager.h"
#include "support/CapturedLog.h"

#include <gtest/gtest.h>

namespace brigade
{
namespace
{

// Writes each cell as its two coordinates without a separator, which is unambiguous only on grids
// up to 10 x 10.
template <class Path>
std::string Cells(const Path& path)
{
    std::string cells;
    for (const auto* const node : path)
        cells += fmt::format("{}{} ", node->nodeX, node->nodeY);
    return cells;
}

struct OpenFloor : AStarUtils
{
    explicit OpenFloor(int size, bool isFourWay = false) : AStarUtils(size, size, isFourWay)
    {
        for (int i = 0; i < size * size; ++i)
            SetNodePassable(i / size, i % size, true);
    }
};

TEST(FloorPaths, CutNoCorners)
{
    OpenFloor floor(3);
    EXPECT_EQ(Cells(*floor.FindPath(0, 0, 2, 2)), "00 11 22 ");
    const auto chair = floor.AddUnit(1, 0, false);
    // The step 00 to 11 would cut the corner of the chair at 10. The way round costs 10 + 14 + 10
    // = 34, as straight steps cost 10 and diagonal ones 14.
    EXPECT_EQ(Cells(*floor.FindPath(0, 0, 2, 2)), "00 01 12 22 ");
    EXPECT_EQ(floor.GetNode(2, 2)->g, 34);
    // The start itself may be blocked; only the cells entered after it count.
    EXPECT_EQ(Cells(*floor.FindPath(1, 0, 1, 1)), "10 11 ");
    EXPECT_EQ(Cells(*floor.FindPath(1, 1, 1, 1)), "");
    EXPECT_EQ(Cells(*floor.FindPath(-1, 0, 1, 1)), "");

    floor.RemoveUnit(1, 0, chair);
    // A target that cannot be entered gives null, whereas a free target without a way to it gives
    // an empty path, as below.
    EXPECT_FALSE(floor.FindPath(0, 0, 1, 0));
    floor.SetNodePassable(0, 1, false);
    EXPECT_EQ(Cells(*floor.FindPath(0, 0, 2, 2)), "");
    EXPECT_EQ(OpenFloor(3, true).FindPath(0, 0, 2, 2)->size(), 5u);
}

TEST(FloorPaths, ChooseAmongEqualWaysAlwaysAlike)
{
    // These paths depend on the order in which the search takes its candidates. A new heuristic or
    // a different tie-break may find another valid way and still fail here, because callers get
    // the same path for the same floor.
    for (const auto& [isFourWay, path] :
         {std::pair{false, "00 01 02 13 24 34 44 54 "}, {true, "00 01 02 12 22 32 42 52 53 54 "}})
    {
        OpenFloor floor(6, isFourWay);
        floor.SetNodePassable(1, 1, false);
        floor.SetNodePassable(3, 3, false);
        EXPECT_EQ(Cells(*floor.FindPath(0, 0, 5, 4)), path);
    }
    EXPECT_EQ(Cells(*OpenFloor(5, true).FindPath(4, 4, 0, 1)), "44 34 33 32 22 12 11 01 ");
}

TEST(FloorPaths, ARangeGoesByThePathsCost)
{
    OpenFloor floor(5);
    // From the centre, a straight and a diagonal step cost 24 and two diagonals 28, so a limit of
    // 25 leaves out just the four corners: 25 - 4 = 21. A limit of 20 also drops the eight cells
    // at 24.
    EXPECT_EQ(floor.WalkableRange(floor.GetNode(2, 2), 25).size(), 21u);
    EXPECT_EQ(floor.WalkableRange(floor.GetNode(2, 2), 20).size(), 13u);
    floor.Clear();
    EXPECT_TRUE(floor.WalkableRange(floor.GetNode(2, 2), INT32_MAX).empty());
}

TEST(SimplePaths, RunBackwardsAndFollowTheirUnits)
{
    SimpleAStarManager grid(3, 3, false);
    SimpleAStarNode *const start = grid.GetNode(0, 0), *const middle = grid.GetNode(1, 1),
                           *const end = grid.GetNode(2, 2);
    EXPECT_EQ(Cells(grid.FindPath(start, end)), "22 11 00 ");
    // Unlike AStarUtils, this finder answers equal start and end with that one cell.
    EXPECT_EQ(Cells(grid.FindPath(start, start)), "00 ");
    EXPECT_EQ(Cells(grid.WalkableRange(start, 100)), "00 01 10 ");

    const auto unit = std::make_shared<SimpleAStarUint>();
    EXPECT_TRUE(middle->AddUnit(unit) && !middle->AddUnit(unit));
    unit->SetPassCost(5);
    EXPECT_EQ(middle->CostMultiplier(), 5);
    grid.SetIsFourWay(true);
    EXPECT_EQ(grid.FindPath(start, middle).size(), 3u);
    unit->SetIsPassable(false);
    unit->SetIsPassable(true);
    EXPECT_TRUE(grid.FindPath(start, middle).empty());
}

TEST(SimplePaths, CostAsMuchAsTheCheapestWayThroughAMaze)
{
    constexpr int Size = 14;
    SimpleAStarManager grid(Size, Size, false);
    const auto wall = std::make_shared<SimpleAStarUint>();
    wall->SetIsPassable(false);
    // The formula gives the same maze in each run. It starts at 1 because 0 would put a wall on
    // the start cell.
    for (int i = 1; i < Size * Size; ++i)
        if (i * i * 31 % 97 < 20)
            grid.GetNode(i / Size, i % Size)->AddUnit(wall);

    // Bellman-Ford over the same links.
    std::map<const SimpleAStarNode*, int> costs{{grid.GetNode(0, 0), 0}};
    for (int round = 0; round < 60; ++round)
        for (const auto& [node, cost] : std::map(costs))
            for (const auto& link : node->links)
                if (!costs.contains(link.node) || cost + link.cost < costs[link.node])
                    costs[link.node] = cost + link.cost;
    ASSERT_GT(costs.size(), 100u);
    for (const auto& [node, cost] : costs)
        EXPECT_EQ(grid.FindPath(grid.GetNode(0, 0), grid.GetNode(node->nodeX, node->nodeY)).at(0)->g, cost);
}

TEST(FloorPaths, AListenerMayDestroyTheFloor)
{
    OpenFloor floor(2);
    const std::weak_ptr<AStarNode> cell = floor.GetNode(0, 0)->weak_from_this();
    bool outlivesItsFloor = false;
    floor.AddUnit(0, 0, true)
        ->OnIsPassableChange.AddListener(
            [&]
            {
                // The node is still busy telling its listeners when its floor goes. It must stay
                // alive until that call returns, and be freed right after.
                floor.Destroy();
                outlivesItsFloor = !cell.expired();
            });
    floor.SetNodePassable(0, 0, false);
    EXPECT_TRUE(outlivesItsFloor);
    EXPECT_TRUE(cell.expired());
}

} // namespace
} // namespace brigade
