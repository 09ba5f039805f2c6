/*
 * Lets chefs walk through simulated kitchens to check how paths are planned, followed, changed and
 * given up, first on solid floor and then over moving platforms. MoveTo both starts a walk and
 * asks about it: it answers Running until the walk has ended, hands out the result once, and plans
 * anew when asked again. Between these calls the kitchen's steps move the chef and check his
 * progress. The finder and its links are singletons that belong to the kitchen alive at the time.
 */
#include "battle/ai/navigation/NavigateComponent.h"

#include "battle/ai/navigation/PolyPathFindingManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/map/bodies/PhysicsComponent.h"
#include "support/FixedPoint.h"
#include "support/battle/Kitchen.h"

#include <gtest/gtest.h>

#include "PB_MapStationData.pb.h"

namespace brigade
{
namespace
{

// The block in column 4 parts the room but leaves a way round at both ends. Tables x and y are
// neighbours on the right; z is far off on the left.
constexpr std::string_view IslandKitchen = R"(T T T T T T T T T T
                                              T . . . . . . . . x
                                              T . . . T . . . . y
                                              T A . . T . . . . T
                                              T . . . T . . . . T
                                              z . . . . . . . . T
                                              T T T T T T T T T T
                                              x: Table
                                              y: Table
                                              z: Table)";

NavigateComponent& Follower(const Kitchen& kitchen)
{
    return *kitchen.Chef().GetNavigateComponent();
}

/// Asks for a walk in every step, as a tree does, until it has ended.
template <class Target>
MoveStatus WalkUntilDone(Kitchen& kitchen, Target target)
{
    MoveStatus status = MoveStatus::Running;
    // The condition itself asks for the walk and stores the answer, because a second call after
    // the end would start a new walk. If 40 seconds pass without an end, the result is still
    // Running.
    kitchen.RunUntil([&] { return (status = Follower(kitchen).MoveTo(target)) != MoveStatus::Running; }, Seconds(40));
    return status;
}

void MoveFood(Food& food, Station& to)
{
    // The food must lie on something, since it is taken from its parent before it is put down
    // again.
    food.Parent()->TakeContent(&food, 0);
    to.PutContent(&food, 0, true);
}

TEST(NavigateComponent, WalksRoundAnIslandAndEndsFacingTheStation)
{
    Kitchen kitchen(IslandKitchen);
    NavigateComponent& follower = Follower(kitchen);
    const FPVector2 start = kitchen.Chef().Position().ToXZ();
    const int table = kitchen.At("y").GetGuid();
    ASSERT_EQ(follower.MoveTo(table), MoveStatus::Running);
    // A way round the island needs at least one corner between its start and its end.
    EXPECT_GE(follower.CurPath().size(), 3U);
    EXPECT_TRUE(std::ranges::equal(PolyPathFindingManager::Instance()->GetPath(table, start), follower.CurPath()));
    // The answer is true for 10 and false for 8: it tells whether the given number exceeds the
    // length of the walk, which lies between the two.
    EXPECT_TRUE(follower.CheckMoveDistanceBiggerThan(10));
    EXPECT_FALSE(follower.CheckMoveDistanceBiggerThan(8));

    ASSERT_TRUE(kitchen.RunUntil([&] { return !follower.IsNavigating(); }, Seconds(5)));
    EXPECT_EQ(kitchen.Chef().GetHighLightTarget(), &kitchen.At("y"));
    EXPECT_EQ(follower.MoveTo(table), MoveStatus::Success);

    // A result is reported once: from elsewhere the same question plans anew.
    kitchen.Chef().SetPosition({1, 0, 1});
    EXPECT_EQ(follower.MoveTo(table), MoveStatus::Running);
    follower.Stop();
    kitchen.Run(5);
    EXPECT_FALSE(follower.IsNavigating());
    EXPECT_LT(FPVector2::Distance(kitchen.Chef().Position().ToXZ(), {1, 1}), FP::EN1);
    EXPECT_EQ(kitchen.Errors(), "");
}

TEST(NavigateComponent, WalksToAPointAndRefusesWhatItCannotReach)
{
    Kitchen kitchen(IslandKitchen);
    NavigateComponent& follower = Follower(kitchen);
    EXPECT_EQ(follower.MoveTo(FPVector(20, 0, 3)), MoveStatus::Failure);
    EXPECT_EQ(follower.MoveTo(kitchen.At("T1").GetGuid()), MoveStatus::Failure);
    EXPECT_EQ(follower.MoveTo(kitchen.Chef().GetGuid()), MoveStatus::Failure);
    EXPECT_EQ(follower.MoveTo(123), MoveStatus::Failure);

    EXPECT_EQ(WalkUntilDone(kitchen, FPVector(7, 0, 3)), MoveStatus::Success);
    // A walk to a point counts as done within half the chef's radius, not only at the exact spot.
    EXPECT_LE(FPVector2::Distance(kitchen.Chef().Position().ToXZ(), {7, 3}), kitchen.Chef().Radius() / 2);

    // From about (7, 3) to (7, 5.4) nothing is in the way, so start and end alone would do; the
    // third node is the midpoint.
    follower.MoveTo(FPVector(7, 0, 6) - FPVector(0, 0, FP::Ratio(6, 10)));
    EXPECT_EQ(follower.CurPath().size(), 3U) << "a long straight walk gets a midpoint";
}

TEST(NavigateComponent, FailsAfterFiveChecksWithoutProgress)
{
    Kitchen kitchen(IslandKitchen);
    NavigateComponent& follower = Follower(kitchen);
    const int table = kitchen.At("y").GetGuid();
    follower.MoveTo(table);
    // Update is called directly and no step runs, so the chef stays where he is and each call is a
    // check without progress. Four are forgiven and the fifth ends the walk. The failure is then
    // reported once.
    for (int check = 0; check < 4; ++check)
        follower.Update();
    EXPECT_TRUE(follower.IsNavigating());
    follower.Update();
    EXPECT_EQ(follower.MoveTo(table), MoveStatus::Failure);
    EXPECT_EQ(follower.MoveTo(table), MoveStatus::Running);
}

TEST(NavigateComponent, GivesUpAWalkOnWhichItComesNoNearer)
{
    // The midpoint of this way is so close to the tables that the chef steps to and fro before it.
    Kitchen kitchen(IslandKitchen);
    kitchen.Chef().SetPosition({FP::Ratio(91, 100), 0, 1});
    EXPECT_EQ(WalkUntilDone(kitchen, FPVector(FP::Ratio(79, 100), 0, 5)), MoveStatus::Failure);
    // Step and Seconds both count steps. The walk has to fail by itself well before the 40 seconds
    // after which WalkUntilDone stops waiting.
    EXPECT_LT(kitchen.Step(), Seconds(5));
}

TEST(NavigateComponent, FollowsAnObjectFromStationToStation)
{
    Kitchen kitchen(IslandKitchen);
    NavigateComponent& follower = Follower(kitchen);
    Food& food = Kitchen::PutFood(kitchen.At("x"), {Tomato});
    follower.MoveTo(food.GetGuid());
    // Copied, because the follower changes its own path as soon as the food moves.
    std::vector<PathNode> expected(follower.CurPath().begin(), follower.CurPath().end());

    MoveFood(food, kitchen.At("y"));
    EXPECT_EQ(follower.MoveTo(food.GetGuid()), MoveStatus::Running);
    expected.back().node = kitchen.At("y").Position().ToXZ();
    EXPECT_TRUE(std::ranges::equal(follower.CurPath(), expected)) << "next door only the end moves";

    MoveFood(food, kitchen.At("z"));
    EXPECT_EQ(follower.MoveTo(food.GetGuid()), MoveStatus::Running);
    // Table z is on the chef's own side of the island, so a new plan replaces the way round it:
    // two nodes are enough.
    EXPECT_EQ(follower.CurPath().size(), 2U);

    food.Release();
    kitchen.Run();
    EXPECT_FALSE(follower.IsNavigating());
}

TEST(NavigateComponent, PlansAnewWhenItsStationIsGone)
{
    Kitchen kitchen(IslandKitchen);
    Food& food = Kitchen::PutFood(kitchen.At("x"), {Tomato});
    Follower(kitchen).MoveTo(food.GetGuid());
    MoveFood(food, kitchen.At("y"));
    // The walk still leads to x when x disappears, although the food already lies on y.
    kitchen.At("x").Release();
    EXPECT_EQ(WalkUntilDone(kitchen, food.GetGuid()), MoveStatus::Success);
    EXPECT_EQ(kitchen.Chef().GetHighLightTarget(), &kitchen.At("y"));
}

TEST(NavigateComponent, MeetsAnObjectWhereAnUnreachableConveyorDeliversIt)
{
    for (const std::string end : {"Table", "Bin"})
    {
        Kitchen kitchen(R"(T T T x > e T
                           T . . . # . T
                           T A . . . . T
                           T T T T T T T
                           x: Table
                           e: )" +
                        end);
        Food& food = Kitchen::PutFood(kitchen.At("x"), {Tomato});
        Follower(kitchen).MoveTo(food.GetGuid());
        // The blocked cell # in front of the conveyor keeps the chef from reaching the food there.
        // If the belt ends at a table, the path now leads to that table. If it ends at a bin, the
        // walk is given up and the path still ends at x.
        MoveFood(food, kitchen.At(">"));
        Follower(kitchen).Update();
        ASSERT_EQ(Follower(kitchen).IsNavigating(), end == "Table");
        EXPECT_EQ(Follower(kitchen).CurPath().back().node, kitchen.At(end == "Table" ? "e" : "x").Position().ToXZ());
    }
}

TableRowTexts::value_type Timetable(int id, const std::string& name, int firstWait)
{
    // The object name has to be that of a mover in the plan. Only the first wait varies: 100 gives
    // a period of "0:(1,100|0,2500,1,2500)". A kitchen with two movers gets two rows with
    // different ids.
    return {"move_object_config", "id: " + std::to_string(id) + " battle_info_id: 1001 object_name: '" + name +
                                      "' move_time_period: '0:(1," + std::to_string(firstWait) +
                                      "|0,2500,1,2500)' path_using_time: '0:1500,1:1500'"};
}

TEST(MovingLinks, ChefWaitsForTheFerryCrossesAndComesBack)
{
    Kitchen kitchen(R"(T T T T ~ ~ ~ ~ ~ T T T T
                       t . . T ~ ~ ~ ~ ~ T . . G
                       T . . . = = ~ ~ ~ . . . T
                       T A . . = = ~ ~ ~ . . . T
                       T . . T ~ ~ ~ ~ ~ T . . T
                       T T T T ~ ~ ~ ~ ~ T T T T
                       =: Platform path 0,0 3,0 path 3,0 0,0 mover { name: "ferry" })",
                    {}, {Timetable(9, "ferry", 100)});
    PolyPathFindingManager& finder = *PolyPathFindingManager::Instance();
    const NodeLink& ferry = finder.Links().All().front();
    const FP middle = FP::Ratio(5, 2);
    // The platform covers z = 2 and 3, so its middle is 2.5, and the chef waits in the last floor
    // cell before it. A zero vector means that there is no such point, as for a place out on the
    // water or on the far bank.
    EXPECT_EQ(ferry.GetPreWaitPoint({1, 2}), FPVector2(3, middle));
    EXPECT_EQ(ferry.GetPreWaitPoint({6, 0}), FPVector2::Zero);
    EXPECT_EQ(ferry.GetPrePathNode({1, 0, 2}), ferry.WaitPoint());
    EXPECT_EQ(ferry.GetPrePathNode({11, 0, 2}), FPVector2::Zero);
    kitchen.Run(Seconds(1));

    const int guest = kitchen.At("G").GetGuid();
    // Asked with false, the check denies the far bank, while MoveTo accepts the same goal because
    // the ferry leads there.
    EXPECT_FALSE(finder.CheckCanReachTarget(guest, {1, 2}, false));
    ASSERT_EQ(Follower(kitchen).MoveTo(guest), MoveStatus::Running);
    kitchen.Run(Seconds(2.5));
    EXPECT_TRUE(Follower(kitchen).IsNavigating()) << "waiting is not being stuck";
    // The platform's cells begin at x = 3.5, so he is still on the bank and has not walked into
    // the water.
    EXPECT_LT(kitchen.Chef().Position().X, FP::Ratio(7, 2));

    EXPECT_EQ(WalkUntilDone(kitchen, guest), MoveStatus::Success);
    EXPECT_EQ(kitchen.Chef().GetHighLightTarget(), &kitchen.At("G"));
    EXPECT_EQ(WalkUntilDone(kitchen, FPVector(1, 0, 1)), MoveStatus::Success);
    EXPECT_EQ(kitchen.Errors(), "");
}

TEST(MovingLinks, ChefStaysAboardUntilTheFerryHasLandedWhereATableSlidPast)
{
    // The slider's path takes u one cell down and back, into the gap through which the chef goes
    // ashore. He has to stay aboard while the table narrows it.
    Kitchen kitchen(R"(T T T T ~ ~ ~ ~ ~ T T T T
                       T . . T ~ ~ ~ ~ ~ u . . G
                       T . . . = = ~ ~ ~ . . . T
                       T A . . = = ~ ~ ~ . . . T
                       T T T T ~ ~ ~ ~ ~ T T T T
                       =: Platform path 0,0 3,0 path 3,0 0,0 mover { name: "ferry" }
                       u: Table path 0,0 0,-1 path 0,-1 0,0 mover { name: "slider" })",
                    {}, {Timetable(9, "ferry", 2500), Timetable(10, "slider", 100)});
    EXPECT_EQ(WalkUntilDone(kitchen, kitchen.At("G").GetGuid()), MoveStatus::Success);
    EXPECT_EQ(kitchen.Chef().GetHighLightTarget(), &kitchen.At("G"));
}

TEST(MovingLinks, ChefWhoIsPushedOntoThePlatformNearHisGoalWalksOn)
{
    Kitchen kitchen(R"(T T T T ~ ~ ~ ~ ~ ~
                       T . . . = = ~ ~ ~ ~
                       T . . A = = ~ ~ ~ ~
                       T T T T ~ ~ ~ ~ ~ ~
                       =: Platform path 0,0 3,0 path 3,0 0,0 mover { name: "ferry" })",
                    {}, {Timetable(9, "ferry", 5000)});
    Player& chef = kitchen.Chef();
    // The goal is in the last column of the bank, whose floor ends at x = 3.5. Setting him to x =
    // 3.6 puts him just aboard, and the long first wait of 5000 keeps the ferry docked meanwhile.
    const FPVector goal(3, 0, FP::Ratio(8, 5));
    ASSERT_EQ(Follower(kitchen).MoveTo(goal), MoveStatus::Running);
    ASSERT_EQ(Follower(kitchen).CurPath().size(), 1U);
    chef.SetPosition({FP::Ratio(18, 5), 0, goal.Z});
    chef.GetPhysicsComponent()->AwaitGround();
    chef.StopMove();
    EXPECT_EQ(WalkUntilDone(kitchen, goal), MoveStatus::Success);
}

TEST(MovingLinks, ChefUsesAStationThatRidesThePlatform)
{
    Kitchen kitchen(R"(T T T T ~ ~ ~ ~ ~ ~ ~
                       T . . . = = = ~ ~ ~ ~
                       T A . . = = k ~ ~ ~ ~
                       T . . . = = = ~ ~ ~ ~
                       T T T T ~ ~ ~ ~ ~ ~ ~
                       k: ChoppingBoard on =1
                       =: Platform path 0,0 3,0 path 3,0 0,0 mover { name: "ferry" })",
                    {}, {Timetable(9, "ferry", 100)});
    // With a first wait of only 100 the ferry is under way by now, so the station has already left
    // its place in the plan.
    kitchen.Run(Seconds(2));
    EXPECT_EQ(WalkUntilDone(kitchen, kitchen.At("k").GetGuid()), MoveStatus::Success);
    EXPECT_TRUE(PolyPathFindingManager::Instance()->Links().PlayerOnLink(&kitchen.Chef()));
    EXPECT_EQ(kitchen.Chef().GetHighLightTarget(), &kitchen.At("k"));
}

/// Three platforms that never move, in a row between two banks, and a fourth apart. The middle one is wider: the sides
/// of equally wide platforms are in line, and would be taken for the edge to cross.
PB_MapStations SteppingStones(const std::vector<std::pair<std::string, std::string>>& steps)
{
    auto map = Kitchen::MapOf(R"(T T T T ~ ~ 2 2 ~ ~ T T T
                                 T . . . 1 1 2 2 3 3 . . G
                                 T A . . 1 1 2 2 3 3 . . T
                                 T T T T ~ ~ 2 2 ~ ~ T T T
                                 ~ ~ ~ ~ 4 ~ ~ ~ ~ ~ ~ ~ ~
                                 1: Platform path 0,0 0,0
                                 2: Platform path 0,0 0,0
                                 3: Platform path 0,0 0,0
                                 4: Platform path 0,0 0,0)");
    for (PB_MapPathDataList& record : *map.mutable_mappathlist())
    {
        for (const auto& [from, to] : steps)
        {
            // Only the record of the platform stepped from gets the link, so each pair leads one
            // way.
            if (record.key() == from)
                record.add_linkednodes(to);
        }
    }

    // Whoever touches two platforms stands on the one listed first, so the one ahead must come first.
    auto& records = *map.mutable_mappathlist();
    // Sorts by falling key: 41, 31, 21, 11.
    std::stable_sort(records.begin(), records.end(), [](const auto& a, const auto& b) { return a.key() > b.key(); });
    return map;
}

TEST(MovingLinks, RoutesTakeTheFewestPlatforms)
{
    const auto hops = [](const char* from, const char* to)
    {
        const LinkNetwork& links = PolyPathFindingManager::Instance()->Links();
        const auto linkOf = [&](const char* key)
        { return links.GetLink(MoveableManager::Instance()->GetMoveableByKey(key)->GetGuid()); };
        // The size counts platforms with both ends included; 0 means that there is no route.
        return links.GetLinkPath(linkOf(from), linkOf(to)).size();
    };
    {
        // The lambda asks the singletons, so the braces end this kitchen before the next one is
        // built.
        Kitchen kitchen(SteppingStones({{"11", "21"}, {"21", "31"}}));
        EXPECT_EQ(hops("11", "11"), 1U);
        EXPECT_EQ(hops("11", "31"), 3U);
        EXPECT_EQ(hops("31", "11"), 0U) << "steps lead one way";
        EXPECT_EQ(hops("11", "41"), 0U);

        // Asked once: from a platform that docks at no region, no station counts as reachable.
        Follower(kitchen).MoveTo(kitchen.At("G").GetGuid());
        ASSERT_TRUE(kitchen.RunUntil([&] { return !Follower(kitchen).IsNavigating(); }, Seconds(10)));
        EXPECT_EQ(kitchen.Chef().GetHighLightTarget(), &kitchen.At("G"));
    }
    {
        // The direct link from 11 to 31 saves the middle platform: 2 instead of 3.
        Kitchen kitchen(SteppingStones({{"11", "21"}, {"21", "31"}, {"11", "31"}}));
        EXPECT_EQ(hops("11", "31"), 2U);
    }
    // The chain now breaks off at the second platform, so the walk is refused at once instead of
    // leaving him stranded there.
    Kitchen kitchen(SteppingStones({{"11", "21"}}));
    EXPECT_EQ(Follower(kitchen).MoveTo(kitchen.At("G").GetGuid()), MoveStatus::Failure);
}

} // namespace
} // namespace brigade
