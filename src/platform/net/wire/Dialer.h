#pragma once

#include "platform/net/FiniReason.h"
#include "platform/net/wire/FramedStream.h"
#include "platform/net/wire/NameLookup.h"

#include <deque>
#include <list>

namespace brigade
{

/// One attempt to reach a server at any of several addresses. They are tried in order; the next starts when all before
/// have failed or had their head start, and the first that accepts the greeting wins.
class Dialer
{
public:
    Dialer(const std::vector<HostAddress>& addresses, bool enableIpv6, wire::Hello hello, int64_t now, int timeoutMs);

    /// Tells the servers that lost, so that they do not wait for this client.
    ~Dialer();

    /// The winner, once there is one. Its answer is still unread.
    std::unique_ptr<FramedStream> Poll(int64_t now);

    /// Set once the attempt has failed: a server's refusal, or else how far it came.
    std::optional<FiniReason> Failure() const { return mIsOver ? std::optional(mReason) : std::nullopt; }

private:
    using Streams = std::list<std::unique_ptr<FramedStream>>;

    void CollectAddresses();
    void DialNext(int64_t now);
    bool IsAcceptance(wire::Packet answer) const;

    const wire::Hello mHello;
    const int64_t mDeadline;
    const int mHeadStartMs;
    int64_t mNextDialAt = 0;
    std::list<NameLookup> mLookups;
    std::deque<HostAddress> mUntried;
    Streams mStreams;
    FiniReason mReason = FiniReason::GetAddrInfoError;
    bool mIsRefused = false;
    bool mIsOver = false;
};

/// Why the server ends or refuses a connection.
FiniReason ReasonOfBye(std::string_view body);

} // namespace brigade
