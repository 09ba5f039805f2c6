#pragma once

#include "battle/entities/AbstractGuidObject.h"
#include "battle/types/Team.h"
#include "fixedpoint/FP.h"

#include <cstdint>

namespace brigade
{

class TeamData;

/// The score record of one team, and the owner of the team's properties.
class TeamController : public AbstractGuidObject
{
public:
    /// Starts a new life for a team, with a new guid and a new property set.
    void Reset(Team team);

    /// Gives the property set its initial values.
    void InitData();

    /// Steps the team's buffs, and notes the score at ten seconds before the end of a score race.
    void Update(FP deltaTime);

    /// Adds the integer part of a score; the total never falls below 0. The player id is 0 when nobody scored.
    void AddScore(FP score, uint64_t playerId);

    /// Takes the integer part of a score away; the total never falls below 0.
    void ReduceScore(FP score);

    /// Gives the property set back.
    void Clear() override;

    Team GetTeam() const { return mState.team; }
    void SetTeam(Team team) { mState.team = team; }

    /// The team's properties.
    TeamData* Data() const { return mState.data; }
    void SetData(TeamData* data) { mState.data = data; }

    int Score() const { return mState.score; }

    /// The score when a score race had ten seconds left; 0 before that.
    int ScoreLeft10s() const { return mState.scoreLeft10s; }

    /// What the team has scored in the last minute of the battle.
    int ScoreInLast60s() const { return mState.scoreInLast60s; }

    /// Whether the team was eliminated from a live race.
    bool Lose() const { return mState.lose; }
    void SetLose(bool lose) { mState.lose = lose; }

    /// Whether the team won the current round; setting it tells the view.
    bool RoundWin() const { return mState.roundWin; }
    void SetRoundWin(bool roundWin);

    /// The team's place in a live race or slot-machine race, from 1; 0 until it is decided.
    int Rank() const { return mState.rank; }
    void SetRank(int rank) { mState.rank = rank; }

private:
    struct State
    {
        Team team = Team::NoTeam;
        TeamData* data = nullptr;
        int score = 0;
        int scoreLeft10s = 0;
        int scoreInLast60s = 0;
        int rank = 0;
        bool hasRecordScore = false; ///< scoreLeft10s has been taken
        bool lose = false;
        bool roundWin = false;
    };

    State mState;
};

} // namespace brigade
