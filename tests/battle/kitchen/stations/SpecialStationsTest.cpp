/*
 * Steps a bonfire, a slime and a sakura tree with its cat through their timed cycles and checks
 * states, positions and view events. The kitchens get their own config rows, and the expected step
 * counts follow from those rows, so the two have to change together. Food drives the bonfire and
 * the slime: burning it raises the fire, and robbing the slime starts its death and rebirth. The
 * sakura tree follows a timetable and shows or hides a cat that is a separate object, found
 * through its guid.
 */
#include "StationKitchen.h"
#include "battle/kitchen/stations/StationBonfire.h"
#include "battle/kitchen/stations/StationSakura.h"
#include "battle/stages/npcs/NpcNinjaCat.h"

#include <set>

namespace brigade
{
namespace
{

// The power is the fuel with which the fire starts. View events are on because the level and the
// gauge are heard on the view bus.
Kitchen BonfireKitchen(int power)
{
    return Kitchen("N A T\nN: Bonfire", {.viewEvents = true},
                   {{"battle_info", "id: 1001 bonfire_value: " + std::to_string(power)},
                    {"elements_model", "id: 19000 element_ids: 11 container_type: CONTAINER_TYPE_BONFIRE"},
                    OptionRow("BONFIRE_FUEL_CONSUME", 30)});
}

TEST(Bonfire, BurnsDownThroughItsLevelsAndStopsThePot)
{
    Kitchen kitchen = BonfireKitchen(500);
    auto& fire = kitchen.At<StationBonfire>("N");
    // The listeners are in place before the first step, so the starting level 2 is heard as well.
    HeardEvents<int, int> levels(EventToView::EVT_BONFIRE_LEVEL_CHANGE);
    HeardEvents<int, FP, bool> gauge(EventToView::EVT_UPDATE_BONFIRE_PROGRESS);
    const auto speed = [&] { return fire.GetAttributeRatio(AppendAttributeType::CookingSpeed).AsDouble(); };
    EXPECT_NEAR(speed(), 1.5, 1e-6);

    // A hundred at most, and one less in each step.
    for (const double slower : {1.0, 2.0 / 3})
    {
        // The level is remembered and the kitchen runs until it differs, so each round covers one
        // drop, from a ratio of 1.5 to 1 and then to two thirds.
        const int level = fire.FirePowerLevel();
        kitchen.RunUntil([&] { return fire.FirePowerLevel() != level; });
        EXPECT_NEAR(speed(), slower, 1e-6);
    }
    // Two seconds are sixty steps, more than the rest of the fuel lasts.
    kitchen.Run(Seconds(2));
    EXPECT_THAT(levels.Column<1>(), ElementsAre(2, 1, 0));
    const std::vector<FP> shown = gauge.Column<1>();
    ASSERT_NEAR(shown.size(), 99, 1);
    // Each level fills a third of the gauge, whatever share of the fuel it has. With one unit
    // burnt in each step, a gauge that followed the fuel would show roughly 0.6 here and 0.25 at
    // index 73.
    EXPECT_NEAR(shown[38].AsDouble(), 2.0 / 3, 0.001);
    EXPECT_NEAR(shown[73].AsDouble(), 1.0 / 3, 0.001);
    EXPECT_EQ(shown.back(), 0);
    EXPECT_FALSE(fire.GetTopContent()->Working());
}

TEST(Bonfire, BurnsFoodThatThePotWouldHaveTaken)
{
    Kitchen kitchen = BonfireKitchen(0);
    auto& fire = kitchen.At<StationBonfire>("N");
    Utensil& pot = *As<Utensil>(fire.GetTopContent());
    EXPECT_FALSE(pot.Working());

    // The pot could have taken the tomato, so the following Use proves that a fire without fuel
    // comes first.
    ASSERT_TRUE(kitchen.PutFood(kitchen.Chef(), {SlicedTomato}).CanPutTo(&pot));
    kitchen.Use("N");
    EXPECT_FALSE(kitchen.Chef().HasContent());
    // One piece of food lifts the fire from nothing to level 2 and sets the pot to work.
    EXPECT_EQ(fire.FirePowerLevel(), 2);
    EXPECT_TRUE(pot.Working());
    EXPECT_FALSE(pot.HasContent());
    // The food is used up and not stored: the pot is still the one thing on the fire.
    EXPECT_EQ(fire.ContentCount(), 1);
}

// The bottom row of the plan is z = 0, so the slime starts at (1, 1) and the table stands at (1,
// 0). The last line limits the slime to the nine squares from (0, 0) to (2, 2).
constexpr std::string_view SlimePlan = R"(. . . . .
                                          . s . . A
                                          . T . . .
                                          s: Slime
                                          slime 0,0 2,2)";

TEST(Slime, HopsAboutItsRegionOnly)
{
    Kitchen kitchen(SlimePlan, {.stage = Stages::Pve}, {{"station_slime", "id_key: 1 rest_time: 100 jump_weight: 0"}});
    std::set<std::pair<int, int>> cells;
    for (int step = 0; step < Seconds(60); ++step)
    {
        kitchen.Run();
        const FPVector place = kitchen.At("s").Position();
        // The position is rounded to the nearest square, so the squares that a hop passes over are
        // collected too.
        cells.emplace(FP::Round(place.X).AsInt(), FP::Round(place.Z).AsInt());
    }

    // Eight squares are left without the table's. Six are enough, so the test does not depend on
    // the slime reaching them all.
    EXPECT_GE(cells.size(), 6U);
    EXPECT_FALSE(cells.contains({1, 0})) << "the table's";
    for (const auto& [x, z] : cells)
        EXPECT_TRUE(x >= 0 && x <= 2 && z >= 0 && z <= 2) << x << "," << z;

    Station& slime = kitchen.At("s");
    FPVector place = slime.Position();
    // The exchange stores the present position and compares the one before it, so the wait ends in
    // the first step in which the slime moves. Afterwards place holds the spot in mid-hop where it
    // must stay once robbed.
    ASSERT_TRUE(kitchen.RunUntil([&] { return std::exchange(place, slime.Position()) != slime.Position(); }));
    slime.TakeContent(slime.GetTopContent(), 0);
    kitchen.Run();
    EXPECT_EQ(slime.Position(), place) << "robbed in mid-hop";
}

TEST(Slime, ARobbedOneDiesAndTheNextIsBornInTheListedOrder)
{
    Kitchen kitchen(SlimePlan, {.stage = Stages::Pve},
                    {{"station_slime_birth_config",
                      "id_key: 1 config { id: 2 weight: -1 } config { id: 1 } config { id: 1 weight: 3 }"}});
    Station& slime = kitchen.At("s");
    Player& chef = kitchen.Chef();
    for (const int load : {SlicedTomato, SlicedTomato, SlicedCucumber, SlicedCucumber})
    {
        // The chef takes the load directly, without walking, because the slime may be anywhere in
        // its region. The true makes it a real take and not a mere question.
        ASSERT_TRUE(chef.TryMix(&slime, chef.GetGuid(), true, false));
        EXPECT_THAT(kitchen.ElementsIn(chef), ElementsAre(load));
        chef.ClearContent();

        // The animations of take and death, then the time until the birth.
        EXPECT_EQ(StepsUntil(kitchen, [&] { return slime.Position().X == -10; }), 29);
        // A dead slime waits outside the map at X = -10 and does not answer to the chef until it
        // is born again.
        EXPECT_FALSE(slime.CheckSameTeam(&chef, 0));
        // The birth comes 300 steps later, which is ten seconds.
        EXPECT_EQ(StepsUntil(kitchen, [&] { return slime.HasContent(); }), 300);
        EXPECT_GE(slime.Position().X, 0);
    }
}

TEST(Slime, WithoutARegionItIsRebornWhereItWas)
{
    Kitchen kitchen("s A\ns: Slime", {.stage = Stages::Pve});
    Station& slime = kitchen.At("s");
    const FPVector home = slime.Position();
    ASSERT_TRUE(kitchen.Chef().TryMix(&slime, kitchen.Chef().GetGuid(), true, false));
    // This first wait proves that the slime really left its place, before the next one asks for
    // its return with a new load.
    ASSERT_TRUE(kitchen.RunUntil([&] { return slime.Position() != home; }));
    EXPECT_TRUE(kitchen.RunUntil([&] { return slime.Position() == home && slime.HasContent(); }));
}

TEST(Slime, LoadedAgainItBurstsLaterAndTakesTheLoadWithIt)
{
    Kitchen kitchen(SlimePlan, {.stage = Stages::Pve, .viewEvents = true});
    HeardEvents<int> deaths(EventToView::EVT_SLIME_PLAY_DEATH);
    Station& slime = kitchen.At("s");
    // The load is replaced directly, without a chef's take. The slime still bursts, after 62
    // steps, and the new load goes with it.
    slime.ClearContent();
    kitchen.PutFood(slime, {Tomato});

    EXPECT_EQ(StepsUntil(kitchen, [&] { return !slime.HasContent(); }), 62);
    kitchen.Run(Seconds(2));
    // The exchange of loads must not start a second death beside the first.
    EXPECT_EQ(deaths.events.size(), 1U);
}

TEST(Slime, ABattleEndsCleanlyWithASlimesPlateInASink)
{
    // That plate is registered, and so released, before the stations that follow the slime.
    Kitchen kitchen("s A S\ns: Slime", {.stage = Stages::Pve},
                    {{"station_slime", "id_key: 1 content: 1 content_type: CONTAINER_TYPE_PLATE"}});
    auto* const plate = As<UtensilPlate>(kitchen.At("s").GetTopContent());
    ASSERT_NE(plate, nullptr);
    // The plate remembers the slime as its born station, and this link is still there when the
    // battle is cleared.
    EXPECT_EQ(plate->BornStation(), &kitchen.At("s"));
    plate->ChangePlateState(PlateState::Dirty);
    plate->PutTo(&kitchen.At("S"), 0);

    // Earlier messages are dropped, so the errors checked below come from the clearing alone.
    kitchen.log.lines.clear();
    MoveableManager::Instance()->Clear();
    EXPECT_EQ(kitchen.Errors(), "");
}

// The timetable has pauses of 5, 3 and 4 seconds. The loop index names the entry at which it goes
// on after the last one.
Kitchen SakuraKitchen(int loopIndex)
{
    return Kitchen("k N .\nA . .\nk: Sakura\nN: Npc", {.stage = Stages::Pve, .viewEvents = true},
                   {{"station_sakura", "id_key: 1 station_key: 1 loop_index: " + std::to_string(loopIndex) +
                                           " trigger_data { interval_time: 5 } trigger_data { interval_time: 3 } "
                                           "trigger_data { interval_time: 4 }"}});
}

TEST(Sakura, CallsItsCatByTheTimetableAndHidesItAfterTheCut)
{
    Kitchen kitchen = SakuraKitchen(2);
    auto& cat = *MoveableManager::Instance()->Get<NpcNinjaCat>(kitchen.At<StationSakura>("k").GetNpcGuid());
    HeardEvents<int, int, int> phases(EventToView::EVT_SAKURA_STATION_STATE);

    // The pauses make 150, 90 and 120 steps, with one more step for each after the first. Entries
    // count from one, so loop index 2 leads back to the pause of three seconds, and 91 and 121
    // repeat.
    for (const int steps : {150, 91, 121, 91, 121})
    {
        // The list is emptied before each wait, so that a filled one means a new phase.
        phases.events.clear();
        EXPECT_EQ(StepsUntil(kitchen, [&] { return !phases.events.empty(); }), steps);
    }
    kitchen.Run(15);
    EXPECT_EQ(cat.Position().Y, 0);

    cat.SetCutFoodNumber(2);
    kitchen.Run(35);
    // These are the phases since the last emptying. The third argument carries the number of cuts,
    // 0 at first and 2 after it was set.
    EXPECT_THAT(phases.Column<1>(), ElementsAre(1, 2, 3));
    EXPECT_THAT(phases.Column<2>(), ElementsAre(0, 2, 2));
    // The hidden cat is not released but moved far below the floor.
    EXPECT_EQ(cat.Position().Y, -9999);
}

TEST(Sakura, ItsHiddenCatIsInNobodysWay)
{
    Kitchen kitchen = SakuraKitchen(2);
    const auto& cat = *MoveableManager::Instance()->Get<NpcNinjaCat>(kitchen.At<StationSakura>("k").GetNpcGuid());
    // A default vector is the origin, which is where the chef stands in this plan; the next check
    // confirms it.
    const FPVector start;
    EXPECT_LT(FPVector::Distance(kitchen.Chef().Position(), start), FP::EN2);
    ASSERT_TRUE(kitchen.WalkTo({2, 0, 0}));
    ASSERT_TRUE(kitchen.WalkTo(start));

    // It comes back to its tree and stays there, and now it is in the way.
    kitchen.RunUntil([&] { return cat.Position().Y == 0; });
    kitchen.Run(Seconds(1));
    EXPECT_LT(FPVector::Distance(cat.Position(), cat.RebornPosition()), FP::EN2);
    // The result of the walk is not checked, because the cat is in the way. What counts is that
    // the chef pushes it more than half a square from its place.
    kitchen.WalkTo(cat.RebornPosition());
    EXPECT_GT(FPVector::Distance(cat.Position(), cat.RebornPosition()), FP::Half);
}

TEST(Sakura, ABrokenLoopEndsTheTimetable)
{
    Kitchen kitchen = SakuraKitchen(9);
    HeardEvents<int, int, int> phases(EventToView::EVT_SAKURA_STATION_STATE);
    kitchen.Run(Seconds(30));
    // The three entries take twelve seconds. After them nothing follows for the rest of the
    // thirty, except an error that names the missing entry.
    EXPECT_EQ(phases.events.size(), 3U);
    EXPECT_THAT(kitchen.Errors(), HasSubstr("has no entry 9"));
}

} // namespace
} // namespace brigade
