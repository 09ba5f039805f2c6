#pragma once

#include "support/online/ClientStatus.h"

#include <limits>
#include <map>
#include <vector>

namespace brigade
{

class ServedBattle;

/// Measures the time from each stick command of one client to the step that runs it there.
class DelayMeter
{
public:
    /// In milliseconds.
    struct Delays
    {
        std::vector<double> sorted;
        double Percentile(int percent) const { return sorted.at((sorted.size() - 1) * percent / 100); }
    };

    /// Call it after each of the client's frames.
    void Sample(const ClientStatus& status);

    /// Of the commands that the client's seat sent between two times of Clock::RealTime. Throws std::runtime_error when
    /// they are too few to tell.
    Delays Between(const ServedBattle& battle, int seat, double from = 0,
                   double to = std::numeric_limits<double>::infinity()) const;

private:
    std::map<int, double> mSentAt; ///< by predicted step
    std::map<int, double> mRanAt;  ///< by step
};

} // namespace brigade
