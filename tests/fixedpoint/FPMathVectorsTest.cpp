/*
 * Pins results of the heading and curve helpers in FPMath, where a heading counts degrees from
 * Forward towards Right and a curve takes three or four points.
 */
#include "support/FixedPoint.h"

#include <gtest/gtest.h>

using namespace brigade;

TEST(FPMathVectors, HeadingsRunFromZTowardsX)
{
    EXPECT_EQ(FPMath::GetDirection(90), FPVector::Right);
    EXPECT_EQ(FPMath::GetDegree(FPVector::Forward), 0);
    EXPECT_EQ(FPMath::GetDegree({7, 0, 0}), Raw(0x59FFFFFFFF));
    // The angle between Left and Forward comes out one raw step under 90, so 360 less that angle
    // is one step over 270.
    EXPECT_EQ(FPMath::GetDegree(FPVector::Left), Raw(0x10E00000001));
    EXPECT_EQ(FPMath::GetDegree(FPVector::Left, FPVector::Forward), Raw(0x10E00000001));
    EXPECT_EQ(FPMath::GetDegree(FPVector::Forward, FPVector::Left), Raw(0x59FFFFFFFF)) << "the first one decides";
}

TEST(FPMathVectors, CurvesLeaveTowardsTheirSecondPoint)
{
    const FPVector start(0, 0, 0), bend(4, 0, 0), bend2(4, 0, 4), end(0, 0, 4);
    // At one half the points weigh 1/4, 1/2 and 1/4, so X is 2 + 1 and Z is 1.
    EXPECT_EQ(FPMath::GetPoint(start, bend, bend2, FP::Half), FPVector(3, 0, 1));
    EXPECT_EQ(FPMath::GetFirstDerivative(start, bend, bend2, 0), FPVector(8, 0, 0));

    EXPECT_EQ(FPMath::GetPoint(start, bend, bend2, end, FP::Half), FPVector(3, 0, 2));
    EXPECT_EQ(FPMath::GetPoint(start, bend, bend2, end, 7), end) << "stops at the end";
    EXPECT_EQ(FPMath::GetFirstDerivative(start, bend, bend2, end, FP::Half), FPVector(0, 0, 6));
}
