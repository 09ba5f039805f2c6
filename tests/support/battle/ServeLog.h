#pragma once

#include "battle/types/Team.h"
#include "core/OrderedMap.h"
#include "events/Subscription.h"

#include <functional>
#include <map>

namespace brigade
{

class LocalBattle;
class Order;
class Player;
class StationCustomer;

/// Counts what each team serves, and how long it lets orders wait.
class ServeLog
{
public:
    struct Record
    {
        int dishes = 0;
        int pause = 0;        ///< steps with open orders since the last dish
        int longestPause = 0; ///< in steps
    };

    ServeLog();

    /// Runs the battle to its end and measures the pauses; false when it does not end. `beforeStep` may play seats.
    bool Watch(LocalBattle& battle, const std::function<void()>& beforeStep = {});

    /// Adds a step to the pause of each team that has open orders.
    void CountPauses();

    /// The longest pause of any team, in steps.
    int LongestPause() const;

    /// All dishes of all teams.
    int Dishes() const;

    OrderedMap<Team, Record> teams;
    std::map<int, int> dishesByFormula; ///< of all teams

private:
    void OnServe(Order* order, StationCustomer* table, int score, Player* chef);

    Subscription mServes;
};

} // namespace brigade
