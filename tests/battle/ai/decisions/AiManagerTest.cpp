/*
 * Checks how the AI manager runs robot chefs over the steps of a battle: the ticking of its
 * components, the start of robots, the division of work areas, the rescue of stuck robots and the
 * choice of targets. A test builds a Kitchen from a text map, advances it by steps and asks the
 * manager, which is a singleton of the running battle. Many checks stand on both sides of a limit,
 * one step before it and one after, so step numbers are exact. Thirty steps make a second.
 */
#include "battle/ai/decisions/AiManager.h"

#include "battle/ai/decisions/RobotKitchen.h"
#include "battle/engine/SimulationScope.h"
#include "battle/engine/room/GameRoom.h"

#include "PB_MapStationData.pb.h"

#include <gtest/gtest.h>

namespace brigade::robots
{
namespace
{

/// Writes its letter into a journal whenever it is ticked.
class Probe : public AiComponent
{
public:
    Probe(char letter, std::string& journal) : AiComponent(nullptr), mLetter(letter), mJournal(journal) {}

    void Update() override { mJournal += mLetter; }

private:
    char mLetter;
    std::string& mJournal;
};

// Looked up at each call, as the instance belongs to the current battle and must not be kept
// beyond it.
AiManager& Manager()
{
    return *AiManager::Instance();
}

constexpr std::string_view Cubicle = "T T T\nT A T\nT T T";

/// Seat 0 is born in the western work area, seat 1 in the eastern.
constexpr std::string_view TwoAreas = R"(T T T T T T T T
                                         K . A . . A . X
                                         T . . . . . . T
                                         T T T T T T T T
                                         work 1 0,0 3,3
                                         work 2 4,0 7,3)";

// Returns when the step with this number has run; steps count from 0, so Step() is then one
// higher. It can only go forward.
void RunToStep(Kitchen& kitchen, int step)
{
    kitchen.Run(step + 1 - kitchen.Step());
}

TEST(AiManager, TicksOneComponentTwiceInTurn)
{
    Kitchen kitchen(Cubicle);
    std::string journal;
    Probe a('a', journal);
    auto b = std::make_unique<Probe>('b', journal);
    Manager().AddAiComponent(&a);
    Manager().AddAiComponent(b.get());
    // A second request for the same component does not enter it twice.
    Manager().AddAiComponent(&a);

    kitchen.Run(2);
    // A step first ticks one component extra, in turn, and then the whole list: b and then a, b;
    // in the next step a and then a, b.
    EXPECT_EQ(journal, "bab"
                       "aab");

    journal.clear();
    // A destroyed component has to drop out by itself, or the next step would call into freed
    // memory. The one left gets both the extra tick and its own.
    b.reset();
    kitchen.Run();
    EXPECT_EQ(journal, "aa");
}

TEST(AiManager, LetsTheLaterOfTwoRequestsWin)
{
    Kitchen kitchen(Cubicle);
    std::string journal;
    Probe a('a', journal);
    Probe b('b', journal);
    Manager().AddAiComponent(&a);
    Manager().RemoveAiComponent(&a);
    Manager().RemoveAiComponent(&b);
    // Requests wait until the next step, and the last one for a component counts: a is out and b
    // is in. Being alone, b is ticked twice.
    Manager().AddAiComponent(&b);

    kitchen.Run();
    EXPECT_EQ(journal, "bb");
}

TEST(AiManager, StartsRobotsAfterTheOpeningDelayAndWithoutOne)
{
    {
        Kitchen kitchen(Cubicle, {.robots = "0"});
        EXPECT_TRUE(MindOf(kitchen).AiEnable());
    }
    Kitchen kitchen(Cubicle, {.robots = "0"}, {{"battle_info", "id: 1001 begin_show_joystick_time: 1000"}});
    EXPECT_FALSE(MindOf(kitchen).AiEnable());
    MindOf(kitchen).StopAiTrusteeship();
    // The chef has no robot at this point, so going offline brings in a new one, still within the
    // opening delay.
    kitchen.Chef().SetOffline();
    EXPECT_FALSE(MindOf(kitchen).AiEnable()) << "a missing human's robot waits like the others";
    kitchen.Run(Seconds(1.1));
    EXPECT_TRUE(MindOf(kitchen).AiEnable());
}

TEST(AiManager, CarriesNothingIntoTheNextBattle)
{
    {
        // Sets a threshold that a later battle could wrongly inherit. The blocks end their battles
        // before the next one starts.
        Kitchen kitchen(Cubicle, {.robots = "0"}, {{"stage_all", "id_key: 1001 dirty_plate_count: 2"}});
        EXPECT_EQ(MindOf(kitchen).Agent()->Field("stageDirtyPlateThreshold"), 2);
    }
    {
        Kitchen humansOnly(Cubicle);
    }
    // These are static, so they outlive a battle unless its end resets them.
    EXPECT_EQ(TreeAgent::FrameCounter(), -1);
    EXPECT_TRUE(CommonCharacterAgent::gPlayerSkills.empty());

    KitchenSurroundings surroundings({});
    // The table has no entry for the stage being played, so nothing overwrites the threshold. A
    // leftover 2 would show up below.
    surroundings.tables.Replace("stage_all", "items { id_key: 1 }");
    LocalBattle battle(Kitchen::MapOf(Cubicle), {.robots = "0"});
    EXPECT_EQ(battle.Chef().AIComponent()->Agent()->Field("stageDirtyPlateThreshold"), 0);
}

TEST(AiManager, GivesARobotAllAreasWhileItsHumanIsAway)
{
    Kitchen kitchen(TwoAreas, {.robots = "1"});
    // Keeps the robot where it is, while the manager still assigns its area.
    MindOf(kitchen, 1).SetAiEnable(false);
    const auto reachesBoard = [&] { return Manager().IsInSameWorkArea(&kitchen.Chef(1), &kitchen.At("K")); };

    // Steps 0 to 299 are ten seconds without input; the next step is the first at which the human
    // counts as away.
    RunToStep(kitchen, 299);
    EXPECT_FALSE(reachesBoard());
    kitchen.Run();
    EXPECT_TRUE(Manager().IsHangup(&kitchen.Chef(0)));
    // Areas combine as bits: 1 and 2 together are 3.
    EXPECT_EQ(MindOf(kitchen, 1).CurrentWorkArea(), 3);

    // The human comes back in the east, so the robot takes the west.
    kitchen.StandAt("X", 0);
    // Even an empty stick input counts as a sign that the human is there.
    kitchen.Stick(0, {});
    kitchen.Run();
    EXPECT_FALSE(Manager().IsHangup(&kitchen.Chef(0)));
    EXPECT_EQ(MindOf(kitchen, 1).CurrentWorkArea(), 1);
    EXPECT_TRUE(reachesBoard());
}

TEST(AiManager, MovesARobotOutOfAnAreaThatItsHumanHasSharedForTenSeconds)
{
    Kitchen kitchen(TwoAreas, {.robots = "1"});
    MindOf(kitchen, 1).SetAiEnable(false);
    kitchen.Chef(0).SetPosition({6, 0, 1});

    // The area is checked before each of the steps 0 to 300, so the move may come in step 300 and
    // no earlier.
    for (int step = 0; step <= 300; ++step)
    {
        ASSERT_EQ(MindOf(kitchen, 1).CurrentWorkArea(), 2) << step;
        // Without input the human would count as away, and the robot would get both areas instead.
        kitchen.Stick(0, {});
        kitchen.Run();
    }
    EXPECT_EQ(MindOf(kitchen, 1).CurrentWorkArea(), 1);
}

TEST(AiManager, FreesAStuckRobotAndTellsItsTreeTheSecondTime)
{
    Kitchen kitchen(TwoAreas, {.robots = "01"});
    Player& robot = kitchen.Chef(1);
    RunToStep(kitchen, 399);
    EXPECT_FALSE(Manager().IsmRemovePlayerRestrictions(&robot)) << "it has never worked";

    // From its first work on, the robot is watched. This is noted after step 399, and with no
    // further work the limit is passed in step 701.
    Manager().RecordPlayerDoSomething(&robot);
    RunToStep(kitchen, 700);
    EXPECT_FALSE(Manager().IsInSameWorkArea(&robot, &kitchen.At("K")));
    kitchen.Run();
    EXPECT_TRUE(Manager().IsInSameWorkArea(&robot, &kitchen.At("K")));
    EXPECT_EQ(TreeOf(kitchen, 1), "CommonCharacter");

    // Step 1002 is 301 steps after the first rescue. The robot is still idle, so now its tree is
    // switched as well.
    RunToStep(kitchen, 1002);
    EXPECT_EQ(TreeOf(kitchen, 1), "BT_OnAiStupid");

    // Once it works again, the freedom runs out.
    RunToStep(kitchen, 1200);
    Manager().RecordPlayerDoSomething(&robot);
    // The freedom was renewed in step 1002 and lasts another 301 steps, so step 1303 is the first
    // without it.
    RunToStep(kitchen, 1302);
    EXPECT_TRUE(Manager().IsmRemovePlayerRestrictions(&robot));
    kitchen.Run();
    EXPECT_FALSE(Manager().IsmRemovePlayerRestrictions(&robot));
}

TEST(AiManager, WatchesNobodyWithoutAThreshold)
{
    Kitchen kitchen(TwoAreas, {.robots = "1"});
    GameRoom::Instance()->FramesPerSecond = 0;
    // Init derives the thresholds from the frame rate, so a rate of 0 gives thresholds of 0, which
    // switch the watching off. The rate is put back afterwards, as the battle itself needs it.
    Manager().Init();
    GameRoom::Instance()->FramesPerSecond = 30;

    kitchen.Run(Seconds(11));
    EXPECT_FALSE(Manager().IsHangup(&kitchen.Chef(0)));
}

TEST(AiManager, KeepsReachabilityForAStepUnlessAnOnlookerAsked)
{
    Kitchen kitchen(TwoAreas);
    const auto reachesBoard = [&] { return Manager().CheckCanReach(&kitchen.Chef(1), &kitchen.At("K")); };

    // Asked outside a step, so the answer is not kept; otherwise the first check inside the step
    // would fail.
    EXPECT_FALSE(reachesBoard());
    {
        const SimulationScope step;
        // Area 0 sets no bounds, so the board can be reached, and this answer is kept.
        MindOf(kitchen, 1).SetCurrentWorkArea(0);
        EXPECT_TRUE(reachesBoard());
        MindOf(kitchen, 1).SetCurrentWorkArea(2);
        // Still the kept answer, although the chef is bound to the east again. The next step works
        // it out anew.
        EXPECT_TRUE(reachesBoard());
    }
    kitchen.Run();
    EXPECT_FALSE(reachesBoard());
}

TEST(AiManager, PicksTheFirstOfTheNearestTargetsThatItCanReach)
{
    Kitchen kitchen(R"(# # # # # # # #
                       T . A . T # . T
                       # K # # # # # #)");
    Food& west = Kitchen::PutFood(kitchen.At("T1"), {Tomato});
    Food& east = Kitchen::PutFood(kitchen.At("T2"), {Tomato});
    Food& walledOff = Kitchen::PutFood(kitchen.At("T3"), {Tomato});
    Food& held = Kitchen::PutFood(kitchen.Chef(), {Tomato});
    const auto pick = [&](std::vector<Food*> foods) { return Manager().FilterTarget(foods, &kitchen.Chef()); };

    // West and east are two cells away, so the order in the list decides. The held food is passed
    // over although it comes first.
    EXPECT_EQ(pick({&held, &east, &west}), east.GetGuid());
    EXPECT_EQ(pick({&west, &east}), west.GetGuid());
    EXPECT_EQ(pick({&held, &walledOff}), 0);

    std::vector<AbstractMoveable*> hints{&west, nullptr, &walledOff, &held, &east};
    Manager().MovementFiltrate(hints, &kitchen.Chef());
    // Null, unreachable and held entries are gone. The result does not keep the order of the list,
    // even between equally distant foods.
    EXPECT_EQ(hints, (std::vector<AbstractMoveable*>{&east, &west}));
    hints = {&walledOff, nullptr, &held};
    Manager().MovementFiltrate(hints, &kitchen.Chef());
    // With nothing reachable the list is not emptied: the null goes, and the rest stays in order.
    EXPECT_EQ(hints, (std::vector<AbstractMoveable*>{&walledOff, &held}));
}

TEST(AiManager, KeepsTheClaimsOfChefsOnCookersAndFoods)
{
    Kitchen kitchen(TwoAreas);
    const Player& chef = kitchen.Chef(0);
    Manager().RecordProcessCookerWarningPlayerStart(7, chef.GetGuid());
    // Another chef's finish must not release the claim.
    Manager().RecordProcessCookerWarningPlayerFinish(7, kitchen.Chef(1).GetGuid());
    EXPECT_TRUE(Manager().IsProcessingCookerWarning(&chef));
    Manager().RecordProcessCookerWarningPlayerFinish(7, chef.GetGuid());
    EXPECT_FALSE(Manager().HasProcessCookerWarningPlayer(7));

    const auto claim = [&]
    { return Manager().GetBlackBoard(Team::TeamA).GetInt(fmt::format("TKSF_{}", chef.GetGuid())); };
    Manager().RecordPlayerTakeSourceFoodBegin(&chef, Tomato);
    // The claim on the food lasts 300 steps, and 0 then stands for no claim.
    kitchen.Run(299);
    EXPECT_EQ(claim(), Tomato);
    kitchen.Run();
    EXPECT_EQ(claim(), 0);
}

} // namespace
} // namespace brigade::robots
