/*
 * Runs one server session between the connection's callbacks, the message handlers and the
 * scripts. Numbered requests stay cached until a packet with the same number arrives, and all that
 * remain are sent again after a transparent reconnection. Packets are handled as they come,
 * whereas connection codes are queued and reach the script callback only in the next Update. The
 * flag mIsSendLogin decides whether a reconnection is transparent or counts as a new connection.
 */
#include "client/net/Session.h"

#include "battle/engine/EngineBattle.h"
#include "client/net/MsgHandler.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "frontend/lua/LuaManager.h"
#include "protocol/Envelope.h"
#include "telemetry/DataStatManager.h"

#include "common.pb.h"

namespace brigade
{

namespace
{

struct SessionNames
{
    const char* name;
    const char* inAnalytics;
};

SessionNames NamesOf(ESessionType type)
{
    // Indexed by the numeric value of ESessionType, so the rows must keep the order of that enum,
    // and a new type needs a row here.
    constexpr SessionNames Names[] = {{"Gateway", "gateway"}, {"Game", "game"}, {"Battle", "battle"}};
    return Names[static_cast<int>(type)];
}

std::vector<int> ReconnectIntervals()
{
    const auto* const row = DataManager::Instance()->Get<RES::PB_CommonOption>(RES::COMMON_NET_RECONNECT_TIME);
    // Without the row in the tables the list is empty.
    return row ? std::vector<int>(row->value().begin(), row->value().end()) : std::vector<int>();
}

BytePool::Buffer PacketOf(const Envelope& msg)
{
    // The buffer is taken at exactly the encoded size, so the size must be asked after the
    // sequence number has been set.
    BytePool::Buffer packet = BytePool::Get(msg.EncodedSize());
    msg.Encode(packet.Bytes());
    return packet;
}

} // namespace

Session::Session(ESessionType type) : mType(type)
{
    constexpr int MagicNumber = 57;
    mConnClient.Init(NamesOf(type).name, MagicNumber, false, ReconnectIntervals());
    // The callbacks hold a bare pointer to this session, which therefore has to stay at its
    // address while they can run.
    mConnClient.OnReceive = std::bind_front(&Session::OnRecv, this);
    mConnClient.OnConnectSuccess = std::bind_front(&Session::OnConnectSuccess, this);
    mConnClient.OnReconnectSuccess = std::bind_front(&Session::OnReconnectSuccess, this);
    mConnClient.OnFini = std::bind_front(&Session::OnConnectFini, this);
}

Session::~Session() = default;

void Session::Release()
{
    mConnClient.Release();
    ClearSequence();
    // Codes that are still queued then reach nobody: Update takes them off the list and finds no
    // callback.
    mAction = nullptr;
}

void Session::Update()
{
    // The callback may close, connect again, or replace itself: it runs as a copy, on a list that was swapped out.
    const int connects = mConnects;
    // Once a callback has begun a new attempt, mConnects differs from the saved count, and the
    // remaining codes of the old connection are skipped.
    for (const int code : std::exchange(mOnConnectFiniList, {}))
        if (const ConnectCallback action = connects == mConnects ? mAction : nullptr)
            action(code);
    // Polling comes last, so a code that is queued here waits for the next Update.
    mConnClient.Update();
}

void Session::AsyncMultiIPConnect(ConnectCallback action)
{
    // The new callback stays even if the attempt cannot start; in that case the queued codes are
    // kept and go to it.
    mAction = std::move(action);
    if (mConnClient.AsyncMultiIPConnect() != 0)
        return;
    // What is still to be told is the end of the connection before.
    mOnConnectFiniList.clear();
    ++mConnects;
}

void Session::Send(Envelope& msg, bool tcp)
{
    // Number 0 marks a KCP message, which SetSequence then leaves out of the cache.
    msg.SetSequence(tcp ? GetSequence() : 0);
    if (!tcp && !mConnClient.IsConnected())
        return;
    BytePool::Buffer packet = PacketOf(msg);
    SendImpl(packet.View(), tcp);
    mSequence.SetSequence(std::move(packet), msg.Sequence());
}

void Session::SendLua(std::string_view data, uint64_t seq)
{
    BytePool::Buffer packet = BytePool::Get(data.size());
    std::ranges::copy(data, packet.Bytes().begin());
    SendImpl(data, true);
    mSequence.SetSequence(std::move(packet), seq);
}

void Session::SendImpl(std::string_view packet, bool tcp)
{
    // A failure is only logged. A numbered request can still go out later from the cache.
    if (const int result = tcp ? mConnClient.SendTcpMsg(packet) : mConnClient.SendKcpMsg(packet))
        Debugger::LogWarning("SendError session:{0} ret:{1} use {2}", NamesOf(mType).name, result, tcp ? "tcp" : "kcp");
}

size_t Session::SendAllCachedMsg()
{
    // The map is sorted by number, so the requests go out again in the order in which they were
    // made.
    for (const auto& [seq, packet] : mSequence.GetAllCachedMsg())
        SendImpl(packet.View(), true);
    return mSequence.GetAllCachedMsg().size();
}

void Session::OnRecv(std::string_view packet, int64_t time)
{
    // The emulated network answers from inside a send, so a handler may receive the next packet before it is done.
    std::unique_ptr<Envelope> msg = mSpareEnvelope ? std::move(mSpareEnvelope) : std::make_unique<Envelope>();
    try
    {
        Dispatch(*msg, packet, time);
    }
    catch (const std::exception& error)
    {
        Debugger::LogError("{0}Session failed on {1}: {2}", NamesOf(mType).name, Envelope::CommandName(msg->Command()),
                           error.what());
    }
    // After a nested call a spare is already here; it is freed and this one takes its place.
    mSpareEnvelope = std::move(msg);
}

void Session::Dispatch(Envelope& msg, std::string_view packet, int64_t time)
{
    if (!msg.Decode(packet))
        return;
    // Retired before the handlers run, so a request counts as answered even if its handler throws.
    mSequence.RemoveCachedMsg(msg.Sequence());
    if (!MsgHandler::HandleMsg(msg, time))
        LuaManager::Instance()->GetCMD(packet, static_cast<int>(mType));
}

void Session::OnConnectSuccess()
{
    // The lobby's requests belong to the login that has ended. A battle's report is still owed.
    if (mType != ESessionType::Battle)
        ClearSequence();
    if (mType != ESessionType::Gateway)
        EngineBattle::Instance()->OnNewConnection();
    mOnConnectFiniList.push_back(Connected);
    mIsSendLogin = true;
}

void Session::OnReconnectSuccess()
{
    // The login still holds, so the scripts get no code and only the unanswered requests are
    // repeated.
    if (mIsSendLogin)
    {
        const size_t count = SendAllCachedMsg();
        if (mType != ESessionType::Gateway)
            Debugger::Log("{0}Session SendAllCachedMsg {1}", NamesOf(mType).name, count);
    }
    else
    {
        if (mType == ESessionType::Game)
            Debugger::Log("OnReconnectGameSuccess.LoginGame");
        OnConnectSuccess();
    }

    DataStatManager& analytics = *DataStatManager::Instance();
    analytics.StartParam();
    analytics.AddParam("type", NamesOf(mType).inAnalytics);
    analytics.LogAppEvent("REnter_CasualPvP");
}

void Session::OnConnectFini(FiniReason reason)
{
    const std::string line = fmt::format("{0}Session OnConnectFini: {1}", NamesOf(mType).name, NameOf(reason));
    // This compares positions in the enum: reasons from UnknowReason to ServerClose are ordinary
    // log lines, all others errors.
    if (reason >= FiniReason::UnknowReason && reason <= FiniReason::ServerClose)
        Debugger::Log(line);
    else
        Debugger::LogError(line);
    // From here on a reconnection takes the path of a new connection, and the scripts are told to
    // log in again.
    mIsSendLogin = false;
    mOnConnectFiniList.push_back(static_cast<int>(reason));
}

} // namespace brigade
