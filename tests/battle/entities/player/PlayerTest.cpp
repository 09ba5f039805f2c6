/*
 * Checks a player on small kitchens drawn as text: birth and reset, moving, clicking on stations,
 * working, skills, and stretches without a client or commands. A test sends commands, which act
 * when the kitchen runs its steps, or calls the player directly, and then compares state, traces
 * or heard events. The fixture plugs in a skill manager before it builds the kitchen, so the tests
 * decide how the player's skill answers. The expected distances follow from speed and 30 steps a
 * second.
 */
#include "../EntityTesting.h"
#include "battle/ai/decisions/AiComponent.h"
#include "battle/ai/decisions/RobotKitchen.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/ports/ILuaSkillManager.h"
#include "battle/ports/ISkill.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

#include <map>

#include "PB_MapStationData.pb.h"

namespace brigade
{
namespace
{

// The top row has z = 5 and the left column x = 0, so A starts at (2, 0, 4) with K just north of
// him. A number after a letter counts in reading order: T2 is the table at x = 3 of the top row.
// Moving a letter upsets the coordinates written out in the tests.
constexpr std::string_view ChefPlan = R"(T t K T T T T
                                         T . A . . . T
                                         T . . . u . T
                                         T . . . . s T
                                         T B . . . . T
                                         T T T T T T T
                                         u: Table { playerHandle: 1 }
                                         s: Table { playerHandle: 2 })";

/// Stands in for a script's skill.
struct StandInSkill : ISkill
{
    bool check_release_condition(bool) override { return ready; }
    void cancel() override { ++cancellations; }
    FP _left_cd() const override { return cooldown; }
    FP _curr_charge_point_count() const override { return charges; }

    int click_down_action() override
    {
        // Runs before the release is counted. Calling an empty std::function would throw, and only
        // one test sets this hook.
        if (onRelease)
            onRelease();
        ++releases;
        return answer;
    }

    // A name that is not in the map gives no value rather than zero; the reach test counts on that
    // for a missing speed.
    std::optional<FP> _read_prop(std::string_view name) override
    {
        const auto found = numbers.find(std::string(name));
        return found == numbers.end() ? std::nullopt : std::optional(found->second);
    }

    bool ready = true;
    std::function<void()> onRelease;
    int answer = 0, releases = 0, cancellations = 0;
    FP cooldown, charges;
    std::map<std::string, FP> numbers;
};

// Hands out the same skill object whatever owner and id are asked for, so a test that holds it
// steers the chef's skill.
struct StandInSkills : ILuaSkillManager
{
    std::shared_ptr<ISkill> GenerateSkill(AbstractMoveable*, int) override { return skill; }

    std::shared_ptr<StandInSkill> skill = std::make_shared<StandInSkill>();
    ScopedPlug<ILuaSkillManager> plug{*this};
};

// Members are built in the order of declaration and destroyed in reverse. The skill manager has to
// come before the kitchen to be there for its whole life, and the reference to the chef after the
// kitchen that it points into.
class Chef : public testing::Test
{
protected:
    Chef() { chef.InitializeSkill(1); }
    void TearDown() override { EXPECT_EQ(kitchen.Errors(), ""); }

    /// Puts a tomato on the board, and the chef in front of it.
    Station& PrepareBoard()
    {
        Kitchen::PutFood(kitchen.At("K"), {Tomato});
        kitchen.StandAt("K");
        return kitchen.At("K");
    }

    StandInSkills skills;
    StandInSkill& skill = *skills.skill;
    Kitchen kitchen{ChefPlan, {.viewEvents = true}};
    Player& chef = kitchen.Chef();
};

// The angle at birth is the camera's plus half a turn: 10 + 180 = 190 for TeamA, and 90.5 + 180 =
// 270.5 for TeamB, where the fraction must survive.
TEST(ChefSetUp, HeIsBornAtHisSlotFacingHisTeamsCamera)
{
    using enum TraceId;
    const Kitchen kitchen(ChefPlan, {}, {{"map_camera", "id_key: 1001 teama_roty: 10 teamb_roty: 90.5"}});
    EXPECT_EQ(kitchen.Chef(0).Position(), FPVector(2, 0, 4));
    EXPECT_NEAR(kitchen.Chef(0).Angle().AsDouble(), 190, 0.01);
    EXPECT_EQ(kitchen.Chef(1).GetInitY(), 270 + FP::Half);
    EXPECT_EQ(kitchen.Chef(1).ToString(), fmt::format("PlayerController:{}, Team:TeamB", kitchen.Chef(1).GetGuid()));

    // Cutting from one PlayerReset up to the next leaves a single chef's entries, whose exact
    // order is fixed here.
    const std::vector<TraceId> setUp = TracesOf(*EvolutionManager::AllFrameLog().front());
    const auto first = std::ranges::find(setUp, PlayerReset);
    EXPECT_THAT(std::vector(first, std::find(first + 1, setUp.end(), PlayerReset)),
                ElementsAre(PlayerReset, MoveableReset, FixTimerReset, FixTimerReset, StateTransition,
                            EventIntPlayerStateBool, EventIntTeamId));
}

// The platform is moved after the setup, yet the point of rebirth is at (4, 0, 0) too, so it is
// worked out from the mover's present position. A key that names nothing yields the zero point.
TEST(ChefSetUp, ASlotThatIsBoundToAMoverFollowsIt)
{
    auto map = Kitchen::MapOf(R"(A B . = ~ ~
                                 =: Platform path 0,0 2,0)");
    map.mutable_players(0)->set_bindpointkey("=1");
    map.mutable_players(1)->set_bindpointkey("nowhere");
    const Kitchen kitchen(map);
    AbstractMoveable* const platform = Registry().GetMoveableByKey("=1");
    ASSERT_NE(platform, nullptr);
    platform->SetPosition({4, 0, 0});
    EXPECT_EQ(kitchen.Chef(0).RebornPosition(), FPVector(4, 0, 0));
    EXPECT_EQ(kitchen.Chef(1).RebornPosition(), FPVector::Zero);
}

// The first battle leaves a chef who is at work, has a move queued, has won and is offline. The
// inner scope ends that battle before the second one gets the same object, which must look new.
TEST(ChefSetUp, NothingOfAnEarlierBattleSticksToHim)
{
    const RoomSetup gifted{.beforeInit = [] { GameRoom::Instance()->GetPlayer()[0]->PotentialIds = {4}; }};
    const Player* recycled = nullptr;
    {
        Kitchen kitchen("K A T", gifted);
        Player& chef = kitchen.Chef();
        recycled = &chef;
        Kitchen::PutFood(kitchen.At("K"), {Tomato});
        kitchen.Use("K");
        ASSERT_TRUE(chef.CheckInState(ChefIs::Cut));
        chef.SetAxisMove(FPVector::UnitX, 500);
        chef.SetRoundWin(true);
        chef.SetOffline();
    }

    const Kitchen kitchen("K A T", gifted);
    Player& chef = kitchen.Chef();
    // Without reuse of the object the checks below would prove nothing. The old pointer is only
    // compared, not followed.
    ASSERT_EQ(&chef, recycled);
    EXPECT_TRUE(chef.CheckInState(ChefIs::Birth));
    EXPECT_FALSE(chef.CheckInState(ChefIs::Cut) || chef.OperationStation() || chef.RoundWin() || chef.Offline());
    EXPECT_EQ(chef.GetPredictionLogicData(), nullptr);
    EXPECT_THAT(chef.PotentialIds(), ElementsAre(4));
}

// The chef is loaded first with an item, a run to the south and an affliction. The reset has to
// clear his hands before the rest, then leave the states in the traced order.
TEST_F(Chef, ANewRoundFindsHimAtHisSlotWithEmptyHandsAndNoState)
{
    using enum TraceId;
    kitchen.Use("t");
    kitchen.Stick(0, -FPVector::UnitZ);
    kitchen.Run(3);
    EXPECT_THAT(EventsTracedBy([&] { chef.Rebuild2(); }),
                ElementsAre(60070, 60069, 60073, 60024, 60023, 60041, 60104, 60104));

    robots::Afflict(chef, "dizzy");
    const auto traced = TracedBy([&] { chef.RoundReset(); });
    EXPECT_EQ(traced.front(), ContainerClearContent);
    EXPECT_THAT(std::vector(std::ranges::find(traced, PlayerRoundReset), traced.end()),
                ElementsAre(PlayerRoundReset, StateMachineReset, StateLayerReset, StateLayerReset,
                            EventIntPlayerStateBool, StateLayerReset, EventIntPlayerStateBool, RunStateExit,
                            StateLayerReset));
    EXPECT_EQ(chef.Position(), FPVector(2, 0, 4));
    EXPECT_FALSE(chef.HasContent() || chef.CheckInState(ChefIs::Run, ChefIs::Serve));
    // The affliction is looked for after one more step, while place, hands and states are checked
    // right after the reset.
    kitchen.Run();
    EXPECT_FALSE(chef.Data()->HasStateInst("dizzy"));
}

// At speed 3, ten steps carry him 10 × 3 / 30 = 1, from x = 2 to 3. The stick is pushed only
// halfway, so its length does not scale the speed.
TEST_F(Chef, HeRunsOnWithoutCommandsUntilOneStopsHim)
{
    Pin(chef, CPropType::PlayerMoveSpeed, 3);
    kitchen.Stick(0, {FP::Half, 0, 0});
    kitchen.Run(10);
    EXPECT_NEAR(chef.Position().X.AsDouble(), 3, 0.02);
    EXPECT_NEAR(chef.Angle().AsDouble(), 90, 0.1);

    // A stick's entry has acted once and for all.
    Pin(chef, CPropType::PlayerMoveSpeed, 6);
    // Speed 6 would take him to x = 4, but he reaches 3.5: these steps still use the 3 that held
    // when the entry acted.
    kitchen.Run(5);
    kitchen.Stick(0, {});
    kitchen.Run(5);
    EXPECT_NEAR(chef.Position().X.AsDouble(), 3.5, 0.02);
    EXPECT_TRUE(chef.CheckInState(ChefIs::Idle));

    // A robot's acts in every step.
    chef.MoveInDirection(-FPVector::UnitX);
    // Five steps at 6 and five at 3 make 1 + 0.5, which brings him from 3.5 back to 2, so here a
    // changed speed counts at once.
    kitchen.Run(5);
    Pin(chef, CPropType::PlayerMoveSpeed, 3);
    kitchen.Run(5);
    chef.StopMove();
    kitchen.Run(5);
    EXPECT_NEAR(chef.Position().X.AsDouble(), 2, 0.03);
}

TEST_F(Chef, AStopThatIsMergedWithTheLastMoveDoesNotTurnHim)
{
    Pin(chef, CPropType::PlayerMoveSpeed, 1);
    chef.SetAxisMove(FPVector::UnitX, 1);
    kitchen.Run(2);

    // The 32nd step with a backlog merges the second entry of the last move and the first of the stop.
    for (int command = 0; command < 16; ++command)
        chef.SetAxisMove(FPVector::UnitX, 1);
    // Sixteen moves at two entries a command make 32, so the stop's first entry is the 33rd and
    // meets the 32nd in the merged step.
    chef.SetAxisMove({}, 1);
    ASSERT_TRUE(kitchen.RunUntil([&] { return chef.GetPredictionLogicData()->ExecuteExtra; }));
    // Makes sure that the merged step holds the stop; a merge of two moves would keep the angle
    // anyway.
    ASSERT_EQ(chef.GetPredictionLogicData()->AxisOriginal, FPVector::Zero);
    EXPECT_NEAR(chef.Angle().AsDouble(), 90, 0.1);
}

// No stick is used: he moves the way he faces, from z = 4 to 4 - 10 × 3 / 30 = 3. The ten steps
// after the stop must add nothing.
TEST_F(Chef, ADashGoesWhereHeFacesUntilItIsStopped)
{
    using enum TraceId;
    Pin(chef, CPropType::PlayerMoveSpeed, 3);
    EXPECT_THAT(TracedBy([&] { chef.PlayerDash(); }),
                ElementsAre(PlayerDash, StateTransition, EventIntPlayerStateBool, EventIntPlayerStateBool));
    kitchen.Run(10);
    EXPECT_THAT(TracedBy([&] { chef.PlayerStopDash(); }), ElementsAre(PlayerStopDash, EventIntPlayerStateBool));
    kitchen.Run(10);
    EXPECT_NEAR(chef.Position().Z.AsDouble(), 3, 0.02);
}

// North comes out as 360 and not as 0, which matters to code that compares angles. While he pushes
// a station its direction replaces the stick's: it lies east of (3, 0, 3), hence 90.
TEST_F(Chef, NorthIs360AndAPushedStationIsFacedWhateverTheStickSays)
{
    EXPECT_NEAR(chef.GetDegree(FPVector::UnitZ).AsDouble(), 360, 0.1);
    EXPECT_NEAR(chef.GetDegree(-FPVector::UnitX).AsDouble(), 270, 0.1);

    chef.SetPosition({3, 0, 3});
    kitchen.Use("u");
    ASSERT_EQ(chef.PushStation(), &kitchen.At("u"));
    EXPECT_EQ(chef.GetDegree(FPVector::UnitZ), FP(90));

    // The next click only lets go.
    const HeardNumbers clicks(EventToView::EVT_PLAYER_OPTION);
    EXPECT_TRUE(chef.DealClick(0));
    EXPECT_EQ(chef.PushStation(), nullptr);
    EXPECT_EQ(clicks.Count(), 1U);
}

// He stands on the given side and looks back at the station, so north of it means 180. South of it
// the angle is exactly 0, unlike the 360 that the stick gives for north.
TEST_F(Chef, HeFacesThePushedStationFromEverySide)
{
    const std::pair<FPVector, int> sides[] = {
        {FPVector::UnitZ, 180}, {-FPVector::UnitZ, 0}, {FPVector::UnitX, 270}, {-FPVector::UnitX, 90}};
    for (const auto& [side, degree] : sides)
    {
        chef.SetPosition(kitchen.At("u").Position() + side);
        kitchen.Use("u");
        ASSERT_EQ(chef.PushStation(), &kitchen.At("u"));
        EXPECT_EQ(chef.GetDegree(side), FP(degree));
        // Lets go, so that the next pass can take hold of the station anew.
        chef.DealClick(0);
    }
}

// The first click, with empty hands at an empty table, is not reported. The take, the swap, the
// handing over to the board and the click at work then bring the count to 4.
TEST_F(Chef, AClickTakesGivesWorksOrSwapsAndOnlyThenIsReported)
{
    const HeardNumbers clicks(EventToView::EVT_PLAYER_OPTION);
    const HeardNumbers pickUps(EventToLogic::EVT_PLAYER_PUTIN);
    kitchen.Use("T2");
    EXPECT_EQ(clicks.Count(), 0U);

    kitchen.Use("t");
    EXPECT_TRUE(chef.CheckInState(ChefIs::Serve));
    EXPECT_EQ(pickUps.All(), (Calls{{chef.GetGuid(), chef.GetTopContent()->GetGuid()}}));

    Kitchen::PutFood(kitchen.At("T2"), {Potato});
    kitchen.Use("T2");
    EXPECT_THAT(Kitchen::ElementsIn(chef), ElementsAre(Potato));

    // One click lays the potato on the board and starts the cutting, so Serve ends and the board
    // becomes his station.
    kitchen.Use("K");
    EXPECT_FALSE(chef.CheckInState(ChefIs::Serve));
    EXPECT_EQ(chef.OperationStation(), &kitchen.At("K"));

    // At work a click does nothing, but counts.
    kitchen.Click(0, kitchen.At("t").GetGuid());
    kitchen.Run();
    EXPECT_TRUE(chef.CheckInState(ChefIs::Cut));
    EXPECT_EQ(clicks.Count(), 4U);
}

// An id that names nothing, the other chef or food on a table too far off is passed over, and he
// takes the tomato from t, which he faces. Only the potato on the nearer table is taken by its id.
TEST_F(Chef, ATouchedObjectNamesItsStationOnlyWithinReach)
{
    const int near = Kitchen::PutFood(kitchen.At("T2"), {Potato}).GetGuid();
    const int far = Kitchen::PutFood(kitchen.At("T3"), {Cucumber}).GetGuid();
    const std::pair<int, int> cases[] = {
        {far, Tomato}, {kitchen.Chef(1).GetGuid(), Tomato}, {-5, Tomato}, {near, Potato}};
    // At x = 1.4 he is closer to t at 1 than to the board at 2. Sideways, T2 is 1.6 away and T3
    // 2.6.
    chef.SetPosition({FP::Ratio(14, 10), 0, 4});
    chef.SetAngle(0);
    for (const auto& [touched, taken] : cases)
    {
        kitchen.Click(0, touched);
        kitchen.Run();
        EXPECT_THAT(Kitchen::ElementsIn(chef), ElementsAre(taken)) << touched;
        chef.ClearContent();
    }
}

// From (2, 0, 3) he looks south onto an empty square. The click succeeds although he faces no
// station, and 60125 must not be among the events it raises.
TEST_F(Chef, FacingNothingHeSetsACarriedStationDown)
{
    kitchen.Use("s");
    ASSERT_EQ(chef.GetTopContent(), &kitchen.At("s"));
    chef.SetPosition({2, 0, 3});
    chef.SetAngle(180);
    EXPECT_THAT(EventsTracedBy([&] { EXPECT_TRUE(chef.DealClick(0)); }), testing::Not(testing::Contains(60125)));
    EXPECT_FALSE(chef.HasContent() || chef.CheckInState(ChefIs::Serve));
}

// A step lasts 1000 / 30 ms, so eight steps are about 267 ms and nine are 300: the two cases lie
// on either side of the limit.
TEST(ChefOnTheRun, AClickStartsWorkOnlyIfHeStopsWithin300Milliseconds)
{
    for (const auto& [stepsUntilStop, works] : {std::pair{8, true}, {9, false}})
    {
        Kitchen kitchen(ChefPlan);
        Kitchen::PutFood(kitchen.At("K"), {Tomato});
        kitchen.Stick(0, FPVector::UnitZ);
        kitchen.Run(2);
        kitchen.Click(0);
        kitchen.Run(stepsUntilStop);
        EXPECT_FALSE(kitchen.Chef().CheckInState(ChefIs::Cut));
        kitchen.Stick(0, {});
        kitchen.Run();
        EXPECT_EQ(kitchen.Chef().CheckInState(ChefIs::Cut), works) << stepsUntilStop;
        EXPECT_FALSE(kitchen.Chef().CheckInState(ChefIs::Run));
    }
}

// The click is remembered while he runs. The potato reaches his hands between click and stop, so
// the remembered work is dropped instead of begun.
TEST(ChefOnTheRun, WorkThatHeAskedForWithEmptyHandsNeedsThemEmpty)
{
    Kitchen kitchen(ChefPlan);
    Kitchen::PutFood(kitchen.At("K"), {Tomato});
    kitchen.Stick(0, FPVector::UnitZ);
    kitchen.Run(2);
    kitchen.Click(0);
    kitchen.Run();
    Kitchen::PutFood(kitchen.Chef(), {Potato});
    kitchen.Stick(0, {});
    kitchen.Run(2);
    EXPECT_FALSE(kitchen.Chef().CheckInState(ChefIs::Cut, ChefIs::Run));
}

// Ending the state concerns the chef's side alone: the board still counts him as its worker.
// Listeners hear a stop as well as an end.
TEST_F(Chef, WorkThatIsDoneEndsWithoutTellingTheStation)
{
    using enum TraceId;
    const HeardNumbers started(EventToLogic::EVT_PLAYER_START_WORK);
    const HeardNumbers stopped(EventToLogic::EVT_PLAYER_STOP_WORK);
    const HeardNumbers ended(EventToLogic::EVT_PLAYER_WORK_END);
    Station& board = PrepareBoard();
    EXPECT_TRUE(board.TryBeginWork(&chef, true));
    // He is already at work, so this start must have no effect, and only the one at the board is
    // heard.
    chef.WorkStart(&kitchen.At("T"), ChefIs::Wash);
    EXPECT_EQ(started.All(), (Calls{{chef.GetGuid(), 5}}));

    EXPECT_THAT(TracedBy([&] { chef.StopWorkState(ChefIs::Cut, PlayerStateData::EndWork); }),
                ElementsAre(PlayerWorkEnd, EventIntPlayerStateBool, StateDataRelease));
    EXPECT_TRUE(board.HasWorkingPlayer(&chef));
    EXPECT_EQ(stopped.Count(), 1U);
    EXPECT_EQ(ended.Count(), 1U);
}

// Either way the board must lose its worker too. Running off does that within the call, while
// turning away is noticed in the next step.
TEST_F(Chef, RunningOffOrTurningAwayStopsTheWork)
{
    using enum TraceId;
    Station& board = PrepareBoard();
    board.TryBeginWork(&chef, true);

    // The board sends him away in its turn, with data that no state takes any more.
    EXPECT_THAT(TracedBy([&] { chef.Transition2State(ChefIs::Run); }),
                ElementsAre(StateTransition, StateDataRelease, PlayerWorkStop, EventIntPlayerStateBool,
                            EventIntPlayerStateBool));
    EXPECT_FALSE(board.HasWorkingPlayer(&chef) || chef.CheckInState(ChefIs::Cut));

    board.TryBeginWork(&chef, true);
    kitchen.Run();
    EXPECT_EQ(chef.OperationStation(), &board);
    chef.SetAngle(180);
    kitchen.Run();
    EXPECT_FALSE(board.HasWorkingPlayer(&chef) || chef.OperationStation());
}

// In each corner a board and a source of tomatoes border on his square, and a diagonal stick
// favours neither. The cutting must last to its end despite the tie, whether he clicks after
// stopping or while still running. A whole tomato in his hands would mean that he had turned to
// the wrong one.
TEST(ChefInACorner, CutsOnThoughHeFacesTwoStationsAlikeAndThenTakesTheSlices)
{
    struct Corner
    {
        std::string_view board;
        int x, z;
    };
    for (const auto& [board, x, z] : {Corner{"K1", 1, 1}, {"K2", -1, 1}, {"K3", 1, -1}, {"K4", -1, -1}})
    {
        for (const bool isHurried : {false, true})
        {
            SCOPED_TRACE(std::string(board) + (isHurried ? ", on the run" : ""));
            Kitchen kitchen(R"(T t K T
                               K . . t
                               t . A K
                               T K t T)");
            Player& chef = kitchen.Chef();
            Kitchen::PutFood(chef, {Tomato});
            // He comes along one of the walls, so his body settles for longer.
            chef.SetPosition({(x > 0 ? 1 : 2) - x * FP::Ratio(1, 10), 0, (z > 0 ? 1 : 2) - z * FP::Ratio(3, 10)});

            // What a client sends for two keys. LocalBattle::Stick rounds otherwise, and then he faces one station
            // more.
            const auto steer = [&](int stickX, int stickZ)
            {
                kitchen.Send(0, {.type = OperateCommandType::Joystick, .args = {stickX, stickZ, kitchen.Step()}});
                kitchen.Run(2);
            };
            const auto click = [&] { kitchen.Click(0, kitchen.At(board).GetGuid()); };
            for (int command = 0; command < (isHurried ? 5 : 10); ++command)
                steer(x * 707, z * 707);
            if (isHurried)
            {
                // Only two steps pass between this click and the stop, well within the 300 ms for
                // a click on the run.
                click();
                steer(x * 707, z * 707);
            }
            steer(0, 0);
            if (!isHurried)
                click();
            kitchen.Run(Seconds(5));
            kitchen.Click(0);
            kitchen.Run();
            EXPECT_THAT(Kitchen::ElementsIn(chef), ElementsAre(SlicedTomato));
        }
    }
}

// A chop is worth 5, or 5 × 3 = 15 when critical. At a chance of 1/4 the draw 249 is critical and
// 250 is not. The draw is made even when the chance is 1.
TEST_F(Chef, AChopIsCriticalWhenItsDrawLiesBelowTheChance)
{
    using enum TraceId;
    Pin(chef, CPropType::ChopValue, 5);
    Pin(chef, CPropType::PlayerChopCritPower, 3);
    Pin(chef, CPropType::PlayerChopCrit, 1);
    EXPECT_THAT(TracedBy([&] { chef.CalculateChopValue(); }), ElementsAre(PlayerChop, RandomRange, EventInt));

    // Often enough to meet the draw 250 itself.
    Pin(chef, CPropType::PlayerChopCrit, FP::Ratio(1, 4));
    bool metLimit = false;
    // Ends as soon as 250 has come up. If it never does, the check after the loop fails, since the
    // limit would be untested.
    for (int chop = 0; chop < 20000 && !metLimit; ++chop)
    {
        FP value;
        const int64_t draw = ArgumentsTracedBy([&] { value = chef.CalculateChopValue(); }).at(1);
        ASSERT_EQ(value, FP(draw < 250 ? 15 : 5)) << draw;
        metLimit = draw == 250;
    }
    EXPECT_TRUE(metLimit);
}

// A release is refused while the skill is not ready, while an earlier release lasts, and after
// death. So just two releases reach the skill, and one of them is cancelled.
TEST_F(Chef, HisSkillIsReleasedOnceUntilItEndsAndNeverWhileHeIsDead)
{
    using enum TraceId;
    skill.ready = false;
    EXPECT_FALSE(chef.ReleaseSkill(0));
    skill.ready = true;
    // Checked from within the skill's action: the state has to be entered before the action runs.
    skill.onRelease = [&] { EXPECT_TRUE(chef.CheckInState(ChefIs::Skill)); };
    EXPECT_TRUE(chef.ReleaseSkill(0));
    EXPECT_FALSE(chef.ReleaseSkill(0));
    EXPECT_TRUE(chef.CheckInState(ChefIs::Skill));

    const HeardNumbers ended(EventToLogic::EVT_SKILL_END);
    EXPECT_THAT(TracedBy([&] { chef.OnSkillReleaseEnd(); }), ElementsAre(PlayerSkillReleaseEnd));
    EXPECT_EQ(ended.Count(), 1U);
    EXPECT_TRUE(chef.ReleaseSkill(0));
    chef.CancelSkill();
    EXPECT_FALSE(chef.CheckInState(ChefIs::Skill));

    chef.OnDeath(DeathTriggerType::Trap);
    EXPECT_FALSE(chef.ReleaseSkill(0));
    EXPECT_EQ(skill.releases, 2);
    EXPECT_EQ(skill.cancellations, 1);
}

// The move makes entries for the frames 499 and 500. With the answer 0 the next step carries out
// 499. With 1 that entry is void, because it lies before the release at 500, and the step goes
// straight to 500.
TEST_F(Chef, ASkillMayVoidTheStickEntriesBeforeItsFrame)
{
    for (const auto& [answer, frame] : {std::pair{0, 499}, {1, 500}})
    {
        skill.answer = answer;
        chef.SetAxisMove(FPVector::UnitX, 499);
        chef.ReleaseSkill(500);
        kitchen.Run();
        EXPECT_EQ(chef.GetPredictionLogicData()->ClientFrame, frame);
        kitchen.Run();
        chef.OnSkillReleaseEnd();
    }
}

// Without charges and cooldown, type 0 counts as cooling down and type 1 does not. One charge is
// enough to clear type 0, while a running cooldown holds for both types even with a charge.
TEST(ChefSkill, OnlyOneWithChargesCoolsDownForWantOfThem)
{
    for (const int type : {0, 1})
    {
        const StandInSkills skills;
        const Kitchen kitchen("T A T", {},
                              {{"skill", fmt::format("skill_id_key: 77 skill_cd_type: {}", type)},
                               {"hero_prop", "Id_key: 1 SkillId: 77"}});
        const Player& chef = kitchen.Chef();
        EXPECT_EQ(chef.GetSkillIdKey(), 77);
        EXPECT_EQ(chef.IsSkillInCD(), type == 0);
        skills.skill->charges = 1;
        EXPECT_FALSE(chef.IsSkillInCD());
        skills.skill->cooldown = 1;
        EXPECT_TRUE(chef.IsSkillInCD());
    }
}

// The reach is speed times duration, 3 × 2 = 6, and zero while the speed is missing. Reads between
// steps are not kept, so the 4 still counts. The read inside the step gives 4 × 2 = 8, which stays
// although the speed is 5 by then.
TEST_F(Chef, TheSkillsReachIsKeptOnceTheStepHasReadIt)
{
    skill.numbers = {{"_missiles._extra_prop.duration", 2}, {"_max_level", 3 + FP::Half}};
    EXPECT_EQ(chef.GetSkillLength(), FP::Zero);
    EXPECT_EQ(chef.GetSkillMaxLevel(), 3);

    FP& speed = skill.numbers["_missiles._extra_prop.speed"] = 3;
    EXPECT_EQ(chef.GetSkillLength(), FP(6));
    speed = 4;
    // The timer puts the read inside a step, which is what makes the value stick.
    chef.AddTimer(1, [&] { chef.GetSkillLength(); });
    kitchen.Run();
    speed = 5;
    EXPECT_EQ(chef.GetSkillLength(), FP(8));
}

// The type of the third argument picks the overload and thereby the traced code. The float version
// cuts toward zero, from -2.7 to -2, and the int version leaves its number out of the trace.
TEST_F(Chef, WhatScriptsAskOfHisModelIsTraced)
{
    using enum TraceId;
    const int guid = chef.GetGuid();
    EXPECT_THAT(ArgumentsTracedBy([&] { chef.PlayAnimator("a", 3, 2); }), ElementsAre(60502, guid, 3));
    EXPECT_THAT(ArgumentsTracedBy([&] { chef.PlayAnimator("a", 4, -2.7F); }), ElementsAre(60501, guid, 4, -2));
    EXPECT_THAT(ArgumentsTracedBy([&] { chef.PlayAnimator("a", 3, true); }), ElementsAre(60500, guid, 3, 1));

    const auto useHands = [&]
    {
        chef.HideHandObj();
        chef.EndSkill();
        chef.ShowHandObj();
    };
    EXPECT_THAT(TracedBy(useHands), IsEmpty());
    kitchen.Use("t");
    EXPECT_THAT(TracedBy(useHands),
                ElementsAre(EventIntBoolBool, PlayerHideHand, EventIntPlayerStateBool, PlayerEndSkill, EventIntBool,
                            EventIntBoolBool, PlayerShowHand, StateTransition, EventIntPlayerStateBool));
}

TEST_F(Chef, WhileHisMemberIsOfflineARobotPlaysAndALongAbsenceIsAnEscape)
{
    const auto beAway = [&](int milliseconds)
    {
        EXPECT_THAT(EventsTracedBy([&] { chef.SetOffline(); }), ElementsAre(60051));
        EXPECT_THAT(TracedBy([&] { chef.SetOffline(); }), IsEmpty());
        EXPECT_TRUE(chef.AIComponent()->AiTrusteeship());
        chef.Update(milliseconds);
        chef.SetOnline();
        EXPECT_THAT(TracedBy([&] { chef.SetOnline(); }), IsEmpty());
        EXPECT_FALSE(chef.AIComponent()->AiTrusteeship());
    };
    beAway(59900);
    beAway(60000);
    EXPECT_EQ(TheRecorder().GetAITrusteeshipTime(chef.PlayerId()), 119);
    EXPECT_THAT(TheRecorder().GetPlayerOffLine(chef.PlayerId()), ElementsAre(60));
}

// Even a stick command with a zero axis ends a stretch. The time splits into 29.9 and 30 seconds:
// both enter the sum of 59, but only the second is a hang-up.
TEST_F(Chef, EveryStretchWithoutCommandsIsReportedAndALongOneIsAHangUp)
{
    chef.Update(29900);
    kitchen.Stick(0, {});
    kitchen.Run();
    chef.Update(30000);
    // No command ends the second stretch, so the monitors are stopped before the times are read.
    Registry().StopAllMonitor();
    EXPECT_EQ(TheRecorder().GetNoOperationTime(chef.PlayerId()), 59);
    EXPECT_THAT(TheRecorder().GetPlayerHangUp(chef.PlayerId()), ElementsAre(30));
}

} // namespace
} // namespace brigade
