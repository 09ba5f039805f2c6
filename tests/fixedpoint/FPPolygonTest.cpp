#include "fixedpoint/FPPolygon.h"

#include "support/FixedPoint.h"

#include <gtest/gtest.h>

using namespace brigade;

namespace
{

/// A polygon on the floor.
FPPolygon OnFloor(std::initializer_list<FPVector2> corners)
{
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

    EXPECT_FALSE(OnFloor({{0, 0}, {1, 0}}).Contains(FPVector(half, 0, 0)));
    EXPECT_TRUE(Hook.Contains(FPVector(half, 0, 1 + half)));
    EXPECT_FALSE(Hook.Contains(FPVector(1 + half, 0, 1 + half)));
}
