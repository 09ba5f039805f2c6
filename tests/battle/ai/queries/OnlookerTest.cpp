/*
 * Checks that AI queries made from outside the simulation neither change a battle nor leave
 * answers behind in it. Onlooker asks a batch of queries, directly or when an event reaches it,
 * and the tests compare answers, logs and battle hashes. All of them rest on SimulationScope: code
 * counts as part of a step while such an object lives, a listener made with Listen runs outside
 * that step, and one made with ListenInStep stays in it.
 */
#include "battle/engine/SimulationScope.h"

#include "battle/ai/decisions/AiComponent.h"
#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/decisions/Condition.h"
#include "battle/ai/queries/AiOrder.h"
#include "battle/ai/queries/AiPlate.h"
#include "battle/ai/queries/AiStation.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/RandomManager.h"
#include "battle/engine/StepListener.h"
#include "battle/entities/MoveableManager.h"
#include "events/EventBus.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"
#include "support/battle/Kitchen.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

/// Asks what the hints ask, for every chef, whenever they would.
class Onlooker
{
public:
    void Ask()
    {
        ++questions;
        // Holds even for an event raised within a step, because both subscriptions below use
        // Listen.
        EXPECT_FALSE(SimulationScope::IsActive());
        for (Player* const chef : MoveableManager::Instance()->GetAllPlayers())
        {
            AiOrder::GetOrderList(chef);
            AiStation::GetAChoppingBoardNeedCut(chef);
            AiPlate::GetPlate(chef, AI_PlateType::Clean, {.camp = AI_CampType::Ally, .carried = false});
            const auto stations = AiStation::GetStationList(chef, {.reach = AI_ReachableType::Can});
            for (AbstractContainer* const station : stations)
            {
                Condition::CheckFoodCanServe(chef, AiTool::GetFoodIdInContainer(station));
                // The answers are dropped, since only side effects of asking matter here. The cast
                // relies on the station list holding nothing but stations.
                static_cast<Station*>(station)->ClosestPointOnBoundsMiddle(chef->Position());
            }
        }
    }

    int questions = 0;

private:
    void OnChef(int /*guid*/) { Ask(); }

    // The handlers keep a pointer to this object, so an Onlooker must stay at its address while it
    // is subscribed.
    Subscription mOperations = EventManager.Subscribe(EventToView::EVT_PLAYER_OPTION, Listen<&Onlooker::OnChef>(this));
    Subscription mWorkStops =
        EventManager.Subscribe(EventToLogic::EVT_PLAYER_STOP_WORK, Listen<&Onlooker::OnChef>(this));
};

TEST(Onlooker, CachesNoAnswerBetweenStepsOrInTheMiddleOfOne)
{
    Kitchen kitchen("t A . . c");
    Player& chef = kitchen.Chef();
    const auto canReach = [&] { return AiManager::Instance()->CheckCanReach(&chef, &kitchen.At("c")); };
    Onlooker onlooker;
    onlooker.Ask();

    // Lives to the end of the test, so everything below belongs to one single step.
    const SimulationScope step;
    EventManager.DispatchEvent(EventToView::EVT_PLAYER_OPTION, chef.GetGuid());
    // One direct call and one through the event.
    EXPECT_EQ(onlooker.questions, 2);

    chef.AIComponent()->SetCurrentWorkArea(4);
    // Had the onlooker's earlier questions left a reachable answer in the cache, this would still
    // be true.
    EXPECT_FALSE(canReach());
    chef.AIComponent()->SetCurrentWorkArea(0);
    EXPECT_FALSE(canReach()) << "the step's own answer stands";
}

// The same two changes are made inside a step and then outside one. Inside they log no error in
// either mode; outside they are errors in a replay and pass silently in a local battle.
TEST(Onlooker, IsReportedWhenItChangesASharedBattle)
{
    for (const LockStepMode mode : {LockStepMode::Local, LockStepMode::Replay})
    {
        Kitchen kitchen("t A", {.mode = mode});
        const auto change = []
        {
            EvolutionManager::LogTrack(TraceId::PlayerDash);
            RandomManager::Instance()->Range(0, 9, Team::TeamB);
        };
        {
            const SimulationScope step;
            change();
        }
        EXPECT_EQ(kitchen.Errors(), "");

        change();
        EXPECT_EQ(kitchen.log.Has(LogLevel::Error, "PlayerDash"), mode == LockStepMode::Replay);
        EXPECT_EQ(kitchen.log.Has(LogLevel::Error, "random number of team 2"), mode == LockStepMode::Replay);
    }
}

/// A part of the simulation that listens on the view bus.
struct StepListener
{
    void OnEvent() { calls.push_back(SimulationScope::IsActive()); }
    // Raises the second event from within a handler, so what OnEvent records shows whether the
    // step reached through the outer listener.
    void OnRaise() { EventManager.DispatchEvent(Event); }

    static constexpr int Event = -1;
    static constexpr int Raise = -2;

    std::vector<bool> calls; ///< whether each was part of the step
    Subscription events = EventManager.Subscribe(Event, ListenInStep<&StepListener::OnEvent>(this));
};

// The calls in order: no step gives false, a step gives true, and a raise through the plain
// listener gives false. The last raise reaches both subscriptions, the plain one first, which adds
// false and then true.
TEST(SimulationScope, GoesOnInItsListenersButNotInWhatAnOnlookerRaises)
{
    StepListener listener;
    const Subscription onlooker =
        EventManager.Subscribe(StepListener::Raise, Listen<&StepListener::OnRaise>(&listener));
    EventManager.DispatchEvent(StepListener::Event);
    {
        const SimulationScope step;
        EventManager.DispatchEvent(StepListener::Event);
        EventManager.DispatchEvent(StepListener::Raise);
        const Subscription part =
            EventManager.Subscribe(StepListener::Raise, ListenInStep<&StepListener::OnRaise>(&listener));
        EventManager.DispatchEvent(StepListener::Raise);
    }
    EXPECT_THAT(listener.calls, testing::ElementsAre(false, true, false, false, true));
}

TEST(Onlooker, ChangesNoBattleOfRobots)
{
    for (const int stage : {Stages::ScoreRace, Stages::CustomerRace, Stages::School})
    {
        const RoomSetup setup{.stage = stage, .robots = "0123", .viewEvents = true};
        constexpr int Steps = Seconds(30);
        // The inner block ends the unwatched battle before the watched one starts with the same
        // setup.
        uint64_t unwatched = 0;
        {
            Kitchen kitchen(setup);
            kitchen.Run(Steps);
            unwatched = kitchen.Hash();
        }

        Kitchen kitchen(setup);
        Onlooker onlooker;
        // Steps must be a multiple of 5, or the watched battle would run longer than the other and
        // the hashes could not match.
        for (int step = 0; step < Steps; step += 5)
        {
            onlooker.Ask();
            kitchen.Run(5);
        }
        EXPECT_GT(onlooker.questions, Steps / 5) << "some came in the middle of a step";
        EXPECT_EQ(kitchen.Hash(), unwatched) << stage;
    }
}

} // namespace
} // namespace brigade
