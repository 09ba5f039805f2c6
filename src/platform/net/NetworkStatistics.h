#pragma once

#include "platform/net/BackgroundResult.h"
#include "platform/net/wire/RoundTrip.h"

#include <string>

namespace brigade
{

/// How a connection fared over a stretch of time, such as a battle.
class NetworkStatistics
{
public:
    std::string appId;
    std::string gameUid;
    std::string battleUid;
    std::string network;

    /// Starts to sample, once in so many milliseconds.
    void SetSamplingInterval(int ms) { mStretch.interval = ms / 1000.0; }

    /// Traces the route to the host for the report, in place of the one before.
    void AddRouteTrace(const std::string& host);

    /// Once a frame. A round trip that is unmeasured counts as an outage.
    void Sample(const RoundTrip& roundTrip);

    /// Ends the stretch. The report is one line; there is none when nothing was sampled or traced.
    std::optional<std::string> Finish();

private:
    struct Stretch
    {
        double interval = 0; ///< in seconds; 0 while it does not sample
        double nextSampleAt = 0;
        int samples = 0;
        int outages = 0;
        int64_t sum = 0;
        int min = 0;
        int max = 0;
        std::optional<BackgroundResult<std::string>> trace;
    };

    Stretch mStretch;
};

} // namespace brigade
