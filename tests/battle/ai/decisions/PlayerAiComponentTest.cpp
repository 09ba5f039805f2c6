/*
 * Puts the component that plays a chef through table settings, scores, queued commands, collisions
 * and changes of its human's connection. A test typically builds a kitchen from a text plan, whose
 * bottom row lies at z = 0, lets steps pass and then looks at finished dishes, positions or the
 * name of the running tree. Seats listed in the robots setting have an agent from the start. The
 * others are human: SetOffline gives them an agent and SetOnline takes it away. Scores and claims
 * go through singleton managers, so a kitchen has to be alive first.
 */
#include "battle/ai/decisions/PlayerAiComponent.h"

#include "battle/ai/decisions/Action.h"
#include "battle/ai/decisions/RobotKitchen.h"
#include "battle/ai/navigation/NavigateComponent.h"
#include "battle/stages/TeamManager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "PB_MapStationData.pb.h"

namespace brigade::robots
{
namespace
{

/// Nothing can be cooked here.
constexpr std::string_view Hall = R"(T T T T T T T T T
                                     T . . . . . . . T
                                     t . A . . . B . T
                                     T . . . . . . . T
                                     T T T T T T T T T)";

constexpr std::string_view SaladBar = R"(T t c T T T T
                                         K . . . . . P
                                         T . . A . . T
                                         X . . . . . G
                                         T T T S T T T)";

TEST(PlayerAiComponent, FallsBackToTheFirstLevelAndThenToZeros)
{
    // The sample row has key 1, so level 9 has no row of its own: its values come from row 1, and
    // the missing key is logged as an error.
    KitchenSurroundings surroundings(Behaviour("iq_skill: 3 cut_idle_time: 40 pick_up_plate_idle_time: 20"));
    const RobotPersonality first = RobotPersonality::OfLevel(9);
    EXPECT_EQ(first.skillIqLevel, 3);
    EXPECT_EQ(first.idles[static_cast<int>(IdleType::CutFinish)].milliSeconds, 40);
    EXPECT_EQ(first.idles[static_cast<int>(IdleType::PickUpPlate)].milliSeconds, 20);
    EXPECT_TRUE(surroundings.log.Has(LogLevel::Error, "key: 9"));

    // Now only key 2 exists, so neither 9 nor 1 is found, and row 2 does not step in.
    surroundings.tables.Replace("robot_behavior_config", "items { robot_id_key: 2 iq_skill: 2 }");
    EXPECT_EQ(RobotPersonality::OfLevel(9).skillIqLevel, 0);
}

TEST(PlayerAiComponent, MovesItsIdleChancesWithTheScoreUntilTheRoundEnds)
{
    Kitchen kitchen(Hall, {.robots = "0"}, Behaviour(R"(
        cut_idle_probability: 4000 score_range_correction_delta: 1000
        score_range_correction { score_range_min: -100 score_range_max: 0 correction_factor: 5000 }
        score_range_correction { score_range_min: -50 score_range_max: 0 correction_factor: -7500 }
        score_range_correction { score_range_min: 10 score_range_max: 20 correction_factor: 20000 })"));
    const auto chance = [&] { return MindOf(kitchen).GetIdleProbability(IdleType::CutFinish).probability.AsInt(); };

    // Points for team A and for team B, and the chance one correction later.
    const std::array<int, 3> course[] = {{0, 0, 4000}, {0, 60, 6000}, {10, 0, 3000}, {0, 0, 0},
                                         {0, 0, 0},    {60, 0, 8000}, {0, 0, 10000}};
    // Scores add up over the course, and own minus other picks the range. A correction adds the
    // base chance times factor / 10000 to the current chance. At -60 that is 4000 * 0.5, so 4000
    // becomes 6000. At -50, where two ranges overlap, the second counts with -3000 a time: 3000,
    // then 0, where it stays. At +10 each correction adds 8000, giving 8000 and then the upper
    // limit of 10000.
    for (const auto& [own, other, expected] : course)
    {
        TeamManager::Instance()->AddScore(Team::TeamA, own, 0);
        TeamManager::Instance()->AddScore(Team::TeamB, other, 0);
        kitchen.Run(32);
        EXPECT_EQ(chance(), expected);
    }

    MindOf(kitchen).OnRoundReset();
    EXPECT_EQ(chance(), 4000);
}

TEST(PlayerAiComponent, ServesOnlyWhileItIsFarEnoughBehind)
{
    Kitchen kitchen(Hall, {.robots = "0"}, Behaviour("ai_start_socre_behind: 10"));
    // Exactly 10 points behind is not enough; the eleventh point exceeds the limit.
    TeamManager::Instance()->AddScore(Team::TeamB, 10, 0);
    EXPECT_FALSE(MindOf(kitchen).CanServe());
    TeamManager::Instance()->AddScore(Team::TeamB, 1, 0);
    EXPECT_TRUE(MindOf(kitchen).CanServe());
}

TEST(PlayerAiComponent, ObeysGuideCommandsOneAfterTheOther)
{
    Kitchen kitchen(Hall, {.robots = "0"});
    PlayerAiComponent& mind = MindOf(kitchen);
    mind.SetTutorialAiEnable(false);
    mind.GuideCommandMoveToPosition({6, 1});
    mind.GuideCommandMoveToStationClick(kitchen.At("t").GetGuid());
    mind.GuideCommandReleaseSkill(90);

    // Commands are not picked up at once: nine steps later the ordinary tree still runs, and only
    // the next run shows the switch.
    kitchen.Run(9);
    EXPECT_EQ(TreeOf(kitchen), "CommonCharacter");
    kitchen.Run();
    EXPECT_EQ(TreeOf(kitchen), "BT_OnGuideCommand_MoveToPosition");

    ASSERT_TRUE(kitchen.RunUntil([&] { return TreeOf(kitchen) != "BT_OnGuideCommand_MoveToPosition"; }));
    EXPECT_LT(FPVector2::Distance(kitchen.Chef().Position().ToXZ(), {6, 1}), FP::Half);

    kitchen.Run(Seconds(4));
    // The tomato comes from the click on t, the angle from the skill released at 90, so both later
    // commands were carried out.
    EXPECT_EQ(Kitchen::ElementsIn(kitchen.Chef()), std::vector<int>{Tomato});
    EXPECT_EQ(kitchen.Chef().Angle().AsInt(), 90);
}

TEST(PlayerAiComponent, TakesOverInMidActionAndHandsBack)
{
    Kitchen kitchen(SaladBar, {}, OrdersOf(Salad, 1));
    Player& chef = kitchen.Chef();
    EXPECT_EQ(MindOf(kitchen).Agent(), nullptr);

    kitchen.Use("t");
    chef.SetOffline();
    ASSERT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 0) == 1; }));

    // The human is back in the middle of a walk, which ends there.
    ASSERT_TRUE(kitchen.RunUntil([&] { return chef.GetNavigateComponent()->IsNavigating(); }));
    // Coming online removes the agent within the call, as the next line checks. The step after it
    // lets the walk end before the resting place is noted.
    chef.SetOnline();
    EXPECT_EQ(MindOf(kitchen).Agent(), nullptr);
    kitchen.Run();
    const FPVector restingPlace = chef.Position();
    kitchen.Run(Seconds(5));
    EXPECT_EQ(chef.Position(), restingPlace);

    // Neither does he stroll on.
    chef.SetOffline();
    // The time is far longer than the second watched below, so the idling cannot simply have run
    // out by then.
    Action::Idle(&chef, 60000);
    chef.SetOnline();
    kitchen.Run(Seconds(1));
    EXPECT_EQ(chef.Position(), restingPlace);

    // The connection flickers within one step.
    chef.SetOffline();
    // This step sets the agent to work. The return and the next loss then follow with no step
    // between them, and the second dish shows that the new agent cooks.
    kitchen.Run();
    chef.SetOnline();
    chef.SetOffline();
    EXPECT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 0) == 2; }));
    EXPECT_EQ(kitchen.Errors(), "");
}

TEST(PlayerAiComponent, WaitsForTheStartHoweverOftenItsHumanDropsOut)
{
    // A slot machine gives robots something to do before there are orders.
    Kitchen kitchen(RoomSetup{.stage = Stages::SlotMachine},
                    {{"battle_info", "id: 1005 begin_show_joystick_time: 8000"}});
    Player& chef = kitchen.Chef();
    const FPVector place = chef.Position();
    for (int drop = 0; drop < 2; ++drop)
    {
        chef.SetOnline();
        kitchen.Run(5);
        chef.SetOffline();
    }
    // Ten steps and seven seconds stay below the 8000 of the row, so neither drop may let him
    // start early. That he moves within ten more seconds shows that the drops do not prolong the
    // wait for ever.
    kitchen.Run(Seconds(7));
    EXPECT_EQ(chef.Position(), place);
    EXPECT_TRUE(kitchen.RunUntil([&] { return chef.Position() != place; }, Seconds(10)));
}

TEST(PlayerAiComponent, TakesOverFromAChefWhoPushesACrate)
{
    Kitchen kitchen(R"(T t c T T T T
                       K . . . . . P
                       T . u A . . T
                       X . . . . . G
                       T T T S T T T
                       u: Table { playerHandle: 1 })",
                    {}, OrdersOf(Salad, 1));
    kitchen.Use("u");
    ASSERT_EQ(kitchen.Chef().PushStation(), &kitchen.At("u"));
    kitchen.Chef().SetOffline();
    // The handover itself makes him let go, as no step runs between the two checks.
    EXPECT_EQ(kitchen.Chef().PushStation(), nullptr);
    EXPECT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 0) == 1; }));
}

TEST(PlayerAiComponent, WalksBackToTheFloorFromWhereATableStood)
{
    auto map = Kitchen::MapOf(R"(T t c T T T T
                                 K . . . . . P
                                 T . . A A . T
                                 X . . . . . G
                                 T T u S T T T
                                 u: Table)");
    // The plan's plain table gets the handle that lets a chef pick it up. The map stores it under
    // u1, the letter with a running number, while At and Use find it by the letter alone.
    for (auto& station : *map.mutable_stations())
        if (station.key() == "u1")
            station.set_playerhandle(static_cast<int>(PlayerHandle::Take));
    Kitchen kitchen(map, {.robots = "0"}, OrdersOf(Salad, 1));
    kitchen.Use("u", 1);
    ASSERT_EQ(kitchen.Chef(1).GetTopContent(), &kitchen.At("u"));
    // This is the cell in the bottom row that u has just left, outside the room's inner floor. A
    // finished dish proves that he got back.
    kitchen.Chef().SetPosition({2, 0, 0});
    EXPECT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 0) == 1; }, Seconds(30)));

    // A human who returns meanwhile stands still.
    Player& human = kitchen.Chef(1);
    human.SetPosition({2, 0, 0});
    human.SetOffline();
    // Waits only until he has moved a little way in, so that the human returns in the middle of
    // the walk.
    ASSERT_TRUE(kitchen.RunUntil([&] { return human.Position().Z > FP::EN1; }, Seconds(5)));
    human.SetOnline();
    kitchen.Run();
    const FPVector place = human.Position();
    kitchen.Run(Seconds(1));
    EXPECT_EQ(human.Position(), place);
}

TEST(PlayerAiComponent, WalksBackFromTheBrinkOfAPondInsideTheFloor)
{
    // The second pond meets the water outside at a corner; the third goes round a kitchen that it leaves alone.
    for (const char* plan : {R"(T t c K P G T
                                T . . . . . T
                                X . ~ . A . T
                                T . . . . . T
                                T T T S T T T)",
                             R"(T t c K P G T
                                T . . . . . T
                                X . ~ . A . T
                                ~ ~ . . . . T
                                ~ ~ T S T T T)",
                             R"(. . . . . . . . . . .
                                . ~ ~ ~ ~ ~ ~ ~ ~ ~ .
                                . ~ T t c K P G T ~ .
                                . ~ X . . . . . T ~ .
                                . ~ T . ~ . A . T ~ .
                                . ~ T . . . . . T ~ .
                                . ~ T T T S T T T ~ .
                                . ~ ~ ~ ~ ~ ~ ~ ~ ~ .
                                . . . . . . . . . . .)"})
    {
        Kitchen kitchen(plan, {.robots = "0"}, OrdersOf(Salad, 1));
        // The chef starts two cells to the right of the pond. Moving him 1.6 to the left puts him
        // at x = 2.4 in the first two plans and at 4.4 in the third, 0.1 inside a pond cell that
        // reaches half a unit to each side of its centre.
        kitchen.Chef().SetPosition(kitchen.Chef().Position() - FPVector(FP::Ratio(8, 5), 0, 0));
        EXPECT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 0) == 1; }, Seconds(40))) << plan;
    }
}

TEST(PlayerAiComponent, StaysOnARaftUntilItRests)
{
    Kitchen kitchen(RoomSetup{.stage = Stages::School});
    Player& chef = kitchen.Chef();
    chef.SetPosition({6, 0, 2});
    ASSERT_TRUE(kitchen.WalkTo({7, 0, 2}));
    chef.SetOffline();
    // He must first be carried out past x = 9, and only then get back below x = 6, where he was
    // set down, without dying on the way.
    EXPECT_TRUE(kitchen.RunUntil([&] { return chef.Position().X > 9; }, Seconds(5)));
    EXPECT_TRUE(kitchen.RunUntil([&] { return chef.Position().X < 6; }, Seconds(10)));
    EXPECT_FALSE(chef.CheckInState(PlayerStateType::Death));
}

TEST(PlayerAiComponent, LeavesARaftBesideTheStationThatNarrowsItsDock)
{
    Kitchen kitchen(RoomSetup{.stage = Stages::School});
    Player& chef = kitchen.Chef();
    chef.SetPosition({6, 0, 2});
    ASSERT_TRUE(kitchen.WalkTo({FP::Ratio(77, 10), 0, 2}));
    // The stick points back and sideways with length 1, as 0.64 + 0.36 = 1. It is held until z
    // passes 2.5, then released, and two steps pass before the agent takes over from there.
    kitchen.Stick(0, {FP::Ratio(-8, 10), 0, FP::Ratio(6, 10)});
    ASSERT_TRUE(kitchen.RunUntil([&] { return chef.Position().Z > FP::Ratio(5, 2); }));
    kitchen.Stick(0, {});
    kitchen.Run(2);
    chef.SetOffline();
    EXPECT_TRUE(kitchen.RunUntil([&] { return chef.Position().X < 6; }, Seconds(15)));
}

TEST(PlayerAiComponent, LeavesNoClaimsBehindWhenTheHumanReturns)
{
    Kitchen kitchen(Hall);
    Player& chef = kitchen.Chef();
    AiManager& manager = *AiManager::Instance();
    const auto claimedFood = [&]
    { return manager.GetBlackBoard(Team::TeamA).GetInt(AiBlackBoardKey::GetTakeSourceFoodKeyStr(chef.GetGuid())); };

    chef.SetOffline();
    // Two claims of this chef enclose one of the other chef, so the return has to drop both of his
    // own and pass over the one between.
    manager.RecordProcessCookerWarningPlayerStart(1, chef.GetGuid());
    manager.RecordProcessCookerWarningPlayerStart(2, kitchen.Chef(1).GetGuid());
    manager.RecordProcessCookerWarningPlayerStart(3, chef.GetGuid());
    manager.RecordPlayerTakeSourceFoodBegin(&chef, Tomato);
    ASSERT_EQ(claimedFood(), Tomato);

    chef.SetOnline();
    EXPECT_FALSE(manager.IsProcessingCookerWarning(&chef));
    EXPECT_TRUE(manager.HasProcessCookerWarningPlayer(2));
    EXPECT_EQ(claimedFood(), 0);
}

TEST(PlayerAiComponent, AHotPotIsSavedByTheNearestChefWhoCanGetThere)
{
    // The left chef is two columns from the pot but walled in at x = 1. The right one is three
    // columns away, on the floor that borders the pot.
    Kitchen kitchen(R"(T T T V T T T T
                       T A T . . . a T
                       T T T T T T T T
                       a: ChefA)",
                    {.robots = "01"});
    Food& food = Kitchen::PutFood(*As<Utensil>(kitchen.At("V").GetTopContent()), {BoiledTomato});
    // Raises the value point by point to stop right at the warning. The trees are read straight
    // after, with no step in between.
    while (food.WorkingState() != KitchenUtensilState::Warning)
        food.AddFoodValue(1);
    EXPECT_EQ(TreeOf(kitchen, 0), "CommonCharacter");
    EXPECT_EQ(TreeOf(kitchen, 1), "BT_OnPotWarning");
}

TEST(PlayerAiComponent, WaitsForItsRebirthAndCooksOn)
{
    Kitchen kitchen(SaladBar, {.robots = "0"}, OrdersOf(Salad, 1));
    ASSERT_TRUE(kitchen.RunUntil([&] { return kitchen.Chef().HasContent(); }));

    kitchen.Chef().OnDeath(DeathTriggerType::Water);
    // The tree changes within the call to OnDeath, and is the ordinary one again once the death
    // state has ended.
    EXPECT_EQ(TreeOf(kitchen), "BT_Die");
    ASSERT_TRUE(kitchen.RunUntil([&] { return !kitchen.Chef().CheckInState(PlayerStateType::Death); }));
    EXPECT_EQ(TreeOf(kitchen), "CommonCharacter");
    EXPECT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 0) == 1; }));
}

TEST(PlayerAiComponent, CooksOnBesideAnIdlePlayerWhomItTouches)
{
    Kitchen kitchen(R"(T t c T T T T
                       K . . . . . P
                       T . . A a . T
                       X . . . . . G
                       T T T S T T T
                       a: ChefA)",
                    {.robots = "0"}, OrdersOf(Salad, 1));
    // What it looks through takes longer than it is until the next report of the contact.
    for (const char* table : {"T1", "T2", "T3", "T4", "T5", "T6", "T7", "T8"})
        Kitchen::PutFood(kitchen.At(table), {Fish});
    // The chefs end up 0.69 apart in x and 0.39 in z, about 0.79 in all, closer than the whole
    // cell between their places in the plan.
    kitchen.Chef(1).SetPosition({FP::Ratio(225, 100), 0, FP::Ratio(222, 100)});
    kitchen.Chef().SetPosition({FP::Ratio(294, 100), 0, FP::Ratio(183, 100)});
    kitchen.Chef().SetPlayerDegree(0);
    EXPECT_TRUE(kitchen.RunUntil([&] { return DishesOf(kitchen, 0) == 1; }, Seconds(40)));
}

TEST(PlayerAiComponent, StepsAsideForAHumanAtEveryThirdReportOfAContactAhead)
{
    Kitchen kitchen(Hall, {.robots = "0"});
    PlayerAiComponent& mind = MindOf(kitchen);
    Player& human = kitchen.Chef(1);
    human.SetPosition({3, 0, 2});
    human.SetPlayerDegree(270);
    kitchen.Chef().SetPlayerDegree(90);
    // Calls the component directly instead of waiting for the physics, so that the number of
    // reports is exact.
    const auto report = [&](int times, FPVector normal)
    {
        for (int i = 0; i < times; ++i)
            mind.PlayerCollisionStay(&human, {}, normal);
        return TreeOf(kitchen);
    };

    const FPVector ahead = kitchen.Chef().Direction();
    mind.PlayerCollisionEnter(&human);
    // Three reports with the normal against his view change nothing, nor do two along it. The
    // sixth in all, the third along his view, starts the collision tree.
    EXPECT_EQ(report(3, -ahead), "CommonCharacter");
    EXPECT_EQ(report(2, ahead), "CommonCharacter");
    EXPECT_EQ(report(1, ahead), "BT_OnCollision");
}

} // namespace
} // namespace brigade::robots
