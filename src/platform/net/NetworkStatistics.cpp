#include "platform/net/NetworkStatistics.h"

#include "core/Clock.h"
#include "platform/net/RouteTrace.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

namespace brigade
{

void NetworkStatistics::AddRouteTrace(const std::string& host)
{
    mStretch.trace = TraceRoute(host);
}

void NetworkStatistics::Sample(const RoundTrip& roundTrip)
{
    if (mStretch.interval <= 0 || Clock::RealTime() < mStretch.nextSampleAt)
        return;
    mStretch.nextSampleAt = Clock::RealTime() + mStretch.interval;
    if (!roundTrip.IsMeasured())
    {
        ++mStretch.outages;
        return;
    }
    const int time = roundTrip.Latest();
    mStretch.min = mStretch.samples++ == 0 ? time : std::min(mStretch.min, time);
    mStretch.max = std::max(mStretch.max, time);
    mStretch.sum += time;
}

std::optional<std::string> NetworkStatistics::Finish()
{
    Stretch stretch = std::exchange(mStretch, {});
    if (stretch.samples + stretch.outages == 0 && !stretch.trace)
        return std::nullopt;
    std::string route = stretch.trace ? stretch.trace->Take().value_or("unfinished") : "";
    std::ranges::replace(route, '\n', ';');
    return fmt::format(
        "NetworkBI app={} game={} battle={} network={} samples={} outages={} min={} mean={} max={} route={}", appId,
        gameUid, battleUid, network, stretch.samples, stretch.outages, stretch.min,
        stretch.sum / std::max(stretch.samples, 1), stretch.max, route);
}

} // namespace brigade
