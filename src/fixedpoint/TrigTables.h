#pragma once

#include <cstdint>

namespace brigade
{

// The tables divide a quarter circle into 205886 steps and hold raw values. tools/TrigTables.cpp makes them.

/// Sine and cosine of one angle, with 63 fraction bits.
struct SineAndCosine
{
    uint64_t sine;
    uint64_t cosine;
};

constexpr int FineSteps = 512;
extern const SineAndCosine CoarseAngles[]; ///< every 512th step
extern const SineAndCosine FineAngles[];   ///< the steps in between

/// The sine of the sum of two angles, as a raw value.
constexpr int64_t SineOfSum(const SineAndCosine& a, const SineAndCosine& b)
{
    auto multiply = [](uint64_t x, uint64_t y)
    { return static_cast<uint64_t>(static_cast<unsigned __int128>(x) * y >> 64); };

    // What the truncated products lack; without it the sine of a right angle would end just below one.
    constexpr uint64_t correction = 1 << 12;
    return static_cast<int64_t>((multiply(a.sine, b.cosine) + multiply(a.cosine, b.sine) + correction) >> 30);
}

/// The sine look-up table. Two small tables stay in the L1 cache, where one of all steps would not; the build has
/// verified every entry.
inline int64_t SinLut(int step)
{
    return SineOfSum(CoarseAngles[step / FineSteps], FineAngles[step % FineSteps]);
}

extern const int64_t TanLut[];
extern const int64_t AcosLut[]; ///< steps from 0 to 1 in place of angles

} // namespace brigade
