/*
 * Seeds a Mersenne Twister from the clock or from a list of keys, and turns its integers into
 * bounded, fixed-point and double draws. Each draw advances the engine, so the number and order of
 * calls decide all later results. The static draws share one generator.
 */
#include "fixedpoint/FPRandom.h"

#include <algorithm>
#include <array>
#include <chrono>

namespace brigade
{

namespace
{

/// Spreads any number of keys over the state, in the way published with the generator; std::seed_seq has another.
class KeySequence
{
public:
    using result_type = uint_least32_t;

    explicit KeySequence(std::span<const int> keys) : mKeys(keys) {}

    // The engine asks for exactly state_size words, so the end iterator goes unused.
    template <class Iterator>
    void generate(Iterator begin, Iterator) const
    {
        constexpr size_t count = std::mt19937::state_size;
        std::array<uint32_t, count> state;
        state[0] = 19650218;
        for (uint32_t i = 1; i < count; ++i)
            state[i] = 1812433253 * (state[i - 1] ^ state[i - 1] >> 30) + i;

        // Runs on through both loops below and skips word 0, which only receives a copy of the
        // last word.
        size_t i = 1;
        auto mix = [&](uint32_t factor, uint32_t summand)
        {
            state[i] = (state[i] ^ (state[i - 1] ^ state[i - 1] >> 30) * factor) + summand;
            if (++i == count)
            {
                state[0] = state[count - 1];
                i = 1;
            }
        };
        // Enough rounds for every key to enter, however many there are; fewer keys than words are
        // repeated.
        for (size_t round = 0; round < std::max(count, mKeys.size()); ++round)
        {
            size_t key = round % mKeys.size();
            mix(1664525, static_cast<uint32_t>(mKeys[key]) + static_cast<uint32_t>(key));
        }
        for (size_t round = 1; round < count; ++round)
            mix(1566083941, 0 - static_cast<uint32_t>(i));
        // A nonzero word keeps the state from being all zero, from which the generator would yield
        // nothing but zeros.
        state[0] = 0x80000000;
        std::copy(state.begin(), state.end(), begin);
    }

private:
    std::span<const int> mKeys;
};

// Drops the rest toward zero: 1.5 thousandths become 1, and -1.5 become -1.
int Thousandths(float value)
{
    // Through FP, whose conversion knows what to do with any float.
    return static_cast<int>(FP::FromFloat(value * 1000).RawValue() / FP::ONE);
}

} // namespace

void FPRandom::Initialize()
{
    auto now = std::chrono::system_clock::now().time_since_epoch();
    Initialize(static_cast<int>(std::chrono::duration_cast<std::chrono::milliseconds>(now).count() % 1000));
}

void FPRandom::Initialize(std::span<const int> keys)
{
    // Stands in for an empty list, by whose size generate would otherwise take a remainder.
    constexpr int none[] = {0};
    KeySequence sequence(keys.empty() ? none : keys);
    mEngine.seed(sequence);
}

int FPRandom::Next(int minValue, int maxValue)
{
    auto [low, high] = std::minmax(minValue, maxValue);
    // Drawn even for equal bounds, so that the call always advances the engine by one. For bounds
    // 5 and 2, a draw of 7 gives 2 + 7 % 3 = 3.
    int draw = Next();
    return low == high ? low : low + draw % (high - low);
}

FP FPRandom::Next(float minValue, float maxValue)
{
    // The braces make minmax return values; without them it would return references to temporaries
    // that are gone.
    auto [low, high] = std::minmax({Thousandths(minValue), Thousandths(maxValue)});
    // For 0.1 to 0.2 there are 101 steps: a draw of 0.5 gives 50.5 + 100, floored to 150, hence
    // 0.15.
    return FP::Floor(FP(high - low + 1) * NextFP() + low) / 1000;
}

FPVector FPRandom::insideUnitSphere()
{
    // One after the other: the order in which arguments are computed is the compiler's choice.
    FP x = value();
    FP y = value();
    FP z = value();
    return {x, y, z};
}

double FPRandom::genrand_res53()
{
    // Keeps 27 bits here and 26 below; multiplying by 2^26 joins them into 53.
    uint32_t high = genrand_int32() >> 5;
    uint32_t low = genrand_int32() >> 6;
    return (high * 67108864.0 + low) * 0x1p-53;
}

FPRandom& FPRandom::Instance()
{
    static FPRandom instance(1);
    return instance;
}

} // namespace brigade
