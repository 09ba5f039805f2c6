/*
 * Assembles the statistics report of a battle from the recorder's own records and the present
 * state of the engine, room, stage and team singletons. GetSendMsg is the way in: it fills the
 * battle-wide fields, then adds an entry for each real team and one for each room member. A
 * member's entry nests a task summary, which the fight mode may extend, and two behaviour scores,
 * the second computed from the first. Everything is read at the moment of the call, so a report
 * describes the battle so far.
 */
#include "battle/statistics/GameInfoRecorder.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/stages/FightModeParts.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamManager.h"
#include "battle/stages/modes/PVERaceMode.h"

#include <algorithm>

#include <chef.pb.h>

namespace brigade
{

namespace
{

// Keeps one entry per id, in the order in which the ids first appear: a known id has its count
// raised, a new one is appended.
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

// Periods of 3, 8 and 5 raise longest to 8 and add 16 to total and 3 to count. An empty list
// returns AbsenceStatistics as constructed.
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

void ConvertConditionValues()
{
    // A school mission has a stage mode of its own, whatever the fight mode.
    const auto* mode = dynamic_cast<const PVERaceMode*>(LogicStageManager::Instance()->RaceMode());
    if (!mode)
        return;
    // Happens on each GetSendMsg call in a Pve battle, with the battle time of that moment, not
    // just for the closing report.
    for (const std::unique_ptr<OverObserver>& observer : LogicStageManager::Instance()->GetOverObservers())
        observer->ConvertForReport(mode->GetBattleTime());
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
    // Milliseconds become whole seconds and the remainder is dropped: 59999 gives 59.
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
    // A member without a hero or skin row is still reported, with id 0.
    fighter.heroId = member->HeroData ? member->HeroData->id_key() : 0;
    fighter.skinId = member->HeroDisplay ? member->HeroDisplay->id_key() : 0;
    fighter.offline = SumUp(GetPlayerOffLine(playerId));
    fighter.hangUp = SumUp(GetPlayerHangUp(playerId));
    fighter.fighterTask = GetFighterTask(playerId, member->GetTeam());
    const FightModeParts* mode = FightModeParts::Find(EngineBattle::Instance()->GetFightMode());
    // Has to follow GetFighterTask, whose result would otherwise overwrite what the mode adds. A
    // mode without this hook leaves the task as it is.
    if (mode && mode->addTask)
        mode->addTask(fighter.fighterTask, mPlayers.Of(playerId), member->GetTeam());
    fighter.rankPa = GetBattleBehaviorScorePA(playerId).AsInt();
    // Starts from the integer just stored in rankPa, so the fraction of the first score does not
    // reach the second.
    fighter.rankPac = GetBattleBehaviorScorePAC(playerId, fighter.rankPa).AsInt();
    return fighter;
}

int GameInfoRecorder::GetTeamOrderCount(Team team) const
{
    int count = 0;
    for (const auto& [playerId, record] : mPlayers.Entries())
    {
        const RoomPlayer* member = GameRoom::Instance()->GetPlayer(playerId);
        // Records carry no team, so it is looked up in the room; a recorded player whom the room
        // does not find counts for no team.
        if (member && member->GetTeam() == team)
            count += static_cast<int>(record.finishedOrders.size());
    }
    return count;
}

bool GameInfoRecorder::OnlyWinnerOfCustomers(Team team) const
{
    // Compares just the first customer each player won; players who won none are passed over. If
    // nobody has won a customer yet, the answer is therefore true for whichever team is asked
    // about.
    const auto wonForAnotherTeam = [&](const auto& entry)
    { return !entry.second.winCustomers.empty() && entry.second.winCustomers.front().team != team; };
    return std::ranges::none_of(mPlayers.Entries(), wonForAnotherTeam);
}

FighterTask GameInfoRecorder::GetFighterTask(uint64_t playerId, Team team) const
{
    // A player with no records reads as the shared empty record, which leaves the lists below
    // empty. Writing a new key to mPlayers while this reference is held would invalidate it.
    const PlayerRecord& record = mPlayers.Of(playerId);
    FighterTask task;
    task.getFoodFromFoodBoxCount = ListOf(record.getFoodInBox);
    task.useStation = ListOf(record.useStation);
    task.useCooker = ListOf(record.useCooker);
    // Chops are listed twice: per element, and summed per chops.id. Two elements with the same
    // chops.id, chopped 3 and 2 times, give two entries in cutFood but a single one of 5 in
    // cutFoodTypeCount.
    for (const auto& [elementId, chops] : record.chops)
    {
        task.cutFood.push_back({elementId, chops.count});
        AddCount(task.cutFoodTypeCount, chops.id, chops.count);
    }
    for (const OrderInfo& order : record.finishedOrders)
        AddCount(task.finishOrder, order.formulaId, 1);
    if (const SkillTimes* skill = GetUseSkillInfo(playerId))
        task.useSkill.push_back({skill->id, GetUseSkillCount(playerId), GetPlayerSkillHit(playerId)});

    // This is a team figure, repeated for each member, so adding it up over the fighters of a team
    // would count it several times.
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

} // namespace brigade
