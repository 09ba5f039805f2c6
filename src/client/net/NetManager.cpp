/*
 * Directs each network call to the session of its type or, while the emulation is on, to
 * LocalNetwork. Init must come first: until then Update does nothing and the emulation switch has
 * no effect. Calls for a session that does not exist are dropped or give a neutral result.
 * Connection settings and probes reach the session's ConnClient directly, with an idle client
 * standing in where there is none.
 */
#include "client/net/NetManager.h"

#include "client/net/LocalNetwork.h"
#include "client/net/NetworkMgr.h"
#include "client/net/NetworkState.h"
#include "client/net/RecvHandler.h"
#include "client/net/Session.h"
#include "core/Console.h"
#include "protocol/Envelope.h"

#include <stdexcept>

namespace brigade
{

namespace
{

std::shared_ptr<Session> SessionOf(ESessionType type)
{
    return NetworkMgr::Instance()->GetSession(type);
}

// Nothing here initialises this client, so calls on it do nothing and probes give -1. It spares
// the callers a null check.
ConnClient& NoConnection()
{
    static ConnClient none;
    return none;
}

void LogAddress(const std::string& operation, const std::string& ip, int port)
{
    Console::Write(LogLevel::Info, operation + " ip:" + ip + " port:" + std::to_string(port));
}

} // namespace

void NetManager::Init()
{
    NetworkMgr::Instance()->Init();
    RecvHandler::RegisterHandlers();
    // Set last, so Update and the emulation start only when the sessions and handlers are in
    // place.
    IsInit = true;
}

void NetManager::Update()
{
    if (!IsInit)
        return;
    NetworkState::Instance()->Update();
    NetworkMgr::Instance()->Update();
}

void NetManager::Shutdown()
{
    NetworkMgr::Instance()->Release();
}

void NetManager::Clear()
{
    throw std::logic_error("NetManager::Clear is not implemented");
}

void NetManager::SetDebug(bool debug)
{
    NetworkMgr::Instance()->SetNativeNetworkLogEnable(debug);
}

void NetManager::SetFastUDPIPAddr(Type type, const std::string& ip, int port)
{
    if (!IsInit || IsEmulated())
        return;
    LogAddress("SetFastUDPIPAddr", ip, port);
    Connection(type).SetFastUDPIPAddr(ip, port);
}

void NetManager::AddIPAddr(Type type, const std::string& ip, int port)
{
    if (!IsInit || IsEmulated())
        return;
    LogAddress("AddIPAddr", ip, port);
    Connection(type).AddIPAddr(ip, port);
}

// With neither emulation nor session, the action is dropped without being called.
void NetManager::AsyncMultiIPConnect(Type type, ConnectCallback action)
{
    if (IsEmulated())
        LocalNetwork::BeginConnect(type, std::move(action));
    else if (const auto session = SessionOf(type))
        session->AsyncMultiIPConnect(std::move(action));
}

void NetManager::SetAsyncCallback(Type type, ConnectCallback action)
{
    if (const auto session = SessionOf(type); session && !IsEmulated())
        session->SetAsyncCallback(std::move(action));
}

uint64_t NetManager::GetSequenceGame(Type type)
{
    const auto session = SessionOf(type);
    return session ? session->GetSequence() : 0;
}

// The length is ignored because the view carries its own. The emulation gets no sequence number.
void NetManager::SendLua(Type type, std::string_view data, int /*length*/, uint64_t seq)
{
    if (IsEmulated())
        LocalNetwork::Receive(type, data);
    else if (const auto session = SessionOf(type))
        session->SendLua(data, seq);
}

void NetManager::Send(Type type, Envelope& msg, bool useTcp)
{
    if (IsEmulated())
    {
        // The emulation takes bytes, so the message is encoded here; useTcp makes no difference to
        // it.
        std::string packet;
        msg.Encode(packet);
        LocalNetwork::Receive(type, packet);
    }
    else if (const auto session = SessionOf(type))
        session->Send(msg, useTcp);
}

void NetManager::ClearSequence(Type type)
{
    if (const auto session = SessionOf(type))
        session->ClearSequence();
}

void NetManager::OnReceive(Type type, std::string_view buf, int len, int64_t time)
{
    // The length is checked before the cut, since a negative one would turn into a huge count and
    // pass the whole buffer. Of 1024 bytes with a length of 300, the session gets the first 300.
    if (const auto session = SessionOf(type); session && len > 0)
        session->OnRecv(buf.substr(0, len), time);
}

int NetManager::Traceroute(Type type, const std::string& ip, int clientSeq, ConnClient::ToolCallback action)
{
    ConnClient& connection = LiveConnection(type);
    const int result = connection.Traceroute(ip, clientSeq);
    // The callback is replaced only once the probe has started, so a refused one leaves the
    // callback of those under way. This is not too late, as results come only in a later Update.
    // There is one callback for each connection, so the newest also gets the results of earlier
    // traces.
    if (result == 0)
        connection.OnTracerouteTool = std::move(action);
    return result;
}

int NetManager::Ping(Type type, const std::string& ip, int clientSeq, ConnClient::ToolCallback action)
{
    ConnClient& connection = LiveConnection(type);
    const int result = connection.Ping(ip, clientSeq);
    if (result == 0)
        connection.OnPingTool = std::move(action);
    return result;
}

bool NetManager::IsEmulated() const
{
    return IsInit && LocalNetwork::Enable;
}

// The reference does not keep the session alive, so use it at once and do not store it.
ConnClient& NetManager::Connection(Type type)
{
    const auto session = SessionOf(type);
    return session ? session->Connection() : NoConnection();
}

// Under emulation the idle client is given, so a probe is refused with -1 and its action is
// dropped.
ConnClient& NetManager::LiveConnection(Type type) const
{
    return IsEmulated() ? NoConnection() : Connection(type);
}

} // namespace brigade
