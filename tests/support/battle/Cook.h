#pragma once

#include "support/battle/Walker.h"

#include <array>
#include <random>
#include <string_view>
#include <vector>

namespace brigade
{

/// Plays a seat by commands alone. An errand is to walk to a station and click until what the chef holds has changed.
class Cook
{
public:
    /// Follows a routine of station keys; the part after the bar repeats. A board named twice chops:
    /// "P1 T3 | t1 K1 K1 T3 T3 G1 G1 S1 S1 T3".
    Cook(LocalBattle& battle, int seat, std::string_view routine);

    /// Runs errands at random, and soon gives up each.
    Cook(LocalBattle& battle, int seat, unsigned seed);

    /// Sends the commands for the next step.
    void Play();

    /// Four cooks who keep the first kitchen busy: salads and stews on either side.
    static std::vector<Cook> OfFirstKitchen(LocalBattle& battle);

    /// Their routines, by seat.
    static constexpr std::array<std::string_view, 4> FirstKitchenRoutines{
        "P1 T6 | t1 K1 K1 T6 c1 K1 K1 T6 T6 G1 G1 S1 S1 T6", "P1 T2 | t1 K3 K3 V1 p1 K3 K3 V1 T2 V1 G2 G2 S1 S1 T2",
        "P2 T3 | t2 K4 K4 V2 p2 K4 K4 V2 T3 V2 G3 G3 S2 S2 T3", "P2 T8 | t2 K2 K2 T8 c2 K2 K2 T8 T8 G4 G4 S2 S2 T8"};

    /// Lets cooks play for so many steps, or until the battle is over.
    static void Play(LocalBattle& battle, std::vector<Cook>& cooks, int steps = Seconds(900));

    /// The guids and elements of what a chef holds.
    static std::vector<int> HandsOf(const Player& chef);

private:
    void NextErrand();

    LocalBattle& mBattle;
    int mSeat;
    Walker mWalker;
    std::vector<int> mRoutine; ///< station guids; empty for errands at random
    size_t mLoopStart = 0;
    size_t mNext = 0;
    std::minstd_rand mRandom;

    int mTarget = 0;
    int mDeadline = 0; ///< the step at which a random errand is given up
    std::vector<int> mHandsBefore;
};

} // namespace brigade
