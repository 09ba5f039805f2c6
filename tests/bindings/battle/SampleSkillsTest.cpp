/*
 * Plays whole battles with the sample's skill scripts and checks what casts do to positions,
 * speeds, states, work and the battle's hash. A test that casts by hand builds a battle whose
 * setup hands out the skills, waits until the engine's period is Running, sends operations for a
 * seat and steps the battle before it looks. Lua globals outlive the chunk that sets them, so a
 * board found in one chunk can be asked about in the next. The OneHash tests play one setup both
 * undisturbed and disturbed, so anything that leaks from the disturbance into the simulation shows
 * as another hash.
 */
#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/player/Player.h"
#include "battle/properties/PropertyData.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "bindings/battle/ScriptedGame.h"
#include "config/DataManager.h"

#include "battleinfo.pb.h"
#include "chef.pb.h"

#include <algorithm>
#include <cstdlib>
#include <iostream>

namespace brigade
{
namespace
{

/// Gives each seat in turn the skill of a kind.
void GiveSkills(std::initializer_list<std::string_view> kinds)
{
    GameRoom::Members& members = GameRoom::Instance()->GetPlayer();
    const auto skills = DataManager::Instance()->GetIntALL<RES::PB_Skill>();
    // Stops at the shorter of the two: a list of one kind changes seat 0 and leaves the others
    // with the skills that they had.
    for (size_t seat = 0; seat < std::min(members.size(), kinds.size()); ++seat)
    {
        // Each kind must have a row in the skill table, since the result of the search is
        // dereferenced at once.
        const RES::PB_Skill& skill = *std::ranges::find(skills, kinds.begin()[seat], &RES::PB_Skill::skill);
        // A copy is changed and put in the old one's place, so whoever else still holds the old
        // hero data sees no change.
        const auto hero = std::make_shared<RES::PB_HeroProp>(*members[seat]->HeroData);
        hero->set_skillid(skill.skill_id_key());
        members[seat]->HeroData = hero;
        // The id in the hero data and this row are set together, so that both name the same skill.
        members[seat]->PbSkill = {DataManager::Instance()->OwnerOf(skill), &skill};
    }
}

FP SpeedOf(const Player& chef)
{
    return chef.Data()->GetPropertyValue(CPropType::PlayerMoveSpeed);
}

// Helpers for casting by hand. The order is Battle with a setup from Heroes, then Start, then Cast
// or other operations. Seats 0 and 1 play on one side, 2 and 3 on the other, so the skills given
// here put a dash and a cheer against a throw and a dash.
class SampleSkills : public ScriptedGame
{
protected:
    /// Seats 0 to 3 dash, cheer, throw and dash.
    static RoomSetup Heroes(RoomSetup setup = {})
    {
        // Replaces a beforeInit that the given setup already has; its other fields are kept.
        setup.beforeInit = [] { GiveSkills({"dash", "fever", "jelly", "dash"}); };
        return setup;
    }

    // A failed ASSERT_TRUE leaves only this function, which must return void for it. The failure
    // is recorded, but the calling test goes on.
    static void Start(LocalBattle& battle)
    {
        ASSERT_TRUE(
            battle.RunUntil([] { return EngineBattle::Instance()->GetEnginePeriod() == EnginePeriod::Running; }));
    }

    // Stamps the operation with the current step and then runs the battle, so that checks right
    // after this call already see the cast at work. A test that needs to choose the gap itself
    // sends the operation without this helper.
    static void Cast(LocalBattle& battle, int seat)
    {
        battle.Send(seat, {.type = OperateCommandType::Skill, .args = {battle.Step()}});
        battle.Run();
    }

    /// Puts a chef before a raw tomato on a board of his kitchen.
    Player& StandAtBoard(LocalBattle& battle, int seat)
    {
        const bool isLeft = seat < 2;
        // The board stays in a Lua global, which the tests ask later whether its tomato is still
        // raw. A second call would replace it.
        LuaInStep(std::string("board = MoveableManager.Instance:GetStationByKey('") + (isLeft ? "K1" : "K2") + R"(')
            FoodFactory.Get(10, ContainerType.Table, board.Team):PutTo(board, 0))");
        Player& chef = battle.Chef(seat);
        // He stands one unit beside the board and is turned towards it. At 90 a chef faces along
        // positive X, as the dash test shows, so on the left he stands at X + 1 and looks back
        // with 270, and on the right at X - 1 with 90.
        chef.SetPosition(LuaInStep<FPVector>("return board.Position") + FPVector(isLeft ? 1 : -1, 0, 0));
        chef.SetAngle(isLeft ? 270 : 90);
        return chef;
    }
};

// The first dash takes him from X = 1 to about 3.6, with 0.3 of tolerance, and must leave no trace
// in his speed or states. The second cast comes during the cooldown and must have no effect at
// all, not even a late one.
TEST_F(SampleSkills, ADashCarriesTheChefForwardAndCoolsDown)
{
    LocalBattle battle = Battle(Heroes());
    Start(battle);
    Player& chef = battle.Chef(0);
    const FP speed = SpeedOf(chef);
    chef.SetPosition({1, 0, 2});
    chef.SetAngle(90);
    // With full hands he is in the Serve state, which the dash has to hand back when it ends.
    LuaInStep("FoodFactory.Get(10, ContainerType.Table, Team.TeamA):PutTo(Chef(0), 0)");

    Cast(battle, 0);
    battle.Run(Seconds(1));
    EXPECT_TRUE(chef.CheckInState(PlayerStateType::Serve)) << "he still carries the tomato";
    const FP reached = chef.Position().X;
    EXPECT_NEAR(reached.AsFloat(), 3.6, 0.3);
    EXPECT_EQ(SpeedOf(chef), speed);
    EXPECT_FALSE(chef.CheckInState(PlayerStateType::Dash, PlayerStateType::Skill));

    // Four seconds cover the rest of the cooldown as well, so a cast that was merely put off would
    // show as another X.
    Cast(battle, 0);
    battle.Run(Seconds(4));
    EXPECT_EQ(chef.Position().X, reached);
    EXPECT_FALSE(chef.IsSkillInCD());
}

TEST_F(SampleSkills, JellySlowsTheNearestRivalAndFeverOnlyTheOwnTeam)
{
    LocalBattle battle = Battle(Heroes());
    Start(battle);
    // One chef's speed serves as the base for both, so the comparisons with seat 1 need the two
    // heroes to be equally fast before any skill.
    const FP speed = SpeedOf(battle.Chef(0));
    // Lists seat and state id in the order of the seats. One sticky state on seat 1 gives "1sticky
    // ", and an empty text means that nobody has any state.
    const auto states = [&]
    {
        return Lua<std::string>(R"(
            local text = ""
            for seat = 0, 3 do
                for _, state in ipairs(Chef(seat).Data.States) do text = text .. seat .. state._state_id .. " " end
            end
            return text)");
    };

    // Seat 2 throws and only seat 1 is hit: seat 0 is a rival too, but stays free of the state.
    // The jelly halves the speed, and the thrower can already move again.
    Cast(battle, 2);
    battle.Run(Seconds(1.2));
    EXPECT_EQ(states(), "1sticky ");
    EXPECT_EQ(SpeedOf(battle.Chef(1)), speed / 2);
    EXPECT_TRUE(battle.Chef(2).CheckCanMove());
    // The jelly has to wear off before the cheer, or its state would turn up in the next list. The
    // hit is still counted once after all this time.
    battle.Run(Seconds(7));
    EXPECT_EQ(GameInfoRecorder::Instance()->GetPlayerSkillHit(battle.Chef(2).PlayerId()), 1);

    Cast(battle, 1);
    battle.Run(Seconds(1));
    // The cheer reaches the caster, seat 1, as well as his mate, and neither of the rivals.
    EXPECT_EQ(states(), "0fever 1fever ");
    EXPECT_EQ(battle.Chef(0).Data()->GetPropertyValue(CPropType::ChopValue), 2);
    battle.Run(Seconds(7));
    EXPECT_EQ(states(), "");
    EXPECT_EQ(SpeedOf(battle.Chef(1)), speed);
}

// Breaks off a dash (seat 0) and a throw (seat 2) by death, by cancelling and by a slip, which
// makes six battles. Whatever the cast had taken, such as speed, movement or readiness, must come
// back without the cast's regular end.
TEST_F(SampleSkills, ACastThatIsBrokenOffGivesEverythingBack)
{
    // These are ends of chunks: each relies on the local chef that is put in front of it before it
    // runs.
    const char* const accidents[] = {"chef:OnDeath(DeathTriggerType.Water)", "chef:CancelSkill()",
                                     "require('@Lua.skills.state').Apply('slip', chef.Data)"};
    for (const std::string accident : accidents)
    {
        for (const int seat : {0, 2})
        {
            SCOPED_TRACE(accident + std::to_string(seat));
            LocalBattle battle = Battle(Heroes());
            Start(battle);
            Player& chef = battle.Chef(seat);
            const FP speed = SpeedOf(chef);
            Cast(battle, seat);
            // Comes straight after the cast, so that it strikes while the dash or the throw is
            // still under way.
            LuaInStep("local chef = Chef(" + std::to_string(seat) + ")\n" + accident);
            battle.Run(Seconds(0.5));
            // A throw that was broken off must not let its missile go half a second later.
            EXPECT_TRUE(Lua<bool>("return #Arena.missiles == 0"));
            // Twenty seconds leave time for the accident itself to pass and for the cooldown,
            // until he may cast again.
            EXPECT_TRUE(battle.RunUntil([&] { return chef.CheckReleaseCondition(false); }, Seconds(20)));
            EXPECT_TRUE(chef.CheckCanMove());
            EXPECT_EQ(SpeedOf(chef), speed);
        }
    }
}

TEST_F(SampleSkills, ChoppingGoesOnAfterTheCast)
{
    // With 0.0 no step lies between the click and the cast, so the work has hardly been asked for;
    // with 0.5 the cast interrupts chopping that is under way. Both have to be resumed.
    for (const double secondsOfWork : {0.0, 0.5})
    {
        for (const int seat : {0, 1, 2})
        {
            SCOPED_TRACE(testing::Message() << "seat " << seat << ", after " << secondsOfWork);
            LocalBattle battle = Battle(Heroes());
            Start(battle);
            const Player& chef = StandAtBoard(battle, seat);
            battle.Click(seat);
            battle.Run(Seconds(secondsOfWork));
            Cast(battle, seat);
            // The cast takes him out of the work. Nobody clicks again after this, so the tomato
            // can only get chopped if the work resumes by itself.
            EXPECT_FALSE(chef.CheckInState(PlayerStateType::Cut));
            EXPECT_TRUE(
                battle.RunUntil([&] { return !LuaInStep<bool>("return board:GetTopContent():IsSourceFood()"); }));
        }
    }
}

TEST_F(SampleSkills, ADashIntoTheCornerDoesNotEndTheWorkThere)
{
    LocalBattle battle = Battle(Heroes());
    Start(battle);
    Player& chef = StandAtBoard(battle, 0);
    // He is moved 0.3 along Z and turned to 315, halfway between 270, which faces the board, and a
    // full turn. The dash therefore runs into the board at a slant and not head-on.
    chef.SetPosition(chef.Position() - FPVector(0, 0, FP::Ratio(3, 10)));
    chef.SetAngle(315);
    // Names the board by its guid, as he no longer faces it squarely.
    battle.Click(0, LuaInStep<int>("return board:GetGuid()"));
    battle.Run(Seconds(0.5));
    // Without this the test could pass on work that began only after the dash.
    ASSERT_TRUE(chef.CheckInState(PlayerStateType::Cut));
    Cast(battle, 0);
    EXPECT_TRUE(battle.RunUntil([&] { return !LuaInStep<bool>("return board:GetTopContent():IsSourceFood()"); }));
}

// The stick is pushed towards the board before the throw and never let go. That old push must not
// count as walking away from work that a later click begins.
TEST_F(SampleSkills, AMoveFromBeforeAThrowDoesNotEndTheWorkBegunSince)
{
    LocalBattle battle = Battle(Heroes());
    Start(battle);
    const Player& chef = StandAtBoard(battle, 2);
    battle.Stick(2, FPVector::UnitX);
    Cast(battle, 2);
    // Three steps put the click clearly after the cast, while the stick's direction is still the
    // one from before.
    battle.Run(3);
    battle.Click(2);
    battle.Run(Seconds(0.5));
    EXPECT_TRUE(chef.CheckInState(PlayerStateType::Cut));
}

TEST_F(SampleSkills, WhoHoldsTheStickThroughADashAndAPressWorksWhenHeLetsGo)
{
    LocalBattle battle = Battle(Heroes());
    Start(battle);
    const Player& chef = StandAtBoard(battle, 0);
    // Two steps follow each push, so that every direction is taken up before the next operation is
    // sent.
    const auto steer = [&](FPVector direction)
    {
        battle.Stick(0, direction);
        battle.Run(2);
    };
    // He pushes into the board before the dash, during it, and both before and after the press.
    // The work may wait while he pushes, but the press must not be forgotten: half a second after
    // he lets go he has to be chopping.
    steer(-FPVector::UnitX);
    Cast(battle, 0);
    steer(-FPVector::UnitX);
    battle.Click(0);
    steer(-FPVector::UnitX);
    steer(-FPVector::UnitX);
    steer(FPVector::Zero);
    battle.Run(Seconds(0.5));
    EXPECT_TRUE(chef.CheckInState(PlayerStateType::Cut));
}

// The counterpart to resuming: a chef who stands ready at a raw tomato but never clicked must not
// start chopping because his cast is over.
TEST_F(SampleSkills, ACastBeginsNoWorkThatItHasNotEnded)
{
    LocalBattle battle = Battle(Heroes());
    Start(battle);
    const Player& chef = StandAtBoard(battle, 1);
    Cast(battle, 1);
    battle.Run(Seconds(1));
    EXPECT_FALSE(chef.CheckInState(PlayerStateType::Cut));
}

TEST_F(SampleSkills, WhoBeginsToWorkDuringACastStillCastsOnce)
{
    // The gap is the number of steps from the cast to the click: in the same step, shortly after
    // it, and later in the cast. With three seats this makes nine battles.
    for (const int gap : {0, 3, 8})
    {
        for (const int seat : {0, 1, 2})
        {
            SCOPED_TRACE(testing::Message() << "seat " << seat << ", gap " << gap);
            LocalBattle battle = Battle(Heroes());
            Start(battle);
            const Player& chef = StandAtBoard(battle, seat);
            // Sent without Cast, which would run the battle once more and make a gap of 0
            // impossible.
            battle.Send(seat, {.type = OperateCommandType::Skill, .args = {battle.Step()}});
            battle.Run(gap);
            battle.Click(seat);
            battle.Run(Seconds(0.5));
            EXPECT_TRUE(chef.CheckInState(PlayerStateType::Cut));
            // A dash has no wind-up, and would end the work.
            if (seat != 0)
            {
                // The click may neither swallow the release nor cause a second one, so the count
                // is exactly 1.
                EXPECT_EQ(Lua<int>("return Chef(" + std::to_string(seat) + ").TalentSkill.releases"), 1);
            }
        }
    }
}

TEST_F(SampleSkills, WhoeverPlaysForAnAbsentPlayerThrowsAtNobody)
{
    // The list has one kind, so only seat 0 gets the jelly.
    LocalBattle battle = Battle({.stage = Stages::Endless, .beforeInit = [] { GiveSkills({"jelly"}); }});
    Start(battle);
    // Shows that he could cast from the start. Otherwise a count of zero at the end might only
    // mean that the skill was not ready.
    EXPECT_TRUE(battle.Chef().CheckReleaseCondition(true));
    // From here on the player counts as offline, and for thirty seconds whoever steers his chef
    // must not use the skill.
    battle.Send(0, {.type = OperateCommandType::Status, .subType = static_cast<int>(StatusCommandType::Offline)});
    battle.Run(Seconds(30));
    EXPECT_EQ(GameInfoRecorder::Instance()->GetUseSkillCount(battle.Chef().PlayerId()), 0);
}

TEST_F(SampleSkills, TheRandomEventDropsThingsThatActOnce)
{
    LocalBattle battle = Battle({.randomEvents = true});
    const FP speed = SpeedOf(battle.Chef(0));
    // The event brings two missiles, which are awaited because their step is not fixed here.
    ASSERT_TRUE(battle.RunUntil([&] { return Lua<bool>("return #Skill_Manager:AllMissile() == 2"); }));
    battle.Run(Seconds(1));
    // Chef 0 is put onto the first of them, and a banana peel is dropped where chef 1 stands.
    LuaInStep(R"(
        Chef(0).Position = Arena.missiles[1].position
        Skill_Manager:GenerateRandomEventMissile("banana_peel", Chef(1).Position, FPVector.Down, Chef(1).Position))");
    battle.Run(Seconds(1));
    EXPECT_GT(SpeedOf(battle.Chef(0)), speed);
    EXPECT_FALSE(battle.Chef(1).CheckCanMove());
    // Two from the event and the peel make three; the two that met a chef are used up, which
    // leaves one. A thing that acted twice or stayed behind would change this count.
    EXPECT_EQ(Lua<int>("return #Arena.missiles"), 1);
    battle.Run(Seconds(15));
    EXPECT_TRUE(battle.Chef(1).CheckCanMove());
    // The untouched missile goes by itself, and the states of both chefs end, so nothing of the
    // event outlasts these fifteen seconds.
    EXPECT_EQ(Lua<int>("return #Arena.missiles + #Arena.states"), 0);
}

TEST_F(SampleSkills, TheNinjaCatSlicesWhatLiesNearAndHidesAgain)
{
    LocalBattle battle = Battle({.stage = Stages::Pve});
    // Lays one tomato at (0, 1) and one at (6, 0), keeps both and the first Npc in globals, and
    // then starts the battle by hand.
    LuaInStep(R"(
        local function Lay(x, z)
            local tomato = FoodFactory.Get(10, ContainerType.Table, Team.TeamA)
            tomato:PutTo(LatticeManager.Instance:GetStationAtPoint(FPVector(x, 0, z)), 0)
            return tomato
        end
        near, far, cat = Lay(0, 1), Lay(6, 0), MoveableManager.Instance:GetAllContainers(ContainerType.Npc)[1]
        LogicStageManager.Instance.RaceMode:StartBattle())");
    EXPECT_TRUE(battle.RunUntil([&] { return !Lua<bool>("return near:IsSourceFood()"); }));
    battle.Run(Seconds(3));
    // By now the near tomato has been sliced. The far one must still be whole, and a Y below zero
    // means that the cat is back under the floor.
    Lua("assert(far:IsSourceFood() and cat.Position.Y < FP.Zero)");
}

TEST_F(SampleSkills, RobotsCastEachOfThemAndStillServe)
{
    LocalBattle battle = Battle(Heroes(ShownBattle::ByRobots(Stages::ScoreRace)));
    battle.Run(Seconds(170)); // nearly to the end: who seldom has far to go seldom dashes
    const GameInfoRecorder& recorder = *GameInfoRecorder::Instance();
    // Every seat must have cast at least once and both teams must have scored, so robots neither
    // ignore their skills nor neglect the dishes for them.
    for (int seat = 0; seat < 4; ++seat)
        EXPECT_GT(recorder.GetUseSkillCount(battle.Chef(seat).PlayerId()), 0) << seat;
    Lua("assert(TeamManager.Instance:GetScore(Team.TeamA) > 0 and TeamManager.Instance:GetScore(Team.TeamB) > 0)");
}

// Compares hashes of battles that must run alike. A setup here differs at most in stage, mode and
// watched seat, and the watched seat must not influence the outcome.
class OneHash : public SampleSkills
{
protected:
    static constexpr int Steps = Seconds(60);

    static RoomSetup Setup(int ownSeat = 0, int stage = Stages::ScoreRace)
    {
        RoomSetup setup = Heroes(ShownBattle::ByRobots(stage));
        setup.ownSeat = ownSeat;
        setup.mode = LockStepMode::Replay;
        return setup;
    }

    // The battle lives only inside this call, so the next one starts anew in the same process,
    // with whatever the last one left behind in shared objects.
    uint64_t HashOf(const RoomSetup& setup, int steps = Steps)
    {
        LocalBattle battle = Battle(setup);
        battle.Run(steps);
        return battle.Hash();
    }
};

TEST_F(OneHash, InAnotherProcessAndAfterAnotherBattle)
{
    // The other process runs this test anew, and must play nothing first.
    constexpr const char* IsChild = "BRIGADE_FIRST_BATTLE";
    std::string expected;
    // The threadsafe style starts the program again and runs this test from its top. The variable
    // lets the child skip these battles, so that the one it hashes is its first.
    if (!std::getenv(IsChild))
    {
        // Left in the middle, with buffs and missiles alive.
        HashOf(Setup(1, Stages::Endless), Seconds(12));
        HashOf(Setup(2), Seconds(27));
        expected = "hash " + std::to_string(HashOf(Setup())) + ";";
    }
    // Has to be set before the death test, because the child inherits the environment at its
    // start.
    setenv(IsChild, "1", 1);
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // The child prints its hash to stderr, where it is matched against the parent's. The semicolon
    // closes the number: without it "hash 12" would also match "hash 123". _Exit ends the child at
    // once, without running destructors.
    EXPECT_EXIT((std::cerr << "hash " << HashOf(Setup()) << ';', std::_Exit(0)), testing::ExitedWithCode(0), expected);
    // Otherwise a repeated run of this test in the same process would take itself for the child.
    unsetenv(IsChild);
}

TEST_F(OneHash, FromEachSeatWithViewsFromAnyStepOn)
{
    const uint64_t expected = HashOf(Setup());
    for (int seat = 0; seat < 4; ++seat)
    {
        // The views start at 0, 15, 30 and 45 seconds for seats 0 to 3, so they also have to cope
        // with a battle that is under way.
        ShownBattle battle(game, Setup(seat), seat * Steps / 4);
        Lua("require('@Lua.battle.skill_view').Open()");
        while (battle.Step() <= Steps && !battle.IsOver())
        {
            // The last call asks only for what is left: at Steps - 1 that is 2, not 5. One step
            // too many would give another hash.
            battle.Play(std::min(5, Steps + 1 - battle.Step()), 5);
            Lua("require('@Lua.core.signals').Frame:Fire(1 / 6)");
        }
        Lua("require('@Lua.battle.skill_view').Close()");
        // Skills must have hit somebody, or the views would have had little to show and equal
        // hashes would prove little.
        EXPECT_GT(GameInfoRecorder::Instance()->GetAllSkillHit(), 0);
        EXPECT_EQ(battle.Hash(), expected) << seat;
    }
}

/// Reads every property and calls every method and function that it can find, on every object that it meets, with
/// whatever arguments the errors ask for. It leaves out what is there for the interface to control the battle with.
constexpr const char* NosyInterface = R"lua(
    local controls = {}
    for name in ([[ClearRoom ForceEndBattle RepairMissingFrame SetEngineLoadingReady StartBattle SetStoryDone
                   SendGameResult SendBattleResult FailedExit]]):gmatch("%a+") do controls[name] = true end

    function Snoop()
        local examples, queue, answers = {}, {}, 0
        local function Meet(value)
            if type(value) == "table" and not getmetatable(value) then
                for _, each in pairs(value) do Meet(each) end
            elseif type(value) == "userdata" and debug.getmetatable(value).methods.IsNull then
                local name = debug.getmetatable(value).__name
                local kind = name .. tostring(value.ContainerType)
                if not examples[kind] then
                    examples[kind], examples[name] = value, value
                    table.insert(queue, value)
                end
            end
        end
        local function Call(f, ...)
            local arguments = table.pack(...)
            for _ = 1, 8 do
                local ok, result = pcall(f, table.unpack(arguments, 1, arguments.n))
                if ok then
                    answers = answers + 1
                    return Meet(result)
                end
                local place, kind = tostring(result):match("#(%d+) .*%((.-) expected")
                if not place then return end
                place = tonumber(place)
                arguments.n = math.max(arguments.n, place)
                arguments[place] = ({ ["whole number"] = 1, number = 1, FP = 2, FPVector = FPVector(30, 0, 3),
                    AbstractMoveable = Chef(1), AbstractContainer = Chef(1) })[kind] or examples[kind]
            end
        end

        for _, class in ipairs { GameRoom, EngineBattle, MoveableManager, OrderManager, LogicStageManager, TeamManager,
                                 PropertyManager, LatticeManager, RandomManager, RandomEventManager, GameInfoRecorder } do
            table.insert(queue, class.Instance)
        end
        for _, object in ipairs(queue) do
            local class = debug.getmetatable(object)
            for _, members in ipairs { class.getters, class.methods } do
                for name, f in pairs(members) do
                    if not controls[name] then Call(f, object) end
                end
            end
        end
        for _, class in ipairs { EvolutionManager, FoodFactory, UtensilFactory, CustomFactory, AbstractGuidObject } do
            for _, f in pairs(class) do Call(f) end
        end
        StationBuilder():SetRotation(FPVector.One)
        return answers
    end)lua";

TEST_F(OneHash, WhateverTheInterfaceAsks)
{
    // Snoop learns the parameters from the error texts: a complaint that argument #2 should be an
    // FP puts 2 in that place and tries again, up to eight times. Objects found in the answers
    // join the queue while it is being walked, one for each class and container type.
    Lua(NosyInterface);
    for (const int stage : Stages::All)
    {
        constexpr int Visits = 6;
        // The reference runs for 6 times 3 seconds without questions, the same length as the
        // battle below.
        const uint64_t expected = HashOf(Setup(0, stage), Visits * Seconds(3));
        LocalBattle battle = Battle(Setup(0, stage));
        // Checked before the snooping, because the errors after it are thrown away and one from
        // the start would be lost among them.
        EXPECT_THAT(TakeErrors(), testing::IsEmpty());
        for (int visit = 0; visit < Visits; ++visit)
        {
            // Demands more than 500 answered calls on each visit, so that a snoop that finds
            // nothing to call cannot pass.
            EXPECT_GT(Lua<int>("return Snoop()"), 500);
            battle.Run(Seconds(3));
        }
        EXPECT_EQ(battle.Hash(), expected) << stage;
        TakeErrors(); // about the ids that it made up
    }
}

TEST_F(OneHash, WhateverTheInterfaceAsksAboutButtonsAndDishes)
{
    // What a skill counts must not depend on what is asked.
    Lua(R"(
        function CountServe() serves = serves + 1 end
        function AskForAll()
            local objects = MoveableManager.Instance
            for _, chef in ipairs(objects:GetAllPlayers()) do
                local guid, held = chef:GetGuid(), chef:GetTopContent()
                for _, station in ipairs(objects:GetAllStation()) do
                    station:TryBeginWork(chef)
                    station:TryGenContentTo(chef, guid, nil)
                    chef:TryMix(station, guid, false, true)
                    chef:TryExchange(station, guid)
                    if held then
                        station:TryMix(chef, guid)
                        held:TryPutTo(station, guid, false)
                        isWanted = station:CanPut(held, guid) and station.CustomerId or isWanted
                    end
                end
                for _, food in ipairs(objects:GetAllFood()) do food:TryGenContentTo(chef, 10, guid) end
            end
        end)");
    for (const LockStepMode mode : {LockStepMode::Replay, LockStepMode::Local})
    {
        for (const int stage : {Stages::ScoreRace, Stages::CustomerRace})
        {
            // Plays one battle and returns its hash with the number of dishes served. With asks
            // set, the questions come both inside the steps, through the BattleStep signal, and
            // between the runs.
            const auto play = [&](bool asks)
            {
                RoomSetup setup = Setup(0, stage);
                setup.mode = mode;
                LocalBattle battle = Battle(setup);
                // Counting starts at zero for each battle, since the global outlives it.
                LuaInStep("serves = 0; EventManager.AddEventListener(EventToLogic.EVT_PLAYER_SERVE, CountServe)");
                if (asks)
                    Lua("stopAsking = require('@Lua.core.signals').BattleStep:Connect(AskForAll)");
                while (battle.Step() < Steps && !battle.IsOver())
                {
                    // May run a few steps past Steps, but by the same number with and without
                    // questions, so the hashes stay comparable.
                    battle.Run(5);
                    if (asks)
                        Lua("AskForAll()");
                }
                // The connection would otherwise last into the next battle, which is meant to run
                // without questions.
                if (asks)
                    Lua("stopAsking()");
                // A listener left behind would count the next battle's dishes twice.
                Lua("EventManager.RemoveEventListener(EventToLogic.EVT_PLAYER_SERVE, CountServe)");
                return std::pair(battle.Hash(), Lua<int>("return serves"));
            };
            EXPECT_EQ(play(true), play(false)) << stage;
        }
    }
    // Set only when a customer's station would take what a chef holds, so it proves that the
    // questions reached that case at least once.
    EXPECT_TRUE(Lua<bool>("return isWanted ~= nil"));
}

} // namespace
} // namespace brigade
