/*
 * Checks that the model of the player's own chef answers input at once, although the simulation
 * moves only on frames that come back late from a server. Steering goes through the input manager
 * to LaggingServer, which puts the command into a numbered frame and hands that frame to the
 * lockstep queue after a delay. OnlineBattle::PlayFor drives all of this one screen frame at a
 * time. A typical test steers, plays a while and compares Own(), the model, with Chef(), the
 * simulated chef, by way of Lead(). The parameterised tests run without a server, at three frame
 * rates.
 */
#include "battle/engine/EngineBattle.h"
#include "battle/engine/InputManager.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/engine/LockStepManager.h"
#include "battle/engine/SimulationScope.h"
#include "battle/entities/MoveableManager.h"
#include "battle/ports/BattleServer.h"
#include "battle/properties/PropertyData.h"
#include "battle/stages/TeamManager.h"
#include "battle/stages/items/FixedItems.h"
#include "core/Clock.h"
#include "physics/PhysicsManager.h"
#include "platform/FrameLoop.h"
#include "platform/animation/Animator.h"
#include "platform/scene/SceneManager.h"
#include "support/Plugged.h"
#include "support/battle/Kitchen.h"
#include "support/battle/LoggedBattle.h"
#include "view/BattleViewBridge.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/items/MonoMove.h"

#include <PB_MapStationData.pb.h>
#include <gtest/gtest.h>

#include <deque>
#include <functional>
#include <random>

namespace brigade
{
namespace
{

/// Relays the commands of seat 0 in frames of its own clock; a round trip takes 150 ms, give or take 50.
class LaggingServer : public Plugged<BattleServer>
{
public:
    std::vector<BattleFrame> frames;
    bool losesCommands = false;

    void SendCommand(const SingleCommand& command) override
    {
        if (!losesCommands)
            mCommands.push_back({Arrival(), command});
    }

    // Closes the frames that are due on the server's clock, then delivers those whose own delay
    // has passed. The first call closes a frame at once, since 0 frames times the frame length is
    // 0.
    void Update(double seconds)
    {
        mNow += seconds;
        while (static_cast<double>(frames.size()) * EngineBattle::Instance()->FrameLength().AsDouble() / 1000 <= mNow)
            CloseFrame();
        // Delivery stops at the first frame still on its way, even if a later one drew a shorter
        // delay, so the steps reach the queue in ascending order.
        for (; mDelivered < frames.size() && mArrivals[mDelivered] <= mNow; ++mDelivered)
            LockStepActionManager::Instance()->AddLockStepAction(frames[mDelivered]);
    }

private:
    // One way takes 50 to 99 ms: a remainder of 0 gives 0.050 s, one of 49 gives 0.099 s. A
    // command draws once on its way in, its frame once more on its way out.
    double Arrival() { return mNow + 0.05 + static_cast<double>(mRandom() % 50) / 1000; }

    void CloseFrame()
    {
        BattleFrame& frame = frames.emplace_back();
        frame.step = static_cast<int>(frames.size());
        // A command at the front that has yet to arrive holds back those behind it, so commands
        // keep the order in which they were sent.
        for (; !mCommands.empty() && mCommands.front().first <= mNow; mCommands.pop_front())
        {
            // The seat is added only with a first command. A frame without input thus has a seat
            // count of 0, by which a test below tells the two kinds apart.
            if (frame.SeatCount() == 0)
                frame.AddSeat(0);
            frame.AddCommand(mCommands.front().second);
        }
        mArrivals.push_back(Arrival());
    }

    double mNow = 0;
    // Left at its default seed, so each server draws the same sequence of delays.
    std::minstd_rand mRandom;
    std::deque<std::pair<double, SingleCommand>> mCommands;
    std::vector<double> mArrivals;
    size_t mDelivered = 0;
};

/// A battle that the lockstep clock runs, and the input manager steers.
class SteeredBattle : public LoggedBattle
{
public:
    explicit SteeredBattle(const RoomSetup& setup = {}) : LoggedBattle(setup)
    {
        InputManager::Instance()->Clear();
        EngineBattle::Instance()->SetEngineLoadingReady(false);
    }
    ~SteeredBattle() override { InputManager::Instance()->Clear(); }

    static MonoPlayer& Own() { return *MonoMoveableManager::Instance()->GetSelfPlayer(); }
    static void Steer(float x, float y) { InputManager::Instance()->SendMove({x, y, 0}); }
    static bool Shows(std::string_view flag)
    {
        return Own().transform->Find("Main_Scale/Rig_MainModel")->GetComponent<Animator>()->GetBool(flag);
    }

    /// From the model to where the simulation has the chef.
    float Lead() const { return Length(Own().Position() - Chef().Position().GetVector()); }

private:
    BattleViewBridge mBridge;
    ScopedPlug<BattleView> mPlug{mBridge};
};

/// A battle with a server, at 60 frames a second, with the opening behind it.
class OnlineBattle : public LaggingServer, public SteeredBattle
{
public:
    // The server is the first base, so it exists before the battle is built and outlives it. Four
    // seconds pass before a test gets the battle, and the jumps of that time are not counted.
    explicit OnlineBattle(RoomSetup setup = {}) : SteeredBattle(Online(setup))
    {
        PlayFor(4);
        largestJump = 0;
    }

    static RoomSetup Online(RoomSetup setup)
    {
        setup.mode = LockStepMode::Server;
        return setup;
    }

    // Runs whole frames of 1/60 s, rounded to the nearest: 0.05 s is 3 frames, 2.0 / 30 is 4.
    // Within a frame the server acts before the lockstep manager, so a frame that has just arrived
    // can be simulated in the same round.
    void PlayFor(double seconds)
    {
        constexpr double FrameTime = 1.0 / 60;
        for (long frame = std::lround(seconds / FrameTime); frame > 0; --frame)
        {
            const Vector3 before = Own().Position();
            FrameLoop::Run(FrameTime);
            LaggingServer::Update(FrameTime);
            LockStepManager::Instance()->Update();
            largestJump = std::max(largestJump, Length(Own().Position() - before));
        }
    }

    float largestJump = 0; ///< of the model, in one frame
};

class FrameRates : public testing::TestWithParam<int>
{
protected:
    // Here the simulation is updated before the screen frame, and afterFrame sees the result of
    // both. An ASSERT in afterFrame only leaves that callback; asking HasFatalFailure is what ends
    // the loop.
    void Play(double seconds, const std::function<void()>& afterFrame) const
    {
        for (long frame = std::lround(seconds * GetParam()); frame > 0 && !HasFatalFailure(); --frame)
        {
            LockStepManager::Instance()->Update();
            FrameLoop::Run(1.0 / GetParam());
            afterFrame();
        }
    }
};

TEST_P(FrameRates, WithoutAServerTheChefRunsSmoothlyAndLightsWhatAPressReaches)
{
    SteeredBattle battle;
    const auto expectHighlight = [&]
    {
        const MonoMoveable* const lit = battle.Own().GetSelectedStation();
        const Station* const reached = battle.Chef().GetHighLightTarget();
        // Guid 0 stands for no station, so the check also demands that the screen marks nothing
        // when the simulation reaches nothing.
        ASSERT_EQ(lit ? lit->BindGuid : 0, reached ? reached->GetGuid() : 0);
    };
    Play(4, expectHighlight);
    battle.Steer(0, 1);
    Play(1, expectHighlight);

    // Along the counter.
    battle.Steer(1, 0);
    Play(0.2, expectHighlight);
    const Station* const first = battle.Chef().GetHighLightTarget();
    float before = battle.Own().Position().x;
    Play(0.6,
         [&]
         {
             const float now = battle.Own().Position().x;
             // exchange yields the previous x and stores the new one for the next frame. At 60
             // frames a second a step of 0.067 units gives about 4; a skipped step or a double one
             // falls outside 3 to 5.
             EXPECT_NEAR((now - std::exchange(before, now)) * static_cast<float>(GetParam()), 4, 1) << "units a second";
             EXPECT_LT(battle.Lead(), 0.22f);
             expectHighlight();
         });
    EXPECT_NE(battle.Chef().GetHighLightTarget(), first);

    // A replay in fast motion.
    EngineBattle::Instance()->SetFrameSpeed(8);
    battle.Steer(-1, 0);
    Play(0.12, [&] { EXPECT_LT(battle.Lead(), 1); });
}

TEST_P(FrameRates, WithoutAServerAPassengerRestsOnTheFerry)
{
    SteeredBattle battle({.stage = Stages::School});
    const MonoMove* ferry = nullptr;
    for (const auto& [guid, view] : MonoMoveableManager::Instance()->All())
        if (const auto* const item = dynamic_cast<const MonoMove*>(view.get()); item && !ferry)
            ferry = item;
    ASSERT_TRUE(ferry);
    battle.Chef().SetPosition(ferry->LogicSelf()->Position());
    PhysicsManager::Instance()->NotifyRefreshContact();
    Play(2, [] {});

    const auto lead = [&] { return battle.Own().Position() - ferry->Position(); };
    const Vector3 start = ferry->Position(), seat = lead();
    float farthest = 0;
    Play(4,
         [&]
         {
             EXPECT_LT(Length(lead() - seat), 0.005f);
             farthest = std::max(farthest, Length(ferry->Position() - start));
         });
    // A ferry at rest would pass the check above for nothing, so it must have travelled about 3
    // units.
    EXPECT_NEAR(farthest, 3, 0.1);
}

INSTANTIATE_TEST_SUITE_P(Prediction, FrameRates, testing::Values(30, 60, 144));

TEST(Prediction, TheOwnChefRunsBeforeTheServerAnswersAndRestsWhereTheSimulationHasIt)
{
    OnlineBattle battle;
    for (const Vector2 stick : {Vector2{0, 1}, {1, -1}, {-1, 0}})
    {
        const Vector3 start = battle.Own().Position();
        const FPVector logicStart = battle.Chef().Position();
        battle.Steer(stick.x, stick.y);
        // Four frames, 67 ms. A command and its frame need at least 50 ms each, so the simulation
        // cannot have moved yet and its position must be exactly the old one.
        battle.PlayFor(2.0 / 30);
        EXPECT_GT(Dot(battle.Own().Position() - start, {stick.x, 0, stick.y}), 0.02f);
        EXPECT_TRUE(battle.Shows("Run"));
        EXPECT_EQ(battle.Chef().Position(), logicStart);

        battle.PlayFor(0.25);
        EXPECT_GT(battle.Lead(), 0.3f);
        battle.Steer(0, 0);
        battle.PlayFor(0.1);
        EXPECT_FALSE(battle.Shows("Run"));
        battle.PlayFor(1);
        EXPECT_LT(battle.Lead(), 0.001f);
    }
    // At 4 units a second a frame covers 0.067 units. The bound leaves room for about as much
    // again in correction, but not for a snap back over the whole lead.
    EXPECT_LT(battle.largestJump, 0.15f);
    EXPECT_EQ(battle.Errors(), "");
}

// The server's delays repeat from battle to battle, so both leads cover the same lag and their
// ratio is that of the speeds. A model that ran at full speed ahead of a slowed simulation would
// give a ratio above 1.
TEST(Prediction, ASlowedChefIsPredictedAtItsOwnPace)
{
    float leads[2];
    for (const bool isSlowed : {false, true})
    {
        OnlineBattle battle;
        if (isSlowed)
            battle.Chef().Data()->AddPropOpValue(CPropType::PlayerMoveSpeed, PropOPType::P, -FP::Half);
        battle.Steer(0, 1);
        battle.PlayFor(0.3);
        leads[isSlowed] = battle.Lead();
    }
    EXPECT_NEAR(leads[1] / leads[0], 0.5, 0.1);
}

TEST(Prediction, CountersStopThePredictedChef)
{
    OnlineBattle battle;
    battle.Steer(-1, 0);
    battle.PlayFor(2);
    EXPECT_TRUE(battle.Shows("Run"));
    EXPECT_LT(battle.Lead(), 0.05f);
}

// The chef and his walk are the same in both passes; only the local team changes. For team A the
// model runs on through the barrier, for team B it is held there.
TEST(Prediction, ABarrierStopsOnlyThoseWhomItKeepsOut)
{
    for (const Team local : {Team::TeamA, Team::TeamB})
    {
        OnlineBattle battle({.stage = Stages::School});
        const auto& views = MonoMoveableManager::Instance()->All();
        const auto barrier = std::ranges::find_if(views, [](const auto& entry)
                                                  { return dynamic_cast<ItemEnergy*>(entry.second->LogicSelf()); });
        TeamManager::Instance()->SetSelfTeam(local);
        // Has to follow SetSelfTeam, so that the barrier's prediction is set up again for the new
        // team.
        barrier->second->PredictionReset();

        const Vector3 inside = barrier->second->Position();
        battle.Chef().SetPosition(FPVector(inside) - FPVector(2, 0, 0));
        PhysicsManager::Instance()->NotifyRefreshContact();
        battle.PlayFor(0.2);
        battle.Steer(1, 0);
        float lead = 1;
        for (int frame = 0; frame < 60; ++frame)
        {
            battle.PlayFor(1.0 / 60);
            const float x = battle.Chef().Position().X.AsFloat();
            // Only frames in which the simulated chef is in the last unit before the centre count.
            // The lowest lead there decides: a held model is caught up with, while a free one
            // stays more than 0.3 ahead. The initial 1 is above that bound.
            if (x > inside.x - 1 && x < inside.x)
                lead = std::min(lead, battle.Own().Position().x - x);
        }
        EXPECT_EQ(lead > 0.3f, local == Team::TeamA) << lead;
    }
}

void WalkToACounter(OnlineBattle& battle)
{
    battle.Steer(-1, 0);
    battle.PlayFor(1.5);
    battle.Steer(0, 0);
    battle.PlayFor(0.5);
}

TEST(Prediction, APressShowsAtOnceAndEndsWhenTheServerConfirmsIt)
{
    OnlineBattle battle;
    WalkToACounter(battle);
    ASSERT_TRUE(battle.Own().GetSelectedStation());
    Kitchen::PutFood(*battle.Chef().GetHighLightTarget(), {Tomato});

    InputManager::Instance()->OnButtonADown();
    EXPECT_TRUE(battle.Shows("PreCatch"));
    battle.PlayFor(0.5);
    EXPECT_FALSE(battle.Shows("PreCatch"));
    EXPECT_TRUE(battle.Shows("Catch"));
    EXPECT_TRUE(battle.Own().GetTopContent());
}

TEST(Prediction, APressThatComesToNothingEndsWithinASecond)
{
    OnlineBattle battle;
    WalkToACounter(battle);
    Food& tomato = Kitchen::PutFood(*battle.Chef().GetHighLightTarget(), {Tomato});
    InputManager::Instance()->OnButtonADown();
    EXPECT_TRUE(battle.Shows("PreCatch"));

    // A mate is quicker.
    {
        // No frame has run since the press, so the tomato leaves the counter before the command
        // can reach the simulation.
        const SimulationScope step;
        tomato.PutTo(&battle.Chef(1), 0);
    }
    battle.PlayFor(1.1);
    EXPECT_FALSE(battle.Shows("PreCatch"));
    EXPECT_FALSE(battle.Shows("Catch"));
}

// The simulation ignores a turn in a dash. Where the screen kept it, the marked station was one at which no work lasts.
TEST(Prediction, AfterADashTheChefWorksAtTheMarkedStation)
{
    OnlineBattle battle;
    Player& chef = battle.Chef();
    Station& board = LocalBattle::StationOf("K1");
    Kitchen::PutFood(board, {Tomato});
    chef.SetPosition(board.Position() + FPVector(1, 0, 0));
    WalkToACounter(battle);
    battle.PlayFor(2); // until his body has settled: whoever moves is turned anyway

    {
        const SimulationScope step;
        chef.PlayerDash();
    }
    // Three frames of turning away in the middle of the dash. The 0.4 s afterwards let the command
    // reach the simulation while it still ignores turns.
    battle.Steer(0, 1);
    battle.PlayFor(0.05);
    battle.Steer(0, 0);
    battle.PlayFor(0.4);
    {
        const SimulationScope step;
        chef.PlayerStopDash();
    }
    battle.PlayFor(0.3);
    // Yaw 270 faces the board, towards -x. The screen must have dropped the turn that the
    // simulation never made.
    EXPECT_NEAR(battle.Own().Rotation().y, 270, 1);

    InputManager::Instance()->OnButtonADown();
    battle.PlayFor(0.5);
    EXPECT_EQ(chef.OperationStation(), &board);
}

TEST(Prediction, InACornerTheMarkerStaysAndAPressWorksThere)
{
    OnlineBattle battle;
    Station& board = LocalBattle::StationOf("K1");
    Kitchen::PutFood(board, {Tomato});
    battle.Steer(-1, 1);
    battle.PlayFor(2.5);
    battle.Steer(0, 0);
    battle.PlayFor(0.3);
    for (int frame = 0; frame < 240; ++frame)
    {
        battle.PlayFor(1.0 / 60);
        ASSERT_EQ(battle.Own().GetSelectedStation()->BindGuid, board.GetGuid()) << frame;
    }
    InputManager::Instance()->OnButtonADown();
    battle.PlayFor(0.5);
    EXPECT_EQ(battle.Chef().OperationStation(), &board);
}

TEST(Prediction, WhoDragsACrateFacesIt)
{
    OnlineBattle battle({.stage = Stages::School});
    const auto& stations = MoveableManager::Instance()->GetAllStation();
    const Station& crate = **std::ranges::find(stations, PlayerHandle::Push, &Station::GetPlayerHandle);
    battle.Chef().SetPosition(crate.Position() + FPVector(0, 0, 1));
    battle.Steer(0, -1);
    battle.PlayFor(0.1);
    battle.Steer(0, 0);
    battle.PlayFor(0.5);
    InputManager::Instance()->OnButtonADown();
    battle.PlayFor(0.3);
    ASSERT_EQ(battle.Chef().PushStation(), &crate);

    // Now the stick points away from the crate. Whoever walks freely would turn round and lose the
    // marker; whoever drags keeps his yaw of 180.
    battle.Steer(0, 1);
    for (int frame = 0; frame < 30; ++frame)
    {
        battle.PlayFor(1.0 / 60);
        ASSERT_NEAR(battle.Own().Rotation().y, 180, 1) << frame;
        ASSERT_EQ(battle.Own().GetSelectedStation()->BindGuid, crate.GetGuid()) << frame;
    }
    EXPECT_GT(battle.Lead(), 0.2f);
}

TEST(Prediction, WhoIsStoppedInMidRunIsShownWhereHeStands)
{
    const std::pair<const char*, void (*)(Player&)> stops[] = {
        {"stunned", [](Player& chef) { chef.AddRestrictStateType(PlayerStateType::Run); }},
        {"out of the race", [](Player& chef) { chef.SetFailed(true); }},
        {"at a round's end", [](Player& chef) { chef.SetStopPlayerUpdate(true); }}};
    for (const auto& [name, stop] : stops)
    {
        OnlineBattle battle;
        // The stick stays held to the end. The model must nevertheless give up its lead and go
        // back to where the simulated chef was stopped.
        battle.Steer(0, 1);
        battle.PlayFor(0.3);
        {
            const SimulationScope step;
            stop(battle.Chef());
            battle.Chef().ExitState(PlayerStateType::Run);
        }
        battle.PlayFor(1);
        EXPECT_LT(battle.Lead(), 0.001f) << name;
    }
}

TEST(Prediction, AStopThatGetsLostIsSentAgainOnce)
{
    for (const bool isWholeWalkLost : {false, true})
    {
        SCOPED_TRACE(isWholeWalkLost);
        OnlineBattle battle;
        battle.losesCommands = isWholeWalkLost;
        battle.Steer(-1, 0);
        battle.PlayFor(0.5);
        battle.losesCommands = true;
        battle.Steer(0, 0);
        battle.PlayFor(0.2);
        battle.losesCommands = false;
        const size_t lastBefore = battle.frames.size();
        battle.PlayFor(3);
        EXPECT_FALSE(battle.Chef().CheckInState(PlayerStateType::Run));
        EXPECT_LT(battle.Lead(), 0.05f);
        // Counts frames with a seat, which are those that carry commands. None would mean that the
        // stop was never repeated, more than one that it was repeated needlessly.
        EXPECT_EQ(std::count_if(battle.frames.begin() + lastBefore, battle.frames.end(),
                                [](const BattleFrame& frame) { return frame.SeatCount() > 0; }),
                  1);
    }
}

TEST(Prediction, WhoseStopGotLostBeforeARobotTookOverIsShownWhereItCooks)
{
    OnlineBattle battle;
    battle.Steer(1, 0);
    battle.PlayFor(0.3);
    battle.losesCommands = true;
    battle.PlayFor(0.3);
    battle.Steer(0, 0);
    battle.PlayFor(0.3);
    // Commands must get through again before the status command is sent, or that would be lost as
    // well.
    battle.losesCommands = false;
    battle.SendCommand({.type = OperateCommandType::Status, .subType = static_cast<int>(StatusCommandType::Offline)});
    const FPVector start = battle.Chef().Position();
    battle.PlayFor(1);
    bool isShownRunning = false;
    for (int frame = 0; frame < 120; ++frame)
    {
        battle.PlayFor(1.0 / 60);
        ASSERT_LT(battle.Lead(), 0.3f) << frame;
        isShownRunning |= battle.Shows("Run");
    }
    EXPECT_GT(FPVector::Distance(battle.Chef().Position(), start), 1);
    EXPECT_TRUE(isShownRunning);
}

TEST(Prediction, ClearingItLeavesTheChefWhereItIs)
{
    OnlineBattle battle;
    battle.Own().ClearPredictionData();
    battle.PlayFor(0.5);
    EXPECT_LT(battle.Lead(), 0.001f);
}

TEST(Prediction, SwitchedOffInMidRunItLeavesTheChefToTheSimulation)
{
    OnlineBattle battle;
    battle.Steer(0, 1);
    battle.PlayFor(0.2);
    EngineBattle::Instance()->SetPredictionEnable(false);
    battle.Steer(1, 0);
    battle.PlayFor(1.5);
    // No frame runs between this and the check, so the yaw of 90 comes from the time without
    // prediction.
    EngineBattle::Instance()->SetPredictionEnable(true);
    EXPECT_NEAR(battle.Own().Rotation().y, 90, 1);
}

TEST(Prediction, OverlappingChefsArePushedApartUnlessOneIsDead)
{
    OnlineBattle battle;
    MonoPlayer& own = battle.Own();
    MonoPlayer& mate = *MonoMoveableManager::Instance()->Find<MonoPlayer>(battle.Chef(1).GetGuid());
    const Transform& capsule = SceneManager::Find("MonoPhysics_" + std::to_string(own.BindGuid))->GetTransform();
    mate.SetForcePosition(battle.Chef().Position() + FPVector(FP::Half, 0, 0));

    const float x = capsule.Position().x;
    own.OnSqueeze(mate);
    EXPECT_NEAR(capsule.Position().x, x - 0.01f, 1e-4);
    mate.OnDeathHandle(DeathTriggerType::Normal, 1000, 1000, {});
    own.OnSqueeze(mate);
    // The same value as before: a second push would have led to x - 0.02.
    EXPECT_NEAR(capsule.Position().x, x - 0.01f, 1e-4);
}

TEST(Prediction, TheSameCommandsGiveTheSameHashWithoutViews)
{
    for (const int stage : {Stages::ScoreRace, Stages::LiveRace, Stages::School})
    {
        SCOPED_TRACE(stage);
        const RoomSetup setup{.stage = stage, .robots = "123"};
        std::vector<BattleFrame> frames;
        int steps = 0;
        uint64_t hash = 0;
        {
            OnlineBattle battle(setup);
            std::minstd_rand random(stage);
            const auto axis = [&] { return static_cast<float>(random() % 3) - 1; };
            for (int move = 0; move < 60; ++move)
            {
                // Drawn in a statement of its own, because the order in which two arguments are
                // evaluated is unspecified and could change the game.
                const float x = axis();
                battle.Steer(x, axis());
                battle.PlayFor(0.35);
                InputManager::Instance()->OnButtonADown();
            }
            EXPECT_EQ(battle.Errors(), "");
            frames = battle.frames;
            steps = battle.Step();
            hash = battle.Hash();
        }

        const CapturedLog log;
        SampleGame game;
        LocalBattle plain(game.Tables().MapOf(stage), OnlineBattle::Online(setup));
        for (const BattleFrame& frame : frames)
            LockStepActionManager::Instance()->AddLockStepAction(frame);
        // Some frames may have been closed but not yet simulated when the first battle ended.
        // Running only up to its step count compares both at the same moment.
        plain.Run(steps - plain.Step());
        // 60 moves of 0.35 s and the 4 s of the opening make 25 s, less the delay of the last
        // frames. The bound catches a battle that stalled early.
        EXPECT_GT(steps, Seconds(24));
        EXPECT_EQ(plain.Hash(), hash);
    }
}

} // namespace
} // namespace brigade
