/*
 * Runs a ranked race in which the playing teams' scores also change by a configured amount at a
 * configured interval. Initialize reads both options, Update gathers time and triggers the grants,
 * and DecideWinner ranks the teams by score.
 */
#include "battle/stages/modes/SlotMachineMode.h"

#include "battle/stages/TeamExtension.h"
#include "battle/stages/TeamManager.h"
#include "config/DataManager.h"

#include <algorithm>

#include <keywords_client.pb.h>

namespace brigade
{

SlotMachineMode::SlotMachineMode()
    : RankedRaceMode({"Rank_SlotMachine_Enter", "Rank_SlotMachine_Finish", "Rank_SlotMachine_Win"})
{
}

void SlotMachineMode::Initialize(const DataFormula* data)
{
    RankedRaceMode::Initialize(data);
    mAutoIncrementInterval = DataManager::Instance()->GetBattleOptionValue(RES::SLOT_MACHINE_AUTO_INCREMENT_INTERVAL);
    mAutoIncrementGold = DataManager::Instance()->GetBattleOptionValue(RES::SLOT_MACHINE_AUTO_INCREMENT_GOLD);
    AddClockCondition(OverConditionWinType::Quit);
    LogEnter();
}

void SlotMachineMode::Update(FP deltaTime)
{
    RankedRaceMode::Update(deltaTime);
    // An interval of zero or less turns the grants off.
    if (mAutoIncrementInterval <= 0)
        return;

    mRestoreGoldTime += deltaTime;
    if (mRestoreGoldTime < mAutoIncrementInterval)
        return;
    // The excess is dropped: with an interval of 5, a sum of 5.2 grants once and counts on from 0.
    mRestoreGoldTime = 0;
    GrantGold();
}

Team SlotMachineMode::DecideWinner()
{
    const TeamManager& teams = *TeamManager::Instance();
    Team winner = Team::NoTeam;
    bool allTied = true;
    for (const auto& [team, record] : teams.TeamDataDict())
    {
        if (team == Team::NoTeam)
            continue;

        const auto isRicher = [&, gold = record->Score()](Team other) { return teams.GetScore(other) > gold; };
        // One more than the number of richer teams, so ties share a rank: 50, 30, 30, 10 give 1,
        // 2, 2, 4.
        record->SetRank(1 + static_cast<int>(std::ranges::count_if(PlayingTeams, isRicher)));
        if (record->Rank() > 1)
            allTied = false;
        else if (winner == Team::NoTeam)
            winner = team;
    }
    return allTied ? Team::NoTeam : winner;
}

void SlotMachineMode::GrantGold() const
{
    for (const Team team : PlayingTeams)
    {
        // The sign picks the call, so ReduceScore gets a positive amount: -20 becomes a reduction
        // by 20.
        if (mAutoIncrementGold > 0)
            TeamManager::Instance()->AddScore(team, mAutoIncrementGold, 0);
        else if (mAutoIncrementGold < 0)
            TeamManager::Instance()->ReduceScore(team, -mAutoIncrementGold);
    }
}

} // namespace brigade
