/*
 * Checks that the scene and the map built from one plan fit together. Read parses a plan and
 * builds the map and the JSON scene from it, and NodeOf follows a record's path from the map into
 * the scene. The tests compare names, positions, models, walls and floor colours, with cells
 * counted from the bottom left of the drawing. Two further tests read or build a plan without a
 * scene.
 */
#include "plans/SceneBuilder.h"

#include "plans/MapBuilder.h"
#include "platform/io/Json.h"

#include "PB_MapStationData.pb.h"

#include <gmock/gmock.h>

namespace brigade
{

namespace
{

class PlannedScene : public testing::Test
{
protected:
    // The plan that all tests start from. Row 0 is the lowest line, so the FoodBox t in the middle
    // line stands at x 0, z 1.
    PlannedScene()
    {
        Read(R"(
            # # # = = # #
            t A . # B , G
            # . . # . N #
            .: Floor
            #: Wall
            A: ChefA
            B: ChefB
            N: Npc
            t: FoodBox east { team: 1 elementId: 10 }
            G: CustomerTable
            ,: ChallengeTrap
            =: Train path 0,0 1,0 { wheels { pathIndex: [4, 5] } }
            look . Tile.model
            look # Hedge.model
            look = Engine.model
            bare 0,2 1,2)");
    }

    // Replaces map and root together. A reference into either that was taken before is no longer
    // valid.
    void Read(std::string_view text)
    {
        Plan plan;
        plan.Read(text);
        map = BuildMap(plan);
        root = Json::Parse(BuildSceneRoot(plan)).value();
    }

    // Works for any record with a path: each index selects a child, beginning at the root. An
    // empty path gives the root itself.
    template <class Record>
    const JsonValue& NodeOf(const Record& record) const
    {
        const JsonValue* node = &root;
        for (const int index : record.pathindex())
            node = &(*node)["children"][index];
        return *node;
    }

    PB_MapStationData::PB_MapStations map;
    JsonDocument root;
};

TEST_F(PlannedScene, HasANodeWhereverTheMapPointsTo)
{
    EXPECT_EQ(
        Json::Write(NodeOf(map.stations(0))),
        R"({"name":"FoodBox","position":[0,0,1],"rotation":[0,90,0],"model":"Station/@stations/FoodBox10.model"})");
    EXPECT_EQ(NodeOf(map.stations(1))["model"], "Station/@stations/CustomerTable.model");
    EXPECT_EQ(NodeOf(map.npcs(0).npc())["name"], "Npc");
    EXPECT_EQ(NodeOf(map.movedatalist(0))["model"], "Engine.model");
    // Compares addresses, so the path must lead to this very node and not to one that looks alike.
    EXPECT_EQ(&NodeOf(map.challengeitems(0)), &root["children"][1]["children"][0]);
    EXPECT_EQ(root["children"][1]["name"], "ChallengeRoot");

    // The plan gives the wheel's path within the engine, 4 and 5; the map puts the train's own two
    // indices before it.
    const auto& train = map.movedatalist(0).pathindex();
    const auto& wheel = map.train(0).wheels(0).pathindex();
    EXPECT_EQ(std::vector(wheel.begin(), wheel.end()), (std::vector{train[0], train[1], 4, 5}));
}

TEST_F(PlannedScene, HangsWhatNoViewMovesBelowItsCarrier)
{
    // The wall and the trap are drawn at x 3 and 7, beside their carriers, yet both get the local
    // x 1, which agrees with the number in "on %1" and "on e1".
    Read(R"(
        . % % w . e e m .
        .: Floor
        %: Platform path 0,0 0,3
        w: Wall on %1
        e: Train path 0,0 1,0 { wheels { pathIndex: [4, 5] } }
        m: Trap east on e1
        look % Raft.model
        look e Engine.model
        look m Mud.model)");
    const auto& raft = map.movedatalist(0);
    EXPECT_EQ(NodeOf(raft)["children"][0]["model"], "Raft.model");
    EXPECT_EQ(Json::Write(NodeOf(raft.childitems(0))), R"({"name":"Wall","position":[1,0,0],"rotation":[0,0,0]})");

    const auto& train = map.movedatalist(1);
    EXPECT_EQ(Json::Write(NodeOf(train.childitems(0))),
              R"({"name":"Trap","position":[1,0,0],"rotation":[0,90,0],"model":"Mud.model"})");
    // A train that carries something has its own model one level lower, as its first child. That
    // is why a 0 comes between the train's path and the wheel's 4 and 5.
    const auto& wheel = map.train(0).wheels(0).pathindex();
    EXPECT_THAT(std::vector(wheel.begin(), wheel.end()), testing::ElementsAre(0, train.pathindex(1), 0, 4, 5));
}

TEST_F(PlannedScene, ShowsNoWallInABareAreaOrOnTheSeatOfAGuest)
{
    std::set<Cell> walls;
    for (const auto& item : map.items())
        if (const JsonValue& node = NodeOf(item); node.HasMember("shapes"))
            for (const JsonValue& shape : node["shapes"].GetArray())
            {
                // A shape's position is relative to its node, so the two are added to get the
                // cell.
                const auto at = [&](int axis)
                { return int(node["position"][axis].GetDouble() + shape["position"][axis].GetDouble()); };
                walls.insert({at(0), at(2)});
            }
    // The plan has nine wall cells. The bare area removes 0,2 and 1,2, and the guest of the table
    // at 6,1 sits at 6,0, which leaves six.
    EXPECT_EQ(walls, (std::set<Cell>{{0, 0}, {2, 2}, {3, 0}, {3, 1}, {5, 2}, {6, 2}}));
}

TEST_F(PlannedScene, ChequersEachFloorInTheColoursOfItsTeam)
{
    std::map<Cell, std::string> colors;
    for (const JsonValue& floor : root["children"][2]["children"].GetArray())
        for (const JsonValue& tile : floor["shapes"].GetArray())
            colors[{tile["position"][0].GetInt(), tile["position"][2].GetInt()}] = Json::Write(floor["TeamPaint"]);
    // 7 by 3 cells less the two bare ones. A tile is light where x + z is even and dark where it
    // is odd: 1,1 gives 2, while 2,1 gives 3 and 4,1 gives 5.
    EXPECT_EQ(colors.size(), 19U);
    EXPECT_EQ(colors.at({1, 1}), R"({"team":1,"material":"LightTile"})");
    EXPECT_EQ(colors.at({2, 1}), R"({"team":1,"material":"DarkTile"})");
    EXPECT_EQ(colors.at({4, 1}), R"({"team":2,"material":"DarkTile"})");
}

TEST(Plan, MayHaveTheLineEndsOfWindows)
{
    Plan plan;
    // A row may also follow a definition, and the last line needs no line end.
    plan.Read("T .\r\n. T\r\nT: Table\r\n. T");
    EXPECT_THAT(plan.rows, testing::ElementsAre("T.", ".T", ".T"));
}

TEST(Plan, WarnsOfAPlatformThatTurnsOddlyWhereItsCurveEnds)
{
    for (const std::string turns : {"false", "true"})
    {
        Plan plan;
        // The last two points of the curve coincide, so it has no direction of its own where it
        // ends. That matters to a platform that turns with its curve, hence a warning for rotate:
        // true alone.
        plan.Read("A = . .\n.: Floor\nA: ChefA\n=: Platform curve 0,0 1,0 2,0 2,0 mover { rotate: " + turns + " }");
        testing::internal::CaptureStderr();
        BuildMap(plan);
        EXPECT_EQ(testing::internal::GetCapturedStderr().empty(), turns == "false");
    }
}

} // namespace

} // namespace brigade
