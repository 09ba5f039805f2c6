#pragma once

#include <atomic>
#include <memory>
#include <optional>
#include <string>

namespace brigade
{

/// One ICMP echo to an IPv4 address or a host name. It starts at once on a thread of its own; its owner polls it.
class EchoRequest
{
public:
    EchoRequest(std::string host, int timeoutMs);

    bool IsDone() const { return mOutcome->isDone; }

    /// Why it could not be sent: the name is unknown, or the system forbids it. Only for a request that is done.
    const std::string& Error() const { return mOutcome->error; }

    /// Nothing when no reply came in time. Only for a request that is done.
    std::optional<int> RoundTripMs() const { return mOutcome->roundTripMs; }

private:
    struct Outcome
    {
        std::atomic<bool> isDone = false;
        std::string error;
        std::optional<int> roundTripMs;
    };

    std::shared_ptr<Outcome> mOutcome = std::make_shared<Outcome>(); ///< shared with the thread, which may outlive this
};

} // namespace brigade
