/*
 * Lets scripts drive the network: NetManager for connections and statistics, SendMsg for
 * ready-made requests, and one method of GameRoom. Where a script passes a whole message to the
 * wrappers here, it comes as serialized bytes and is decoded before the native call, so bytes that
 * do not decode raise std::invalid_argument and nothing is sent or set. ESessionType has a
 * conversion of its own that checks the range of the number. BindNetwork runs the two larger
 * bindings and then adds the room's method itself.
 */
#include "battle/engine/FrameStatus.h"
#include "battle/engine/room/GameRoom.h"
#include "bindings/Bindings.h"
#include "client/net/NetManager.h"
#include "client/net/SendMsg.h"
#include "core/Enumerators.h"
#include "platform/script/ScriptType.h"
#include "protocol/BattleCodec.h"
#include "protocol/Envelope.h"
#include "telemetry/ports/LatencyReports.h"

#include <stdexcept>

namespace brigade
{

/// Like any enumeration, but a number that is no session is refused.
template <>
struct ScriptConversion<ESessionType>
{
    using Number = ScriptConversion<int>;

    static const char* Name() { return "ESessionType"; }
    // The number test comes first because IsSession reads the value as a number; for anything else
    // && stops before that. IsLike keeps the same order.
    static bool Is(lua_State* lua, int index) { return Number::Is(lua, index) && IsSession(lua, index); }
    static bool IsLike(lua_State* lua, int index) { return Number::IsLike(lua, index) && IsSession(lua, index); }
    static ESessionType Get(lua_State* lua, int index) { return ESessionType(Number::Get(lua, index)); }

private:
    static bool IsSession(lua_State* lua, int index)
    {
        // The cast in Get does not look at the range, so the comparison sees whatever number came
        // in. Both ends count as sessions: Battle passes, Battle + 1 is refused. An enumerator
        // added outside these two ends would be refused too, until the bounds are moved.
        const ESessionType type = Get(lua, index);
        return type >= ESessionType::Gateway && type <= ESessionType::Battle;
    }
};

namespace
{

// Scripts hold messages as their bytes.

void DecodeEnvelope(Envelope& msg, std::string_view packet)
{
    // Decode reports failure through its result. Throwing here stops both callers before anything
    // goes out.
    if (!msg.Decode(packet))
        throw std::invalid_argument("these bytes are no envelope");
}

// The manager is the first parameter so that this free function can be bound as a method: scripts
// call it on the manager and give the other three arguments.
void Send(NetManager& network, ESessionType type, std::string_view packet, bool useTcp)
{
    Envelope msg;
    DecodeEnvelope(msg, packet);
    network.Send(type, msg, useTcp);
}

void SendResult(std::string_view packet)
{
    Envelope msg;
    DecodeEnvelope(msg, packet);
    SendMsg::SendResult(msg);
}

void MonitFightLatencyReq(const std::string& originIp, const std::string& targetIp, int flag, int pingMax, int pingMin,
                          int pingAvg, int fpsHigh, int fpsLow, const std::string& region, const std::string& provider)
{
    // The braces fill the request by position. Six whole numbers follow one another, from flag to
    // fpsLow, so a swapped pair would still compile.
    SendMsg::MonitFightLatencyReq(
        {originIp, targetIp, flag, pingMax, pingMin, pingAvg, fpsHigh, fpsLow, region, provider});
}

void BindNetManager(ScriptMachine& scripts)
{
    scripts.SetConstants("ESessionType", EnumeratorsUpTo<ESessionType::Battle>());

    using Net = NetManager;
    ScriptType<Net>(scripts, "NetManager")
        .Property<&Net::Instance>("Instance")
        .Methods<&Net::Init, &Net::Clear, &Net::SetFastUDPIPAddr, &Net::AddIPAddr, &Net::ClearIPAddr,
                 &Net::AsyncMultiIPConnect, &Net::SetAsyncCallback, &Net::Close, &Net::IsConnected>()
        .Methods<&Net::GetSequenceGame, &Net::SendLua, &Send, &Net::OnReceive>()
        .Methods<&Net::GetPing, &Net::GetInternetPing, &Net::GetFastPing, &Net::GetKcpJitter, &Net::IsEnableFastMode,
                 &Net::IsFastModeInUse, &Net::Traceroute, &Net::Ping>()
        .Methods<&Net::SetNetworkBIAppID, &Net::SetNetworkBIGameUid, &Net::SetNetworkBIBattleUid,
                 &Net::SetNetworkBINetwork, &Net::SetNetworkBISamplingDuration, &Net::UploadTraceroute,
                 &Net::FinishNetworkBI, &Net::StartRecordNetworkTraffic, &Net::GetUploadBytes, &Net::GetDownloadBytes,
                 &Net::GetUploadPacketCount, &Net::GetDownloadPacketCount>()
        .Methods<&Net::GetConnClientVersion, &Net::GetClientIP, &Net::GetServerRegion, &Net::GetServerProvider>();
}

void BindSendMsg(ScriptMachine& scripts)
{
    using S = SendMsg;
    // SendVoiceCtrlReq also gets an overload for numbers, which compares them with 0: (1, 0)
    // arrives as speak on and listen off. ProcBattleReq_StatusHash likewise accepts a whole
    // FrameStatus, from which the lambda takes the frame and the hash.
    ScriptType<S>(scripts, "SendMsg")
        .Functions<&S::SendSyncLockMove, &S::SendOperation, &S::SendSkill, &S::SendAction, &S::SendPingMsg,
                   &S::ReportHistoryReq, &S::ReportLoadingReq, &S::ReportBattleReq, &SendResult, &S::SendMissionEnd,
                   &S::GetObserverBattleDataReq, &S::GetBattleCheckStatReq, &S::ReportBattleCheckStatReq, &S::GM,
                   &MonitFightLatencyReq>()
        // As a truth value, 0 would be on.
        .Function<&S::SendVoiceCtrlReq, [](int speak, int listen) { S::SendVoiceCtrlReq(speak != 0, listen != 0); }>(
            "SendVoiceCtrlReq")
        .Function<&S::ProcBattleReq_StatusHash, [](const FrameStatus& status)
                  { S::ProcBattleReq_StatusHash(status.frame, status.status_hash); }>("ProcBattleReq_StatusHash");
}

void SetMatchInfo(GameRoom& room, std::string_view bytes)
{
    // An empty optional means that the bytes did not decode. The room is touched after that test,
    // so it keeps its former match info when this throws.
    const std::optional<MatchInfo> match = BattleCodec::DecodeMatch(bytes);
    if (!match)
        throw std::invalid_argument("these bytes are no MatchInfo");
    room.SetMatchInfo(*match);
}

} // namespace

void BindNetwork(ScriptMachine& scripts)
{
    BindNetManager(scripts);
    BindSendMsg(scripts);
    // No script name is passed for GameRoom here, unlike for the two types above.
    ScriptType<GameRoom>(scripts).Methods<&SetMatchInfo>();
}

} // namespace brigade
