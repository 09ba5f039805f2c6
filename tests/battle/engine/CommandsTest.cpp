/*
 * Checks the way of a player's command from the input through the command store into a simulation
 * step. The first tests send commands directly and look at what a step traces, the next ones feed
 * the store with steps from a server, and the last ones press buttons and move the stick. A lock
 * step mode decides whether input is stored for the next step, sent to the server, or both. Most
 * results are read either from the trace of the last step or from the list of commands that a
 * noting server received.
 */
#include "EngineSupport.h"
#include "battle/engine/InputManager.h"
#include "battle/engine/SimulationScope.h"
#include "battle/ports/BattleView.h"
#include "battle/ports/ILuaSkillManager.h"
#include "battle/ports/ISkill.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamManager.h"
#include "battle/stages/modes/StarStageMode.h"
#include "events/EventToLogic.h"

#include <limits>

namespace brigade
{
namespace
{

using Type = OperateCommandType;

// Runs one step and returns the kinds of the commands traced in it, in their order. Calling it
// moves the battle on, so a second call looks at a later step.
std::vector<TraceId> CommandsOfNextStep(LocalBattle& battle)
{
    using enum TraceId;
    battle.Run();
    return LastStepTraced({CommandStatus, CommandGm, CommandSignal, CommandOperation, CommandSkill, CommandJoystick});
}

struct ReadySkills : ILuaSkillManager, ISkill
{
    // Makes a shared pointer that refers to this object without owning it, as the owner it is
    // built from is empty. Letting go of it deletes nothing, but this object has to outlive the
    // chefs that hold the pointer.
    std::shared_ptr<ISkill> GenerateSkill(AbstractMoveable*, int) override { return {std::shared_ptr<ISkill>(), this}; }
    bool check_release_condition(bool) override { return broken ? throw std::runtime_error("script failed") : true; }

    bool broken = false;
    ScopedPlug<ILuaSkillManager> plug{*this};
};

TEST(Commands, RunInOrderAndThoseThatCannotStopNoOthers)
{
    using enum TraceId;
    ReadySkills skills;
    skills.broken = true;
    Kitchen kitchen(TwoChefs);
    kitchen.Send(1, {.type = Type::Skill});
    kitchen.Send(7, {.type = Type::Operation});
    kitchen.Send(0, {.type = Type::Status, .subType = 9});
    kitchen.Send(0, {.type = Type::Signal, .subType = 9});
    kitchen.Send(0, {.type = Type{42}});
    kitchen.Send(1, {.type = Type::Joystick});
    kitchen.Send(0, {.type = Type::Signal, .subType = 1});
    // Seven commands leave four traces. The skill is traced although its script throws, and the
    // status 9 although it does not put the chef offline. Seat 7, the signal 9 and the type 42
    // leave none, so the signal at the end is the valid one.
    EXPECT_THAT(CommandsOfNextStep(kitchen), ElementsAre(CommandSkill, CommandStatus, CommandJoystick, CommandSignal));
    EXPECT_THAT(kitchen.Errors(), HasSubstr("script failed"));
    EXPECT_THAT(kitchen.Errors(), HasSubstr("Not Found Unit 7"));
    EXPECT_FALSE(kitchen.Chef(0).Offline());

    skills.broken = false;
    // A chef who has failed gets no operation traced, while the status of the other chef in the
    // same step still takes effect.
    kitchen.Chef(1).SetFailed(true);
    kitchen.Send(1, {.type = Type::Operation});
    kitchen.Send(0, {.type = Type::Status});
    EXPECT_THAT(CommandsOfNextStep(kitchen), ElementsAre(CommandStatus));
    EXPECT_TRUE(kitchen.Chef(0).Offline());
}

TEST(Commands, AStickBeyondItsRangeCountsAsFull)
{
    // Two battles with the same input end in the same hash, so comparing hashes compares the whole
    // course of five steps.
    const auto hashAfter = [](int x, int z)
    {
        Kitchen kitchen(TwoChefs);
        kitchen.Send(0, {.type = Type::Joystick, .args = {x, z, 2}});
        kitchen.Run(5);
        return kitchen.Hash();
    };
    // The axes are limited one by one: the huge x counts as 1000 while z keeps its -500. The
    // second check proves that the hash does react to the stick, without which the first would
    // mean little.
    EXPECT_EQ(hashAfter(std::numeric_limits<int>::max(), -500), hashAfter(1000, -500));
    EXPECT_NE(hashAfter(900, -500), hashAfter(1000, -500));
}

TEST(Commands, DebugCommandsDecideTheBattle)
{
    struct Case
    {
        int seat;
        GMCommandType type;
        Team winner;
    };
    // The result depends on the team of the sender: a victory sent from seat 1 goes to TeamB, and
    // a failure from there to TeamA.
    for (const Case one : {Case{1, GMCommandType::Victory, Team::TeamB}, Case{1, GMCommandType::Failure, Team::TeamA},
                           Case{0, GMCommandType::Failure, Team::TeamB}})
    {
        Kitchen kitchen(TwoChefs);
        kitchen.Send(one.seat, {.type = Type::Gm, .subType = static_cast<int>(one.type)});
        kitchen.Run(2);
        EXPECT_TRUE(kitchen.IsOver());
        EXPECT_EQ(TeamManager::Instance()->GetScore(one.winner), 99999);
        EXPECT_EQ(TeamManager::Instance()->GetWinnerTeam(), one.winner);
    }

    // With a single chef there is no rival to award the battle to, but it has to end all the same.
    Kitchen alone("T A T");
    alone.Send(0, {.type = Type::Gm, .subType = 1});
    alone.Run(2);
    EXPECT_TRUE(alone.IsOver());
}

TEST(Commands, DebugCommandsDecideWhateverAStageIsWonBy)
{
    for (const int stage : Stages::All)
    {
        for (const auto& [type, winner] :
             {std::pair(GMCommandType::Victory, Team::TeamA), {GMCommandType::Failure, Team::TeamB}})
        {
            Kitchen kitchen(RoomSetup{.stage = stage});
            kitchen.Run(Seconds(1));
            kitchen.Send(0, {.type = Type::Gm, .subType = static_cast<int>(type)});
            kitchen.Run(2);
            EXPECT_TRUE(kitchen.IsOver()) << stage;

            // Stars are lost to nobody in particular, but a race only to a rival, if there is one.
            const bool hasWinner = TeamManager::Instance()->GetTeamController(winner) ||
                                   dynamic_cast<StarStageMode*>(LogicStageManager::Instance()->RaceMode());
            EXPECT_EQ(TeamManager::Instance()->GetWinnerTeam(), hasWinner ? winner : Team::NoTeam) << stage;
        }
    }
}

TEST(CommandStore, ReceivedStepsReplaceLocalCommandsUnlessTheServerOnlyKeepsTime)
{
    using enum TraceId;
    for (const LockStepMode mode : {LockStepMode::LocalServer, LockStepMode::LocalServerTime})
    {
        const bool kept = mode == LockStepMode::LocalServerTime;
        Kitchen kitchen(TwoChefs, {.mode = mode});
        // A step cannot run before there is input for it, and in both modes a click of one's own
        // is enough.
        EXPECT_FALSE(Store().ReadyForNextStep());
        kitchen.Click(0);
        EXPECT_TRUE(Store().ReadyForNextStep());

        // The received step is the one that runs next, so it meets the click that was stored for
        // the same step.
        BattleFrame received;
        received.step = 2;
        received.AddSeat(1);
        received.AddCommand({.type = Type::Joystick});
        Store().AddLockStepAction(received);
        EXPECT_EQ(CommandsOfNextStep(kitchen),
                  (kept ? std::vector{CommandOperation, CommandJoystick} : std::vector{CommandJoystick}));

        kitchen.Click(0);
        // This step carries no commands, and still it replaces the click in LocalServer mode. What
        // counts is that a step has come, not what is in it.
        Receive(3, 3);
        EXPECT_EQ(CommandsOfNextStep(kitchen), (kept ? std::vector{CommandOperation} : std::vector<TraceId>{}));
    }
}

TEST(CommandStore, KnowsItsGapsWhateverOrderStepsComeIn)
{
    FreshBattle battle({.mode = LockStepMode::Server});
    for (const int step : {1, 3, 2, 9, 6, -1, std::numeric_limits<int>::max()})
    {
        BattleFrame frame;
        frame.step = step;
        Store().AddLockStepAction(frame);
    }
    // Steps 1, 2, 3, 6 and 9 are taken, while -1 and the largest int are ignored. So 9 is the
    // newest step, 8 is the last one missing before it, and 3 ends the unbroken run from the
    // start.
    EXPECT_EQ(Store().StepCountServer(), 9);
    EXPECT_EQ(Store().StepCountHiatus(), 8);
    EXPECT_EQ(Store().StepCountBeginHiatus(), 3);
}

/// Answers a press of the button with another one.
struct DoubleClicker
{
    void OnCommand(Player*)
    {
        // The flag is cleared before the button is pressed again, so there is one answer and not a
        // new press for each step that follows.
        if (std::exchange(isFirst, false))
            InputManager::Instance()->OnButtonADown();
    }

    bool isFirst = true;
    Subscription subscription =
        LogicEventManager.Subscribe(EventToLogic::EVT_PLAYER_OPTION, Listen<&DoubleClicker::OnCommand>(this));
};

TEST(CommandStore, ACommandThatAStepGivesRunsInTheNext)
{
    using enum TraceId;
    Kitchen kitchen(TwoChefs);
    // The input is taken only while the engine counts as loaded.
    Engine().SetEngineLoadingReady(true);
    DoubleClicker clicker;
    kitchen.Click(0);
    // The second press comes while the first step is running. It must neither join that step nor
    // get lost, so the next step has one command and the third has none.
    for (const size_t commands : {1, 1, 0})
        EXPECT_EQ(CommandsOfNextStep(kitchen).size(), commands);
}

TEST(CommandStore, TakesNothingBeforeTheBattleBegins)
{
    // The battle is prepared but not begun, as the automatic start is switched off before the
    // initialisation.
    FreshBattle battle({.mode = LockStepMode::Server, .beforeInit = [] { Engine().SetAutoBeginBattle(false); }});
    Receive(1, 1);
    EXPECT_FALSE(Store().ReadyForNextStep());
    EXPECT_EQ(Store().StepCountServer(), 0);
}

/// A kitchen that takes input.
struct LiveKitchen : ReadySkills, NotingServer, Kitchen
{
    explicit LiveKitchen(LockStepMode mode) : Kitchen(TwoChefs, {.mode = mode})
    {
        Engine().SetEngineLoadingReady(true);
    }

    InputManager& input = *InputManager::Instance();
};

TEST(Input, EachModeStoresOrSendsWhatItShould)
{
    using enum TraceId;
    struct Case
    {
        LockStepMode mode;
        std::vector<TraceId> stored;
        std::vector<Type> sent;
    };
    for (const Case& one : std::vector<Case>{
             {LockStepMode::Observer, {}, {}},
             {LockStepMode::Local, {CommandJoystick, CommandOperation, CommandSkill, CommandSignal}, {Type::Signal}},
             {LockStepMode::LocalServerTime,
              {CommandJoystick, CommandOperation, CommandSkill, CommandSignal},
              {Type::Signal}},
             {LockStepMode::LocalServer,
              {CommandJoystick, CommandOperation, CommandSkill, CommandSignal},
              {Type::Joystick, Type::Operation, Type::Skill, Type::Signal}},
             {LockStepMode::Server, {}, {Type::Joystick, Type::Operation, Type::Skill, Type::Signal, Type::Signal}},
         })
    {
        LiveKitchen kitchen(one.mode);
        kitchen.input.SendMove({1, 0, 0});
        // Moving the stick just stores its value, and this call turns it into a command. Without
        // it no joystick command would show up in any mode.
        Store().AxesPredictionBegin();
        kitchen.input.OnButtonADown();
        kitchen.input.OnButtonBDown();
        // The ping and the tip both travel as signals. Server mode sends the two of them, whereas
        // the local modes store one signal and send one.
        kitchen.input.SendBattlePing(1, 2, 3);
        kitchen.input.SendBattleTips(4);

        // Collected before the step runs, so the list holds what the input itself sent.
        std::vector<Type> sent;
        std::ranges::transform(kitchen.commands, std::back_inserter(sent), &SingleCommand::type);
        EXPECT_EQ(sent, one.sent) << static_cast<int>(one.mode);
        EXPECT_EQ(CommandsOfNextStep(kitchen), one.stored) << static_cast<int>(one.mode);
    }
}

TEST(Input, AHeldStickRepeatsEverySecondStepAndOneCommandFollowsItsRelease)
{
    struct TurnedCamera : BattleView
    {
        Vector3 CalcuCameraSpaceVector(Vector3 v) override { return {-v.x, v.y, -v.z}; }
        ScopedPlug<BattleView> plug{*this};
    } camera;
    LiveKitchen kitchen(LockStepMode::Server);
    const auto predict = [](int steps)
    {
        for (int i = 0; i < steps; ++i)
            Store().AxesPredictionBegin();
    };

    // The stick is cut to length 1, which gives 0.707 and -0.707. The camera turns both signs, and
    // a scale of 1000 makes -707 and 707 of them.
    kitchen.input.SendMove({5, -5, 0});
    predict(4);
    // So small a value counts as a released stick. It yields one zero command at number 6, and
    // then nothing at 8 and 10.
    kitchen.input.SendMove({1e-6F, 0, 0});
    predict(6);

    std::vector<std::array<int, 3>> sent;
    std::ranges::transform(kitchen.commands, std::back_inserter(sent), &SingleCommand::args);
    EXPECT_THAT(sent, ElementsAre(ElementsAre(-707, 707, 2), ElementsAre(-707, 707, 4), ElementsAre(0, 0, 6)));
}

TEST(Input, AStickThatIsReleasedDuringAnInterruptionStopsTheChefAfterIt)
{
    LiveKitchen kitchen(LockStepMode::Server);
    kitchen.input.SendMove({1, 0, 0});
    Store().AxesPredictionBegin();
    Engine().SetEngineLoadingReady(false);
    // The stick moves and is released while the input is interrupted. If the release were lost,
    // the value from before the interruption would go on repeating and the chef would keep
    // walking.
    kitchen.input.SendMove({0, 1, 0});
    kitchen.input.SendMove({});
    Engine().SetEngineLoadingReady(true);
    for (int i = 0; i < 4; ++i)
        Store().AxesPredictionBegin();
    ASSERT_EQ(kitchen.commands.size(), 2U);
    EXPECT_THAT(kitchen.commands.back().args, ElementsAre(0, 0, 4));
}

TEST(Input, ADeadChefsStickSendsNothing)
{
    LiveKitchen kitchen(LockStepMode::Server);
    {
        // The scope covers the death alone and closes with this block, so the stick is moved
        // outside a simulation step.
        const SimulationScope step;
        kitchen.Chef().OnDeath(DeathTriggerType::Trap);
    }
    kitchen.input.SendMove({1, 0, 0});
    // Six calls would give a living chef with a held stick three commands, at 2, 4 and 6.
    for (int i = 0; i < 6; ++i)
        Store().AxesPredictionBegin();
    EXPECT_THAT(kitchen.commands, IsEmpty());
}

TEST(Input, TheButtonsRestBetweenTwoRounds)
{
    for (const LockStepMode mode : {LockStepMode::Local, LockStepMode::Server})
    {
        LiveKitchen kitchen(mode);
        for (const bool isPaused : {true, false})
        {
            kitchen.Chef().SetStopPlayerUpdate(isPaused);
            kitchen.input.OnButtonADown();
            kitchen.input.OnButtonBDown();
            // A press ends up in the next step in Local mode and at the server in Server mode, so
            // the sum fits both. The second round also shows that the presses made during the
            // pause are not delivered late, as there would then be four.
            EXPECT_EQ(CommandsOfNextStep(kitchen).size() + kitchen.commands.size(), isPaused ? 0U : 2U);
        }
    }
}

TEST(Input, TheLastStickValueEndsWithTheBattle)
{
    // The store is shared by successive battles, so the second round is the real check: its stick
    // must read zero although the first battle ended with a held one. The y of the input becomes
    // the z of the battle.
    for (int battle = 0; battle < 2; ++battle)
    {
        LiveKitchen kitchen(LockStepMode::Local);
        EXPECT_EQ(Store().Axes(), Vector3{});
        kitchen.input.SendMove({0, 1, 0});
        EXPECT_EQ(Store().Axes(), (Vector3{0, 0, 1}));
    }
}

TEST(Input, AClickNamesWhatLiesOnTheSelectedStation)
{
    struct SelectingView : BattleView
    {
        int GetSelectedStation() override { return selected; }
        int selected = 0;
        ScopedPlug<BattleView> plug{*this};
    } view;
    LiveKitchen kitchen(LockStepMode::Server);
    const auto target = [&](int selected)
    {
        view.selected = selected;
        kitchen.input.OnButtonADown();
        return kitchen.commands.back().args[0];
    };
    // With no station selected the target is 0. A station with nothing on it is named itself, and
    // otherwise the thing on top of it is named.
    EXPECT_EQ(target(0), 0);
    EXPECT_EQ(target(kitchen.At("K").GetGuid()), kitchen.At("K").GetGuid());
    EXPECT_EQ(target(kitchen.At("P").GetGuid()), kitchen.At("P").GetTopContent()->GetGuid());
}

} // namespace
} // namespace brigade
