#include "platform/net/wire/Dialer.h"

#include <algorithm>
#include <stdexcept>

namespace brigade
{

Dialer::Dialer(const std::vector<HostAddress>& addresses, bool enableIpv6, wire::Hello hello, int64_t now,
               int timeoutMs)
    : mHello(hello), mDeadline(now + timeoutMs),
      mHeadStartMs(std::min(1000, timeoutMs / static_cast<int>(addresses.size() + 1)))
{
    for (const HostAddress& address : addresses)
        mLookups.emplace_back(address, enableIpv6);
}

Dialer::~Dialer()
{
    // An attempt to resume that is given up must not end the connection itself.
    if (mHello.connectionId == 0)
        for (const auto& stream : mStreams)
            stream->Send({wire::PacketType::Bye, wire::Encode(wire::Bye{static_cast<uint8_t>(FiniReason::Self)})});
}

std::unique_ptr<FramedStream> Dialer::Poll(int64_t now)
{
    for (auto position = mStreams.begin(); position != mStreams.end();)
    {
        FramedStream& stream = **position;
        stream.Poll();
        const auto answer = stream.Peek();
        if (answer && IsAcceptance(*answer))
        {
            auto winner = std::move(*position);
            mStreams.erase(position);
            return winner;
        }
        if (answer && answer->type == wire::PacketType::Bye)
        {
            mReason = ReasonOfBye(answer->body);
            mIsRefused = true;
        }
        position = answer || stream.IsEnded() || stream.IsMalformed() ? mStreams.erase(position) : std::next(position);
    }

    CollectAddresses();
    while (!mUntried.empty() && (mStreams.empty() || now >= mNextDialAt))
        DialNext(now);
    mIsOver = now >= mDeadline || (mStreams.empty() && mLookups.empty());
    return nullptr;
}

void Dialer::CollectAddresses()
{
    mLookups.remove_if(
        [this](NameLookup& lookup)
        {
            const auto addresses = lookup.Take();
            if (addresses)
                mUntried.insert(mUntried.end(), addresses->begin(), addresses->end());
            return addresses.has_value();
        });
}

void Dialer::DialNext(int64_t now)
{
    FiniReason reason = FiniReason::ConnectError;
    try
    {
        mStreams.push_back(std::make_unique<FramedStream>(TcpSocket(mUntried.front())));
        mStreams.back()->Send({wire::PacketType::Hello, wire::Encode(mHello)});
        mNextDialAt = now + mHeadStartMs;
    }
    catch (const std::runtime_error&)
    {
        reason = FiniReason::InitSockError;
    }
    mUntried.pop_front();
    if (!mIsRefused)
        mReason = reason;
}

bool Dialer::IsAcceptance(wire::Packet answer) const
{
    // A server that resumes sends what the client has missed before its welcome.
    if (answer.type == wire::PacketType::Message)
        return mHello.connectionId != 0;
    if (answer.type != wire::PacketType::Welcome)
        return false;
    const auto welcome = wire::Decode<wire::Welcome>(answer.body);
    return welcome && welcome->connectionId != 0;
}

FiniReason ReasonOfBye(std::string_view body)
{
    const auto reason = static_cast<FiniReason>(wire::Decode<wire::Bye>(body).value_or(wire::Bye{}).reason);
    return reason == FiniReason::ServerFull || reason == FiniReason::FlowNotExist ? reason : FiniReason::ServerClose;
}

} // namespace brigade
