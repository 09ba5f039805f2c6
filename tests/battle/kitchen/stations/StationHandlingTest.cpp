/*
 * Lets a chef push and carry stations and checks where they stand after a release, a death, a fall
 * or the end of a battle. In the plans playerHandle 1 makes a table that is pushed and 2 one that
 * is carried. A push starts with Use and is recorded in the chef's PushStation, while a carried
 * station has the chef as its parent and leaves him through PutToGround. Both ties have to be
 * undone on each way out, so the tests end them in different ways and then use chef or station
 * again. The kitchen must step on after a release, since the physics may still move the station.
 */
#include "StationKitchen.h"
#include "battle/map/bodies/PhysicsBoxComponent.h"
#include "events/EventToView.h"
#include "physics/PhysicsManager.h"
#include "support/battle/StageProbes.h"

namespace brigade
{
namespace
{

// The bottom row is z = 0, so the chef starts at (0, 1), the pushed table u at (1, 1) and the
// stool s at (2, 0). These are the homes that the tests expect after a death.
constexpr std::string_view HandlingPlan = R"(. . . . . . . X
                                             A u . . . . . .
                                             . . s . . . . T
                                             u: Table { playerHandle: 1 }
                                             s: Table { playerHandle: 2 putToTable: true })";

void StartPushing(Kitchen& kitchen)
{
    kitchen.Use("u");
    // A failed assertion here leaves only this helper, not the test that called it.
    ASSERT_EQ(kitchen.Chef().PushStation(), &kitchen.At("u"));
}

TEST(StationHandling, APushedStationFollowsTheChefAndSnapsToTheGrid)
{
    Kitchen kitchen(HandlingPlan);
    Station& table = kitchen.At("u");
    StartPushing(kitchen);

    ASSERT_TRUE(kitchen.WalkTo({FP::Ratio(23, 10), 0, 1}));
    // The table keeps one square ahead of the chef while he pushes it.
    EXPECT_NEAR((table.Position() - kitchen.Chef().Position()).X.AsDouble(), 1, 0.05);

    kitchen.Click(0);
    // The snap takes time after the click, so the kitchen runs before the place is compared.
    kitchen.Run(Seconds(3));
    EXPECT_EQ(kitchen.Chef().PushStation(), nullptr);
    EXPECT_GT(table.Position().X, 2);
    // A coordinate that its own grid rounding does not change lies on the grid.
    EXPECT_EQ(table.Position().X, Station::GetGridPos(table.Position().X));
    EXPECT_EQ(table.Position().Z, 1);
}

TEST(StationHandling, OnlyEmptyHandsPushAndOnlyAnEmptyStation)
{
    Kitchen kitchen(HandlingPlan);
    Station& table = kitchen.At("u");
    // T has no playerHandle in the plan, so even empty hands cannot push it.
    EXPECT_FALSE(kitchen.At("T").TryPush(&kitchen.Chef()));

    kitchen.PutFood(table, {Tomato});
    EXPECT_FALSE(table.TryPush(&kitchen.Chef()));
    // The table is emptied again, so the full hands are the one reason left for the next refusal.
    table.ClearContent();
    kitchen.PutFood(kitchen.Chef(), {Tomato});
    EXPECT_FALSE(table.TryPush(&kitchen.Chef()));
}

TEST(StationHandling, DeathEndsThePushAndBringsTheStationBack)
{
    // In the second round the chef may not enter the push state. PushStation is set all the same,
    // so the station's death must clear it without help from the state.
    for (const bool refusedState : {false, true})
    {
        Kitchen kitchen(HandlingPlan);
        if (refusedState)
            kitchen.Chef().AddRestrictStateType(PlayerStateType::Push);
        Station& table = kitchen.At("u");
        StartPushing(kitchen);
        kitchen.WalkTo({3, 0, 1});

        table.OnDeath(DeathTriggerType::Water);
        EXPECT_FALSE(kitchen.Chef().CheckInState(PlayerStateType::Push) || kitchen.Chef().PushStation());
        EXPECT_EQ(table.Position(), FPVector(1, 0, 1));
        // A few more steps would show a table that is still tied to the chef or still moving.
        kitchen.Run(5);
        EXPECT_NEAR(table.Position().X.AsDouble(), 1, 0.02) << "neither the weld nor its speed is left";
    }
}

TEST(StationHandling, AStationThatDiesOnAnotherFloorStandsAtHomeAtOnce)
{
    Kitchen kitchen("A u ~ . .\nu: Table { playerHandle: 1 }");
    Station& table = kitchen.At("u");
    // The table is set down beyond the tile in the middle, and the contacts are refreshed because
    // it got there by a jump and not by a move.
    table.SetPosition({3, 0, 0});
    PhysicsManager::Instance()->NotifyRefreshContact();
    kitchen.Run(5);

    table.OnDeath(DeathTriggerType::Sky);
    kitchen.Run(3);
    EXPECT_EQ(table.Position(), FPVector(1, 0, 0));
}

TEST(StationHandling, AChefLetsGoEvenIfThePushStateWasRefused)
{
    // These are three ways to end a push: a click, the chef's death and the reset of a round.
    const std::function<void(Kitchen&)> endings[] = {
        [](Kitchen& kitchen) { kitchen.Click(0); },
        [](Kitchen& kitchen) { kitchen.Chef().OnDeath(DeathTriggerType::Trap); },
        [](Kitchen& kitchen) { kitchen.Chef().RoundReset(); },
    };
    for (const auto& end : endings)
    {
        Kitchen kitchen(HandlingPlan);
        kitchen.Chef().AddRestrictStateType(PlayerStateType::Push);
        StartPushing(kitchen);
        end(kitchen);
        kitchen.Run();
        EXPECT_EQ(kitchen.Chef().PushStation(), nullptr);
        // The station has to be free as well, and a new push proves it.
        EXPECT_TRUE(kitchen.At("u").TryPush(&kitchen.Chef()));
    }
}

TEST(StationHandling, APushEndsBeforeEitherBodyGoes)
{
    for (const bool refusedState : {false, true})
    {
        Kitchen kitchen(HandlingPlan);
        if (refusedState)
            kitchen.Chef().AddRestrictStateType(PlayerStateType::Push);
        StartPushing(kitchen);
        // The station goes while the chef is still tied to it. He must be free afterwards and able
        // to walk across the square where it stood.
        kitchen.At("u").Release();
        EXPECT_EQ(kitchen.Chef().PushStation(), nullptr);
        EXPECT_TRUE(kitchen.WalkTo({4, 0, 1}));
    }

    // The chef is released first when a battle is cleared.
    {
        // The kitchen is destroyed at the end of this block with the push still going on, and the
        // next kitchen must start a push as if nothing had happened.
        Kitchen kitchen(HandlingPlan);
        StartPushing(kitchen);
    }
    Kitchen next(HandlingPlan);
    StartPushing(next);
}

TEST(StationHandling, ACarriedStationGoesOnTheFloorOnATableOrInTheBin)
{
    Kitchen kitchen(HandlingPlan);
    Station& stool = kitchen.At("s");
    Player& chef = kitchen.Chef();

    kitchen.Use("s");
    ASSERT_EQ(stool.Parent(), &chef);
    // A carried station neither collides nor can be selected.
    EXPECT_FALSE(stool.GetPhysicsBoxComponent()->GetActive());
    EXPECT_FALSE(stool.CanSelected());
    EXPECT_TRUE(stool.CanPutTo(&kitchen.At("T")));
    EXPECT_TRUE(stool.CanPutTo(&kitchen.At("X")));

    // The chef faces roughly along X, so the stool comes down about one square ahead, near (4.3,
    // 1). Rounded to half squares this gives (4.5, 1).
    chef.SetPosition({FP::Ratio(33, 10), 0, FP::Ratio(12, 10)});
    chef.SetPlayerDegree(100);
    stool.PutToGround();
    kitchen.Run();
    EXPECT_EQ(stool.Position(), FPVector(4 + FP::Half, 0, 1));
    EXPECT_TRUE(stool.GetPhysicsBoxComponent()->GetActive());

    kitchen.PutFood(stool, {Tomato});
    // A loaded stool cannot be picked up.
    EXPECT_FALSE(stool.CanPutTo(&chef));
}

TEST(StationHandling, AStationThatIsCaughtInItsFallStandsWhereItIsSetDown)
{
    Kitchen kitchen(HandlingPlan);
    Station& stool = kitchen.At("s");
    // A fall is started by hand, and the chef lifts the stool before it has ended.
    PhysicsManager::Instance()->RunDropImitate(*stool.GetPhysicsComponent(), false);
    kitchen.Use("s");
    ASSERT_EQ(stool.Parent(), &kitchen.Chef());

    kitchen.Chef().SetPosition({4, 0, 1});
    kitchen.Chef().SetPlayerDegree(90);
    stool.PutToGround();
    // Three seconds would be enough for a fall that is still running to move the stool from its
    // new place.
    kitchen.Run(Seconds(3));
    EXPECT_EQ(stool.Position(), FPVector(5, 0, 1));
}

TEST(StationHandling, ACarriedStationIsWithinReachAgainAfterItsBearersDeath)
{
    for (const bool handsHidden : {false, true})
    {
        Kitchen kitchen(HandlingPlan);
        Station& stool = kitchen.At("s");
        kitchen.Use("s");
        ASSERT_EQ(stool.Parent(), &kitchen.Chef());
        // The second round hides what the chef holds before he dies, and the stool must come back
        // visible to the physics all the same.
        if (handsHidden)
            kitchen.Chef().HideHandObj();

        kitchen.Chef().OnDeath(DeathTriggerType::Water);
        kitchen.Run(Seconds(5));
        EXPECT_LT(FPVector::Distance(stool.Position(), {2, 0, 0}), FP::EN2);
        EXPECT_TRUE(stool.GetPhysicsBoxComponent()->GetActive());
        // Position and body are not enough: the chef has to walk there and lift the stool again.
        kitchen.WalkAndUse("s");
        EXPECT_EQ(stool.Parent(), &kitchen.Chef());
    }
}

TEST(StationHandling, AStoolWhoseBearerDrownsComesHomeOnce)
{
    Kitchen kitchen("s A . w w\nw: Water\ns: Table { playerHandle: 2 }", {.viewEvents = true});
    kitchen.Use("s");
    const HeardNumbers returns(EventToView::EVT_STATION_REBORN);
    // The chef and the stool in his hands are both over the water now, yet just one return may be
    // announced.
    kitchen.Chef().SetPosition({3, 0, 0});
    kitchen.Run(Seconds(1));
    EXPECT_EQ(returns.Count(), 1);
}

TEST(StationHandling, AStationSetDownInTheWaterComesBackUnlessAScriptMadeIt)
{
    for (const std::string kind : {"Table", "StationCustom"})
    {
        Kitchen kitchen("s A . w w w\nw: Water\ns: " + kind + " { playerHandle: 2 }");
        Station& stool = kitchen.At("s");
        kitchen.Use("s");
        ASSERT_EQ(stool.Parent(), &kitchen.Chef());

        kitchen.Chef().SetPosition({2 + FP::Ratio(4, 10), 0, 0});
        kitchen.Chef().SetPlayerDegree(90);
        stool.PutToGround();
        // The stool must really lie in the water, which begins at x = 3, or the rest would prove
        // nothing.
        ASSERT_GT(stool.Position().X, 3);
        kitchen.Run(Seconds(5));

        // The table survives and returns to its home at x = 0. The custom station dies for good.
        ASSERT_EQ(stool.IsAlive(), kind == "Table");
        EXPECT_EQ(stool.Position().X, 0) << kind;
    }
}

} // namespace
} // namespace brigade
