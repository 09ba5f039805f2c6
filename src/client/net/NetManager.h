#pragma once

#include "client/net/ConnClient.h"
#include "client/net/ESessionType.h"
#include "core/Singleton.h"

namespace brigade
{

class Envelope;

/// The one door to the three servers, for the scripts and the client. Before Init and after Shutdown everything does
/// nothing and gives 0, false, no text or, for a probe, -1. While LocalNetwork is enabled, that gets the traffic.
class NetManager : public Singleton<NetManager>
{
public:
    using Type = ESessionType;
    using Text = std::optional<std::string>;

    /// Receives -1 for a new connection, or the FiniReason with which one ended.
    using ConnectCallback = std::function<void(int)>;

    /// Makes the sessions and registers the battle's message handlers.
    void Init();

    /// Once a frame: watches the device's network, delivers connection codes, and handles what has arrived.
    void Update();

    /// Releases the sessions. Their callbacks may hold script functions, so it comes before the scripts' end.
    void Shutdown();

    /// Not implemented: throws std::logic_error.
    void Clear() override;

    /// Switches the connections' info lines.
    void SetDebug(bool debug);

    // Connecting.
    void SetFastUDPIPAddr(Type type, const std::string& ip, int port);
    void AddIPAddr(Type type, const std::string& ip, int port);
    void ClearIPAddr(Type type) { LiveConnection(type).ClearIPAddr(); }
    void AsyncMultiIPConnect(Type type, ConnectCallback action);
    void SetAsyncCallback(Type type, ConnectCallback action);
    void Close(Type type) { LiveConnection(type).Close(); }
    bool IsConnected(Type type) { return IsEmulated() || Connection(type).IsConnected(); }

    /// Whether there is no connection any more, nor an attempt to mend it.
    bool IsFini(Type type) { return !IsEmulated() && Connection(type).IsFini(); }

    /// Takes the number for the next request of the scripts.
    uint64_t GetSequenceGame(Type type);

    /// Sends such a request, all of `data`: the length is ignored.
    void SendLua(Type type, std::string_view data, int length, uint64_t seq);

    /// Sends over the reliable stream, or else over KCP.
    void Send(Type type, Envelope& msg, bool useTcp);

    /// Forgets the session's unanswered requests, so that they are not sent again.
    void ClearSequence(Type type);

    /// Handles the first `len` bytes as if they had arrived.
    void OnReceive(Type type, std::string_view buf, int len, int64_t time);

    // Measurements, in milliseconds.
    int GetPing(Type type) { return IsEmulated() ? EmulatedPing : Connection(type).GetSRTT(); }
    int GetInternetPing(Type type) { return IsEmulated() ? EmulatedPing : Connection(type).GetInternetPing(); }
    int GetFastPing(Type type) { return IsEmulated() ? EmulatedPing : Connection(type).GetFastPing(); }
    int GetKcpJitter(Type type) { return LiveConnection(type).GetKcpJitter(); }
    bool IsEnableFastMode(Type type) { return LiveConnection(type).IsEnableFastMode(); }
    bool IsFastModeInUse(Type type) { return LiveConnection(type).IsFastModeInUse(); }

    /// Start a probe and give 0; its action then replaces the one before. Any other result is the refusal.
    int Traceroute(Type type, const std::string& ip, int clientSeq, ConnClient::ToolCallback action);
    int Ping(Type type, const std::string& ip, int clientSeq, ConnClient::ToolCallback action);

    // Network statistics and traffic counters; these reach the connection under emulation too.
    void SetNetworkBIAppID(Type type, const std::string& id) { Connection(type).SetNetworkBIAppID(id); }
    void SetNetworkBIGameUid(Type type, const std::string& uid) { Connection(type).SetNetworkBIGameUid(uid); }
    void SetNetworkBIBattleUid(Type type, const std::string& uid) { Connection(type).SetNetworkBIBattleUid(uid); }
    void SetNetworkBINetwork(Type type, const std::string& network) { Connection(type).SetNetworkBINetwork(network); }
    void SetNetworkBISamplingDuration(Type type, int time) { Connection(type).SetNetworkBISamplingDuration(time); }
    void UploadTraceroute(Type type, const std::string& ip) { Connection(type).UploadTraceroute(ip); }
    void FinishNetworkBI(Type type) { Connection(type).FinishNetworkBI(); }
    void StartRecordNetworkTraffic(Type type) { Connection(type).StartRecordNetworkTraffic(); }
    int GetUploadBytes(Type type) { return Connection(type).GetUploadBytes(); }
    int GetDownloadBytes(Type type) { return Connection(type).GetDownloadBytes(); }
    int GetUploadPacketCount(Type type) { return Connection(type).GetUploadPacketCount(); }
    int GetDownloadPacketCount(Type type) { return Connection(type).GetDownloadPacketCount(); }
    Text GetConnClientVersion(Type type) { return Connection(type).GetConnClientVersion(); }
    Text GetClientIP(Type type) { return Connection(type).GetClientIP(); }
    Text GetServerRegion(Type type) { return Connection(type).GetServerRegion(); }
    Text GetServerProvider(Type type) { return Connection(type).GetServerProvider(); }

private:
    static constexpr int EmulatedPing = 30;

    bool IsEmulated() const;

    /// The session's connection; without a session, one that does nothing.
    static ConnClient& Connection(Type type);

    /// The same, but that one under emulation too.
    ConnClient& LiveConnection(Type type) const;
};

} // namespace brigade
