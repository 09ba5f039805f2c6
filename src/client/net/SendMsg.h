#pragma once

#include <cstdint>
#include <string>

namespace brigade
{

class Envelope;
struct AxesDirection;
struct LatencyReport;
struct SingleCommand;

/// The requests that the client builds itself; the scripts build all others. What cannot go out is dropped or cached by
/// the session.
class SendMsg
{
public:
    /// One input of the local player, over KCP. With the server's "fps_show", all but signals carry the time.
    static void ProcServerBattleReq(SingleCommand command);

    static void SendSyncLockMove(const AxesDirection& axes);
    static void SendOperation(int operationGuid);
    static void SendSkill(int frame);
    static void SendBattleTips(int tipsId);
    static void SendPingMsg(int playerGuid, int stationGuid, int pingType);

    /// A command of any kind, without arguments.
    static void SendAction(int commandType, int subCommandType);

    /// The state hash after a step, over KCP.
    static void ProcBattleReq_StatusHash(int step, uint64_t hash);

    // To the battle server, over the reliable stream.
    static void ReportHistoryReq(int startFrame, int count);
    static void ReportLoadingReq(int progress);
    static void ReportBattleReq(int winTeamFlag, uint64_t statusHash, int reportSvrFrame);
    static void SendVoiceCtrlReq(bool speak, bool listen);

    /// The report of a battle. By the lockstep mode it goes to the battle server, the trace or the scripts.
    static void SendResult(Envelope& msg);

    // To the game server.
    static void SendMissionEnd(bool win, bool quit);
    static void GetObserverBattleDataReq(uint64_t uid, int startFrame, int count, bool pullMatchInfo);
    static void GetBattleCheckStatReq(const std::string& version);
    static void ReportBattleCheckStatReq(const std::string& uuid, const std::string& version, uint64_t hash,
                                         const std::string& comment);
    static void GM(const std::string& cmd);
    static void MonitFightLatencyReq(const LatencyReport& report);
};

} // namespace brigade
