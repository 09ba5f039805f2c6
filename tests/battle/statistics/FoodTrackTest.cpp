/*
 * Plays short scenes in a small kitchen and then asks the food's track and the battle's recorder
 * who gets credit for taking, passing, stealing, chopping, cooking and serving. The tests speak of
 * players counted from 1 while the kitchen counts chefs from 0, so the fixture's helpers subtract
 * one. Food changes hands over the table "j": one player lays it down and the next picks it up
 * with the same Use call. What a Use does depends on what the chef and the station hold at that
 * moment, so the order of the calls is part of each scene.
 */
#include "battle/statistics/FoodTrack.h"

#include "events/EventToLogic.h"
#include "support/battle/Kitchen.h"
#include "support/battle/StageProbes.h"

#include <gtest/gtest.h>

namespace brigade
{

namespace
{

/// Players 1 and 2 are TeamA, 3 and 4 TeamB, and all share every station.
class FoodHistory : public testing::Test
{
protected:
    /// Uses a station and steps back to the chef's own corner, out of the others' way.
    void Use(std::string_view key, int player)
    {
        const FPVector home = kitchen.Chef(player - 1).Position();
        kitchen.Use(key, player - 1);
        kitchen.Chef(player - 1).SetPosition(home);
    }

    /// A player chops what it holds, which stays on the board.
    void Chop(int player)
    {
        const FPVector home = kitchen.Chef(player - 1).Position();
        kitchen.Use("K", player - 1);
        // Four seconds let the chop end while the chef is still at the board; moving it home
        // earlier would take it away from its work.
        kitchen.Run(Seconds(4));
        kitchen.Chef(player - 1).SetPosition(home);
    }

    // Call this only while the player holds food directly: the cast to a reference throws if the
    // content is anything else, such as a plate.
    FoodTrack& HeldBy(int player) const
    {
        return *dynamic_cast<Food&>(*kitchen.Chef(player - 1).GetInsideContent()).GetFoodTrack();
    }

    Kitchen kitchen{R"(T t c K j V P G T
                       p . . . . . . . T
                       T . . . . . . . T
                       T A . A . B . B T
                       T T T T T T T T T
                       j: Table)"};
};

TEST_F(FoodHistory, TheFirstTakeIsCreditedOnce)
{
    const HeardNumbers taken(EventToLogic::EVT_GET_FOOD);
    Use("t", 3);
    const int guid = kitchen.Chef(2).GetTopContent()->GetGuid();
    Use("j", 3);
    Use("j", 3);

    EXPECT_EQ(HeldBy(3).InitPlayerId(), 3U);
    EXPECT_EQ(TheRecorder().GetTakeSourceFoodCount(3), 1);
    // One event in all, although player 3 lifted the tomato twice, first from the box and then
    // from the table.
    EXPECT_EQ(taken.All(), (HeardNumbers::Calls{{2, guid, 33}}));
}

TEST_F(FoodHistory, TakingFromAnotherTeamIsAStealAndFromAMateOnePass)
{
    const HeardNumbers passed(EventToLogic::EVT_PASS_FOOD);
    Use("t", 1);
    // 1 to 3 crosses the teams, 3 to 4 and back stays within TeamB, and 3 to 2 crosses again. So
    // the robbers are 3 and then 2, and of the two hand-overs between mates only the first, by
    // player 3, counts as a pass.
    for (const auto& [from, to] : {std::pair{1, 3}, {3, 4}, {4, 3}, {3, 2}})
    {
        Use("j", from);
        Use("j", to);
    }

    EXPECT_TRUE(std::ranges::equal(HeldBy(2).RobberIds(), std::array<uint64_t, 2>{3, 2}));
    EXPECT_EQ(HeldBy(2).GetRobCount(), 1);
    EXPECT_EQ(TheRecorder().GetTeamRobBehaviourCount(Team::TeamB), 1);
    EXPECT_EQ(passed.All(), HeardNumbers::Calls{{2}});

    PlayerCounts passes;
    HeldBy(2).StatisticsPassCookFoods(passes);
    ASSERT_EQ(passes.size(), 1U);
    EXPECT_EQ(passes[3], 1);
}

TEST_F(FoodHistory, AFoodThatHasBeenCutMayBePassedOnAgain)
{
    const HeardNumbers passed(EventToLogic::EVT_PASS_FOOD);
    const auto pass = [&](int from, int to)
    {
        Use("j", from);
        Use("j", to);
    };
    Use("t", 1);
    pass(1, 2);
    pass(2, 1);
    // The way back from 2 to 1 adds nothing while the food is unchanged.
    EXPECT_EQ(passed.Count(), 1U);

    Chop(1);
    // Lifts the cut food off the board, so that the next pass starts with it in hand.
    Use("K", 1);
    pass(1, 2);
    EXPECT_EQ(passed.Count(), 2U);
}

TEST_F(FoodHistory, AChopWithoutAHandlerIsDrawnAmongTheCutters)
{
    Use("t", 1);
    Food& food = dynamic_cast<Food&>(*kitchen.Chef().GetTopContent());
    FoodTrack& track = HeldBy(1);

    // The hash serves as a probe for the random draw. Without any cutter on the list, a chop by
    // player 0 leaves it as it was; with a cutter listed, the draw shows as a change.
    const uint64_t hash = kitchen.Hash();
    track.RecorderChopFood(&food, 0);
    EXPECT_EQ(kitchen.Hash(), hash);

    track.AddCutter(2);
    track.RecorderChopFood(&food, 0);
    EXPECT_GT(kitchen.Hash(), hash + 225); // even a single cutter is drawn

    track.AddCutter(4);
    // Player 2 is on the list already, and adding it again must not lengthen the list or its share
    // of the draw.
    track.AddCutter(2);
    // Starts at 1 because the chop recorded above counts as well: 1 + 39 gives the 40 shared by
    // players 2 and 4. That first one could go only to player 2, the sole cutter at the time.
    for (int i = 1; i < 40; ++i)
        track.RecorderChopFood(&food, 0);
    EXPECT_EQ(track.CutterIds().size(), 2U);
    EXPECT_GT(TheRecorder().GetChopFoodCount(4), 5);
    EXPECT_EQ(TheRecorder().GetChopFoodCount(2) + TheRecorder().GetChopFoodCount(4), 40);
}

TEST_F(FoodHistory, AServedDishCreditsAllWhoWorkedOnIt)
{
    // Player 1 fetches a tomato and passes it to 2, who chops it; 3 chops a cucumber, which 2 steals onto the plate.
    Use("t", 1);
    Use("j", 1);
    Use("j", 2);
    Chop(2);
    Use("K", 2);
    Use("j", 2);
    Use("c", 3);
    Chop(3);
    // From here on player 1 carries the plate and gathers the tomato from the table, then the
    // cucumber that player 3 left on the board.
    Use("P", 1);
    Use("j", 1);
    Use("K", 1);
    ASSERT_EQ(Kitchen::ElementsIn(kitchen.Chef()), (std::vector<int>{SlicedTomato, SlicedCucumber}));
    // Player 2 has chopped by now, yet this count stays at 0 until the dish is served at "G".
    EXPECT_EQ(TheRecorder().GetEffChopFoodCount(2), 0);
    Use("G", 1);

    const GameInfoRecorder& recorder = TheRecorder();
    // Asks one query for players 1, 2 and 3 in turn, so {1, 0, 1} means one for player 1, none for
    // 2 and one for 3.
    const auto ofEach = [&](int (GameInfoRecorder::*query)(uint64_t) const) {
        return std::vector{(recorder.*query)(1), (recorder.*query)(2), (recorder.*query)(3)};
    };
    EXPECT_EQ(ofEach(&GameInfoRecorder::GetFinishedOrderCount), (std::vector{1, 0, 0}));
    EXPECT_EQ(ofEach(&GameInfoRecorder::GetEffTakeSourceFoodCount), (std::vector{1, 0, 1}));
    EXPECT_EQ(ofEach(&GameInfoRecorder::GetEffChopFoodCount), (std::vector{0, 1, 1}));
    EXPECT_EQ(ofEach(&GameInfoRecorder::GetEffMixFoodCount), (std::vector{1, 0, 0}));
    EXPECT_EQ(recorder.GetEffPassFoodCount(1), 1);

    const FighterTask task = recorder.GetStatisticsData(kitchen.Chef().GetRoomPlayer()).fighterTask;
    EXPECT_EQ(task.finishOrder, (std::vector<IdAndCount>{{2, 1}}));
    EXPECT_EQ(task.getFoodFromFoodBoxCount, (std::vector<IdAndCount>{{Tomato, 1}}));
    EXPECT_EQ(task.score, TheTeams().GetScore(Team::TeamA));
    EXPECT_EQ(recorder.GetTeamStatisticsData().front().foodNum, 1);
}

TEST_F(FoodHistory, TakingOutWhatIsCookedIsCredited)
{
    for (const char* box : {"t", "p"})
    {
        Use(box, 1);
        Chop(1);
        Use("K", 1);
        Use("V", 1);
    }
    const AbstractMoveable& stew = *kitchen.At("V").GetInsideContent();
    ASSERT_TRUE(kitchen.RunUntil([&] { return stew.WorkingState() == KitchenUtensilState::Complete; }));
    Use("P", 2);
    Use("V", 2);
    ASSERT_EQ(Kitchen::ElementsIn(kitchen.Chef(1)), (std::vector<int>{BoiledTomato, BoiledPotato}));
    // The credit goes to player 2, who brings a plate and takes the food out, and not to player 1,
    // who put both ingredients in.
    EXPECT_EQ(TheRecorder().GetTakeCookFoodCount(1), 0);
    EXPECT_EQ(TheRecorder().GetTakeCookFoodCount(2), 1);
}

TEST_F(FoodHistory, ARecycledHistoryKnowsNothing)
{
    Use("t", 1);
    Use("j", 1);
    Use("j", 3);
    // Only the address matters here: clearing the chef's content gives the track back, and the
    // next food is expected to receive the same object.
    const FoodTrack* first = &HeldBy(3);
    kitchen.Chef(2).ClearContent();
    Use("t", 2);

    // The checks below prove a reset only if this really is the track that was used before, with
    // player 3's theft in it.
    ASSERT_EQ(&HeldBy(2), first);
    EXPECT_EQ(first->InitPlayerId(), 2U);
    EXPECT_EQ(first->GetRobCount(), 0);
    PlayerCounts takes;
    first->StatisticsTakeSourceFoods(takes);
    EXPECT_EQ(takes.size(), 1U);
}

} // namespace

} // namespace brigade
