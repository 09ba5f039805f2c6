/*
 * Pins rotations as quaternions and the transforms in three and two dimensions that use them.
 * Angles are in degrees, and a turn about Y takes Right to Back. Most results pass through tables,
 * so they are compared by ExpectNear; exact comparisons are left to cases that come out without
 * error. The turns are judged mainly by where they take a vector, because a quaternion and its
 * negative mean the same rotation.
 */
#include "fixedpoint/FPQuaternion.h"

#include "fixedpoint/FPMatrix.h"
#include "fixedpoint/FPTrans2.h"
#include "fixedpoint/FPTrans3.h"
#include "support/FixedPoint.h"

#include <gtest/gtest.h>

using namespace brigade;

namespace
{

/// Within what the tables of sine and arc cosine leave.
void ExpectNear(FPVector actual, FPVector expected, FP tolerance = FP::EN3)
{
    // The largest error of the three coordinates counts, and it has to stay strictly below the
    // tolerance.
    const FPVector difference = FPVector::Abs(actual - expected);
    EXPECT_LT(FPMath::Max(difference.X, difference.Y, difference.Z), tolerance)
        << testing::PrintToString(actual) << " is not near " << testing::PrintToString(expected);
}

} // namespace

TEST(FPQuaternion, TurnsAboutEachAxis)
{
    // The combined turns fix the order Z, X, Y. For (90, 90, 0), Up goes to Forward and then to
    // Right; with Y first it would end at Forward. For (0, 90, 90), Up goes to Left and then to
    // Forward; with Y first it would end at Left.
    struct
    {
        FPVector degrees, from, to;
    } const cases[] = {
        {{0, 90, 0}, {1, 0, 0}, {0, 0, -1}}, {{90, 0, 0}, {0, 1, 0}, {0, 0, 1}},
        {{0, 0, 90}, {1, 0, 0}, {0, 1, 0}},  {{90, 90, 0}, {0, 1, 0}, {1, 0, 0}}, // X first, then Y
        {{0, 90, 90}, {0, 1, 0}, {0, 0, 1}},                                      // Z before Y
    };
    for (const auto& [degrees, from, to] : cases)
    {
        const FPQuaternion rotation = FPQuaternion::Euler(degrees);
        ExpectNear(rotation * from, to);
        ExpectNear(FPQuaternion::Inverse(rotation) * to, from);
        ExpectNear(FPQuaternion::CreateFromMatrix(FPMatrix::CreateFromQuaternion(rotation)) * from, to);
    }
    // The axis has length 5, and the direction below length 3: neither has to be normalised by the
    // caller.
    ExpectNear(FPQuaternion::AngleAxis(90, {0, 5, 0}) * FPVector::Right, FPVector::Back);
    ExpectNear(FPQuaternion::LookRotation({0, 0, -3}) * FPVector::Right, FPVector::Left);
}

TEST(FPQuaternion, GivesBackTheAngleAboutOneAxis)
{
    // Angles come back with their sign, so -50 is not returned as 310, but they may be off by up
    // to 0.3 degrees.
    for (FPVector degrees : {FPVector(30, 0, 0), FPVector(0, 30, 0), FPVector(0, 0, -50)})
        ExpectNear(FPQuaternion::Euler(degrees).EulerAngles(), degrees, FP::Ratio(3, 10));
    // Angle gives the smaller way round, so 270 counts as 90.
    EXPECT_LT(FPMath::Abs(FPQuaternion::Angle(FPQuaternion::Identity, FPQuaternion::Euler(0, 270, 0)) - 90), FP::EN2);
}

TEST(FPQuaternion, GoesTheShorterWay)
{
    const FPQuaternion quarter = FPQuaternion::Euler(0, 90, 0);
    // The same rotation with the opposite sign. Blending towards it without changing the sign
    // would go the long way round.
    const FPQuaternion opposite = FPQuaternion::Multiply(quarter, -1);
    const FPVector eighth(FP::Sqrt_2 / 2, 0, -FP::Sqrt_2 / 2);
    ExpectNear(FPQuaternion::Slerp(FPQuaternion::Identity, quarter, FP::Half) * FPVector::Right, eighth);
    ExpectNear(FPQuaternion::Slerp(FPQuaternion::Identity, opposite, FP::Half) * FPVector::Right, eighth);
    ExpectNear(FPQuaternion::RotateTowards(FPQuaternion::Identity, opposite, 45) * FPVector::Right, eighth);
    // The limit exceeds the 90 degrees to go, so the target is returned without blending, and with
    // its sign changed.
    EXPECT_EQ(FPQuaternion::RotateTowards(FPQuaternion::Identity, opposite, 91), quarter);
    ExpectNear(FPQuaternion::Lerp(FPQuaternion::Identity, quarter, FP::Half) * FPVector::Right, eighth);
}

TEST(FPQuaternion, IsAllZeroWhereThereIsNoWay)
{
    const FPQuaternion nothing;
    // Equal rotations have no angle to divide by, and opposite directions no definite axis. The
    // result equals a default-constructed quaternion, not Identity, so callers must catch these
    // cases before they rotate with it.
    EXPECT_EQ(FPQuaternion::Slerp(FPQuaternion::Identity, FPQuaternion::Identity, FP::Half), nothing);
    EXPECT_EQ(FPQuaternion::FromToRotation(FPVector::Right, FPVector::Left), nothing);
    EXPECT_EQ(FPQuaternion::Inverse(nothing), nothing);
}

TEST(FPTrans3, TurnsThenScalesThenMoves)
{
    const FPTrans3 transform({10, 0, 0}, {2, 1, 1}, {0, 90, 0});
    // Forward turns to Right, doubles in X and moves by 10, which is 12. Scaling before turning
    // would give 11.
    ExpectNear(transform * FPVector::Forward, {12, 0, 0});
    ExpectNear(transform * FPVector::Right, {10, 0, -1});
    ExpectNear(FPTrans3::MakeRotation({90, 90, 0}) * FPVector::Up, FPVector::Right);
    // Rotate replaces the whole transform and adds nothing to it; a product is the way to combine
    // two.
    EXPECT_EQ(transform.Rotate({0, 0, 90}), FPTrans3::MakeRotationZ(90)) << "forgets what was";
    EXPECT_EQ(FPTrans3::MakeTranslation({1, 2, 3}).ToString(), "[[1, 0, 0, 1], [0, 1, 0, 2], [0, 0, 1, 3]]");
}

TEST(FPTrans2, MovesInTheWorld)
{
    const FPTrans2 turned = FPTrans2::MakeRotation(90);
    // Translate adds its offset after the turn: Right becomes (0, 1), then (5, 1). In the product
    // below the offset comes first, so (6, 0) is turned to (0, 6).
    EXPECT_EQ(turned.Translate({5, 0}) * FPVector2::Right, FPVector2(5, 1));
    EXPECT_EQ(turned * FPTrans2::MakeTranslation({5, 0}) * FPVector2::Right, FPVector2(0, 6));
    // Up turns to (-1, 0), scales to (-3, 0) and moves to (-2, 2).
    EXPECT_EQ(FPTrans2({1, 2}, {3, 1}, 90) * FPVector2::Up, FPVector2(-2, 2));
}
