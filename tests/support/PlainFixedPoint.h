/*
 * Computes quotients and square roots from raw values with 32 fraction bits, using integers alone.
 * The two functions don't depend on each other.
 */
#pragma once

#include "fixedpoint/FP.h"

namespace brigade::plain
{

// Division and square root bit by bit, as the first clients compute them: what the fast forms must equal and beat.

inline FP Divide(FP x, FP y)
{
    if (y == 0)
        return -1;

    auto magnitude = [](FP value)
    {
        // Negating as unsigned keeps the lowest value from overflowing: its magnitude is 2^63.
        auto raw = static_cast<uint64_t>(value.RawValue());
        return static_cast<unsigned __int128>(value < 0 ? 0 - raw : raw);
    };
    unsigned __int128 dividend = magnitude(x);
    unsigned __int128 divisor = magnitude(y);
    bool sameSign = (x < 0) == (y < 0);
    if (dividend >= divisor << 31)
        return sameSign ? FP::MaxValue : FP::MinValue;

    // Adding half a divisor rounds halves away from zero: raw 1 divided by 2 gives raw 1, and raw
    // -1 gives raw -1.
    auto quotient = static_cast<int64_t>(((dividend << 33) + divisor) / (2 * divisor));
    return FP::FromRaw(sameSign ? quotient : -quotient);
}

inline FP Sqrt(FP x)
{
    auto rest = static_cast<uint64_t>(x.RawValue());
    uint64_t result = 0;
    uint64_t bit = uint64_t{1} << 62;
    while (bit > rest)
        bit >>= 2;

    auto pass = [&]
    {
        for (; bit != 0; bit >>= 2)
        {
            if (rest >= result + bit)
            {
                rest -= result + bit;
                result = (result >> 1) + bit;
            }
            else
                result >>= 1;
        }
    };
    pass();
    if (rest > 0xFFFFFFFF)
    {
        rest = ((rest - result) << 32) - 0x80000000;
        result = (result << 32) + 0x80000000;
    }
    else
    {
        rest <<= 32;
        result <<= 32;
    }
    // Sixteen more steps follow. For 4 the first pass finds 2^17, the shift makes it 2^49, and
    // sixteen halvings leave 2^33, which is 2.
    bit = 1 << 30;
    pass();
    return FP::FromRaw(static_cast<int64_t>(rest > result ? result + 1 : result));
}

} // namespace brigade::plain
