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

int FaultDice::StreamDelay(const LinkFaults& faults, size_t bytes)
{
    constexpr size_t SegmentSize = 1400;
    constexpr int MinTimeoutMs = 200;
    constexpr int MaxStallMs = 60'000;

    int longestStall = 0;
    for (size_t following = bytes / SegmentSize + 1; following-- > 0;)
    {
        // Three segments behind a lost one cause a fast retransmit. Otherwise it takes a timeout, which doubles.
        int stall = 0;
        int timeout = faults.roundTripMs + MinTimeoutMs;
        for (bool isFast = following >= 3; stall < MaxStallMs && Fraction() < faults.loss; isFast = false)
        {
            stall += isFast ? faults.roundTripMs : timeout;
            timeout *= isFast ? 1 : 2;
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
