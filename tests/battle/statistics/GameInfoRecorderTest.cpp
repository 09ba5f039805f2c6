/*
 * Drives the battle's recorder, partly by direct calls and partly through what chefs do, and
 * checks what it counts, what it leaves out and which events it raises. A test that needs a battle
 * builds its Kitchen first, because TheRecorder() answers for the battle in progress and its
 * counts start afresh with the next one. Some calls name a chef by guid and others by player id,
 * so the two must not be mixed up when a test is extended.
 */
#include "battle/ai/decisions/AiComponent.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "events/EventToView.h"
#include "support/battle/Kitchen.h"
#include "support/battle/StageProbes.h"

#include <gtest/gtest.h>

namespace brigade
{

namespace
{

constexpr std::string_view RecordedKitchen = R"(T t K V O S X P T
                                                T . . . . . . . T
                                                T . . . . . . . T
                                                T A . B . C . . T
                                                T T T T T T T T T)";

TEST(GameInfoRecorder, FindsTheBusiestTenSeconds)
{
    // Each case pairs times in milliseconds with the largest number of them that fit into ten
    // seconds. In the third, 0 and 10001 lie too far apart for all three to count, which leaves 2.
    // In the fourth, 0 to 9000 holds four and so does 3000 to 12000, while all five would span
    // twelve seconds.
    const std::pair<std::vector<int>, int> cases[] = {
        {{}, 0}, {{5000}, 1}, {{0, 10000, 10001}, 2}, {{0, 3000, 6000, 9000, 12000}, 4}, {{0, 1, 2, 50000, 90000}, 3}};
    for (const auto& [times, most] : cases)
        EXPECT_EQ(GameInfoRecorder::GetMaxIn10S(times), most);
}

TEST(GameInfoRecorder, CreditsCookingToWhoPutsInAndWhoFetchedTheRawFood)
{
    Kitchen kitchen(RecordedKitchen, {.viewEvents = true});
    kitchen.Use("t", 1);
    AbstractMoveable* tomato = kitchen.Chef(1).GetTopContent();
    const auto utensilOn = [&](const char* key) { return As<AbstractContainer>(kitchen.At(key).GetTopContent()); };
    // Chef 1 fetched the tomato, but the calls below name chef 0 as the one who puts it in, so
    // that the two roles fall to different players.
    const int guid = kitchen.Chef(0).GetGuid();
    const HeardNumbers shown(EventToView::EVT_OB_SHOW_RECORD);

    // Plates and boards are only counted.
    TheRecorder().UseCookingUtensil(utensilOn("P"), guid, tomato);
    TheRecorder().UseAutomaticStation(&kitchen.At("K"), guid, tomato);
    TheRecorder().UseAutomaticStation(&kitchen.At("X"), guid, tomato);
    // With 0 in place of a chef's guid nothing is shown, whereas the same call with a real guid
    // below does count.
    TheRecorder().UseCookingUtensil(utensilOn("V"), 0, tomato);
    EXPECT_EQ(shown.Count(), 0U);

    TheRecorder().UseCookingUtensil(utensilOn("V"), guid, tomato);
    TheRecorder().UseAutomaticStation(&kitchen.At("O"), guid, tomato);
    TheRecorder().FinishChopFood(2);
    EXPECT_EQ(shown.All(), (HeardNumbers::Calls{{0, 1, 1}, {0, 1, 2}, {0, 2, 3}}));

    const FighterTask task = TheRecorder().GetStatisticsData(kitchen.Chef().GetRoomPlayer()).fighterTask;
    EXPECT_EQ(task.useCooker, (std::vector<IdAndCount>{{1, 1}, {2, 1}}));
    EXPECT_EQ(task.useStation, (std::vector<IdAndCount>{{60, 1}, {220, 1}}));
}

TEST(GameInfoRecorder, CountsAPlateOnceOnItsWayThroughTheSink)
{
    Kitchen kitchen(RecordedKitchen);
    const int guid = kitchen.Chef().GetGuid();
    auto& plate = dynamic_cast<UtensilPlate&>(*kitchen.At("P").GetTopContent());
    // This take comes before any dirty plate was put in, and the zero expected further down covers
    // it too.
    TheRecorder().RecordTakePlateFromAutoSinkCount(guid, &plate);

    plate.ChangePlateState(PlateState::Dirty);
    // The same plate goes in and out twice while it stays dirty. The second put adds nothing, so
    // the count is 1, and taking out a dirty plate is no clean take.
    for (int i = 0; i < 2; ++i)
    {
        TheRecorder().RecordPutDityPlateToAutoSinkCount(guid, &plate);
        TheRecorder().RecordTakePlateFromAutoSinkCount(guid, &plate);
    }
    EXPECT_EQ(TheRecorder().GetPutDirtyPlateCount(guid), 1);
    EXPECT_EQ(TheRecorder().GetTakeCleanPlateCount(guid), 0);

    plate.ChangePlateState(PlateState::Clean);
    // The plate is clean now, and taking it twice still counts once.
    for (int i = 0; i < 2; ++i)
        TheRecorder().RecordTakePlateFromAutoSinkCount(guid, &plate);
    EXPECT_EQ(TheRecorder().GetTakeCleanPlateCount(guid), 1);
}

TEST(GameInfoRecorder, AWashedPlateIsOneUseOfTheSink)
{
    Kitchen kitchen(RecordedKitchen);
    auto& plate = static_cast<UtensilPlate&>(Kitchen::PutUtensil(kitchen.Chef(), ContainerType::Plate));
    plate.ChangePlateState(PlateState::Dirty);
    kitchen.Use("S");
    // Washing takes time, so the battle runs on until the plate is clean; the whole wash is then
    // listed as a single use.
    ASSERT_TRUE(kitchen.RunUntil([&] { return plate.GetPlateState() == PlateState::Clean; }));
    const FighterTask task = TheRecorder().GetStatisticsData(kitchen.Chef().GetRoomPlayer()).fighterTask;
    EXPECT_EQ(task.useStation, (std::vector<IdAndCount>{{140, 1}}));
}

TEST(GameInfoRecorder, TellsWasteFromOtherGarbageAndFailedPutsFromFailedTakes)
{
    Kitchen kitchen(RecordedKitchen);
    const int guid = kitchen.Chef().GetGuid();
    Station& oven = kitchen.At("O");
    TheRecorder().RecordOperateStationFailed(guid, &oven); // nothing to put, and nothing to take

    Food& food = Kitchen::PutFood(kitchen.Chef(), {Tomato});
    // With food in hand, a failed operation counts as a failed put.
    TheRecorder().RecordOperateStationFailed(guid, &oven);
    TheRecorder().PourGarbage(guid, &food);
    // The same food is poured once as it was and once overcooked; only the overcooked one counts
    // as waste.
    food.ChangeWorkingState(KitchenUtensilState::OverCooked);
    TheRecorder().PourGarbage(guid, &food);
    kitchen.Chef().ClearContent();
    // Empty hands in front of a finished oven turn the next failure into a failed take.
    oven.ChangeWorkingState(KitchenUtensilState::Complete);
    TheRecorder().RecordOperateStationFailed(guid, &oven);

    EXPECT_EQ(TheRecorder().GetPutToStationFailedCount(guid, ContainerType::Oven), 1);
    EXPECT_EQ(TheRecorder().GetTakeFromStationFailedCount(guid, ContainerType::Oven), 1);
    // The garbage was recorded under the chef's guid, but these two getters ask by player id.
    EXPECT_EQ(TheRecorder().GetPourWaste(1), 1);
    EXPECT_EQ(TheRecorder().GetPourNotWasteCount(1), 1);
}

TEST(GameInfoRecorder, KeepsOnlyTheLastSkill)
{
    Kitchen kitchen(RecordedKitchen);
    EXPECT_EQ(TheRecorder().GetUseSkillInfo(1), nullptr);
    TheRecorder().RecordUseSkill(1, 5);
    TheRecorder().RecordUseSkillHitTarget(1, 5);

    // The first hit of a skill implies a cast.
    TheMode().SetSeconds(76000);
    TheRecorder().RecordUseSkillHitTarget(1, 7);
    TheMode().SetSeconds(75999);
    TheRecorder().RecordUseSkill(1, 7);
    TheRecorder().RecordUseSkillHitTarget(1, 7);

    // Skill 7 has replaced skill 5 together with its hit, so two of the three recorded hits
    // remain. Cast times are cut to whole seconds: 76000 gives 76 and 75999 gives 75, which leaves
    // one cast within the last 75 seconds. The second hit of skill 7 adds no cast.
    const SkillTimes& skill = *TheRecorder().GetUseSkillInfo(1);
    EXPECT_EQ(skill.id, 7);
    EXPECT_EQ(skill.castTimes, (std::vector{76, 75}));
    EXPECT_EQ(TheRecorder().GetAllSkillHit(), 2);
    EXPECT_EQ(TheRecorder().GetUseSkillCountInLast75Seconds(1), 1);
}

TEST(GameInfoRecorder, CountsAGainThatOvertakesOnce)
{
    Kitchen kitchen(RecordedKitchen);
    TheTeams().AddScore(Team::TeamB, 10, 0);
    TheTeams().AddScore(Team::TeamC, 20, 0);
    // TeamA's score runs 10, 5, 35, 15, 21 against 10 for TeamB and 20 for TeamC. Drawing level at
    // 10 is no catch-up; 35 passes both teams but counts once; 15 is a loss and adds nothing; 21
    // passes TeamC again and makes it two.
    for (const auto& [gain, catchUps] : {std::pair{10, 0}, {-5, 0}, {30, 1}, {-20, 1}, {6, 2}})
    {
        TheTeams().AddScore(Team::TeamA, gain, 1);
        EXPECT_EQ(TheRecorder().GetTeamScoreCatchUpCount(Team::TeamA), catchUps) << gain;
    }
}

TEST(GameInfoRecorder, AnnouncesServesOnlyToObservers)
{
    // View events are on in both rounds, so the mode alone decides whether the tip is raised.
    for (const LockStepMode mode : {LockStepMode::Local, LockStepMode::Observer})
    {
        Kitchen kitchen(RecordedKitchen, {.mode = mode, .viewEvents = true});
        const HeardNumbers tips(EventToView::EVT_OB_TIP_FINISH_ORDER);
        TheRecorder().OBShowTip(kitchen.Chef().GetRoomPlayer(), 7, 30);
        EXPECT_EQ(tips.Count(), mode == LockStepMode::Observer ? 1U : 0U);
    }
}

TEST(GameInfoRecorder, StartsEveryBattleEmpty)
{
    {
        // The inner block ends this battle before the next one starts, so anything that outlived
        // it would show up in the counts below.
        Kitchen earlier(RecordedKitchen);
        earlier.Use("t", 1);
        TheRecorder().RecorderHangUp(2, 40);
        TheRecorder().RecorderOverCook(Team::TeamB);
    }
    Kitchen kitchen(RecordedKitchen);
    kitchen.Use("t", 0);
    // Chef 0 takes a tomato in the new battle, so player 1 has one, while player 2's take belonged
    // to the earlier battle and must be gone.
    EXPECT_EQ(TheRecorder().GetTakeSourceFoodCount(1), 1);
    EXPECT_EQ(TheRecorder().GetTakeSourceFoodCount(2), 0);
    EXPECT_EQ(TheRecorder().GetPlayerMaxHangUp(1), 0);
    EXPECT_EQ(TheRecorder().GetTeamOverCookCount(Team::TeamB), 0);
}

TEST(GameInfoRecorder, NamesTheRobotsOfABatchThatLookStuck)
{
    Kitchen kitchen(RecordedKitchen, {.robots = "01", .mode = LockStepMode::Batch});
    for (int i = 0; i < 11; ++i)
    {
        // Chef 1, who is player 2, notes an action on every turn of the loop. Nothing is noted
        // here for chef 0, the other robot, so the check is expected to name player 1 only.
        kitchen.Chef(1).AIComponent()->RecordAiAction();
        kitchen.Run();
    }
    GameInfoRecorder::CheckAIAction();
    EXPECT_TRUE(kitchen.log.Has(LogLevel::Error, "StageId = 1001, team = TeamA, playerId = 1"));
    EXPECT_FALSE(kitchen.log.Has(LogLevel::Error, "playerId = 2"));
}

} // namespace

} // namespace brigade
