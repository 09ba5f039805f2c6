/*
 * Checks the plane geometry beneath the path search with shapes small enough to work out by hand:
 * points in polygons, crossing segments, distances to a line, prolonged lines and the directions
 * of polygon corners. Where two functions answer the same question, both run through the same
 * cases and must agree.
 */
#include "battle/ai/navigation/PolyPathMath.h"

#include "battle/ai/navigation/PathPolygon.h"
#include "support/FixedPoint.h"

#include <gtest/gtest.h>

namespace brigade
{
namespace
{

TEST(PolyPathMath, BothInsideTestsKnowBoundariesAndVerticesOnTheRay)
{
    struct Case
    {
        FPVector2 point;
        bool inside;
    };
    // The notch of the U spans x from 2 to 4 and y from 2 to 4. Its floor at (3, 2) is boundary
    // and counts as inside, while (3, 3) and the open top at (3, 4) are outside. The points at x =
    // 7 share their heights with vertices, where a ray could count a corner twice.
    const Case cases[] = {{{1, 1}, true},  {{0, 3}, true},   {{6, 4}, true},   {{3, 2}, true},  {{5, 2}, true},
                          {{5, 3}, true},  {{3, 3}, false},  {{3, 4}, false},  {{7, 2}, false}, {{7, 0}, false},
                          {{7, 4}, false}, {{-1, 1}, false}, {{-9, 1}, false}, {{1, 5}, false}};

    // A U, right of the ray's usual end, on it, astride it and left of it.
    for (const int shift : {0, -2, -5, -30})
    {
        const FPVector2 offset(shift, 0);
        std::vector<FPVector2> shape{{0, 0}, {6, 0}, {6, 4}, {4, 4}, {4, 2}, {2, 2}, {2, 4}, {0, 4}};
        for (FPVector2& vertex : shape)
            vertex += offset;
        for (const auto& [point, inside] : cases)
        {
            SCOPED_TRACE(point.ToString() + " shifted by " + std::to_string(shift));
            EXPECT_EQ(PolyPathMath::CheckInsidePolygon(shape, point + offset), inside);
            EXPECT_EQ(PolyPathMath::insideOrthogon(shape, point + offset), inside);
        }
    }
    EXPECT_FALSE(PolyPathMath::CheckInsidePolygon({}, {0, 0}));
}

TEST(PolyPathMath, SegmentsMeetWhenTheyTouchOrShareALine)
{
    for (const auto meet : {PolyPathMath::CheckTwoLineCross, PolyPathMath::inter_SS})
    {
        EXPECT_TRUE(meet({0, 0}, {2, 2}, {0, 2}, {2, 0}));
        // The first segment ends at (1, 1), exactly on the second, and touching is enough.
        EXPECT_TRUE(meet({0, 0}, {1, 1}, {0, 2}, {2, 0}));
        // These two lie on one line with a gap of 4 between them, and both functions still report
        // a meeting.
        EXPECT_TRUE(meet({0, 0}, {1, 0}, {5, 0}, {6, 0}));
        // The line x + y = 3 is crossed only at (1.5, 1.5), beyond the end at (1, 1). Swapping the
        // segments shows that both have to be tested against each other.
        EXPECT_FALSE(meet({0, 0}, {1, 1}, {0, 3}, {3, 0}));
        EXPECT_FALSE(meet({0, 3}, {3, 0}, {0, 0}, {1, 1}));
    }
    EXPECT_FALSE(PolyPathMath::online({0, 0}, {2, 2}, {1, 1 + FP::FPrecision}));
}

TEST(PolyPathMath, MeasuresToTheEndlessLine)
{
    EXPECT_EQ(PolyPathMath::dis_PL({3, 0}, {0, 0}, {1, 0}), 0);
    // The distance is 2 straight up from the line, not the 8.2 or so to the nearer end at (1, 0).
    EXPECT_EQ(PolyPathMath::dis_PL({9, 2}, {0, 0}, {1, 0}), 2);
    // Two equal points give no line, so the distance to that point counts: 3 and 4 give 5.
    EXPECT_EQ(PolyPathMath::dis_PL({3, 4}, {0, 0}, {0, 0}), 5);
    // A distance equal to the radius still counts as meeting.
    EXPECT_TRUE(PolyPathMath::inter_SR({0, 0}, {1, 0}, {9, 2}, 2));
    EXPECT_FALSE(PolyPathMath::inter_SR({0, 0}, {1, 0}, {9, 3}, 2));
}

TEST(PolyPathMath, ProlongsALineOfAnySlope)
{
    struct Case
    {
        FPVector2 from;
        int length;
        double x, y;
    };
    const FP justTooSteep = FP(100) / FP::FromDouble(46340.97);
    // The line runs from the start through the origin and on by the length: (-3, -4) with 5 ends
    // at (3, 4). A negative length goes back towards the start, so (-6, -8) with -5 ends at (-3,
    // -4). A start on the origin gives no direction and goes up. The last three are so steep that
    // dividing y by x gives very large slopes.
    const Case cases[] = {{{0, 3}, 1, 0, -1},         {{0, -3}, 1, 0, 1},
                          {{3, 0}, 2, -2, 0},         {{0, 0}, 1, 0, 1},
                          {{-3, -4}, 5, 3, 4},        {{3, -4}, 5, -3, 4},
                          {{-6, -8}, -5, -3, -4},     {{Raw(3), 100}, 1, 0, -1},
                          {{FP::EN3, -100}, 1, 0, 1}, {{justTooSteep, 100}, 1, 0, -1}};
    for (const auto& [from, length, x, y] : cases)
    {
        const FPVector2 end = PolyPathMath::LineProlong(from, {0, 0}, length);
        EXPECT_NEAR(end.X.AsDouble(), x, 0.003) << from.ToString();
        EXPECT_NEAR(end.Y.AsDouble(), y, 0.003) << from.ToString();
    }
}

TEST(PathPolygon, CornersPointAwayFromTheSmallerAngle)
{
    const PathPolygon shape(1, std::vector<FPVector2>{{0, 0}, {2, 0}, {4, 0}, {4, 2}, {2, 2}, {2, 4}, {0, 4}});
    // The centre is that of the bounds. The mean of the seven vertices would be at y = 12 / 7
    // instead.
    EXPECT_EQ(shape.Center(), FPVector2(2, 2));
    EXPECT_EQ(shape.CornerDirection(1), FPVector2(0, 1)) << "a straight corner";

    // Only roughly the bisector: it is found between points 200 units beyond the neighbours.
    for (const size_t corner : {0, 4})
    {
        EXPECT_NEAR(shape.CornerDirection(corner).X.AsDouble(), -0.7071, 0.01);
        EXPECT_NEAR(shape.CornerDirection(corner).Y.AsDouble(), -0.7071, 0.01);
    }
}

} // namespace
} // namespace brigade
