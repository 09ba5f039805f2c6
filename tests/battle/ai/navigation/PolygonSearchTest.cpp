/*
 * Pins down the search for a way among polygon walls, the order in which its candidate nodes are
 * sorted, and the cache that keeps finished paths. The first polygon of a search is the room to
 * stay in and the others are obstacles within it. Ways come back with the goal first and the start
 * last, so the checks read them from the far end.
 */
#include "battle/ai/navigation/PolygonSearch.h"

#include "battle/ai/navigation/PathCache.h"
#include "battle/ai/navigation/PathPolygon.h"
#include "support/FixedPoint.h"

#include <gtest/gtest.h>

namespace brigade
{
namespace
{

using Way = std::vector<FPVector2>;

PathPolygon BoxWall(int owner, FPVector2 min, FPVector2 max)
{
    return {owner, Way{min, {max.X, min.Y}, max, {min.X, max.Y}}};
}

/// The way found, the goal first.
Way SearchAmong(const std::vector<PathPolygon>& polygons, FPVector2 start, FPVector2 goal, int mover = 0)
{
    // These are pointers into the caller's polygons, which therefore have to outlive the search.
    std::vector<const PathPolygon*> walls;
    for (const PathPolygon& polygon : polygons)
        walls.push_back(&polygon);
    PolygonSearch search;
    const bool found = search.GetWay(walls, mover, start, goal);
    // A reported success and a way with points must go together, for each search made here.
    EXPECT_EQ(found, !search.Result().empty());
    return {search.Result().begin(), search.Result().end()};
}

/// The original positions of nodes with five different estimates, once sorted.
std::vector<int> OrderOfTies(int count, int depthLimit)
{
    std::vector<PointLen> nodes;
    // The estimates repeat 3, 0, 2, 4, 1, so every fifth node ties. The father index carries the
    // original position, which makes the order among ties visible after sorting.
    for (int i = 0; i < count; ++i)
        nodes.push_back({{}, {}, 0, (i * 7 + 3) % 5, i});
    SortByEstimate(nodes, depthLimit);
    std::vector<int> order;
    for (const PointLen& node : nodes)
        order.push_back(node.fatherIndex);
    return order;
}

TEST(PolygonSearch, LeavesTiesInTheOrderThatAllClientsShare)
{
    // Sixteen nodes keep their original order within an estimate: 1, 6, 11 all have 0. Forty do
    // not, and a depth limit of 0 leads to yet another order. A replacement by a standard sort
    // would break these lists and with them the choice between equally good ways.
    EXPECT_EQ(OrderOfTies(16, 18), (std::vector{1, 6, 11, 4, 9, 14, 2, 7, 12, 0, 5, 10, 15, 3, 8, 13}));
    EXPECT_EQ(OrderOfTies(40, 18),
              (std::vector{1,  36, 31, 6,  26, 21, 16, 11, 19, 34, 29, 24, 14, 39, 4,  9,  12, 37, 2,  32,
                           27, 22, 7,  17, 0,  15, 25, 10, 35, 5,  30, 20, 3,  18, 28, 38, 13, 8,  33, 23}));
    EXPECT_EQ(OrderOfTies(20, 0), (std::vector{16, 6, 11, 1, 4, 9, 14, 19, 2, 12, 17, 7, 5, 10, 0, 15, 13, 18, 8, 3}));

    // Three nodes are ordered by pairs, which is not stable.
    std::vector<PointLen> three{{{}, {}, 0, 2, 0}, {{}, {}, 0, 2, 1}, {{}, {}, 0, 1, 2}};
    // The first and last nodes change places, since 2 is more than 1. The two estimates of 2 are
    // then left alone, so the result is 2, 1, 0 where a stable sort would give 2, 0, 1.
    SortByEstimate(three, 18);
    EXPECT_EQ(three[1].fatherIndex, 1);
}

TEST(PolygonSearch, GoesRoundTheNearerSideHalfAUnitOffTheCorners)
{
    const std::vector walls{BoxWall(1, {0, 0}, {10, 10}), BoxWall(77, {4, 2}, {6, 6})};
    EXPECT_EQ(SearchAmong(walls, {1, 8}, {9, 8}), (Way{{9, 8}, {1, 8}}));

    // From y = 5 the top of the box at 6 is nearer than its bottom at 2. Half a unit along the
    // diagonal is 0.35355 on each axis.
    const Way way = SearchAmong(walls, {1, 5}, {9, 5});
    ASSERT_EQ(way.size(), 4U);
    EXPECT_NEAR(way[2].X.AsDouble(), 4 - 0.35355, 0.005);
    EXPECT_NEAR(way[2].Y.AsDouble(), 6 + 0.35355, 0.005);
    EXPECT_NEAR(way[1].X.AsDouble(), 6 + 0.35355, 0.005);

    EXPECT_EQ(SearchAmong(walls, {1, 5}, {9, 5}, 77).size(), 2U) << "the mover's own polygon is no wall";
    // A goal outside the room and a goal inside the box both have no way.
    EXPECT_EQ(SearchAmong(walls, {1, 5}, {12, 5}), Way{});
    EXPECT_EQ(SearchAmong(walls, {1, 5}, {5, 4}), Way{});
}

TEST(PolygonSearch, GivesUpWhenItsCloseListIsFull)
{
    // A slalom: the way passes both corners at the free end of each wall.
    const auto wayThrough = [](int count)
    {
        std::vector walls{BoxWall(1, {0, 0}, {3 * count + 3, 6})};
        // Even walls leave a gap at the top and odd ones at the bottom. Each reaches one unit past
        // the room on its closed side, so nothing slips through there.
        for (int i = 0; i < count; ++i)
            walls.push_back(BoxWall(2 + i, {3 * i + 2, i % 2 == 0 ? -1 : 2}, {3 * i + 3, i % 2 == 0 ? 4 : 7}));
        return SearchAmong(walls, {1, 1}, {3 * count + 2, 1});
    };
    // Two corners for each of 63 walls plus start and goal make 128 points. With 65 walls a way
    // still exists, but the search gives up and returns nothing.
    EXPECT_EQ(wayThrough(63).size(), 128U);
    EXPECT_EQ(wayThrough(65).size(), 0U);
}

TEST(PathCache, FindsTheEarliestPathFromTheSameSnappedStart)
{
    const auto tenths = [](int x, int y) { return FPVector2(FP::Ratio(x, 10), FP::Ratio(y, 10)); };
    const std::vector<PathNode> first{{{1, 1}}, {{2, 2}, 0, false, true}};
    PathCache cache;
    cache.AddPath(5, tenths(21, 39), first);
    cache.AddPath(5, tenths(22, 38), std::vector<PathNode>{{{3, 3}}});

    // Both starts snap to the same point, and the path added first wins over the later one.
    EXPECT_TRUE(std::ranges::equal(cache.GetPath(5, tenths(22, 38)), first));
    EXPECT_TRUE(cache.GetPath(5, tenths(24, 38)).empty());
    EXPECT_TRUE(cache.GetPath(6, tenths(21, 39)).empty());
    // 3.9 and 4.1 both end up next to 4 but not on the same value, so an exact comparison keeps
    // them apart.
    EXPECT_TRUE(cache.GetPath(5, tenths(21, 41)).empty()) << "ten tenths are a few bits more than one";
    // Negative values snap upwards from the whole number below: -0.4 becomes -1 plus five tenths.
    EXPECT_EQ(PathCache::AdjustPoint(tenths(-4, 23)), FPVector2(5 * FP::EN1 - 1, 2));
}

} // namespace
} // namespace brigade
