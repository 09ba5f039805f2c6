/*
 * Pings the candidates side by side, one routine for each, and names the fastest known so far,
 * even while others are still being measured. mIps and mMeans have equal length and share their
 * index, by which Measure stores its result.
 */
#include "client/net/SelectServerAddr.h"

#include "client/config/Config.h"
#include "core/Debugger.h"
#include "platform/net/EchoRequest.h"

#include <stdexcept>

namespace brigade
{

void SelectServerAddr::StartPing()
{
    // The old routines go before the lists are replaced, since they use them by index.
    mTask.clear();
    mIps = Config::GetList("select_server_list");
    mMeans.assign(mIps.size(), std::nullopt);
    for (size_t candidate = 0; candidate < mIps.size(); ++candidate)
        mTask.push_back(Measure(candidate));
}

std::string SelectServerAddr::GetServerAddr(int64_t& rtt) const
{
    std::optional<size_t> best;
    for (size_t candidate = 0; candidate < mMeans.size(); ++candidate)
        if (mMeans[candidate] && (!best || mMeans[candidate] < mMeans[*best]))
            best = candidate;
    rtt = best ? *mMeans[*best] : timeOut;
    if (best)
        return mIps[*best];
    const std::vector<std::string> candidates = Config::GetList("select_server_list");
    return candidates.empty() ? "" : candidates.front();
}

// The address is taken by value because a coroutine may outlive its caller's string.
Routine<int64_t> SelectServerAddr::StartSinglePing(std::string ip, int count, int timeoutMs, int intervalMs)
{
    int64_t total = 0;
    for (int i = 0; i < count; ++i)
    {
        if (i > 0)
            co_await WaitRealSeconds(intervalMs / 1000.0);
        const EchoRequest echo(ip, timeoutMs);
        while (!echo.IsDone())
            co_await NextFrame();
        if (!echo.Error().empty())
            throw std::runtime_error(echo.Error());
        // Round trips of 40, 60 and a lost one at a timeout of 2000 give 2100 / 3 = 700.
        total += echo.RoundTripMs().value_or(timeoutMs);
    }
    co_return count > 0 ? total / count : 0;
}

void SelectServerAddr::Clear()
{
    throw std::logic_error("SelectServerAddr::Clear is not implemented");
}

Routine<> SelectServerAddr::Measure(size_t candidate)
{
    try
    {
        const int64_t mean = co_await StartSinglePing(mIps[candidate], pingCount, timeOut, interval);
        mMeans[candidate] = mean;
    }
    catch (const std::runtime_error& error)
    {
        // The mean stays empty, so GetServerAddr passes over this candidate.
        Debugger::LogWarning(error.what());
    }
}

} // namespace brigade
