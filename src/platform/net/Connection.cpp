/*
 * Runs the client's end of one server connection as a state machine that Update advances by
 * polling. A Dialer yields the stream, the server's welcome moves the state to Connected and opens
 * the UDP paths, and from then on KCP segments take the best measured route while plain messages
 * stay on the stream. When a connected stream is lost, the sockets go but the Kcp object, the
 * connection id and the message count stay, so that a later attempt can resume. Listener callbacks
 * run in the middle of these steps and may close or connect anew, which is why the reading loops
 * hold their own shared pointers and compare them after each packet.
 */
#include "platform/net/Connection.h"

#include "core/Clock.h"
#include "platform/net/wire/Dialer.h"
#include "platform/net/wire/Kcp.h"
#include "platform/net/wire/UdpPath.h"

#include <algorithm>

namespace brigade
{

namespace
{

using wire::PacketType;

constexpr int ReconnectTimeoutMs = 5000;
constexpr int ClosingMs = 2000;

// TCP stalls for seconds on a bad network. While UDP shows that the server is there, a silent stream gets more time,
// since a reconnection would interrupt the battle.
constexpr int StreamRetryMs = 1000;
// The larger limit is the heartbeat's own. While KCP runs over the stream, ReadStream gives up as
// soon as Unanswered() exceeds 5, so at 6.
constexpr int StreamMaxUnanswered = 15;
constexpr int StreamMaxUnansweredWithoutUdp = 5;

void Count(Connection::Traffic& traffic, Connection::Route route, wire::Packet packet)
{
    traffic.bytes +=
        packet.body.size() + (route == Connection::Route::Stream ? wire::FrameHeaderSize : wire::DatagramHeaderSize);
    ++traffic.packets;
}

} // namespace

Connection::Connection(ConnectionListener& listener) : mListener(listener)
{
}

Connection::~Connection()
{
    // This moves the stream into mClosingStreams, so it has to come before the drain, which then
    // reads that same stream.
    SayGoodbye();
    // Closing a socket with unread bytes would reset the stream, and take the goodbye with it.
    DrainClosingStreams();
}

void Connection::Connect(const std::vector<HostAddress>& addresses, int timeoutMs)
{
    // The closing deadline and the dialer's timeout both start from mNow, so it is brought up to
    // date first. The goodbye precedes Reset, which would drop the stream it needs.
    Tick();
    SayGoodbye();
    Reset();
    mState = State::Connecting;
    const wire::Hello hello{.magicNumber = static_cast<uint32_t>(settings.magicNumber)};
    mDialer = std::make_unique<Dialer>(addresses, settings.enableIpv6, hello, mNow, timeoutMs);
}

void Connection::SetFastAddress(HostAddress address)
{
    // The address is stored in every state, but a path opens at once only if the address differs
    // and a connection is up. Otherwise HandleWelcome opens it later.
    if (std::exchange(mFastAddress, address) != address && IsConnected())
        OpenFastPath();
}

void Connection::Close()
{
    if (IsFini())
        return;
    // Without a stream this does nothing, so closing during a dial or between two attempts just
    // drops what is there and reports the end.
    SayGoodbye();
    Finish(FiniReason::Self);
}

void Connection::Update()
{
    // A listener that calls Update from a callback returns here, instead of reading the same
    // stream from inside its own loop.
    if (std::exchange(mIsUpdating, true))
        return;
    // The pointer owns nothing. Its deleter clears the flag on every way out, exceptions included.
    const std::unique_ptr<bool, void (*)(bool*)> guard(&mIsUpdating, [](bool* flag) { *flag = false; });

    // A callback may close or connect anew, so each step looks for itself whether there is anything for it to do.
    Tick();
    if (std::exchange(mIsSwitchWanted, false))
    {
        LoseStream("the network has changed");
        // LoseStream has just used up the first interval. Rewinding lets Dial start now and keeps
        // the whole list for failures: with intervals of 1000 and 3000, a failed immediate attempt
        // still waits 1000 ms before the next.
        mNextInterval = 0;
        mNextAttemptAt = mNow;
    }
    // The order matters: a stream gained here is read in the same Update, fresh pongs count in the
    // choice of route, and pings and segments then go by that choice.
    Dial();
    ReadStream();
    ReadPath(Route::Udp);
    ReadPath(Route::FastUdp);
    ChooseRoute();
    SendPings();
    FlushKcp();
    DrainClosingStreams();
}

Connection::SendResult Connection::Send(Channel channel, std::string_view message)
{
    if (!IsConnected())
        return SendResult::NotConnected;
    if (message.empty() || message.size() > (channel == Channel::Kcp ? Kcp::MaxMessage : wire::MaxStreamBody))
        return SendResult::BadLength;
    // A message that the stream refuses is not kept here, so Congested means that it has not been
    // sent.
    if (channel == Channel::Stream)
        return SendPacket(Route::Stream, {PacketType::Message, message}) ? SendResult::Accepted : SendResult::Congested;

    if (!mKcp->Send(message))
        return SendResult::Congested;
    // Send may be called between two Updates, so the clock moves on before the flush uses it.
    Tick();
    FlushKcp();
    return SendResult::Accepted;
}

RoundTrip Connection::RoundTripOf(Route route) const
{
    if (route == Route::Stream)
        return mStreamHeartbeat ? mStreamHeartbeat->roundTrip : RoundTrip();
    const auto& path = PathOf(route);
    return path && path->IsUp() ? path->heartbeat.roundTrip : RoundTrip();
}

int Connection::KcpResendCount() const
{
    // The counter lives in the Kcp object, so it is 0 before the first welcome and after Reset.
    return mKcp ? mKcp->ResendCount() : 0;
}

void Connection::Tick()
{
    // While a scene loads or the application sleeps nobody reads the answers. That time must not count as the
    // network's, in timeouts or in round trips.
    constexpr int64_t MaxStepMs = 250;
    const int64_t realTime = std::llround(Clock::RealTime() * 1000);
    // A gap of 10000 ms moves mNow by 250, and a clock that steps back moves it by 0, so mNow
    // never decreases.
    mNow += std::clamp<int64_t>(realTime - std::exchange(mRealTime, realTime), 0, MaxStepMs);
}

void Connection::Dial()
{
    // A first connection got its dialer in Connect; only reconnections are begun here.
    if (mState == State::Reconnecting && !mDialer && !mStream)
    {
        if (!mNextAttemptAt)
            return Fail(FiniReason::ReconnectTimeout);
        if (mNow < *mNextAttemptAt)
            return;
        // The server needs the old id and the number of stream messages received to resume. The
        // attempt number is raised before use and is cleared only by Reset, so it goes on rising
        // over several losses of one connection.
        const wire::Hello hello{.magicNumber = static_cast<uint32_t>(settings.magicNumber),
                                .connectionId = mWelcome.connectionId,
                                .attempt = ++mAttempt,
                                .received = mMessageCount};
        mDialer = std::make_unique<Dialer>(std::vector{mServer}, settings.enableIpv6, hello, mNow, ReconnectTimeoutMs);
    }
    if (!mDialer)
        return;

    // A stream alone does not make the connection Connected; that waits for the welcome in
    // HandleStreamPacket.
    if ((mStream = mDialer->Poll(mNow)))
    {
        mDialer.reset();
        mServer = mStream->Remote();
        mStreamHeartbeat.emplace(StreamRetryMs, StreamMaxUnanswered);
    }
    else if (const auto failure = mDialer->Failure())
    {
        // A network that is away for a moment costs a reconnection just one interval. Any other
        // dial failure ends it, as does every dial failure of a first connection.
        const bool isUnreachable = failure == FiniReason::ConnectError || failure == FiniReason::InitSockError;
        if (mState == State::Reconnecting && isUnreachable)
            ScheduleAttempt();
        else
            Fail(*failure);
    }
}

void Connection::ReadStream()
{
    const auto stream = mStream;
    if (!stream)
        return;
    if (stream->Poll())
        mStreamHeartbeat->OnAlive();
    while (const auto packet = stream->Next())
    {
        Count(mReceived, Route::Stream, *packet);
        HandleStreamPacket(*packet);
        // The handler has closed, lost or replaced the stream. Its remaining packets and the
        // checks below no longer concern the current connection.
        if (stream != mStream)
            return;
    }

    // The state of the stream is judged after its packets, so a Bye that comes right before the
    // end counts as a goodbye and not as a lost stream.
    if (stream->IsMalformed())
        Abort("a packet is too long");
    else if (stream->IsEnded())
        LoseStream("the stream broke");
    else if (mStreamHeartbeat->IsDead() ||
             (mRoute == Route::Stream && mStreamHeartbeat->Unanswered() > StreamMaxUnansweredWithoutUdp))
        LoseStream("the server is silent");
}

void Connection::ReadPath(Route route)
{
    const auto path = PathOf(route);
    int budget = 512;
    // A callback may close, connect or set another fast address while a packet is handled. The
    // comparison then stops the loop from reading a path that is out of use.
    while (path && path == PathOf(route))
    {
        const auto packet = path->Receive(budget);
        if (!packet)
            break;
        Count(mReceived, route, *packet);
        // Other types are passed over on UDP, whereas on the stream an unknown type ends the
        // connection.
        if (packet->type == PacketType::Pong)
            HandlePong(route, packet->body);
        else if (packet->type == PacketType::Segments)
            HandleSegments(route, packet->body);
    }
}

void Connection::HandleStreamPacket(wire::Packet packet)
{
    switch (packet.type)
    {
    case PacketType::Welcome:
        return HandleWelcome(packet.body);
    case PacketType::Bye:
        // Before the welcome a Bye is a refusal, so Fail first reports which kind of attempt has
        // failed.
        return IsConnected() ? Finish(ReasonOfBye(packet.body)) : Fail(ReasonOfBye(packet.body));
    case PacketType::Message:
        // Empty messages count too, since the number tells the server what has arrived. It rises
        // before the callback, which may connect anew and must find its zero untouched afterwards.
        ++mMessageCount;
        if (!packet.body.empty())
            mListener.OnMessage(packet.body);
        return;
    case PacketType::Segments:
        return HandleSegments(Route::Stream, packet.body);
    case PacketType::Pong:
        return HandlePong(Route::Stream, packet.body);
    default:
        return Abort("a packet is of no known type");
    }
}

void Connection::HandleWelcome(std::string_view body)
{
    const auto welcome = wire::Decode<wire::Welcome>(body);
    const bool isNew = mState == State::Connecting;
    // A first welcome may bring any id, a reconnection must bring the old one, and a second
    // welcome on a connected stream is refused.
    if (!welcome || IsConnected() || (!isNew && welcome->connectionId != mWelcome.connectionId))
        return Abort("a welcome is out of place");

    mWelcome = *welcome;
    mState = State::Connected;
    mPath = std::make_shared<UdpPath>(mServer, settings.enableIpv6, mWelcome.connectionId);
    OpenFastPath();
    if (isNew)
    {
        // Made before the callback, which may send on the KCP channel at once.
        mKcp = std::make_shared<Kcp>(static_cast<uint32_t>(mWelcome.connectionId));
        mListener.OnConnectSuccess();
    }
    else
    {
        // The Kcp object has outlived the old sockets, but segments under way may have been lost
        // with them.
        mKcp->ResendAll();
        mListener.OnReconnectSuccess();
    }
}

void Connection::HandlePong(Route route, std::string_view body)
{
    const auto ping = wire::Decode<wire::Ping>(body);
    // The pong brings back our own Ping, so its stamp comes from this side's clock and the
    // server's clock does not matter. A body that does not decode, or a stamp that gives no
    // sample, is no sign of life.
    if (const auto sample = ping ? RoundTrip::Since(ping->stamp, mNow) : std::nullopt)
    {
        Heartbeat& heartbeat = *HeartbeatOf(route);
        heartbeat.OnAlive();
        heartbeat.roundTrip.Add(*sample);
    }
}

void Connection::HandleSegments(Route route, std::string_view segments)
{
    // Segments that come before the first welcome find no Kcp and are dropped. A sample counts
    // only if it came by the route in use, since late answers on another route would distort the
    // figures.
    const auto kcp = mKcp;
    if (!kcp)
        return;
    // In a battle, acknowledgements measure the route far more often than pings do.
    if (const auto sample = kcp->Input(segments, mNow); sample && route == mRoute)
        HeartbeatOf(route)->roundTrip.Add(*sample);
    // If a callback closes or connects, mKcp changes and the old connection's remaining messages
    // are not delivered.
    while (const auto message = kcp->Receive())
    {
        mListener.OnMessage(*message);
        if (kcp != mKcp)
            return;
    }
    if (kcp->IsBroken())
        Abort("a KCP message or segment is too long");
}

void Connection::ChooseRoute()
{
    if (!IsConnected())
        return;

    // The fast path has the benefit of the doubt, and more of it once it is taken: jitter must not toggle the choice.
    const RoundTrip plain = RoundTripOf(Route::Udp);
    const RoundTrip fast = RoundTripOf(Route::FastUdp);
    // With plain UDP at 50 ms, the fast path is taken at 60 ms or less and then kept up to 90 ms.
    const int marginMs = mRoute == Route::FastUdp ? 40 : 10;
    // The stream is the fallback for when neither UDP route is measured; its own round trip is not
    // compared.
    Route best = plain.IsMeasured() ? Route::Udp : Route::Stream;
    if (fast.IsMeasured() && (!plain.IsMeasured() || fast.Smoothed() <= plain.Smoothed() + marginMs))
        best = Route::FastUdp;

    const Route before = std::exchange(mRoute, best);
    if (best == before)
        return;
    HeartbeatOf(best)->Hurry();
    // Segments under way on the old route may never arrive. This stands before the callbacks,
    // since a listener that closes there takes mKcp away.
    mKcp->ResendAll();
    constexpr const char* Names[] = {"the stream", "UDP", "the fast path"};
    mListener.OnLogDebug(std::string("KCP runs over ") + Names[static_cast<int>(best)]);
    // As DropSockets puts the route back to Stream, this comes again after a reconnection once UDP
    // works. A change between the two UDP routes does not report it.
    if (before == Route::Stream)
        mListener.OnKcpConnectSuccess();
}

void Connection::SendPings()
{
    for (const Route route : {Route::Stream, Route::Udp, Route::FastUdp})
    {
        Heartbeat* const heartbeat = HeartbeatOf(route);
        if (!heartbeat || (route != Route::Stream && !PathOf(route)->Open()))
            continue;
        const int interval = route == Route::Stream ? settings.streamHeartbeatMs : settings.udpHeartbeatMs;
        // Routes that KCP does not use are pinged as well, or ChooseRoute would have nothing to
        // compare.
        if (heartbeat->Beat(mNow, interval, mKcp && mKcp->IsStalled()))
            SendPacket(route, {PacketType::Ping,
                               wire::Encode(wire::Ping{static_cast<uint32_t>(mNow), mMessageCount, route == mRoute})});
    }
}

void Connection::FlushKcp()
{
    // TCP repeats lost data by itself, so Kcp is told when its carrier is reliable.
    if (IsConnected())
        mKcp->Flush(mNow, mRoute == Route::Stream ? Kcp::Carrier::Reliable : Kcp::Carrier::Lossy,
                    [this](std::string_view segments) {
                        SendPacket(mRoute, {PacketType::Segments, segments});
                    });
}

void Connection::DrainClosingStreams()
{
    std::erase_if(mClosingStreams,
                  [this](const ClosingStream& closing)
                  {
                      // What arrives is thrown away; reading only serves to reach the end. A
                      // goodbye said at 7000 keeps its stream until 9000 at the latest.
                      closing.stream->Poll();
                      while (closing.stream->Next())
                      {
                      }
                      return closing.stream->IsEnded() || mNow >= closing.deadline;
                  });
}

bool Connection::SendPacket(Route route, wire::Packet packet)
{
    // Only the stream can refuse a packet, and a refused one is not counted. UDP gives no word of
    // arrival, so those routes report success and Kcp repeats its segments when needed.
    if (route == Route::Stream && !mStream->Send(packet))
        return false;
    if (route != Route::Stream && PathOf(route))
        PathOf(route)->Send(packet);
    Count(mSent, route, packet);
    return true;
}

void Connection::OpenFastPath()
{
    // An earlier fast path goes along with its measurements, so a new address has to be measured
    // before it is chosen.
    mFastPath = HasFastAddress() ? std::make_shared<UdpPath>(mFastAddress, settings.enableIpv6, mWelcome.connectionId)
                                 : nullptr;
}

void Connection::LoseStream(const std::string& why)
{
    if (!IsConnected())
        return ScheduleAttempt();

    // State and schedule are set before the callbacks, so a listener already finds the connection
    // down. If it closes or connects in OnDisconnect, the check below leaves out OnReconnect.
    mState = State::Reconnecting;
    mNextInterval = 0;
    ScheduleAttempt();
    mListener.OnLogDebug("Disconnected: " + why);
    mListener.OnDisconnect();
    if (mState == State::Reconnecting)
        mListener.OnReconnect();
}

void Connection::ScheduleAttempt()
{
    DropSockets();
    const std::vector<int>& intervals = settings.reconnectIntervals;
    mNextAttemptAt.reset();
    // With intervals of 1000 and 3000, the first call waits 1000 ms and the second 3000. The third
    // sets no time, on which Dial gives up with ReconnectTimeout.
    if (mNextInterval < intervals.size())
        mNextAttemptAt = mNow + intervals[mNextInterval++];
}

void Connection::Abort(const std::string& why)
{
    mListener.OnLogError("The server breaks the protocol: " + why);
    SayGoodbye();
    Finish(FiniReason::UnknowReason);
}

void Connection::Fail(FiniReason reason)
{
    // Reset overwrites the state, so it is read first.
    const bool wasNew = mState == State::Connecting;
    Reset();
    if (wasNew)
        mListener.OnConnectFailed();
    else
        mListener.OnReconnectFailed();
    // The listener may have begun another attempt, which this end is not about.
    if (IsFini())
        mListener.OnFini(reason);
}

void Connection::Finish(FiniReason reason)
{
    // The reset comes before the callback, so a listener may call Connect from OnFini without
    // having it undone.
    Reset();
    mListener.OnFini(reason);
}

void Connection::SayGoodbye()
{
    if (!mStream)
        return;
    SendPacket(Route::Stream, {PacketType::Bye, wire::Encode(wire::Bye{static_cast<uint8_t>(FiniReason::Self)})});
    // The move leaves mStream empty, so a second goodbye does nothing.
    mClosingStreams.push_back({std::move(mStream), mNow + ClosingMs});
}

void Connection::DropSockets()
{
    // The Kcp object, the counts and the closing streams are left alone: a reconnection resumes
    // with the first two, and the goodbyes still have to drain.
    mDialer.reset();
    mStream.reset();
    mStreamHeartbeat.reset();
    mPath.reset();
    mFastPath.reset();
    mRoute = Route::Stream;
    mIsSwitchWanted = false;
}

void Connection::Reset()
{
    DropSockets();
    // Without the Kcp object and the counts nothing can be resumed. The last greeting stays
    // readable.
    mState = State::Finished;
    mKcp.reset();
    mAttempt = mMessageCount = 0;
}

Heartbeat* Connection::HeartbeatOf(Route route)
{
    // Null means that the route has no stream or path at present. A UDP heartbeat lives in its
    // path and goes with it.
    if (route == Route::Stream)
        return mStreamHeartbeat ? &*mStreamHeartbeat : nullptr;
    return PathOf(route) ? &PathOf(route)->heartbeat : nullptr;
}

} // namespace brigade
