/*
 * Pins how 4x4 matrices hold and apply offsets, rotations and inverses, and how values pass
 * between fixed point and the engine's floats. Two layouts meet here: TRS, CreateTranslate and
 * Rotate build for column vectors, while CreateScale and the rotations about a centre put their
 * offset where row vectors read it. A matrix therefore has to go to the transform that fits its
 * builder.
 */
#include "fixedpoint/FPMatrix4x4.h"

#include "fixedpoint/EngineVectorExtension.h"
#include "fixedpoint/FPMatrix.h"
#include "fixedpoint/FPVector4.h"
#include "support/FixedPoint.h"

#include <gtest/gtest.h>

using namespace brigade;

TEST(FPMatrix4x4, KeepsOffsetsInTwoPlaces)
{
    const FPMatrix4x4 moved = FPMatrix4x4::TRS({1, 2, 3}, FPQuaternion::Identity, FPVector::One);
    EXPECT_EQ(moved, FPMatrix4x4::CreateTranslate(1, 2, 3));
    EXPECT_EQ(moved.M34, 3);
    EXPECT_EQ(moved.Translation(), FPVector::Zero);
    EXPECT_EQ(FPVector4::Transform(FPVector(1, 1, 1), moved), FPVector4(2, 3, 4, 1)) << "reads the column";
    // The column offset ends up in W, as 1 + 2 + 3 + 1 = 7, and the point does not move.
    EXPECT_EQ(FPMatrix4x4::Transform(FPVector(1, 1, 1), moved), FPVector4(1, 1, 1, 7)) << "reads the row";
    // Scaling by 2 about (1, 1, 1) keeps that point in place with an offset of centre * (1 - 2).
    EXPECT_EQ(FPMatrix4x4::CreateScale(2, {1, 1, 1}).Translation(), FPVector(-1, -1, -1));
}

TEST(FPMatrix4x4, TurnsAboutACentre)
{
    const FPVector centre(1, 2, 3);
    EXPECT_EQ(FPMatrix4x4::CreateRotateX(90).M23, 1) << "in degrees";
    struct
    {
        FPMatrix4x4 rotation;
        FPVector result;
    } const cases[] = {
        {FPMatrix4x4::CreateRotateX(90, centre), {2, 1, 4}},
        {FPMatrix4x4::CreateRotateY(90, centre), {2, 3, 2}},
        {FPMatrix4x4::CreateRotateZ(90, centre), {0, 3, 4}},
    };
    for (const auto& [rotation, result] : cases)
    {
        EXPECT_EQ(FPMatrix4x4::Transform(centre, rotation).ToFPVector(), centre);
        EXPECT_EQ(FPMatrix4x4::Transform(centre + FPVector::One, rotation).ToFPVector(), result);
    }
}

TEST(FPMatrix4x4, InvertsWhatItCan)
{
    const FPMatrix4x4 matrix = {0, 2, 0, 1, 1, 0, 0, 0, 0, 0, 4, 0, 0, 0, 1, 1};
    EXPECT_EQ(matrix.Determinant(), -8);
    // The determinant is a power of two, so the inverse needs no rounding and the products can be
    // compared exactly.
    EXPECT_EQ(matrix * FPMatrix4x4::Inverse(matrix), FPMatrix4x4::Identity);
    EXPECT_EQ(FPMatrix4x4::Inverse(matrix) * matrix, FPMatrix4x4::Identity);
    // A singular matrix neither throws nor gives zero; callers have to look for infinity.
    EXPECT_EQ(FPMatrix4x4::Inverse(FPMatrix4x4::Zero).M42, FP::PositiveInfinity);
}

TEST(FPMatrix4x4, RotatesAsTheQuaternionDoes)
{
    const FPQuaternion rotation(FP::Half, FP::Half, FP::Half, FP::Half); // X to Y to Z to X
    const FPMatrix4x4 matrix = FPMatrix4x4::Rotate(rotation);
    EXPECT_EQ(rotation * FPVector(1, 2, 3), FPVector(3, 1, 2));
    // Rotate is laid out for column vectors and needs the transposed transform, while the 3x3
    // matrix below takes the plain one.
    EXPECT_EQ(FPMatrix4x4::TransformTranspose({1, 2, 3}, matrix), FPVector(3, 1, 2));
    EXPECT_EQ(FPVector::Transform({1, 2, 3}, FPMatrix::CreateFromQuaternion(rotation)), FPVector(3, 1, 2));
}

TEST(EngineVectorExtension, SaturatesWhatAFloatCanHold)
{
    EXPECT_EQ(EngineVectorExtension::ToFP(-0.5F), -FP::Half);
    EXPECT_EQ(EngineVectorExtension::ToFP(1e20F), FP::PositiveInfinity);
    EXPECT_EQ(EngineVectorExtension::ToFloat(FP::FPrecision), 0x1p-32F);
    EXPECT_EQ(EngineVectorExtension::ToEngine(FPMatrix4x4::CreateTranslate(1, 2, 3)).m[1][3], 2);
    EXPECT_EQ(EngineVectorExtension::To3D({3, 4}, 1), FPVector(3, 1, 4));
}
