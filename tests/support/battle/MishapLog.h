#pragma once

#include "battle/types/Team.h"
#include "core/OrderedMap.h"
#include "events/Subscription.h"
#include "support/battle/RestWatch.h"

#include <string>
#include <vector>

namespace brigade
{

/// Counts by team what makes computer chefs look foolish, as long as the team is in the race.
class MishapLog
{
public:
    struct Record
    {
        int deaths = 0;      ///< of robots
        int burnt = 0;       ///< foods in a pot or pan, whoever should have looked after them
        int longRests = 0;   ///< of more than 20 seconds, by the rules of RestWatch
        int longCarries = 0; ///< the same food in hand for more than 20 seconds

        Record& operator+=(const Record& other);

        /// The numbers as cells of a table.
        std::string Text() const;
        static constexpr const char* Headings = "deaths | burnt | rests, carries over 20 s";
    };

    MishapLog();

    /// Call it after every step.
    void Observe(const LocalBattle& battle);

    const RestWatch& Rests() const { return mRests; }

    /// The sums over all teams.
    Record All() const;

    OrderedMap<Team, Record> teams;

private:
    struct Chef
    {
        std::vector<int> hands;
        int carriedSince = 0; ///< a step
        bool rests = false;   ///< noted already
        bool carries = false;
    };

    void OnDeath(int guid);
    void OnBurn(Team team);

    RestWatch mRests;
    std::vector<Chef> mChefs; ///< by seat
    Subscription mDeaths, mBurns;
};

} // namespace brigade
