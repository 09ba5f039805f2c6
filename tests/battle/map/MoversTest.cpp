/*
 * Runs whole kitchens in which platforms, lifts, carousels and tables move, and checks where the
 * movers, their riders and the cells end up. The map text gives the paths, and table rows say when
 * to run: by the clock, after a served order or when a chef steps on. A test typically places its
 * chefs, steps until a run has ended and compares positions. A second is 30 steps, and the last
 * row of a map has Z 0. The final tests check maps before a battle begins and expect a refusal or
 * a single line in the log.
 */
#include "MapTesting.h"
#include "battle/engine/EngineBattle.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/map/AreaManager.h"
#include "battle/map/bodies/PhysicsComponent.h"
#include "battle/map/movers/MoveComponentManager.h"
#include "battle/map/movers/MoveTriggerComponent.h"
#include "battle/orders/Order.h"
#include "battle/tables/BattleTables.h"
#include "config/DataManager.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"
#include "physics/PhysicsManager.h"
#include "support/battle/MoverSetup.h"
#include "support/battle/StageProbes.h"

#include "battleinfo.pb.h"

namespace brigade
{
namespace
{

using testing::ElementsAre;
using testing::HasSubstr;

// Builds a row for movers that wait for an event, as the name of its table and its text. The
// monitor time of -1 is for movers that do not wait for a chef to stay on them.
std::pair<std::string, std::string> TriggerRow(const std::string& mover, const std::string& moves,
                                               const std::string& times, const std::string& monitor = "-1")
{
    return {"move_object_trigger",
            fmt::format("id: 90 battle_info_id: 1001 object_name: '{}' group: 1 state_info: '{}' "
                        "path_using_time: '{}' monitor_time: '{}'",
                        mover, moves, times, monitor)};
}

// The key must belong to a mover of the running kitchen, since the result of the search is used
// unchecked.
MoveComponent& MoverOf(const std::string& key)
{
    return **MoveComponentManager::Instance()->AllMoveComponentDict().Find(key);
}

/// Runs to the end of the mover's next run, and tells where its object is then.
FPVector EndOfNextRun(Kitchen& kitchen, const MoveComponent& mover)
{
    // Two waits are needed because the mover may still be idle. If it is already moving, the first
    // wait is over at once and the current run is the one that counts.
    EXPECT_TRUE(kitchen.RunUntil([&] { return mover.CurrMoveState() == MoveState::Moving; }, Seconds(10)));
    EXPECT_TRUE(kitchen.RunUntil([&] { return mover.CurrMoveState() != MoveState::Moving; }, Seconds(10)));
    return mover.BindMoveable()->Position();
}

/// Sets a chef down on other ground, which it must touch in the very next step or fall.
void Teleport(Player& chef, FPVector position)
{
    chef.SetPosition(position);
    PhysicsManager::Instance()->NotifyRefreshContact();
}

/// Notes what the movers announce, each with its step.
class MoverEvents
{
public:
    explicit MoverEvents(const Kitchen& kitchen) : mKitchen(kitchen) {}

    std::vector<std::string> heard;

private:
    // Step 0 announces the start and any other value the end. The time is in milliseconds.
    void OnWarning(int /*guid*/, int step, int time)
    {
        heard.push_back(fmt::format("{}: {} {}", mKitchen.Step(), step == 0 ? "start" : "end", time));
    }
    void OnAllStopped() { heard.push_back(fmt::format("{}: stopped", mKitchen.Step())); }

    const Kitchen& mKitchen;
    // The subscriptions are declared last, so the list and the kitchen are ready before the first
    // event can arrive.
    Subscription mWarnings =
        EventManager.Subscribe(EventToView::EVT_ENTITY_MOVE_WARNING, Listen<&MoverEvents::OnWarning>(this));
    Subscription mStops =
        EventManager.Subscribe(EventToLogic::EVT_REGENERATE_EVENT_POINT, Listen<&MoverEvents::OnAllStopped>(this));
};

// The table starts at X 2 and its paths lead it 1, 2 and 3 to the right. The X at which a run ends
// therefore tells which path was taken: 3, 4 or 5.
constexpr std::string_view ThreeWays = R"(A . u . . . .
                                          u: Table path 0,0 1,0 path 0,0 2,0 path 0,0 3,0)";

// The table waits 1990 ms, which are 60 steps, and then takes path 1 for 990 ms, another 30. The
// warning comes 1500 ms before the start, in step 15.
TEST(Timetable, WarnsThenRunsAndTakesTheStationToItsNewCell)
{
    Kitchen kitchen(ThreeWays, {.viewEvents = true}, {Timetable("u1", "0:(1,1990|1,9000)", "0:1,1:990")});
    MoverEvents events(kitchen);
    kitchen.Run(Seconds(2.5) - 2);
    // At this step 500 of the 990 ms have passed: 2 + 2 × 500 / 990 = 3.01.
    EXPECT_NEAR(kitchen.At("u").Position().X.AsDouble(), 3.01, 0.001);
    EXPECT_TRUE(MoveComponentManager::Instance()->CheckFixBezierMove());

    kitchen.Run(Seconds(1));
    // The stop is announced one step before the view hears of the end.
    EXPECT_THAT(events.heard, ElementsAre("15: start 1500", "89: stopped", "90: end 1500"));
    EXPECT_FALSE(MoveComponentManager::Instance()->CheckFixBezierMove());
    EXPECT_EQ(KeysOf(CellAt(2, 0).Stations()), "");
    EXPECT_EQ(KeysOf(CellAt(4, 0).Stations()), "u1");
    EXPECT_TRUE(CellAt(4, 0).IsMoveAble());
}

// The first period alternates between the paths 1 and 0, which end at X 4 and 3. The second has
// only path 2, and after its end it goes on for good, hence the repeated 5.
TEST(Timetable, CyclesWithinAPeriodAndKeepsTheLast)
{
    Kitchen kitchen(ThreeWays, {},
                    {Timetable("u1", "2500:(1,100|1,500,0,500);3500:(2,100|2,500)", "0:500,1:500,2:500")});
    for (const int x : {4, 3, 4, 5, 5, 5})
        EXPECT_THAT(EndOfNextRun(kitchen, MoverOf("u1")), IsCloseTo(x, 0, 0));
}

// The first run already ends at 3, on path 0, which only the second period has: the first is over
// at 200 ms, before its delay of 300.
TEST(Timetable, ANewRoundBeginsAtAPathThatTheFirstPeriodHas)
{
    Kitchen kitchen(ThreeWays, {},
                    {Timetable("u1", "200:(1,300|1,300);1500:(2,300|0,300,2,300,0,300)", "0:100,1:100,2:100")});
    EXPECT_THAT(EndOfNextRun(kitchen, MoverOf("u1")), IsCloseTo(3, 0, 0));
    kitchen.Run(Seconds(1.2));
    // X 5 is the end of path 2, the second entry of three. The first period has one entry, so a
    // place in the list that was kept through the reset would point past its end.
    kitchen.RunUntil([&] { return kitchen.At("u").Position().X == 5; });
    kitchen.Run(2);

    // The stage's time is past all periods, so the first stays.
    kitchen.At("u").RoundReset();
    EXPECT_THAT(EndOfNextRun(kitchen, MoverOf("u1")), IsCloseTo(4, 0, 0));
}

// The path goes north for one unit and then west for one. After 10 steps the table is on its first
// half and faces 0 degrees, and at the end it faces 270.
TEST(Timetable, MayHideItsObjectAndFaceWhereItTravels)
{
    Kitchen kitchen(R"(. . . .
                       A . . u
                       u: Table path 0,0 0,1 -1,1 mover { rotate: true move_disable: true })",
                    {}, {Timetable("u1", "0:(1,100|0,9000)", "0:1000")});
    const Station& table = kitchen.At("u");
    kitchen.Run(10);
    EXPECT_FALSE(table.ActiveSelf());
    // The remainder makes 0 and 360 count as the same direction.
    EXPECT_NEAR(std::remainder(table.Angle().AsDouble(), 360), 0, 0.01);
    kitchen.Run(Seconds(1));
    EXPECT_NEAR(table.Angle().AsDouble(), 270, 0.01);
    EXPECT_EQ(KeysOf(CellAt(2, 1).Stations()), "u1");
}

// The reset comes while the table is hidden and between two cells. It has to show it and put it
// back into its first cell in the same call, with no step in between.
TEST(Timetable, ANewRoundShowsAnObjectThatWasHiddenOnItsWay)
{
    Kitchen kitchen("A . u . .\nu: Table path 0,0 2,0 mover { move_disable: true }", {},
                    {Timetable("u1", "0:(1,100|0,9000)", "0:1000")});
    Station& table = kitchen.At("u");
    // Ten steps are 333 ms, past the delay of 100 and well within the run of 1000.
    kitchen.Run(10);
    ASSERT_FALSE(table.ActiveSelf());
    table.RoundReset();
    EXPECT_TRUE(table.ActiveSelf());
    EXPECT_EQ(KeysOf(CellAt(2, 0).Stations()), "u1");
}

// The first table runs from 90 to 1080 ms and the second from 490 to 1480. The stop is announced
// once, in step 44, when the later one has finished, and not when the first does.
TEST(Movers, OverlappingRunsAreOneMovementOfTheKitchen)
{
    Kitchen kitchen("A . u . w .\nu: Table path 0,0 1,0\nw: Table path 0,0 1,0", {},
                    {Timetable("u1", "0:(1,90|0,9000)", "0:990"), Timetable("w1", "0:(1,490|0,9000)", "0:990", 91)});
    MoverEvents events(kitchen);
    kitchen.Run(Seconds(3));
    EXPECT_THAT(events.heard, ElementsAre("44: stopped"));
}

// Each case breaks one thing: a name without a row, a path number of 1 or -1 where only path 0
// exists, a second path without points, one without a duration, and an unknown kind of mover.
TEST(Movers, BrokenOnesAreLeftOutOrStandStill)
{
    const struct
    {
        std::string mover;
        std::string periods;
        std::string complaint;
    } cases[] = {{"name: 'unknown'", "0:(1,0|0,0)", "unknown"},
                 {"", "0:(1,0|1,0)", "u1"},
                 {"", "0:(1,0|-1,0)", "u1"},
                 {"path { pathLengths: 1 }", "0:(1,0|1,0)", "u1"},
                 {"path { pathLengths: 1 points {} }", "0:(1,0|1,0)", "duration"},
                 {"configType: 7", "0:(1,0|0,0)", "u1"}};
    for (const auto& [mover, periods, complaint] : cases)
    {
        Kitchen kitchen("A . u .\nu: Table path 0,0 1,0 mover { " + mover + " }", {},
                        {Timetable("u1", periods, "0:100")});
        // Counted after the kitchen has been built. The number must not grow during the steps, so
        // a broken mover complains once and not in every step.
        const size_t lines = kitchen.log.lines.size();
        kitchen.Run(10);
        EXPECT_THAT(kitchen.Errors(), HasSubstr(complaint));
        EXPECT_EQ(kitchen.log.lines.size(), lines) << kitchen.Errors();
        EXPECT_TRUE(CellAt(3, 0).Stations().empty());
    }
}

// The platform starts on the cells 1 and 2 and moves by 3. Chef, table and block area each have to
// move by the same 3. The unknown name "none" among the block areas does not keep "deck" from
// being bound.
TEST(Passengers, APlatformCarriesChefsStationsAndBlockAreas)
{
    auto map = Kitchen::MapOf(R"(A = h ~ ~ ~ .
                                 =: Platform path 0,0 3,0 mover { bindBlockAreas: ["none", "deck"] }
                                 h: Table on =1)");
    // The braces are doubled because the text goes through fmt, which turns each pair into a
    // single one.
    const std::string fromTo = "points_1: [{{X: {0} Z: -5}}, {{X: {1} Z: -5}}, {{X: {1} Z: 5}}, {{X: {0} Z: 5}}]";
    *map.add_mapeventlist() =
        RecordOf<PB_MapEventDataList>("key: 'deck' pathType: 1 " + fmt::format(fmt::runtime(fromTo), -5, 15));
    *map.add_mapeventlist() =
        RecordOf<PB_MapEventDataList>("key: 'river' " + fmt::format(fmt::runtime(fromTo), -5, 55));
    Kitchen kitchen(map, {}, {Timetable("=1", "0:(1,500|0,9000)", "0:1000")});
    kitchen.Chef().SetPosition({1, 0, 0});

    EndOfNextRun(kitchen, MoverOf("=1"));
    EXPECT_THAT(kitchen.Chef().Position(), IsCloseTo(4, 0, 0));
    EXPECT_THAT(kitchen.At("h").Position(), IsCloseTo(5, 0, 0));
    EXPECT_THAT(AreaManager::Instance()->AllBlockArea()[0]->Position(), IsCloseTo(3, 0, 0));

    // What is blocked follows the deck, from the first two squares to the fourth and fifth.
    AreaData& river = *AreaManager::Instance()->AllPlaneAreaData()[0];
    // The points are not kept up to date by themselves. They have to be generated again after the
    // deck has moved.
    river.GeneratePoint();
    EXPECT_THAT(river.GenerateEventFixPoint(),
                ElementsAre(IsCloseTo(0, 0, 0), IsCloseTo(1, 0, 0), IsCloseTo(2, 0, 0), IsCloseTo(5, 0, 0)));
    EXPECT_TRUE(MoverOf("=1").HasTable(kitchen.At("h")));

    // A released table and a chef who is set down elsewhere both have to leave the list of riders,
    // or the platform would go on moving them.
    kitchen.At("h").Release();
    kitchen.Chef().SetPosition({0, 0, 0});
    kitchen.Run(2);
    EXPECT_TRUE(MoverOf("=1").BindPhysicsComponents().empty());
    EXPECT_TRUE(MoveComponentManager::Instance()->AllMoveStation().empty());
}

// The chef leans on the thing for two seconds before the platform leaves, and all the way. It
// still ends at exactly 3 + 3 = 6, so his push has not shifted it, and he ends 3 further on than
// the 2.1 where it stopped him.
TEST(Passengers, WallsTrapsAndEnergyGatesStayWhereAChefLeansOnThem)
{
    for (const std::string kind : {"Wall", "Trap", "Energy"})
    {
        SCOPED_TRACE(kind);
        Kitchen kitchen("A = = w ~ ~ ~ ~\n=: Platform path 0,0 3,0\nw: " + kind + " east on =1", {},
                        {Timetable("=1", "0:(1,2000|0,9000)", "0:1000")});
        Teleport(kitchen.Chef(), {2, 0, 0});
        kitchen.Stick(0, FPVector::UnitX);
        EndOfNextRun(kitchen, MoverOf("=1"));
        EXPECT_THAT(MoverOf("=1").BindPhysicsComponents()[0]->Position(), IsCloseTo(6, 0, 0));
        EXPECT_NEAR(kitchen.Chef().Position().X.AsDouble(), 5.1, 0.05) << "he rides along";
    }
}

// The run takes 4 seconds, so after 2 the platform is still under way when he steps to its edge.
TEST(Passengers, AChefWhoFallsOffIsLeftBehind)
{
    Kitchen kitchen("A = = ~ ~ ~ ~\n=: Platform path 0,0 4,0", {}, {Timetable("=1", "0:(1,200|0,9000)", "0:4000")});
    Teleport(kitchen.Chef(), {2, 0, 0});
    kitchen.Run(Seconds(2));
    ASSERT_EQ(MoverOf("=1").BindPhysicsComponents().size(), 1);

    // It still touches the edge, but no longer stands on it.
    const FPVector edge = MoverOf("=1").BindMoveable()->Position() + Point(0, 0, 0.8);
    // The platform is 1 deep, so a distance of 0.8 from its middle is 0.3 beyond the edge: near
    // enough to touch, too far to stand. His X must not change any more although the platform
    // moves on.
    kitchen.Chef().SetPosition(edge);
    kitchen.Run(4);
    EXPECT_TRUE(MoverOf("=1").BindPhysicsComponents().empty());
    EXPECT_EQ(kitchen.Chef().Position().X, edge.X);
    EXPECT_LT(kitchen.Chef().Position().Y, 0);
}

// The table starts one unit east of the group. A quarter turn takes it to one unit south, from (3,
// 1) to (2, 0), and turns the table itself by the same 90 degrees.
TEST(Passengers, ACarouselTurnsItsStationsAroundItself)
{
    Kitchen kitchen(R"(A . g h
                       . . . .
                       g: StationGroup turn 90
                       h: Table on g1)",
                    {}, {Timetable("g1", "0:(1,100|0,9000)", "0:1010")});
    EndOfNextRun(kitchen, MoverOf("g1"));
    EXPECT_NEAR(kitchen.At("g").Angle().AsDouble(), 90, 1e-3);
    EXPECT_NEAR(kitchen.At("h").Angle().AsDouble(), 90, 1e-3);
    EXPECT_THAT(kitchen.At("h").Position(), IsCloseTo(2, 0, 0));
    EXPECT_EQ(KeysOf(CellAt(2, 1).Stations()), "") << "a group is in no cell";
    EXPECT_EQ(KeysOf(MoveComponentManager::Instance()->AllMoveStation()), "h1");
}

/// A lift beside a floor. Path 0 leads it so many tenths up or down, and path 1 back.
PB_MapStations LiftKitchen(int tenths)
{
    // The two chefs start at X 0 and 1, and the lift fills the cells 2 and 3, with its middle at
    // 2.5 and its near edge at 1.5. The paths are drawn without length, since the text gives only
    // X and Z; MakeLift adds the height.
    auto map = Kitchen::MapOf("A A = =\n=: Platform path 0,0 0,0 path 0,0 0,0");
    MakeLift(map, "=1", {0, tenths, 0});
    return map;
}

// After 10 steps the lift has risen by less than 0.05 and must already stop the chef. He ends at
// 1.1, which is 0.4 short of the edge.
TEST(Passengers, ARisingLiftIsAWallForTheChefsBesideIt)
{
    Kitchen kitchen(LiftKitchen(10), {}, {Timetable("=1", "0:(1,100|0,9000)", "0:5000")});
    kitchen.Run(10);
    EXPECT_FALSE(kitchen.WalkTo({3, 0, 0}, 1));
    EXPECT_NEAR(kitchen.Chef(1).Position().X.AsDouble(), 1.1, 0.05);
}

TEST(Passengers, ALiftIsAWallOnlyWhileItStandsAboveTheFloor)
{
    // The chef is dead whenever it moves.
    Kitchen kitchen(LiftKitchen(10), {}, {Timetable("=1", "0:(1,500|0,9000,1,9000)", "0:500,1:500")});
    // Waits for a run, kills the chef during it, and waits until he is back. The assertion makes
    // sure that the lift has come to rest by then, so he has to learn from the resting lift
    // whether it is a wall.
    const auto dieDuringNextRun = [&]
    {
        kitchen.RunUntil([&] { return MoverOf("=1").CurrMoveState() == MoveState::Moving; }, Seconds(10));
        kitchen.Chef(1).OnDeath(DeathTriggerType::Trap);
        kitchen.RunUntil([&] { return !kitchen.Chef(1).CheckInState(PlayerStateType::Death); }, Seconds(10));
        ASSERT_EQ(MoverOf("=1").CurrMoveState(), MoveState::Idle);
    };
    dieDuringNextRun();
    // The lift is up now, and he is stopped by it although he did not see it rise.
    kitchen.Stick(1, FPVector::UnitX);
    kitchen.Run(Seconds(1));
    EXPECT_NEAR(kitchen.Chef(1).Position().X.AsDouble(), 1.1, 0.05);

    // The second run leads down again. A wall left over from the first would keep him from
    // reaching 3.
    dieDuringNextRun();
    EXPECT_TRUE(kitchen.WalkTo({3, 0, 0}, 1));
    EXPECT_THAT(MoverOf("=1").BindMoveable()->Position(), IsCloseTo(2.5, 0, 0));
}

// The mirror of the rising lift: the rider is half a unit below the floor and is stopped at 1.9,
// which is 0.4 from the edge at 1.5.
TEST(Passengers, TheFloorIsAWallForTheChefsOnASinkingLift)
{
    Kitchen kitchen(LiftKitchen(-5), {}, {Timetable("=1", "0:(1,100|0,90000)", "0:1000")});
    Teleport(kitchen.Chef(), {3, 0, 0});
    EndOfNextRun(kitchen, MoverOf("=1"));
    EXPECT_FALSE(kitchen.WalkTo({0, 0, 0}));
    EXPECT_NEAR(kitchen.Chef().Position().X.AsDouble(), 1.9, 0.05);
    EXPECT_EQ(kitchen.Chef().Position().Y, -FP::Half);

    // Once back on the floor he walks there as before.
    Teleport(kitchen.Chef(), {1, 0, 0});
    EXPECT_TRUE(kitchen.WalkTo({0, 0, 0}));
}

// Tried with a platform that goes sideways and with a lift that sinks. The chef at 1.2 overlaps
// the edge at 1.5 but stands on the floor, so he must keep both X and height. The one at 3 has to
// keep his distance of 0.5 from the middle.
TEST(Passengers, APlatformCarriesNobodyWhoOnlyTouchesIt)
{
    for (const auto& map : {Kitchen::MapOf("A A = = ~ ~\n=: Platform path 0,0 2,0"), LiftKitchen(-5)})
    {
        Kitchen kitchen(map, {}, {Timetable("=1", "0:(1,500|0,9000)", "0:1000")});
        Teleport(kitchen.Chef(0), Point(1.2, 0, 0));
        Teleport(kitchen.Chef(1), {3, 0, 0});
        const FPVector end = EndOfNextRun(kitchen, MoverOf("=1"));
        // A further second shows that the first chef does not fall later, once the platform is
        // gone.
        kitchen.Run(Seconds(1));
        EXPECT_THAT(kitchen.Chef(0).Position(), IsCloseTo(1.2, 0, 0));
        EXPECT_THAT(kitchen.Chef(1).Position(), IsCloseTo(end.X.AsDouble() + 0.5, end.Y.AsDouble(), 0));
    }
}

// The lift reaches to X 2.5 and Z 1.5, and the chef stands 0.1 beyond both, so only a corner is
// under him. Whether it sinks or rises he stays at height 0, and he must be able to walk away
// afterwards.
TEST(Passengers, ALiftLeavesWhomItOnlyHoldsByACorner)
{
    for (const int tenths : {-5, 10})
    {
        auto map = Kitchen::MapOf(R"(. . . .
                                     A = = .
                                     . . . .
                                     =: Platform path 0,0 0,0)");
        MakeLift(map, "=1", {0, tenths});
        Kitchen kitchen(map, {}, {Timetable("=1", "0:(1,500|0,9000)", "0:1000")});
        Teleport(kitchen.Chef(), Point(2.6, 0, 1.6));
        EndOfNextRun(kitchen, MoverOf("=1"));
        EXPECT_EQ(kitchen.Chef().Position().Y, 0) << tenths;
        EXPECT_TRUE(kitchen.WalkTo({3, 0, 2}));
    }
}

// The rising lift becomes a wall for those on the floor. Its rider must not be taken for one of
// them and has to arrive at height 1.
TEST(Passengers, ARisingLiftKeepsItsRiderWhoeverStandsBesideIt)
{
    Kitchen kitchen(LiftKitchen(10), {}, {Timetable("=1", "0:(1,500|0,9000)", "0:2000")});
    Teleport(kitchen.Chef(1), {3, 0, 0});
    EndOfNextRun(kitchen, MoverOf("=1"));
    EXPECT_THAT(kitchen.Chef(1).Position(), IsCloseTo(3, 1, 0));
}

/// A lift that has risen with the second chef on it, while nobody stood beside it.
struct RaisedLift : Kitchen
{
    // The lift has risen after one second. The first chef is dead meanwhile and returns only when
    // it rests, so he has had no contact with it on its way up. The pause of 9 seconds leaves the
    // tests time before the next run.
    RaisedLift() : Kitchen(LiftKitchen(10), {}, {Timetable("=1", "0:(1,500|0,9000)", "0:500")})
    {
        Teleport(Chef(1), {3, 0, 0});
        Chef(0).OnDeath(DeathTriggerType::Trap);
        RunUntil([this] { return !Chef(0).CheckInState(PlayerStateType::Death); }, Seconds(10));
        EXPECT_EQ(MoverOf("=1").CurrMoveState(), MoveState::Idle);
    }
};

TEST(Passengers, ARiderStaysOnARaisedLiftWhoeverTouchesItFromBelow)
{
    RaisedLift kitchen;
    kitchen.Stick(0, FPVector::UnitX);
    kitchen.Run(Seconds(1));
    EXPECT_NEAR(kitchen.Chef(0).Position().X.AsDouble(), 1.1, 0.05);
    EXPECT_THAT(kitchen.Chef(1).Position(), IsCloseTo(3, 1, 0));
}

TEST(Passengers, WhoWalksOffARaisedLiftFallsWhoeverTouchesItThen)
{
    // Each round lets the first chef start one step earlier than in the round before, which shifts
    // his touch against the moment when the rider leaves the lift. Beyond the lift there is no
    // floor, so exactly one death is expected in every round.
    for (int lead = 0; lead < 6; ++lead)
    {
        RaisedLift kitchen;
        const HeardNumbers deaths(EventToLogic::EVT_PLAYER_DEATH_TO_LOGIC);
        kitchen.Stick(0, FPVector::UnitX);
        kitchen.Run(lead);
        kitchen.Stick(1, FPVector::UnitX);
        kitchen.Run(Seconds(1));
        EXPECT_EQ(deaths.Count(), 1) << lead;
    }
}

TEST(Passengers, ALiftAlsoCarriesWhoLeftItInTheStepInWhichItPassedTheFloor)
{
    // That has left him below the floor by a rounding error.
    Kitchen kitchen(LiftKitchen(10), {}, {Timetable("=1", "0:(1,2000|0,9000)", "0:500")});
    // The smallest number that fixed point can hold puts him just below the floor. He must still
    // be able to walk onto the resting lift.
    Teleport(kitchen.Chef(1), {1, -FP::FromRaw(1), 0});
    ASSERT_TRUE(kitchen.WalkTo({3, 0, 0}, 1));
    EndOfNextRun(kitchen, MoverOf("=1"));
    // Equality is meant: at the top he has to be exactly level with the lift, without the error
    // that he started with.
    EXPECT_EQ(kitchen.Chef(1).Position().Y, 1);
}

// The lift rises after 500 ms, rests for 9 seconds and comes down at about 10. The table has to
// have the height of the lift in every single step, with both chefs watching and with both dead
// during the rise.
TEST(Passengers, ATableRidesALiftWhoeverStandsBesideIt)
{
    auto map = Kitchen::MapOf(R"(A A = h
                                 =: Platform path 0,0 0,0 path 0,0 0,0
                                 h: Table on =1 { playerHandle: 1 })");
    MakeLift(map, "=1", {0, 10, 0});
    for (const bool isSeenRising : {true, false})
    {
        SCOPED_TRACE(isSeenRising);
        Kitchen kitchen(map, {}, {Timetable("=1", "0:(1,500|0,9000,1,9000)", "0:500,1:500")});
        const auto isLeft = [&] { return kitchen.At("h").Position().Y != MoverOf("=1").BindMoveable()->Position().Y; };
        for (const int seat : {0, 1})
            if (!isSeenRising)
                kitchen.Chef(seat).OnDeath(DeathTriggerType::Trap);
        // RunUntil gives false when the time is up, so the table was not parted from the lift in
        // any step of these 8 seconds.
        EXPECT_FALSE(kitchen.RunUntil(isLeft, Seconds(8)));

        // Somebody touches it, and it comes down again.
        kitchen.Stick(1, FPVector::UnitX);
        EXPECT_FALSE(kitchen.RunUntil(isLeft, Seconds(1)));
        kitchen.Stick(1, {});
        EXPECT_FALSE(kitchen.RunUntil(isLeft, Seconds(3)));
    }
}

// The chef is killed, or called back by a new round, while he is 0.1 or only 0.05 below the floor.
// If he stayed in the list of riders, the lift would go on moving him at home.
TEST(Passengers, WhoDiesOnALiftOrIsTakenOffItRidesNoMore)
{
    const struct
    {
        bool isNewRound;
        FP depth;
    } cases[] = {{false, FP::EN1}, {true, FP::EN1}, {true, FP::EN1 / 2}};
    for (const auto& [isNewRound, depth] : cases)
    {
        SCOPED_TRACE(depth.AsDouble());
        Kitchen kitchen(LiftKitchen(-5), {}, {Timetable("=1", "0:(1,500|0,500,1,500)", "0:2000,1:1000")});
        Teleport(kitchen.Chef(1), {3, 0, 0});
        kitchen.RunUntil([&] { return kitchen.Chef(1).Position().Y < -depth; });
        // The players are held back only in the cases of a new round, and are let go again after
        // the reset has had a few steps.
        MoveableManager::Instance()->StopPlayerUpdate(isNewRound);
        if (isNewRound)
            kitchen.Chef(1).RoundReset();
        else
            kitchen.Chef(1).OnDeath(DeathTriggerType::Trap);
        kitchen.RunUntil([&] { return !kitchen.Chef(1).CheckInState(PlayerStateType::Death); });
        kitchen.Run(5);
        MoveableManager::Instance()->StopPlayerUpdate(false);

        // Listens only from here on, so the death that the test itself caused is not counted. The
        // lift makes several more runs in the 10 seconds.
        const HeardNumbers deaths(EventToLogic::EVT_PLAYER_DEATH_TO_LOGIC);
        kitchen.Run(Seconds(10));
        EXPECT_EQ(deaths.Count(), 0);
        EXPECT_THAT(kitchen.Chef(1).Position(), IsCloseTo(1, 0, 0));
    }
}

// The lift stays down for 4 seconds. Two seconds of waiting and the walk onto it have to fit in
// before it rises again.
TEST(Passengers, WhoStepsDownOntoARestingLiftLandsThere)
{
    Kitchen kitchen(LiftKitchen(-5), {}, {Timetable("=1", "0:(1,100|0,4000,1,9000)", "0:500,1:500")});
    const Player& chef = kitchen.Chef(1);
    EndOfNextRun(kitchen, MoverOf("=1"));
    // At 1.2 he overlaps the lowered lift but still stands on the floor that ends at 1.5, so he
    // must not sink to its height.
    kitchen.Chef(1).SetPosition(Point(1.2, 0, 0));
    kitchen.Run(Seconds(1));
    EXPECT_EQ(chef.Position().Y, 0) << "he only touches it";

    EXPECT_TRUE(kitchen.WalkTo({3, 0, 0}, 1));
    EXPECT_EQ(chef.Position().Y, -FP::Half);
    kitchen.Stick(1, -FPVector::UnitX);
    kitchen.Run(Seconds(1));
    EXPECT_NEAR(chef.Position().X.AsDouble(), 1.9, 0.05) << "the floor is a wall now";

    // The lift has come up level with the floor, and the wall that stopped him at 1.9 has to be
    // gone.
    EndOfNextRun(kitchen, MoverOf("=1"));
    EXPECT_TRUE(kitchen.WalkTo({1, 0, 0}, 1));
    EXPECT_EQ(chef.Position().Y, 0);
}

// Z 0.8 is 0.3 beyond the edge of the lift, too far for it to hold him. Touching the edge on his
// way down must not count as landing.
TEST(Passengers, WhoMissesALoweredLiftFallsOn)
{
    Kitchen kitchen(LiftKitchen(-5), {}, {Timetable("=1", "0:(1,100|0,9000)", "0:500")});
    EndOfNextRun(kitchen, MoverOf("=1"));
    const HeardNumbers deaths(EventToLogic::EVT_PLAYER_DEATH_TO_LOGIC);
    kitchen.Chef(1).SetPosition(Point(3, 0, 0.8));
    kitchen.Run(Seconds(1));
    EXPECT_EQ(deaths.Count(), 1) << "he touches its edge, and lands in the water";
}

// After one second both movers are still under way, so the reset catches them in the middle of a
// run. What has to stay the same for the table on the platform is its distance from the platform,
// not its place.
TEST(Passengers, ANewRoundLeavesTablesOnTheirPlatformAndTakesCarouselsHome)
{
    Kitchen kitchen(R"(A = h ~ ~ ~ ~
                       . . . g k . .
                       =: Platform path 0,0 3,0
                       g: StationGroup turn 180
                       h: Table on =1
                       k: Table on g1)",
                    {},
                    {Timetable("=1", "0:(1,100|0,9000)", "0:2000"), Timetable("g1", "0:(1,100|0,9000)", "0:1500", 91)});
    kitchen.Run(Seconds(1));
    const FPVector seat = kitchen.At("h").Position() - MoverOf("=1").BindMoveable()->Position();
    // All stations are reset one after another, so the result must not depend on whether a mover
    // or its table comes first.
    for (Station* station : MoveableManager::Instance()->GetAllStation())
        station->RoundReset();
    EXPECT_THAT(kitchen.At("k").Position(), IsCloseTo(4, 0, 0));
    EXPECT_NEAR(std::remainder(kitchen.At("k").Angle().AsDouble(), 360), 0, 1e-3);

    // Both run once more after the reset. The half turn takes k from X 4 around the group at 3 to
    // X 2, which works only if it began from its first place again.
    kitchen.Run(Seconds(3));
    const FPVector offset = kitchen.At("h").Position() - MoverOf("=1").BindMoveable()->Position();
    EXPECT_THAT(offset, IsCloseTo(seat.X.AsDouble(), 0, 0));
    EXPECT_THAT(kitchen.At("k").Position(), IsCloseTo(2, 0, 0));
}

// The table dies while the platform is moving. It has to come back to its place on the platform as
// it is then, and ride to 2 + 3 = 5.
TEST(Passengers, ATableWhoseHomeIsAPlatformComesBackToIt)
{
    Kitchen kitchen("A = h ~ ~ ~ ~\n=: Platform path 0,0 3,0\nh: Table on =1 { playerHandle: 1 }", {.viewEvents = true},
                    {Timetable("=1", "0:(1,100|0,9000)", "0:3000")});
    kitchen.Run(Seconds(1));
    const HeardNumbers returns(EventToView::EVT_STATION_REBORN);
    kitchen.At("h").OnDeath(DeathTriggerType::Water);
    kitchen.Run(Seconds(3));
    EXPECT_EQ(returns.Count(), 1);
    EXPECT_THAT(kitchen.At("h").Position(), IsCloseTo(5, 0, 0));
}

// The train waits for 2 seconds, which leaves time to take the stool off twice. Set down where it
// came from, it rides again.
TEST(Passengers, AStoolThatIsTakenOffATrainStaysWhereItIsSetDown)
{
    Kitchen kitchen(R"(. . . . . . .
                       A = h . . . .
                       =: Train path 0,0 3,0
                       h: Table on =1 { playerHandle: 2 })",
                    {}, {Timetable("=1", "0:(1,2000|0,9000)", "0:1000")});
    kitchen.Use("h");
    kitchen.At("h").PutToGround();
    EXPECT_TRUE(MoverOf("=1").HasTable(kitchen.At("h"))) << "it is back in its place";

    kitchen.Use("h");
    ASSERT_EQ(kitchen.At("h").Parent(), &kitchen.Chef());
    // From (4, 1) the chef faces east, so the stool goes to (5, 1). The train leaves it there.
    kitchen.Chef().SetPosition({4, 0, 1});
    kitchen.Chef().SetPlayerDegree(90);
    kitchen.At("h").PutToGround();
    EndOfNextRun(kitchen, MoverOf("=1"));
    EXPECT_THAT(kitchen.At("h").Position(), IsCloseTo(5, 0, 1));

    // Its home has travelled with the train, from X 2 to 5. The equal X is a coincidence; the Z of
    // 0 instead of 1 shows that it has moved.
    kitchen.At("h").RoundReset();
    EXPECT_THAT(kitchen.At("h").Position(), IsCloseTo(5, 0, 0));
    EXPECT_TRUE(MoverOf("=1").HasTable(kitchen.At("h")));
}

// The stool has to vanish with its mover and appear again at the end, 3 further on at X 6.
TEST(Passengers, WhatAHiddenMoverCarriesHidesAndTravelsWithIt)
{
    for (const std::string kind : {"Platform", "Train"})
    {
        SCOPED_TRACE(kind);
        Kitchen kitchen(R"(A . = h ~ ~ ~
                           . . . . . . .
                           =: )" +
                            kind +
                            R"( path 0,0 3,0 mover { move_disable: true }
                           h: Table on =1 { playerHandle: 2 })",
                        {}, {Timetable("=1", "0:(1,500|0,1000)", "0:1000")});
        const Station& stool = kitchen.At("h");
        const auto isMoving = [&] { return MoverOf("=1").CurrMoveState() == MoveState::Moving; };
        kitchen.RunUntil(isMoving);
        EXPECT_FALSE(stool.ActiveSelf());
        kitchen.RunUntil([&] { return stool.ActiveSelf(); });
        EXPECT_THAT(stool.Position(), IsCloseTo(6, 0, 1));

        PhysicsManager::Instance()->NotifyRefreshContact();
        // The mover starts again after a pause of one second, so the chef has to take the stool
        // before that. Once he holds it, the next run must not hide it.
        kitchen.Use("h");
        ASSERT_EQ(stool.Parent(), &kitchen.Chef());
        kitchen.RunUntil(isMoving);
        EXPECT_TRUE(stool.ActiveSelf()) << "a chef holds it";
    }
}

// The table is moved from its own platform to another one, and after 2 of the 3 seconds before
// departure a new round begins. It has to return to its home at X 6 and leave the riders of the
// other platform.
TEST(Passengers, ANewRoundBringsATableBackToItsPlatform)
{
    const int stage = Stages::CustomerRace;
    Kitchen kitchen(R"(A . . . . = h ~ ~ ~
                       . . w w ~ ~ ~ ~ ~ ~
                       =: Platform path 0,0 3,0
                       w: Platform path 0,0 2,0
                       h: Table on =1 { playerHandle: 1 })",
                    {.stage = stage},
                    {Timetable("=1", "0:(1,3000|0,9000)", "0:3000", 90, stage),
                     Timetable("w1", "0:(1,3000|0,9000)", "0:2000", 91, stage)});
    const Station& table = kitchen.At("h");
    kitchen.At("h").SetPosition({3, 0, 0});
    PhysicsManager::Instance()->NotifyRefreshContact();
    kitchen.Run(Seconds(2));

    EngineBattle::Instance()->SetEnginePeriod(EnginePeriod::FlagReset);
    kitchen.Run(5);
    EXPECT_THAT(table.Position(), IsCloseTo(6, 0, 1));
    // Both platforms leave at the same time, and the other one arrives first. If it still counted
    // the table as its rider, the table would have been shifted by that run and not end at 6 + 3 =
    // 9.
    EndOfNextRun(kitchen, MoverOf("=1"));
    EXPECT_THAT(table.Position(), IsCloseTo(9, 0, 1));
}

// X 3 is over the water and X 5 is ground on the far side. After 4 steps the first chef is already
// without footing, so the reset has to work for somebody who falls as well as for somebody who
// stands.
TEST(NewRound, BringsAChefHomeFromTheOtherBankAndOutOfTheWater)
{
    for (const int x : {3, 5})
    {
        Kitchen kitchen("A . ~ ~ . .", {.stage = Stages::CustomerRace});
        Teleport(kitchen.Chef(), {x, 0, 0});
        kitchen.Run(4);
        EngineBattle::Instance()->SetEnginePeriod(EnginePeriod::FlagReset);
        kitchen.Run(Seconds(1));
        EXPECT_THAT(kitchen.Chef().Position(), IsCloseTo(0, 0, 0)) << x;
    }
}

// Asked before the first step and long before the point moves. The chef must already have the
// place of the point and not the origin.
TEST(RebornPoint, HasItsPlaceBeforeItMoves)
{
    Kitchen kitchen(R"(A . . o .
                       A: ChefA { bindPointKey: "o1" }
                       o: RebornPoint path 0,0 1,0)",
                    {}, {Timetable("o1", "0:(1,90000|0,9000)", "0:2000")});
    EXPECT_EQ(kitchen.Chef().RebornPosition(), FPVector(3, 0, 0));
}

// The first state runs the paths 0 and 1 one after the other, the second has path -1 and the third
// path 2. The runs therefore end at 3, 4, again 4, since -1 leads nowhere, and 2.
TEST(Triggers, ServedOrdersQueueMovesThatFollowTheState)
{
    Kitchen kitchen("A . u . . B\nu: Table path 0,0 1,0 path 1,0 2,0 path 2,0 0,0 mover { configType: 1 }", {},
                    {TriggerRow("u1", "1:(S0,0_1,S1|S1,-1,S2|S2,2,S3)", "0:100,300#1:100,300#2:0,300")});
    MoveTriggerComponent& mover = *MoverOf("u1").AsTrigger();
    const auto serve = [&](int seat)
    {
        EventManager.DispatchEvent(EventToLogic::EVT_FINISH_ORDER, static_cast<Order*>(nullptr),
                                   static_cast<StationCustomer*>(nullptr), 10, &kitchen.Chef(seat));
    };
    serve(1);
    EXPECT_EQ(mover.CurrMoveState(), MoveState::Idle) << "the other team has no row";

    // All four orders arrive before the first run has begun and have to wait in a queue. Three of
    // them use up the three states; the fourth finds no row for S3 and only leaves a line in the
    // log.
    for (int i = 0; i < 4; ++i)
        serve(0);
    for (const int x : {3, 4, 4, 2})
        EXPECT_THAT(EndOfNextRun(kitchen, mover), IsCloseTo(x, 0, 0));
    kitchen.Run(3);
    EXPECT_EQ(mover.CurrMoveState(), MoveState::Idle);
    EXPECT_TRUE(kitchen.log.Has(LogLevel::Info, "Do nothing without the next data, stationState = S3"));

    mover.RoundReset();
    EXPECT_EQ(mover.GetStationState(), StationState::S0);
}

// A single order starts both runs. The pairs are delay and duration, so 990 and 490 ms belong to
// path 0, 490 and 990 to path 1.
TEST(Triggers, EachRunWaitsForItsDelayAndTakesItsTime)
{
    Kitchen kitchen("A . u . .\nu: Table path 0,0 1,0 path 1,0 2,0 mover { configType: 1 }", {},
                    {TriggerRow("u1", "1:(S0,0_1,S1)", "0:990,490#1:490,990")});
    const MoveComponent& mover = MoverOf("u1");
    EventManager.DispatchEvent(EventToLogic::EVT_FINISH_ORDER, static_cast<Order*>(nullptr),
                               static_cast<StationCustomer*>(nullptr), 10, &kitchen.Chef());
    std::string phases;
    for (int step = 0; step < Seconds(3.5); ++step)
    {
        kitchen.Run();
        phases += mover.CurrMoveState() == MoveState::Moving ? 'm' : '.';
    }
    // Cuts the leading stretch of one phase off the text and gives its length, or 0 if another
    // phase comes first. The minimum covers a stretch that reaches to the end, where the search
    // finds nothing.
    const auto lengthOf = [&](char phase)
    {
        const size_t length = std::min(phases.find_first_not_of(phase), phases.size());
        phases.erase(0, length);
        return length;
    };
    std::vector<size_t> lengths;
    for (const char phase : {'.', 'm', '.', 'm'})
        lengths.push_back(lengthOf(phase));
    // In whole steps 990 ms are 30 and 490 ms are 15. The measured stretches are that long or one
    // step longer.
    EXPECT_THAT(lengths, ElementsAre(31, 16, 15, 31));
}

// The monitor time is 500 ms, and a chef who is put somewhere stays for 3 steps, 100 ms. The first
// visit is therefore too short, and the platform stays at 3.5.
TEST(Triggers, AFootboardStartsOnlyIfAChefStaysForTheMonitorTime)
{
    Kitchen kitchen("A a . = = ~ ~\na: ChefA\n=: Platform path 0,0 2,0 mover { configType: 1 triggerType: 1 }", {},
                    {TriggerRow("=1", "1:(S0,0,S1)", "0:100,500", "S0:500")});
    const auto put = [&](int seat, int x)
    {
        Teleport(kitchen.Chef(seat), {x, 0, 0});
        kitchen.Run(3);
    };
    put(0, 3);
    put(0, 0);
    kitchen.Run(Seconds(2));
    EXPECT_THAT(MoverOf("=1").BindMoveable()->Position(), IsCloseTo(3.5, 0, 0));

    // One of two chefs leaves again. The other is still on it, so the time goes on, and he is
    // carried from 4 to 6.
    put(0, 3);
    put(1, 4);
    put(0, 0);
    kitchen.Run(Seconds(2));
    EXPECT_THAT(kitchen.Chef(1).Position(), IsCloseTo(6, 0, 0));
}

// The first chef rides up and stays on the lift. His mere presence must not send it down again in
// the 10 seconds that follow.
TEST(Triggers, ALiftWithAFootboardRestsUntilSomebodyStepsOn)
{
    auto map = Kitchen::MapOf("A A = =\n=: Platform path 0,0 0,0 path 0,0 0,0 mover { configType: 1 triggerType: 1 }");
    MakeLift(map, "=1", {0, 10, 0});
    for (const bool isSeenRising : {true, false})
    {
        SCOPED_TRACE(isSeenRising);
        Kitchen kitchen(map, {}, {TriggerRow("=1", "1:(S0,0,S1|S1,1,S0)", "0:100,500#1:100,500")});
        const AbstractMoveable& lift = *MoverOf("=1").BindMoveable();
        Teleport(kitchen.Chef(0), {3, 0, 0});
        // In the second case the other chef is dead while the lift rises, so it has to work for
        // him as well without his having seen it move.
        if (!isSeenRising)
            kitchen.Chef(1).OnDeath(DeathTriggerType::Trap);
        kitchen.Run(Seconds(10));
        EXPECT_EQ(lift.Position().Y, 1) << "the other chef stands beside it";

        // He calls it by touching its side, waits, and steps on.
        kitchen.Stick(1, FPVector::UnitX);
        kitchen.Run(5);
        kitchen.Stick(1, {});
        kitchen.Run(Seconds(5));
        EXPECT_EQ(lift.Position().Y, 0);
        // Stepping on is a new start, and this time the lift has to take up both: the one who has
        // been on it all the time and the one who has just come.
        EXPECT_TRUE(kitchen.WalkTo({2, 0, 0}, 1));
        kitchen.Run(Seconds(5));
        EXPECT_EQ(kitchen.Chef(0).Position().Y, 1);
        EXPECT_EQ(kitchen.Chef(1).Position().Y, 1);
    }
}

// The first child of the platform is the table h. Its huge centre is left in place for the second
// kitchen, which differs from the first only in the size.
TEST(MapCheck, ABattleIsRefusedWhoseDistancesWouldOverflow)
{
    auto map = Kitchen::MapOf("A . = h\n=: Platform path 0,0 1,0\nh: Table on =1");
    map.mutable_movedatalist(0)->mutable_children(0)->mutable_dtm()->mutable_center()->set_x(1 << 30);
    EXPECT_TRUE(Kitchen(map).Started()) << "nobody reads the centre";

    map.mutable_movedatalist(0)->mutable_children(0)->mutable_dtm()->mutable_dtmsize()->set_x(1 << 30);
    const Kitchen kitchen(map);
    EXPECT_FALSE(kitchen.Started());
    EXPECT_THAT(kitchen.Errors(), HasSubstr("h1"));
}

// Each pair of maps differs in one detail. The sound one must log nothing at all, so a check that
// is too strict fails as well as one that finds nothing.
TEST(MapCheck, ASlipInAMapIsOneLineInTheLog)
{
    const TableRowTexts timetable{{"move_object_config", "id: 9 battle_info_id: 1001 object_name: 'ferry' "
                                                         "move_time_period: '0:(1,100|0,900,1,900)' "
                                                         "path_using_time: '0:900,1:900'"}};
    const std::string pot = "\nw: DeciduousFlowerpot { stationId: '2' }";
    const std::string ferry = "\n=: Platform path 0,0 2,0 path 2,0 0,0 mover { name: 'ferry' }";
    const std::string upright = "\n=: Platform path 0,0 0,-2 path 0,-2 0,0 mover { name: 'ferry' }";
    // In the fourth pair the chef is bound to the name of the platform instead of its key. In the
    // last two the slip is the mirror image of the sound map, north to south in one and east to
    // west in the other.
    const struct
    {
        std::string sound;
        std::string slip; ///< the same map with it
        std::string line;
        int stage = Stages::ScoreRace;
    } cases[] = {
        {"A . G\nG: CustomerTable { team: 0 }", "A . G", "Nobody orders in the customer race 1002",
         Stages::CustomerRace},
        {"A . n x\nn: PortalEnter east\nx: PortalExit east", "A . n\nn: PortalEnter east", "Portal n1 keeps"},
        {"A s w\ns: Spray { deciduous_flowerpot { key: 'w1' } }" + pot,
         "A s w\ns: Spray { deciduous_flowerpot { key: 'w2' } }" + pot, "Spray s1 waters no pot", Stages::Pve},
        {"A . = ~ ~\n. T T T T\nA: ChefA { bindPointKey: '=1' }" + ferry,
         "A . = ~ ~\n. T T T T\nA: ChefA { bindPointKey: 'ferry' }" + ferry, "no mover has the key 'ferry'"},
        {"A . = ~ ~ . T\n. T ~ ~ ~ T T" + ferry, ". T ~ ~ ~ T T\nA . = ~ ~ . T" + ferry, "never board the platform =1"},
        {"T A\n. .\n. =\n. ~\n. ~\n. ." + upright, "A T\n. .\n= .\n~ .\n~ .\n. ." + upright,
         "never board the platform =1"},
    };
    for (const auto& [sound, slip, line, stage] : cases)
    {
        SCOPED_TRACE(line);
        EXPECT_EQ(Kitchen(sound, {.stage = stage}, timetable).Errors(), "");
        const std::string errors = Kitchen(slip, {.stage = stage}, timetable).Errors();
        EXPECT_THAT(errors, HasSubstr(line));
        // Counting line breaks catches a slip that would be reported again for every station or in
        // every step.
        EXPECT_LE(std::ranges::count(errors, '\n'), 1) << errors;
    }
}

// Each pair puts the same huge number once where it has no effect on the battle and once where it
// does. The first must start and the second must be refused, so the check has to follow exactly
// what is read.
TEST(MapCheck, WhatNobodyReadsMayHoldAnything)
{
    const std::string far = "{ X: 1000000000 Y: 1000000000 Z: 1000000000 }";
    const std::string farUp = "{ Y: 1000000000 }";
    const std::string farAway = "{ position " + far + " }";
    const std::string station = "selfStation { stationType: 10 pos { position {} } dtm { dtmSize { X: 10 Z: 10 } } }";
    const struct
    {
        std::string unread;
        std::string read; ///< the same length where it counts
    } cases[] = {
        {"mapPathList { pathType: 4 points_1 " + far + " polyX: 1000000000 }",
         "mapPathList { pathType: 1 points_1 " + far + " }"},
        {"mapPathList { pathType: 0 points_1 " + farUp + " }", "mapPathList { pathType: 3 polyX: 1000000000 }"},
        {"workAreas { edgePoints " + farUp + " }", "workAreas { edgePoints " + far + " }"},
        {"items { itemType: 2 pos { position { Y: -20 } } dtm { dtmSize " + far + " } }",
         "items { itemType: 2 pos { position { Y: 0 } } dtm { dtmSize " + far + " } }"},
        {"challengeItems { pos " + farAway + " }", "items { pos " + farAway + " }"},
        {"moveDataList { key: 'm' pos " + farAway + station + " }", "moveDataList { key: 'm' pos " + farAway + " }"},
        {"mapEventList { childArea { childArea { position " + farAway + " } } }",
         "mapEventList { childArea { position " + farAway + " } }"},
    };
    for (const auto& [unread, read] : cases)
    {
        for (const bool isRead : {false, true})
        {
            auto map = Kitchen::MapOf("A . T");
            // Merging appends to the lists of the map, so the station of the drawn kitchen stays
            // in it.
            map.MergeFrom(RecordOf<PB_MapStations>(isRead ? read : unread));
            EXPECT_EQ(Kitchen(map).Started(), !isRead) << (isRead ? read : unread);
        }
    }

    auto map = Kitchen::MapOf("A . T");
    // Refers to the entry with challengeItems by its index, which has to be kept in step with the
    // list above. These items count in the endless stage, so the map that started before is
    // refused there.
    map.MergeFrom(RecordOf<PB_MapStations>(cases[4].unread));
    EXPECT_FALSE(Kitchen(map, {.stage = Stages::Endless}).Started());
}

// The hall is 200 by 200 units, 40,000 squares, and is allowed. A child of the same size doubles
// them, and 200 block areas would mean 8 million tests of a square against an area.
TEST(MapCheck, ABattleIsRefusedWhoseEventAreasWouldStallAStep)
{
    auto map = Kitchen::MapOf("A . T");
    const auto hall = RecordOf<PB_MapEventDataList>(
        "points_1: [{X: -1000 Z: -1000}, {X: 1000 Z: -1000}, {X: 1000 Z: 1000}, {X: -1000 Z: 1000}]");
    *map.add_mapeventlist() = hall;
    EXPECT_TRUE(Kitchen(map).Started()) << "as large as the lattice";

    auto withChild = map;
    *withChild.mutable_mapeventlist(0)->add_childarea() = hall;
    auto withBlocks = map;
    // The keys have to differ, because an area whose key is already taken is refused and would not
    // add to the load.
    for (int i = 0; i < 200; ++i)
        *withBlocks.add_mapeventlist() =
            RecordOf<PB_MapEventDataList>(fmt::format("key: '{}' pathType: 1 points_1: [{{}}, {{X: 1}}, {{Z: 1}}]", i));
    for (const auto& heavy : {withChild, withBlocks})
    {
        const Kitchen kitchen(heavy);
        EXPECT_FALSE(kitchen.Started());
        EXPECT_THAT(kitchen.Errors(), HasSubstr("event areas"));
    }
}

// A mover finds its rows by battle and name, so a renamed mover or a forgotten row would leave it
// standing without any failure in the other tests. Which of the two tables is asked depends on its
// configtype.
TEST(SampleMovers, HaveTheRowsThatTheyMoveBy)
{
    SampleTables tables(BRIGADE_SAMPLE_FILES);
    for (const auto& battle : DataManager::Instance()->GetIntALL<RES::PB_BattleInfo>())
    {
        const auto map = tables.MapOf(battle.state_id());
        for (const auto& mover : map.movedatalist())
        {
            const bool isTriggered = static_cast<MoveConfigType>(mover.configtype()) == MoveConfigType::Trigger;
            EXPECT_TRUE(isTriggered
                            ? !BattleTables::GetMoveObjectTriggers(battle.id(), mover.name()).empty()
                            : BattleTables::GetMoveObjectConfigByIdAndName(battle.id(), mover.name()) != nullptr)
                << fmt::format("{} has no row with battle_info_id: {} object_name: \"{}\"",
                               isTriggered ? "move_object_trigger" : "move_object_config", battle.id(), mover.name());
        }
    }
}

} // namespace
} // namespace brigade
