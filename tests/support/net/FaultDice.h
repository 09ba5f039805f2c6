#pragma once

#include "support/net/LinkFaults.h"

#include <cstddef>
#include <cstdint>
#include <random>
#include <vector>

namespace brigade
{

/// Decides what LinkFaults do to each packet, the same way for the same seed. Delays are one way, in milliseconds.
class FaultDice
{
public:
    explicit FaultDice(uint32_t seed) : mRandom(seed) {}

    /// One delay for each copy that arrives.
    std::vector<int> DatagramDelays(const LinkFaults& faults);

    /// With the time that TCP needs to repair the losses, when the next message follows so much later. Bandwidth is
    /// endless, and no congestion window shrinks.
    int StreamDelay(const LinkFaults& faults, size_t bytes, int gapMs);

private:
    double Fraction() { return mRandom() / 4294967296.0; }
    int Delay(const LinkFaults& faults);

    std::mt19937 mRandom;
};

} // namespace brigade
