/*
 * Runs one connection with its probes and statistics behind a client that can be released at any
 * moment, even by its own event handlers. What a valid client owns sits in a shared State, which
 * listens to the connection and passes its callbacks on to the client's handlers. Update drives it
 * all: first the connection, then a round trip sample, then the finished probes. Methods that may
 * raise events hold their own reference to the State, and Release cuts its way back to the client,
 * so a handler can release the client while the State finishes its work in silence. Without a
 * State each method falls back to a neutral result.
 */
#include "client/net/ConnClient.h"

#include "core/Console.h"
#include "platform/net/Connection.h"
#include "platform/net/EchoRequest.h"
#include "platform/net/NetworkStatistics.h"
#include "platform/net/RouteTrace.h"

#include <algorithm>
#include <chrono>
#include <list>

namespace brigade
{

namespace
{

using Route = Connection::Route;

constexpr int ConnectTimeoutMs = 5000;
constexpr int EchoTimeoutMs = 2000;

/// Each probe holds a thread.
constexpr size_t MaxProbes = 16;

// The totals are 64 bits wide but the getters give an int, so a larger difference stops at the
// maximum: 3000000000 bytes are told as 2147483647.
int CountSince(int64_t start, int64_t count)
{
    return static_cast<int>(std::min<int64_t>(count - start, INT32_MAX));
}

} // namespace

/// What a valid client owns. It turns the connection's callbacks into log lines and events.
struct ConnClient::State : ConnectionListener
{
    struct Trace
    {
        BackgroundResult<std::string> route;
        int clientSeq;
    };

    struct Echo
    {
        EchoRequest request;
        std::string ip;
    };

    State(ConnClient& client, std::string name) : client(&client), name(std::move(name)) {}

    // The time is read from the system clock at this call, so it can jump when the device's clock
    // is set.
    void OnMessage(std::string_view message) override
    {
        using namespace std::chrono;
        if (client && client->OnReceive)
            client->OnReceive(message, system_clock::now().time_since_epoch() / milliseconds(1));
    }

    void OnConnectSuccess() override { Raise("ConnectSuccessCB", &ConnClient::OnConnectSuccess); }
    void OnKcpConnectSuccess() override { Raise("ConnectSuccessCB", &ConnClient::OnKcpConnectSuccess); }
    void OnDisconnect() override { Raise("DisconnectCB", &ConnClient::OnDisconnect); }
    void OnReconnect() override { Raise("ReConnectCB", &ConnClient::OnReconnect); }
    void OnReconnectSuccess() override { Raise("ReConnectSuccessCB", &ConnClient::OnReconnectSuccess); }
    void OnConnectFailed() override { Raise("ConnectFailedCB", &ConnClient::OnConnectFailed); }
    void OnReconnectFailed() override { Raise("ReConnectFailedCB", &ConnClient::OnReConnectFailed); }
    void OnFini(FiniReason reason) override { Raise("FiniCB:" + NameOf(reason), &ConnClient::OnFini, reason); }

    void OnLogDebug([[maybe_unused]] const std::string& text) override
    {
#ifndef NDEBUG
        LogInfo(text);
#endif
    }

    // Unlike info lines, errors are written whatever NativeLogEnable says, and even after the
    // client is released.
    void OnLogError(const std::string& text) override
    {
        Console::Write(LogLevel::Error, name + ":" + text);
    }

    void LogInfo(const std::string& text) const
    {
        if (client && client->NativeLogEnable)
            Console::Write(LogLevel::Info, name + ":" + text);
    }

    // The line is logged before the handler runs, so it precedes whatever the handler logs. Once
    // the client is null, neither happens.
    void Raise(const std::string& callbackName, auto event, const auto&... arguments) const
    {
        LogInfo("ConnClient " + callbackName);
        Call(event, arguments...);
    }

    /// A handler may replace itself, so a copy of it runs.
    void Call(auto event, const auto&... arguments) const
    {
        // Both tests are needed: the client is null after Release, and calling an empty
        // std::function would throw. The temporary copy lives until the call returns.
        if (client && client->*event)
            std::function(client->*event)(arguments...);
    }

    /// A handler may start the next probe: that goes to the end of a list, whose iterators stay valid.
    void PollProbes()
    {
        // A finished trace leaves the list before its handler runs, so the handler can start
        // another even if 16 were under way. Its number is copied first because erasing destroys
        // it. If a handler releases the client, the loop still clears the finished traces, but
        // Call does nothing for the rest.
        for (auto trace = traces.begin(); trace != traces.end();)
        {
            const auto route = trace->route.Take();
            const int clientSeq = trace->clientSeq;
            trace = route ? traces.erase(trace) : std::next(trace);
            if (route)
                Call(&ConnClient::OnTracerouteTool, *route, clientSeq);
        }

        // At most one echo is reported in each Update, the first finished one in the order they
        // were started; others wait for the next call.
        const auto done = std::ranges::find_if(echoes, [](const Echo& echo) { return echo.request.IsDone(); });
        if (done == echoes.end())
            return;
        // Moved out before the erase, since the handler still needs the address and the result
        // afterwards.
        const Echo echo = std::move(*done);
        echoes.erase(done);
        if (!echo.request.Error().empty())
            OnLogError(echo.request.Error());
        // A request that failed or got no answer has no round trip, so the handler gets -1 and a
        // caller needs no separate error event.
        Call(&ConnClient::OnPingTool, echo.ip, echo.request.RoundTripMs().value_or(-1));
    }

    // Follows the route that KCP uses at this moment, so the numbers change their meaning when the
    // channel moves between UDP, the fast path and the stream.
    RoundTrip KcpRoundTrip() const
    {
        return connection.RoundTripOf(connection.KcpRoute());
    }

    ConnClient* client; ///< null once it is released
    const std::string name;
    // It calls back into this State. Being declared after the client pointer and the name, it is
    // built after them and destroyed before them.
    Connection connection{*this};
    std::vector<HostAddress> addresses;
    std::list<Trace> traces;
    std::list<Echo> echoes;
    NetworkStatistics statistics;
    // The connection's totals when recording started; the getters subtract these from the current
    // ones.
    Connection::Traffic sentAtStart;
    Connection::Traffic receivedAtStart;
};

// A State can outlive the client while one of its methods is still running, so its pointer back
// must be cleared here.
ConnClient::~ConnClient()
{
    Release();
}

// On a client in use this first ends the old connection without an event. Addresses, probes and
// statistics start afresh, while the handlers stay, as they belong to the client and not to the
// State.
void ConnClient::Init(const std::string& name, int magicNum, bool enableIpv6, std::span<const int> reconnectParam)
{
    Release();
    mState = std::make_shared<State>(*this, name);
    mState->connection.settings = {magicNum, enableIpv6, {reconnectParam.begin(), reconnectParam.end()}};
}

void ConnClient::Release()
{
    // The member is emptied first, so a call that comes back in during the close finds a client
    // that is not valid. The pointer back is cleared before Close, or Close would still raise
    // OnFini.
    if (const auto state = std::exchange(mState, nullptr))
    {
        state->client = nullptr;
        state->connection.Close();
    }
}

int ConnClient::Update()
{
    // This copy keeps the State alive when a handler calls Release or Init. The remaining steps
    // then run on the old State, which raises nothing more.
    const auto state = mState;
    if (!state)
        return -1;
    state->connection.Update();
    state->statistics.Sample(state->KcpRoundTrip());
    state->PollProbes();
    return 0;
}

void ConnClient::AddIPAddr(const std::string& ip, int port)
{
    if (mState)
        mState->addresses.push_back({ip, port});
}

void ConnClient::ClearIPAddr()
{
    if (mState)
        mState->addresses.clear();
}

void ConnClient::SetFastUDPIPAddr(const std::string& ip, int port)
{
    if (mState)
        mState->connection.SetFastAddress({ip, port});
}

// The stored addresses stay after an attempt, so the next one uses them again until ClearIPAddr.
int ConnClient::AsyncMultiIPConnect()
{
    return mState ? Connect(mState->addresses) : -1;
}

int ConnClient::Connect(const std::vector<HostAddress>& addresses)
{
    // The first test is not redundant: without a State, IsFini is true and would let the call
    // through to a null pointer.
    if (!mState || !IsFini())
        return -1;
    mState->connection.Connect(addresses, ConnectTimeoutMs);
    return 0;
}

void ConnClient::SwitchNetwork()
{
    if (mState)
        mState->connection.SwitchNetwork();
}

void ConnClient::Close()
{
    // The close may raise OnFini, whose handler may release the client; the copy keeps the
    // connection alive until Close returns.
    if (const auto state = mState)
        state->connection.Close();
}

bool ConnClient::IsConnected() const
{
    return mState && mState->connection.IsConnected();
}

// True without a State, so that IsConnecting, which is neither connected nor ended, gives false
// then.
bool ConnClient::IsFini() const
{
    return !mState || mState->connection.IsFini();
}

bool ConnClient::IsKcpEnable() const
{
    // On the stream route, KCP messages travel over the reliable stream instead of UDP.
    return mState && mState->connection.KcpRoute() != Route::Stream;
}

void ConnClient::SetKcpPingInterval(int ms)
{
    if (mState)
        mState->connection.settings.udpHeartbeatMs = ms;
}

void ConnClient::SetTcpPingInterval(int ms)
{
    if (mState)
        mState->connection.settings.streamHeartbeatMs = ms;
}

// The Connection::SendResult is passed on as its number, while -1 is kept for a client without a
// State.
int ConnClient::SendTcpMsg(std::string_view packet)
{
    return mState ? static_cast<int>(mState->connection.Send(Channel::Stream, packet)) : -1;
}

int ConnClient::SendKcpMsg(std::string_view packet)
{
    return mState ? static_cast<int>(mState->connection.Send(Channel::Kcp, packet)) : -1;
}

int ConnClient::GetTcpPing() const
{
    return mState ? mState->connection.RoundTripOf(Route::Stream).Latest() : 0;
}

int ConnClient::GetTcpSRTT() const
{
    return mState ? mState->connection.RoundTripOf(Route::Stream).Smoothed() : 0;
}

int ConnClient::GetKcpPing() const
{
    return mState ? mState->KcpRoundTrip().Latest() : 0;
}

int ConnClient::GetKcpSRTT() const
{
    return mState ? mState->KcpRoundTrip().Smoothed() : 0;
}

int ConnClient::GetKcpJitter() const
{
    return mState ? mState->KcpRoundTrip().Deviation() : 0;
}

int ConnClient::GetKcpResend() const
{
    return mState ? mState->connection.KcpResendCount() : 0;
}

// Prefers the plain UDP route and takes the stream's value until UDP has a measurement. The fast
// path is left out even while KCP runs on it; GetFastPing tells that one.
int ConnClient::GetInternetPing() const
{
    if (!mState)
        return 0;
    const RoundTrip udp = mState->connection.RoundTripOf(Route::Udp);
    return udp.IsMeasured() ? udp.Smoothed() : GetTcpSRTT();
}

int ConnClient::GetFastPing() const
{
    return mState ? mState->connection.RoundTripOf(Route::FastUdp).Smoothed() : 0;
}

bool ConnClient::IsEnableFastMode() const
{
    return mState && mState->connection.HasFastAddress();
}

bool ConnClient::IsFastModeInUse() const
{
    return mState && mState->connection.KcpRoute() == Route::FastUdp;
}

int ConnClient::Traceroute(const std::string& ip, int clientSeq)
{
    if (!mState)
        return -1;
    // Finished traces count too until Update has collected them. With 16 in the list the next
    // request gets 1 and is not queued.
    if (mState->traces.size() >= MaxProbes)
        return 1;
    mState->traces.push_back({TraceRoute(ip), clientSeq});
    return 0;
}

// The caller's number is not used: OnPingTool tells the address instead, so two pings to the same
// address cannot be told apart.
int ConnClient::Ping(const std::string& ip, int /*clientSeq*/)
{
    if (!mState)
        return -1;
    if (mState->echoes.size() >= MaxProbes)
        return 1;
    mState->echoes.push_back({EchoRequest(ip, EchoTimeoutMs), ip});
    return 0;
}

void ConnClient::SetNetworkBIAppID(const std::string& appId)
{
    if (mState)
        mState->statistics.appId = appId;
}

void ConnClient::SetNetworkBIGameUid(const std::string& gameUid)
{
    if (mState)
        mState->statistics.gameUid = gameUid;
}

void ConnClient::SetNetworkBIBattleUid(const std::string& battleUid)
{
    if (mState)
        mState->statistics.battleUid = battleUid;
}

void ConnClient::SetNetworkBINetwork(const std::string& network)
{
    if (mState)
        mState->statistics.network = network;
}

void ConnClient::SetNetworkBISamplingDuration(int duration)
{
    if (mState)
        mState->statistics.SetSamplingInterval(duration);
}

void ConnClient::UploadTraceroute(const std::string& ip)
{
    if (mState)
        mState->statistics.AddRouteTrace(ip);
}

// Writes the line whatever NativeLogEnable says, and writes nothing when the statistics have no
// report to give.
void ConnClient::FinishNetworkBI()
{
    if (const auto report = mState ? mState->statistics.Finish() : std::nullopt)
        Console::Write(LogLevel::Info, mState->name + ":" + *report);
}

// The connection's totals run on; only the starting point moves. If 5000 bytes were sent by now
// and 5600 later, GetUploadBytes gives 600.
void ConnClient::StartRecordNetworkTraffic()
{
    if (!mState)
        return;
    mState->sentAtStart = mState->connection.Sent();
    mState->receivedAtStart = mState->connection.Received();
}

int ConnClient::GetUploadBytes() const
{
    return mState ? CountSince(mState->sentAtStart.bytes, mState->connection.Sent().bytes) : 0;
}

int ConnClient::GetDownloadBytes() const
{
    return mState ? CountSince(mState->receivedAtStart.bytes, mState->connection.Received().bytes) : 0;
}

int ConnClient::GetUploadPacketCount() const
{
    return mState ? CountSince(mState->sentAtStart.packets, mState->connection.Sent().packets) : 0;
}

int ConnClient::GetDownloadPacketCount() const
{
    return mState ? CountSince(mState->receivedAtStart.packets, mState->connection.Received().packets) : 0;
}

// No text means that there is no State. The explicit Text gives both branches of the conditional a
// common type.
ConnClient::Text ConnClient::GetConnClientVersion() const
{
    return mState ? Text(std::to_string(wire::Version)) : std::nullopt;
}

// Before the first greeting this is an empty text, which differs from the missing one of a client
// without a State.
ConnClient::Text ConnClient::GetClientIP() const
{
    return mState ? Text(mState->connection.Greeting().clientIp) : std::nullopt;
}

ConnClient::Text ConnClient::GetServerRegion() const
{
    return mState ? Text(mState->connection.Greeting().region) : std::nullopt;
}

ConnClient::Text ConnClient::GetServerProvider() const
{
    return mState ? Text(mState->connection.Greeting().provider) : std::nullopt;
}

std::string NameOf(FiniReason reason)
{
    using enum FiniReason;
    constexpr std::pair<FiniReason, const char*> Names[] = {{UnknowReason, "UnknowReason"},
                                                            {Self, "Self"},
                                                            {ServerClose, "ServerClose"},
                                                            {ServerFull, "ServerFull"},
                                                            {FlowNotExist, "FlowNotExist"},
                                                            {ReconnectTimeout, "ReconnectTimeout"},
                                                            {NotSupportBigEndian, "NotSupportBigEndian"},
                                                            {InitSockError, "InitSockError"},
                                                            {ConnectError, "ConnectError"},
                                                            {GetAddrInfoError, "GetAddrInfoError"}};
    for (const auto& [known, text] : Names)
        if (known == reason)
            return text;
    return std::to_string(static_cast<int>(reason));
}

} // namespace brigade
