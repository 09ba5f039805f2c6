/*
 * Calls the leaves of the robots' behaviour trees directly: conditions that judge the kitchen,
 * functions that look for foods or tables, and actions that move a chef. A test builds a Kitchen
 * from a text map, places foods and dishes by the letters of the map and compares what a leaf
 * returns with the state it leaves. Actions answer with a tree status. Those that take time return
 * Running and have to be called again, so the test plays the part of the tree.
 */
#include "battle/ai/decisions/Action.h"
#include "battle/ai/decisions/Condition.h"
#include "battle/ai/decisions/Function.h"
#include "battle/ai/decisions/RobotKitchen.h"
#include "battle/ai/navigation/NavigateComponent.h"
#include "battle/ai/queries/AiOrder.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/orders/Order.h"
#include "battle/stages/TeamManager.h"
#include "support/battle/TracedBy.h"

#include <gtest/gtest.h>

namespace brigade::robots
{
namespace
{

// The chef is a human here, so that only the test calls the leaves.
constexpr std::string_view Galley = R"(# T T T T t #
                                       K . . . . . V
                                       P . . A . . G
                                       # # X # # # #
                                       # B # # # # #)";

TEST(Condition, FindsAMixExcessOnceDishesUnderWayCoverAllOrders)
{
    Kitchen kitchen(Galley, {}, OrdersOf(Salad, 2));
    const int plate = Kitchen::PutUtensil(kitchen.At("T1"), ContainerType::Plate, {SlicedCucumber}).GetGuid();
    const int tomato = Kitchen::PutFood(kitchen.Chef(), {SlicedTomato}).GetGuid();
    const int cucumber = Kitchen::PutFood(kitchen.At("K"), {SlicedCucumber}).GetGuid();
    const auto excess = [&](int food) { return Condition::CheckCanMakeExcessFood(&kitchen.Chef(), plate, food); };

    // The plate already holds a cucumber, and a salad takes one of each.
    EXPECT_TRUE(excess(cucumber)) << "no order has two cucumbers";
    EXPECT_FALSE(excess(tomato));
    // One finished salad and the plate being filled make two dishes for two orders, so the tomato
    // is still wanted.
    Kitchen::PutUtensil(kitchen.At("T2"), ContainerType::Plate, {SlicedTomato, SlicedCucumber});
    EXPECT_FALSE(excess(tomato));
    EXPECT_TRUE(Condition::CheckCanPutTo(&kitchen.Chef(), tomato, plate));
    // Now two finished salads cover both orders, and completing the plate would make a third. The
    // check for putting down follows the same rule.
    Kitchen::PutUtensil(kitchen.At("T3"), ContainerType::Plate, {SlicedTomato, SlicedCucumber});
    EXPECT_TRUE(excess(tomato));
    EXPECT_FALSE(Condition::CheckCanPutTo(&kitchen.Chef(), tomato, plate));
}

TEST(Condition, CallsOnlyAWholeAndUnspoiltDishServable)
{
    Kitchen kitchen(Galley, {}, OrdersOf(Salad, 1));
    AbstractMoveable& half =
        *Kitchen::PutUtensil(kitchen.At("T1"), ContainerType::Plate, {SlicedTomato}).GetTopContent();
    AbstractMoveable& whole =
        *Kitchen::PutUtensil(kitchen.At("T2"), ContainerType::Plate, {SlicedTomato, SlicedCucumber}).GetTopContent();

    EXPECT_FALSE(Condition::CheckFoodCanServe(&kitchen.Chef(), half.GetGuid()));
    EXPECT_TRUE(Condition::CheckFoodCanServe(&kitchen.Chef(), whole.GetGuid()));
    // The contents still match the order; the spoilt state alone makes the difference.
    whole.SetWorkingState(KitchenUtensilState::OverCooked);
    EXPECT_FALSE(Condition::CheckFoodCanServe(&kitchen.Chef(), whole.GetGuid()));

    // This asks about the customer's station and not about a dish: it holds with empty hands and
    // with the whole salad spoilt.
    EXPECT_TRUE(Condition::CheckCanServe(&kitchen.Chef()));
    kitchen.At<StationCustomer>("G").SetAcceptWithoutScore(true);
    EXPECT_FALSE(Condition::CheckCanServe(&kitchen.Chef()));
}

TEST(Condition, DrawsTheOpeningIdleOnlyAsTheFirstOfARound)
{
    // The chance counts in ten-thousandths, so this one is certain, and the failures below come
    // from the order of the calls.
    Kitchen kitchen(Galley, {}, Behaviour("game_start_idle_probability: 10000"));
    const auto idles = [&](IdleType type) { return Condition::CheckPlayerNeedIdle(&kitchen.Chef(), type); };

    EXPECT_TRUE(idles(IdleType::GameStart));
    EXPECT_FALSE(idles(IdleType::GameStart));
    // Starts a new round. The other idle is then asked first and uses up the opening, although it
    // does not come up itself.
    MindOf(kitchen).SetGameStartIdle(false);
    EXPECT_FALSE(idles(IdleType::CutFinish));
    EXPECT_FALSE(idles(IdleType::GameStart));

    // Even a chance of 0 comes up with a draw of 0.
    int draws = 0;
    // The count is there so that a draw that does not come ends in a failure and not in an endless
    // loop.
    while (!idles(IdleType::CutFinish))
        ASSERT_LT(++draws, 200000);
}

TEST(Condition, SeesWhatStandsInTheWayAndInFront)
{
    Kitchen kitchen(R"(# # # # # # #
                       # A . T . K #
                       # . . . . . #
                       # X # # # # #)");
    Player& chef = kitchen.Chef();
    const int board = kitchen.At("K").GetGuid();

    EXPECT_TRUE(Condition::CheckNoAllyFoodInPath(&chef, board));
    Kitchen::PutFood(kitchen.At("T"), {Tomato});
    // The table with the food stands between the chef and the board. The way to X leads off to the
    // side and stays free.
    EXPECT_FALSE(Condition::CheckNoAllyFoodInPath(&chef, board));
    EXPECT_TRUE(Condition::CheckNoAllyFoodInPath(&chef, kitchen.At("X").GetGuid()));
    // The food in the way does not count here, as this check looks for utensils.
    EXPECT_TRUE(Condition::CheckNoAllyUtensilInPath(&chef, board));

    // 90 degrees is along +X, towards the board in the same row. Ten degrees off is already too
    // far.
    chef.SetPlayerDegree(90);
    EXPECT_TRUE(Condition::CheckTargetIsInFront(chef.GetGuid(), board));
    chef.SetPlayerDegree(100);
    EXPECT_FALSE(Condition::CheckTargetIsInFront(chef.GetGuid(), board));
    EXPECT_FALSE(Condition::CheckCanReachTarget(&chef, chef.GetGuid())) << "a chef is no station";
}

TEST(Condition, AllowsADashNearTheEndOfAPathWhenNothingStandsAhead)
{
    Kitchen kitchen(R"(# # # # # # # # # # # #
                       # A . . . . . . . . . T
                       # . . . . . . . . . A #
                       # # # # # # # # # # # #)");
    Player* const chef = &kitchen.Chef();
    EXPECT_FALSE(Condition::CheckHasDistance(chef, 3)) << "no path";

    // Puts the end of the path about five cells away, so that 3 is too short for the rest of it
    // and 6 is enough.
    chef->GetNavigateComponent()->MoveTo(FPVector(6, 0, 2));
    kitchen.Run(3);
    EXPECT_FALSE(Condition::CheckHasDistance(chef, 3)) << "more than that is left";
    EXPECT_TRUE(Condition::CheckHasDistance(chef, 6));
    // Ten cells cover the rest of the path as well, but they reach the table at x = 11 from the
    // chef near x = 1, so something stands ahead.
    EXPECT_FALSE(Condition::CheckHasDistance(chef, 10)) << "the table";
    EXPECT_TRUE(Condition::CheckNoTeamMateInPath(chef, 6));
    // The mate stands at x = 10, about nine cells on and one row over, and still counts as in the
    // way.
    EXPECT_FALSE(Condition::CheckNoTeamMateInPath(chef, 9));
}

TEST(Condition, PassesAPlateToAMateThatCooksAndHasNone)
{
    Kitchen kitchen(R"(# # # # # V #
                       P A . T . A K
                       # # # # # # #)");
    // Chef 0 has the plates, and the mate across the table has the stove and the board.
    const auto passes = [&] { return Condition::CheckNeedPassPlate(&kitchen.Chef(0)); };
    EXPECT_FALSE(passes());
    // Cooked food on the mate's side is what creates the need. A plate over there ends it again.
    Kitchen::PutFood(dynamic_cast<Utensil&>(*kitchen.At("V").GetTopContent()), {BoiledTomato});
    EXPECT_TRUE(passes());
    Kitchen::PutUtensil(kitchen.At("K"), ContainerType::Plate);
    EXPECT_FALSE(passes());
}

TEST(Condition, ComparesTheTimesOfOrdersStrictly)
{
    Kitchen kitchen(Galley, {}, OrdersOf(Salad, 1));
    Player* const chef = &kitchen.Chef();
    AiOrder::GetOrderList(chef).front()->SetTime(45000); // of 60000

    // The time set is the time that has passed, so 60000 - 45000 = 15000 is left. Each limit is
    // tried at its exact value, which must not count, and one beside it.
    EXPECT_TRUE(Condition::CheckHasOrderTimeBiggerThan(chef, 44999));
    EXPECT_FALSE(Condition::CheckHasOrderTimeBiggerThan(chef, 45000));
    EXPECT_TRUE(Condition::CheckHasOrderLeftTimeLessThan(chef, 15001));
    EXPECT_FALSE(Condition::CheckHasOrderLeftTimeLessThan(chef, 15000));
    // The two numbers are a fraction of the full time: 15000 is less than 3/10 of 60000, which is
    // 18000, but not less than 1/4 of it, which is 15000.
    EXPECT_TRUE(Condition::CheckHasOrderLeftTimeXTimesLeftThanOrderTime(chef, 3, 10));
    EXPECT_FALSE(Condition::CheckHasOrderLeftTimeXTimesLeftThanOrderTime(chef, 1, 4));
}

TEST(Function, FindsWhatTheOrdersCannotUse)
{
    Kitchen kitchen(Galley, {}, OrdersOf(Salad, 1));
    Player* const chef = &kitchen.Chef();
    // Starts with a new list for each call, as the function fills the one it is given.
    const auto uselessFoods = [&]
    {
        std::vector<int> foods;
        Function::GetUselessFood(chef, foods);
        return foods;
    };

    const Food& tomato = Kitchen::PutFood(kitchen.At("T1"), {SlicedTomato});
    // The single order still needs a tomato. 0 stands for no station.
    EXPECT_EQ(Function::GetUselessFoodOnStation(chef), 0);
    EXPECT_EQ(uselessFoods(), std::vector<int>{});

    // A finished salad makes the tomato a surplus; seen from the plates, the tomato was there first.
    const Utensil& plate = Kitchen::PutUtensil(kitchen.At("T2"), ContainerType::Plate, {SlicedTomato, SlicedCucumber});
    EXPECT_EQ(uselessFoods(), std::vector<int>{tomato.GetGuid()});
    // This returns the station and not the food that lies on it.
    EXPECT_EQ(Function::GetUselessFoodOnStation(chef), kitchen.At("T1").GetGuid());
    EXPECT_EQ(Function::GetUselessFoodInPlate(chef), plate.GetGuid());

    // Of equal ones, the last is kept.
    Kitchen::PutFood(kitchen.At("T4"), {SlicedTomato});
    // Without the finished salad the order needs one tomato again, and there are two. The one on
    // T1 is given up and the one on T4 stays.
    kitchen.At("T2").ClearContent();
    EXPECT_EQ(Function::GetUselessFoodOnStation(chef), kitchen.At("T1").GetGuid());

    // What no order has at all goes first.
    Kitchen::PutFood(kitchen.At("T3"), {Potato});
    EXPECT_EQ(Function::GetUselessFoodOnStation(chef), kitchen.At("T3").GetGuid());
}

TEST(Function, DrawsATableThatIsNotTooNearUnlessThereIsNoOther)
{
    Kitchen kitchen(R"(# T # # # #
                       # A . . . K
                       # # # # # #)");
    // The choice is random, so it is repeated; a single draw could hit the far one by luck.
    for (int i = 0; i < 10; ++i)
        EXPECT_EQ(Function::GetRandomEmptyTable(&kitchen.Chef()), kitchen.At("K").GetGuid());
    Kitchen::PutFood(kitchen.At("K"), {Tomato});
    // The near table comes up once the far one is taken, so being near puts it last but does not
    // rule it out.
    EXPECT_EQ(Function::GetRandomEmptyTable(&kitchen.Chef()), kitchen.At("T").GetGuid());
}

TEST(Action, TakesOnlyWhatWasAskedForAndIsAllowed)
{
    Kitchen kitchen(Galley);
    Player* const chef = &kitchen.Chef();
    kitchen.StandAt("t");
    // The station hands out tomatoes, and the chef must not come away with something it did not
    // ask for.
    EXPECT_EQ(Action::PickUpSourceFood(chef, Potato), TreeStatus::Failure);
    // Now the right food is asked for, so the failure comes from the restriction on this chef.
    kitchen.At("t").AddRestrictHandler(chef->GetGuid());
    EXPECT_EQ(Action::PickUpSourceFood(chef, Tomato), TreeStatus::Failure);
    EXPECT_FALSE(chef->HasContent());

    // A food comes with its plate.
    const Utensil& plate = Kitchen::PutUtensil(kitchen.At("T2"), ContainerType::Plate, {SlicedTomato});
    const int food = plate.GetTopContent()->GetGuid();
    kitchen.StandAt("T2");
    kitchen.Run();
    // The chef stands at T2, so a station elsewhere is refused even though it is named.
    EXPECT_EQ(Action::PickUpTarget(chef, kitchen.At("T1").GetGuid()), TreeStatus::Failure);
    EXPECT_EQ(Action::PickUpTarget(chef, food), TreeStatus::Success);
    EXPECT_EQ(chef->GetTopContent(), &plate);
    // The hands and the state have to change together; putting the plate down ends the state
    // again.
    EXPECT_TRUE(chef->CheckInState(PlayerStateType::Serve));
    EXPECT_EQ(Action::GotoTarget(&kitchen.Chef(1), food), TreeStatus::Failure) << "it is being carried";

    EXPECT_EQ(Action::PutDown(chef, 0), TreeStatus::Success);
    EXPECT_FALSE(chef->CheckInState(PlayerStateType::Serve));
}

TEST(Action, RefusesAChargedStationAndTracesWhy)
{
    using enum TraceId;
    // One row per action that a charged station can refuse, with the station to stand at and the
    // traces expected.
    const struct
    {
        const char* station;
        TreeStatus (*action)(Player*);
        // The trace that the action writes first. It is empty for the two walking actions, for
        // which none is checked.
        std::optional<TraceId> entry;
        TraceId refusal;
    } cases[] = {
        {"t", [](Player* it) { return Action::PickUpSourceFood(it, Tomato); }, AiPickUpSourceFood,
         AiPickUpSourceFoodCharged},
        {"T2", [](Player* it) { return Action::PickUpTarget(it, 0); }, AiPickUpTarget, AiPickUpTargetCharged},
        {"T2", [](Player* it) { return Action::PutDown(it, 0); }, AiPutDown, AiPutDownCharged},
        {"X", Action::Pour, AiPour, AiPourCharged},
        {"V", Action::DishUp, AiDishUp, AiDishUpCharged},
        {"G", Action::Serve, AiServe, AiServeCharged},
        {"K", Action::Cut, AiCut, AiCutCharged},
        {"X", [](Player* it) { return Action::GotoStation(it, ContainerType::Bin); }, {}, AiGotoStationCharged},
        {"X",
         [](Player* it) { return Action::GotoTarget(it, it->GetHighLightTarget()->GetGuid()); },
         {},
         AiGotoTargetCharged}};
    for (const auto& it : cases)
    {
        SCOPED_TRACE(NameOf(it.refusal));
        Kitchen kitchen(Galley);
        Player* const chef = &kitchen.Chef();
        kitchen.StandAt(it.station);
        Afflict(kitchen.At(it.station), "ElectricCharge");
        // Without this the charge is ignored, as the end of the loop shows.
        Action::SetAvoidThorStation(chef, true);

        const auto ids = TracedBy([&] { EXPECT_EQ(it.action(chef), TreeStatus::Failure); });
        // One refusal must leave one trace, so a second message for the same cause would fail as
        // well.
        EXPECT_EQ(std::ranges::count(ids, it.refusal), 1);
        EXPECT_TRUE(!it.entry || ids.front() == it.entry);

        Action::SetAvoidThorStation(chef, false);
        // The station is still charged. The action may fail for another reason, so the traces are
        // compared and not the status.
        EXPECT_EQ(std::ranges::count(TracedBy([&] { it.action(chef); }), it.refusal), 0);
    }
}

TEST(Action, MixesByTakingElseGivingElseSwapping)
{
    Kitchen kitchen(Galley);
    Player* const chef = &kitchen.Chef();
    Station& table = kitchen.At("T2");
    kitchen.StandAt("T2");
    // Empty hands at an empty table leave nothing to take, give or swap.
    EXPECT_EQ(Action::Mix(chef), TreeStatus::Failure);

    Kitchen::PutFood(table, {Tomato});
    EXPECT_EQ(Action::Mix(chef), TreeStatus::Success);
    EXPECT_TRUE(chef->CheckInState(PlayerStateType::Serve));

    Kitchen::PutFood(table, {Potato});
    // Both sides hold something that does not go together, so they change places: the potato comes
    // to the hand and the tomato goes to the table.
    EXPECT_EQ(Action::Mix(chef), TreeStatus::Success);
    EXPECT_EQ(Kitchen::ElementsIn(*chef), std::vector<int>{Potato});

    table.ClearContent();
    // The table was cleared, so this time the chef gives, and with empty hands it leaves the
    // serving state.
    EXPECT_EQ(Action::Mix(chef), TreeStatus::Success);
    EXPECT_EQ(Kitchen::ElementsIn(table), std::vector<int>{Potato});
    EXPECT_FALSE(chef->CheckInState(PlayerStateType::Serve));
}

TEST(Action, HoldsADishBackWhileTheHandicapSaysSo)
{
    // With a lead of 0 required of the other team, an equal score is not enough for the robot's
    // team to serve.
    Kitchen kitchen(Galley, {}, OrdersOf(Salad, 1, Behaviour("ai_start_socre_behind: 0")));
    Kitchen::PutUtensil(kitchen.Chef(), ContainerType::Plate, {SlicedTomato, SlicedCucumber});
    kitchen.StandAt("G");

    EXPECT_EQ(Action::Serve(&kitchen.Chef()), TreeStatus::Failure);
    // One point for the other team puts this one behind, and the same call now succeeds.
    TeamManager::Instance()->AddScore(Team::TeamB, 1, 0);
    EXPECT_EQ(Action::Serve(&kitchen.Chef()), TreeStatus::Success);
    EXPECT_EQ(DishesOf(kitchen, 0), 1);
}

TEST(Action, GivesUpWalkingAndCuttingWhenASkillForbidsIt)
{
    Kitchen kitchen(Galley);
    Player* const chef = &kitchen.Chef();
    EXPECT_EQ(Action::GotoStation(chef, ContainerType::Stove), TreeStatus::Running);
    // The restriction is added while the walk is under way, so the action has to look at it again
    // on each call.
    chef->Data()->AddRestrictType(PlayerStateType::Run);
    EXPECT_EQ(Action::GotoStation(chef, ContainerType::Stove), TreeStatus::Failure);

    Kitchen::PutFood(kitchen.At("K"), {Tomato});
    kitchen.Run();
    // Puts the chef there directly, as it may no longer run.
    kitchen.StandAt("K");
    EXPECT_EQ(Action::Cut(chef), TreeStatus::Running);
    EXPECT_TRUE(kitchen.At("K").HasWorkingPlayer(chef));
    chef->Data()->AddRestrictType(PlayerStateType::Cut);
    EXPECT_EQ(Action::Cut(chef), TreeStatus::Failure);
    // Giving up must also take the chef off the board, or the board would go on counting it as a
    // worker.
    EXPECT_FALSE(kitchen.At("K").HasWorkingPlayer(chef));
}

TEST(Action, WandersForTheGivenStageTime)
{
    Kitchen kitchen(Galley);
    Player* const chef = &kitchen.Chef();
    // The first call starts the idling and a later one compares the time, so even a time of 0
    // takes two calls.
    EXPECT_EQ(Action::Idle(chef, 0), TreeStatus::Running);
    EXPECT_EQ(Action::Idle(chef, 0), TreeStatus::Success);

    // One that was stopped does not shorten the next.
    Action::Idle(chef, 1000);
    kitchen.Run(20);
    // Has to forget the starting time. Otherwise the 20 steps already spent would count, and the
    // next idle would end after about a third of a second.
    Action::StopIdle(chef);

    const FPVector start = chef->Position();
    const int startTime = Function::GetStageElapsedTime();
    // Calls the action once in every step, as the tree would.
    ASSERT_TRUE(kitchen.RunUntil([&] { return Action::Idle(chef, 1000) == TreeStatus::Success; }));
    // Time goes on in steps of about 33 ms, so 1000 is passed at 1000 or 1033; the margin is one
    // step either way.
    EXPECT_NEAR(Function::GetStageElapsedTime() - startTime, 1033, 34);
    EXPECT_NE(chef->Position(), start);
}

} // namespace
} // namespace brigade::robots
