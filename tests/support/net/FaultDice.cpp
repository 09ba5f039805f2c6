#include "support/net/FaultDice.h"

#include <algorithm>
#include <cmath>

namespace brigade
{

std::vector<int> FaultDice::DatagramDelays(const LinkFaults& faults)
{
    if (faults.isCut || faults.isUdpBlocked || Fraction() < faults.loss)
        return {};

    // Longer than the time between two frames of a battle.
    constexpr int HoldBackMs = 60;
    std::vector<int> delays = {Delay(faults)};
    if (Fraction() < faults.reorders)
        delays[0] += HoldBackMs;
    if (Fraction() < faults.duplicates)
        delays.push_back(Delay(faults));
    return delays;
}

int FaultDice::StreamDelay(const LinkFaults& faults, size_t bytes, int gapMs)
{
    constexpr size_t SegmentSize = 1400;
    constexpr int MinTimeoutMs = 200;
    constexpr int MaxStallMs = 60'000;

    int longestStall = 0;
    for (size_t following = bytes / SegmentSize + 1; following-- > 0;)
    {
        // The acknowledgement of a later segment tells of a loss, a quarter of a round trip late in case the two were
        // only reordered. A segment that goes alone is repeated after a timeout, which doubles from the second on.
        const int timeout = faults.roundTripMs + MinTimeoutMs;
        const int detection = (following > 0 ? 0 : gapMs) + faults.roundTripMs * 5 / 4;
        int stall = 0;
        for (int wait = std::clamp(detection, 1, timeout); stall < MaxStallMs && Fraction() < faults.loss;)
        {
            stall += wait;
            if (detection >= timeout)
                wait = stall;
        }
        longestStall = std::max(longestStall, stall);
    }
    return Delay(faults) + longestStall;
}

int FaultDice::Delay(const LinkFaults& faults)
{
    const double roundTrip = faults.roundTripMs + faults.jitterMs * (2 * Fraction() - 1);
    return std::max<int>(std::lround(roundTrip / 2), 0);
}

} // namespace brigade
