/*
 * Turns messages from the servers into battle state: steps go to LockStepActionManager, match data
 * to GameRoom, and the engine's period moves from the start towards settlement. The handlers work
 * on singletons, above all EngineBattle, whose period, lock step mode and counters decide what a
 * message may still do. A desync can be announced during the battle or by the final report, and
 * both ways draw on one allowance of re-entries. The final report also closes the battle session.
 */
#include "client/net/RecvMsg.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/stages/AbstractStageMode.h"
#include "battle/stages/LogicStageManager.h"
#include "client/dialogs/Common.h"
#include "client/net/NetManager.h"
#include "client/player/PlayerInfoManager.h"
#include "client/records/ObserverRecording.h"
#include "client/records/TraceDump.h"
#include "client/states/GameStateManager.h"
#include "core/Debugger.h"
#include "events/BaseEventType.h"
#include "events/EventManager1.h"
#include "frontend/lua/LuaManager.h"
#include "protocol/BattleCodec.h"
#include "protocol/BattleReport.h"
#include "protocol/Envelope.h"
#include "telemetry/DataStatManager.h"

#include "msg.pb.h"

namespace brigade
{

namespace
{

using ProtoPkg::CSBody;

int ChefCount()
{
    return static_cast<int>(MoveableManager::Instance()->GetAllPlayers().size());
}

// Relies on the order of EnginePeriod's values: all from Init to FlagEnd count, both included. A
// battle whose end is only flagged therefore still takes steps.
bool IsBattleOn()
{
    const EnginePeriod period = EngineBattle::Instance()->GetEnginePeriod();
    return period >= EnginePeriod::Init && period <= EnginePeriod::FlagEnd;
}

/// Counts a desync against the room's allowance; false when that is spent.
bool TakeReEntry()
{
    EngineBattle& engine = *EngineBattle::Instance();
    // With a maximum of 2, the calls that find 0 and 1 succeed; the third finds 2, returns false
    // and leaves the count alone. A maximum of 0 refuses at once.
    if (engine.ReEnterTimes() >= engine.ReEnterMaxTimes())
        return false;
    engine.SetReEnterTimes(engine.ReEnterTimes() + 1);
    return true;
}

// Callback of the tip that BattleHashInconsistentNtf opens, so it runs some time after the battle
// was ended.
void EnterBattleAgain()
{
    // The connection may have ended for good while the player read: no battle would ever start again.
    if (NetManager::Instance()->IsFini(ESessionType::Battle))
        return GameStateManager::Instance()->ChangeState2GameMain();

    GameStateManager::Instance()->ChangeState2GamePlay(EngineBattle::Instance()->GetLockStepMode());
    DataStatManager::Instance()->LogAppEventChangeState2GamePlay("RecvMsg", "BattleHashInconsistentNtf");
}

/// Puts the report that this client gave the battle server into the trace.
void TraceSentReport()
{
    // An adventure without a battle server settles with the game server, in another message.
    const EngineBattle& engine = *EngineBattle::Instance();
    if (engine.GetFightMode() == FightMode::Pve && !engine.CheckNeedServer())
        return;
    const AbstractStageMode* const mode = LogicStageManager::Instance()->RaceMode();
    // Without a stage mode, or before it has a settle message, there is nothing to trace.
    if (mode && mode->SettleMsg())
        EvolutionManager::LogResult(BattleReport::Encode(*mode->SettleMsg()));
}

/// False at the first step that is malformed.
bool StoreObservedSteps(const std::vector<std::string>& steps)
{
    BattleFrame frame;
    for (const std::string& step : steps)
    {
        if (!BattleCodec::DecodeFrame(step, ChefCount(), frame))
        {
            // The steps before this one have been added and stay; the rest of the page is dropped.
            Debugger::LogError("An observed step after {0} is malformed", frame.step);
            return false;
        }
        LockStepActionManager::Instance()->AddLockStepAction(frame);
    }
    return true;
}

} // namespace

void RecvMsg::BattleFrameNtf(const Envelope& msg, int64_t time)
{
    static BattleFrame frame; // reused, so that a battle's traffic allocates nothing
    // The message is decoded last, so nothing is read for a battle that needs no server or is not
    // on.
    if (EngineBattle::Instance()->CheckNeedServer() && IsBattleOn() &&
        BattleCodec::ReadFrame(msg, ChefCount(), time, frame))
        LockStepActionManager::Instance()->AddLockStepAction(frame);
}

void RecvMsg::GetHistoryFrameRsp(const Envelope& msg, int64_t)
{
    EngineBattle& engine = *EngineBattle::Instance();
    if (!engine.CheckNeedServer())
        return;
    for (const BattleFrame& frame : BattleCodec::ReadHistory(msg, ChefCount()))
        LockStepActionManager::Instance()->AddLockStepAction(frame);
    // Lowered even when the answer held no steps, so that a further request is not held back.
    engine.SetFlagHistoryRequesting(false);
}

void RecvMsg::GetObserverBattleDataRsp(const Envelope& msg, int64_t)
{
    // A failed result and an unexpected body are treated alike: both leave a null body, which
    // calls off a running download below.
    const CSBody* const body = msg.Result() == 0 ? msg.BodyOf(CSBody::kGetObserverBattleDataRsp) : nullptr;
    ObserverRecording& recording = *ObserverRecording::Instance();
    // Match info marks the opening answer, which has the start time. It returns early and leaves
    // the history flag as it is, because no page of steps has come.
    if (body && !body->get_observer_battle_data_rsp().match_info().empty())
    {
        GameRoom::Instance()->StartTime = body->get_observer_battle_data_rsp().start_timestamp();
        if (recording.GetFrameData)
            recording.RecordFrameData(body->get_observer_battle_data_rsp());
        return;
    }

    // Whatever became of this page, the next one may be asked for.
    EngineBattle& engine = *EngineBattle::Instance();
    engine.SetFlagHistoryRequesting(false);
    if (!body)
    {
        recording.GetFrameData = false;
        return;
    }

    // Pages also come for a download, and after the end of the watching.
    const ProtoPkg::GetObserverBattleDataRsp& page = body->get_observer_battle_data_rsp();
    const std::vector<std::string> steps(page.battle_frame_info_array().begin(), page.battle_frame_info_array().end());
    // Watching and downloading are independent, so a page may feed the engine, the recording, both
    // or neither.
    const bool isWatching = IsBattleOn() && engine.GetLockStepMode() == LockStepMode::Observer;
    // A malformed step also keeps the page out of the recording, and neither the end time nor the
    // period changes.
    if (isWatching && !StoreObservedSteps(steps))
        return;
    if (isWatching || recording.GetFrameData)
        recording.AddFrames(steps);
    engine.SetObserverEndTime(page.end_timestamp());

    // A reset or an end that a step has asked for must still take place. After a reset the page is asked for again.
    const EnginePeriod period = engine.GetEnginePeriod();
    if (page.frame_end() && isWatching && period != EnginePeriod::FlagReset && period != EnginePeriod::FlagEnd)
        engine.SetEnginePeriod(EnginePeriod::WaitEnd);
}

void RecvMsg::ReportLoadingNtf(const Envelope& msg, int64_t)
{
    const CSBody* const body = msg.BodyOf(CSBody::kReportLoadingNtf);
    if (!body)
        return;
    for (const auto& item : body->report_loading_ntf().report_loading_item())
    {
        // Entries without a uid are told apart by their seat: uid 0 with seat_index 3 is reported
        // as 3.
        const uint64_t who = item.uid() != 0 ? item.uid() : item.seat_index();
        EventManager1::Instance()->TriggerEvent(BaseEventType::NotifyLoadingProgress, who, item.loading_value());
        LuaManager::Instance()->NotifyLoadingProgress(who, item.loading_value());
    }
}

void RecvMsg::BattleStartNtf(const Envelope&, int64_t)
{
    EngineBattle& engine = *EngineBattle::Instance();
    if (engine.GetEnginePeriod() == EnginePeriod::Init)
        engine.BeginBattle();
    // Set whatever the period is, so that a start arriving before the battle has reached Init is
    // not lost.
    engine.SetAutoBeginBattle(true);
}

void RecvMsg::BattleHashInconsistentNtf(const Envelope& msg, int64_t)
{
    const CSBody* const body = msg.BodyOf(CSBody::kBattleHashInconsistentNtf);
    // The body is checked first, so that an unusable message does not use up a re-entry. A usable
    // one does, even if no return is offered below.
    if (!body || !TakeReEntry())
        return;
    const auto& notice = body->battle_hash_inconsistent_ntf();
    TraceDump::OnHashInconsistent(notice.frame());

    EngineBattle& engine = *EngineBattle::Instance();
    // The trace has been dumped by now in any case. The offer also needs the server's wish, a
    // battle not past FlagEnd and an engine that has finished loading.
    if (!notice.reconnect() || engine.GetEnginePeriod() > EnginePeriod::FlagEnd || !engine.EngineLoadingReady())
        return;
    // Ended before the player answers, so the diverged battle does not run on behind the tip.
    engine.ForceEndBattle();
    Common::OpenTipOkLoading("Common_Hash_Inconsistency", "Common_Disconnected_Button", &EnterBattleAgain);
}

void RecvMsg::BattleReportNtf(const Envelope& msg, int64_t)
{
    constexpr int ReportsDisagree = -1;
    const CSBody* const body = msg.BodyOf(CSBody::kBattleReportNtf);
    if (!body)
        return;

    // An end that is due must still take place.
    if (EngineBattle& engine = *EngineBattle::Instance(); engine.GetEnginePeriod() != EnginePeriod::FlagEnd)
        engine.SetEnginePeriod(EnginePeriod::Settle);
    // The comparison comes first, so reports that agree use up no re-entry.
    if (body->battle_report_ntf().battle_statistics().win_team_flag() == ReportsDisagree && TakeReEntry())
    {
        TraceSentReport();
        // The report names no step at which the clients parted, hence -1 in place of a frame
        // number.
        TraceDump::OnHashInconsistent(-1);
    }

    NetManager& net = *NetManager::Instance();
    // The statistics are finished and the unanswered requests forgotten before the connection
    // closes, so nothing is left to be sent again.
    net.FinishNetworkBI(ESessionType::Battle);
    net.ClearSequence(ESessionType::Battle);
    net.Close(ESessionType::Battle);
}

void RecvMsg::MakeMatchNtf(const Envelope& msg, int64_t)
{
    // A message that cannot be read leaves the room's match info as it was.
    if (const std::optional<MatchInfo> match = BattleCodec::ReadMatch(msg))
        GameRoom::Instance()->SetMatchInfo(*match);
}

void RecvMsg::PlayerInfoNtf(const Envelope& msg, int64_t)
{
    const CSBody* const body = msg.BodyOf(CSBody::kPlayerInfoNtf);
    if (!body)
        return;
    PlayerInfoManager::Instance()->Init(body->player_info_ntf());

    // The player has a battle to return to.
    const ProtoComm::MatchInfo& running = body->player_info_ntf().player_info().match_info();
    // A match type of 0 means that no battle is running. The match is serialized again because
    // DecodeMatch works on bytes, and value() throws if they do not decode.
    if (running.match_type() != 0)
        GameRoom::Instance()->SetMatchInfo(BattleCodec::DecodeMatch(running.SerializeAsString()).value());
}

void RecvMsg::GetBattleCheckStatRsp(const Envelope& msg, int64_t)
{
    // The Chinese text means "desync statistics of the current version".
    if (const CSBody* const body = msg.BodyOf(CSBody::kGetBattleCheckStatRsp))
        Console::Write(LogLevel::Error, "当前版本不同步统计：" + body->get_battle_check_stat_rsp().stat());
}

} // namespace brigade
