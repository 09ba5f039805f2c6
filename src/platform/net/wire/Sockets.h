#pragma once

#include "platform/net/HostAddress.h"

#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

// Sockets that never block, and that keep Asio out of every other file. Their addresses are numeric.
namespace brigade
{

class TcpSocket
{
public:
    /// Begins to connect; a failure shows in IsEnded. Throws std::runtime_error when the system gives no socket.
    explicit TcpSocket(const HostAddress& remote);
    TcpSocket(TcpSocket&&) noexcept;
    ~TcpSocket();

    /// The number of bytes that were taken or read: 0 when nothing moves now.
    size_t Write(std::string_view bytes);
    size_t Read(std::span<char> buffer);

    /// The connect failed, or all that the other side ever sends has been read.
    bool IsEnded() const;

    const HostAddress& Remote() const;

private:
    friend class TcpListener;
    struct State;
    explicit TcpSocket(std::shared_ptr<State> state);

    std::shared_ptr<State> mState;
};

class TcpListener
{
public:
    /// Port 0 takes a free one. Throws std::runtime_error when it cannot listen.
    explicit TcpListener(const HostAddress& local);
    ~TcpListener();

    int Port() const;
    std::optional<TcpSocket> Accept();

private:
    struct State;
    std::unique_ptr<State> mState;
};

class UdpSocket
{
public:
    /// A socket that sends to `remote`, and that the system lets hear nobody else. Both throw std::runtime_error.
    static UdpSocket Connect(const HostAddress& remote);
    static UdpSocket Bind(const HostAddress& local);

    UdpSocket(UdpSocket&&) noexcept;
    ~UdpSocket();

    int Port() const;

    // A datagram that the system refuses is lost like any other.
    void Send(std::string_view datagram);
    void SendTo(const HostAddress& remote, std::string_view datagram);

    /// The next datagram, cut to the size of the buffer.
    std::optional<std::string_view> Receive(std::span<char> buffer, HostAddress* sender = nullptr);

private:
    struct State;
    UdpSocket();

    std::unique_ptr<State> mState;
};

bool IsNumericHost(const std::string& host);

/// The numeric addresses of a host; none when it is unknown. Blocks, unless the host is numeric.
std::vector<HostAddress> ResolveHost(const HostAddress& address, bool enableIpv6);

} // namespace brigade
