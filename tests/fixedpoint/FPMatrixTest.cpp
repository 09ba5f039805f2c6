/*
 * Pins the 3x3 matrix: its two inverses, its equation solver, its rotations and its text form.
 * Rotations are laid out for row vectors, and the matrix builders named after an axis take radians
 * where AngleAxis takes degrees. The two inverses differ in precision and in their answer to a
 * singular matrix, so one cannot simply replace the other.
 */
#include "fixedpoint/FPMatrix.h"

#include "support/FixedPoint.h"

#include <gtest/gtest.h>

using namespace brigade;

namespace
{

FPMatrix Diagonal(FP x, FP y, FP z)
{
    return {x, 0, 0, 0, y, 0, 0, 0, z};
}

} // namespace

TEST(FPMatrix, HasTwoInverses)
{
    const FP half = FP::Half;
    // For a diagonal of 1/1000 the quick way divides a cofactor of 4294 raw by a determinant of 4
    // raw, which gives 1073.5 instead of 1000. The last matrix swaps axes, so its inverse is its
    // transpose.
    struct
    {
        FPMatrix matrix, invert, inverse;
    } const cases[] = {
        {FPMatrix::Identity, FPMatrix::Identity, FPMatrix::Identity},
        {Diagonal(2, 4, 8), Diagonal(half, half * half, half * half * half),
         Diagonal(half, half * half, half * half * half)},
        // The quick one is off by 7 % where the other still holds.
        {Diagonal(FP::EN3, FP::EN3, FP::EN3), Diagonal(Raw(0x43180000000), Raw(0x43180000000), Raw(0x43180000000)),
         Diagonal(Raw(0x3E8029E8F31), Raw(0x3E8029E8F31), Raw(0x3E8029E8F31))},
        {{0, 1, 0, 0, 0, 1, 1, 0, 0}, {0, 0, 1, 1, 0, 0, 0, 1, 0}, {0, 0, 1, 1, 0, 0, 0, 1, 0}},
    };
    for (const auto& [matrix, invert, inverse] : cases)
    {
        EXPECT_EQ(FPMatrix::Invert(matrix), invert);
        EXPECT_EQ(FPMatrix::Inverse(matrix), inverse);
    }

    // Singular input gives zero from one and infinity from the other, and neither throws.
    EXPECT_EQ(FPMatrix::Invert(FPMatrix::Zero), FPMatrix::Zero);
    EXPECT_EQ(FPMatrix::Inverse(FPMatrix::Zero).M23, FP::PositiveInfinity);
}

TEST(FPMatrix, SolvesThreeEquations)
{
    // Each row is one equation. Zeros on the diagonal show that the solver copes without a usable
    // first pivot. In the second case X is one raw step short of -1, because a third is 0x55555555
    // raw and three of them make 0xFFFFFFFF.
    struct
    {
        FPMatrix matrix;
        std::optional<FPVector> x;
    } const cases[] = {
        {FPMatrix::Identity, FPVector(1, 2, 3)},
        {{0, 1, 0, 0, 0, 1, -3, 0, 0}, FPVector(Raw(-0xFFFFFFFFLL), 1, 2)},
        {{0, 0, 2, 1, 0, 0, 0, 4, 0}, FPVector(2, FP::Ratio(3, 4), FP::Half)},
        {{1, 2, 3, 1, 2, 3, 0, 0, 1}, std::nullopt}, // two equal rows
        {FPMatrix::Zero, std::nullopt},
    };
    for (const auto& [matrix, x] : cases)
        EXPECT_EQ(matrix.SolveAxb({1, 2, 3}), x) << matrix.ToString();
}

TEST(FPMatrix, RotatesRowVectors)
{
    EXPECT_EQ(FPMatrix::CreateRotationZ(FP::PiOver2), (FPMatrix{0, 1, 0, -1, 0, 0, 0, 0, 1}));
    EXPECT_EQ(FPVector::Transform(FPVector::Up, FPMatrix::CreateRotationX(FP::PiOver2)), FPVector::Forward);
    EXPECT_EQ(FPVector::Transform(FPVector::Forward, FPMatrix::CreateRotationY(FP::PiOver2)), FPVector::Right);
    // The transposed transform turns backwards: Forward goes to Right above, so Right goes to
    // Forward here.
    EXPECT_EQ(FPVector::TransposedTransform(FPVector::Right, FPMatrix::CreateRotationY(FP::PiOver2)),
              FPVector::Forward);

    EXPECT_EQ(FPMatrix::AngleAxis(90, FPVector::Up), FPMatrix::CreateRotationY(FP::PiOver2));
    EXPECT_EQ(FPMatrix::LookAt(FPVector::Right, FPVector::Up), FPMatrix::CreateRotationY(FP::PiOver2));
    // Looking along the up axis leaves no sideways direction, so two rows stay zero and the result
    // is not a rotation.
    EXPECT_EQ(FPMatrix::LookAt({0, 2, 0}, FPVector::Up), (FPMatrix{0, 0, 0, 0, 0, 0, 0, 1, 0})) << "no way to turn";
}

TEST(FPMatrix, TextHoldsRawValues)
{
    EXPECT_EQ(FPMatrix::Identity.ToString(), "4294967296|0|0|0|4294967296|0|0|0|4294967296");
}
