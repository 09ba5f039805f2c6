#pragma once

#include "support/battle/Walker.h"

#include <random>
#include <vector>

namespace brigade
{

class AbstractMoveable;
class Food;
class Order;
class Player;
class Station;
enum class ContainerType : int;

/// Plays a seat as a beginner does: he looks at the first order, does the next thing that it needs, and thinks before
/// each press. He sees what any player sees, plans nothing ahead, and waits beside a pot.
class OrderCook
{
public:
    /// He thinks between so long and twice as long before each press, in steps.
    OrderCook(LocalBattle& battle, int seat, int thinkingSteps, unsigned seed);

    /// Sends the commands for the next step.
    void Play();

private:
    /// Rides the ferry while there is nothing to do on this side; whether he is on his way.
    bool Cross(const Station* next);

    const Station* NextStation();
    const Station* WithEmptyHands(const Order& order);
    const Station* WithFood(const Order& order, const Food& food);
    const Station* WithPlate(const Order& order, const Food* dish);
    const Station* Prepare(const Order& order, const std::vector<int>& missing);

    const Order* ChooseOrder() const;
    const Station* ToolFor(const Order& order, int element, ContainerType tool) const;
    const Station* CleanPlate() const;
    const Station* ToWash() const;
    const Station* EmptyTable() const;

    bool IsOurs(const Station& station) const;
    bool CanReach(const Station& station) const;

    /// Whether it is a table at a floor that he cannot reach: what lies there is for those who stand on that.
    bool IsGiven(const Station& station) const;

    template <class Condition>
    const Station* Nearest(const Condition& isWanted) const;

    LocalBattle& mBattle;
    int mSeat;
    Walker mWalker;
    int mThinkingSteps;
    std::minstd_rand mRandom;
    int mNextPress = 0;
    bool mGoesAcross = false;
    std::vector<int> mHandsBefore;
};

} // namespace brigade
