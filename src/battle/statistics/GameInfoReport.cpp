#include "battle/statistics/GameInfoRecorder.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/orders/OrderManager.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamExtension.h"
#include "battle/stages/TeamManager.h"
#include "battle/stages/modes/LiveRaceMode.h"
#include "battle/stages/modes/PVERaceMode.h"

#include <algorithm>

#include <battle_mode_info.pb.h>
#include <chef.pb.h>

namespace brigade
{

namespace
{

/// The stage mode when it is of that kind: a school mission has its own, whatever the fight mode.
template <class Mode>
const Mode* StageModeAs()
{
    return dynamic_cast<const Mode*>(LogicStageManager::Instance()->RaceMode());
}

void AddCount(std::vector<IdAndCount>& counts, int id, int count)
{
    const auto entry = std::ranges::find(counts, id, &IdAndCount::id);
    if (entry == counts.end())
        counts.push_back({id, count});
    else
        entry->count += count;
}

std::vector<IdAndCount> ListOf(const OrderedMap<int, int>& counts)
{
    std::vector<IdAndCount> list;
    for (const auto& [id, count] : counts)
        list.push_back({id, count});
    return list;
}

AbsenceStatistics SumUp(std::span<const int> periods)
{
    AbsenceStatistics absence;
    for (const int period : periods)
    {
        absence.longest = std::max(absence.longest, period);
        absence.total += period;
        ++absence.count;
    }
    return absence;
}

std::vector<IdAndCount> ConditionValues()
{
    std::vector<IdAndCount> values;
    for (const std::unique_ptr<OverObserver>& observer : LogicStageManager::Instance()->GetOverObservers())
    {
        if (observer->Id() != 0)
            values.push_back({observer->Id(), observer->ObserverValue()});
    }
    return values;
}

/// A condition that gives stars is met when its limit is reached, one that takes them when it is not.
bool IsConditionMet(const RES::PB_BMPVE& stage, const RES::OverConditionParam& condition)
{
    const auto observers = LogicStageManager::Instance()->GetOverObservers();
    const auto observer = std::ranges::find(observers, condition.condition_id(), &OverObserver::Id);
    const bool reached = observer != observers.end() && (*observer)->ObserverValue() >= condition.condition_param();

    for (const RES::PB_OverCondition& row : stage.over_condition_array())
    {
        if (row.id_key() != condition.condition_id())
            continue;
        const auto outcome = static_cast<OverConditionWinType>(row.outcome_type());
        const bool takesStars =
            outcome == OverConditionWinType::DeductionQuit || outcome == OverConditionWinType::DeductionContinue;
        return reached != takesStars;
    }
    return reached;
}

std::vector<int> MetConditions()
{
    const auto* mode = StageModeAs<PVERaceMode>();
    const RES::PB_BMPVE* stage = mode ? mode->GetPVEData() : nullptr;
    std::vector<int> met;
    for (int i = 0; stage && i < stage->over_condition_param_array_size(); ++i)
    {
        if (IsConditionMet(*stage, stage->over_condition_param_array(i)))
            met.push_back(i + 1);
    }
    return met;
}

void ConvertConditionValues()
{
    const auto* mode = StageModeAs<PVERaceMode>();
    if (!mode)
        return;
    for (const std::unique_ptr<OverObserver>& observer : LogicStageManager::Instance()->GetOverObservers())
        observer->ConvertForReport(mode->GetBattleTime());
}

void AddScoreRaceTask(FighterTask& task, const PlayerRecord& record, Team team)
{
    task.score = record.score;
    task.finishOrderInLastMinute = record.ordersInLastMinute;
    task.scoreInLastMinute = record.scoreInLastMinute;
    if (EngineBattle::Instance()->GetLockStepMode() == LockStepMode::License)
        return;

    const TeamManager& teams = *TeamManager::Instance();
    task.scoreOverOpponent = teams.GetScore(team) - teams.GetScore(TeamExtension::Opponent(team));
    task.comeFromBehindAndWinInLast10Second = GameInfoRecorder::WinInLast10s(team);
}

void AddLiveRaceTask(FighterTask& task, Team team)
{
    if (const auto* mode = StageModeAs<LiveRaceMode>())
        task.liveRaceTime = mode->GetTeamLiveTime(team);
}

void AddEndlessTask(FighterTask& task, const PlayerRecord& record)
{
    const AbstractStageMode& mode = *LogicStageManager::Instance()->RaceMode();
    task.score = record.score;
    task.endlessTime = mode.ElapsedTime() / 1000;
    task.endlessStarCount = mode.GetStarCount();
    task.endlessCondition = ConditionValues();
}

void AddSlotMachineTask(FighterTask& task, const PlayerRecord& record, Team team)
{
    const OrderManager& orders = *OrderManager::Instance();
    task.score = record.score;
    task.finishOrderInLastMinute = record.ordersInLastMinute;
    task.scoreInLastMinute = record.scoreInLastMinute;
    task.goldenOrderCount = orders.GetGoldOrderAmount(team);
    task.silverOrderCount = orders.GetSilverOrderAmount(team);
    task.finishGoldenOrderCount = orders.GetGoldFinishedOrderNumber(team);
    task.finishSilverOrderCount = orders.GetSilverFinishedOrderNumber(team);
    task.goldenOrderGetScore = record.goldenCoins;
}

void AddPveTask(FighterTask& task, const PlayerRecord& record)
{
    task.score = record.score;
    task.endlessCondition = ConditionValues();
    task.pveStarIndex = MetConditions();
    task.pveLuckyCatOrders = record.luckyCatOrders;
}

} // namespace

BattleStatistics GameInfoRecorder::GetSendMsg(bool isEnd) const
{
    const EngineBattle& engine = *EngineBattle::Instance();
    GameRoom& room = *GameRoom::Instance();

    BattleStatistics report;
    report.fightMode = static_cast<int>(engine.GetFightMode());
    report.specFightMode = room.SpecFightMode;
    report.matchType = room.CurMatchType;
    report.battleId = room.StageId;
    report.framesPerSecond = room.FramesPerSecond;
    report.winTeamFlag = static_cast<int>(TeamManager::Instance()->GetWinnerTeam());
    report.reportSvrFrame = engine.StepCountClient();
    report.totalTime = LogicStageManager::Instance()->ElapsedTime() / 1000;
    report.statusHash = EvolutionManager::GetCurrentFrameHash();
    report.endFlag = isEnd;
    report.wonderfulScore = GetWonderfulPoints().AsInt();

    if (engine.GetFightMode() == FightMode::LiveRace)
        report.stageStatistics = GetStageStatisticsData();
    if (engine.GetFightMode() == FightMode::Pve)
    {
        report.pveStageId = room.PVEStageId;
        report.pveStageDifficulty = room.PVEDifficulty;
        ConvertConditionValues();
    }

    report.teamStatistics = GetTeamStatisticsData();
    for (const std::shared_ptr<RoomPlayer>& member : room.GetPlayer())
        report.fighterStatistics.push_back(GetStatisticsData(member.get()));
    return report;
}

std::vector<TeamStatistics> GameInfoRecorder::GetTeamStatisticsData() const
{
    std::vector<TeamStatistics> teams;
    for (const auto& [team, controller] : TeamManager::Instance()->TeamDataDict())
    {
        if (team == Team::NoTeam)
            continue;
        teams.push_back({.teamFlag = static_cast<int>(team),
                         .score = controller->Score(),
                         .rank = controller->Rank(),
                         .foodNum = GetTeamOrderCount(team),
                         .snatchCount = GetTeamRobBehaviourCount(team),
                         .overCookCount = GetTeamOverCookCount(team)});
    }
    return teams;
}

FighterStatistics GameInfoRecorder::GetStatisticsData(const RoomPlayer* member) const
{
    const uint64_t playerId = member->playerId;
    FighterStatistics fighter;
    fighter.uid = playerId;
    fighter.teamFlag = member->teamId;
    fighter.heroId = member->HeroData ? member->HeroData->id_key() : 0;
    fighter.skinId = member->HeroDisplay ? member->HeroDisplay->id_key() : 0;
    fighter.offline = SumUp(GetPlayerOffLine(playerId));
    fighter.hangUp = SumUp(GetPlayerHangUp(playerId));
    fighter.fighterTask = GetFighterTask(playerId, member->GetTeam());
    AddModeTask(fighter.fighterTask, mPlayers.Of(playerId), member->GetTeam());
    fighter.rankPa = GetBattleBehaviorScorePA(playerId).AsInt();
    fighter.rankPac = GetBattleBehaviorScorePAC(playerId, fighter.rankPa).AsInt();
    return fighter;
}

int GameInfoRecorder::GetTeamOrderCount(Team team) const
{
    int count = 0;
    for (const auto& [playerId, record] : mPlayers.Entries())
    {
        const RoomPlayer* member = GameRoom::Instance()->GetPlayer(playerId);
        if (member && member->GetTeam() == team)
            count += static_cast<int>(record.finishedOrders.size());
    }
    return count;
}

FighterTask GameInfoRecorder::GetFighterTask(uint64_t playerId, Team team) const
{
    const PlayerRecord& record = mPlayers.Of(playerId);
    FighterTask task;
    task.getFoodFromFoodBoxCount = ListOf(record.getFoodInBox);
    task.useStation = ListOf(record.useStation);
    task.useCooker = ListOf(record.useCooker);
    for (const auto& [elementId, chops] : record.chops)
    {
        task.cutFood.push_back({elementId, chops.count});
        AddCount(task.cutFoodTypeCount, chops.id, chops.count);
    }
    for (const OrderInfo& order : record.finishedOrders)
        AddCount(task.finishOrder, order.formulaId, 1);
    if (const SkillTimes* skill = GetUseSkillInfo(playerId))
        task.useSkill.push_back({skill->id, GetUseSkillCount(playerId), GetPlayerSkillHit(playerId)});

    task.orderOverTimeTimes = GetTeamOrderOverTimeCount(team);
    task.useBinCount = GetPourTotal(playerId);
    task.robToFinishOrderTimes = record.robToServe;
    task.dieCount = GetDeathCountTotal(playerId);
    task.washCount = static_cast<int>(record.washPlateTimes.size());
    task.tipsScore = GetServeOrderTips(playerId);
    task.washIn10SecondCount = GetWashPlate10S(playerId);
    task.cutIn10SecondCount = GetFinishChop10S(playerId);
    task.finishOrderIn10SecondCount = GetServeOrder10S(playerId);
    return task;
}

void GameInfoRecorder::AddModeTask(FighterTask& task, const PlayerRecord& record, Team team) const
{
    switch (EngineBattle::Instance()->GetFightMode())
    {
    case FightMode::ScoreRace:
        return AddScoreRaceTask(task, record, team);
    case FightMode::CustomerRace:
        return AddCustomerRaceTask(task, record, team);
    case FightMode::LiveRace:
        return AddLiveRaceTask(task, team);
    case FightMode::Endless:
        return AddEndlessTask(task, record);
    case FightMode::SlotMachine:
        return AddSlotMachineTask(task, record, team);
    case FightMode::Pve:
        return AddPveTask(task, record);
    case FightMode::Invalid:
        return;
    }
}

void GameInfoRecorder::AddCustomerRaceTask(FighterTask& task, const PlayerRecord& record, Team team) const
{
    if (record.winCustomers.empty())
        return;

    for (const WinCustomer& won : record.winCustomers)
    {
        task.timeToRobCustomer.push_back({won.round, won.currRoundTime});
        task.restTimeToRobCustomer.push_back({won.round, won.currRoundLeftTime});
        task.unknownFoodToRobCustomer += won.elementCount == 0 ? 1 : 0;
        task.knownFoodToRobCustomer += won.elementCount == WinCustomer::AllElements ? 1 : 0;
    }

    const auto wonForAnotherTeam = [&](const auto& entry)
    { return !entry.second.winCustomers.empty() && entry.second.winCustomers.front().team != team; };
    task.winCustomerIn2Round = std::ranges::none_of(mPlayers.Entries(), wonForAnotherTeam);
}

} // namespace brigade
