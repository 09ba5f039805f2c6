/*
 * Registers the stage's modes, its manager with the observers, and the teams with the script
 * machine. Most members are bound directly. Two adapters cover what a script cannot take as it
 * stands: SettlePacket encodes the final report into a string, and ObserversOf turns a list of
 * owning pointers into plain ones. BindStages is the only entry point and runs the three groups in
 * turn.
 */
#include "battle/engine/EngineBattle.h"
#include "battle/entities/player/Player.h"
#include "battle/properties/TeamData.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamExtension.h"
#include "battle/stages/TeamManager.h"
#include "battle/stages/modes/CustomerRaceMode.h"
#include "battle/stages/modes/LiveRaceMode.h"
#include "battle/stages/modes/PVERaceMode.h"
#include "battle/tables/DataFormula.h"
#include "bindings/Records.h"
#include "bindings/battle/BattleType.h"
#include "protocol/BattleReport.h"

#include "battle_mode_info.pb.h"
#include "battleinfo.pb.h"

namespace brigade
{
namespace
{

/// The envelope in which the last report travelled.
std::optional<std::string> SettlePacket(const AbstractStageMode& mode)
{
    // Null as long as the mode has no report, which the script sees as an absent value and not as
    // an empty string.
    const BattleStatistics* const report = mode.SettleMsg();
    if (!report)
        return std::nullopt;
    // Both conditions must hold. A PVE battle for which CheckNeedServer is true still uses
    // ReportBattleReq, like the other modes, which do not ask the engine at all.
    const bool isForGameServer =
        dynamic_cast<const PVERaceMode*>(&mode) && !EngineBattle::Instance()->CheckNeedServer();
    // The choice has to match the request in which the report was really sent, or the script would
    // read a different envelope. The request is a temporary that lasts until Encode has filled the
    // string.
    std::string packet;
    (isForGameServer ? BattleReport::PveStageEndReq(*report) : BattleReport::ReportBattleReq(*report))->Encode(packet);
    return packet;
}

// Common members are bound on AbstractStageMode, and the three modes after it name it as their
// base. SettleMsg is bound to SettlePacket, so scripts get the encoded string and not the
// statistics object.
void BindModes(ScriptMachine& scripts)
{
    using M = AbstractStageMode;
    BattleType<M>(scripts, "AbstractStageMode")
        .Value<&M::StartCount, &M::SetStartCount>()
        .Value<&M::ScoreStarCount, &M::SetScoreStarCount>()
        .Value<&M::Seconds, &M::SetSeconds>()
        .Values<&M::ElapsedTime, &M::InSuperMode, &M::DataRace>()
        .Value<&SettlePacket>("SettleMsg")
        .Queries<&M::CheckDone, &M::GetStarCount, &M::GetIncreaseTime, &M::GetReduceTime, &M::GetOrderOutReduceTime>()
        .Commands<&M::SetDone, &M::LeftSecondsAudio>()
        .Controls<&M::StartBattle, &M::SetStoryDone, &M::SendGameResult>();

    using C = CustomerRaceMode;
    BattleType<C, M>(scripts, "CustomerRaceMode")
        .Value<&C::CurrentRound, &C::SetCurrentRound>()
        .Commands<&C::SetRoundDone>();
    using L = LiveRaceMode;
    BattleType<L, M>(scripts, "LiveRaceMode")
        .Queries<&L::GetSelfTeamLefTime, &L::GetTeamLiveTime>()
        .Commands<&L::TeamFailed, &L::PlayerFailed>()
        .Controls<&L::FailedExit>();
    using P = PVERaceMode;
    BattleType<P, M>(scripts, "PVERaceMode")
        .Value<&P::HasStarted, &P::SetHasStarted>()
        .Queries<&P::GetPVEData, &P::GetBattleTime>()
        .Controls<&P::SendBattleResult>();
}

// The stage keeps ownership. The plain pointers are good only while it holds on to the observers,
// though the list itself is a fresh one.
std::vector<OverObserver*> ObserversOf(const LogicStageManager& stage)
{
    std::vector<OverObserver*> observers;
    for (const auto& observer : stage.GetOverObservers())
        observers.push_back(observer.get());
    return observers;
}

// Observers are read-only for scripts, as all their members are bound through getters. New ones
// come in through AddOverObserver on the manager.
void BindStageManager(ScriptMachine& scripts)
{
    using O = OverObserver;
    BattleType<O>(scripts, "OverObserver")
        .Values<&O::Id, &O::Limit, &O::ObserverType, &O::OutcomeType, &O::GetTeam, &O::ObserverValue, &O::IsDone,
                &O::CurStartParam, &O::StarParams>();

    using S = LogicStageManager;
    BattleType<S>(scripts, "LogicStageManager")
        .Values<&S::RaceMode, &S::ElapsedTime, &S::InLastMinute, &S::DataStage, &S::BattleMode>()
        .Value<&S::GetFireType, &S::SetFireType>()
        .Queries<&S::GetObserverValue, &S::EndTime>()
        .Query<&ObserversOf>("GetOverObservers")
        .Commands<&S::AddOverObserver, &S::ChangeCountDown, &S::RaceOver>();
}

// On a team's controller the scores have getters only and change through AddScore and ReduceScore,
// while Lose, RoundWin and Rank can be set directly. TeamManager offers score changes too.
void BindTeams(ScriptMachine& scripts)
{
    using C = TeamController;
    BattleType<C, AbstractGuidObject>(scripts, "TeamController")
        .Values<&C::GetTeam, &C::Data, &C::Score, &C::ScoreLeft10s, &C::ScoreInLast60s>()
        .Value<&C::Lose, &C::SetLose>()
        .Value<&C::RoundWin, &C::SetRoundWin>()
        .Value<&C::Rank, &C::SetRank>()
        .Commands<&C::AddScore, &C::ReduceScore>();

    using M = TeamManager;
    BattleType<M>(scripts, "TeamManager")
        .Values<&M::TeamDataDict>()
        .Switch<&M::SelfTeam, &M::SetSelfTeam>()
        .Queries<&M::GetTeamController, &M::GetScore, &M::GetWinnerTeam, &M::CheckTeamWinner,
                 &M::GetLiveRaceNotLoseTeam>()
        .Commands<&M::AddScore, &M::ReduceScore, &M::SetWinnerTeam>();

    BattleType<TeamExtension>(scripts, "TeamExtension").Queries<&TeamExtension::GetString, &TeamExtension::Opponent>();
}

} // namespace

void BindStages(ScriptMachine& scripts)
{
    BindModes(scripts);
    BindStageManager(scripts);
    BindTeams(scripts);
}

} // namespace brigade
