/*
 * Feeds the lockstep clock with hand-made frame times and counts the steps that come out.
 * ClockedBattle moves the clock and updates the manager once per frame, while Receive plays the
 * server by putting steps into the store and NotingServer collects what is sent back. The tests
 * cover local play, catching up on history, prediction with its outages, play without prediction,
 * and observing a recording.
 */
#include "battle/engine/LockStepManager.h"

#include "EngineSupport.h"
#include "core/Clock.h"
#include "events/EventToView.h"

namespace brigade
{
namespace
{

/// A battle of 100 ms steps that the lockstep clock drives.
struct ClockedBattle : NotingServer, FreshBattle
{
    // NotingServer comes first among the bases, so it is plugged in before the battle is built and
    // unplugged after the battle is gone.
    explicit ClockedBattle(LockStepMode mode, const TableRowTexts& rows = {})
        : FreshBattle({.mode = mode, .viewEvents = true, .beforeInit = Prepare}, rows)
    {
    }

    static void Prepare()
    {
        // Both settings have to be in place before initialisation, which is why they sit in the
        // beforeInit hook.
        Clock::DriveByHand();
        Room().FramesPerSecond = 10;
    }

    /// Lets a frame pass; answers how many steps ran in it.
    int Frame(double milliseconds)
    {
        const int before = Step();
        Clock::NextFrame(milliseconds / 1000);
        LockStepManager::Instance()->Update();
        return Step() - before;
    }
};

TEST(LockStepClock, ALocalBattleFollowsRealTimeWithoutBursts)
{
    ClockedBattle battle(LockStepMode::Local);
    EXPECT_EQ(battle.Frame(5000), 1);
    EXPECT_TRUE(Engine().EngineLoadingReady());
    // The long first frame leaves no debt. Two frames of 60 ms then make 120 ms, enough for one
    // step, and even 5000 ms yield no more than two.
    EXPECT_EQ(battle.Frame(60), 0);
    EXPECT_EQ(battle.Frame(60), 1);
    EXPECT_EQ(battle.Frame(5000), 2);

    Engine().SetPaused(true);
    EXPECT_EQ(battle.Frame(5000), 0);
    Engine().SetPaused(false);
    // Time spent in pause is not owed afterwards, so 10 ms are too short for a step.
    EXPECT_EQ(battle.Frame(10), 0);

    LockStepManager::Instance()->SetTimeScale(0.5F);
    EXPECT_EQ(battle.Frame(200), 1);
    Engine().SetFrameSpeed(20);
    EXPECT_EQ(battle.Frame(204), 26);
}

TEST(LockStepClock, CatchesUpAHundredStepsAFrameAndAsksOnceForWhatIsMissing)
{
    ClockedBattle battle(LockStepMode::Server);
    EXPECT_EQ(battle.Frame(10), 0);
    EXPECT_FALSE(Engine().EngineLoadingReady());

    Receive(151, 151);
    battle.Frame(10);
    battle.Frame(10);
    // Only step 151 is there, so 150 steps from 1 on are missing. The second frame does not ask
    // again while the request is open; a new connection makes it ask once more.
    EXPECT_THAT(battle.requests, ElementsAre(Pair(1, 150)));
    Engine().OnNewConnection();
    battle.Frame(10);
    EXPECT_EQ(battle.requests.size(), 2u);

    Receive(1, 150);
    Engine().SetFlagHistoryRequesting(false);
    EXPECT_EQ(battle.Frame(10), 100);
    // A positive answer means that catching up is still under way: 100 of the 151 steps have run,
    // and the next frame runs the other 51.
    EXPECT_EQ(Engine().CheckLoadingReady(), 50);
    EXPECT_FALSE(Engine().EngineLoadingReady());
    EXPECT_EQ(battle.Frame(10), 51);
    EXPECT_TRUE(Engine().EngineLoadingReady());
}

TEST(LockStepClock, WithPredictionStepsWaitForBothTheServerAndTheInput)
{
    ClockedBattle battle(LockStepMode::Server);
    Receive(1, 1);
    battle.Frame(10);

    // The input runs ahead to step 4 while the server has delivered only step 1, so nothing may
    // run. Once steps up to 14 arrive, the input becomes the limit and steps 2 to 4 run.
    EXPECT_EQ(battle.Frame(350), 0);
    EXPECT_EQ(Store().StepCountAxes(), 4);
    Receive(2, 14);
    EXPECT_EQ(battle.Frame(0), 3);

    // Ten steps of lead add 8 ms of drift a frame; two steps' worth moves the input on by one.
    int frames = 0;
    // Two steps are 200 ms, and at 8 ms a frame that makes the 25 idle frames. The bound of 100
    // ends the loop if the input never moves.
    while (frames < 100 && battle.Frame(0) == 0)
        ++frames;
    EXPECT_EQ(frames, 25);
    EXPECT_EQ(Store().StepCountAxes(), 5);
}

TEST(LockStepClock, ASilentServerStopsThePredictionUntilItHasCaughtUp)
{
    ClockedBattle battle(LockStepMode::Server);
    Receive(1, 1);
    battle.Frame(10);
    battle.Frame(4550);
    battle.Frame(0);
    // A silence of 4550 ms is still borne, while 100 ms more count as an outage. Frame(0) updates
    // without adding time.
    EXPECT_FALSE(Engine().FlagNetworkDisconnect());
    battle.Frame(100);
    battle.Frame(0);
    EXPECT_TRUE(battle.log.Has(LogLevel::Error, "Network Disconnect"));
    EXPECT_FALSE(Engine().CheckCanInput());

    Receive(2, 46);
    // After an outage, arriving steps alone are not enough: with 46 the battle still waits, with
    // 50 it runs steps 2 to 50, which are 49, and takes input again.
    EXPECT_EQ(battle.Frame(10) + battle.Frame(10), 0);
    Receive(47, 50);
    EXPECT_EQ(battle.Frame(10) + battle.Frame(10), 49);
    EXPECT_TRUE(Engine().CheckCanInput());
}

TEST(LockStepClock, AForcedEndReleasesTheStickAndPredictsNothingMore)
{
    ClockedBattle battle(LockStepMode::Server);
    Receive(1, 2);
    battle.Frame(10);
    battle.Frame(100);
    Store().SetAxes({1, 0, 0});
    battle.Frame(200);
    ASSERT_EQ(battle.commands.size(), 1U);

    Engine().ForceEndBattle();
    // This silence is far longer than the one that counts as an outage above, yet an ended battle
    // must not report one. The second command sets the stick to 0 without another SetAxes.
    battle.Frame(10000);
    battle.Frame(100);
    ASSERT_EQ(battle.commands.size(), 2U);
    EXPECT_EQ(battle.commands[1].args[0], 0);
    EXPECT_FALSE(battle.log.Has(LogLevel::Error, "Network Disconnect"));
}

TEST(LockStepClock, NoticesAnOutageAtAnyFrameRateAndRunsItsBacklogAtOnce)
{
    ClockedBattle battle(LockStepMode::Server);
    Receive(1, 1);
    battle.Frame(10);
    // Small frames must add up as well: 500 times 10 ms is as much silence as one frame of 5000
    // ms.
    for (int frame = 0; frame < 500; ++frame)
        battle.Frame(10);
    EXPECT_TRUE(Engine().FlagNetworkDisconnect());

    // The backlog comes in two bursts, and the first seems to be all.
    Receive(2, 50);
    EXPECT_EQ(battle.Frame(10) + battle.Frame(10), 49);
    Receive(51, 140);
    EXPECT_EQ(battle.Frame(10) + battle.Frame(10), 90);
    EXPECT_TRUE(Engine().CheckCanInput());
}

TEST(LockStepClock, WithoutPredictionALagShortensTheSteps)
{
    // 205 ms hold two steps of 100 ms. A lead of 5 to 30 halves the step to 50 ms, which gives 4,
    // and from 31 on a step takes 10 ms, which gives 20.
    for (const auto& [lead, steps] : {std::pair{4, 2}, {5, 4}, {30, 4}, {31, 20}})
    {
        ClockedBattle battle(LockStepMode::LocalServer);
        Receive(1, 1);
        battle.Frame(10);
        Receive(2, 2 + lead);
        EXPECT_EQ(battle.Frame(205), steps) << lead;
    }
}

TEST(Observer, FetchesPagesUntilTheRecordingIsCompleteThenEnds)
{
    ClockedBattle battle(LockStepMode::Observer,
                         {{"observer_option", "id_key: OBSERVER_OPTION_TYPE_TIME_DELAY value: 30"}});
    EXPECT_EQ(battle.Frame(10), 0);
    EXPECT_THAT(battle.requests, ElementsAre(Pair(1, 1000)));

    // Fast-forward ends thirty seconds before the last step received.
    const EventCounter stops(EventToView::EVT_STOP_SPEED_UP);
    Receive(1, 320);
    Engine().SetFlagHistoryRequesting(false);
    Engine().SetFrameSpeed(2);
    while (stops.count == 0 && battle.Step() < 100)
        battle.Frame(50);
    // Thirty seconds are 300 steps here, and 320 - 300 = 20, so the counter has just reached 21
    // when the speed falls back to 1.
    EXPECT_EQ(battle.Step(), 21);
    EXPECT_EQ(Engine().FrameSpeed(), 1);
    EXPECT_FALSE(battle.log.Has(LogLevel::Error, "outside the step"));

    while (battle.requests.size() == 1 && battle.Step() < 100)
        battle.Frame(50);
    // The next page, from 321 on, is requested long before the 320 steps in stock are used up.
    EXPECT_EQ(battle.Step(), 73);
    EXPECT_THAT(battle.requests.back(), Pair(321, 1000));

    // The request is marked as answered though no step came, so the recording counts as complete.
    // The 300 frames are more than the remaining steps need, and the counter halts at 321.
    Engine().SetFlagHistoryRequesting(false);
    Engine().SetEnginePeriod(EnginePeriod::WaitEnd);
    for (int frame = 0; frame < 300; ++frame)
        battle.Frame(100);
    EXPECT_EQ(battle.Step(), 321);
    EXPECT_TRUE(Engine().EngineDoneSelf());
}

TEST(Observer, QuitsAtAHoleInTheRecording)
{
    // The page behind the hole comes before or after the step in front of it has run.
    for (const int stepsBefore : {0, 40})
    {
        ClockedBattle battle(LockStepMode::Observer);
        const EventCounter quits(EventToView::EVT_OB_SHOW_QUIT_MSG);
        Receive(1, 30);
        for (int frame = 0; frame < 80; ++frame)
        {
            if (frame == stepsBefore)
                Receive(32, 40);
            // Every request counts as answered at once, yet step 31 never comes; the battle must
            // settle and show the quit message a single time.
            Engine().SetFlagHistoryRequesting(false);
            battle.Frame(100);
        }
        EXPECT_EQ(Engine().GetEnginePeriod(), EnginePeriod::Settle) << stepsBefore;
        EXPECT_EQ(quits.count, 1) << stepsBefore;
    }
}

} // namespace
} // namespace brigade
