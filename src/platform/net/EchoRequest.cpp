/*
 * Sends one ICMP echo from a detached thread and leaves the result in an Outcome that the thread
 * and the request share. The thread stores either the round trip or an error and sets isDone last,
 * so an owner that sees isDone may read the other fields. A failure to look up or send travels as
 * an exception, while a missing reply is just an empty result.
 */
#include "platform/net/EchoRequest.h"

#include <netdb.h>
#include <netinet/ip_icmp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <system_error>
#include <thread>

namespace brigade
{

namespace
{

/// Blocks until the reply or the timeout. Throws when nothing could be sent.
std::optional<int> ExchangeEcho(const std::string& host, int timeoutMs)
{
    addrinfo wanted{};
    wanted.ai_family = AF_INET;
    addrinfo* found = nullptr;
    if (const int code = getaddrinfo(host.c_str(), nullptr, &wanted, &found))
        throw std::runtime_error(gai_strerror(code));
    const std::unique_ptr<addrinfo, void (*)(addrinfo*)> address(found, freeaddrinfo);

    // A datagram socket needs no privilege; the kernel fills in the identifier and the checksum, and matches the reply.
    struct Socket
    {
        int handle = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, IPPROTO_ICMP);
        ~Socket()
        {
            if (handle >= 0)
                close(handle);
        }
    } const echo;

    icmphdr packet{};
    packet.type = ICMP_ECHO;
    const auto start = std::chrono::steady_clock::now();
    // A failed socket call and a failed sendto both leave their cause in errno, so one throw
    // serves for both.
    if (echo.handle < 0 || sendto(echo.handle, &packet, sizeof packet, 0, address->ai_addr, address->ai_addrlen) < 0)
        throw std::system_error(errno, std::generic_category());

    pollfd reply{echo.handle, POLLIN, 0};
    // The wait happens in poll; MSG_DONTWAIT keeps recv from blocking beyond the timeout.
    if (poll(&reply, 1, timeoutMs) <= 0 || recv(echo.handle, &packet, sizeof packet, MSG_DONTWAIT) <= 0 ||
        packet.type != ICMP_ECHOREPLY)
        return std::nullopt;
    // Integer division rounds down, so 12.9 ms gives 12.
    return static_cast<int>((std::chrono::steady_clock::now() - start) / std::chrono::milliseconds(1));
}

} // namespace

EchoRequest::EchoRequest(std::string host, int timeoutMs)
{
    std::thread(
        [outcome = mOutcome, host = std::move(host), timeoutMs]
        {
            // An exception that left the thread's function would end the whole process.
            try
            {
                outcome->roundTripMs = ExchangeEcho(host, timeoutMs);
            }
            catch (const std::exception& error)
            {
                outcome->error = "Cannot ping " + host + ": " + error.what();
            }
            outcome->isDone = true;
        })
        .detach();
}

} // namespace brigade
