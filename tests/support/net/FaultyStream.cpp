/*
 * Delays what passes through a framed socket, in both directions. Send and Poll give each packet a
 * due time and append it to its direction's queue, and Flush and Next take from the front what is
 * due. Time comes from the caller, so nothing moves between calls.
 */
#include "support/net/FaultyStream.h"

#include <algorithm>
#include <utility>

namespace brigade
{

void FaultyStream::Flush(int64_t now)
{
    // A packet that the socket does not take stays in front for the next Flush.
    while (IsDue(mOutgoing, now) && socket.Send({mOutgoing.queue.front().type, mOutgoing.queue.front().body}))
        mOutgoing.queue.pop_front();
}

void FaultyStream::Poll(int64_t now, const FindFaults& findFaults)
{
    socket.Poll();
    while (const auto packet = socket.Next())
    {
        // A client that comes back is still on its own network.
        const auto hello =
            packet->type == wire::PacketType::Hello ? wire::Decode<wire::Hello>(packet->body) : std::nullopt;
        // Replaced before Enqueue, so the Hello itself is already delayed by the resumed
        // connection's faults.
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
    Delayed packet = std::move(mIncoming.queue.front());
    mIncoming.queue.pop_front();
    return packet;
}

void FaultyStream::Enqueue(Direction& direction, wire::Packet packet, int64_t now)
{
    // The next message will probably come as soon as this one came after the last.
    const int gap = static_cast<int>(std::min<int64_t>(now - std::exchange(direction.lastAt, now), 10'000));
    direction.queue.push_back(
        {now + mDice.StreamDelay(*faults, packet.body.size(), gap), packet.type, std::string(packet.body)});
}

bool FaultyStream::IsDue(const Direction& direction, int64_t now) const
{
    // Looking at the front alone keeps the order: a packet due at 50 behind one due at 80 waits
    // until 80.
    return !direction.queue.empty() && direction.queue.front().dueAt <= now && IsMoving();
}

} // namespace brigade
