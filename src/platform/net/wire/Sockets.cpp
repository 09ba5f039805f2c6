/*
 * Wraps Asio's TCP and UDP sockets in calls that return at once, with 0 or an empty optional when
 * there is nothing to do. The sockets made on one thread share an io_context, which runs only
 * while a connecting TcpSocket is written to or read from. A connect therefore completes through
 * calls of Write or Read; IsEnded alone does not move it on. After that, the bytes pass directly
 * between the caller's buffers and the system. ResolveHost is the exception that may block, and it
 * turns names into the numeric addresses that the sockets need.
 */
#include "platform/net/wire/Sockets.h"

#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/ip/udp.hpp>

#include <fcntl.h>

namespace brigade
{

namespace
{

using asio::ip::tcp;
using asio::ip::udp;

/// Shared by the sockets of a thread, and ended with the last of them.
std::shared_ptr<asio::io_context> ThreadContext()
{
    // The thread itself holds only a weak pointer; each State holds a shared one, which keeps the
    // context alive.
    thread_local std::weak_ptr<asio::io_context> shared;
    auto context = shared.lock();
    if (!context)
        shared = context = std::make_shared<asio::io_context>(1);
    return context;
}

template <class Protocol>
typename Protocol::endpoint EndpointOf(const HostAddress& address)
{
    // Throws for a host that is not numeric. The cast keeps the low 16 bits, so the port has to be
    // in range already.
    return {asio::ip::make_address(address.host), static_cast<uint16_t>(address.port)};
}

template <class Endpoint>
HostAddress AddressOf(const Endpoint& endpoint)
{
    return {endpoint.address().to_string(), endpoint.port()};
}

template <class Socket>
void Configure(Socket& socket)
{
    socket.non_blocking(true);
    // A child process must not keep a connection alive.
    fcntl(socket.native_handle(), F_SETFD, FD_CLOEXEC);
}

} // namespace

struct TcpSocket::State
{
    // Declared before the socket, which is built from it and has to be destroyed first.
    std::shared_ptr<asio::io_context> context = ThreadContext();
    tcp::socket socket{*context};
    HostAddress remote;
    bool isConnecting = false;
    bool isEnded = false;

    void Prepare()
    {
        Configure(socket);
        asio::error_code ignored;
        // Small writes leave at once instead of being gathered. A connection works without this,
        // so a failure is ignored.
        socket.set_option(tcp::no_delay(true), ignored);
    }

    bool IsOpen()
    {
        if (isConnecting)
        {
            // A context that has run out of work stays stopped, and poll would then do nothing for
            // a later connect. The poll also runs handlers of the thread's other sockets.
            context->restart();
            context->poll();
        }
        return !isConnecting && !isEnded;
    }
};

TcpSocket::TcpSocket(const HostAddress& remote) : mState(std::make_shared<State>())
{
    const tcp::endpoint endpoint = EndpointOf<tcp>(remote);
    mState->remote = remote;
    mState->socket.open(endpoint.protocol());
    mState->Prepare();
    mState->isConnecting = true;
    // The handler runs from poll in IsOpen, never from within this call. Its pointer is weak
    // because a shared one would close a circle of State, context and handler; if the socket is
    // gone by then, lock gives null and nothing happens.
    mState->socket.async_connect(endpoint,
                                 [weak = std::weak_ptr(mState)](asio::error_code error)
                                 {
                                     if (const auto state = weak.lock())
                                     {
                                         state->isConnecting = false;
                                         state->isEnded = bool(error);
                                     }
                                 });
}

TcpSocket::TcpSocket(std::shared_ptr<State> state) : mState(std::move(state))
{
}

TcpSocket::TcpSocket(TcpSocket&&) noexcept = default;
TcpSocket::~TcpSocket() = default;

size_t TcpSocket::Write(std::string_view bytes)
{
    // An error shows in Read, behind the last bytes that the other side sent: they may say why it left.
    asio::error_code ignored;
    // The system may take only a part, so the caller has to keep the rest and offer it again.
    return mState->IsOpen() ? mState->socket.write_some(asio::buffer(bytes), ignored) : 0;
}

size_t TcpSocket::Read(std::span<char> buffer)
{
    if (!mState->IsOpen())
        return 0;
    asio::error_code error;
    const size_t count = mState->socket.read_some(asio::buffer(buffer.data(), buffer.size()), error);
    // Would-block and interrupted mean to try later; any other error, end of file included, is
    // final. If 10 bytes arrive before the other side closes, a Read with a large buffer returns
    // 10 and leaves this false, and the next returns 0 and sets it.
    mState->isEnded = error && error != asio::error::would_block && error != asio::error::interrupted;
    return count;
}

bool TcpSocket::IsEnded() const
{
    return mState->isEnded;
}

const HostAddress& TcpSocket::Remote() const
{
    return mState->remote;
}

struct TcpListener::State
{
    std::shared_ptr<asio::io_context> context = ThreadContext();
    tcp::acceptor acceptor{*context};
};

TcpListener::TcpListener(const HostAddress& local) : mState(std::make_unique<State>())
{
    // This constructor opens, binds and listens, and throws if one of these fails. Configure needs
    // the open handle, so it comes after.
    mState->acceptor = tcp::acceptor(*mState->context, EndpointOf<tcp>(local));
    Configure(mState->acceptor);
}

TcpListener::~TcpListener() = default;

int TcpListener::Port() const
{
    // Asked of the system, so that it is the real port even when 0 was requested.
    return mState->acceptor.local_endpoint().port();
}

std::optional<TcpSocket> TcpListener::Accept()
{
    asio::error_code error;
    tcp::endpoint remote;
    tcp::socket socket = mState->acceptor.accept(remote, error);
    // Nobody waiting is an error too, since the acceptor does not block.
    if (error)
        return std::nullopt;
    // Both flags keep their default of false: an accepted socket is connected from the start.
    const std::shared_ptr<TcpSocket::State> state(
        new TcpSocket::State{mState->context, std::move(socket), AddressOf(remote)});
    state->Prepare();
    return TcpSocket(state);
}

struct UdpSocket::State
{
    std::shared_ptr<asio::io_context> context = ThreadContext();
    udp::socket socket{*context};
};

UdpSocket::UdpSocket() : mState(std::make_unique<State>())
{
}

UdpSocket::UdpSocket(UdpSocket&&) noexcept = default;
UdpSocket::~UdpSocket() = default;

UdpSocket UdpSocket::Connect(const HostAddress& remote)
{
    UdpSocket result;
    // Opens the socket for the address's family and sets its peer. Nothing is sent, so success
    // does not show that anyone answers.
    result.mState->socket.connect(EndpointOf<udp>(remote));
    Configure(result.mState->socket);
    return result;
}

UdpSocket UdpSocket::Bind(const HostAddress& local)
{
    UdpSocket result;
    result.mState->socket = udp::socket(*result.mState->context, EndpointOf<udp>(local));
    Configure(result.mState->socket);
    return result;
}

int UdpSocket::Port() const
{
    return mState->socket.local_endpoint().port();
}

void UdpSocket::Send(std::string_view datagram)
{
    asio::error_code ignored;
    mState->socket.send(asio::buffer(datagram), 0, ignored);
}

void UdpSocket::SendTo(const HostAddress& remote, std::string_view datagram)
{
    asio::error_code ignored;
    // The error code covers the sending only; EndpointOf still throws for a host that is not
    // numeric.
    mState->socket.send_to(asio::buffer(datagram), EndpointOf<udp>(remote), 0, ignored);
}

std::optional<std::string_view> UdpSocket::Receive(std::span<char> buffer, HostAddress* sender)
{
    asio::error_code error;
    udp::endpoint remote;
    const size_t size = mState->socket.receive_from(asio::buffer(buffer.data(), buffer.size()), remote, 0, error);
    // An empty queue and a real error look the same to the caller.
    if (error)
        return std::nullopt;
    if (sender)
        *sender = AddressOf(remote);
    // The view points into the caller's buffer and lasts until that is used again. An empty
    // datagram gives an empty view, not nullopt.
    return std::string_view(buffer.data(), size);
}

bool IsNumericHost(const std::string& host)
{
    asio::error_code error;
    asio::ip::make_address(host, error);
    return !error;
}

std::vector<HostAddress> ResolveHost(const HostAddress& address, bool enableIpv6)
{
    std::vector<HostAddress> found;
    if (address.host.empty() || address.port < 1 || address.port > UINT16_MAX)
        return found;

    // Applies to numeric hosts as well: an IPv6 literal gives an empty list when IPv6 is off.
    const auto add = [&](const asio::ip::address& ip)
    {
        if (enableIpv6 || ip.is_v4())
            found.push_back({ip.to_string(), address.port});
    };
    if (IsNumericHost(address.host))
    {
        add(asio::ip::make_address(address.host));
        return found;
    }

    // Some routers never answer a question for IPv6 addresses, and the IPv4 ones would wait for that.
    asio::io_context context;
    tcp::resolver resolver(context);
    asio::error_code ignored;
    // The service "0" is only a placeholder; add puts in the port that the caller asked for.
    constexpr auto Flags = tcp::resolver::numeric_service;
    const auto entries = enableIpv6 ? resolver.resolve(address.host, "0", Flags, ignored)
                                    : resolver.resolve(tcp::v4(), address.host, "0", Flags, ignored);
    // A failed lookup leaves no entries, and so an empty list.
    for (const auto& entry : entries)
        add(entry.endpoint().address());
    return found;
}

} // namespace brigade
