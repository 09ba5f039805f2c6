#pragma once

#include "support/net/WireServer.h"

#include <cstdint>

namespace ProtoPkg
{
class CSBody;
class Msg;
} // namespace ProtoPkg

namespace brigade
{

/// A client's connection as a place to send envelopes to. An empty one sends nothing.
class Peer
{
public:
    /// What players can make grow ends here in an answer, which then fits the stream with all that goes with it.
    static constexpr size_t MaxPageBytes = 3 << 20;

    Peer() = default;
    Peer(WireServer& wire, WireServer::PeerId id) : mWire(&wire), mId(id) {}

    WireServer::PeerId Id() const { return mId; }
    explicit operator bool() const { return mWire != nullptr; }
    bool operator==(const Peer&) const = default;

    /// How long the client has not been heard.
    double SilentSeconds() const { return mWire ? mWire->SilentMs(mId) / 1000.0 : 0; }

    /// Sends a message that answers no request.
    void Notify(const ProtoPkg::CSBody& body, Channel channel = Channel::Stream) const;

    /// Sends the response to a request.
    void Answer(const ProtoPkg::Msg& request, const ProtoPkg::CSBody& body) const;

    /// Sends the request's response without any field, with a RetErrorCode.
    void Answer(const ProtoPkg::Msg& request, int result = 0) const;

private:
    void Send(const ProtoPkg::CSBody& body, uint64_t sequence, int result, Channel channel) const;

    WireServer* mWire = nullptr;
    WireServer::PeerId mId = 0;
};

} // namespace brigade
