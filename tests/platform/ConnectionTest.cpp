/*
 * Runs a client Connection and a WireServer in one thread over loopback, on a clock that the tests
 * advance, and checks delivery, rerouting, reconnecting, closing and the handling of malformed
 * input. A typical test calls Connect(), changes the link through Faults(), exchanges messages
 * with Talk() or Pass(), and compares what was sent with what arrived and with the callbacks noted
 * in an event string. Faults() needs the peer id that the server's OnConnect stores, so a
 * connection has to come first. Separate tests drive Kcp alone with hand-written segments, measure
 * command delays, and cover name lookup and route tracing.
 */
#include "platform/net/Connection.h"

#include "platform/net/RouteTrace.h"
#include "platform/net/wire/FramedStream.h"
#include "platform/net/wire/Kcp.h"
#include "support/AllocationCount.h"
#include "support/RunFrames.h"
#include "support/net/FrameRelay.h"

#include <gmock/gmock.h>

#include <netinet/in.h>
#include <nss.h>
#include <random>
#include <resolv.h>

namespace brigade
{
namespace
{

using testing::ElementsAre;
using testing::IsEmpty;
using wire::PacketType;
using Strings = std::vector<std::string>;

constexpr LinkFaults Train = {.roundTripMs = 150, .jitterMs = 50, .loss = 0.1};

std::string Frame(PacketType type, std::string_view body)
{
    std::string bytes;
    wire::AppendFrame(bytes, {type, body});
    return bytes;
}

std::string Datagram(uint64_t connectionId, std::string_view segments)
{
    std::string bytes;
    wire::AppendDatagram(bytes, connectionId, {PacketType::Segments, segments});
    return bytes;
}

/// A KCP segment, written out apart from the code under test.
std::string Segment(uint32_t conversation, uint8_t command, uint8_t fragmentsLeft, uint32_t stamp, uint32_t number,
                    uint32_t nextExpected, std::string_view data)
{
    std::string bytes;
    // The writer gives each field the width of its argument's type, so the casts shape the 24-byte
    // header: 4 + 1 + 1 + 2 + 4 + 4 + 4 + 4. The 256 is the receive window that the sender
    // announces. Of the commands, 81 carries data and 82 acknowledges it.
    wire::Writer{bytes}(conversation, command, fragmentsLeft, uint16_t(256), stamp, number, nextExpected,
                        uint32_t(data.size()));
    return bytes += data;
}

/// A port on which nobody listens.
int ClosedPort()
{
    // Port 0 lets the system choose a free port, and the temporary listener closes at the end of
    // the statement.
    return TcpListener({"127.0.0.1", 0}).Port();
}

class ConnectionTest : public testing::Test, protected ConnectionListener
{
protected:
    ConnectionTest()
    {
        // The first value is the magic number, which the server must share to let the client in.
        // The list holds the waits before the reconnect attempts, in milliseconds.
        client.settings = {57, false, {0, 500, 1000}, 2000, 2000};
        Listen({});
    }

    void Listen(const WireServer::Settings& settings)
    {
        // Replaces a running server together with its peers and port, so a test that wants other
        // settings calls this before it connects.
        server.emplace(settings);
        server->OnConnect = [this](int id) { peer = id; };
        server->OnMessage = [this](int, std::string_view message, Channel) { atServer.emplace_back(message); };
    }

    // Advances in steps of 10 ms, so that both sides get to act in between; 15 ms would take two
    // steps. The server may be gone, as in tests that reset it.
    void Pass(int ms = 100)
    {
        for (; ms > 0; ms -= 10)
        {
            clock.Advance(10);
            client.Update();
            if (server)
                server->Update();
        }
    }

    HostAddress Address() const { return {"127.0.0.1", server->Port()}; }

    // Drops the events of connecting, so that a test sees only what follows. A failed assertion
    // here leaves this method but not the test that called it.
    void Connect()
    {
        client.Connect({Address()}, 5000);
        Pass();
        ASSERT_TRUE(client.IsConnected());
        events.clear();
    }

    std::string TakeEvents() { return std::exchange(events, {}); }
    LinkFaults& Faults() { return server->Faults(peer); }

    /// Sends a numbered message each way every 30 ms. Some need several KCP segments.
    void Talk(Channel channel, int ms)
    {
        for (; ms > 0; ms -= 30)
        {
            // The number counts the messages sent so far, also by earlier calls, so a loss, a
            // repeat or a swap shows up. Numbers 0, 50, 100 and so on get 5000 more bytes.
            const std::string message =
                std::to_string(toClient.size()) + std::string(toClient.size() % 50 ? 0 : 5000, '.');
            server->Send(peer, channel, toClient.emplace_back(message));
            // The client refuses messages while it is not connected, so only accepted ones may be
            // expected at the server. The other direction is recorded without a condition, because
            // the server has to keep messages for a peer that is away.
            if (client.Send(channel, message) == Connection::SendResult::Accepted)
                toServer.push_back(message);
            Pass(30);
        }
    }

    void OnMessage(std::string_view message) override
    {
        atClient.emplace_back(message);
        if (onMessage)
            onMessage();
    }

    void OnConnectSuccess() override { events += "up "; }
    void OnKcpConnectSuccess() override { events += "udp "; }
    void OnDisconnect() override { events += "lost "; }
    void OnReconnect() override { events += "retrying "; }
    void OnReconnectSuccess() override { events += "back "; }
    void OnConnectFailed() override { events += "failed "; }
    void OnReconnectFailed() override { events += "gave-up "; }
    // The reasons the tests expect: 0 for a broken protocol, 1 when the client closes, 2 when the
    // server does, 3 for a full server, 4 for a connection the server has forgotten, 5 when the
    // attempts run out, 12 when no address lets the client in, 13 when none is usable.
    void OnFini(FiniReason reason) override { events += "end:" + std::to_string(static_cast<int>(reason)) + " "; }

    LoopbackClock clock;
    std::optional<WireServer> server;
    Connection client{*this};
    int peer = 0;
    std::string events;
    // What was sent to each side and what arrived there. The lists keep growing through a test, so
    // a later comparison covers the earlier stages too.
    Strings toClient, atClient, toServer, atServer;
    std::function<void()> onMessage;
};

TEST(Kcp, WritesAndReadsThePublishedSegmentFormat)
{
    using namespace std::string_literals;
    Kcp kcp(0x11223344);
    std::string sent;
    const auto output = [&](std::string_view segments) { sent = segments; };
    kcp.Send("hi");
    kcp.Flush(0x0102, Kcp::Carrier::Lossy, output);
    // The fields are little-endian: conversation, command 81 (0x51), no fragments left, window
    // 256, stamp 0x0102, number 0, next expected 0, length 2. The s suffix keeps the zero bytes in
    // the string.
    EXPECT_EQ(sent, "\x44\x33\x22\x11\x51\0\0\1\2\1\0\0\0\0\0\0\0\0\0\0\2\0\0\0hi"s);

    // The second fragment overtakes the first.
    kcp.Input(Segment(0x11223344, 81, 0, 8, 1, 1, "lo") + Segment(0x11223344, 81, 1, 7, 0, 1, "hel"), 0x0110);
    EXPECT_EQ(kcp.Receive(), "hello");
    EXPECT_EQ(kcp.Receive(), std::nullopt);
    // The segments above gave 1 as the next expected number, which acknowledged "hi", so it is not
    // resent even this late. One acknowledgement serves both fragments: it names number 0, and its
    // next expected number 2 covers the other.
    kcp.Flush(9000, Kcp::Carrier::Lossy, output);
    EXPECT_EQ(sent, Segment(0x11223344, 82, 0, 7, 0, 2, "")) << "and nothing is left to resend";
}

TEST(Kcp, ResendsAfterTwoSkipsWithoutWaitingForTheTimeout)
{
    Kcp kcp(1);
    std::string sent;
    const auto output = [&](std::string_view segments) { sent = segments; };
    for (const char* const message : {"a", "b", "c"})
        kcp.Send(message);
    kcp.Flush(100, Kcp::Carrier::Reliable, output);
    // Only 20 ms have passed since the first sending. The acknowledgement of 1 skips "a" once and
    // brings nothing; that of 2 skips it again and has it sent anew with the stamp 120.
    for (const uint32_t number : {1, 2})
    {
        sent.clear();
        kcp.Input(Segment(1, 82, 0, 100, number, 0, ""), 120);
        kcp.Flush(120, Kcp::Carrier::Reliable, output);
        EXPECT_EQ(sent, number == 2 ? Segment(1, 81, 0, 120, 0, 0, "a") : "");
    }
}

TEST_F(ConnectionTest, EachChannelDeliversOnceAndInOrderOnABadNetwork)
{
    Connect();
    Faults() = {.roundTripMs = 150, .jitterMs = 100, .loss = 0.15, .duplicates = 0.2, .reorders = 0.2};
    for (const Channel channel : {Channel::Kcp, Channel::Stream})
    {
        Talk(channel, 9000);
        Pass(8000);
        EXPECT_TRUE(atClient == toClient && atServer == toServer);
    }
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(ConnectionTest, CarriesMessagesUpToTheLimitOfTheirChannel)
{
    using enum Connection::SendResult;
    EXPECT_EQ(client.Send(Channel::Stream, "early"), NotConnected);
    Connect();
    for (const auto& [channel, limit] : {std::pair(Channel::Kcp, 64u << 10), std::pair(Channel::Stream, 4u << 20)})
    {
        EXPECT_EQ(client.Send(channel, ""), BadLength);
        EXPECT_EQ(client.Send(channel, std::string(limit + 1, 'x')), BadLength);
        EXPECT_EQ(client.Send(channel, toServer.emplace_back(limit, 'x')), Accepted);
        server->Send(peer, channel, toServer.back());
        // The system's flow control runs in real time.
        EXPECT_TRUE(RunFramesUntil(
            [&] { return client.Update(), server->Update(), atClient == toServer && atServer == toServer; }));
    }

    // A server that does not read must not cost the client all its memory.
    int accepted = 0;
    // No Update() runs in this loop, so the messages pile up unread; all hundred would come to 400
    // MiB.
    while (accepted < 100 && client.Send(Channel::Stream, toServer.back()) == Accepted)
        ++accepted;
    EXPECT_LT(accepted, 100);
}

TEST_F(ConnectionTest, AServerStopsAnsweringAClientForWhichItKeepsTooMuch)
{
    Connect();
    int answers = 0;
    server->OnMessage = [&](int id, std::string_view, Channel channel)
    {
        ++answers;
        server->Send(id, channel, std::string(4 << 20, 'x'));
    };
    for (int i = 0; i < 100; ++i)
        client.Send(Channel::Stream, "a small request");
    Pass();
    // Each answer is 4 MiB, so the server stops with 44 to 76 MiB produced and drops the peer
    // instead of serving all hundred requests.
    EXPECT_GT(answers, 10);
    EXPECT_LT(answers, 20);
    EXPECT_THAT(server->Peers(), IsEmpty());
}

TEST_F(ConnectionTest, KcpMovesBetweenTheFastPathUdpAndTheStreamWithoutALoss)
{
    using enum Connection::Route;
    Listen({.faults = {.roundTripMs = 20, .isUdpBlocked = true}});
    Connect();
    Faults().roundTripMs = 100;
    const auto routeAfterTalking = [&]
    {
        Talk(Channel::Kcp, 3500);
        Pass(500);
        EXPECT_TRUE(atClient == toClient && atServer == toServer);
        // Both sides must have settled on the same kind of route by now, 4 seconds after the
        // change.
        EXPECT_EQ(server->UsesUdp(peer), client.KcpRoute() != Stream);
        return client.KcpRoute();
    };

    EXPECT_EQ(routeAfterTalking(), Stream);
    Faults().isUdpBlocked = false;
    EXPECT_EQ(routeAfterTalking(), Udp);
    client.SetFastAddress({"127.0.0.1", server->FastPort()});
    EXPECT_EQ(routeAfterTalking(), FastUdp);
    client.SetFastAddress({"127.0.0.1", ClosedPort()});
    EXPECT_EQ(routeAfterTalking(), Udp);
    Faults().isUdpBlocked = true;
    EXPECT_EQ(routeAfterTalking(), Stream);
    // The listener hears of UDP once, when it first works; later moves between the routes are
    // silent.
    EXPECT_EQ(TakeEvents(), "udp ");
}

TEST_F(ConnectionTest, TakesTheFirstAddressThatAccepts)
{
    // The system completes TCP connections to a listener even if nobody accepts them, so this
    // address connects and then never answers.
    const TcpListener silent({"127.0.0.1", 0});
    WireServer full({.maxPeers = 0, .faults = {}});
    client.Connect(
        {{"127.0.0.1", ClosedPort()}, {"::1", 1}, {"127.0.0.1", silent.Port()}, {"127.0.0.1", full.Port()}, Address()},
        5000);
    // Pass() updates only the fixture's server, so the full one needs a call of its own to be able
    // to refuse.
    for (int frame = 0; frame < 200; ++frame)
        Pass(10), full.Update();
    EXPECT_EQ(TakeEvents(), "up udp ");

    client.Connect({{"localhost", server->Port()}}, 60'000);
    EXPECT_TRUE(RunFramesUntil([&] { return client.Update(), server->Update(), client.IsConnected(); }));
    Pass();
    EXPECT_THAT(server->Peers(), ElementsAre(2));
}

TEST_F(ConnectionTest, AFailedConnectEndsWithItsReason)
{
    const TcpListener silent({"127.0.0.1", 0});
    const auto outcome = [&](const std::vector<HostAddress>& addresses, int ms = 100)
    {
        client.Connect(addresses, 5000);
        Pass(ms);
        return TakeEvents();
    };

    EXPECT_EQ(outcome({}), "failed end:13 ");
    // Cut to 16 bits, this port would be the running server's, so the range has to be checked.
    EXPECT_EQ(outcome({{"127.0.0.1", 65536 + server->Port()}}), "failed end:13 ");
    EXPECT_EQ(outcome({{"127.0.0.1", ClosedPort()}}), "failed end:12 ");
    // The limit of 5000 ms lies between these two waits. The second call replaces the first
    // attempt without an event for it.
    EXPECT_EQ(outcome({{"127.0.0.1", silent.Port()}}, 4900), "");
    EXPECT_EQ(outcome({{"127.0.0.1", silent.Port()}}, 5100), "failed end:12 ");
    Listen({.magicNumber = 58, .faults = {}});
    EXPECT_EQ(outcome({Address()}), "failed end:12 ");
    Listen({.maxPeers = 0, .faults = {}});
    EXPECT_EQ(outcome({Address(), {"127.0.0.1", ClosedPort()}}), "failed end:3 ");
    EXPECT_TRUE(client.IsFini());
}

TEST_F(ConnectionTest, NothingOfTheServersIsLostInATunnel)
{
    Connect();
    Faults() = Train;
    for (const Channel channel : {Channel::Kcp, Channel::Stream})
    {
        Talk(channel, 1000);
        Faults().isCut = true;
        Talk(channel, 14'000);
        EXPECT_EQ(TakeEvents(), "lost retrying ");
        Faults().isCut = false;
        Talk(channel, 1000);
        Pass(5000);
        EXPECT_EQ(TakeEvents(), "back udp ");
        EXPECT_TRUE(atClient == toClient);
        // Stream messages that the client accepted before it noticed the cut may be lost; those
        // sent through KCP must all arrive.
        EXPECT_TRUE(channel == Channel::Stream || atServer == toServer);
    }
    EXPECT_THAT(server->Peers(), ElementsAre(1));
}

TEST_F(ConnectionTest, ASilentStreamIsGivenMoreTimeWhileUdpWorks)
{
    Connect();
    Faults().isStreamStalled = true;
    Talk(Channel::Kcp, 12'000);
    EXPECT_EQ(TakeEvents(), "");
    // Working UDP buys the stream time, but not forever: 12 silent seconds pass without an event,
    // 18 do not.
    Pass(6000);
    EXPECT_EQ(TakeEvents(), "lost retrying ");
    EXPECT_TRUE(atClient == toClient && atServer == toServer);
}

TEST_F(ConnectionTest, ReceivesWithoutAllocatingOnceItIsWarm)
{
    struct : ConnectionListener
    {
        void OnMessage(std::string_view) override { ++count; }
        int count = 0;
    } listener;
    // Its listener only counts, since storing the texts would allocate. Pass() does not update
    // this connection, so the counter below measures its Update() alone, and only after 300 frames
    // have let the buffers grow.
    Connection counted(listener);
    counted.settings.magicNumber = 57;
    counted.Connect({Address()}, 5000);
    size_t allocations = 0;
    for (int frame = 0; frame < 600; ++frame)
    {
        server->Send(peer, Channel::Kcp, std::string(100, 'k'));
        server->Send(peer, Channel::Stream, std::string(100, 's'));
        Pass(30);
        const AllocationCount count;
        counted.Update();
        allocations += frame >= 300 ? count.SoFar() : 0;
    }
    EXPECT_GT(listener.count, 1100);
    EXPECT_EQ(allocations, 0u);
}

TEST_F(ConnectionTest, ALateAttemptDoesNotOustTheStreamThatWon)
{
    Connect();
    for (int i = 0; i < 2; ++i)
        client.SwitchNetwork(), Pass();
    EXPECT_EQ(TakeEvents(), "lost retrying back udp lost retrying back udp ");

    FramedStream late{TcpSocket(Address())};
    // This stream claims the id of the live connection. The server has to end it and keep the
    // client's own stream, which therefore reports nothing.
    late.Send({PacketType::Hello, wire::Encode(wire::Hello{57, 1, server->ConnectionId(peer), 1, 0})});
    for (int frame = 0; frame < 10; ++frame)
        Pass(10), late.Poll();
    EXPECT_TRUE(late.IsEnded());
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(ConnectionTest, GivesUpAfterItsIntervalsOrWhenTheServerHasForgottenIt)
{
    Connect();
    server.reset();
    // The waits of 0, 500 and 1000 ms put the last attempt at about 1500 ms, so the client gives
    // up only after that.
    Pass(1500);
    EXPECT_EQ(TakeEvents(), "lost retrying ");
    Pass(200);
    EXPECT_EQ(TakeEvents(), "gave-up end:5 ");

    Listen({});
    Connect();
    // Breaking the stream first hides the close from the client, which learns of it only when its
    // attempt to return is refused.
    server->BreakStream(peer);
    server->Close(peer);
    Pass();
    EXPECT_EQ(TakeEvents(), "lost retrying gave-up end:4 ");

    // Without intervals only a change of network is worth one attempt.
    client.settings.reconnectIntervals.clear();
    Connect();
    client.SwitchNetwork();
    Pass();
    server->BreakStream(peer);
    Pass();
    EXPECT_EQ(TakeEvents(), "lost retrying back udp lost retrying gave-up end:5 ");
}

TEST_F(ConnectionTest, AStallOfTheClientIsNotTheNetworksFault)
{
    Listen({.silenceMs = 60'000, .faults = {.roundTripMs = 100}});
    client.Connect({Address()}, 5000);
    for (int frame = 0; frame < 30; ++frame)
    {
        // A frame of 6 seconds exceeds the connect limit of 5000 ms, yet the client must take it
        // neither for silence nor for the round trip, which is 100 ms on this link. The server's
        // silence limit of 60 seconds keeps it from ending the connection itself.
        clock.Advance(6000);
        server->Update();
        client.Update();
    }
    EXPECT_EQ(TakeEvents(), "up udp ");
    EXPECT_LE(client.RoundTripOf(Connection::Route::Stream).Smoothed(), 1000);
}

TEST_F(ConnectionTest, EitherSideClosesBehindItsLastMessage)
{
    Connect();
    Faults() = Train;
    server->Send(peer, Channel::Stream, "last");
    server->Close(peer);
    Pass(3000);
    EXPECT_THAT(atClient, ElementsAre("last"));
    EXPECT_EQ(TakeEvents(), "end:2 ");

    Connect();
    client.Send(Channel::Stream, "last");
    client.Close();
    // Closing again must add no second event.
    client.Close();
    Pass();
    EXPECT_THAT(atServer, ElementsAre("last"));
    EXPECT_EQ(TakeEvents(), "end:1 ");
    EXPECT_THAT(server->Peers(), IsEmpty());
}

TEST_F(ConnectionTest, AHandlerMayConnectAnewAndHearsNoMoreOfTheOldConnection)
{
    // Replaces the connection from within its own callback. "second" may have arrived by then and
    // must still be dropped with the old connection.
    onMessage = [&]
    {
        client.Update();
        client.Close();
        client.Connect({Address()}, 5000);
    };
    for (const Channel channel : {Channel::Stream, Channel::Kcp})
    {
        Connect();
        server->Send(peer, channel, "first");
        server->Send(peer, channel, "second");
        Pass();
        EXPECT_THAT(std::exchange(atClient, {}), ElementsAre("first"));
        EXPECT_EQ(TakeEvents(), "end:1 up udp ");
    }
}

TEST_F(ConnectionTest, DatagramsCountOnlyFromThePeerWithTheConnectionsId)
{
    // This test is the server, so that it knows the client's UDP address.
    server.reset();
    // A short-lived server finds a port, which is then bound here for both TCP and UDP, because
    // the client sends its datagrams to the port number of its stream.
    const int port = WireServer().Port();
    TcpListener listener({"127.0.0.1", port});
    UdpSocket own = UdpSocket::Bind({"127.0.0.1", port}), stranger = UdpSocket::Bind({"127.0.0.1", 0});
    client.Connect({{"127.0.0.1", port}}, 5000);
    Pass();
    TcpSocket stream = listener.Accept().value();
    // The conversation number is the low half of the id, here 9.
    constexpr uint64_t Id = 0x5'0000'0009;
    stream.Write(Frame(PacketType::Welcome, wire::Encode(wire::Welcome{Id, "", "", ""})));
    Pass();
    char buffer[100];
    HostAddress address;
    ASSERT_TRUE(own.Receive(buffer, &address));

    // Each datagram before the last breaks one rule: sender, id, conversation, length, or window,
    // where 256 is the first number beyond 0 to 255. The valid one reuses number 0, which must
    // still be free.
    stranger.SendTo(address, Datagram(Id, Segment(9, 81, 0, 0, 0, 0, "from a stranger")));
    own.SendTo(address, Datagram(9, Segment(9, 81, 0, 0, 0, 0, "another id")));
    own.SendTo(address, Datagram(Id, Segment(8, 81, 0, 0, 0, 0, "another conversation")));
    own.SendTo(address, Datagram(Id, Segment(9, 81, 0, 0, 0, 0, "too long") + std::string(1500, 0)));
    own.SendTo(address, Datagram(Id, Segment(9, 81, 0, 0, 256, 0, "beyond the window")));
    // With its header this is KCP's usual segment, though longer than the client's own.
    const std::string whole(1376, 'x');
    own.SendTo(address, Datagram(Id, Segment(9, 81, 0, 0, 0, 0, whole)));
    Pass();
    EXPECT_THAT(atClient, ElementsAre(whole));
}

TEST(Kcp, HeedsTheOthersWindowAndWaitsEverLonger)
{
    Kcp kcp(9);
    // Written by hand because Segment() always announces 256. Command 84 tells the window, here 3
    // segments.
    std::string tellWindow;
    wire::Writer{tellWindow}(uint32_t(9), uint8_t(84), uint8_t(0), uint16_t(3), uint32_t(0), uint32_t(0), uint32_t(0),
                             uint32_t(0));
    kcp.Input(tellWindow, 0);
    for (int i = 0; i < 10; ++i)
        kcp.Send(std::string(1000, 'x')); // one to a datagram

    std::vector<int64_t> times;
    for (int64_t now = 0; now < 10'000; now += 10)
        kcp.Flush(now, Kcp::Carrier::Reliable, [&](std::string_view) { times.push_back(now); });
    // Only three of the ten go out, as none is acknowledged. The wait grows by half each time up
    // to 2000 ms: 200, 300, 450, then 675, which the 10 ms steps round up to 680.
    EXPECT_THAT(times, ElementsAre(0, 0, 0, 200, 200, 200, 500, 500, 500, 950, 950, 950, 1630, 1630, 1630, 2650, 2650,
                                   2650, 4170, 4170, 4170, 6170, 6170, 6170, 8170, 8170, 8170));
}

TEST_F(ConnectionTest, AServerThatBreaksTheProtocolEndsTheConnection)
{
    const auto endlessMessage = [&]
    {
        std::string bytes;
        // Each segment says that one more follows, so the message never completes, and 70 × 1000
        // bytes exceed the limit of 64 KiB.
        for (uint32_t number = 0; number < 70; ++number)
            bytes += Frame(PacketType::Segments,
                           Segment(server->ConnectionId(peer), 81, 1, 0, number, 0, std::string(1000, 'x')));
        return bytes;
    };
    const auto longSegment = [&] {
        return Frame(PacketType::Segments, Segment(server->ConnectionId(peer), 81, 0, 0, 0, 0, std::string(2000, 'x')));
    };
    // These are functions because some segments need the id of a connection that is made only in
    // the loop. The second text states its length, since it would otherwise end at its first zero
    // byte.
    const std::function<std::string()> cases[] = {[] { return std::string("\xFF\xFF\xFF\xFF"); },
                                                  [] { return std::string("\1\0\x40\0\4", 5); },
                                                  [] { return Frame(PacketType{99}, ""); },
                                                  [] { return Frame(PacketType::Welcome, std::string(11, 1)); },
                                                  endlessMessage,
                                                  longSegment};
    for (const auto& bytes : cases)
    {
        Connect();
        server->SendRawStream(peer, bytes());
        Pass();
        // No retrying comes first: a broken protocol is final. The loop variable must stay a
        // reference for the subtraction to give the case's index.
        EXPECT_EQ(TakeEvents(), "end:0 ") << "case " << &bytes - cases;
    }
    EXPECT_THAT(atClient, IsEmpty());
}

TEST_F(ConnectionTest, SurvivesRandomCutAndHugePacketsOnBothSides)
{
    std::mt19937 random(7);
    const auto noise = [&](size_t size)
    {
        std::string bytes(size, 0);
        std::ranges::generate(bytes, [&] { return static_cast<char>(random()); });
        return bytes;
    };
    // Mostly near the truth, since pure noise ends at the first check.
    const auto number = [&]() -> uint32_t {
        // Three in four are 0 to 19, one in eight is arbitrary, and one in eight is a small
        // negative that wraps: -5 becomes 4294967291.
        return random() % 4 ? random() % 20 : random() % 2 ? random() : -(random() % 20);
    };
    const auto packet = [&](uint64_t id, bool isDatagram)
    {
        std::string body;
        const auto type = random() % 3 ? PacketType::Segments : PacketType(random() % 9);
        // Builds one to four segments, with commands from 80 to 85 to reach past both ends of the
        // valid 81 to 84.
        if (type == PacketType::Segments)
            for (int count = random() % 4; count >= 0; --count)
                body += Segment(id, 80 + random() % 6, random() % 4 ? 0 : random(), number(), number(), number(),
                                noise(random() % 200));
        else
            body = noise(random() % 30);
        std::string bytes;
        isDatagram ? wire::AppendDatagram(bytes, id, {type, body}) : wire::AppendFrame(bytes, {type, body});
        // Of 40 packets about 32 stay as they are, one grows by 60,000 bytes, two are cut short
        // and five get one byte overwritten.
        const int damage = random() % 40;
        if (damage == 0)
            bytes += std::string(60'000, 'x');
        else if (damage < 3)
            bytes.resize(random() % bytes.size());
        else if (damage < 8)
            bytes[random() % bytes.size()] = static_cast<char>(random());
        return bytes;
    };

    UdpSocket rogueUdp = UdpSocket::Connect(Address());
    for (int round = 0; round < 150; ++round)
    {
        FramedStream rogue{TcpSocket(Address())};
        rogue.SendFramed(round % 5 ? Frame(PacketType::Hello, wire::Encode(wire::Hello{57})) : noise(round));
        for (int frame = 0; frame < 3; ++frame)
            Pass(10), rogue.Poll();
        // Noted before Connect(), whose new peer overwrites the field.
        const uint64_t rogueId = server->ConnectionId(peer);
        const int roguePeer = peer;
        Connect();
        const uint64_t id = server->ConnectionId(peer);
        for (int frame = 0; frame < 10; ++frame)
        {
            client.Send(Channel::Kcp, "in flight");
            server->Send(roguePeer, Channel::Kcp, "in flight");
            for (int i = 0; i < 10; ++i)
            {
                server->SendRawDatagram(peer, packet(id, true));
                rogueUdp.Send(packet(rogueId, true));
            }
            // Nonsense on the stream soon ends the connection, so the datagrams get a start.
            for (int i = 0; i < 3 && frame >= 7; ++i)
            {
                server->SendRawStream(peer, packet(id, false));
                rogue.SendFramed(packet(rogueId, false));
            }
            Pass(10);
        }
    }
    EXPECT_GT(atClient.size(), 100u) << "the packets must get as far as the reassembly";

    Connect();
    atClient.clear();
    Talk(Channel::Kcp, 300);
    EXPECT_EQ(atClient, toClient);
}

TEST_F(ConnectionTest, APacketThatStopsHalfwayIsALostStream)
{
    Connect();
    server->SendRawStream(peer, Frame(PacketType::Message, std::string(9000, 'x')).substr(0, 100));
    Pass();
    server->BreakStream(peer);
    // Sent before the client is back. The 100 bytes of the unfinished packet must not end up in
    // front of what the new stream brings.
    server->Send(peer, Channel::Stream, "whole");
    Pass();
    EXPECT_THAT(atClient, ElementsAre("whole"));
}

TEST(CommandDelay, StaysNearOneRoundTripAtTenPercentLossAndRecoversFromABadSpell)
{
    FrameRelay relay(Channel::Kcp);
    relay.Faults() = Train;
    for (const int framesPerCommand : {2, 15})
    {
        const FrameRelay::Delays delays = relay.Play(40'000, framesPerCommand);
        // With a round trip of 150 ms the median must stay below 225 ms and the 99th percentile
        // below 750 ms.
        EXPECT_LT(delays.Percentile(50), 1.5 * Train.roundTripMs);
        EXPECT_LT(delays.Percentile(99), 5 * Train.roundTripMs);
    }

    const int before = relay.Play(5000, 2).Percentile(50);
    for (const LinkFaults spell :
         {LinkFaults{.roundTripMs = 900, .jitterMs = 500, .loss = 0.5}, LinkFaults{.isCut = true}})
    {
        relay.Faults() = spell;
        relay.Play(10'000, 2);
        relay.Faults() = Train;
        // These 5 seconds are time to recover and are not measured.
        relay.Play(5000, 2);
        EXPECT_NEAR(relay.Play(3000, 2).Percentile(50), before, 20);
    }
}

TEST(ResolveHost, AsksForNoIpv6AddressesThatItMustNotGive)
{
    UdpSocket nameServer = UdpSocket::Bind({"127.0.0.1", 0});
    BackgroundResult<bool> isUnknown(
        [port = static_cast<uint16_t>(nameServer.Port())]
        {
            // The system's resolver keeps its settings for each thread.
            __nss_configure_lookup("hosts", "files dns");
            res_init();
            _res.nscount = 1;
            _res.nsaddr_list[0] = {AF_INET, htons(port), {htonl(INADDR_LOOPBACK)}, {}};
            // The final dot makes the name complete, so the resolver tries no search domains and
            // asks no further questions for them.
            return ResolveHost({"game.test.", 1}, false).empty();
        });

    std::string askedTypes;
    const auto answer = [&]
    {
        char buffer[512];
        HostAddress client;
        if (const auto question = nameServer.Receive(buffer, &client))
        {
            // The header takes 12 bytes and the name 1 + 4 + 1 + 4 + 1 = 11, so the two bytes of
            // the type stand at 23 and 24.
            askedTypes += buffer[24];               // after the name: 1 for IPv4, 28 for IPv6
            buffer[2] = '\x81', buffer[3] = '\x83'; // makes it the answer that there is no such name
            nameServer.SendTo(client, *question);
        }
        return isUnknown.Take().has_value();
    };
    EXPECT_TRUE(RunFramesUntil(answer));
    EXPECT_EQ(askedTypes, "\1");
}

TEST(RouteTrace, ListsTheHopsOrSaysWhyNot)
{
    const auto trace = [](const char* host)
    {
        std::optional<std::string> route;
        auto result = TraceRoute(host);
        RunFramesUntil([&] { return (route = result.Take()).has_value(); });
        return route.value_or("");
    };
    // Tracing may not be permitted where the test runs, so a stated refusal counts as well.
    EXPECT_THAT(trace("127.0.0.1"), testing::MatchesRegex("1 127.0.0.1 [0-9]+ms\n|Cannot trace 127.0.0.1: .+"));
    EXPECT_EQ(trace("::1"), "Cannot trace ::1: the host is unknown");
}

} // namespace
} // namespace brigade
