/*
 * Keeps a countdown per team and eliminates teams whose time is spent. Serves, expired orders,
 * Decide and the passing of time lower the clocks, and CheckTimeUp then lists a spent team in
 * mFrameLoseTeams. Listing alone eliminates nobody: CheckGameResult, run at the end of Update and
 * of Decide, works through the list, so teams that fall in one step are treated alike. When fewer
 * than two teams remain, it ranks the survivor, ends the race and sends the last report.
 */
#include "battle/stages/modes/LiveRaceMode.h"

#include "battle/ai/decisions/AiComponent.h"
#include "battle/ai/navigation/NavigateComponent.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/StepListener.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderBaseMode.h"
#include "battle/orders/OrderManager.h"
#include "battle/ports/BattleServer.h"
#include "battle/stages/TeamExtension.h"
#include "battle/stages/TeamManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "battle/tables/DataFormula.h"
#include "core/Debugger.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

#include <algorithm>

namespace brigade
{

LiveRaceMode::LiveRaceMode() : RankedRaceMode({"Rank_Mode3_Enter", "Rank_Mode3_Finish", "Rank_Mode3_Win"})
{
}

void LiveRaceMode::Initialize(const DataFormula* data)
{
    RankedRaceMode::Initialize(data);
    if (data->FinishIncreaseTime() == 0 && data->FinishReduceTime() == 0)
        Debugger::LogError("No dish changes a clock in the live race {0}: its row of `order` has neither "
                           "serve_increase_time nor serve_reduce_time",
                           data->Id());

    // Only teams with a controller get a clock. Code that has found a team's clock therefore uses
    // its controller without a null check.
    for (const Team team : PlayingTeams)
    {
        if (TeamManager::Instance()->GetTeamController(team))
            mClocks.Add(team, {.leftTime = data->BattleTime()});
    }
    mFinishOrder =
        EventManager.Subscribe(EventToLogic::EVT_FINISH_ORDER, ListenInStep<&LiveRaceMode::OnFinishOrder>(this));
    mOrderTimeOut =
        EventManager.Subscribe(EventToLogic::EVT_ORDER_TIME_OUT, ListenInStep<&LiveRaceMode::OnOrderTimeOut>(this));
    LogEnter();
}

void LiveRaceMode::Update(FP deltaTime)
{
    RankedRaceMode::Update(deltaTime);
    // The clocks run before the check, so time lost to orders earlier in the step and time lost to
    // this tick are judged together.
    UpdateLeftTime(deltaTime);
    CheckGameResult();
}

void LiveRaceMode::Decide(Team team, bool wins)
{
    // With wins true only the team itself can survive; otherwise it is the first other team still
    // in. Of A, B and C, Decide(B, false) keeps A and drops B and C. If nobody fits, everyone
    // still in drops out.
    const auto survivor = std::ranges::find_if(mClocks, [&](const auto& entry)
                                               { return !entry.second.failed && (entry.first == team) == wins; });
    for (auto& [loser, clock] : mClocks)
    {
        // The amount is passed by value, so the clock falls to exactly 0 while the event still
        // reports the whole time taken.
        if (!clock.failed && (survivor == mClocks.end() || loser != survivor->first))
            TakeTime(loser, clock, clock.leftTime);
    }
    CheckGameResult();
}

void LiveRaceMode::GameOver()
{
    DispatchEvent(EventToView::EVT_TIME_UP);
    ReportOutcome();
    LogFinish();
}

void LiveRaceMode::Clear()
{
    EvolutionManager::LogTrack(TraceId::LiveRaceModeClear);
    RankedRaceMode::Clear();
    mClocks.clear();
    mLiveTimes.clear();
    mFrameLoseTeams.clear();
    mFinishOrder.Cancel();
    mOrderTimeOut.Cancel();
}

void LiveRaceMode::OnFinishOrder(Order*, StationCustomer*, int, Player* playerController)
{
    const Team server = playerController ? playerController->GetTeam() : Team::NoTeam;
    TeamClock* own = mClocks.Find(server);
    if (!own)
        return;

    // The gain depends on the time left before it is added, and each rival's loss below on that
    // rival's own clock.
    const FP gain = GetIncreaseTime(own->leftTime);
    own->leftTime += gain;
    DispatchEvent(EventToView::EVT_ADD_LIVE_RACE_TIME, server, gain);

    for (auto& [team, clock] : mClocks)
    {
        if (team != server && !clock.failed)
            TakeTime(team, clock, GetReduceTime(clock.leftTime));
    }
}

void LiveRaceMode::OnOrderTimeOut(Order* order)
{
    const Team team = order->GetTeam();
    TeamClock* clock = mClocks.Find(team);
    // An eliminated team keeps its entry in mClocks, so finding a clock does not prove that the
    // team is still racing.
    if (clock && !TeamManager::Instance()->GetTeamController(team)->Lose())
        TakeTime(team, *clock, GetOrderOutReduceTime(clock->leftTime));
}

void LiveRaceMode::UpdateLeftTime(FP deltaTime)
{
    for (auto& [team, clock] : mClocks)
    {
        if (clock.failed && clock.leftTime <= 0)
            continue;
        clock.leftTime -= deltaTime;
        DispatchEvent(EventToView::EVT_UPDATE_SUB_LIVE_RACE_TIME, team, clock.leftTime);
        CheckTimeUp(team, clock);
    }
}

void LiveRaceMode::CheckGameResult()
{
    if (mFrameLoseTeams.empty())
        return;

    const TeamManager& teams = *TeamManager::Instance();
    // The rank is the number of teams still in, read once before the loop changes it. If two of
    // three fail together, both get 3 and the survivor gets 1; if the last two fail together, both
    // get 2 and nobody wins.
    const int rank = teams.GetLiveRaceNotLoseTeam();
    for (size_t i = 0; i < mFrameLoseTeams.size(); ++i)
        TeamFailed(mFrameLoseTeams[i], rank);
    DispatchEvent(EventToView::EVT_BEGIN_DEATH_ANIM);
    GameInfoRecorder::Instance()->RecordLiveRaceLose(mFrameLoseTeams, EngineBattle::Instance()->StepCountClient());
    mFrameLoseTeams.clear();

    const bool isEnd = teams.GetLiveRaceNotLoseTeam() < 2;
    if (isEnd)
    {
        // Must precede SetDone, which through the base class calls DecideWinner, and that looks
        // for the team with rank 1.
        RankSurvivors();
        SetDone();

        // The engine closes them one step later, when this report has gone out.
        for (Player* chef : MoveableManager::Instance()->GetAllPlayers())
            chef->CloseMonitors();
    }
    BattleServer::Instance().SendResult(Settle(isEnd));
}

void LiveRaceMode::TeamFailed(Team team, int rank)
{
    // This check and the one on the rank come before the first change, so a rejected call leaves
    // the clock, the record and the orders untouched.
    TeamClock* clock = mClocks.Find(team);
    if (!clock || clock->failed)
        return Debugger::LogError("team failed, team = {0}", TeamExtension::GetString(team));

    TeamController& record = *TeamManager::Instance()->GetTeamController(team);
    if (rank == 0)
    {
        return Debugger::LogError("team rank error, team = {0},curr_rank = {1}, input_rank = {2}",
                                  TeamExtension::GetString(team), record.Rank(), rank);
    }

    clock->failed = true;
    record.SetLose(true);
    record.SetRank(rank);
    mLiveTimes.Add(team, ElapsedTime());

    // The event comes before and after the chefs and orders go; both feed the state hash.
    DispatchEvent(EventToView::EVT_TEAM_LIVERACE_FAILED, team);
    for (Player* chef : MoveableManager::Instance()->GetAllPlayers())
    {
        if (chef->GetTeam() == team)
            PlayerFailed(chef);
    }
    OrderManager::Instance()->Mode()->DeleteTeamOrder(team);
    DispatchEvent(EventToView::EVT_TEAM_LIVERACE_FAILED, team);
}

void LiveRaceMode::PlayerFailed(Player* player)
{
    player->SetFailed(true);
    player->CloseMonitors(); // whoever watches on is not idle
    if (AiComponent* ai = player->AIComponent())
        ai->Clear();

    // No command will end what he has begun.
    player->TryStopPush();
    for (const PlayerStateType work : {PlayerStateType::Cut, PlayerStateType::Wash, PlayerStateType::Fishing})
        player->ExitState(work);
    if (NavigateComponent* navigation = player->GetNavigateComponent())
        navigation->Stop();

    // Others may need the stool that he carries.
    if (auto* const carried = As<Station>(player->GetTopContent()))
    {
        // Reached only when the top of what he carries is a station; other contents are left as
        // they are here.
        carried->OnDeath(DeathTriggerType::Normal);
        player->ExitState(PlayerStateType::Serve);
    }
    DispatchEvent(EventToView::EVT_PLAYER_FAILED, player->GetTeam());
}

void LiveRaceMode::FailedExit()
{
    SetDone();
    BattleServer::Instance().CloseBattleSession();
}

FP LiveRaceMode::GetSelfTeamLefTime() const
{
    const TeamClock* clock = mClocks.Find(TeamManager::Instance()->SelfTeam());
    // A local team without a clock gets 0, the same as one whose time has just run out.
    return clock ? clock->leftTime : FP::Zero;
}

int LiveRaceMode::GetTeamLiveTime(Team team) const
{
    if (const int* time = mLiveTimes.Find(team))
        return *time;

    Debugger::Log(" LiveRace model settlement not found time, teamId = {0} ", static_cast<int>(team));
    return 0;
}

Team LiveRaceMode::DecideWinner()
{
    // No rank 1 is found when the last teams fell in the same step; the race then has no winner.
    for (const auto& [team, record] : TeamManager::Instance()->TeamDataDict())
    {
        if (team != Team::NoTeam && record->Rank() == 1)
            return team;
    }
    return Team::NoTeam;
}

void LiveRaceMode::TakeTime(Team team, TeamClock& clock, FP amount)
{
    clock.leftTime -= amount;
    DispatchEvent(EventToView::EVT_SUB_LIVE_RACE_TIME, team, amount);
    CheckTimeUp(team, clock);
}

void LiveRaceMode::CheckTimeUp(Team team, const TeamClock& clock)
{
    // Several deductions can hit a team in one step, and the search lists it only once. A second
    // entry would reach TeamFailed after the team has failed and be logged as an error.
    if (clock.leftTime <= 0 && std::ranges::find(mFrameLoseTeams, team) == mFrameLoseTeams.end())
        mFrameLoseTeams.push_back(team);
}

void LiveRaceMode::RankSurvivors()
{
    for (const auto& [team, record] : TeamManager::Instance()->TeamDataDict())
    {
        // Eliminated teams got their rank and time in TeamFailed; only a team still in takes rank
        // 1 and the current stage time.
        if (team == Team::NoTeam || record->Lose())
            continue;
        record->SetRank(1);
        mLiveTimes.Add(team, ElapsedTime());
    }
}

} // namespace brigade
