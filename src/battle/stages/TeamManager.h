#pragma once

#include "battle/entities/AbstractEventable.h"
#include "battle/stages/TeamController.h"
#include "battle/types/Team.h"
#include "core/OrderedMap.h"
#include "core/Singleton.h"
#include "fixedpoint/FP.h"

#include <cstdint>

namespace brigade
{

/// The teams of the battle: their scores, the winner, and which of them is the local player's.
class TeamManager : public AbstractEventable, public Singleton<TeamManager>
{
public:
    /// Makes a record for NoTeam and for each team that has members in the room.
    void Init();

    /// Gives each team's property set its initial values.
    void InitTeamData();

    /// Steps every record.
    void Update(FP deltaTime);

    /// Gives the records back, and forgets the winner and the local team.
    void Clear() override;

    /// The record of a team; null when the team takes no part.
    TeamController* GetTeamController(Team team) const;

    /// All records: NoTeam's first, then the others in ascending order.
    const OrderedMap<Team, TeamController*>& TeamDataDict() const { return mTeams; }

    /// Adds to a team's score, and tells both buses. The player id is 0 when nobody scored.
    void AddScore(Team team, FP score, uint64_t playerId);

    /// Lowers a team's score, and tells both buses.
    void ReduceScore(Team team, FP score);

    /// A team's score; 0 when it takes no part.
    int GetScore(Team team) const;

    /// The winner that the stage mode decided; NoTeam for a draw, and until then.
    Team GetWinnerTeam() const { return mWinnerTeam; }
    void SetWinnerTeam(Team team) { mWinnerTeam = team; }
    bool CheckTeamWinner(Team team) const { return team == mWinnerTeam; }

    /// How many teams take part and are not eliminated.
    int GetLiveRaceNotLoseTeam() const;

    /// The local player's team. Nothing that feeds the state hash may depend on it.
    Team SelfTeam() const { return mSelfTeam; }
    void SetSelfTeam(Team team) { mSelfTeam = team; }

private:
    void AddTeam(Team team);
    void RecordLeadChange(Team team, FP score) const;
    void AnnounceScore(const TeamController& record, FP change);

    OrderedMap<Team, TeamController*> mTeams;
    Team mSelfTeam = Team::TeamA;
    Team mWinnerTeam = Team::NoTeam;
};

} // namespace brigade
