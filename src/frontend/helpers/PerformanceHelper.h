#pragma once

#include "core/Clock.h"
#include "core/Debugger.h"

#include <map>
#include <string>

namespace brigade
{

/// Named stopwatches for the log.
class PerformanceHelper
{
public:
    /// Starts a stopwatch, unless it runs.
    static void BeginTime(const std::string& key) { sStarts.try_emplace(key, Clock::RealTime()); }

    /// Logs the time of a running stopwatch and removes it.
    static void EndTime(const std::string& key)
    {
        if (const auto start = sStarts.extract(key))
            Debugger::Log("PerformanceHelper. time end, key = {0}, ms = {1}", key,
                          static_cast<int64_t>((Clock::RealTime() - start.mapped()) * 1000));
    }

    static void Clear(const std::string& key) { sStarts.erase(key); }

private:
    static inline std::map<std::string, double> sStarts;
};

} // namespace brigade
