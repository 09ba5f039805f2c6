/*
 * Holds one pooled TeamController per participating team and sends each score change through it.
 * AddScore first feeds the statistics, then changes the record, then announces the new total to
 * the logic and view buses. Init builds the records from the room's players, InitTeamData must
 * follow it to fill their properties, and Clear returns the records to BattlePool.
 */
#include "battle/stages/TeamManager.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/BattlePool.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamExtension.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

#include <algorithm>

namespace brigade
{

void TeamManager::Init()
{
    mWinnerTeam = Team::NoTeam;
    mTeams.clear();
    // Added first and without asking for members, so this record exists even in an empty room and
    // leads the iteration order.
    AddTeam(Team::NoTeam);
    for (const Team team : PlayingTeams)
    {
        if (!GameRoom::Instance()->GetPlayerByTeam(team).empty())
            AddTeam(team);
    }
}

void TeamManager::InitTeamData()
{
    for (const auto& [team, record] : mTeams)
        record->InitData();
}

void TeamManager::Update(FP deltaTime)
{
    for (const auto& [team, record] : mTeams)
        record->Update(deltaTime);
}

void TeamManager::Clear()
{
    EvolutionManager::LogTrack(TraceId::TeamManagerClear);
    for (const auto& [team, record] : mTeams)
    {
        // Other clients trace nothing for the record of no team, and two clears for each of the others.
        if (team == Team::NoTeam)
        {
            // Lasts until the continue leaves this block, so it covers this one Put and nothing
            // that follows.
            const UntracedScope untraced;
            BattlePool::Put(record);
            continue;
        }
        record->Clear();
        BattlePool::Put(record);
    }
    mTeams.clear();
    mSelfTeam = Team::TeamA;
    mWinnerTeam = Team::NoTeam;
}

TeamController* TeamManager::GetTeamController(Team team) const
{
    // Find gives a pointer to the stored pointer: null means that the team has no entry, and one
    // dereference yields the record.
    TeamController* const* record = mTeams.Find(team);
    return record ? *record : nullptr;
}

void TeamManager::AddScore(Team team, FP score, uint64_t playerId)
{
    // Must run before the record changes, because it reads the current scores as the old ones and
    // adds the gain itself. Both statistics calls also run for a team without a record, since the
    // null check comes after them.
    RecordLeadChange(team, score);
    GameInfoRecorder::Instance()->RecordTeamAddScore(playerId, team, score, mTeams);

    TeamController* record = GetTeamController(team);
    if (!record)
        return;
    record->AddScore(score, playerId);
    AnnounceScore(*record, score);
}

void TeamManager::ReduceScore(Team team, FP score)
{
    TeamController* record = GetTeamController(team);
    if (!record)
        return;
    record->ReduceScore(score);
    AnnounceScore(*record, score);
}

int TeamManager::GetScore(Team team) const
{
    const TeamController* record = GetTeamController(team);
    return record ? record->Score() : 0;
}

int TeamManager::GetLiveRaceNotLoseTeam() const
{
    // The NoTeam record is in the map but does not compete, so it must not be counted as a
    // survivor.
    const auto isRacing = [](const auto& entry) { return entry.first != Team::NoTeam && !entry.second->Lose(); };
    return static_cast<int>(std::ranges::count_if(mTeams, isRacing));
}

void TeamManager::AddTeam(Team team)
{
    TeamController* record = BattlePool::Get<TeamController>();
    record->Reset(team);
    mTeams.Add(team, record);
}

void TeamManager::RecordLeadChange(Team team, FP score) const
{
    if (EngineBattle::Instance()->GetFightMode() != FightMode::ScoreRace ||
        GameRoom::Instance()->GetPlayer().size() < 2)
        return;

    // Predicts a side's score after the gain. With A at 10, B at 12 and 5 points for A, the
    // recorder gets 10 and 12 as before, 15 and 12 as after, and can see the lead change hands.
    const auto after = [&](Team side) { return GetScore(side) + (side == team ? score.AsInt() : 0); };
    GameInfoRecorder::Instance()->RecordComeFromBehindTime(GetScore(Team::TeamA), GetScore(Team::TeamB),
                                                           after(Team::TeamA), after(Team::TeamB),
                                                           LogicStageManager::Instance()->InLastMinute());
}

// The change is passed on as requested, not as applied: adding -5 to a score of 3 announces -5
// together with a total of 0.
void TeamManager::AnnounceScore(const TeamController& record, FP change)
{
    const Team team = record.GetTeam();
    LogicEventManager.DispatchEvent(EventToLogic::EVT_CHANGED_SCORE, record.Score(), team);
    DispatchEvent(EventToView::EVT_CHANGE_SCORE, change, record.Score(), team, static_cast<int>(team));
}

} // namespace brigade
