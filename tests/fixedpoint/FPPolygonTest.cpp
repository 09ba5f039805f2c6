/*
 * Pins polygons in space: containment, measures, shape, triangles and crossings. Nearly all cases
 * are built by OnFloor, which lays flat corners into the plane Y = 0, and most use the shared
 * Square or the L-shaped Hook. Copies of a polygon share their corners, so a test that moves one
 * has to build its own.
 */
#include "fixedpoint/FPPolygon.h"

#include "support/FixedPoint.h"

#include <gtest/gtest.h>

using namespace brigade;

namespace
{

/// A polygon on the floor.
FPPolygon OnFloor(std::initializer_list<FPVector2> corners)
{
    // The flat Y becomes Z, and the order of the corners is kept, which gives edge i its start at
    // corner i.
    std::vector<FPVector> points;
    for (FPVector2 corner : corners)
        points.emplace_back(corner.X, 0, corner.Y);
    return FPPolygon(points);
}

const FPPolygon Square = OnFloor({{0, 0}, {1, 0}, {1, 1}, {0, 1}});
const FPPolygon Hook = OnFloor({{0, 0}, {2, 0}, {2, 1}, {1, 1}, {1, 2}, {0, 2}});

} // namespace

TEST(FPPolygon, ContainsWhatLiesInside)
{
    const FP half = FP::Half;
    // The plane has a tolerance between 0.0005 and 0.002. Edges are half open: the left one
    // belongs to the square and the right one does not. The last point is level with two corners,
    // where a crossing count could easily go wrong.
    struct
    {
        FPVector point;
        bool inside;
    } const cases[] = {
        {{half, 0, half}, true},
        {{half, FP::Ratio(5, 10000), half}, true},
        {{half, FP::Ratio(2, 1000), half}, false}, // off the plane
        {{1, 0, half}, false},                     // on the right edge
        {{0, 0, half}, true},                      // on the left edge
        {{-half, 0, half}, false},
        {{-half, 0, 1}, false},
    };
    for (const auto& [point, inside] : cases)
        EXPECT_EQ(Square.Contains(point), inside) << testing::PrintToString(point);

    // With fewer than three corners nothing is inside, not even a point on the line.
    EXPECT_FALSE(OnFloor({{0, 0}, {1, 0}}).Contains(FPVector(half, 0, 0)));
    EXPECT_TRUE(Hook.Contains(FPVector(half, 0, 1 + half)));
    EXPECT_FALSE(Hook.Contains(FPVector(1 + half, 0, 1 + half)));
}

TEST(FPPolygon, MeasuresItself)
{
    EXPECT_EQ(Square.Area(), 1);
    EXPECT_EQ(Square.Perimeter(), 4);
    EXPECT_EQ(Square.CenterPoint(), FPVector(FP::Half, 0, FP::Half));
    // The argument is a share of the perimeter: a quarter of 4 is one edge. Past 1 it wraps, so
    // 1.25 gives the same point.
    EXPECT_EQ(Square.PointOnEdge(FP::Ratio(1, 4)), FPVector::Right);
    EXPECT_EQ(Square.PointOnEdge(FP::Mix(1, 1, 4)), FPVector::Right) << "once round and on";
    EXPECT_EQ(Square.MapFrom2D(Square.MapTo2D(2)), Square.Vertex(2));

    const FPPolygon line = OnFloor({{0, 0}, {1, 0}});
    EXPECT_EQ(line.Area(), 0);
    EXPECT_TRUE(line.IsDegenerate());
    // An empty polygon has no centre and answers NaN. This comparison works because NaN equals
    // itself in fixed point, unlike in floating point.
    EXPECT_EQ(FPPolygon().Centroid(), FPVector::NaN);
    EXPECT_THROW(Square.Edge(4), std::out_of_range);
}

TEST(FPPolygon, KnowsItsShape)
{
    // The edges from (0, 0) to (2, 2) and from (2, 0) to (0, 2) cross at (1, 1).
    const FPPolygon bowTie = OnFloor({{0, 0}, {2, 2}, {2, 0}, {0, 2}});
    EXPECT_TRUE(Square.IsConvex());
    EXPECT_FALSE(Hook.IsConvex());
    EXPECT_TRUE(Hook.IsSimple());
    EXPECT_FALSE(bowTie.IsSimple());
    EXPECT_TRUE(Square.DiagonalExists(2, 0));
    EXPECT_FALSE(Square.DiagonalExists(3, 0)) << "an edge";
    EXPECT_FALSE(Hook.DiagonalExists(2, 4)) << "only convex polygons have any";
}

TEST(FPPolygon, ConsistsOfTriangles)
{
    const std::vector<FPTriangle> halves = Square.Triangulate();
    // The checks below index both halves, so a wrong count has to end the test here.
    ASSERT_EQ(halves.size(), 2U);
    EXPECT_EQ(halves[0].c, Square.Vertex(2));
    EXPECT_EQ(halves[1].b, Square.Vertex(2));
    EXPECT_EQ(halves[1].c, Square.Vertex(3));

    EXPECT_EQ(Square.Distance({FP::Half, 3, FP::Half}), 3);
    FPVector onSegment;
    EXPECT_EQ(Square.ClosestPoint(FPLineSegment({4, 0, 1}, {3, 0, 1}), onSegment), FPVector(1, 0, 1));
    EXPECT_EQ(onSegment, FPVector(3, 0, 1));
}

TEST(FPPolygon, MeetsOtherThings)
{
    const FP half = FP::Half, quarter = half * half;
    EXPECT_TRUE(Square.Contains(FPLineSegment({quarter, 0, half}, {half, 0, half})));
    // Both ends are inside, but the segment runs through the inner corner (1, 1), and that touch
    // is enough for a no.
    EXPECT_FALSE(Hook.Contains(FPLineSegment({half, 0, 1 + half}, {1 + half, 0, half}))) << "cuts the corner";
    EXPECT_TRUE(Square.Intersects(FPLineSegment({half, 1, half}, {half, -1, half})));
    EXPECT_FALSE(Square.Intersects(FPLineSegment({half, 2, half}, {half, 1, half})));
    EXPECT_TRUE(Square.Intersects(FPLine({half, 7, half}, FPVector::Down)));
    EXPECT_TRUE(Square.Intersects(FPPlane({half, 0, 0}, FPVector::Right)));
    EXPECT_FALSE(Square.Intersects(FPPlane({2, 0, 0}, FPVector::Right)));
}

TEST(FPPolygon, CopiesMoveTogether)
{
    FPPolygon original = OnFloor({{0, 0}, {1, 0}, {1, 1}});
    const FPPolygon copy = original;
    original.Translate({5, 0, 0});
    // The copy was made before the move and still follows it. Whoever needs an independent polygon
    // must build it from points.
    EXPECT_EQ(copy.Vertex(0), FPVector(5, 0, 0));
}
