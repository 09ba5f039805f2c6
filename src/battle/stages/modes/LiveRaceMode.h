#pragma once

#include "battle/stages/modes/RankedRaceMode.h"
#include "core/OrderedMap.h"
#include "events/Subscription.h"

#include <vector>

namespace brigade
{

class Order;
class Player;
class StationCustomer;

/// Each team has its own clock and is eliminated when it runs out; serving adds to it and takes from the others.
class LiveRaceMode : public RankedRaceMode
{
public:
    LiveRaceMode();

    void Initialize(const DataFormula* data) override;

    /// Also runs the teams' clocks, and eliminates those that have run out.
    void Update(FP deltaTime) override;

    /// Eliminates every team that is still in the race, but one.
    void Decide(Team team, bool wins) override;

    /// Sends no report: the last one went out with the last elimination.
    void GameOver() override;

    void Clear() override;

    /// A serve adds time for the chef's team and takes time from the others.
    void OnFinishOrder(Order* order, StationCustomer* plateStationController, int score, Player* playerController);

    /// An expired order takes time from its team.
    void OnOrderTimeOut(Order* order);

    /// Runs the clock of every team that is still in the race.
    void UpdateLeftTime(FP deltaTime);

    /// Eliminates the teams whose time ran out in this step, all with one rank, and reports it.
    void CheckGameResult();

    /// Takes a team out of the race with its chefs and its orders.
    void TeamFailed(Team team, int rank);

    /// Takes a chef out of the race.
    void PlayerFailed(Player* player);

    /// The local player leaves after being eliminated.
    void FailedExit();

    /// The milliseconds that the local team has left.
    FP GetSelfTeamLefTime() const;

    /// The stage time at which the race ended for a team; 0, which is logged, while it is still in it.
    int GetTeamLiveTime(Team team) const;

private:
    struct TeamClock
    {
        FP leftTime;
        bool failed = false;
    };

    Team DecideWinner() override;
    void TakeTime(Team team, TeamClock& clock, FP amount);
    void CheckTimeUp(Team team, const TeamClock& clock);
    void RankSurvivors();

    OrderedMap<Team, TeamClock> mClocks; ///< in ascending order
    OrderedMap<Team, int> mLiveTimes;
    std::vector<Team> mFrameLoseTeams; ///< whose time ran out in this step, in that order
    Subscription mFinishOrder;
    Subscription mOrderTimeOut;
};

} // namespace brigade
