/*
 * Pins the random generator to the output of MT19937, to the bounds of its ranges and to the order
 * in which the shared generator is used. Equal seeds and equal calls must give equal numbers, so
 * an additional draw anywhere shifts whatever follows.
 */
#include "fixedpoint/FPRandom.h"

#include "support/FixedPoint.h"

#include <gmock/gmock.h>

using namespace brigade;
using testing::ElementsAre;

namespace
{

std::vector<uint32_t> FirstOutputs(FPRandom random)
{
    std::vector<uint32_t> outputs(3);
    for (uint32_t& output : outputs)
        output = random.genrand_int32();
    return outputs;
}

} // namespace

TEST(FPRandom, DrawsThePublishedSequences)
{
    EXPECT_THAT(FirstOutputs(FPRandom::New(5489)), ElementsAre(3499211612, 581869302, 3890346734));
    EXPECT_THAT(FirstOutputs(FPRandom::New(1)), ElementsAre(1791095845, 4282876139, 3093770124));

    FPRandom byKeys = FPRandom::New(1);
    const int keys[] = {0x123, 0x234, 0x345, 0x456};
    // Seeding by keys replaces the state left by the seed 1.
    byKeys.Initialize(keys);
    EXPECT_THAT(FirstOutputs(byKeys), ElementsAre(1067595299, 955945823, 477289528));
    // Next drops the lowest bit, 3499211612 / 2, so the result fits a non-negative int.
    EXPECT_EQ(FPRandom::New(5489).Next(), 1749605806);
}

TEST(FPRandom, StaysWithinItsBounds)
{
    FPRandom random = FPRandom::New(7);
    for (int i = 0; i < 1000; ++i)
    {
        // Bounds may come in either order. For whole numbers the upper one is excluded, while the
        // fractions below may reach both.
        int whole = i % 2 ? random.Next(10, 0) : random.Next(0, 10);
        EXPECT_TRUE(0 <= whole && whole < 10);

        FP thousandth = random.Next(0.5F, 0.25F);
        EXPECT_TRUE(FP::Ratio(1, 4) <= thousandth && thousandth <= FP::Half);
        // Fractions are drawn as whole thousandths, so rounding to thousandths must change
        // nothing.
        EXPECT_EQ(FP::Round(thousandth * 1000) / 1000, thousandth);
    }
    EXPECT_EQ(random.Next(3, 3), 3);
    EXPECT_EQ(random.Next(-0.0005F, 0.0F), 0) << "bounds are cut to thousandths towards zero";
}

TEST(FPRandom, SharedGeneratorStartsAgainWithInit)
{
    FPRandom::Init();
    FPVector first = FPRandom::insideUnitSphere();
    FPRandom::Init();
    // The draws stand in statements of their own because C++ leaves the order of evaluating
    // arguments open, and the vector takes X, Y and Z in the order drawn.
    FP x = FPRandom::value();
    FP y = FPRandom::value();
    EXPECT_EQ(first, FPVector(x, y, FPRandom::value()));
}
