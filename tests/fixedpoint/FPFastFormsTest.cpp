#include "support/PlainFixedPoint.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

using namespace brigade;

namespace
{

/// Raw values of every magnitude: random ones, and the neighbourhoods of powers of two, where carries and bounds lie.
class RawValues
{
public:
    int64_t Next()
    {
        uint64_t random = mRandom();
        auto shift = static_cast<int>(random & 63);
        if (random & 64)
            return static_cast<int64_t>(mRandom()) >> shift;
        int64_t near = (int64_t{1} << shift) + static_cast<int64_t>(random >> 7 & 15) - 8;
        return random & 2048 ? -near : near;
    }

private:
    std::mt19937_64 mRandom{20240229};
};

/// FAST_FORMS_ROUNDS=500000000 in the environment makes a long proof of the short test.
int64_t Rounds()
{
    const char* rounds = std::getenv("FAST_FORMS_ROUNDS");
    return rounds ? std::atoll(rounds) : 1'000'000;
}

} // namespace

TEST(FPFastForms, DivideLikeThePlainOne)
{
    RawValues values;
    for (int64_t round = Rounds(); round > 0; --round)
    {
        FP x = FP::FromRaw(values.Next());
        FP y = FP::FromRaw(values.Next());
        ASSERT_EQ(x / y, plain::Divide(x, y)) << x.RawValue() << " / " << y.RawValue();

        // Quotients on and beside a half, where rounding turns.
        FP half = FP::FromRaw(y.RawValue() * (2 * (x.RawValue() % 1024) + 1) / 2 + round % 3 - 1);
        FP divisor = FP::FromRaw(static_cast<int64_t>(static_cast<uint64_t>(y.RawValue()) << 32));
        ASSERT_EQ(half / divisor, plain::Divide(half, divisor)) << half.RawValue() << " / " << divisor.RawValue();
    }
}

TEST(FPFastForms, TakeTheRootLikeThePlainOne)
{
    RawValues values;
    for (int64_t round = Rounds() / 4; round > 0; --round)
    {
        int64_t value = values.Next();
        int64_t root = value & 0xFFFFFFFF;
        auto between = static_cast<unsigned __int128>(value & 0xFFFFFFFFFFFF);
        const int64_t inputs[] = {
            value, value | int64_t{1} << 62,                                 // a range with a rule of its own
            root * root + round % 3 - 1,                                     // on and beside squares
            static_cast<int64_t>(between * (between + 1) >> 32) + round % 2, // halfway between two results
        };
        for (int64_t input : inputs)
        {
            FP x = FP::FromRaw(input & INT64_MAX);
            ASSERT_EQ(FP::Sqrt(x), plain::Sqrt(x)) << x.RawValue();
        }
    }
}
