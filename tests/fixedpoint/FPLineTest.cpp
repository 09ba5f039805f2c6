/*
 * Checks lines and segments in fixed-point numbers, where results are compared exactly and
 * rounding is part of what is expected. On a line a place is a length from its origin, on a
 * segment a share of its length from 0 to 1.
 */
#include "fixedpoint/FPLineSegment.h"

#include "support/FixedPoint.h"

#include <gtest/gtest.h>

using namespace brigade;

TEST(FPLine, BringsItsDirectionToLengthOne)
{
    FPLine line({1, 1, 0}, {2, 0, 0});
    EXPECT_EQ(line.GetPoint(1), FPVector(2, 1, 0));
    EXPECT_EQ(line.dir, FPVector::Right);

    FPLine other({0, 0, 0}, {2, 0, 0});
    FP d;
    // The place is measured with the direction still at length two, 5 * 2 = 10, and only then is
    // the direction shortened, so the same question gives 5 the second time.
    EXPECT_EQ(other.ClosestPoint({5, 3, 0}, d), FPVector(10, 0, 0)) << "measured before that";
    EXPECT_EQ(other.ClosestPoint({5, 3, 0}, d), FPVector(5, 0, 0));
    EXPECT_EQ(d, 5);
}

TEST(FPLine, ComparesTheSquareOfTheDistance)
{
    FPLine line({0, 0, 0}, FPVector::Right);
    // The limit on the square lies between 0.03 * 0.03 = 0.0009 and 0.04 * 0.04 = 0.0016.
    EXPECT_TRUE(line.Contains({5, FP::Ratio(3, 100), 0}));
    EXPECT_FALSE(line.Contains({5, FP::Ratio(4, 100), 0}));
    // The same line may start at another of its points and run the other way.
    EXPECT_TRUE(line.Equals({{9, 0, 0}, FPVector::Left}));
    EXPECT_FALSE(line.Equals({{9, 0, 0}, FPVector::Up}));
}

TEST(FPLine, MeetsSegmentsWithinTheirEnds)
{
    FPLine line({0, 0, 0}, FPVector::Right);
    struct
    {
        FPLineSegment segment;
        // The first segment runs from y = -1 to y = 3 and meets the line after one of its four
        // units, at a quarter.
        FP distance, onLine, onSegment;
    } const cases[] = {
        {{{3, -1, 0}, {3, 3, 0}}, 0, 3, FP::Half * FP::Half},
        {{{3, 2, 0}, {3, 4, 0}}, 2, 3, 0},
        {{{3, -4, 0}, {3, -1, 0}}, 1, 3, 1},
    };
    for (const auto& [segment, distance, onLine, onSegment] : cases)
    {
        FP d, d2;
        EXPECT_EQ(line.Distance(segment, d, d2), distance) << segment.ToString();
        EXPECT_EQ(d, onLine);
        EXPECT_EQ(d2, onSegment);
        // Asked from the segment's side, the two places come back in swapped order.
        EXPECT_EQ(segment.Distance(line, d, d2), distance);
        EXPECT_EQ(d, onSegment);
        EXPECT_EQ(d2, onLine);
        EXPECT_EQ(segment.ClosestPoint(line, d, d2), segment.GetPoint(onSegment));
    }
}

TEST(FPLine, CoversAnAxisUnlessPerpendicular)
{
    const FPLine line({1, 2, 3}, FPVector::Right);
    FP min, max;
    // Every point of the line has the same height, so both bounds are 2; any slant towards the
    // axis makes them infinite.
    line.ProjectToAxis(FPVector::Up, min, max);
    EXPECT_EQ(min, 2);
    EXPECT_EQ(max, 2);
    line.ProjectToAxis({1, 1, 0}, min, max);
    EXPECT_EQ(min, -FPMath::Infinity);
    EXPECT_EQ(max, FPMath::Infinity);
}

TEST(FPLineSegment, FindsItsNearestPoint)
{
    const FPLineSegment segment({0, 0, 0}, {10, 0, 0});
    struct
    {
        FPVector target, nearest;
        // In the third case 0.4 is rounded down to 0x66666666, and ten times that is 0x3FFFFFFFC,
        // just short of 4.
        FP place;
    } const cases[] = {
        {{-5, 1, 0}, {0, 0, 0}, 0},
        {{15, 1, 0}, {10, 0, 0}, 1},
        {{4, 3, 0}, {Raw(0x3FFFFFFFC), 0, 0}, Raw(0x66666666)}, // products round down
    };
    for (const auto& [target, nearest, place] : cases)
    {
        FP d;
        EXPECT_EQ(segment.ClosestPoint(target, d), nearest);
        EXPECT_EQ(d, place);
    }
    EXPECT_EQ(FPLineSegment({2, 0, 0}, {2, 0, 0}).Distance({2, 3, 4}), 5) << "without any length";
}

TEST(FPLineSegment, FindsTheNearestPointsOfTwo)
{
    const FPLineSegment segment({0, 0, 0}, {2, 0, 0});
    const FP half = FP::Half;
    struct
    {
        FPLineSegment other;
        // Places are shares of each segment. For the segments side by side many pairs are equally
        // near, and the expected one is the other's start, at x = 1. In the case before, the ends
        // lie 3 and 4 apart, hence 5.
        FP place, otherPlace, distance;
    } const cases[] = {
        {{{1, -1, 0}, {1, 1, 0}}, half, half, 0}, // they cross
        {{{1, 3, 0}, {1, 5, 0}}, half, 0, 3},     // the other's start
        {{{1, 5, 0}, {1, 3, 0}}, half, 1, 3},     // the other's end
        {{{5, -1, 0}, {5, 1, 0}}, 1, half, 3},    // this one's end
        {{{5, 4, 0}, {6, 6, 0}}, 1, 0, 5},        // an end of both
        {{{1, 1, 0}, {9, 1, 0}}, half, 0, 1},     // side by side
    };
    for (const auto& [other, place, otherPlace, distance] : cases)
    {
        FP d, d2;
        EXPECT_EQ(segment.Distance(other, d, d2), distance) << other.ToString();
        EXPECT_EQ(d, place) << other.ToString();
        EXPECT_EQ(d2, otherPlace) << other.ToString();
        EXPECT_EQ(segment.Intersects(other), distance == 0) << other.ToString();
    }
    // The order of the ends does not matter for equality.
    EXPECT_TRUE(segment.Equals({segment.b, segment.a}));
}
