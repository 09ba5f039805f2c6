#pragma once

#include "support/battle/Walker.h"

#include <random>

namespace brigade
{

/// Plays a seat by commands alone, and does whatever a player can do, sensible or not: clicks on everything, pushes and
/// carries what moves, walks off the floor, goes offline and comes back. Now and then an accident kills it.
class RandomChef
{
public:
    RandomChef(LocalBattle& battle, int seat, unsigned seed)
        : mBattle(battle), mSeat(seat), mWalker(battle, seat), mRandom(seed)
    {
    }

    /// Sends the commands for the next step.
    void Play();

    /// Lets chefs push or carry every third table of a map.
    static void LoosenTables(PB_MapStationData::PB_MapStations& map);

private:
    enum class Pursuit
    {
        Station, ///< walks to a station and clicks there
        Stroll,  ///< walks straight on, over any edge, and clicks on the way
        Rest,    ///< stands still
        Away     ///< is offline
    };

    void NextPursuit();
    void ChooseStation();
    void SendStatus(StatusCommandType status);
    int Below(int limit) { return static_cast<int>(mRandom() % static_cast<unsigned>(limit)); }

    LocalBattle& mBattle;
    int mSeat;
    Walker mWalker;
    std::minstd_rand mRandom;

    Pursuit mPursuit = Pursuit::Rest;
    int mDeadline = 0;   ///< the step at which the pursuit ends
    int mTarget = 0;     ///< the station's guid
    FPVector mDirection; ///< of the stroll
};

} // namespace brigade
