/*
 * Carries packets as datagrams that bear the connection's id, once the lookup has given an address
 * and a socket is open.
 */
#include "platform/net/wire/UdpPath.h"

#include <stdexcept>

namespace brigade
{

bool UdpPath::Open()
{
    // Take gives the addresses only once, so a failed connect is not repeated; later calls just
    // report whether a socket exists.
    if (const auto addresses = mLookup.Take(); addresses && !addresses->empty())
    {
        try
        {
            mSocket.emplace(UdpSocket::Connect(addresses->front()));
        }
        catch (const std::runtime_error&)
        {
            // The stream stands in, as where a firewall drops the datagrams.
        }
    }
    return mSocket.has_value();
}

void UdpPath::Send(wire::Packet packet)
{
    if (!mSocket)
        return;
    mOutput.clear();
    wire::AppendDatagram(mOutput, mConnectionId, packet);
    mSocket->Send(mOutput);
}

std::optional<wire::Packet> UdpPath::Receive(int& budget)
{
    // A datagram with a foreign id is skipped but still costs one, as does the read that finds
    // nothing.
    while (mSocket && budget-- > 0)
    {
        const auto bytes = mSocket->Receive(mInput);
        if (!bytes)
            break;
        if (const auto datagram = wire::DecodeDatagram(*bytes); datagram && datagram->connectionId == mConnectionId)
            return datagram->packet;
    }
    return std::nullopt;
}

} // namespace brigade
