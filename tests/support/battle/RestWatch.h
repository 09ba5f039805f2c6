#pragma once

#include "fixedpoint/FPVector.h"

#include <vector>

namespace brigade
{

class LocalBattle;
class Player;

/// Notes how long robots do nothing, although an open order lacks something that they could do. Whoever neither takes,
/// gives nor works, and stays within three units of a place, rests, also if he treads there.
class RestWatch
{
public:
    struct Rest
    {
        int seat = 0;
        int begin = 0; ///< a step
        int steps = 0;
    };

    /// Call it after every step.
    void Observe(const LocalBattle& battle);

    /// How many steps a robot has rested up to now; 0 for anybody else.
    int RestOf(size_t seat) const { return seat < mChefs.size() ? mChefs[seat].rest.steps : 0; }

    /// The longest rest of any robot.
    const Rest& Longest() const { return mLongest; }

    /// The share of the robots' time that they rested, from 0 to 1; the first five seconds of each rest do not count.
    double RestingShare() const { return mObserved > 0 ? static_cast<double>(mRested) / mObserved : 0; }

private:
    struct Chef
    {
        std::vector<int> hands;
        FPVector place; ///< where the rest began
        Rest rest;
    };

    std::vector<Chef> mChefs; ///< by seat
    Rest mLongest;
    int mObserved = 0;
    int mRested = 0;
};

} // namespace brigade
