/*
 * Checks the A* and jump point finders on small maps drawn as text, and the cell heap on its own.
 * Draw rebuilds the lattice that the fixture's tests share, so it has to come before a search.
 * AStar and Jump then write to the same route, which a test compares with points or hands to
 * RouteObeys. At the default cell size, cell indexes serve as positions too.
 */
#include "battle/map/LatticeManager.h"
#include "battle/map/grid/AStarFinder.h"
#include "battle/map/grid/JumpPointFinder.h"
#include "battle/map/grid/MinHeap.h"
#include "support/FixedPoint.h"

#include <gmock/gmock.h>
#include <random>

namespace brigade
{
namespace
{

using testing::ElementsAre;
using Route = std::vector<FPVector2>;

class GridSearch : public testing::Test
{
protected:
    // The lattice is a singleton and outlives the test, so the usual cell size is put back here.
    // Otherwise the half-unit cells of one test would still be set in the next.
    ~GridSearch() override { lattice.Initialize(10); }

    /// Rows from the top; the lower left cell is (0, 0), and only dots can be walked on.
    void Draw(const std::vector<std::string>& rows, int cellTenths = 10)
    {
        lattice.Initialize(cellTenths);
        // z counts up from the last row: {"#.", ".#"} leaves (0, 0) and (1, 1) open. The first row
        // sets the width, so no other row may be shorter.
        for (int z = 0; z < std::ssize(rows); ++z)
            for (int x = 0; x < std::ssize(rows[0]); ++x)
                lattice.SetWalkableAt(x, z, rows[rows.size() - 1 - z][x] == '.');
    }

    bool AStar(FPVector2 from, FPVector2 to, DiagonalMovement rule)
    {
        AStarParam param;
        param.Init(from, to, rule, HeuristicMode::Grid);
        return AStarFinder::FindPath(param, route);
    }

    bool Jump(FPVector2 from, FPVector2 to, DiagonalMovement rule,
              EEndNodeUnWalkable blockedEnd = EEndNodeUnWalkable::DISALLOW,
              EIterationType form = EIterationType::RECURSIVE)
    {
        JumpPointParam param;
        param.Init(from, to, rule, HeuristicMode::Grid, blockedEnd, form);
        return JumpPointFinder::FindPath(param, route);
    }

    /// Whether each unit step of the route is one that the rule allows.
    bool RouteObeys(DiagonalMovement rule)
    {
        Route steps;
        // The jump finder's route holds turning points only, so it is spread into unit steps
        // before neighbours can be compared.
        if (!JumpPointFinder::GetFullPath(route, steps))
            return false;
        const auto cellAt = [&](FPVector2 point) { return lattice.GetGridByPos(point.X, point.Y); };
        for (size_t i = 1; i < steps.size(); ++i)
        {
            std::vector<Grid*> allowed;
            // The lattice itself is asked what the rule allows, so the check does not rest on
            // either finder.
            lattice.GetNeighbors(*cellAt(steps[i - 1]), rule, allowed);
            if (std::ranges::count(allowed, cellAt(steps[i])) == 0)
                return false;
        }
        return true;
    }

    LatticeManager& lattice = *LatticeManager::Instance();
    Route route;
};

TEST_F(GridSearch, AStarStepsDiagonallyAsFarAsTheRuleAllows)
{
    Draw({"...", "...", "..."});
    ASSERT_TRUE(AStar({1, 1}, {2, 2}, DiagonalMovement::Always));
    EXPECT_EQ(lattice.GetGridByIndex(2, 2)->StartToCurLen(), FP::Sqrt_2);

    ASSERT_TRUE(AStar({1, 1}, {2, 2}, DiagonalMovement::Never));
    EXPECT_THAT(route, ElementsAre(FPVector2(1, 1), FPVector2(2, 1), FPVector2(2, 2)));

    // Both cells beside the diagonal are blocked, which is one too many for IfAtLeastOneWalkable
    // but no matter to Always.
    Draw({"#.", ".#"});
    EXPECT_FALSE(AStar({0, 0}, {1, 1}, DiagonalMovement::IfAtLeastOneWalkable));
    // A failed search leaves the three points of the route before it, so only the return value
    // tells of failure.
    EXPECT_EQ(route.size(), 3u);
    EXPECT_TRUE(AStar({0, 0}, {1, 1}, DiagonalMovement::Always));
}

TEST_F(GridSearch, BothFindersAgreeOnWhatCanBeReached)
{
    // The seed is fixed, so every run sees the same mazes.
    std::minstd_rand random(7);
    int found = 0;
    for (int maze = 0; maze < 200; ++maze)
    {
        std::vector<std::string> rows(7, std::string(7, '.'));
        for (std::string& row : rows)
            for (char& cell : row)
                cell = random() % 10 < 3 ? '#' : '.';
        // These are the start (1, 1) and the end (6, 6): row 5 of 7 from the top is z = 1.
        rows[5][1] = rows[0][6] = '.';
        Draw(rows);

        for (const auto rule : {DiagonalMovement::Always, DiagonalMovement::IfAtLeastOneWalkable,
                                DiagonalMovement::OnlyWhenNoObstacles, DiagonalMovement::Never})
        {
            SCOPED_TRACE(testing::Message() << "maze " << maze << ", rule " << static_cast<int>(rule));
            const bool reachable = AStar({1, 1}, {6, 6}, rule);
            found += reachable;
            for (const auto form : {EIterationType::RECURSIVE, EIterationType::LOOP})
            {
                ASSERT_EQ(Jump({1, 1}, {6, 6}, rule, EEndNodeUnWalkable::DISALLOW, form), reachable);
                // An unreachable end leaves an old route behind, which must not be judged by this
                // rule.
                EXPECT_TRUE(!reachable || RouteObeys(rule));
            }
        }
    }
    // Agreement would prove little if nearly all of the 800 searches failed.
    EXPECT_GT(found, 300);
}

TEST_F(GridSearch, TheOriginCanBeAJumpPoint)
{
    // The single way round the wall turns at (0, 0), whose zero coordinates must not read as "no
    // jump point".
    Draw({".##", ".##", "..."});
    ASSERT_TRUE(Jump({2, 0}, {0, 2}, DiagonalMovement::OnlyWhenNoObstacles));
    EXPECT_THAT(route, ElementsAre(FPVector2(2, 0), FPVector2(0, 0), FPVector2(0, 2)));
}

TEST_F(GridSearch, ABlockedEndIsOpenOnlyForTheSearch)
{
    Draw({"..##"});
    EXPECT_FALSE(Jump({0, 0}, {2, 0}, DiagonalMovement::Always));
    EXPECT_TRUE(Jump({0, 0}, {2, 0}, DiagonalMovement::Always, EEndNodeUnWalkable::ALLOW));
    // Just the end itself is opened: (2, 0) still blocks the way to (3, 0).
    EXPECT_FALSE(Jump({0, 0}, {3, 0}, DiagonalMovement::Always, EEndNodeUnWalkable::ALLOW));
    EXPECT_FALSE(lattice.IsWalkableAt(2, 0) || lattice.IsWalkableAt(3, 0));
}

TEST_F(GridSearch, ACorridorTooNarrowToTraceBackIsNoPath)
{
    Draw({"...."}, 5);
    // With cells of half a unit, an index is no longer a position and has to be converted.
    const FPVector2 from = lattice.GetPosByXZ(0, 0);
    const FPVector2 to = lattice.GetPosByXZ(3, 0);
    EXPECT_FALSE(AStar(from, to, DiagonalMovement::Always));
    EXPECT_FALSE(Jump(from, to, DiagonalMovement::Always));
}

TEST_F(GridSearch, ExpandsOnlyWholeSideAndDiagonalSteps)
{
    EXPECT_TRUE(JumpPointFinder::GetFullPath(Route{{0, 0}, {2, 2}, {1, 2}}, route));
    EXPECT_THAT(route, ElementsAre(FPVector2(0, 0), FPVector2(1, 1), FPVector2(2, 2), FPVector2(1, 2)));

    // Half a step along a side, and a leg of two by one, which is neither straight nor diagonal.
    // Each must also empty the route.
    for (const FPVector2 end : {FPVector2(FP::Half, 0), FPVector2(2, 1)})
    {
        EXPECT_FALSE(JumpPointFinder::GetFullPath(Route{{0, 0}, end}, route));
        EXPECT_TRUE(route.empty());
    }
}

TEST(MinHeap, GivesTheLeastFirstAndAnEqualKeyDisplacesNothing)
{
    std::array<Grid, 6> cells;
    MinHeap<Grid> heap;
    size_t next = 0;
    for (const int key : {2, 5, 2, 9, 3, 4})
    {
        cells[next].SetStartToEndLen(key);
        heap.Enqueue(&cells[next++]);
    }

    // The keys come out as 2, 2, 3, 4, 5, 9. Cells 0 and 2 share the key 2, and the one put in
    // first leaves first.
    for (const size_t expected : {0, 2, 4, 5, 1, 3})
        EXPECT_EQ(heap.Dequeue(), &cells[expected]);
    EXPECT_EQ(heap.Dequeue(), nullptr);
}

} // namespace
} // namespace brigade
