/*
 * Plays whole battles with a chef who is steered by SpecialGuide1_2 alone and judges the hints by
 * what comes of them. The path is the same in both tests: the hint gives a guid, MoveableManager
 * finds the object, and the object's root is the station to walk to. The first test demands that
 * all salads seen among the orders are served while nobody else moves. The second lets robots play
 * too and counts misleading hints.
 */
#include "battle/entities/MoveableManager.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "platform/scene/EngineRandom.h"
#include "support/battle/Cook.h"
#include "support/battle/Kitchen.h"
#include "support/battle/SampleScripts.h"
#include "support/battle/ServeLog.h"
#include "tutorial/hints/SpecialGuide1_2.h"

#include <PB_MapStationData.pb.h>
#include <element.pb.h>
#include <gtest/gtest.h>

#include <set>
#include <utility>

namespace brigade
{
namespace
{

/// The hints would serve more than salads if the sample had further dishes of cut food.
const char* const Menu = "id: 1 single_order_config_array { order_id: 2 order_weight: 1 order_group_id: 1 }"
                         " single_order_config_array { order_id: 1 order_weight: 2 order_group_id: -1 }"
                         " single_order_config_array { order_id: 2 order_weight: 3 order_group_id: -1 }"
                         " single_order_config_array { order_id: 3 order_weight: 2 order_group_id: -1 }";

/// One chef of the first kitchen goes wherever the hint points and presses there; the others stand still. Returns the
/// dishes that he serves.
int DishesByHintsAlone(int seed)
{
    constexpr int salad = 2;
    Kitchen kitchen(RoomSetup{.seed = seed}, {{"battle_order_config", Menu}});
    const ServeLog serves;
    // The same open order is met in many passes of the loop, and the set counts it once.
    std::set<int> salads;
    while (!kitchen.IsOver())
    {
        for (const Order* const order : OrderManager::Instance()->GetOrders(Team::TeamA))
            if (order->Formula()->id_key() == salad)
                salads.insert(order->OrderId());

        const std::optional<GuideTarget> hint = SpecialGuide1_2::GetTarget();
        // There may be no hint, no object for its guid, or a root that is no station. In these
        // cases he only lets time pass.
        AbstractMoveable* const target =
            hint ? MoveableManager::Instance()->GetMoveable(hint->GetTargetGuid()) : nullptr;
        if (const Station* const station = target ? As<Station>(target->GetRoot()) : nullptr)
            kitchen.WalkAndUse(station->PbMapStation()->key());
        kitchen.Run(Seconds(0.2));
        // Waits for the end of a cut before the next hint is asked for, so that he does not walk
        // away from the board.
        kitchen.RunUntil([&] { return !kitchen.Chef().CheckInState(PlayerStateType::Cut); });
    }
    EXPECT_EQ(serves.Dishes(), std::ssize(salads)) << "seed " << seed;
    return serves.Dishes();
}

TEST(FollowedHints, ServeEverySaladOfTheFirstKitchen)
{
    EngineRandom::Seed(1);
    int dishes = 0;
    for (int seed = 1; seed <= 20; ++seed)
        dishes += DishesByHintsAlone(seed);
    // Without this a game with no salads and no dishes would pass, as zero equals zero.
    EXPECT_GT(dishes, 50);
}

/// Plays the first chef as somebody who does what the hints say and nothing else.
class Newcomer
{
public:
    explicit Newcomer(LocalBattle& battle) : mBattle(battle), mWalker(battle, 0) {}

    /// Sends the commands for the next step.
    void Play()
    {
        Player& chef = mBattle.Chef();
        if (mBattle.Step() % 2 != 0 || chef.CheckInState(PlayerStateType::Cut))
            return;
        if (std::vector<int> hands = Cook::HandsOf(chef); hands != mHands)
        {
            // He went in a circle if he holds again what he held before the last change: tomato,
            // nothing, tomato counts once. Empty hands are left out, since taking something and
            // putting it down is ordinary work.
            circles += !hands.empty() && hands == mHandsBefore;
            mHandsBefore = std::exchange(mHands, std::move(hands));
        }

        // Odd steps have returned above, so he looks at every third step on which he could act and
        // walks on towards the old hint in between. The old hint is passed along so that the
        // choice can stay with it.
        const bool looks = mBattle.Step() % 6 == 0;
        if (looks)
            mHint = SpecialGuide1_2::GetTarget(mHint);
        // Looked up anew each time, because the object may have gone since the hint was given.
        AbstractMoveable* const target =
            mHint ? MoveableManager::Instance()->GetMoveable(mHint->GetTargetGuid()) : nullptr;
        const Station* const station = target ? As<Station>(target->GetRoot()) : nullptr;
        // Only fresh hints are judged, as somebody may have moved the object of an older one.
        if (looks && target)
        {
            const Team owner = target->GetRoot()->GetTeam();
            toRivals += owner != chef.GetTeam() && owner != Team::NoTeam;
            toHands += !station;
        }
        // Approaching his own position keeps him where he is.
        if (!station)
            mWalker.Approach(chef.Position());
        else if (mWalker.Approach(*station) && looks)
            mBattle.Click(0);
    }

    int toRivals = 0; ///< hints to what rivals have
    int toHands = 0;  ///< hints to what a chef carries
    int circles = 0;  ///< how often he undid what he had just done

private:
    LocalBattle& mBattle;
    Walker mWalker;
    std::optional<GuideTarget> mHint;
    std::vector<int> mHands, mHandsBefore;
};

TEST(FollowedHints, LeadNeitherToRivalsNorToFullHandsNorInCirclesWhileOthersCook)
{
    EngineRandom::Seed(1);
    SampleScripts scripts;
    scripts.UseTestLines();
    int circles = 0, dishes = 0;
    for (int seed = 1; seed <= 10; ++seed)
    {
        // The scripts are declared outside the loop because the callback refers to them.
        Kitchen kitchen(
            RoomSetup{.seed = seed, .robots = "123", .randomEvents = true, .beforeInit = [&] { scripts.SetUpRoom(); }});
        Newcomer newcomer(kitchen);
        while (!kitchen.IsOver())
        {
            newcomer.Play();
            kitchen.Run();
        }
        // These two must be zero in each game, while circles are only limited in sum. The count of
        // dishes shows that he did not pass by doing nothing.
        EXPECT_EQ(newcomer.toRivals, 0) << "seed " << seed;
        EXPECT_EQ(newcomer.toHands, 0) << "seed " << seed;
        circles += newcomer.circles;
        dishes += GameInfoRecorder::Instance()->GetFinishedOrderCount(kitchen.Chef().PlayerId());
    }
    EXPECT_LE(circles, 3) << "a mate may change what is worth doing";
    EXPECT_GT(dishes, 40);
}

} // namespace
} // namespace brigade
