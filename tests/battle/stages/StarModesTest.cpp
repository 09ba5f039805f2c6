/*
 * Checks the stages that are won by stars: endless, story and school. The tests drive a Kitchen
 * through its clock, through logic events or by calling SetDone, then look at the winner, the
 * engine's period, the events raised for the view and the reports sent out. A story stage is held
 * twice, before its battle and, once it is won, before its end; StartBattle and SetStoryDone
 * release it. Whether a result is reported, and to which server, depends on the stage, the lock
 * step mode and the room.
 */
#include "battle/ai/decisions/RobotKitchen.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/orders/OrderManager.h"
#include "battle/ports/ILuaSkillManager.h"
#include "battle/properties/TeamData.h"
#include "battle/stages/modes/PVERaceMode.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"
#include "support/battle/Kitchen.h"
#include "support/battle/StageProbes.h"

#include <gtest/gtest.h>

namespace brigade
{

namespace
{

constexpr std::string_view StarKitchen = R"(T T T T T
                                            T A . B T
                                            T T T T T)";

// Passed as beforeInit, so that the stage already finds the story when it is set up.
void TellStory()
{
    GameRoom::Instance()->HasPVEStory = true;
}

TEST(EndlessStage, LastsAsLongAsTheOptionSaysAndIsWonByOneStar)
{
    for (const auto& [stars, winner] : {std::pair{0, Team::TeamB}, {1, Team::TeamA}})
    {
        // Created before the kitchen, so that it also catches what is sent while the battle
        // starts.
        const SentAnalytics sent;
        // The option's value is in seconds: the stage has to end after 2 of the 3 seconds that
        // RunToEnd allows. The starting star count then decides alone, as nobody scores: 0 loses
        // to TeamB, 1 wins for TeamA.
        Kitchen kitchen(StarKitchen, {.stage = Stages::Endless},
                        {{"endless_option", "id_key: ENDLESS_OPTION_TYPE_MAX_SETTLEMENT_TIME value: 2"},
                         {"bm_endless", "id_key: 1004 init_start_count: " + std::to_string(stars)}});
        ASSERT_TRUE(kitchen.RunToEnd(Seconds(3)));
        EXPECT_EQ(TheTeams().GetWinnerTeam(), winner);
        EXPECT_EQ(sent.names, std::vector<std::string>{"Challenge_Enter"});
    }
}

TEST(EndlessStage, BringsEachPeriodsBuffAtItsTime)
{
    struct PeriodBuff : robots::Affliction
    {
        PeriodBuff(std::string_view key, int number) : Affliction(key), number(number) {}
        int _uuid() const override { return number; }
        int number;
    };
    struct Buffs : ILuaSkillManager
    {
        void CreateStageState(std::string_view key, PropertyData* team) override
        {
            // The state is added before begun grows, so the numbers run 0, 1, 2 and no two buffs
            // share a _uuid.
            team->AddState(std::make_shared<PeriodBuff>(key, static_cast<int>(begun.size())));
            begun.emplace_back(key, EngineBattle::Instance()->StepCountClient());
        }
        std::vector<std::pair<std::string, int>> begun;
    } buffs;
    // The plug is declared before the kitchen and so outlives it; the buffs are created while the
    // kitchen runs.
    const ScopedPlug<ILuaSkillManager> plug(buffs);
    // The period at 1000 has no buff_key and must create nothing. The last two begin at the same
    // time, and both have to be brought, in the order of their rows.
    Kitchen kitchen(StarKitchen, {.stage = Stages::Endless}, {{"bm_endless_time", R"(id: 1
        single_endless_time_config_array { begin_time: 0 buff_key: "calm" random_event_ratio: 2 }
        single_endless_time_config_array { begin_time: 1000 random_event_ratio: 2 }
        single_endless_time_config_array { begin_time: 2000 buff_key: "rush" random_event_ratio: 1 }
        single_endless_time_config_array { begin_time: 2000 buff_key: "storm" random_event_ratio: 1 })"}});
    kitchen.Run(Seconds(3));
    // Step 61 is the first at or past 2000 ms: 60 * 33 = 1980, 61 * 33 = 2013.
    EXPECT_EQ(buffs.begun, (decltype(buffs.begun){{"calm", 1}, {"rush", 61}, {"storm", 61}}));

    // Each takes the place of the one before.
    const PropertyData& team = *TheTeams().GetTeamController(Team::TeamA)->Data();
    EXPECT_EQ(team.States().size(), 1U);
    EXPECT_TRUE(team.HasStateInst("storm"));
}

TEST(StoryStage, HoldsTheClockAndTheEndForItsStories)
{
    const SentReports sent;
    Kitchen kitchen(StarKitchen, {.stage = Stages::Pve, .viewEvents = true, .beforeInit = TellStory},
                    {{"order", "id_key: 1006 battle_time: 1"}});
    // These listeners start after the kitchen is built, so they count what happens from here on.
    const HeardNumbers timeUp(EventToView::EVT_TIME_UP);
    const HeardNumbers story(EventToView::EVT_SHOW_PVE_STORY);
    const HeardNumbers report(EventToView::EVT_BATTLE_REPORT);

    // Two seconds are twice the battle time, yet the clock may not move and no order may come
    // while the opening story is on.
    kitchen.Run(Seconds(2));
    EXPECT_FALSE(TheMode<PVERaceMode>().HasStarted());
    EXPECT_EQ(TheMode().ElapsedTime(), 0);
    EXPECT_EQ(OrderManager::Instance()->GetOrdersCount(Team::TeamA), 0);

    // StartBattle sets the battle going, and this SetStoryDone belongs to the opening story. The
    // one further down finishes the closing story.
    TheMode().StartBattle();
    TheMode().SetStoryDone();
    TheTeams().AddScore(Team::TeamA, 150, 0);
    kitchen.Run(Seconds(2));
    EXPECT_GT(OrderManager::Instance()->GetOrdersCount(Team::TeamA), 0);
    // The second of battle time is over and TeamA has won, so the stage now waits in FlagPause for
    // the closing story instead of ending.
    EXPECT_EQ(EngineBattle::Instance()->GetEnginePeriod(), EnginePeriod::FlagPause);
    EXPECT_EQ(story.Count(), 1U);

    TheMode().SetStoryDone();
    ASSERT_TRUE(kitchen.RunToEnd(1));
    // One SetStoryDone too many, after the end: it must not lead to a second report, which the
    // counts below would show.
    TheMode().SetStoryDone();
    kitchen.Run();
    EXPECT_EQ(TheTeams().GetWinnerTeam(), Team::TeamA);
    // A won story stage ends without the time-up event; a lost one raises it, as
    // EndsAtOnceWhenItIsLostAndAlikeFromEverySeat expects.
    EXPECT_EQ(timeUp.Count(), 0U);
    EXPECT_EQ(report.All(), HeardNumbers::Calls{{2}});
    EXPECT_EQ(sent.toGameServer.size(), 1U);
    EXPECT_TRUE(sent.toBattleServer.empty());
}

TEST(StoryStage, EndsForWhoReadsOnWhenTheServerHasSettledUnlessItWasForcedToEnd)
{
    // The reference is taken before the first kitchen and used in both rounds, so Instance() has
    // to go on giving the same object.
    EngineBattle& engine = *EngineBattle::Instance();
    // Lives through both rounds. The first raises the event once, so a count that is still 1 after
    // the second means that a forced end adds none.
    const HeardNumbers ends(EventToView::EVT_BATTLE_END);
    for (const bool isForced : {false, true})
    {
        Kitchen kitchen(
            StarKitchen,
            {.stage = Stages::Pve, .mode = LockStepMode::Server, .viewEvents = true, .beforeInit = TellStory});
        const auto settleAndFinishStory = [&]
        {
            engine.SetEnginePeriod(EnginePeriod::Settle);
            // Called twice on purpose: finishing a story again must not end the battle a second
            // time.
            TheMode().SetStoryDone();
            TheMode().SetStoryDone();
            kitchen.Run(2);
        };
        settleAndFinishStory();
        EXPECT_FALSE(engine.EngineDoneSelf()) << "its story has not begun";

        engine.SetEnginePeriod(EnginePeriod::Running);
        // One star makes the stage won when SetDone decides it, and so its closing story is due.
        TheMode().SetStartCount(1);
        TheMode().SetDone();
        if (isForced)
            engine.ForceEndBattle();
        settleAndFinishStory();
        EXPECT_EQ(engine.EngineDoneSelf(), !isForced);
        settleAndFinishStory();
        EXPECT_EQ(ends.Count(), 1U);
    }
}

TEST(StoryStage, AlsoEndsInAPauseThatAScriptHasMade)
{
    Kitchen kitchen(StarKitchen, {.stage = Stages::Pve});
    // This stage has no story set, so the pause comes from outside the mode. SetStoryDone has to
    // lift it all the same, and the end follows within one step.
    EngineBattle::Instance()->SetEnginePeriod(EnginePeriod::FlagPause);
    kitchen.Run();
    ASSERT_FALSE(kitchen.IsOver());
    TheMode().SetStoryDone();
    EXPECT_TRUE(kitchen.RunToEnd(1));
}

TEST(StoryStage, EndsWithoutAStoryForWhoComesBackToItsLastSteps)
{
    Kitchen kitchen(StarKitchen, {.stage = Stages::Pve, .beforeInit = TellStory});
    // The battle is won without StartBattle having been called. No SetStoryDone follows either, so
    // waiting for a closing story here would hang the stage.
    TheMode().SetStartCount(1);
    TheMode().SetDone();
    EXPECT_TRUE(kitchen.RunToEnd(1));
}

TEST(StoryStage, NothingIsDueBeforeItsBattleBegins)
{
    Kitchen kitchen(
        StarKitchen, {.stage = Stages::Pve, .beforeInit = TellStory},
        {{"order", R"(id_key: 1006 battle_time: 5 final_time: 3000 final_time_buff_id_str: "rush")"},
         {"bm_overcondition", "id_key: 6 condition_type: OVER_CONDITION_TYPE_NEXT_ORDER "
                              "outcome_type: OVER_CONDITION_WIN_TYPE_QUIT"},
         {"bm_pve", "id_key: 1006 over_condition_param_array { condition_id: 6 condition_param: 4 star_param: 1 }"}});
    // Longer than the battle time of 5 seconds and than the 4 seconds of the order condition.
    // Neither may count before StartBattle.
    kitchen.Run(Seconds(6));
    ASSERT_FALSE(kitchen.IsOver());
    EXPECT_FALSE(TheMode().InSuperMode());

    TheMode().StartBattle();
    // The final time begins with 3000 of 5000 ms left, so 2 seconds after StartBattle: not yet
    // after 1 second, but by 3.
    kitchen.Run(Seconds(1));
    EXPECT_FALSE(TheMode().InSuperMode());
    kitchen.Run(Seconds(2));
    EXPECT_TRUE(TheMode().InSuperMode());
    EXPECT_FALSE(kitchen.IsOver());
    // The condition without a served order falls due at 4 seconds. The limit of 1.5 more gives
    // 4.5, so the battle time of 5 cannot be what ended it.
    EXPECT_TRUE(kitchen.RunToEnd(Seconds(1.5))) << "nothing was served";
}

TEST(StoryStage, EndsAtOnceWhenItIsLostAndAlikeFromEverySeat)
{
    // Plays the same lost battle from the given seat and returns its hash. Which seat is the own
    // one may influence the view but not the simulated state, or the hashes would differ.
    const auto hashFrom = [](int seat)
    {
        Kitchen kitchen(StarKitchen,
                        {.stage = Stages::Pve, .ownSeat = seat, .viewEvents = true, .beforeInit = TellStory});
        const HeardNumbers timeUp(EventToView::EVT_TIME_UP);
        // Without a star the stage is lost, so no closing story holds it and one step is enough.
        TheMode().SetDone();
        EXPECT_TRUE(kitchen.RunToEnd(1));
        EXPECT_EQ(TheTeams().GetWinnerTeam(), Team::TeamB);
        EXPECT_EQ(timeUp.Count(), 1U);
        return kitchen.Hash();
    };
    EXPECT_EQ(hashFrom(0), hashFrom(1));
}

TEST(StoryStage, ReportsToItsBattleServerButNotFromTheSceneList)
{
    for (const bool sceneList : {false, true})
    {
        const SentReports sent;
        // The scene list flag is set anew for both rounds, because GameRoom is shared between the
        // kitchens.
        Kitchen kitchen(StarKitchen, {.stage = Stages::Pve, .mode = LockStepMode::Server, .beforeInit = [&] {
                                          GameRoom::Instance()->IsSceneList = sceneList;
                                      }});
        TheMode().SetDone();
        kitchen.Run();
        EXPECT_EQ(sent.toBattleServer.size(), sceneList ? 0U : 1U);
        EXPECT_TRUE(sent.toGameServer.empty());
    }
}

TEST(SchoolStage, IsPassedOnlyWithEveryStar)
{
    // The seventh dish makes the difference between a failed and a passed mission in the test
    // tables.
    for (const auto& [dishes, passed] : {std::pair{6, false}, {7, true}})
    {
        const SentReports sent;
        Kitchen kitchen(StarKitchen, {.stage = Stages::School}, {{"order", "id_key: 1007 battle_time: 1"}});
        // The event stands in for serving: the stage counts dishes by it, so no cooking is needed.
        for (int i = 0; i < dishes; ++i)
            LogicEventManager.DispatchEvent(EventToLogic::EVT_FINISH_ORDER_LOGIC, Team::TeamA, true, 0, 1);
        ASSERT_TRUE(kitchen.RunToEnd());
        EXPECT_EQ(sent.missionsWon, std::vector<bool>{passed});
    }
}

// A star beyond its condition_param never comes.
TEST(SchoolStage, HasNoStarInTheSampleThatNobodyCanEarn)
{
    const SentReports sent;
    Kitchen kitchen({.stage = Stages::School}, {{"order", "id_key: 1007 battle_time: 1"}}, TablesOf::Sample);
    // A hundred dishes and 5000 points are meant to exceed what a condition in the sample row asks
    // for. If the mission still fails, a star there is out of reach.
    for (int dish = 0; dish < 100; ++dish)
    {
        TheTeams().AddScore(Team::TeamA, 50, 0);
        LogicEventManager.DispatchEvent(EventToLogic::EVT_FINISH_ORDER_LOGIC, Team::TeamA, true, 0, 1);
    }
    ASSERT_TRUE(kitchen.RunToEnd());
    EXPECT_EQ(sent.missionsWon, std::vector<bool>{true})
        << "bm_school: in stage 1007, a hundred dishes earn only " << TheMode().GetStarCount() << " stars";
}

TEST(SchoolStage, APenaltyFailsTheMissionOnlyWhenItComes)
{
    for (const bool burns : {false, true})
    {
        const SentReports sent;
        // The same single dish is served in both rounds. Without a burn the penalty must not cost
        // its star, and one EVT_FOOD_COOK_OVER has to fail the mission.
        Kitchen kitchen(
            StarKitchen, {.stage = Stages::School},
            {{"order", "id_key: 1007 battle_time: 1"},
             {"bm_school", "id_key: 1007 over_condition_param_array { condition_id: 3 star_param: 1 } "
                           "over_condition_param_array { condition_id: 4 condition_param: 9 star_param: 1 }"}});
        LogicEventManager.DispatchEvent(EventToLogic::EVT_FINISH_ORDER_LOGIC, Team::TeamA, true, 0, 1);
        if (burns)
            LogicEventManager.DispatchEvent(EventToLogic::EVT_FOOD_COOK_OVER, Team::TeamA);
        ASSERT_TRUE(kitchen.RunToEnd());
        EXPECT_EQ(sent.missionsWon, std::vector<bool>{!burns});
    }
}

TEST(SchoolStage, IsReportedWhateverTheFightModeOfItsStage)
{
    const auto makeMission = []
    {
        GameRoom::Instance()->MissionId = 1;
        GameRoom::Instance()->IsRequired = true;
    };
    for (const int stage : {Stages::LiveRace, Stages::Pve})
    {
        const SentReports sent;
        // A mission needs a bm_school row for its stage, or the battle refuses to start; hence one
        // row with the id of the stage under test.
        Kitchen kitchen(StarKitchen, {.stage = stage, .beforeInit = makeMission},
                        {{"bm_school", "id_key: " + std::to_string(stage)}});
        TheMode().SetDone();
        kitchen.Run();
        EXPECT_EQ(sent.toBattleServer.size(), 1U);
    }
}

TEST(StoryStage, IsNoDeedOfWhoWatches)
{
    using enum LockStepMode;
    for (const auto& [mode, reports] : {std::pair{License, 1U}, {Observer, 0U}, {Replay, 0U}})
    {
        const SentReports sent;
        const HeardNumbers shown(EventToView::EVT_BATTLE_REPORT);
        Kitchen kitchen(StarKitchen, {.stage = Stages::Pve});
        // The mode is switched after the start, so the battle is set up alike in the three rounds
        // and just its end differs.
        EngineBattle::Instance()->SetLockStepMode(mode);
        TheMode().SetDone();
        kitchen.Run();
        EXPECT_EQ(sent.toGameServer.size(), reports);
        // Those who watch still see the result; it is the sending that is left out.
        EXPECT_EQ(shown.All(), HeardNumbers::Calls{{2}});
    }
}

TEST(SchoolStage, IsNoMissionOfWhoWatches)
{
    using enum LockStepMode;
    for (const auto& [mode, reports] : {std::pair{Local, 1U}, {Observer, 0U}, {Replay, 0U}})
    {
        const SentReports sent;
        Kitchen kitchen(StarKitchen, {.stage = Stages::School});
        EngineBattle::Instance()->SetLockStepMode(mode);
        TheMode().SetDone();
        kitchen.Run();
        // The battle report goes out in the three modes alike. The mission result is what Observer
        // and Replay leave out.
        EXPECT_EQ(sent.toBattleServer.size(), 1U);
        EXPECT_EQ(sent.missionsWon.size(), reports);
    }
}

} // namespace

} // namespace brigade
