/*
 * Runs a server for framed TCP streams and UDP datagrams whose traffic suffers simulated faults. A
 * Link is one accepted stream, and a Peer is the connection that can outlive it: Greet joins the
 * two, Lose parts them, and Resume attaches a new Link to the old Peer. Update reads streams, then
 * datagrams, checks the health of the peers and ends with Flush, which sends what is due.
 * Callbacks run inside Update and may close peers, so the code works on copies and looks peers up
 * again after raising them.
 */
#include "support/net/WireServer.h"

#include "core/Clock.h"
#include "platform/net/wire/Kcp.h"
#include "support/net/FaultyStream.h"

#include <map>
#include <stdexcept>
#include <utility>

namespace brigade
{

namespace
{

using wire::PacketType;

constexpr int HandshakeMs = 20'000;
constexpr size_t MaxKeptBytes = 64 << 20;

// Milliseconds of the same Clock that tests can drive by hand, so delays and deadlines here follow
// virtual time.
int64_t Now()
{
    return std::llround(Clock::RealTime() * 1000);
}

/// The TCP port, the UDP port of the same number, and the fast path's.
struct Ports
{
    // Must stay declared before udp: members are initialised in this order, and the first UDP
    // socket needs the port that the listener was given.
    TcpListener listener;
    UdpSocket udp[2];

    explicit Ports(const HostAddress& local)
        : listener(local), udp{UdpSocket::Bind({local.host, listener.Port()}), UdpSocket::Bind({local.host, 0})}
    {
    }

    static std::unique_ptr<Ports> Open(const HostAddress& local)
    {
        // A free TCP port may be taken for UDP.
        for (int triesLeft = local.port == 0 ? 20 : 0;; --triesLeft)
        {
            // With port 0 each try asks for a new free port, up to 21 times in all. A fixed port
            // would stay the same, so its first failure is thrown on.
            try
            {
                return std::make_unique<Ports>(local);
            }
            catch (const std::runtime_error&)
            {
                if (triesLeft == 0)
                    throw;
            }
        }
    }
};

struct UdpRoute
{
    int port; ///< an index into Ports::udp
    HostAddress client;

    bool operator==(const UdpRoute&) const = default;
};

/// Nothing is the stream.
using Route = std::optional<UdpRoute>;

// Shared by mLinks, which reads and flushes it, and by the peer it belongs to. The two references
// are dropped at different times when a stream breaks.
struct Link
{
    FaultyStream stream;
    int64_t deadline;            ///< for one without a peer
    WireServer::PeerId peer = 0; ///< 0 before the handshake, and once it is given up
    bool isGivenUp = false;      ///< only its last packets still leave
    bool isReset = false;
};

struct Peer
{
    WireServer::PeerId id;
    uint64_t connectionId;
    // The same object as the stream's, so a change made through Faults reaches datagrams and
    // stream alike, and a resumed stream takes it over.
    std::shared_ptr<LinkFaults> faults;
    Kcp kcp{static_cast<uint32_t>(connectionId)};
    std::shared_ptr<Link> link = {}; ///< null while it is lost
    // The number of the latest resumption that was accepted; Resume demands a higher one.
    uint32_t attempt = 0;
    int64_t heardAt = 0;
    Route route = {};
    Route lastUdpRoute = {};
    bool isOverloaded = false;

    /// The stream's messages that the client has not confirmed, numbered from firstKept on.
    std::deque<std::string> kept = {};
    uint32_t firstKept = 0;
    size_t keptBytes = 0;

    /// False for a count that the client cannot have.
    bool Confirm(uint32_t received)
    {
        // The unsigned difference catches both directions. With firstKept 5 and three messages
        // kept, 7 drops two of them, 9 gives 4 and is refused, and 4 wraps to a huge number and is
        // refused too.
        if (received - firstKept > kept.size())
            return false;
        for (; firstKept != received; ++firstKept, kept.pop_front())
            keptBytes -= kept.front().size();
        return true;
    }
};

struct DelayedDatagram
{
    WireServer::PeerId peer;
    UdpRoute route;
    PacketType type;
    std::string body;
};

using DatagramQueue = std::multimap<int64_t, DelayedDatagram>;

template <class... Arguments>
void Raise(const std::function<void(Arguments...)>& callback, std::type_identity_t<Arguments>... arguments)
{
    // The copy keeps the function alive if the callback replaces or clears the member it was
    // called through.
    if (const auto copy = callback)
        copy(arguments...);
}

} // namespace

class WireServer::Host
{
public:
    Host(WireServer& server, Settings settings)
        : ports(Ports::Open({settings.address, settings.port})), mServer(server), mSettings(std::move(settings)),
          mDice(mSettings.seed)
    {
    }

    void Update()
    {
        Accept();
        // Iterates over a copy, because a callback may call BreakStream, which erases from mLinks.
        // The peers below are copied for the same reason, and Find skips those closed in the
        // meantime.
        for (const auto& link : std::vector(mLinks))
            ReadLink(link);
        ReadDatagrams();
        for (const auto& [id, peer] : std::map(peers))
            if (Find(id))
                CheckHealth(*peer);
        Flush();
    }

    void Flush()
    {
        const int64_t now = Now();
        // Segments are queued before the due datagrams are taken, so those without delay leave in
        // this same call. Peers without a stream are passed over, even if they still have a UDP
        // route.
        for (const auto& entry : peers)
            if (Peer& peer = *entry.second; peer.link)
                peer.kcp.Flush(now, peer.route ? Kcp::Carrier::Lossy : Kcp::Carrier::Reliable,
                               [&](std::string_view segments) {
                                   SendPacket(peer, peer.route, {PacketType::Segments, segments});
                               });

        while (const auto datagram = TakeDue(mOutgoing))
            if (const auto peer = Find(datagram->peer))
            {
                std::string bytes;
                wire::AppendDatagram(bytes, peer->connectionId, {datagram->type, datagram->body});
                ports->udp[datagram->route.port].SendTo(datagram->route.client, bytes);
            }

        for (const auto& link : mLinks)
            link->stream.Flush(now);
        // A link with a peer stays. One that was given up stays until its last packets are
        // written, the client has hung up or the deadline passes; one that never sent a Hello has
        // just the deadline.
        std::erase_if(mLinks,
                      [now](const auto& link)
                      {
                          const bool isDone =
                              link->isGivenUp && (link->stream.IsFlushed() || link->stream.socket.IsEnded());
                          return link->peer == 0 && (isDone || now >= link->deadline);
                      });
    }

    void Send(Peer& peer, Channel channel, std::string_view message)
    {
        if (channel == Channel::Kcp)
        {
            // Overload is merely noted here; CheckHealth expels the peer in the next Update, so a
            // sender never loses the peer in the middle of a call.
            peer.isOverloaded |= !peer.kcp.Send(message);
            return;
        }
        // Kept even while the peer has no link. SendPacket then drops its own copy, and Attach
        // sends the kept one once the client is back.
        peer.kept.emplace_back(message);
        peer.keptBytes += message.size();
        peer.isOverloaded |= peer.keptBytes > MaxKeptBytes;
        SendPacket(peer, {}, {PacketType::Message, message});
    }

    void Close(Peer& peer, FiniReason reason)
    {
        if (peer.link)
            Refuse(*std::exchange(peer.link, nullptr), reason);
        // The key is copied because erasing may destroy the peer that holds it. Callers that still
        // use the peer afterwards must own a shared pointer to it.
        peers.erase(PeerId(peer.id));
    }

    /// The peer learns of it as of any other broken stream, in the next Update.
    void BreakStream(Peer& peer)
    {
        if (peer.link)
        {
            // Off mLinks the stream is no longer read or flushed, while the peer still holds it.
            // CheckHealth finds the mark and calls Lose.
            peer.link->isReset = true;
            std::erase(mLinks, peer.link);
        }
    }

    std::shared_ptr<Peer> Find(PeerId id) const
    {
        const auto found = peers.find(id);
        return found == peers.end() ? nullptr : found->second;
    }

    const std::unique_ptr<Ports> ports;
    std::map<PeerId, std::shared_ptr<Peer>> peers;
    LinkFaults faultsOfNobody;

private:
    std::shared_ptr<Peer> FindConnection(uint64_t connectionId) const
    {
        for (const auto& [id, peer] : peers)
            if (peer->connectionId == connectionId)
                return peer;
        return nullptr;
    }

    void Accept()
    {
        while (auto socket = ports->listener.Accept())
            if (mLinks.size() < 2 * mSettings.maxPeers + 16)
                mLinks.emplace_back(new Link{{std::move(*socket), mSettings.faults, mDice}, Now() + HandshakeMs});
    }

    void ReadLink(const std::shared_ptr<Link>& link)
    {
        link->stream.Poll(Now(),
                          [this](uint64_t connectionId)
                          {
                              const auto peer = FindConnection(connectionId);
                              return peer ? peer->faults : nullptr;
                          });
        while (const auto packet = link->stream.Next(Now()))
        {
            // Packets of a dead link are still taken out, since the stream does not report its end
            // before its incoming queue is empty.
            if (link->isGivenUp || link->isReset)
                continue;
            // Looked up for each packet, because the one before may have greeted, resumed or
            // closed the peer.
            if (const auto peer = Find(link->peer))
                Handle(*peer, {}, {packet->type, packet->body});
            else
                Greet(link, {packet->type, packet->body});
        }

        if (!link->stream.IsEnded(Now()))
            return;
        // An orderly or broken end leaves the peer waiting for a resumption, but bytes that cannot
        // be framed end it for good.
        const auto peer = Find(link->peer);
        if (!peer)
            GiveUp(*link);
        else if (link->stream.socket.IsMalformed())
            Expel(*peer);
        else
            Lose(*peer);
    }

    void Greet(const std::shared_ptr<Link>& link, wire::Packet packet)
    {
        const auto hello = packet.type == PacketType::Hello ? wire::Decode<wire::Hello>(packet.body) : std::nullopt;
        // A stranger to the protocol gets no Bye, whereas the refusals further down tell the
        // client a reason.
        if (!hello || hello->magicNumber != static_cast<uint32_t>(mSettings.magicNumber) ||
            hello->version != wire::Version)
            return GiveUp(*link);
        if (hello->connectionId != 0)
            return Resume(link, *hello);
        if (peers.size() >= mSettings.maxPeers)
            return Refuse(*link, FiniReason::ServerFull);

        std::random_device entropy;
        // The lowest bit is set so that the id is never 0, which in a Hello asks for a new
        // connection.
        const uint64_t connectionId = (uint64_t(entropy()) << 32 | entropy()) | 1;
        const std::shared_ptr<Peer> peer(new Peer{++mLastPeer, connectionId, link->stream.faults});
        peers[peer->id] = peer;
        Attach(*peer, link);
        // Raised last, when the peer can be found and has its link, so the callback may already
        // send to it.
        Raise(mServer.OnConnect, peer->id);
    }

    void Resume(const std::shared_ptr<Link>& link, const wire::Hello& hello)
    {
        const auto peer = FindConnection(hello.connectionId);
        // After attempt 2 was accepted, a Hello with 1 or 2 is a latecomer and must not displace
        // the newer stream; 3 goes on.
        if (peer && hello.attempt <= peer->attempt)
            return GiveUp(*link);
        // The client may be the first to know that the old stream is dead.
        if (peer && peer->link)
            Lose(*peer);
        // Lose raises OnLost, whose callback may have closed the peer, hence the second look.
        // Confirm runs before Attach, so that only messages the client lacks are sent again.
        if (!peer || !Find(peer->id) || !peer->Confirm(hello.received))
            return Refuse(*link, FiniReason::FlowNotExist);

        peer->attempt = hello.attempt;
        Attach(*peer, link);
        Raise(mServer.OnResume, peer->id);
    }

    void Attach(Peer& peer, const std::shared_ptr<Link>& link)
    {
        link->peer = peer.id;
        peer.link = link;
        peer.heardAt = Now();
        // Back to the stream until a ping or segments show another route: the old address may no
        // longer reach the client.
        peer.route.reset();
        peer.kcp.ResendAll();
        // The kept messages enter the new stream in their old order, ahead of the Welcome and of
        // whatever is sent from now on.
        for (const std::string& message : peer.kept)
            SendPacket(peer, {}, {PacketType::Message, message});
        const wire::Welcome welcome{peer.connectionId, link->stream.socket.Remote().host, mSettings.region,
                                    mSettings.provider};
        SendPacket(peer, {}, {PacketType::Welcome, wire::Encode(welcome)});
    }

    void ReadDatagrams()
    {
        char buffer[wire::MaxAcceptedDatagram + 1];
        for (UdpRoute route : {UdpRoute{0, {}}, UdpRoute{1, {}}})
            for (int budget = 4096; budget > 0; --budget)
            {
                const auto bytes = ports->udp[route.port].Receive(buffer, &route.client);
                if (!bytes)
                    break;
                const auto datagram = wire::DecodeDatagram(*bytes);
                if (const auto peer = datagram ? FindConnection(datagram->connectionId) : nullptr)
                    Delay(mIncoming, *peer, route, datagram->packet);
            }

        // The peer is looked up when the datagram falls due, not when it came. If it was closed or
        // lost its stream in between, the datagram is dropped.
        while (const auto datagram = TakeDue(mIncoming))
            if (const auto peer = Find(datagram->peer); peer && peer->link)
                Handle(*peer, datagram->route, {datagram->type, datagram->body});
    }

    void Handle(Peer& peer, const Route& route, wire::Packet packet)
    {
        // A packet of whatever type and route counts as a sign of life.
        peer.heardAt = Now();
        if (route)
            peer.lastUdpRoute = route;

        // Pings and segments may come either way. Other types count on the stream alone, where an
        // unexpected one ends the connection; as datagrams they are ignored.
        if (packet.type == PacketType::Ping)
            HandlePing(peer, route, packet.body);
        else if (packet.type == PacketType::Segments)
            HandleSegments(peer, route, packet.body);
        else if (route)
            return;
        else if (packet.type != PacketType::Message)
            Expel(peer); // a Bye, or nonsense
        else if (!packet.body.empty())
            Deliver(peer, packet.body, Channel::Stream);
    }

    void HandlePing(Peer& peer, const Route& route, std::string_view body)
    {
        const auto ping = wire::Decode<wire::Ping>(body);
        if (!ping)
            return;
        // A count out of range changes nothing here, unlike in Resume, where it refuses the
        // client.
        peer.Confirm(ping->received);
        if (ping->carriesKcp)
            Follow(peer, route);
        // The answer takes the route of the ping, even if KCP stays on another, so a client can
        // probe a route before moving to it.
        SendPacket(peer, route, {PacketType::Pong, wire::Encode(*ping)});
    }

    void HandleSegments(Peer& peer, const Route& route, std::string_view segments)
    {
        Follow(peer, route);
        peer.kcp.Input(segments, Now());
        // OnMessage may close the peer, so Find is asked before each Receive. The caller's shared
        // pointer keeps the object itself alive.
        while (const auto message = Find(peer.id) ? peer.kcp.Receive() : std::nullopt)
            Deliver(peer, *message, Channel::Kcp);
    }

    /// Drops what comes after the one that has overloaded the connection, which the Update then ends: each may ask for
    /// megabytes.
    void Deliver(const Peer& peer, std::string_view message, Channel channel)
    {
        if (!peer.isOverloaded)
            Raise(mServer.OnMessage, peer.id, message, channel);
    }

    static void Follow(Peer& peer, const Route& route)
    {
        // Routes are equal if socket and client address match, so a client that turns up at a new
        // address also sets off a resend. Staying on the stream, empty against empty, does not.
        if (std::exchange(peer.route, route) != route)
            peer.kcp.ResendAll();
    }

    void CheckHealth(Peer& peer)
    {
        // Losing the link does not reset heardAt. With silenceMs 1000 and resumeMs 5000, a silent
        // peer loses its link after one second and is expelled after five, not six.
        const int64_t silence = Now() - peer.heardAt;
        if (peer.isOverloaded || peer.kcp.IsBroken() || (!peer.link && silence > mSettings.resumeMs))
            Expel(peer);
        else if (peer.link && (peer.link->isReset || silence > mSettings.silenceMs))
            Lose(peer);
    }

    void Lose(Peer& peer)
    {
        // The peer must have a link, which each caller has made sure of. It stays in peers with
        // its kept messages, ready for Resume.
        GiveUp(*std::exchange(peer.link, nullptr));
        Raise(mServer.OnLost, peer.id);
    }

    void Expel(Peer& peer)
    {
        // Closed first, so that the callback no longer finds the peer. WireServer::Close does not
        // come through here and thus raises no OnClose.
        Close(peer, FiniReason::ServerClose);
        Raise(mServer.OnClose, peer.id);
    }

    void Refuse(Link& link, FiniReason reason)
    {
        // Queued before the link is given up; Flush then keeps the link until the Bye is out or
        // the deadline passes.
        link.stream.Send({PacketType::Bye, wire::Encode(wire::Bye{static_cast<uint8_t>(reason)})}, Now());
        GiveUp(link);
    }

    static void GiveUp(Link& link)
    {
        link.peer = 0;
        // Only the first call sets the deadline. ReadLink may call again when the stream ends, and
        // that must not prolong it.
        if (!std::exchange(link.isGivenUp, true))
            link.deadline = Now() + HandshakeMs;
    }

    void SendPacket(Peer& peer, const Route& route, wire::Packet packet)
    {
        // No route means the stream. Without a link the packet is dropped, which is harmless for
        // messages, as kept still holds them.
        if (route)
            Delay(mOutgoing, peer, *route, packet);
        else if (peer.link)
            peer.link->stream.Send(packet, Now());
    }

    void Delay(DatagramQueue& queue, const Peer& peer, const UdpRoute& route, wire::Packet packet)
    {
        // No delay means a lost datagram, two mean a duplicate. The fast path takes half the time:
        // a delay of 40 stays 40 on port 0 and becomes 20 on port 1.
        for (const int delay : mDice.DatagramDelays(*peer.faults))
            queue.emplace(Now() + (route.port == 0 ? delay : delay / 2),
                          DelayedDatagram{peer.id, route, packet.type, std::string(packet.body)});
    }

    static std::optional<DelayedDatagram> TakeDue(DatagramQueue& queue)
    {
        // The queue is sorted by due time, so a datagram with a short delay overtakes an earlier
        // one with a long delay.
        if (queue.empty() || queue.begin()->first > Now())
            return std::nullopt;
        return std::move(queue.extract(queue.begin()).mapped());
    }

    WireServer& mServer;
    const Settings mSettings;
    FaultDice mDice;
    // Raised before use, so ids start at 1 and 0 can stand for no peer.
    PeerId mLastPeer = 0;
    std::vector<std::shared_ptr<Link>> mLinks;
    DatagramQueue mIncoming;
    DatagramQueue mOutgoing;
};

WireServer::WireServer(Settings settings) : mHost(std::make_unique<Host>(*this, std::move(settings)))
{
}

WireServer::WireServer() : WireServer(Settings())
{
}

// Defined here because destroying the unique pointer needs the complete Host.
WireServer::~WireServer() = default;

int WireServer::Port() const
{
    return mHost->ports->listener.Port();
}

int WireServer::FastPort() const
{
    return mHost->ports->udp[1].Port();
}

void WireServer::Update()
{
    mHost->Update();
}

void WireServer::Flush()
{
    mHost->Flush();
}

void WireServer::Send(PeerId id, Channel channel, std::string_view message)
{
    // The size is checked before the peer, so a bad message throws even for an unknown id, while a
    // good one to an unknown id is ignored.
    if (message.empty() || message.size() > (channel == Channel::Kcp ? Kcp::MaxMessage : wire::MaxStreamBody))
        throw std::invalid_argument("A message of " + std::to_string(message.size()) +
                                    " bytes does not fit its channel");
    if (const auto peer = mHost->Find(id))
        mHost->Send(*peer, channel, message);
}

void WireServer::Close(PeerId id, FiniReason reason)
{
    if (const auto peer = mHost->Find(id))
        mHost->Close(*peer, reason);
}

std::vector<WireServer::PeerId> WireServer::Peers() const
{
    std::vector<PeerId> ids;
    for (const auto& [id, peer] : mHost->peers)
        ids.push_back(id);
    return ids;
}

int WireServer::SilentMs(PeerId id) const
{
    const auto peer = mHost->Find(id);
    // An unknown peer also gives 0, the same as one heard just now.
    return peer ? static_cast<int>(Now() - peer->heardAt) : 0;
}

bool WireServer::UsesUdp(PeerId id) const
{
    const auto peer = mHost->Find(id);
    // The link has to be asked for too: a lost peer keeps its old route until Attach clears it.
    return peer && peer->link && peer->route;
}

LinkFaults& WireServer::Faults(PeerId id)
{
    const auto peer = mHost->Find(id);
    // For an unknown id the caller gets a spare object, so that writing to it affects no traffic.
    return peer ? *peer->faults : mHost->faultsOfNobody;
}

void WireServer::BreakStream(PeerId id)
{
    if (const auto peer = mHost->Find(id))
        mHost->BreakStream(*peer);
}

void WireServer::SendRawDatagram(PeerId id, std::string_view datagram)
{
    // Goes straight to the socket, past the simulated faults. The last UDP route is used because
    // it survives a return to the stream.
    if (const auto peer = mHost->Find(id); peer && peer->lastUdpRoute)
        mHost->ports->udp[peer->lastUdpRoute->port].SendTo(peer->lastUdpRoute->client, datagram);
}

void WireServer::SendRawStream(PeerId id, std::string_view bytes)
{
    if (const auto peer = mHost->Find(id); peer && peer->link)
        peer->link->stream.socket.SendFramed(bytes);
}

uint64_t WireServer::ConnectionId(PeerId id) const
{
    const auto peer = mHost->Find(id);
    return peer ? peer->connectionId : 0;
}

} // namespace brigade
