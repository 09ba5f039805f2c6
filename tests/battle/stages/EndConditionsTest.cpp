/*
 * Checks the conditions that can end a battle or give stars: what each kind counts, when a
 * threshold gives a star, and when reaching the limit stops the game. A test adds a condition to
 * the running stage, then raises logic events or lets the kitchen run, and reads the condition's
 * value, the mode's star count and whether the mode is done. Conditions add up within a test, and
 * earlier ones go on counting. The numbers sent to the view are recorded too, as pairs of
 * condition type and value.
 */
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"
#include "support/battle/Kitchen.h"
#include "support/battle/StageProbes.h"
#include "support/battle/TracedBy.h"

#include <gtest/gtest.h>

namespace brigade
{

namespace
{

/// A score race, seen from TeamB's seat, to which a test adds conditions for TeamA.
class EndCondition : public testing::Test
{
protected:
    using Type = OverConditionType;
    using Outcome = OverConditionWinType;

    // Adds a condition for TeamA and returns it by way of the end of the stage's list. The stage
    // has a condition of its own there, so after a type that is refused this returns that one and
    // not a new one.
    static OverObserver& Add(Type type, int limit, Outcome outcome, const std::vector<int>& stars = {},
                             const std::vector<int>& special = {})
    {
        TheStage().AddOverObserver(type, limit, 9, outcome, stars, special, Team::TeamA);
        return *TheStage().GetOverObservers().back();
    }

    static void Raise(auto event, const auto&... arguments) { LogicEventManager.DispatchEvent(event, arguments...); }

    static void Serve(int formulaId = 1, bool inOrder = true)
    {
        // The serve carries the current battle time, because the conditions about intervals
        // measure from it.
        Raise(EventToLogic::EVT_FINISH_ORDER_LOGIC, Team::TeamA, inOrder, TheMode().ElapsedTime(), formulaId);
    }

    static int Stars() { return TheMode().GetStarCount(); }

    Kitchen kitchen{R"(T t K V T t K V T
                       p A . . # . B . p
                       T X T T T T X T T)",
                    {.ownSeat = 1}};
    // Declared after the kitchen, so it hears nothing of what is sent while the kitchen is being
    // built.
    HeardNumbers shown{EventToView::EVT_CHANGE_GAME_OVER_CONDITION};
};

TEST_F(EndCondition, EachKindCountsItsEventForItsOwnTeam)
{
    using Deed = std::function<void(Player&)>;
    // The deeds take the shortest way to the condition: some call the order, the recorder or the
    // score directly, others raise the bare event. Events name a team, a player id or a guid, and
    // the condition has to find the team from any of them.
    const std::pair<Type, Deed> kinds[] = {
        {Type::Expire, [](Player& chef) { OrderManager::Instance()->GetOrders(chef.GetTeam()).front()->TimeOut(); }},
        {Type::Dead, [](Player& chef) { Raise(EventToLogic::EVT_PLAYER_DEATH_TO_LOGIC, chef.GetGuid()); }},
        {Type::Burn, [](Player& chef) { Raise(EventToLogic::EVT_FOOD_COOK_OVER, chef.GetTeam()); }},
        {Type::Bin, [](Player& chef) { Raise(EventToLogic::EVT_ENTITY_TO_BIN, chef.GetTeam()); }},
        {Type::TipScore, [](Player& chef) { Raise(EventToLogic::EVT_CHANGE_SCORE_TIP, 1, chef.GetTeam()); }},
        {Type::PassFood, [](Player& chef) { Raise(EventToLogic::EVT_PASS_FOOD, chef.GetTeam()); }},
        {Type::CutFood, [](Player& chef) { Raise(EventToLogic::EVT_CUT_FOOD, chef.PlayerId(), 0); }},
        {Type::Wash, [](Player& chef) { Raise(EventToLogic::EVT_WASH_PLATE, chef.GetTeam(), 0); }},
        {Type::FinishOrder,
         [](Player& chef) { Raise(EventToLogic::EVT_FINISH_ORDER_LOGIC, chef.GetTeam(), true, 0, 1); }},
        {Type::UseSkill, [](Player& chef) { TheRecorder().RecordUseSkill(chef.PlayerId(), 1); }},
        {Type::Score, [](Player& chef) { TheTeams().AddScore(chef.GetTeam(), 1, 0); }},
        {Type::ScoreLastMinute, [](Player& chef) { Raise(EventToLogic::EVT_CHANGE_SCORE_LAST_M, 1, chef.GetTeam()); }},
    };
    for (const auto& [type, deed] : kinds)
    {
        const OverObserver& condition = Add(type, 1, Outcome::Continue);
        // TeamB acts first, so a 0 shows that its deed was ignored and the 1 afterwards can only
        // come from TeamA's chef.
        deed(kitchen.Chef(1));
        EXPECT_EQ(condition.ObserverValue(), 0) << static_cast<int>(type);
        deed(kitchen.Chef(0));
        EXPECT_EQ(condition.ObserverValue(), 1) << static_cast<int>(type);
        EXPECT_TRUE(condition.IsDone());
    }
    EXPECT_EQ(kitchen.Errors(), "");
}

TEST_F(EndCondition, FollowsWhatIsTakenCutAndCookedInTheKitchen)
{
    const OverObserver& tomatoes = Add(Type::GetFood, 9, Outcome::Continue, {}, {Potato, Tomato});
    // For this kind the first entry of the list is not a food to look for. With the tomato alone
    // there is no target left, and the count stays 0 although a tomato is taken.
    const OverObserver& noTargets = Add(Type::GetFoodSecond, 9, Outcome::Continue, {}, {Tomato});
    const OverObserver& cut = Add(Type::CutFood, 9, Outcome::Continue);
    const OverObserver& cooked = Add(Type::Cook, 9, Outcome::Continue);
    const OverObserver& binned = Add(Type::Bin, 9, Outcome::Continue);

    // Chef 1 plays for TeamB, so this tomato must not show in any of TeamA's counts.
    kitchen.Use("t2", 1);
    kitchen.Use("p1");
    kitchen.Use("X1");
    kitchen.Use("t1");
    kitchen.Use("K1");
    kitchen.Run(Seconds(4));
    EXPECT_EQ(cooked.ObserverValue(), 0); // a board is no cooker
    kitchen.Use("K1");
    kitchen.Use("V1");
    kitchen.Run(Seconds(8));

    EXPECT_EQ(tomatoes.ObserverValue(), 1);
    EXPECT_EQ(noTargets.ObserverValue(), 0);
    EXPECT_EQ(cut.ObserverValue(), 1);
    EXPECT_EQ(cooked.ObserverValue(), 1);
    EXPECT_EQ(binned.ObserverValue(), 1);

    // A thing that belongs to no team counts for this condition as well.
    Raise(EventToLogic::EVT_ENTITY_TO_BIN, Team::NoTeam);
    EXPECT_EQ(binned.ObserverValue(), 2);
}

TEST_F(EndCondition, TheOutcomeSaysWhatThresholdAndLimitDo)
{
    struct Case
    {
        Outcome outcome;
        int stars;
        bool quits;
    };
    // The cases that quit stand last on purpose: the conditions stay on the stage, and once one
    // has ended the mode, CheckDone stays true for the cases after it.
    for (const auto& [outcome, stars, quits] : {Case{Outcome::Invalid, 0, false},
                                                {Outcome::AddWin, 0, false},
                                                {Outcome::AddContinue, 1, false},
                                                {Outcome::DeductionContinue, -1, false},
                                                {Outcome::Continue, 0, false},
                                                {Outcome::AddQuit, 1, true},
                                                {Outcome::DeductionQuit, -1, true},
                                                {Outcome::Quit, 0, true}})
    {
        const int before = Stars();
        // The limit of 1 is reached together with the first threshold. The second serve reaches
        // the threshold of 2, but a condition that is done moves no more stars, so the change is
        // one at most.
        const OverObserver& condition = Add(Type::FinishOrder, 1, outcome, {1, 2});
        Serve();
        Serve();
        EXPECT_EQ(Stars() - before, stars) << static_cast<int>(outcome);
        EXPECT_EQ(condition.CheckNeedQuit(), quits);
        EXPECT_EQ(TheMode().CheckDone(), quits);
        EXPECT_EQ(shown.All().back(), (std::vector<int64_t>{19, 2})); // it goes on counting when it is done
    }
}

TEST_F(EndCondition, PassesOneThresholdForEachChange)
{
    Add(Type::Score, 999, Outcome::AddContinue, {10, 20, 0, 21});
    // 25 is beyond both 10 and 20, but a single change passes one threshold, so it gives one star.
    TheTeams().AddScore(Team::TeamA, 25, 0);
    EXPECT_EQ(Stars(), 1);
    for (int i = 0; i < 3; ++i)
        TheTeams().AddScore(Team::TeamA, 1, 0);
    // The next point passes 20. After that the 0 blocks the list, and the 21 behind it is never
    // reached.
    EXPECT_EQ(Stars(), 2); // a threshold of 0 is never passed
}

TEST_F(EndCondition, ScoreStarsFollowTheLeadBothWays)
{
    const OverObserver& lead = Add(Type::ScoreOverEnemy, 999, Outcome::Continue, {100, 200, 300});
    TheTeams().AddScore(Team::TeamA, 200, 0);
    // A lead equal to a threshold is enough, so 200 gives two stars. One point for the enemy makes
    // it 199 and takes a star back.
    EXPECT_EQ(Stars(), 2);
    TheTeams().AddScore(Team::TeamB, 1, 0);
    EXPECT_EQ(Stars(), 1);
    TheTeams().AddScore(Team::TeamB, 500, 0);
    // TeamA is now 301 behind, but the value does not go below zero.
    EXPECT_EQ(lead.ObserverValue(), 0);
}

TEST_F(EndCondition, AWindowHoldsBothItsEndsAndKeepsItsBest)
{
    // The same window of ten seconds, given in seconds for cutting and in milliseconds for
    // washing.
    const OverObserver& chops = Add(Type::CutFoodSecond, 9, Outcome::Continue, {}, {10});
    const OverObserver& plates = Add(Type::WashSecond, 9, Outcome::Continue, {}, {10000});
    const OverObserver& atOnce = Add(Type::WashSecond, 9, Outcome::Continue);
    // At 10000 the window still holds the deed at 0, which makes 3. At 10001 that one drops out as
    // the new one comes in. At 14000 the deeds from 4000 on make 4, and at 90000 the best stays
    // although the window holds one.
    for (const auto& [time, most] : {std::pair{0, 1}, {4000, 2}, {10000, 3}, {10001, 3}, {14000, 4}, {90000, 4}})
    {
        Raise(EventToLogic::EVT_CUT_FOOD, kitchen.Chef().PlayerId(), time);
        Raise(EventToLogic::EVT_WASH_PLATE, Team::TeamA, time);
        EXPECT_EQ(chops.ObserverValue(), most) << time;
        EXPECT_EQ(plates.ObserverValue(), most) << time;
    }
    // Without a length the window is a single moment, and no two washes share one.
    EXPECT_EQ(atOnce.ObserverValue(), 1);
}

TEST_F(EndCondition, HoldingOutGivesAStarButNeverEndsTheBattle)
{
    const OverObserver& star = Add(Type::Forcewin, 1000, Outcome::AddWin, {500});
    // The outcome says quit and the limit is long past after two seconds, yet the battle goes on.
    Add(Type::Forcewin, 100, Outcome::Quit);
    Add(Type::Timeout, 100, Outcome::AddWin, {50});
    kitchen.Run(Seconds(2));
    // The star comes from the first condition; the Timeout passes its threshold too but gives
    // none.
    EXPECT_EQ(Stars(), 1);
    // The value stops at the limit and does not follow the clock to 2000.
    EXPECT_EQ(star.ObserverValue(), 1000);
    EXPECT_FALSE(kitchen.IsOver());
    EXPECT_EQ(shown.Count(), 0U);
}

TEST_F(EndCondition, WarningTimeAddsUpForEveryFood)
{
    const OverObserver& warning = Add(Type::WarningSecond, 1, Outcome::Quit);
    int steps = 0;
    for (; !TheMode().CheckDone() && steps < 100; ++steps)
    {
        // Two warnings for TeamA in one step stand for two foods and both count. TeamB's is
        // ignored.
        for (const Team team : {Team::TeamA, Team::TeamB, Team::TeamA})
            Raise(EventToLogic::EVT_FOOD_WARNING, team, static_cast<Food*>(nullptr));
        kitchen.Run();
    }
    // A step is 33 ms, so two foods add 66. 15 * 66 = 990 is short of the second and 16 * 66 =
    // 1056 is past it; the loop needs one step more than there are additions. The view gets whole
    // seconds, so 1056 is shown as 1.
    EXPECT_EQ(steps, 17);
    EXPECT_EQ(warning.ObserverValue(), 16 * 66);
    EXPECT_EQ(shown.All().back(), (std::vector<int64_t>{23, 1}));
}

TEST_F(EndCondition, AStreakEndsWithAServeOutOfOrder)
{
    const OverObserver& streak = Add(Type::FinishOrderInOrder, 9, Outcome::Continue);
    for (const bool inOrder : {true, true, false, true})
        Serve(1, inOrder);
    // The broken streak keeps its best: 2, and not the 3 serves in order or the 1 since the break.
    EXPECT_EQ(streak.ObserverValue(), 2);
}

TEST_F(EndCondition, TheServingIntervalRunsOutWithoutAServe)
{
    const OverObserver& interval = Add(Type::NextOrder, 3, Outcome::Quit);
    // The limit is given in seconds and the value counts in milliseconds. The extra step leaves
    // room for the one in which the condition notices.
    ASSERT_TRUE(kitchen.RunUntil([&] { return interval.IsDone(); }, Seconds(3) + 1));
    EXPECT_EQ(interval.ObserverValue(), 3000);
    // Once the interval has run out, the limit reads 0 and no longer the 3 it was given.
    EXPECT_EQ(interval.Limit(), 0);
    EXPECT_TRUE(TheMode().CheckDone());
}

TEST_F(EndCondition, TheServingIntervalBeginsAnewWithEachServe)
{
    const OverObserver& interval = Add(Type::NextOrder, 3, Outcome::Quit);
    // The serve falls well inside the three seconds. Had it not restarted the interval, the next
    // run would carry it past the limit.
    kitchen.Run(59);
    Serve();
    kitchen.Run(Seconds(3) - 1);
    EXPECT_FALSE(interval.IsDone());
    kitchen.Run(2);
    EXPECT_TRUE(interval.IsDone());
    // The value keeps the interval that the serve closed, 60 steps of 33 ms, and not the one that
    // ran out afterwards.
    EXPECT_EQ(interval.ObserverValue(), 60 * 33);
}

TEST_F(EndCondition, DishesCountOnlyInTheirSequence)
{
    // For this kind the star list holds the dishes in their sequence, and the limit names the last
    // of them.
    Add(Type::FinishSpecificOrder, 7, Outcome::AddQuit, {5, 6, 7});
    // 6 and 7 count for nothing before the 5. The second 5 is not the next dish, but it does not
    // throw the sequence back either, so the 6 after it still counts.
    for (const auto& [dish, stars] : {std::pair{6, 0}, {7, 0}, {5, 1}, {5, 1}, {6, 2}, {7, 3}})
    {
        EXPECT_FALSE(TheMode().CheckDone());
        Serve(dish);
        EXPECT_EQ(Stars(), stars) << dish;
    }
    EXPECT_TRUE(TheMode().CheckDone());
}

TEST_F(EndCondition, ASequenceMayEndWithTheSameDishTwice)
{
    Add(Type::FinishSpecificOrder, 5, Outcome::AddQuit, {5, 5});
    Serve(5);
    // The first 5 already equals the limit. The end must depend on the place in the sequence and
    // not on the dish alone.
    EXPECT_FALSE(TheMode().CheckDone());
    Serve(5);
    EXPECT_TRUE(TheMode().CheckDone());
    EXPECT_EQ(Stars(), 2);
}

TEST_F(EndCondition, AnUnknownTypeIsLoggedAndLeftOut)
{
    Add(Type{27}, 1, Outcome::Quit);
    // The one left is the stage's own condition.
    EXPECT_EQ(TheStage().GetOverObservers().size(), 1U);
    EXPECT_TRUE(kitchen.log.Has(LogLevel::Error, "Invalid condition type : 27"));
}

TEST_F(EndCondition, EachKindTracesItsEndAsOtherClientsDo)
{
    using enum TraceId;
    // By type, from 1; the two clocks have no id of their own.
    const std::optional<TraceId> kindIds[] = {{},
                                              ScoreObserverClear,
                                              RecipeExpireObserverClear,
                                              DeadObserverClear,
                                              BurnObserverClear,
                                              BinObserverClear,
                                              {},
                                              LastMScoreObserverClear,
                                              TipScoreObserverClear,
                                              PassFoodObserverClear,
                                              GetFoodInMObserverClear,
                                              CutFoodInMObserverClear,
                                              CookFoodInMObserverClear,
                                              WashPlateInMObserverClear,
                                              GetFoodObserverClear,
                                              CutFoodObserverClear,
                                              CookFoodObserverClear,
                                              WashPlateObserverClear,
                                              FinishOrderObserverClear,
                                              FinishOrderInOrderObserverClear,
                                              UseSkillObserverClear,
                                              ScoreOverEnemyObserverClear,
                                              WarningTimeObserverClear,
                                              FinishOrderTimeIntervalObserverClear,
                                              ScoreReductionObserverClear,
                                              FinishSpecificOrderObserverClear};
    for (int type = 1; type <= std::ssize(kindIds); ++type)
    {
        OverObserver& condition = Add(Type{type}, 9, Outcome::Continue, {}, {1});
        std::vector expected{OverObserverClear, EventableClear};
        // The condition's own id comes first and is followed by the two shared ones. The table
        // starts at type 1, hence the index of type - 1, and a new type needs its entry at the
        // matching place.
        if (const auto own = kindIds[type - 1])
            expected.insert(expected.begin(), *own);
        EXPECT_EQ(TracedBy([&] { condition.Clear(); }), expected) << type;
    }
}

TEST(FallingScore, DrainsFasterEachSecondUntilNothingIsLeft)
{
    // On a mission in a score race, the score is given before there is an order book to ask for the time.
    Kitchen kitchen(
        "A . A", {.stage = Stages::School},
        {{"bm_overcondition", "id_key: 3 condition_type: OVER_CONDITION_TYPE_DEDUCTION_SCORE outcome_type: "
                              "OVER_CONDITION_WIN_TYPE_QUIT"},
         {"bm_school", "id_key: 1007 over_condition_param_array { condition_id: 3 special_param: 12 }"},
         {"battle_option_client", "id_key: BATTLE_OPTION_CLIENT_TYPE_SHERIFF_VELOCITY_INCREASE arg1: 2 arg2: 1"}});
    const HeardNumbers shown(EventToView::EVT_CHANGE_GAME_OVER_CONDITION);
    // The mission's special_param is the score to start with.
    EXPECT_EQ(TheTeams().GetScore(Team::TeamA), 12);
    ASSERT_TRUE(kitchen.RunToEnd(Seconds(4)));
    // The loss grows by arg1 each second: 3, 5 and then 7. From 12 that leaves 9 and 4, and the
    // last 7 is cut off at 0, which ends the battle.
    EXPECT_EQ(shown.All(), (HeardNumbers::Calls{{25, 9}, {25, 4}, {25, 0}}));
    // With steps of 33 ms, 30 of them make 990 and fall short of a second, so the 31st completes
    // it and the rest is not carried over.
    EXPECT_EQ(kitchen.Step(), 1 + 3 * 31); // no second is shorter than its 31 steps
}

} // namespace

} // namespace brigade
