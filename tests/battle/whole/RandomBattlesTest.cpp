#include "battle/ai/decisions/AiComponent.h"
#include "battle/ai/navigation/PolyPathFindingManager.h"
#include "battle/engine/room/RoomPlayer.h"
#include "battle/entities/MoveableManager.h"
#include "support/battle/BattleRules.h"
#include "support/battle/MoverSetup.h"
#include "support/battle/RandomChef.h"
#include "support/battle/RestWatch.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

namespace brigade
{

namespace
{

/// Whether a chef touches a table that can be moved. One that was set down there, or came home, may wall him in until
/// somebody takes it away.
bool IsBesideLooseTable(const Player& chef)
{
    return std::ranges::any_of(MoveableManager::Instance()->GetAllStation(),
                               [&](const Station* station)
                               {
                                   const FPVector closest = station->ClosestPointOnBounds(chef.Position());
                                   return station->GetPlayerHandle() != PlayerHandle::None && !station->Parent() &&
                                          FPVector::Distance(closest, chef.Position()) < chef.Radius() + FP::EN1;
                               });
}

/// Whether a chef's stick should move it. One that pushes may be wedged, and lets go with a click.
bool ShouldMove(const Player& chef)
{
    return !chef.Failed() && !chef.AIComponent()->IsRobot() && chef.CheckCanMove() && !chef.PushStation() &&
           !IsBesideLooseTable(chef);
}

/// Runs a step, and expects that it breaks no rule.
void RunStep(Kitchen& kitchen, BattleRules& rules)
{
    kitchen.Run();
    EXPECT_EQ(rules.FirstBreach(), "") << "step " << kitchen.Step();
}

/// Steers all chefs in each direction, and expects that nobody stays where he is.
void ExpectNobodyIsFrozen(Kitchen& kitchen, BattleRules& rules)
{
    const auto chefs = MoveableManager::Instance()->GetAllPlayers();
    std::vector<bool> isFree(chefs.size());
    for (const FPVector direction : {FPVector::UnitX, -FPVector::UnitX, FPVector::UnitZ, -FPVector::UnitZ})
    {
        std::vector<FPVector> before;
        for (const Player* chef : chefs)
            before.push_back(chef->Position());
        for (int step = 0; step < 10; ++step)
        {
            for (int seat = 0; seat < std::ssize(chefs); ++seat)
                if (step % 2 == 0 && ShouldMove(*chefs[seat]))
                    kitchen.Stick(seat, direction);
            RunStep(kitchen, rules);
        }
        for (size_t seat = 0; seat < chefs.size(); ++seat)
            if (!ShouldMove(*chefs[seat]) || FPVector::Distance(before[seat], chefs[seat]->Position()) > FP::EN1)
                isFree[seat] = true;
    }
    for (size_t seat = 0; seat < chefs.size(); ++seat)
        EXPECT_TRUE(isFree[seat] || kitchen.IsOver()) << "seat " << seat;
}

/// Whether a table was set down on the floor, where the path finder does not know of it.
bool IsSomeWayBlocked()
{
    return std::ranges::any_of(MoveableManager::Instance()->GetAllStation(),
                               [](const Station* station)
                               {
                                   const FPVector2 place = station->Position().ToXZ();
                                   return station->GetPlayerHandle() != PlayerHandle::None && !station->Parent() &&
                                          PolyPathFindingManager::Instance()->FindNearestFloor(place) == place;
                               });
}

/// Expects that a robot has made a move towards an order for which it has had all that it needs for half a minute.
void ExpectNoRobotIdles(const RestWatch& rests)
{
    for (size_t seat = 0; seat < MoveableManager::Instance()->GetAllPlayers().size(); ++seat)
        EXPECT_TRUE(rests.RestOf(seat) < Seconds(30) || IsSomeWayBlocked()) << "seat " << seat;
}

/// A map, the stage whose rules it has, and what it changes in the tables.
struct Playground
{
    PB_MapStationData::PB_MapStations map;
    int stage;
    TableRowTexts rows = {};
};

/// Two banks with a ferry, a lift and a carousel, in a race of several rounds. One team is reborn at a moving place.
Playground Waterside()
{
    Playground water{Kitchen::MapOf(R"(T t c p T V T ~ ~ ~ ~ T G T T
                                       K . . . . . T ~ ~ ~ ~ . . . T
                                       K . A . A . . = = ~ ~ . . . k
                                       T . . . . . T u s ~ ~ . . . g
                                       X . B . B . T ~ ~ ~ ~ . . . h
                                       T S P T . . . l l . . . . . T
                                       # # # T . . . l l . . . . . T
                                       # # # T . . o ~ ~ . . . . . T
                                       B: ChefB { bindPointKey: "o1" }
                                       o: RebornPoint path 0,0 -2,0 path -2,0 0,0
                                       =: Platform path 0,0 2,0 path 2,0 0,0
                                       u: Table on =1 { playerHandle: 1 }
                                       s: Table on =1 { playerHandle: 2 putToTable: true }
                                       l: Platform path 0,0 0,0 path 0,0 0,0 path 0,0 0,0
                                       g: StationGroup turn 180
                                       h: Table on g1
                                       k: Table on g1)"),
                     Stages::CustomerRace};
    MakeLift(water.map, "l1", {0, -5, 10, 0});

    const std::string thereAndBack = "0:(1,2000|0,1500,1,1500)";
    const auto add = [&](const std::string& mover, const std::string& periods, const std::string& durations)
    { water.rows.push_back(Timetable(mover, periods, durations, 90 + std::ssize(water.rows), water.stage)); };
    water.rows = {{"order", "id_key: 1002 battle_time: 40"},
                  {"bm_customer", "id: 1002 win_customer_count: 2 round_count: 3"}};
    add("=1", thereAndBack, "0:1500,1:1500");
    add("o1", thereAndBack, "0:1500,1:1500");
    add("g1", "0:(1,2000|0,1500)", "0:1500");
    add("l1", "0:(1,2000|0,1500,1,1500,2,1500)", "0:1000,1:2000,2:1500");
    return water;
}

void PlayAtRandom(Playground place, int seed)
{
    SCOPED_TRACE(testing::Message() << "stage " << place.stage << ", seed " << seed);
    RandomChef::LoosenTables(place.map);

    // In every second battle, a robot plays beside them.
    Kitchen kitchen(place.map,
                    {.stage = place.stage,
                     .seed = seed,
                     .robots = seed % 2 == 0 ? "1" : "",
                     .mode = LockStepMode::Replay,
                     .randomEvents = true},
                    place.rows, TablesOf::Sample);
    std::vector<RandomChef> chefs;
    for (int seat = 0; const Player* chef : MoveableManager::Instance()->GetAllPlayers())
    {
        if (!chef->GetRoomPlayer()->IsRobot)
            chefs.emplace_back(kitchen, seat, seed * 10 + seat);
        ++seat;
    }

    BattleRules rules;
    RestWatch rests;
    while (!kitchen.IsOver() && !testing::Test::HasFailure())
    {
        for (RandomChef& chef : chefs)
            chef.Play();
        RunStep(kitchen, rules);
        rests.Observe(kitchen);
        if (place.rows.empty())
            ExpectNoRobotIdles(rests);
        if (kitchen.Step() % Seconds(20) == 0)
            ExpectNobodyIsFrozen(kitchen, rules);
    }
    EXPECT_EQ(kitchen.Errors(), "");
}

/// RANDOM_BATTLES is the number of seeds to play, and RANDOM_SEED the first.
TEST(RandomBattles, BreakNoRuleAndFreezeNobody)
{
    const auto number = [](const char* variable, int usual)
    {
        const char* const text = std::getenv(variable);
        return text ? std::atoi(text) : usual;
    };
    std::vector<Playground> places{Waterside()};
    for (const int stage : Stages::All)
        places.push_back({SampleTables(BRIGADE_SAMPLE_FILES).MapOf(stage), stage});

    const int first = number("RANDOM_SEED", 1);
    for (int seed = first; seed < first + number("RANDOM_BATTLES", 3) && !HasFailure(); ++seed)
        for (const Playground& place : places)
            PlayAtRandom(place, seed);
}

} // namespace

} // namespace brigade
