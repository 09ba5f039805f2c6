#pragma once

#include "platform/net/Channel.h"
#include "platform/net/ConnectionListener.h"
#include "platform/net/HostAddress.h"
#include "platform/net/wire/Heartbeat.h"
#include "platform/net/wire/Wire.h"

#include <memory>
#include <vector>

namespace brigade
{

class Dialer;
class FramedStream;
class Kcp;
class UdpPath;

/// The client's side of docs/wire.md: a stream and a KCP channel to one server, which outlive a lost socket. It is
/// polled on one thread and never blocks. Times are in milliseconds.
class Connection
{
public:
    struct Settings
    {
        int magicNumber = 0;
        bool enableIpv6 = false;
        std::vector<int> reconnectIntervals; ///< the wait before each attempt; after the last the connection ends
        int streamHeartbeatMs = 3000;
        int udpHeartbeatMs = 3000;
    };

    enum class SendResult
    {
        Accepted = 0,
        NotConnected = 1,
        BadLength = 2, ///< empty, or longer than the channel allows
        Congested = 3
    };

    /// The ways that the KCP channel can take.
    enum class Route
    {
        Stream,
        Udp,
        FastUdp
    };

    /// Counts the framing, but not the headers of TCP, UDP and IP.
    struct Traffic
    {
        int64_t bytes = 0;
        int64_t packets = 0;
    };

    Settings settings; ///< may change at any time

    explicit Connection(ConnectionListener& listener);

    /// Closes without a callback.
    ~Connection();

    /// Drops what there is, and connects to the first of the addresses that answers.
    void Connect(const std::vector<HostAddress>& addresses, int timeoutMs);

    /// A second UDP address of the server, taken while it is no slower than the first. An empty host is none.
    void SetFastAddress(HostAddress address);

    /// The device is on another network: the next Update reconnects at once, with new sockets.
    void SwitchNetwork() { mIsSwitchWanted = IsConnected(); }

    /// Ends the connection or the attempt, if there is one, and reports FiniReason::Self before it returns.
    void Close();

    void Update();

    /// Copies the message and sends it at once.
    SendResult Send(Channel channel, std::string_view message);

    bool IsConnected() const { return mState == State::Connected; }

    /// Neither connected nor trying to be.
    bool IsFini() const { return mState == State::Finished; }

    bool HasFastAddress() const { return !mFastAddress.host.empty(); }
    Route KcpRoute() const { return mRoute; }

    /// Unmeasured for a route that does not work now.
    RoundTrip RoundTripOf(Route route) const;

    int KcpResendCount() const;

    /// What the server said when it last accepted the client.
    const wire::Welcome& Greeting() const { return mWelcome; }

    Traffic Sent() const { return mSent; }
    Traffic Received() const { return mReceived; }

private:
    enum class State
    {
        Finished,
        Connecting,
        Connected,
        Reconnecting
    };

    /// Closed by this side, and kept until the server has read its last packets.
    struct ClosingStream
    {
        std::shared_ptr<FramedStream> stream;
        int64_t deadline;
    };

    void Tick();
    void Dial();
    void ReadStream();
    void ReadPath(Route route);
    void HandleStreamPacket(wire::Packet packet);
    void HandleWelcome(std::string_view body);
    void HandlePong(Route route, std::string_view body);
    void HandleSegments(Route route, std::string_view segments);
    void ChooseRoute();
    void SendPings();
    void FlushKcp();
    void DrainClosingStreams();
    bool SendPacket(Route route, wire::Packet packet);

    void OpenFastPath();
    void LoseStream(const std::string& why);
    void ScheduleAttempt();
    void Abort(const std::string& why);
    void Fail(FiniReason reason);
    void Finish(FiniReason reason);
    void SayGoodbye();
    void DropSockets();
    void Reset();

    const std::shared_ptr<UdpPath>& PathOf(Route route) const { return route == Route::Udp ? mPath : mFastPath; }
    Heartbeat* HeartbeatOf(Route route);

    ConnectionListener& mListener;
    State mState = State::Finished;
    bool mIsUpdating = false;
    bool mIsSwitchWanted = false;
    int64_t mNow = 0; ///< stands nearly still while the owner does not poll
    int64_t mRealTime = 0;

    HostAddress mServer;
    HostAddress mFastAddress;
    wire::Welcome mWelcome;
    uint32_t mAttempt = 0;
    uint32_t mMessageCount = 0; ///< received on the stream
    size_t mNextInterval = 0;
    std::optional<int64_t> mNextAttemptAt; ///< nothing when the intervals are used up

    std::unique_ptr<Dialer> mDialer;

    // Shared, since a callback may drop them while their packet is being handled.
    std::shared_ptr<FramedStream> mStream;
    std::shared_ptr<UdpPath> mPath;
    std::shared_ptr<UdpPath> mFastPath;
    std::shared_ptr<Kcp> mKcp;
    std::vector<ClosingStream> mClosingStreams;

    std::optional<Heartbeat> mStreamHeartbeat; ///< there with mStream
    Route mRoute = Route::Stream;
    Traffic mSent;
    Traffic mReceived;
};

} // namespace brigade
