#include "support/net/FaultyStream.h"

namespace brigade
{

void FaultyStream::Flush(int64_t now)
{
    while (IsDue(mOutgoing, now) && socket.Send({mOutgoing.front().type, mOutgoing.front().body}))
        mOutgoing.pop_front();
}

void FaultyStream::Poll(int64_t now, const FindFaults& findFaults)
{
    socket.Poll();
    while (const auto packet = socket.Next())
    {
        // A client that comes back is still on its own network.
        const auto hello =
            packet->type == wire::PacketType::Hello ? wire::Decode<wire::Hello>(packet->body) : std::nullopt;
        if (auto known = hello ? findFaults(hello->connectionId) : nullptr)
            faults = std::move(known);
        Enqueue(mIncoming, *packet, now);
    }
    if (!mEndsAt && (socket.IsEnded() || socket.IsMalformed()))
        mEndsAt = now + faults->roundTripMs / 2;
}

std::optional<FaultyStream::Delayed> FaultyStream::Next(int64_t now)
{
    if (!IsDue(mIncoming, now))
        return std::nullopt;
    Delayed packet = std::move(mIncoming.front());
    mIncoming.pop_front();
    return packet;
}

void FaultyStream::Enqueue(std::deque<Delayed>& queue, wire::Packet packet, int64_t now)
{
    queue.push_back({now + mDice.StreamDelay(*faults, packet.body.size()), packet.type, std::string(packet.body)});
}

bool FaultyStream::IsDue(const std::deque<Delayed>& queue, int64_t now) const
{
    return !queue.empty() && queue.front().dueAt <= now && IsMoving();
}

} // namespace brigade
