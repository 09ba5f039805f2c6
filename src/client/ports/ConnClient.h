#pragma once

#include "core/Port.h"
#include "platform/net/FiniReason.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace brigade
{

/// The connection of one session: a reliable stream and a KCP channel, reconnecting by itself. Its callbacks run only
/// inside Update. This base class is the connection that is not valid: it does nothing, and gives the fallbacks.
class ConnClient
{
public:
    /// A route with the caller's number, or an address with its latency in milliseconds.
    using ToolCallback = std::function<void(const std::string&, int)>;

    bool NativeLogEnable = false; ///< whether it writes info lines

    std::function<void()> OnConnectSuccess;
    std::function<void()> OnReconnectSuccess;
    std::function<void(FiniReason)> OnFini;
    /// One envelope, valid during the call, and when it came in milliseconds since 1970.
    std::function<void(std::string_view packet, int64_t time)> OnReceive;
    ToolCallback OnTracerouteTool;
    ToolCallback OnPingTool;

    virtual ~ConnClient() = default;

    /// `reconnectParam` holds the intervals between the attempts to reconnect, in milliseconds.
    virtual void Init(const std::string& /*name*/, int /*magicNum*/, bool /*enableIpv6*/,
                      std::span<const int> /*reconnectParam*/)
    {
    }

    /// Ends it for good; no callback follows. It may be called from inside one.
    virtual void Release() {}

    /// Polls the sockets.
    virtual int Update() { return -1; }

    // Connecting. An attempt ends with OnConnectSuccess or OnFini.
    virtual void AddIPAddr(const std::string& /*ip*/, int /*port*/) {}
    virtual void ClearIPAddr() {}
    virtual void SetFastUDPIPAddr(const std::string& /*ip*/, int /*port*/) {}
    virtual int AsyncConnect(const std::string& /*ip*/, int /*port*/) { return -1; }
    virtual int AsyncMultiIPConnect() { return -1; }
    virtual void SwitchNetwork() {}
    virtual void Close() {}
    virtual bool IsConnected() { return false; }
    virtual bool IsFini() { return true; }
    virtual void SetKcpPingInterval(int /*ms*/) {}
    virtual void SetTcpPingInterval(int /*ms*/) {}

    // Sending copies the envelope; 0 means accepted.
    virtual int SendTcpMsg(std::string_view /*packet*/) { return -1; }
    virtual int SendKcpMsg(std::string_view /*packet*/) { return -1; }

    // Measurements; times are in milliseconds.
    virtual int GetSRTT() { return 0; }
    virtual int GetInternetPing() { return 0; }
    virtual int GetFastPing() { return 0; }
    virtual int GetKcpJitter() { return 0; }
    virtual bool IsEnableFastMode() { return false; }
    virtual bool IsFastModeInUse() { return false; }

    // Probes; 0 means started.
    virtual int Traceroute(const std::string& /*ip*/, int /*clientSeq*/) { return -1; }
    virtual int Ping(const std::string& /*ip*/, int /*clientSeq*/) { return -1; }

    // Network statistics and traffic counters.
    virtual void SetNetworkBIAppID(const std::string& /*appId*/) {}
    virtual void SetNetworkBIGameUid(const std::string& /*gameUid*/) {}
    virtual void SetNetworkBIBattleUid(const std::string& /*battleUid*/) {}
    virtual void SetNetworkBINetwork(const std::string& /*network*/) {}
    virtual void SetNetworkBISamplingDuration(int /*duration*/) {}
    virtual void UploadTraceroute(const std::string& /*ip*/) {}
    virtual void FinishNetworkBI() {}
    virtual void StartRecordNetworkTraffic() {}
    virtual int GetUploadBytes() { return 0; }
    virtual int GetDownloadBytes() { return 0; }
    virtual int GetUploadPacketCount() { return 0; }
    virtual int GetDownloadPacketCount() { return 0; }

    virtual std::optional<std::string> GetConnClientVersion() { return {}; }
    virtual std::optional<std::string> GetClientIP() { return {}; }
    virtual std::optional<std::string> GetServerRegion() { return {}; }
    virtual std::optional<std::string> GetServerProvider() { return {}; }
};

/// Where the sessions get their connections.
class ConnClientFactory : public Port<ConnClientFactory>
{
public:
    virtual std::unique_ptr<ConnClient> Create() { return std::make_unique<ConnClient>(); }
};

} // namespace brigade
