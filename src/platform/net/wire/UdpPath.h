#pragma once

#include "platform/net/wire/Heartbeat.h"
#include "platform/net/wire/NameLookup.h"
#include "platform/net/wire/Wire.h"

namespace brigade
{

/// The datagrams of one connection to one address of the server. A path without a socket is simply never up.
class UdpPath
{
public:
    UdpPath(const HostAddress& remote, bool enableIpv6, uint64_t connectionId)
        : mLookup(remote, enableIpv6), mConnectionId(connectionId)
    {
    }

    /// Opens the socket once the address is known; returns whether there is one.
    bool Open();

    void Send(wire::Packet packet);

    /// The next packet that carries the connection's id, valid until the next call. Each datagram that is read costs
    /// one of the budget, so that a flood cannot hold up the frame.
    std::optional<wire::Packet> Receive(int& budget);

    /// Only an answered ping shows that datagrams pass in both directions.
    bool IsUp() const { return heartbeat.roundTrip.IsMeasured() && !heartbeat.IsDead(); }

    Heartbeat heartbeat{200, 8};

private:
    NameLookup mLookup;
    const uint64_t mConnectionId;
    std::optional<UdpSocket> mSocket;
    std::string mOutput;
    char mInput[wire::MaxAcceptedDatagram + 1]; ///< the spare byte shows a datagram that is too long
};

} // namespace brigade
