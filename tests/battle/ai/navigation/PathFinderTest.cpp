/*
 * Asks which stations and points a chef can reach, in small kitchens drawn as text with one mark
 * per cell. Each test builds a Kitchen first and then questions the shared path finder, or Physics
 * for the ray casts, so the answers belong to the stations and chefs of that kitchen. Some tests
 * alter the map records before building; others move a station or let time run and ask again,
 * which tells renewed answers from kept ones.
 */
#include "battle/ai/navigation/PolyPathFindingManager.h"

#include "battle/ai/navigation/Physics.h"
#include "battle/engine/SimulationScope.h"
#include "battle/map/bodies/PhysicsBoxComponent.h"
#include "support/FixedPoint.h"
#include "support/battle/Kitchen.h"

#include <gtest/gtest.h>

#include "PB_MapStationData.pb.h"

namespace brigade
{
namespace
{

using Containers = std::vector<AbstractContainer*>;

// Column 5 is closed by # on both sides of e, so the two rooms touch only at that table. The
// island p has a free cell on each of its four sides.
constexpr std::string_view TwoRooms = R"(T t T T T T T T T
                                         K . . . . # . . G
                                         T . . p . e . A T
                                         T A . . . # . . T
                                         T T T T T T T T T
                                         e: Table)";

PolyPathFindingManager& Finder()
{
    return *PolyPathFindingManager::Instance();
}

/// The chef that stands left of the wall.
Player& LeftChef(const Kitchen& kitchen)
{
    // The wall is column 5, so a chef at x = 1 is the left one and a chef at x = 7 the right one.
    // The tests thus don't depend on the order in which the chefs are numbered.
    return kitchen.Chef(kitchen.Chef(0).Position().X < 5 ? 0 : 1);
}

TEST(PathFinder, ReachesStationsWithAFreeSideInTheWalkersRegion)
{
    Kitchen kitchen(TwoRooms);
    Player& chef = LeftChef(kitchen);
    // The counts follow from the free cells beside a station that lie in the left room. The table
    // e is free on two sides, but only (4, 2) is on the walker's side, which leaves 1. G opens to
    // the right room alone: 0 points, yet still interactive. T1 is a corner with no free side at
    // all, so it is not even that.
    const struct
    {
        const char* key;
        size_t approachPoints;
        bool interactive;
    } cases[] = {{"t", 1, true}, {"p", 4, true}, {"e", 1, true}, {"G", 0, true}, {"T1", 0, false}};
    for (const auto& [key, approachPoints, interactive] : cases)
    {
        const int guid = kitchen.At(key).GetGuid();
        EXPECT_EQ(Finder().GetReachPos(guid, &chef).size(), approachPoints) << key;
        EXPECT_EQ(Finder().CheckCanReachTarget(guid, &chef), approachPoints > 0) << key;
        EXPECT_EQ(Finder().IsCanInteractive(guid), interactive) << key;
    }

    // The points (4, 3) and (6, 3) lie in the same row on either side of the wall in column 5.
    EXPECT_TRUE(Finder().CheckCanReachTarget(FPVector2(4, 3), &chef));
    EXPECT_FALSE(Finder().CheckCanReachTarget(FPVector2(6, 3), &chef));
    EXPECT_TRUE(Finder().InTheSamePoly(FPVector2(1, 1), FPVector2(4, 3)));
    EXPECT_FALSE(Finder().InTheSamePoly(FPVector2(1, 1), FPVector2(6, 3)));
    EXPECT_FALSE(Finder().InTheSamePoly(FPVector2(1, 1), FPVector2(3, 2))) << "inside the island";
    EXPECT_EQ(kitchen.Errors(), "");
}

TEST(PathFinder, ListsTableAreasWithoutCornersAndExchangeGroupsByNumber)
{
    auto map = Kitchen::MapOf(TwoRooms);
    const auto exchange = std::ranges::find(map.mappathlist(), 2, &PB_MapPathDataList::pathtype);
    // A second exchange record that differs from the real one only in its group number. It must
    // not surface below, where a single group with e as its only member is expected.
    PB_MapPathDataList neverListed = *exchange;
    neverListed.set_group(2);
    *map.add_mappathlist() = neverListed;
    Kitchen kitchen(map);

    std::vector<Containers> groups;
    Finder().GetExchangeTable(groups);
    EXPECT_EQ(groups, std::vector<Containers>{{&kitchen.At("e")}});

    OrderedMap<const PathPolygon*, Containers> areas;
    Finder().GetTableArea(areas);
    std::vector<const PathPolygon*> own;
    Finder().GetTablePoly(&LeftChef(kitchen), own);
    // The lines below index own[0], so the test has to stop here if the chef's room has no
    // polygon.
    ASSERT_EQ(own.size(), 1U);
    Containers all;
    Finder().GetTables(&LeftChef(kitchen), all);
    // Demands exactly one occurrence, so a station listed twice fails just like a missing one.
    const auto has = [&](const Containers& list, const char* key)
    { return std::ranges::count(list, &kitchen.At(key)) == 1; };
    EXPECT_TRUE(has(areas[own[0]], "K") && has(areas[own[0]], "t"));
    EXPECT_FALSE(has(areas[own[0]], "T1") || has(areas[own[0]], "G"));
    // The corner T1 belongs to no area, but GetTables still lists it for the room. G stays out of
    // both because it faces the other room.
    EXPECT_TRUE(has(all, "T1") && has(all, "t") && !has(all, "G"));
    // The overload that returns its list leaves out t, although the one that fills a list includes
    // it.
    EXPECT_FALSE(has(Finder().GetTables(&LeftChef(kitchen)), "t"));
}

TEST(PathFinder, LogsAndSkipsBrokenRecords)
{
    auto map = Kitchen::MapOf(TwoRooms);
    // Returns the new record by reference so that a caller can go on filling it, as the "dot"
    // record does with its point.
    const auto add = [&](const char* key, int type, int width) -> PB_MapPathDataList&
    {
        PB_MapPathDataList& record = *map.add_mappathlist();
        record.set_key(key);
        record.set_pathtype(type);
        record.set_polyx(width);
        return record;
    };
    add("nobody", 0, 10);
    add("no platform", 3, 10);
    add("p1", 0, 10);
    // A polygon given by points needs more than the single one added here.
    add("dot", 1, 0).add_points_1();
    add("unknown kind", 5, 10);
    Kitchen kitchen(map);

    for (const char* const key : {"nobody", "no platform", "p1", "dot"})
        EXPECT_TRUE(kitchen.log.Has(LogLevel::Error, std::string("\"") + key + "\" is skipped")) << key;
    // Searches for the bare name, so an error in any wording that mentions this record would fail
    // the test. A record of type 5 is passed over without one.
    EXPECT_FALSE(kitchen.log.Has(LogLevel::Error, "unknown kind"));
    // The skipped record of type 3 must not leave half a link behind, and the sound records of the
    // map must still work.
    EXPECT_FALSE(Finder().Links().HasLinks());
    EXPECT_TRUE(Finder().CheckCanReachTarget(kitchen.At("p").GetGuid(), &LeftChef(kitchen)));
}

TEST(PathFinder, FollowsAStationThatAMoverCarriesOff)
{
    Kitchen kitchen(R"(T T T T T T T
                       T . . # . . T
                       T A u . . . T
                       T . . # . . T
                       T T T T T T T
                       u: Table path 0,0 0,6 mover { name: "lift" })",
                    {}, {{"move_object_config", R"row(id: 9 battle_info_id: 1001 object_name: "lift"
                        move_time_period: "0:(1,500|0,90000)" path_using_time: "0:1000")row"}});
    Player& chef = kitchen.Chef();
    const int table = kitchen.At("u").GetGuid();
    const std::vector<PathNode> path{{{1, 1}}};
    Finder().AddPath(table, {}, path);
    Finder().RoundReset();
    // The path was stored before the round was reset and before the table moved, so it has to be
    // found still.
    EXPECT_EQ(Finder().GetPath(table, {}).size(), 1U) << "a path outlives the round";
    EXPECT_TRUE(Finder().CheckCanReachTarget(table, &chef));

    kitchen.Run(Seconds(1));
    // Adding the same path once the mover has been running has no visible effect. The check after
    // another second shows that the path was not merely hidden for a while.
    Finder().AddPath(table, {}, path);
    EXPECT_TRUE(Finder().GetPath(table, {}).empty());

    kitchen.Run(Seconds(1));
    EXPECT_TRUE(Finder().GetPath(table, {}).empty());
    EXPECT_FALSE(Finder().CheckCanReachTarget(table, &chef));
    // Reach and interactivity are separate answers: the table is out of the chef's reach now but
    // still counts as interactive.
    EXPECT_TRUE(Finder().IsCanInteractive(table));
}

TEST(PathFinder, OnlyTheStepsOwnQuestionsRenewWallsAndBoxes)
{
    Kitchen kitchen(TwoRooms);
    Player& chef = LeftChef(kitchen);
    Station& island = kitchen.At("p");
    // Moves the island one cell, from (3, 2) to (3, 1), which frees the straight line between (2,
    // 2) and (4, 2). The box gets a size it could not have by itself, so that any renewal shows.
    island.SetPosition({3, 0, 1});
    const FPVector stale(7, 7, 7);
    island.GetPhysicsBoxComponent()->SetTransSize(stale);
    // A way of two points is just goal and start; a detour round the island would add corners.
    const auto isStraight = [&] { return Finder().GetPathWay(&chef, {2, 2}, {4, 2}) && Finder().Result().size() == 2; };

    // InTheSamePoly already sees the island at its new place, while the way is still bent round
    // the old one.
    EXPECT_FALSE(Finder().InTheSamePoly(FPVector2(1, 1), FPVector2(3, 1)));
    EXPECT_FALSE(isStraight());
    EXPECT_EQ(island.GetPhysicsBoxComponent()->TransSize(), stale);

    // From here to the end of the test, questions are asked within a simulation step. The object
    // needs a name, since a temporary would end the scope on the same line.
    const SimulationScope step;
    EXPECT_FALSE(Finder().InTheSamePoly(FPVector2(1, 1), FPVector2(3, 1)));
    EXPECT_TRUE(isStraight());
    EXPECT_NE(island.GetPhysicsBoxComponent()->TransSize(), stale);
}

TEST(Raycast, MeetsStationsThenChefsAndNeverTheMover)
{
    Kitchen kitchen("t A . B c . .");
    Player& chef = kitchen.Chef(0);
    const auto met = [&](FPVector origin, FPVector direction, FP distance)
    {
        RaycastHit hit;
        const bool blocked = Physics::Raycast(&chef, origin, direction, distance, hit);
        EXPECT_EQ(blocked, !hit.hitObjects.empty());
        return std::vector<AbstractMoveable*>(hit.hitObjects);
    };
    using Met = std::vector<AbstractMoveable*>;
    const FPVector east(5, 0, 0);
    // Chef 1 at x = 3 is nearer than c at x = 4 but comes second, because stations are listed
    // before chefs. The mover at x = 1 stands on the origin and is left out.
    EXPECT_EQ(met({1, 0, 0}, east, 4), (Met{&kitchen.At("c"), &kitchen.Chef(1)}));
    EXPECT_EQ(met({1, 0, 0}, east, FP::Ratio(19, 10)), Met{}) << "samples are cut down to whole units";
    // A tenth to the west is x = 0.9, which is cut down to 0, the cell of t.
    EXPECT_EQ(met({1, 0, 0}, -east, FP::EN1), Met{&kitchen.At("t")});
    EXPECT_EQ(met({1, 0, 0}, {}, 9), Met{});
    // Without a mover to leave out, the same cast of no direction is blocked where it starts.
    EXPECT_TRUE(Physics::Raycast({1, 0, 0}, {}, 9));
    EXPECT_TRUE(Physics::Raycast({6, 0, 0}, east, 500)) << "off the lattice";
}

} // namespace
} // namespace brigade
