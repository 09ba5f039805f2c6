/*
 * Checks the three-component fixed-point vector: division, tests for zero, projection, angles,
 * perpendiculars, reflection, and conversion to the float and integer vectors. Expected values are
 * exact, so a change in rounding or in the order of operations shows up here.
 */
#include "fixedpoint/FPVector.h"

#include "support/FixedPoint.h"

#include <gtest/gtest.h>

using namespace brigade;

TEST(FPVector, DividesEachComponent)
{
    // Exactly One needs a true division: a third cut to 0x55555555 and multiplied by 3 would give
    // 0xFFFFFFFF.
    EXPECT_EQ(FPVector(3, 3, 3) / 3, FPVector::One);
    EXPECT_EQ(FPVector(3, 4, 0).Normalized(), FPVector(Raw(0x99999999), Raw(0xCCCCCCCC), 0));
    EXPECT_EQ(FPVector::Zero.Normalized(), FPVector::Zero);
}

TEST(FPVector, LooksOnlyAtTheSquareToSeeWhetherItIsZero)
{
    // The square of Raw(65535) is below one raw unit and is cut to 0, while Raw(65536) squared is
    // exactly one unit. At the other end, 65536 squared is 2^32, which leaves nothing in the 32
    // whole bits.
    struct
    {
        FPVector vector;
        bool zero, nearlyZero;
    } const cases[] = {
        {{0, 0, Raw(65535)}, true, true},
        {{0, 0, Raw(65536)}, false, true},
        {{0, FP::Ratio(1, 10), 0}, false, false},
        {{65536, 0, 0}, true, true}, // the square wraps to nothing
    };
    for (const auto& [vector, zero, nearlyZero] : cases)
    {
        EXPECT_EQ(vector.IsZero(), zero) << vector.ToString();
        EXPECT_EQ(vector.IsNearlyZero(), nearlyZero) << vector.ToString();
    }
}

TEST(FPVector, ProjectsOntoNormalsOfAnyLength)
{
    EXPECT_EQ(FPVector::Project({1, 2, 3}, {0, 5, 0}), FPVector(0, 2, 0));
    EXPECT_EQ(FPVector::ProjectOnPlane({1, 2, 3}, {0, 5, 0}), FPVector(1, 0, 3));
    EXPECT_EQ(FPVector::Project({1, 2, 3}, {0, FP::Ratio(3, 100), 0}), FPVector::Zero) << "too short to tell";
}

TEST(FPVector, MeasuresAnglesInDegrees)
{
    const FP rightAngle = FPMath::Acos(0);
    EXPECT_EQ(FPVector::Angle(FPVector::Right, FPVector::Right), 0);
    EXPECT_EQ(FPVector::Angle(FPVector::Right, {0, 0, 7}), rightAngle);
    // The cross product of Right and Forward points down, against Up, hence the minus. Around
    // Right it has no share in the axis, so the sign, and with it the angle, is 0.
    EXPECT_EQ(FPVector::SignedAngle(FPVector::Right, FPVector::Forward, FPVector::Up), -rightAngle);
    EXPECT_EQ(FPVector::SignedAngle(FPVector::Right, FPVector::Forward, FPVector::Right), 0);
}

TEST(FPVector, FindsPerpendicularVectors)
{
    EXPECT_EQ(FPVector::Right.Perpendicular(), FPVector::Forward);
    EXPECT_EQ(FPVector::Up.Perpendicular(), FPVector::Forward) << "the hint runs the same way";
    EXPECT_EQ(FPVector(0, 2, 0).AnotherPerpendicular(), FPVector::Right);
    EXPECT_TRUE(FPVector(1, 2, 3).IsPerpendicular(FPVector(1, 2, 3).Perpendicular()));
}

TEST(FPVector, ReflectsAndRefracts)
{
    // Keeps the part along the normal and flips the rest: 2 * 1 * (0, 1, 0) - (1, 1, 0).
    // FPVector2::Reflect has the opposite sign.
    EXPECT_EQ(FPVector(1, 1, 0).Reflect(FPVector::Up), FPVector(-1, 1, 0));
    EXPECT_EQ(FPVector::Down.Refract(FPVector::Up, 1, 2), FPVector(0, -2, 0));
    const FPVector shallow = FPVector(4, -3, 0) / 5;
    // The sine 0.8 times 3/2 is 1.2, more than 1, so no refracted ray exists. Negating the input
    // makes up for the sign of Reflect and gives (0.8, 0.6, 0).
    EXPECT_EQ(shallow.Refract(FPVector::Up, 3, 2), (-shallow).Reflect(FPVector::Up)) << "total reflection";
}

TEST(FPVector, ConvertsForThePicture)
{
    const FPVector vector(FP::Mix(2, 1, 2), -FP::Mix(2, 1, 2), FP::Ratio(-1, 4));
    // Halves round up, towards the greater number: 2.5 becomes 3, but -2.5 becomes -2.
    EXPECT_EQ(vector.ToVector3Int(), (Vector3Int{3, -2, 0}));
    EXPECT_EQ(vector.GetVector(), (Vector3{2.5F, -2.5F, -0.25F}));
    EXPECT_EQ(FPVector(vector.GetVector()), vector);
    EXPECT_EQ(FPVector(1, FP::Mix(-3, 1, 2), 20).ToString(), "(1.0, -2.5, 20.0)");
}
