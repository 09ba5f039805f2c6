/*
 * Drives a chef through his states and checks which ones are shown, hidden, refused, paused or
 * resumed. StatefulChef builds a kitchen whose state table has one row of the test's choosing,
 * saying how a request for one state treats another that is current. Requests go through
 * Transition2State and ExitState, and Journal turns the resulting view events into short text.
 * States live in several layers, so some can be held together, while restrictions and death can
 * end them from outside. Trace checks pin the exact order of the internal steps.
 */
#include "battle/entities/player/PlayerStateMachine.h"

#include "../EntityTesting.h"
#include "battle/map/bodies/PhysicsComponent.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

namespace brigade
{
namespace
{

/// A chef whose state table is the sample's with one more row, and a journal of the states that he shows and hides.
struct StatefulChef
{
    explicit StatefulChef(std::string_view from = "OVER", std::string_view to = "OVER",
                          std::string_view mode = "INVALID")
        : kitchen(R"(T K T
                     T A T
                     T . T)",
                  {.viewEvents = true},
                  {{"player_state", fmt::format("state_key: PLAYER_STATE_TYPE_{} state_data {{ state_type: "
                                                "PLAYER_STATE_TYPE_{} mode: STATE_TRANSITION_MODE_{} }}",
                                                from, to, mode)}})
    {
    }

    /// Since the last call, as "-Birth +Act".
    std::string Journal()
    {
        // Indexed by the number of the state, so the order has to match the enum. A state beyond
        // the end makes at() throw.
        static constexpr std::array Names{"",      "Birth", "Over",  "Act", "Wash", "Cut",   "Death",  "Idle",
                                          "Serve", "Push",  "Skill", "Run", "Dash", "Morph", "Fishing"};
        std::string text;
        // The cursor stays where the last call stopped, so a call both reports and uses up the
        // changes.
        for (; read < changes.Count(); ++read)
        {
            const std::vector<int64_t>& change = changes.All()[read];
            text += fmt::format("{}{}{}", text.empty() ? "" : " ", change.at(2) ? '+' : '-', Names.at(change.at(1)));
        }
        return text;
    }

    PlayerStateType Current(PlayerStateLayer layer) const { return chef.StateMachine().GetCurrentState(layer); }

    Kitchen kitchen;
    Player& chef = kitchen.Chef();
    // Declared after the kitchen, so it starts to listen when the chef already stands in Birth.
    // That is why journals begin with -Birth and never show Birth being entered.
    HeardNumbers changes{EventToView::EVT_PLAYER_CHNAGE_STATE};
    size_t read = 0;
};

TEST(ChefStates, TheTableSaysWhatBecomesOfTheCurrentState)
{
    // A row gives the mode, whether Act is accepted over Birth, what the journal shows then, which
    // state is ended next, what that shows, and what the layer holds in the end. With FLYBACK, for
    // example, Birth is left and entered again after Act, while OVERLAY keeps it paused and brings
    // it back without an event.
    const struct
    {
        const char* mode;
        bool taken;
        const char* onRequest;
        PlayerStateType ending;
        const char* onEnd;
        PlayerStateType last;
    } cases[] = {
        {"INVALID", true, "-Birth +Act", ChefIs::Act, "-Act", ChefIs::Invalid},
        {"REPLACE", true, "-Birth +Act", ChefIs::Act, "-Act", ChefIs::Invalid},
        {"FLYBACK", true, "-Birth +Act", ChefIs::Act, "-Act +Birth", ChefIs::Birth},
        {"OVERLAY", true, "+Act", ChefIs::Act, "-Act", ChefIs::Birth},
        {"AWAIT", true, "", ChefIs::Birth, "-Birth +Act", ChefIs::Act},
        {"UPDATE", true, "", ChefIs::Act, "", ChefIs::Birth},
        {"IGNORE", false, "", ChefIs::Act, "", ChefIs::Birth},
    };
    for (const auto& [mode, taken, onRequest, ending, onEnd, last] : cases)
    {
        SCOPED_TRACE(mode);
        StatefulChef test("BIRTH", "ACT", mode);
        // Asking for the state he is already in is refused, whatever the table says.
        EXPECT_FALSE(test.chef.Transition2State(ChefIs::Birth));
        EXPECT_EQ(test.chef.Transition2State(ChefIs::Act), taken);
        EXPECT_EQ(test.Journal(), onRequest);
        test.chef.ExitState(ending);
        EXPECT_EQ(test.Journal(), onEnd);
        EXPECT_EQ(test.Current(PlayerStateLayer::Moveless), last);
        EXPECT_EQ(test.chef.CheckInState(last), last != ChefIs::Invalid);
    }
}

TEST(ChefStates, AStateLeftWhilePausedBecomesCurrentWithoutBeingEntered)
{
    StatefulChef test("BIRTH", "ACT", "OVERLAY");
    test.chef.Transition2State(ChefIs::Act);
    // Birth ends while Act covers it, so it is hidden at once but remains in the layer beneath.
    test.chef.ExitState(ChefIs::Birth);
    test.chef.ExitState(ChefIs::Act);
    test.kitchen.Run();
    EXPECT_EQ(test.Journal(), "+Act -Birth -Act");
    EXPECT_EQ(test.Current(PlayerStateLayer::Moveless), ChefIs::Birth);
    // The layer names Birth again, yet he does not count as being in it. He does not fall back to
    // Idle either, even after a step.
    EXPECT_FALSE(test.chef.CheckInState(ChefIs::Birth, ChefIs::Idle));
}

TEST(ChefStates, WhoWasHeldWhileDashingWalksAgain)
{
    StatefulChef test("RUN", "DASH", "OVERLAY");
    test.kitchen.Stick(0, FPVector::Back);
    test.kitchen.Run(2);
    test.chef.PlayerDash();
    // Run is paused under the dash, and the restriction ends it there. When the dash stops there
    // is nothing valid to resume, although the stick is still pushed.
    test.chef.AddRestrictStateType(ChefIs::Run);
    test.chef.PlayerStopDash();
    test.kitchen.Run();
    EXPECT_FALSE(test.chef.CheckInState(ChefIs::Run));

    test.chef.RemoveRestrictState(ChefIs::Run);
    test.kitchen.Run(2);
    EXPECT_TRUE(test.chef.CheckInState(ChefIs::Run));
    // A mere resumption would show no +Run, so this one was entered anew.
    EXPECT_THAT(test.Journal(), testing::EndsWith("-Dash +Run"));
}

TEST(ChefStates, APausedStateIsNotStepped)
{
    StatefulChef test("DEATH", "ACT", "OVERLAY");
    test.chef.OnDeath(DeathTriggerType::Fire);
    test.chef.Transition2State(ChefIs::Act);
    // Five seconds under Act would be enough to end the death if its clock were running. Three
    // more after Act do not end it and another two do, so the covered time was not counted.
    test.kitchen.Run(Seconds(5));
    test.chef.ExitState(ChefIs::Act);
    test.kitchen.Run(Seconds(3));
    EXPECT_TRUE(test.chef.CheckInState(ChefIs::Death));
    test.kitchen.Run(Seconds(2));
    EXPECT_TRUE(test.chef.CheckInState(ChefIs::Idle));
}

TEST(ChefStates, StandingStillAndActingExcludeEachOtherAndWithoutAnyHeIdles)
{
    using enum TraceId;
    StatefulChef test;
    test.chef.Transition2State(ChefIs::Run);
    test.chef.Transition2State(ChefIs::Serve);
    EXPECT_EQ(test.Journal(), "-Birth +Run +Serve");
    test.chef.Rebuild2();
    // Rebuilding announces the current states once more without hiding them first.
    EXPECT_EQ(test.Journal(), "+Serve +Run");
    // The three events are -Serve, -Run and +Act. The exit of Run is traced after its hiding
    // event, and both states have to be gone before Act is shown.
    EXPECT_THAT(TracedBy([&] { test.chef.Transition2State(ChefIs::Act); }),
                ElementsAre(StateTransition, EventIntPlayerStateBool, EventIntPlayerStateBool, RunStateExit,
                            EventIntPlayerStateBool));
    EXPECT_EQ(test.Journal(), "-Serve -Run +Act");

    test.chef.ExitState(ChefIs::Act);
    test.kitchen.Run(2);
    test.chef.Transition2State(ChefIs::Skill);
    // With no state left he idles after the steps. The request for Skill adds nothing to the
    // journal, and Idle is not hidden for it.
    EXPECT_EQ(test.Journal(), "-Act +Idle");
}

TEST(ChefStates, DataIsTracedWhenItIsRefusedOrEndsButNotWhenItIsReplaced)
{
    using enum TraceId;
    StatefulChef test;
    Player& chef = test.chef;
    const PlayerStateData data;
    // The four kinds of call differ in who ends up with the data. Refused for the same state, for
    // an unknown one, or for an update to a state he is not in, it is let go at once, with no
    // transition traced.
    EXPECT_THAT(TracedBy([&] { chef.Transition2State(ChefIs::Birth, data); }), ElementsAre(StateDataRelease));
    EXPECT_THAT(TracedBy([&] { chef.Transition2State(ChefIs{99}, data); }), ElementsAre(StateDataRelease));
    EXPECT_THAT(TracedBy([&] { chef.UpdateStateData(ChefIs::Act, data); }), ElementsAre(StateDataRelease));
    EXPECT_THAT(TracedBy([&] { chef.Transition2State(ChefIs::Act, data); }),
                ElementsAre(StateTransition, EventIntPlayerStateBool, EventIntPlayerStateBool));
    // The new data takes the old one's place silently, so the release traced at the exit is the
    // single one for both.
    EXPECT_THAT(TracedBy([&] { chef.UpdateStateData(ChefIs::Act, data); }), IsEmpty());
    EXPECT_THAT(TracedBy([&] { chef.ExitState(ChefIs::Act); }), ElementsAre(EventIntPlayerStateBool, StateDataRelease));
}

TEST(ChefStates, AResetEntersNothingThatWaits)
{
    using enum TraceId;
    StatefulChef test("BIRTH", "ACT", "AWAIT");
    test.chef.Transition2State(ChefIs::Act);
    // There are four layers, and the one event comes from the first, which hides Birth.
    EXPECT_THAT(TracedBy([&] { test.chef.StateMachine().Reset(); }),
                ElementsAre(StateMachineReset, StateLayerReset, EventIntPlayerStateBool, StateLayerReset,
                            StateLayerReset, StateLayerReset));
    test.kitchen.Run();
    // Ending a state is what lets a waiting one in, so a surviving Act would be entered here at
    // the latest.
    test.chef.ExitState(ChefIs::Idle);
    EXPECT_EQ(test.Journal(), "-Birth +Idle");
}

TEST(ChefStates, ARestrictionEndsItsStateExceptServingAndCounts)
{
    StatefulChef test;
    Player& chef = test.chef;
    chef.Transition2State(ChefIs::Run);
    chef.Transition2State(ChefIs::Serve);
    chef.AddAllRestrictType();
    // Serve is restricted as well but stays, while Run is ended on the spot.
    EXPECT_EQ(test.Journal(), "-Birth +Run +Serve -Run");

    // Run is now restricted twice. Lifting all restrictions takes away one of them, and he can run
    // only after the second is removed too.
    chef.AddRestrictStateType(ChefIs::Run);
    chef.RemoveAllRestrictType();
    EXPECT_FALSE(chef.Transition2State(ChefIs::Run));
    chef.RemoveRestrictState(ChefIs::Run);
    EXPECT_TRUE(chef.Transition2State(ChefIs::Run));
}

TEST(ChefStates, ADeadChefLosesWhatHeHoldsAfterASecondAndIsRebornAtHisSlot)
{
    StatefulChef test;
    Player& chef = test.chef;
    const HeardNumbers died(EventToLogic::EVT_PLAYER_DEATH_TO_LOGIC);
    const HeardNumbers shown(EventToView::EVT_PLAYER_DEATH_TO_VIEW);
    const HeardNumbers reborn(EventToView::EVT_PLAYER_REBORN);
    Pin(chef, CPropType::PlayerResurrectionTime, 2);
    Kitchen::PutFood(chef, {Tomato});
    chef.SetPosition({1, 0, 0});
    chef.OnDeath(DeathTriggerType::Fire);
    // The second cause is ignored: one event goes out on each side, and it names the fire.
    chef.OnDeath(DeathTriggerType::Water);
    EXPECT_EQ(died.Count(), 1U);
    ASSERT_EQ(shown.Count(), 1U);
    EXPECT_EQ(shown.All()[0].at(1), static_cast<int>(DeathTriggerType::Fire));
    EXPECT_FALSE(chef.CheckCanMove() || chef.DealClick(0));

    // Thirty steps are a hair short of a second.
    test.kitchen.Run(30);
    EXPECT_TRUE(chef.HasContent());
    test.kitchen.Run();
    EXPECT_FALSE(chef.HasContent());
    // What he holds goes at step 31. The two pinned seconds also need one step more than their 60,
    // so 31 + 60 leaves him dead and step 92 brings him back.
    test.kitchen.Run(60);
    EXPECT_EQ(test.Journal(), "-Birth +Death");
    test.kitchen.Run();
    EXPECT_EQ(test.Journal(), "-Death +Idle");
    EXPECT_EQ(reborn.Count(), 1U);
    // He died one cell below, at z 0, and returns to the cell where the plan puts him.
    EXPECT_EQ(chef.Position(), FPVector(1, 0, 1));
    EXPECT_TRUE(chef.CheckCanMove());
    EXPECT_EQ(test.kitchen.Errors(), "");
}

TEST(ChefStates, AFishingChefFacesTheLureShowsHisRodOnceAndStaysPut)
{
    StatefulChef test;
    Player& chef = test.chef;
    const HeardNumbers rod(EventToView::EVT_SHOW_FISHING_ROD_IN_HANDLE);
    chef.WorkStart(&test.kitchen.At("T"), ChefIs::Fishing,
                   PlayerStateData{.LookAtPos = {5, 0, 1}, .DurationTime = 100, .TargetGuid = 77});
    // He stands at (1, 0, 1) and the lure lies at x 5 on the same z, so he turns to 90 degrees.
    EXPECT_NEAR(chef.Angle().AsDouble(), 90, 0.1);
    test.kitchen.Stick(0, -FPVector::UnitZ);
    test.kitchen.Run(3);
    // Birth is gone within three steps, but Fishing is announced with a delay, somewhere in the
    // five steps after that.
    EXPECT_EQ(test.Journal(), "-Birth");
    test.kitchen.Run(5);
    EXPECT_EQ(test.Journal(), "+Fishing");
    // One call in all these steps, carrying the guid from the state data.
    EXPECT_EQ(rod.All(), (Calls{{chef.GetGuid(), 77}}));
    EXPECT_FALSE(chef.AbleTransitionState(ChefIs::Skill));

    chef.ExitState(ChefIs::Fishing);
    EXPECT_EQ(chef.OperationStation(), nullptr);
    test.kitchen.Run();
    // The stick has been pushed all along and is obeyed in the first step after the fishing ends.
    EXPECT_EQ(test.Journal(), "-Fishing +Run");
}

} // namespace
} // namespace brigade
