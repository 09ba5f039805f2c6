#pragma once

#include "platform/net/wire/FramedStream.h"
#include "support/net/FaultDice.h"

#include <deque>
#include <functional>

namespace brigade
{

/// A server's stream behind a simulated network: packets wait, in order, until their delay is over.
class FaultyStream
{
public:
    struct Delayed
    {
        int64_t dueAt;
        wire::PacketType type;
        std::string body;
    };

    /// Gives the faults of the connection that a client wants to resume, or null.
    using FindFaults = std::function<std::shared_ptr<LinkFaults>(uint64_t connectionId)>;

    FaultyStream(TcpSocket socket, const LinkFaults& faults, FaultDice& dice)
        : faults(std::make_shared<LinkFaults>(faults)), socket(std::move(socket)), mDice(dice)
    {
    }

    void Send(wire::Packet packet, int64_t now) { Enqueue(mOutgoing, packet, now); }

    /// Writes the packets that are due.
    void Flush(int64_t now);

    /// Reads the socket.
    void Poll(int64_t now, const FindFaults& findFaults);

    /// The next packet that is due.
    std::optional<Delayed> Next(int64_t now);

    /// The news that the client has hung up, or sent what cannot be framed, has arrived behind its last packet.
    bool IsEnded(int64_t now) const { return mEndsAt && now >= *mEndsAt && mIncoming.queue.empty() && IsMoving(); }

    bool IsFlushed() const { return mOutgoing.queue.empty() && socket.IsFlushed() && IsMoving(); }

    std::shared_ptr<LinkFaults> faults;
    FramedStream socket;

private:
    struct Direction
    {
        std::deque<Delayed> queue;
        int64_t lastAt = 0; ///< when the last packet was sent
    };

    bool IsMoving() const { return !faults->isCut && !faults->isStreamStalled; }
    void Enqueue(Direction& direction, wire::Packet packet, int64_t now);
    bool IsDue(const Direction& direction, int64_t now) const;

    FaultDice& mDice;
    Direction mIncoming;
    Direction mOutgoing;
    std::optional<int64_t> mEndsAt;
};

} // namespace brigade
