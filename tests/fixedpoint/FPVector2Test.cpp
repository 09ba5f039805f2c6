/*
 * Pins down the arithmetic of the two-component fixed-point vector to the last raw bit. FP has 32
 * fraction bits, so results that don't fit are spelled out as Raw values.
 */
#include "fixedpoint/FPVector2.h"

#include "support/FixedPoint.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace brigade;

TEST(FPVector2, MultipliesByTheReciprocalOfALengthOrANumber)
{
    // Dividing each component would end in ...9A and ...CD.
    const FPVector2 threeFifths(Raw(0x99999999), Raw(0xCCCCCCCC));
    // 1/5 is cut to 0x33333333, and 3 and 4 times that give 0x99999999 and 0xCCCCCCCC.
    EXPECT_EQ(FPVector2(3, 4).Normalized(), threeFifths);
    EXPECT_EQ(FPVector2(3, 4) / 5, threeFifths);
    EXPECT_EQ(FPVector2(3, 4) / FPVector2(5, 5), FPVector2(Raw(0x9999999A), Raw(0xCCCCCCCD)));
    // Division by zero does not throw: the reciprocal of 0 counts as -1, so both signs flip.
    EXPECT_EQ(FPVector2(2, -4) / 0, FPVector2(-2, 4));
}

TEST(FPVector2, ClampMagnitudeLengthensToo)
{
    EXPECT_EQ(FPVector2::ClampMagnitude({0, 1}, 5), FPVector2(0, 5));
    EXPECT_EQ(FPVector2::ClampMagnitude({0, 9}, 5).X, 0);
    EXPECT_EQ(FPVector2::ClampMagnitude({0, 0}, 5), FPVector2::Zero);
}

TEST(FPVector2, LengthBeyondTheRangeThrows)
{
    // 46340 squared is 2147395600, just below 2^31; 46341 squared is 2147488281 and no longer
    // fits.
    EXPECT_EQ(FPVector2(46340, 0).Magnitude(), 46340);
    EXPECT_THROW(FPVector2(46341, 0).Magnitude(), std::out_of_range);
}

TEST(FPVector2, TellsDirectionsApart)
{
    EXPECT_TRUE(FPVector2::OrientedCCW({0, 0}, {1, 0}, {0, 1}));
    EXPECT_FALSE(FPVector2::OrientedCCW({0, 0}, {0, 1}, {1, 0}));
    EXPECT_TRUE(FPVector2::OrientedCCW({0, 0}, {1, 1}, {2, 2})) << "points on a line count as counter-clockwise";

    EXPECT_EQ(FPVector2::Angle({1, 0}, {0, 2}), FPMath::Acos(0));
    EXPECT_EQ(FPVector2::Reflect({1, -1}, FPVector2::Up), FPVector2(1, 1));
}

TEST(FPVector2, HashIsTheWholePartOfTheSum)
{
    // 1.5 + 2.75 = 4.25 gives 4, where adding the whole parts would give 3. Negative sums round
    // down, so -0.5 gives -1.
    EXPECT_EQ(FPVector2(FP::Mix(1, 1, 2), FP::Mix(2, 3, 4)).GetHashCode(), 4);
    EXPECT_EQ(FPVector2(-FP::Half, 0).GetHashCode(), -1);
}
