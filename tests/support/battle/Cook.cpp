/*
 * Plays a chef's seat by commands, along a fixed list of stations or with random targets. Play
 * chooses a new errand when the chef's hands have changed, lets the Walker approach and clicks now
 * and then. The battle has to run between two calls; the static Play alternates both for a group
 * of cooks.
 */
#include "support/battle/Cook.h"

#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"

#include <sstream>

namespace brigade
{

Cook::Cook(LocalBattle& battle, int seat, std::string_view routine) : Cook(battle, seat, 1u)
{
    std::istringstream keys{std::string(routine)};
    for (std::string key; keys >> key;)
    {
        // "P1 T3 | t1 K1" gives four guids and a loop start of 2, so K1 is followed by t1 again.
        if (key == "|")
            mLoopStart = mRoutine.size();
        else
            mRoutine.push_back(LocalBattle::StationOf(key).GetGuid());
    }
}

Cook::Cook(LocalBattle& battle, int seat, unsigned seed)
    : mBattle(battle), mSeat(seat), mWalker(battle, seat), mRandom(seed)
{
}

void Cook::Play()
{
    if (mBattle.Step() % 2 != 0)
        return;
    // Only random errands have a deadline; a routine waits at its station until the hands change.
    if (mTarget == 0 || HandsOf(mBattle.Chef(mSeat)) != mHandsBefore ||
        (mRoutine.empty() && mBattle.Step() >= mDeadline))
        NextErrand();

    const Station* const station = MoveableManager::Instance()->Get<Station>(mTarget);
    // Approach comes first because it has to steer at every even step, while clicks go out only at
    // every sixth.
    if (station && mWalker.Approach(*station) && mBattle.Step() % 6 == 0)
        mBattle.Click(mSeat, mTarget);
}

void Cook::NextErrand()
{
    mHandsBefore = HandsOf(mBattle.Chef(mSeat));
    if (!mRoutine.empty())
    {
        mTarget = mRoutine[mNext];
        mNext = mNext + 1 < mRoutine.size() ? mNext + 1 : mLoopStart;
        return;
    }

    // Often the same station again, to finish the work; mostly one of the chef's own side.
    mDeadline = mBattle.Step() + Seconds(3);
    const auto stations = MoveableManager::Instance()->GetAllStation();
    // In one case of four the old target stays, with the new deadline.
    if (stations.empty() || (mTarget != 0 && mRandom() % 4 == 0))
        return;
    // After four draws the last one stands, even if it is a table or the other side's.
    for (int attempt = 0; attempt < 4; ++attempt)
    {
        const Station& station = *stations[mRandom() % stations.size()];
        mTarget = station.GetGuid();
        if (station.GetTeam() == mBattle.Chef(mSeat).GetTeam() && station.GetContainerType() != ContainerType::Table)
            break;
    }
}

std::vector<int> Cook::HandsOf(const Player& chef)
{
    std::vector<int> hands;
    // The elements are needed beside the guid: a utensil keeps its guid when the food in it
    // changes.
    if (const auto* const food = dynamic_cast<const Food*>(chef.GetInsideContent()))
        hands.assign(food->ElementIds().begin(), food->ElementIds().end());
    if (chef.HasContent())
        hands.push_back(chef.GetTopContent()->GetGuid());
    return hands;
}

std::vector<Cook> Cook::OfFirstKitchen(LocalBattle& battle)
{
    std::vector<Cook> cooks;
    for (int seat = 0; seat < std::ssize(FirstKitchenRoutines); ++seat)
        cooks.emplace_back(battle, seat, FirstKitchenRoutines[seat]);
    return cooks;
}

void Cook::Play(LocalBattle& battle, std::vector<Cook>& cooks, int steps)
{
    for (int i = 0; i < steps && !battle.IsOver(); ++i)
    {
        for (Cook& cook : cooks)
            cook.Play();
        battle.Run();
    }
}

} // namespace brigade
