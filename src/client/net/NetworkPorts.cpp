/*
 * Forwards what the battle and its monitor ask of the servers to SendMsg, or straight to
 * NetManager. Battle results take two ways: SendResult leaves the route to SendMsg, whereas an
 * adventure's stage end goes to the game server from here and its bytes return to the caller.
 * Connection figures are read afresh on each call.
 */
#include "client/net/NetworkPorts.h"

#include "client/net/NetManager.h"
#include "client/net/SendMsg.h"
#include "data/SingleCommand.h"
#include "protocol/BattleReport.h"
#include "protocol/Envelope.h"

namespace brigade
{

namespace
{

std::string BytesOf(const Envelope& msg)
{
    std::string packet;
    msg.Encode(packet);
    return packet;
}

} // namespace

void NetworkPorts::SendCommand(const SingleCommand& command)
{
    SendMsg::ProcServerBattleReq(command);
}

void NetworkPorts::SendStatusHash(int step, uint64_t hash)
{
    SendMsg::ProcBattleReq_StatusHash(step, hash);
}

void NetworkPorts::ReportHistoryReq(int startFrame, int count)
{
    SendMsg::ReportHistoryReq(startFrame, count);
}

void NetworkPorts::GetObserverBattleDataReq(uint64_t battleUid, int startFrame, int count)
{
    // The last argument turns off the match info, so the answer is to bring steps only.
    SendMsg::GetObserverBattleDataReq(battleUid, startFrame, count, false);
}

void NetworkPorts::SendResult(const BattleStatistics& statistics)
{
    SendMsg::SendResult(*BattleReport::ReportBattleReq(statistics));
}

std::string NetworkPorts::SendPveStageEnd(const BattleStatistics& statistics)
{
    const std::unique_ptr<Envelope> msg = BattleReport::PveStageEndReq(statistics);
    NetManager::Instance()->Send(ESessionType::Game, *msg, true);
    // Send takes the envelope by mutable reference, so the encoding comes after it: the caller
    // gets the message as Send left it.
    return BytesOf(*msg);
}

std::string NetworkPorts::EncodePveStageEnd(const BattleStatistics& statistics)
{
    return BytesOf(*BattleReport::PveStageEndReq(statistics));
}

void NetworkPorts::SendMissionEnd(bool win, bool quit)
{
    SendMsg::SendMissionEnd(win, quit);
}

void NetworkPorts::CloseBattleSession()
{
    NetManager::Instance()->Close(ESessionType::Battle);
}

ConnectionFigures::Figures NetworkPorts::OfBattleSession()
{
    constexpr ESessionType Battle = ESessionType::Battle;
    NetManager& net = *NetManager::Instance();
    // Under emulation the three pings read 30 ms, while the jitter and the fast mode flags come
    // from a connection that does nothing.
    return {.ping = net.GetPing(Battle),
            .internetPing = net.GetInternetPing(Battle),
            .fastPing = net.GetFastPing(Battle),
            .jitter = net.GetKcpJitter(Battle),
            .isFastModeEnabled = net.IsEnableFastMode(Battle),
            .isFastModeInUse = net.IsFastModeInUse(Battle)};
}

int NetworkPorts::GameSessionPing()
{
    return NetManager::Instance()->GetPing(ESessionType::Game);
}

void NetworkPorts::Traceroute(const std::string& ip, int clientSequence,
                              std::function<void(const std::string& route)> callback)
{
    // The lambda holds its own copy of the callback, which may be needed after this call has
    // returned, and drops the number that the tool callback also receives.
    NetManager::Instance()->Traceroute(ESessionType::Battle, ip, clientSequence,
                                       [callback](const std::string& route, int) { callback(route); });
}

void NetworkPorts::MonitFightLatencyReq(const LatencyReport& report)
{
    SendMsg::MonitFightLatencyReq(report);
}

} // namespace brigade
