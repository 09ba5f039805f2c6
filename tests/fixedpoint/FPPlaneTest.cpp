/*
 * Pins the geometry of planes and triangles: sides, distances, crossings, clipping and nearest
 * points. A plane is a unit normal and the distance d along it, so signs, kept halves and the
 * direction of a common line follow from the way the normal points. Queries return whether or
 * where things meet and hand further results back through reference arguments. The tests share the
 * constant Floor and Corner and copy them before moving anything.
 */
#include "fixedpoint/FPPlane.h"

#include "fixedpoint/FPTriangle.h"
#include "support/FixedPoint.h"

#include <gtest/gtest.h>

using namespace brigade;

namespace
{

const FPPlane Floor(FPVector::Zero, FPVector::Up);
const FPTriangle Corner({0, 0, 0}, {4, 0, 0}, {0, 0, 4});

} // namespace

TEST(FPPlane, KnowsItsSides)
{
    // The normal is the cross product of the edges from the first corner, here (1, 0, 0) x (1, 0,
    // 1), which points down. Swapping two corners would turn it and the signs below.
    const FPPlane clockwise({0, 0, 0}, {1, 0, 0}, {1, 0, 1});
    EXPECT_EQ(clockwise.normal, FPVector::Down);
    EXPECT_EQ(clockwise.SignedDistance(FPVector(0, 2, 0)), -2);
    // A segment is as far away as its nearer end, and at distance 0 once its ends lie on different
    // sides.
    EXPECT_EQ(clockwise.SignedDistance(FPLineSegment({0, 2, 0}, {0, 5, 0})), -2);
    EXPECT_EQ(clockwise.SignedDistance(FPLineSegment({0, -2, 0}, {0, 5, 0})), 0);

    FPPlane raised = Floor;
    raised.Translate({1, 3, 1});
    // Moving a plane changes d just by the part of the offset along its normal, so the 1 in X and
    // in Z has no effect.
    EXPECT_EQ(raised.d, 3);
    EXPECT_EQ(raised.ExamineSide(Corner), -1);
    // The point lies 2 below the plane at height 3 and comes out 2 above it.
    EXPECT_EQ(raised.Mirror({1, 1, 1}), FPVector(1, 5, 1));

    FPPlane reversed = raised;
    reversed.ReverseNormal();
    // SetEquals compares the points of the planes, whichever way the normals face; IsParallel
    // wants the normals to agree in direction too.
    EXPECT_TRUE(reversed.SetEquals(raised));
    EXPECT_FALSE(reversed.IsParallel(raised));
}

TEST(FPPlane, MeetsLinesAndSegments)
{
    const FPPlane plane({0, 2, 0}, FPVector::Up);
    FP d;
    EXPECT_TRUE(plane.Intersects(FPLine({1, 8, 1}, FPVector::Down), d));
    // For a line d is the distance along its direction, from height 8 down to 2.
    EXPECT_EQ(d, 6);
    EXPECT_FALSE(plane.Intersects(FPLine({1, 8, 1}, FPVector::Right), d));
    EXPECT_TRUE(plane.Intersects(FPLineSegment({0, 0, 0}, {0, 4, 0}), d));
    // For a segment d is a fraction of its length instead: height 2 is half of 4.
    EXPECT_EQ(d, FP::Half);
    EXPECT_FALSE(plane.Intersects(FPLineSegment({0, 0, 0}, {0, 1, 0}), d));
    EXPECT_EQ(d, 2) << "says where it would have been";
}

TEST(FPPlane, MeetsOtherPlanes)
{
    const FPPlane wall({2, 0, 0}, FPVector::Right), otherWall({0, 0, 3}, FPVector::Forward);
    FPLine line;
    EXPECT_TRUE(Floor.Intersects(wall, line));
    EXPECT_EQ(line.pos, FPVector(2, 0, 0));
    // The direction is the first normal crossed with the second, Up x Right = Back, so swapping
    // the planes would reverse it.
    EXPECT_EQ(line.dir, FPVector::Back);
    EXPECT_TRUE(wall.Intersects(wall, line)) << "equal planes meet in a line of theirs";
    EXPECT_EQ(line.pos, FPVector(2, 0, 0));
    EXPECT_FALSE(wall.Intersects({{5, 0, 0}, FPVector::Right}, line));

    FPVector point;
    // Three planes can share one point or a whole line. The point is the answer in the first case
    // and the line in the second, where two of the planes are equal. Parallel planes that lie
    // apart share nothing.
    EXPECT_TRUE(Floor.Intersects(wall, otherWall, line, point));
    EXPECT_EQ(point, FPVector(2, 0, 3));
    EXPECT_TRUE(Floor.Intersects(wall, wall, line, point));
    EXPECT_EQ(line.dir, FPVector::Back);
    EXPECT_FALSE(Floor.Intersects(wall, {{5, 0, 0}, FPVector::Right}, line, point));
}

TEST(FPPlane, CountsTheTrianglesThatAreLeft)
{
    // Clipping keeps the side the normal points to. Beyond X = 1 one corner of the triangle is
    // left, which is one triangle; the other side keeps two corners and becomes a quadrilateral,
    // which takes two. A triangle within the plane stays whole.
    const FPPlane wall({1, 0, 0}, FPVector::Right);
    EXPECT_EQ(wall.Clip(Corner), 1);
    EXPECT_EQ((FPPlane({1, 0, 0}, FPVector::Left).Clip(Corner)), 2);
    EXPECT_EQ(Floor.Clip(Corner), 1);
    EXPECT_EQ((FPPlane({9, 0, 0}, FPVector::Right).Clip(Corner)), 0);
    EXPECT_TRUE(wall.Clip({0, 0, 0}, {2, 0, 0}));
    EXPECT_FALSE(wall.Clip({0, 0, 0}, {0, 5, 0}));
}

TEST(FPTriangle, MeasuresItself)
{
    const FPTriangle triangle({0, 0, 0}, {3, 0, 0}, {0, 0, 3});
    EXPECT_EQ(triangle.CenterPoint(), FPVector(1, 0, 1));
    EXPECT_EQ(triangle.Area(), FP::Mix(4, 1, 2));
    EXPECT_EQ(triangle.ExtremePoint(FPVector::RightUp), triangle.b) << "the first of equals";
    EXPECT_EQ(Corner.NormalCCW(), FPVector::Down);
    EXPECT_FALSE(FPTriangle::IsDegenerate({0, 0, 0}, {1, 0, 0}, {2, 0, 0})) << "only equal corners count";
}

TEST(FPTriangle, WeighsItsCorners)
{
    // One triangle for each coordinate that is dropped.
    for (const FPTriangle& triangle :
         {Corner, FPTriangle({0, 0, 0}, {4, 0, 0}, {0, 4, 0}), FPTriangle({1, 0, 0}, {1, 4, 0}, {1, 0, 4})})
    {
        // The weights add up to 1. They come back through divisions, hence a tolerance instead of
        // equality.
        const FPVector uvw(FP::Half, FP::Half * FP::Half, FP::Half * FP::Half);
        const FPVector weights = triangle.BarycentricUVW(triangle.Point(uvw));
        EXPECT_LT(FPVector::Distance(weights, uvw), FP::EN6) << testing::PrintToString(weights);
        EXPECT_TRUE(triangle.Contains(triangle.Point(uvw)));
        // These weights add up to 1 as well, but a negative one puts the point outside.
        EXPECT_FALSE(triangle.Contains(triangle.Point({1, FP::Half, -FP::Half})));
    }
    EXPECT_TRUE(FPTriangle::BarycentricInsideTriangle({FP::Half, FP::Half, 0}));
    // Here they add up to 1.1; a zero weight alone, as above, is still inside because it means an
    // edge.
    EXPECT_FALSE(FPTriangle::BarycentricInsideTriangle({FP::Half, FP::Ratio(6, 10), 0}));
}

TEST(FPTriangle, FindsItsNearestPoint)
{
    // One target for each region around a triangle: three corners, three edges and the surface.
    // (5, 0, 5) falls on the slanted edge X + Z = 4, at its middle.
    const std::pair<FPVector, FPVector> cases[] = {
        {{-1, 0, -1}, Corner.a}, {{6, 7, 0}, Corner.b},  {{0, 7, 6}, Corner.c},  {{1, 2, -1}, {1, 0, 0}}, // the edges
        {{-1, 2, 1}, {0, 0, 1}}, {{5, 0, 5}, {2, 0, 2}}, {{1, 6, 1}, {1, 0, 1}},                          // the surface
    };
    for (const auto& [target, nearest] : cases)
        EXPECT_EQ(Corner.ClosestPoint(target), nearest) << testing::PrintToString(target);

    FPVector onSegment;
    EXPECT_EQ(Corner.ClosestPoint(FPLineSegment({1, 1, 1}, {1, 5, 1}), onSegment), FPVector(1, 0, 1));
    EXPECT_EQ(onSegment, FPVector(1, 1, 1));
    EXPECT_EQ(Corner.ClosestPoint(FPLineSegment({1, -1, 1}, {1, 1, 1}), onSegment), FPVector(1, 0, 1));
}

TEST(FPTriangle, CrossesOthers)
{
    const FPTriangle upright({1, -2, 1}, {1, 2, 1}, {1, 0, 5});
    FPLineSegment common;
    ASSERT_TRUE(Corner.Intersects(upright, common));
    // At height 0 the upright triangle spans Z from 1 to 5 and Corner, at X = 1, from 0 to 3; they
    // share 1 to 3.
    EXPECT_TRUE(common.Equals({{1, 0, 1}, {1, 0, 3}})) << common.ToString();

    FPTriangle above = Corner;
    above.Translate({0, 2, 0});
    EXPECT_FALSE(Corner.Intersects(above, common));
    FPVector onAbove;
    EXPECT_EQ(FPVector::Distance(Corner.ClosestPoint(above, onAbove), onAbove), 2);
}
