#pragma once

#include "platform/net/FiniReason.h"
#include "platform/net/HostAddress.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// The connection of one session: a reliable stream and a KCP channel, reconnecting by itself, with its probes and
/// statistics. Its events are raised inside Update, but for the end that Close reports. Before Init and after Release
/// it does nothing and gives -1, 0, false or no text. Times are in milliseconds.
class ConnClient
{
public:
    using Text = std::optional<std::string>;

    /// A route with the caller's number; or an address with its latency, which is -1 without an answer.
    using ToolCallback = std::function<void(const std::string&, int)>;

    bool NativeLogEnable = false; ///< whether it writes info lines

    std::function<void()> OnConnectSuccess;
    std::function<void()> OnKcpConnectSuccess;
    std::function<void()> OnDisconnect;
    std::function<void()> OnReconnect;
    std::function<void()> OnReconnectSuccess;
    std::function<void()> OnConnectFailed;   ///< OnFini follows
    std::function<void()> OnReConnectFailed; ///< OnFini follows
    std::function<void(FiniReason)> OnFini;
    /// One envelope, valid during the call, and when it came in milliseconds since 1970.
    std::function<void(std::string_view packet, int64_t time)> OnReceive;
    ToolCallback OnTracerouteTool;
    ToolCallback OnPingTool;

    ConnClient() = default;
    ConnClient(const ConnClient&) = delete;
    ~ConnClient();

    /// `reconnectParam` holds the wait before each attempt to reconnect.
    void Init(const std::string& name, int magicNum, bool enableIpv6, std::span<const int> reconnectParam);

    /// Ends it for good; no event follows. It may be called from inside one.
    void Release();

    /// Polls the sockets and the probes.
    int Update();

    void AddIPAddr(const std::string& ip, int port);
    void ClearIPAddr();
    void SetFastUDPIPAddr(const std::string& ip, int port);

    /// Both are refused with -1 while it is connected or connecting. An attempt ends with OnConnectSuccess or OnFini.
    int AsyncConnect(const std::string& ip, int port) { return Connect({{ip, port}}); }
    int AsyncMultiIPConnect();

    void SwitchNetwork();

    /// Ends the connection or the attempt, if there is one, with FiniReason::Self.
    void Close();

    bool IsConnected() const;
    bool IsConnecting() const { return !IsConnected() && !IsFini(); }
    bool IsFini() const;

    /// Whether the KCP channel runs over UDP. It takes messages either way.
    bool IsKcpEnable() const;

    void SetKcpPingInterval(int ms);
    void SetTcpPingInterval(int ms);

    /// Both copy the envelope; 0 means accepted, a positive result is a Connection::SendResult.
    int SendTcpMsg(std::string_view packet);
    int SendKcpMsg(std::string_view packet);

    // Round trips: a "ping" is the latest, an SRTT is smoothed; 0 where there is none.
    int GetTcpPing() const;
    int GetTcpSRTT() const;
    int GetKcpPing() const;
    int GetKcpSRTT() const;
    int GetKcpJitter() const;
    int GetKcpResend() const;

    /// Of the route that a battle's commands take.
    int GetSRTT() const { return GetKcpSRTT(); }

    /// Smoothed, without and with the fast path.
    int GetInternetPing() const;
    int GetFastPing() const;
    bool IsEnableFastMode() const;
    bool IsFastModeInUse() const;

    /// Probes; 0 means started, 1 that too many are under way.
    int Traceroute(const std::string& ip, int clientSeq);
    int Ping(const std::string& ip, int clientSeq);

    // Network statistics: the round trip is sampled from when a sampling duration is set, and the end writes one line
    // to the log.
    void SetNetworkBIAppID(const std::string& appId);
    void SetNetworkBIGameUid(const std::string& gameUid);
    void SetNetworkBIBattleUid(const std::string& battleUid);
    void SetNetworkBINetwork(const std::string& network);
    void SetNetworkBISamplingDuration(int duration);
    void UploadTraceroute(const std::string& ip);
    void FinishNetworkBI();

    /// Starts the counters again from 0.
    void StartRecordNetworkTraffic();
    int GetUploadBytes() const;
    int GetDownloadBytes() const;
    int GetUploadPacketCount() const;
    int GetDownloadPacketCount() const;

    Text GetConnClientVersion() const;

    // As the server told them; empty before the first connection.
    Text GetClientIP() const;
    Text GetServerRegion() const;
    Text GetServerProvider() const;

private:
    struct State;

    int Connect(const std::vector<HostAddress>& addresses);

    /// Shared, since an event may release it; null while the client is not valid.
    std::shared_ptr<State> mState;
};

/// The enumerator's name, or the number of a reason without one.
std::string NameOf(FiniReason reason);

} // namespace brigade
