#pragma once

#include <cstdint>

namespace brigade
{

/// One deterministic random stream: a linear congruential generator.
class RandomEntity
{
public:
    /// One more than the largest value of Rand.
    static constexpr uint32_t Modulus = 65535;

    explicit RandomEntity(uint32_t seed) : mSeed(seed) {}

    /// The next value, untraced.
    uint32_t Rand()
    {
        mSeed = mSeed * 237917 + 256841;
        return mSeed % Modulus;
    }

    /// A traced draw from minValue to one below maxValue. An empty range gives minValue and draws nothing.
    int Range(int minValue, int maxValue);

private:
    uint32_t mSeed;
};

} // namespace brigade
