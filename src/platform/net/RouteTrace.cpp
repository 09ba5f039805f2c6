#include "platform/net/RouteTrace.h"

#include "platform/net/wire/Sockets.h"

#include <fmt/format.h>

#include <arpa/inet.h>
#include <linux/errqueue.h>
#include <netinet/ip_icmp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstring>
#include <system_error>

namespace brigade
{

namespace
{

constexpr int MaxHops = 30;
constexpr int MaxSilentHopsInARow = 5;
constexpr int HopTimeoutMs = 700;
constexpr int UnusedPort = 33434;

struct Hop
{
    std::string address;
    bool isLast;
};

/// Sends a datagram that expires after so many hops, and reads from the socket's error queue who complains. That needs
/// no privilege. Throws when the system refuses.
std::optional<Hop> ProbeHop(const sockaddr_in& target, int hops)
{
    struct Socket
    {
        int handle = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
        ~Socket()
        {
            if (handle >= 0)
                close(handle);
        }
    } const probe;

    const int on = 1;
    if (probe.handle < 0 || setsockopt(probe.handle, IPPROTO_IP, IP_RECVERR, &on, sizeof on) != 0 ||
        setsockopt(probe.handle, IPPROTO_IP, IP_TTL, &hops, sizeof hops) != 0 ||
        sendto(probe.handle, "", 1, 0, reinterpret_cast<const sockaddr*>(&target), sizeof target) < 0)
        throw std::system_error(errno, std::generic_category());

    pollfd complaint{probe.handle, POLLIN, 0};
    alignas(cmsghdr) char control[256];
    msghdr message{};
    message.msg_control = control;
    message.msg_controllen = sizeof control;
    if (poll(&complaint, 1, HopTimeoutMs) <= 0 || recvmsg(probe.handle, &message, MSG_ERRQUEUE | MSG_DONTWAIT) < 0)
        return std::nullopt;

    struct
    {
        sock_extended_err error;
        sockaddr_in sender;
    } report;
    const cmsghdr* const header = CMSG_FIRSTHDR(&message);
    if (!header || header->cmsg_type != IP_RECVERR || header->cmsg_len < CMSG_LEN(sizeof report))
        return std::nullopt;
    std::memcpy(&report, CMSG_DATA(header), sizeof report);
    char text[INET_ADDRSTRLEN];
    return Hop{inet_ntop(AF_INET, &report.sender.sin_addr, text, sizeof text),
               report.error.ee_type != ICMP_TIME_EXCEEDED};
}

std::string ListHops(const std::string& host)
{
    const std::vector<HostAddress> addresses = ResolveHost({host, UnusedPort}, false);
    if (addresses.empty())
        throw std::runtime_error("the host is unknown");
    sockaddr_in target{};
    target.sin_family = AF_INET;
    target.sin_port = htons(UnusedPort);
    inet_pton(AF_INET, addresses.front().host.c_str(), &target.sin_addr);

    std::string text;
    for (int hops = 1, silent = 0; hops <= MaxHops && silent < MaxSilentHopsInARow; ++hops)
    {
        const auto start = std::chrono::steady_clock::now();
        const std::optional<Hop> hop = ProbeHop(target, hops);
        const auto time = (std::chrono::steady_clock::now() - start) / std::chrono::milliseconds(1);
        text += hop ? fmt::format("{} {} {}ms\n", hops, hop->address, time) : fmt::format("{} *\n", hops);
        silent = hop ? 0 : silent + 1;
        if (hop && hop->isLast)
            break;
    }
    return text;
}

} // namespace

BackgroundResult<std::string> TraceRoute(std::string host)
{
    return BackgroundResult<std::string>(
        [host = std::move(host)]
        {
            try
            {
                return ListHops(host);
            }
            catch (const std::exception& error)
            {
                return "Cannot trace " + host + ": " + error.what();
            }
        });
}

} // namespace brigade
