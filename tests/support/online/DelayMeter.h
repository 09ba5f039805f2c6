#pragma once

#include "support/online/ClientStatus.h"

#include <array>
#include <limits>
#include <map>
#include <vector>

namespace brigade
{

class ServedBattle;

/// Measures the time from each stick command to the step that runs it on the client that sent it.
class DelayMeter
{
public:
    /// In milliseconds.
    struct Delays
    {
        std::vector<double> sorted;
        double Percentile(int percent) const { return sorted.at((sorted.size() - 1) * percent / 100); }
    };

    /// Call it after each frame of a client.
    void Sample(const ClientStatus& status);

    /// Of the commands sent between two times of Clock::RealTime. Throws std::runtime_error when
    /// they are too few to tell.
    Delays Between(const ServedBattle& battle, double from = 0,
                   double to = std::numeric_limits<double>::infinity()) const;

private:
    struct Times
    {
        std::map<int, double> sentAt; ///< by predicted step
        std::map<int, double> ranAt;  ///< by step
    };

    std::array<Times, 4> mSeats;
};

} // namespace brigade
