#pragma once

#include "battle/stages/modes/RankedRaceMode.h"

#include <cstdint>

namespace brigade
{

class Order;

/// Two teams play rounds; whoever serves a round's special order wins it, and a team's score is its rounds won.
class CustomerRaceMode : public RankedRaceMode
{
public:
    /// Milliseconds from the end of a round to the announcement of the reset, on to the reset, and on to the next
    /// round.
    static constexpr int RoundEndTime = 3000;
    static constexpr int PrepareRoundAnimTime = 500;
    static constexpr int WaitEndRoundAnim = 1000;

    CustomerRaceMode();

    void Initialize(const DataFormula* data) override;

    /// Also ends the round when its clock has run out.
    void Update(FP deltaTime) override;

    void Clear() override;

    /// A team has served the special order and scored for it: ends the round, or the race.
    void FinishSpecialOrder(Team team, Order* specialOrder, uint64_t playerId);

    /// Ends the round, and with the last one the race.
    void SetRoundDone();

    /// Stops the chefs, and schedules the reset of the kitchen and the next round.
    void InitEndRoundPromise();

    /// Counts the next round and winds the clock.
    void PrepareNextRound();

    /// The round being played, from 1.
    int CurrentRound() const { return mCurrentRound; }
    void SetCurrentRound(int round) { mCurrentRound = round; }

private:
    void RequestReset() const;
    void StartNextRound();

    int mRounds = 0;
    int mCurrentRound = 1;
    bool mFlagRoundDone = false;
};

} // namespace brigade
