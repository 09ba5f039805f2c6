/*
 * Builds the client's requests and hands them to NetManager by three routes: commands and status
 * hashes go to the battle server over KCP, its other requests over the reliable stream, and the
 * rest to the game server, also reliably. Most player input runs through ProcServerBattleReq,
 * which stamps the command and fills a reused request, while rarer messages build their own
 * Envelope. SendResult first decides by the lock step mode whether its message is logged, sent or
 * raised as an event. Nothing here waits for an answer; answers arrive in RecvMsg.
 */
#include "client/net/SendMsg.h"

#include "battle/engine/AxesDirection.h"
#include "battle/engine/BattleDef.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "client/config/ConfigServer.h"
#include "client/net/NetManager.h"
#include "data/SingleCommand.h"
#include "events/EventBus.h"
#include "events/EventToView.h"
#include "framework/device/Platform.h"
#include "protocol/BattleRequest.h"
#include "protocol/Envelope.h"
#include "telemetry/ports/LatencyReports.h"

#include <chrono>

#include "msg.pb.h"

namespace brigade
{

namespace
{

using ProtoPkg::CSBody;

// One request serves all commands and hashes, which spares building a message each time. What a
// With method returns must be sent before the next one is called, and calls must not overlap
// between threads.
BattleRequest& ReusedRequest()
{
    static BattleRequest request;
    return request;
}

/// The UTC time in 100 nanoseconds since the year 1, when the server wants latencies measured; else 0.
int64_t StartTimeMark()
{
    using namespace std::chrono;
    using Ticks = duration<int64_t, std::ratio<1, 10'000'000>>;
    if (!ConfigServer::GetBool("fps_show"))
        return 0;
    // The start of 1970 lies 719162 days after that of the year 1, so it gives 621355968000000000.
    // An int64_t holds such counts until past the year 29000.
    return (time_point_cast<Ticks>(system_clock::now()) - sys_days(year(1) / 1 / 1)).count();
}

void SendOverKcp(Envelope& msg)
{
    NetManager::Instance()->Send(ESessionType::Battle, msg, false);
}

void SendToBattleServer(Envelope& msg)
{
    NetManager::Instance()->Send(ESessionType::Battle, msg, true);
}

void SendToGameServer(Envelope& msg)
{
    NetManager::Instance()->Send(ESessionType::Game, msg, true);
}

} // namespace

// The command is taken by value, so the stamp goes into a copy and the caller's command stays as
// it was.
void SendMsg::ProcServerBattleReq(SingleCommand command)
{
    // Signals, such as quick chat and pings, keep the start time they came with and so get no
    // stamp for the latency measurement.
    if (command.type != OperateCommandType::Signal)
        command.startTime = StartTimeMark();
    SendOverKcp(ReusedRequest().WithCommand(command));
}

void SendMsg::SendSyncLockMove(const AxesDirection& axes)
{
    // The arguments have no names in the message, only their order: X, Z, then the prediction
    // frame.
    ProcServerBattleReq({.type = OperateCommandType::Joystick, .args = {axes.X, axes.Z, axes.PredictionFrame}});
}

void SendMsg::SendOperation(int operationGuid)
{
    ProcServerBattleReq({.type = OperateCommandType::Operation, .args = {operationGuid}});
}

void SendMsg::SendSkill(int frame)
{
    ProcServerBattleReq({.type = OperateCommandType::Skill, .args = {frame}});
}

void SendMsg::SendBattleTips(int tipsId)
{
    ProcServerBattleReq({.type = OperateCommandType::Signal,
                         .subType = static_cast<int>(SignalCommandType::QuickChat),
                         .args = {tipsId}});
}

void SendMsg::SendPingMsg(int playerGuid, int stationGuid, int pingType)
{
    // The player comes before the station in the arguments; the kind of ping travels in a field of
    // its own.
    ProcServerBattleReq({.type = OperateCommandType::Signal,
                         .subType = static_cast<int>(SignalCommandType::Ping),
                         .args = {playerGuid, stationGuid},
                         .pingType = pingType});
}

void SendMsg::SendAction(int commandType, int subCommandType)
{
    // Takes plain numbers and goes round ProcServerBattleReq, so the start time is set for a
    // signal too, and the command carries no arguments.
    Envelope msg(CSBody::kProcBattleReq);
    auto& command = *msg.Body().mutable_proc_battle_req()->mutable_operate_command()->add_cmds();
    command.set_command_type(commandType);
    command.set_sub_command_type(subCommandType);
    command.set_start_time(StartTimeMark());
    SendOverKcp(msg);
}

void SendMsg::ProcBattleReq_StatusHash(int step, uint64_t hash)
{
    // Fills the same reused request as the commands, so it too must be sent at once.
    SendOverKcp(ReusedRequest().WithStatus(step, hash));
}

void SendMsg::ReportHistoryReq(int startFrame, int count)
{
    // RecvMsg::GetHistoryFrameRsp takes the answer and stores the steps.
    Envelope msg(CSBody::kGetHistoryFrameReq);
    auto& request = *msg.Body().mutable_get_history_frame_req();
    request.set_start_frame(startFrame);
    request.set_count(count);
    SendToBattleServer(msg);
}

void SendMsg::ReportLoadingReq(int progress)
{
    Envelope msg(CSBody::kReportLoadingReq);
    msg.Body().mutable_report_loading_req()->set_loading_value(progress);
    SendToBattleServer(msg);
}

// Reports just these three figures and sends them whatever the mode, unlike SendResult, which
// takes a finished message and chooses where it goes.
void SendMsg::ReportBattleReq(int winTeamFlag, uint64_t statusHash, int reportSvrFrame)
{
    Envelope msg(CSBody::kReportBattleReq);
    auto& statistics = *msg.Body().mutable_report_battle_req()->mutable_battle_statistics();
    statistics.set_win_team_flag(winTeamFlag);
    statistics.set_status_hash(statusHash);
    statistics.set_report_svr_frame(reportSvrFrame);
    SendToBattleServer(msg);
}

void SendMsg::SendVoiceCtrlReq(bool speak, bool listen)
{
    Envelope msg(CSBody::kVoiceCtrlReq);
    auto& request = *msg.Body().mutable_voice_ctrl_req();
    request.set_micphone(speak);
    request.set_earphone(listen);
    SendToBattleServer(msg);
}

void SendMsg::SendResult(Envelope& msg)
{
    constexpr int ReportBattleKind = 1; // tells the scripts which message the event carries
    const EngineBattle& engine = *EngineBattle::Instance();
    const LockStepMode mode = engine.GetLockStepMode();

    // These modes are tested first, so their result is only logged, even if the battle would need
    // a server. What is logged is the bare statistics, without the envelope.
    if (mode == LockStepMode::Batch || mode == LockStepMode::Local)
        EvolutionManager::LogResult(msg.Body().report_battle_req().battle_statistics().SerializeAsString());
    else if (engine.CheckNeedServer())
        SendToBattleServer(msg);
    else if ((mode == LockStepMode::License || mode == LockStepMode::Observer) && BattleDef::EventEnable)
    {
        // No server is needed here, so the listeners get the whole encoded envelope. The span
        // points into this local string: whoever wants the bytes after the dispatch must copy
        // them. In the remaining modes, or with events disabled, the result goes nowhere.
        std::string packet;
        msg.Encode(packet);
        EventManager.DispatchEvent(EventToView::EVT_BATTLE_REPORT, ReportBattleKind,
                                   std::span(reinterpret_cast<const uint8_t*>(packet.data()), packet.size()));
    }
}

void SendMsg::SendMissionEnd(bool win, bool quit)
{
    Envelope msg(CSBody::kSchoolStageEndReq);
    auto& request = *msg.Body().mutable_school_stage_end_req();
    request.set_is_win(win);
    request.set_force_quit(quit);
    SendToGameServer(msg);
}

void SendMsg::GetObserverBattleDataReq(uint64_t uid, int startFrame, int count, bool pullMatchInfo)
{
    // Observed battles come from the game server, not the battle server. With pullMatchInfo the
    // request also asks for the match info, by which RecvMsg::GetObserverBattleDataRsp tells the
    // opening answer from a page of steps.
    Envelope msg(CSBody::kGetObserverBattleDataReq);
    auto& request = *msg.Body().mutable_get_observer_battle_data_req();
    request.set_battle_uid(uid);
    request.set_start_frame(startFrame);
    request.set_frame_count(count);
    request.set_pull_match_info_flag(pullMatchInfo);
    SendToGameServer(msg);
}

void SendMsg::GetBattleCheckStatReq(const std::string& version)
{
    // The answer ends in the log, through RecvMsg::GetBattleCheckStatRsp.
    Envelope msg(CSBody::kGetBattleCheckStatReq);
    msg.Body().mutable_get_battle_check_stat_req()->set_version(version);
    SendToGameServer(msg);
}

void SendMsg::ReportBattleCheckStatReq(const std::string& uuid, const std::string& version, uint64_t hash,
                                       const std::string& comment)
{
    Envelope msg(CSBody::kReportBattleCheckStatReq);
    auto& request = *msg.Body().mutable_report_battle_check_stat_req();
    request.set_uuid(uuid);
    request.set_version(version);
    request.set_hash_code(hash);
    request.set_comment(comment);
    SendToGameServer(msg);
}

void SendMsg::GM(const std::string& cmd)
{
    // The handler table lists the answer, kGmCmdRsp, without a handler, so the client does not act
    // on it.
    Envelope msg(CSBody::kGmCmdReq);
    msg.Body().mutable_gm_cmd_req()->set_gm_cmd(cmd);
    SendToGameServer(msg);
}

void SendMsg::MonitFightLatencyReq(const LatencyReport& report)
{
    Envelope msg(CSBody::kMonitFightLatencyReq);
    auto& request = *msg.Body().mutable_monit_fight_latency_req();
    request.set_origin_ip(report.originIp);
    request.set_target_ip(report.targetIp);
    // Read at the time of sending, since the report does not carry it; after a change of network
    // it may differ from the one that was measured.
    request.set_network(Platform::GetNetwokType());
    request.set_flag(report.flag);
    request.set_ping_max(report.pingMax);
    request.set_ping_min(report.pingMin);
    request.set_ping_avg(report.pingAvg);
    request.set_fps_high(report.fpsHigh);
    request.set_fps_low(report.fpsLow);
    request.set_server_region(report.serverRegion);
    request.set_server_provider(report.serverProvider);
    SendToGameServer(msg);
}

} // namespace brigade
