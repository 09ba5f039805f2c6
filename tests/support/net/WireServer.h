#pragma once

#include "platform/net/Channel.h"
#include "platform/net/FiniReason.h"
#include "support/net/LinkFaults.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// The server's side of docs/wire.md, behind a simulated network. It is polled and never blocks; its time is
/// Clock::RealTime, so it follows a clock that is driven by hand. Callbacks run only inside Update, and may call
/// everything else. A call with a peer that is gone does nothing.
class WireServer
{
public:
    /// One client's connection, across its reconnections. Counts from 1 and is never used again.
    using PeerId = int;

    struct Settings
    {
        std::string address = "127.0.0.1"; ///< "0.0.0.0" for the whole network
        int port = 0;                      ///< of both TCP and UDP; 0 takes a free one
        int magicNumber = 57;
        size_t maxPeers = 256;
        int silenceMs = 8'000;  ///< a peer that says nothing for so long is lost
        int resumeMs = 120'000; ///< a lost peer may come back for so long
        std::string region = "local";
        std::string provider = "loopback";
        LinkFaults faults; ///< what each new peer starts with
        uint32_t seed = 1; ///< of the faults
    };

    std::function<void(PeerId)> OnConnect;

    /// One envelope, valid during the call. After a reconnection a client repeats the requests that it has no answer
    /// to.
    std::function<void(PeerId, std::string_view message, Channel)> OnMessage;

    /// The stream broke or fell silent. What is sent from now on is kept, and arrives after OnResume.
    std::function<void(PeerId)> OnLost;
    std::function<void(PeerId)> OnResume;

    /// The client closed, broke the rules, or did not come back in time. Not called for the server's own Close.
    std::function<void(PeerId)> OnClose;

    /// Listens at once. Throws std::runtime_error when it cannot.
    explicit WireServer(Settings settings);
    WireServer();
    ~WireServer();

    int Port() const;

    /// A second UDP port, for a client's fast path. Its delay is half that of the faults.
    int FastPort() const;

    /// Receives, calls back, resends and sends. Call it every few milliseconds.
    void Update();

    /// Sends what is due; Update ends with it. It spares what was sent after an Update the wait for the next.
    void Flush();

    /// Each message arrives once, and in the order of its channel. Throws std::invalid_argument for one that is empty,
    /// or longer than 4 MiB on the stream or 64 KiB on KCP.
    void Send(PeerId peer, Channel channel, std::string_view message);

    /// Ends the connection, behind what was sent on the stream.
    void Close(PeerId peer, FiniReason reason = FiniReason::ServerClose);

    /// Those that are connected or may come back, in the order of their arrival.
    std::vector<PeerId> Peers() const;

    /// How long nothing has come from the peer. An idle client is heard once in each heartbeat interval.
    int SilentMs(PeerId peer) const;

    /// Whether the peer's KCP channel runs over UDP.
    bool UsesUdp(PeerId peer) const;

    /// The peer's network, to be changed at will.
    LinkFaults& Faults(PeerId peer);

    /// Resets the peer's stream, losing all that is on its way in both directions. The client will reconnect.
    void BreakStream(PeerId peer);

    /// Sends a datagram as it is, from the peer's UDP port and past the faults: for tests with forged packets.
    void SendRawDatagram(PeerId peer, std::string_view datagram);

    /// Writes bytes into the peer's stream as they are, likewise.
    void SendRawStream(PeerId peer, std::string_view bytes);

    /// The secret with which the peer's datagrams begin.
    uint64_t ConnectionId(PeerId peer) const;

private:
    class Host;
    const std::unique_ptr<Host> mHost;
};

} // namespace brigade
