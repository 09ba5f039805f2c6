#pragma once

#include "platform/net/wire/Sockets.h"
#include "platform/net/wire/Wire.h"

namespace brigade
{

/// Packets over a TCP socket, with bounded buffers in both directions.
class FramedStream
{
public:
    explicit FramedStream(TcpSocket socket) : mSocket(std::move(socket)) {}

    /// Writes the packet, or queues what the socket does not take. False when too much is queued already.
    bool Send(wire::Packet packet);

    /// The same for bytes that are framed already.
    bool SendFramed(std::string_view bytes);

    /// Writes what is queued and reads what has come, at most a frame's share. Returns whether anything came.
    bool Poll();

    /// The next whole packet, valid until the next Poll. Take them all before that.
    std::optional<wire::Packet> Next();

    /// The same, but it stays.
    std::optional<wire::Packet> Peek() const;

    /// The next packet claims more than the limit, so nothing can be read any more.
    bool IsMalformed() const;

    /// Nothing comes behind the packets that are here.
    bool IsEnded() const { return mSocket.IsEnded(); }

    bool IsFlushed() const { return mOutput.empty(); }
    const HostAddress& Remote() const { return mSocket.Remote(); }

private:
    bool IsCongested() const;
    void Flush();
    std::string_view Unread() const { return std::string_view(mInput).substr(mReadPosition); }

    TcpSocket mSocket;
    std::string mInput;
    size_t mReadPosition = 0;
    std::string mOutput;
};

} // namespace brigade
