/*
 * Runs Lua snippets against local battles and checks what scripts may do, see and keep. A test
 * usually starts a Battle, lets it Run and speaks to it through Lua, which works outside the
 * simulation step, or LuaInStep, which works inside. Outside, a change such as turning a chef or
 * drawing a random number is refused in a shared battle. Globals of a snippet stay for the next
 * one and even for the next battle, so tests hand objects on by them, while locals end with their
 * snippet.
 */
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/SimulationScope.h"
#include "battle/entities/player/Player.h"
#include "battle/map/bodies/PhysicsComponent.h"
#include "battle/ports/ISkill.h"
#include "bindings/battle/ScriptedGame.h"
#include "frontend/lua/LuaModules.h"
#include "platform/scene/VectorMath.h"
#include "protocol/Envelope.h"
#include "view/base/MonoMoveable.h"
#include "view/flow/MonoMoveableManager.h"

namespace brigade
{
namespace
{

using testing::ElementsAre;
using testing::HasSubstr;

class BattleBindings : public ScriptedGame
{
};

TEST_F(BattleBindings, WhatAScriptKeepsOfABattleIsGoneInTheNext)
{
    {
        LocalBattle first = Battle({.randomEvents = true});
        first.Run(Seconds(5));
        // Each key of kept names a field that its object has, so object[field] proves that the
        // object can be read. A null object or an empty field would put false or nil into the
        // addition and raise an error, hence 12 means that all twelve were alive.
        Lua(R"(
            local mode = LogicStageManager.Instance.RaceMode
            kept = {
                Position = Chef(0), StationType = MoveableManager.Instance:GetAllStation()[1],
                OrderId = OrderManager.Instance:GetOrders(Team.TeamA)[1], PropGroup = Chef(0).Data,
                GUID = Chef(0).PhysicsComponent, Score = TeamManager.Instance:GetTeamController(Team.TeamA),
                Seconds = mode, BattleTime = mode.DataRace, FightMode = OrderManager.Instance.Mode,
                Limit = LogicStageManager.Instance:GetOverObservers()[1], Id = RandomEventManager.Instance.AllArea[1],
                GridX = LatticeManager.Instance:GetGridByPos(1, 1),
            }
            member = Chef(0).RoomPlayer
            skill = member.HeroData.SkillId
            count = 0
            for field, object in pairs(kept) do count = count + (not object:IsNull() and object[field] and 1) end)");
        EXPECT_EQ(scripts.Global<int>("count"), 12);
    }

    // The same memory serves again.
    LocalBattle second = Battle({.randomEvents = true});
    second.Run(Seconds(5));
    // Objects of the first battle must report themselves as destroyed, even where a new one now
    // sits at the same address. The hero data of the member is different and still answers with
    // the old SkillId. Two lookups of one chef compare equal, an old and a new chef do not.
    Lua(R"(
        for field, object in pairs(kept) do
            local _, message = pcall(function() return object[field] end)
            assert(object:IsNull() and message:find("destroyed"), field)
        end
        assert(kept.Position ~= Chef(0) and Chef(0) == Chef(0))
        assert(member.HeroData.SkillId == skill))");
    // A dead object and a missing one are told apart by their messages: the first is reported as
    // destroyed, nil as the wrong type.
    EXPECT_THAT(ErrorOf("Chef(0):PutContent(kept.Position, 0, true)"), HasSubstr("destroyed"));
    EXPECT_THAT(ErrorOf("Chef(0):PutContent(nil, 0, true)"), HasSubstr("AbstractMoveable expected"));
}

TEST_F(BattleBindings, EventsCarryObjectsAsWhatTheyAre)
{
    LocalBattle battle = Battle({.viewEvents = true});
    // OnOrder is a global because RemoveEventListener, in a snippet of its own further down, has
    // to be given the same function.
    Lua(R"(
        function OnOrder(order) announced = order end
        EventManager.AddEventListener(EventToView.EVT_NEW_ORDER, OnOrder))");
    EXPECT_TRUE(battle.RunUntil([&] { return Lua<bool>("return announced ~= nil"); }));
    // Equality with the manager's own order shows that the event did not bring a copy, and reading
    // OrderId and Team shows that the object came with the members of an order.
    EXPECT_TRUE(Lua<bool>("return announced == OrderManager.Instance:GetOrder(announced.OrderId, announced.Team)"));
    Lua("EventManager.RemoveEventListener(EventToView.EVT_NEW_ORDER, OnOrder)");
}

TEST_F(BattleBindings, AnOrderThatNobodyServesCanBeTakenOut)
{
    for (const int stage : {Stages::ScoreRace, Stages::CustomerRace})
    {
        SCOPED_TRACE(stage);
        LocalBattle battle = Battle({.stage = stage});
        battle.Run(Seconds(5));
        // list is a snapshot that keeps its length while the manager's list shrinks, so the counts
        // run #list - 1 and #list - 2. The last order goes through the mode, the first through its
        // own OnDestroy, after which Remove answers false. At least two orders must have come in
        // during the five seconds.
        LuaInStep(R"(
            local orders = OrderManager.Instance
            local list = orders:GetOrders(Team.TeamA)
            orders.Mode:DeleteOrder(list[#list])
            assert(list[#list].IsDestroyed and #orders:GetOrders(Team.TeamA) == #list - 1)
            list[1]:OnDestroy()
            assert(list[1].IsDestroyed and not list[1]:Remove(true) and #orders:GetOrders(Team.TeamA) == #list - 2))");
        battle.Run(Seconds(1));
    }
}

TEST_F(BattleBindings, OnlyTheStepChangesASharedBattle)
{
    const char* const commands[] = {"RandomManager.Instance:Range(0, 9, Team.TeamA)",
                                    "Chef(0).Angle = 90",
                                    "GameRoom.Instance.HasRandomEvent = true",
                                    "Chef(0):TryMix(Chef(1), 0, true)",
                                    "Food.TryGenContentTo(Chef(0), 10, 0, true)",
                                    "Chef(0).Data:AddPropOpValue(CPropType.PlayerMoveSpeed, PropOPType.P, 1)"};
    for (const LockStepMode mode : {LockStepMode::Server, LockStepMode::Replay, LockStepMode::License})
    {
        const LocalBattle battle = Battle({.mode = mode});
        for (const char* const command : commands)
        {
            // Outside the step a command has to fail in Server and Replay and succeed in License;
            // inside the step the same command must work in all three.
            EXPECT_EQ(ErrorOf(command).empty(), mode == LockStepMode::License) << command;
            LuaInStep(command);
        }
        // Unlike the commands above, the frame speed may be set outside the step in each of these
        // modes.
        Lua("EngineBattle.Instance.FrameSpeed = 1");
    }

    // A guid drawn now would be missing in the next battle.
    EXPECT_THAT(ErrorOf("AbstractGuidObject.GetNextGuid()"), HasSubstr("no battle"));
    // The battles of the loop have ended by now, and without one the seed and the mode may be set
    // outside a step.
    Lua("GameRoom.Instance.Seed = 1; EngineBattle.Instance.LockStepMode = LockStepMode.None");
}

TEST_F(BattleBindings, ASkillThatListensForALogicEventStaysInTheStep)
{
    const LocalBattle battle = Battle({.mode = LockStepMode::Server});
    // Draws calls Range through pcall with the manager as its self and reports whether that
    // succeeded; the extra parentheses cut the results of pcall down to the first. OfPanel is
    // added here, outside the step.
    Lua(R"(
        local function Draws() return (pcall(RandomManager.Instance.Range, RandomManager.Instance, 0, 9, Team.TeamA)) end
        function OfSkill() skillDraws = Draws() end
        function OfPanel() panelDraws = Draws() end
        EventManager.AddEventListener(EventToLogic.EVT_SKILL_END, OfPanel))");
    // OfSkill is added inside the step, and the event is sent inside it too. Both listeners hear
    // it, but OfSkill alone can draw a random number: OfPanel counts as outside even now.
    LuaInStep("EventManager.AddEventListener(EventToLogic.EVT_SKILL_END, OfSkill); Chef(0):OnSkillReleaseEnd()");
    // The second dispatch comes from outside the step. Setting both results to nil first shows who
    // hears it: skillDraws stays nil as OfSkill is not called, while panelDraws becomes false as
    // OfPanel is called and refused.
    Lua(R"(
        assert(skillDraws == true and panelDraws == false)
        skillDraws, panelDraws = nil, nil
        EventManager.DispatchEvent(EventToLogic.EVT_SKILL_END)
        EventManager.RemoveEventListener(EventToLogic.EVT_SKILL_END, OfSkill)
        EventManager.RemoveEventListener(EventToLogic.EVT_SKILL_END, OfPanel)
        assert(skillDraws == nil and panelDraws == false, "other clients' skills do not hear a panel"))");
}

TEST_F(BattleBindings, WhatTheBattleCallsIsInTheStep)
{
    {
        LocalBattle battle = Battle({.mode = LockStepMode::Server});
        // Hear returns a callback that notes whether math.random fails. Since Lua's own random
        // numbers are refused inside the step, true means that the callback ran in the step. The
        // last line changes a property, which calls OnProperty while the step is still on.
        LuaInStep(R"(
            heard = {}
            local function Hear(name) return function() heard[name] = not pcall(math.random) end end
            local chef = Chef(0)
            chef.TalentSkill.cancel, chef.TalentSkill.check_release_condition = Hear "cancel", Hear "check"
            chef:AddReleaseCallback(Hear "release")
            chef.PhysicsComponent:SetOnDeath(Hear "death")
            OnProperty, OnLost, guid = Hear "property", Hear "lost", chef:GetGuid()
            EventManager.AddPropListener(guid, OnProperty)
            EventManager.AddEventListener(EventToLogic.EVT_BATTLE_LOST_CONNECT, OnLost)
            chef.Data:AddPropOpValue(CPropType.PlayerMoveSpeed, PropOPType.P, 1))");
        {
            // Puts the two C++ calls into a step. In Server mode a bare call would leave a skill's
            // function outside, as the test of charge_energy below shows.
            const SimulationScope step;
            battle.Chef(0).CancelSkill();
            battle.Chef(0).GetPhysicsComponent()->OnDeath(DeathTriggerType::Water);
        }
        // The check and the event both start outside the step and must be noted as such, even
        // though OnLost was added inside it.
        Lua(R"(
            Chef(0):CheckReleaseCondition()
            EventManager.DispatchEvent(EventToLogic.EVT_BATTLE_LOST_CONNECT)
            EventManager.RemoveEventListener(EventToLogic.EVT_BATTLE_LOST_CONNECT, OnLost)
            EventManager.RemovePropListener(guid, OnProperty))");
    }
    // Comparing the whole map also catches a callback that never ran, as its name would be
    // missing.
    const std::map<std::string, bool> expected{{"cancel", true},   {"release", true}, {"death", true},
                                               {"property", true}, {"check", false},  {"lost", false}};
    EXPECT_EQ((scripts.Global<std::map<std::string, bool>>("heard")), expected);
}

TEST_F(BattleBindings, WhatAnOnlookerCallsIsInTheStepOnlyInALocalBattle)
{
    for (const LockStepMode mode : {LockStepMode::Local, LockStepMode::Server})
    {
        LocalBattle battle = Battle({.mode = mode});
        // charge_energy is called below from C++ with no SimulationScope around it. In a Local
        // battle the function still runs as if in the step, so math.random fails; in Server mode
        // it succeeds.
        LuaInStep("Chef(0).TalentSkill.charge_energy = function() isInStep = not pcall(math.random) end");
        battle.Chef(0).TalentSkill()->charge_energy(1);
        EXPECT_EQ(scripts.Global<bool>("isInStep"), mode == LockStepMode::Local);
    }
}

TEST_F(BattleBindings, ARebuildMayTellTheViewButChangeNothing)
{
    LocalBattle battle = Battle({.mode = LockStepMode::Server});
    const uint64_t hash = battle.Hash();
    // The function takes the place of Rebuild in Skill_Manager and runs when the engine rebuilds,
    // here outside the step. Playing an animation is accepted and the dash is refused; the hash
    // must then be the same as before.
    Lua(R"(
        function Skill_Manager:Rebuild()
            Chef(0):PlayAnimator("Dizzy", 2, true)
            isRefused = not pcall(Chef(0).PlayerDash, Chef(0))
        end
        EngineBattle.Instance:Rebuild()
        assert(isRefused))");
    EXPECT_EQ(battle.Hash(), hash);
}

TEST_F(BattleBindings, WhatAModuleBuildsWhileItLoadsHasAnOrderToo)
{
    // package.preload makes require call the function, here with no battle started. The 19 letters
    // come out sorted, once by pairs and once by next, hence rep(2). Table keys have no such
    // order, yet walking them is tolerated here, as is math.random. After a require that fails,
    // pairs must still give the same iterator at each call.
    Lua(R"(
        function package.preload.letters()
            local set, walked = {}, {}
            for letter in ("qwertzuiopasdfghjkl"):gmatch(".") do set[letter] = true end
            for letter in pairs(set) do table.insert(walked, letter) end
            for letter in next, set do table.insert(walked, letter) end

            -- The lobby's modules may still do this.
            for _ in pairs { [{}] = 1, [{}] = 2 } do math.random() end
            return table.concat(walked)
        end
        assert(require "letters" == ("adefghijklopqrstuwz"):rep(2))
        assert(not pcall(require, "nowhere") and pairs {} == pairs {}))");
}

TEST_F(BattleBindings, InsideTheStepLuaHasAnOrderAndNoChanceOfItsOwn)
{
    const LocalBattle battle = Battle();
    // keys lists the expected order: false, true, integers, the float 0.5, strings by their bytes,
    // chefs, then a table. The set is filled from the back, so the order of filling cannot pass
    // for it. In shrinking the first round removes a and c, which leaves b and d, so seen is
    // 'abd'. Two table keys cannot be ranked and raise an error. The sort must keep equal ranks in
    // their old order: rank * 1000 + place has to rise, as place stays below 1000. The fraction
    // 1.5 is refused for an angle and a trace.
    LuaInStep(R"(
        local keys = { false, true, -3, 2, 10, 0.5, "", "B", "a", "ab", "b", Chef(0), Chef(1), Chef(3), {} }
        local set = {}
        for i = #keys, 1, -1 do set[keys[i]] = i end
        for _, walk in ipairs { pairs, function(t) return next, t end } do
            local count = 0
            for key, place in walk(set) do
                count = count + 1
                assert(place == count and key == keys[count])
            end
            assert(count == #keys)

            local shrinking, seen = { a = 1, b = 2, c = 3, d = 4 }, ""
            for key in walk(shrinking) do seen, shrinking[key], shrinking.c = seen .. key end
            assert(seen == "abd", seen)
            assert(not pcall(function() for _ in walk { [{}] = 1, [{}] = 2 } do end end))
        end
        assert(pairs(setmetatable({}, { __pairs = function() return "own" end })) == "own")

        local list = {}
        for i = 1, 300 do list[i] = { rank = i * 7 % 5, place = i } end
        table.sort(list, function(a, b) return a.rank < b.rank end)
        for i = 2, #list do
            assert(list[i - 1].rank * 1000 + list[i - 1].place < list[i].rank * 1000 + list[i].place)
        end
        local words = { "b", "c", "a" }
        table.sort(words)
        assert(table.concat(words) == "abc")

        assert(not pcall(math.random))
        assert(not pcall(function() Chef(0).Angle = 1.5 end))
        assert(not pcall(EvolutionManager.LogTrack, 1000, 1.5)))");
    // Chance and unranked keys are allowed again as soon as the step is over.
    Lua("math.random(); for _ in pairs { [{}] = 1, [{}] = 2 } do end");
}

TEST_F(BattleBindings, AScriptsTraceIsOneIdWithItsArguments)
{
    const LocalBattle battle = Battle();
    // A copy, because the frame goes on growing; whatever lies past its sizes later was added by
    // the snippets.
    const LogTrackFrame before = *EvolutionManager::CurrLogTrackFrame();
    const uint64_t hash = battle.Hash();
    // true is stored as 1, FP.Half as FP::ONE / 2 and a vector as three numbers, so the four
    // arguments become six entries.
    LuaInStep("assert(EvolutionManager.Check()); EvolutionManager.LogTrack(4001, 7, true, FP.Half, FPVector(1, 0, 2))");
    // Outside the step Check answers false, and 4002 must leave nothing in the frame or the hash.
    Lua("assert(not EvolutionManager.Check()); EvolutionManager.LogTrack(4002)");

    const LogTrackFrame& after = *EvolutionManager::CurrLogTrackFrame();
    EXPECT_THAT(std::span(after.ids).subspan(before.ids.size()), ElementsAre(4001));
    EXPECT_THAT(std::span(after.args).subspan(before.args.size()),
                ElementsAre(7, 1, FP::ONE / 2, FP::ONE, 0, 2 * FP::ONE));
    // The hash grows by the id and its arguments: 4001 + 7 + 1 = 4009, and a half, one, zero and
    // two times FP::ONE make three and a half, that is 7 * (FP::ONE / 2).
    EXPECT_EQ(battle.Hash(), hash + 4009 + 7 * (FP::ONE / 2));
}

TEST_F(BattleBindings, AScriptsErrorEndsInTheLogAndTheStepGoesOn)
{
    LocalBattle battle = Battle();
    // The error of enter_state must reach the log exactly once and not stop the battle. The state
    // still comes to its end_state, which sets ended.
    LuaInStep(R"(
        Chef(0).Data:AddState {
            _state_id = "broken", _uuid = 99, _full_time = 40, enter_state = function() error("no entry") end,
            update_state = function() end, anim_action = function() end, end_state = function() ended = true end,
        })");
    battle.Run(3);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no entry")));
    EXPECT_TRUE(scripts.Global<bool>("ended"));
}

TEST_F(BattleBindings, AFoodsHistoryEndsWithTheFood)
{
    LocalBattle battle = Battle();
    // Putting the tomato to the chef makes him its first player and counts one food taken from the
    // source; chopping puts him first among the cutters. history is a global, so that the next
    // snippet can ask it after Release.
    LuaInStep(R"(
        local chef, tomato = Chef(0), FoodFactory.Get(10, ContainerType.Table, Team.TeamA)
        history = tomato.FoodTrack
        tomato:PutTo(chef, chef:GetGuid())
        assert(history.InitPlayerId == chef.PlayerId and history:StatisticsTakeSourceFoods()[chef.PlayerId] == 1)
        GameInfoRecorder.Instance:FinishChopFood(tomato, chef.PlayerId)
        assert(history.CutterIds[1] == chef.PlayerId)
        tomato:Release())");
    battle.Run();
    // A new tomato must come with a track of its own, and the old track must refuse calls instead
    // of answering for another food.
    LuaInStep(R"(
        assert(FoodFactory.Get(10, ContainerType.Table, Team.TeamA).FoodTrack ~= history)
        assert(not pcall(history.GetRobCount, history)))");
}

TEST_F(BattleBindings, WhatAnswersMoreThanOneValueSaysFirstWhetherThereIsAny)
{
    LocalBattle battle = Battle();
    battle.Run(Seconds(5));
    // CheckFoodIds and CheckFood answer with true and an order, or with false and nil. GetGridXZ
    // has no such flag and gives the pair alone: the index of (3, 4) turns back into 3 and 4.
    LuaInStep(R"(
        local orders, lattice = OrderManager.Instance, LatticeManager.Instance
        local order = orders:GetOrders(Team.TeamA)[1]
        local isWanted, which = orders.Mode:CheckFoodIds(order:GetDataElementIds(), Team.TeamA)
        assert(isWanted == true and which == order)
        isWanted, which = orders:CheckFood({order}, nil, Team.TeamA)
        assert(isWanted == false and which == nil)
        local x, z = lattice:GetGridXZ(lattice:GetIndex(3, 4))
        assert(x == 3 and z == 4))");
}

TEST_F(BattleBindings, WhereTheBattleTakesNoObjectAScriptMayPassNil)
{
    for (const int stage : Stages::All)
    {
        SCOPED_TRACE(stage);
        LocalBattle battle = Battle({.stage = stage});
        battle.Run(Seconds(1));
        // Each entry holds the expected answer and then the results of the call, of which the loop
        // at the end compares the first; i in the assert names the entry that differs. Where
        // CanPut is called without an entry, for npcs and stations, its answer is left open and it
        // just must not raise an error. npcs and cats are globals that note whether a stage had
        // such objects at all.
        LuaInStep(R"(
            objects, orders, recorder = MoveableManager.Instance, OrderManager.Instance, GameInfoRecorder.Instance
            local chef, team = Chef(0), Team.TeamA
            local guid, id = chef:GetGuid(), chef.PlayerId
            local tomato = FoodFactory.Get(10, ContainerType.Table, team)

            -- Each call with its answer.
            local calls = {
                { true, chef:CanPut(nil, guid) },
                { chef:GetHighLightTarget() == nil, chef:IsHighLightTarget(nil) },
                { true, Food.TryGenContentTo(nil, 10, guid, true) },
                { nil, orders:GenerateOrder(nil, team, nil, false) },
                { nil, orders.Mode:GenerateOrder(nil, team, nil, false) },
                { nil, TutorialHelper.GenerateOrder(team, nil, false) },
                { CookingFoodAction.NoAction, orders:GetFoodAction(10, nil) },
                { nil, tomato.FoodTrack:SetCurrPlayer(nil) },
                { nil, tomato.FoodTrack:PlayerPickUpFood(tomato, nil) },
                { nil, tomato.FoodTrack:PlayerPickUpFood(nil, chef) },
                { nil, recorder:UseAutomaticStation(nil, guid, nil) },
                { nil, recorder:PlayerPickUpContent(nil, tomato) },
                { nil, recorder:PlayerPickUpContent(chef, nil) },
                { nil, TutorialHelper.EnableStation(nil) },
                { nil, TutorialHelper.DisableStation(nil) },
                { nil, TutorialHelper._showBubble },
            }
            for _, kind in ipairs { ContainerType.Plate, ContainerType.Pot } do
                local utensil = UtensilFactory.Get(kind, team)
                table.insert(calls, { true, utensil:CanPut(nil, guid) })
                table.insert(calls, { false, utensil:CanExchange(nil, guid) })
            end
            for _, npc in ipairs(objects:GetAllContainers(ContainerType.Npc)) do
                table.insert(calls, { false, npc:DealClick(nil) })
                table.insert(calls, { false, npc:IsHighLightTarget(nil) })
                npc:CanPut(nil, guid)
                npcs = true
            end
            for _, cat in ipairs(objects:GetAllContainers(ContainerType.LuckyCat)) do
                table.insert(calls, { nil, orders.Mode:GenerateLuckyCatOrder(nil, cat) })
                cats = true
            end
            for _, window in ipairs(objects:GetAllContainers(ContainerType.CustomerTable)) do
                table.insert(calls, { false, window:CanPut(nil, guid) })
            end
            for _, station in ipairs(objects:GetAllStation()) do station:CanPut(nil, guid) end
            for i, call in pairs(calls) do assert(call[1] == call[2], i) end
            assert(recorder:GetTakeSourceFoodCount(id) == 0))");
        // A nil that was accepted must not upset the battle as it runs on; errors from there would
        // show in the log at the end.
        battle.Run();
    }
    // Without an npc and a lucky cat on some stage, their loops would have passed with nothing
    // called.
    EXPECT_TRUE(Lua<bool>("return npcs and cats"));
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(BattleBindings, TheOrdersOnDisplayFillAScriptsList)
{
    for (const int stage : {Stages::ScoreRace, Stages::CustomerRace})
    {
        SCOPED_TRACE(stage);
        LocalBattle battle = Battle({.stage = stage});
        battle.Run(Seconds(5));
        // The sixteen numbers play the part of leftovers. With four orders on display, entries 5
        // to 16 must vanish and the first four be replaced, or the counts and the comparison with
        // result would differ. nil in place of the list is the same as leaving it out.
        Lua(R"(
            local orders, list = OrderManager.Instance, { 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16 }
            local result = orders:GetOrders(Team.TeamA, list)
            assert(#list > 0 and #list == orders:GetOrdersCount(Team.TeamA) and #result == #list)
            for i, order in ipairs(list) do assert(order == result[i] and not order:IsNull()) end
            assert(#orders:GetOrders(Team.TeamA, nil) == #orders:GetOrders(Team.TeamA)))");
    }
}

TEST_F(BattleBindings, AScriptsListHoldsOnlyTheStationsOfItsLastQuestion)
{
    LocalBattle battle = Battle({});
    // The list holds all stations first, then those of the team, then none: each answer replaces
    // the one before, even if it is empty. The range FP(0) around the chef reaches no station.
    Lua(R"(
        local objects = MoveableManager.Instance
        local list, own = objects:GetAllStation(), objects:GetAllTeamStationList(Team.TeamA)
        assert(#list > #own and #own > 0)
        objects:GetAllTeamStation(Team.TeamA, list)
        assert(#list == #own)
        LatticeManager.Instance:GetStationsInRange(Chef(0).Position, FP(0), list)
        assert(#list == 0, "a chef stands on no station"))");
}

TEST_F(BattleBindings, WhichChefIsTheLocalPlayersChangesNoSharedBattle)
{
    std::vector<uint64_t> hashes;
    for (const char* const choice :
         {"", "assert(all:SetSelfPlayer(Chef(1).PlayerId) == Chef(1) and all.SelfPlayer == Chef(1))",
          "assert(all:SetSelfPlayer(0) == nil and all.SelfPlayer == nil)"})
    {
        // The battles share the robots, the times and the inputs, so the choice of the local
        // player is the one thing that differs. If it reached the simulation, the hashes compared
        // at the end would part.
        LocalBattle battle = Battle({.robots = "23", .mode = LockStepMode::Server});
        battle.Run(Seconds(5));
        Lua(std::string("local all = MoveableManager.Instance; ") + choice);
        // Sent after the choice, so that the input meets whichever chef is the local player by
        // then, or none.
        Lua("InputManager.Instance:SendMove(Vector3(1, 0, 0)); InputManager.Instance:OnButtonADown()");
        battle.Run(Seconds(5));
        hashes.push_back(battle.Hash());
    }
    EXPECT_THAT(hashes, testing::Each(hashes.front()));
}

TEST_F(BattleBindings, EachOrderBookAnswersWhatItsModeKnows)
{
    // The loop below puts the locals orders and book, the mode's own object, in front of each
    // snippet. GetOrder gives a list without arguments, one order for an id and nil for an unknown
    // id. GetFormula gives nil for 0 but an error for 1 << 30. wish comes from the cat's order and
    // serves again for the team, as both orders are made from formula 1.
    const std::pair<int, const char*> questions[] = {{Stages::CustomerRace, R"(
            local shown = book:GetOrder()
            assert(#shown > 0 and #shown == #orders:GetOrderCustomer())
            local first = shown[1]
            assert(book:GetOrder(first.OrderId) == first and book:GetOrder(first.OrderId, Team.TeamA) == first)
            assert(book:GetOrder(999) == nil)
            local table = first.PlateStationController:GetGuid()
            local found, which = book:CheckOrders(table, shown, first:GetDataElementIds())
            assert(found == true and which == first)
            found, which = book:CheckOrders(table, shown, {})
            assert(found == false and which == nil))"},
                                                     {Stages::LiveRace, R"(
            assert(book:GetFormula(1).order_id == orders:GetOrders(Team.TeamA)[1].Formula.id_key)
            assert(book:GetFormula(40) == book:GetFormula(40) and book:GetFormula(0) == nil)
            assert(not pcall(book.GetFormula, book, 1 << 30)))"},
                                                     {Stages::Pve, R"(
            local cat = MoveableManager.Instance:GetFirstContainer(ContainerType.LuckyCat, Team.TeamA)
            local salad = DataManager.Instance:Get("PB_Formula", 1)
            local wish = book:GenerateLuckyCatOrder(salad, cat):GetDataElementIds()
            assert(book:HasOrder(cat:GetGuid(), wish) and not book:HasOrder(cat:GetGuid(), {}))
            assert(book:GenerateOrder(salad, Team.TeamA) and book:HasOrder(Team.TeamA, wish)))"}};
    for (const auto& [stage, question] : questions)
    {
        SCOPED_TRACE(stage);
        LocalBattle battle = Battle({.stage = stage});
        battle.Run(Seconds(8));
        LuaInStep(std::string("local orders = OrderManager.Instance; local book = orders.Mode; ") + question);
    }
}

TEST_F(BattleBindings, ScriptsReadTheKindsOfRandomEventsAndTheAccumulatorsOfAProperty)
{
    const LocalBattle battle = Battle({.randomEvents = true});
    // kinds goes by the key of a group, here 1 and -1, and not by position. The entries of
    // fixPosConfig are read at index 0, though the list around them is read from 1. AddPropOpValue
    // adds to the accumulator of its operation, so BP ends at before + 2. The property 9999 reads
    // as zero and raises no error.
    LuaInStep(R"(
        local kinds = RandomEventManager.Instance.CurrStageEventData.PropConfigGroup
        local first, other = kinds[1][1], kinds[-1][1]
        assert(first.PropPosType == 0 and first.fixPosConfig[1][0] == 2 and first.fixPosConfig[2][0] == 2)
        assert(other.PropPosType == 1 and other.PosCount == 1 and table.concat(other.Props, " ") == "1 2 0")

        local data, speed = Chef(0).Data, CPropType.PlayerMoveSpeed
        local before = data:GetOPValue(speed, PropOPType.BP)
        data:AddPropOpValue(speed, PropOPType.BP, 2)
        assert(data:GetOPValue(speed, PropOPType.BP) == before + 2 and data:GetOPValue(9999, PropOPType.B) == FP.Zero))");
}

TEST_F(BattleBindings, AScriptsTimersAreNotThoseThatMeasureAnAbsence)
{
    LocalBattle battle = Battle();
    // A second timer with the id 1 is refused. Had it replaced the first, it would have set fired
    // to 100 and the other two would have made it 102. AddTimer also works without an id.
    LuaInStep(R"(
        fired = 0
        local chef = Chef(0)
        for id = 0, 2 do assert(chef:AddTimer(id, 80000, function() fired = fired + 1 end)) end
        assert(not chef:AddTimer(1, 100, function() fired = 100 end) and chef:AddTimer(100, function() end)))");
    battle.Run(Seconds(5));
    LuaInStep("Chef(0):SetOffline()");
    // The absence lasts 70.5 seconds and is reported as 70, so the fraction is dropped. By the
    // final check 5 + 70.5 + 10 = 85.5 seconds have gone by, and all three timers must have fired
    // once.
    battle.Run(Seconds(70.5));
    LuaInStep("Chef(0):SetOnline()");
    battle.Run(Seconds(10));
    LuaInStep(R"(
        local absences = GameInfoRecorder.Instance:GetPlayerOffLine(Chef(0).PlayerId)
        assert(#absences == 1 and absences[1] == 70, absences[1])
        assert(fired == 3, fired))");
}

TEST_F(BattleBindings, WhoComesBackSeesWhatScriptsHavePlacedAndHidden)
{
    ShownBattle battle(game, {});
    // The guids are kept as numbers, so that C++ can find the views by them and can still ask for
    // the crate's view when the crate is gone.
    LuaInStep(R"(
        crate, counter = CustomFactory.Get(190101, Team.TeamA), MoveableManager.Instance:GetAllStation()[1]
        crate.Position = FPVector(3, 0, 2)
        counter:ChangeActive(false, true)
        crateGuid, counterGuid = crate:GetGuid(), counter:GetGuid())");
    const MonoMoveableManager& views = *MonoMoveableManager::Instance();
    for (const char* const viewer : {"who stayed", "who comes back"})
    {
        SCOPED_TRACE(viewer);
        // Looked up anew in each pass: the first sees the views that were there while the script
        // ran, the second those that BuildViews left at the end of the first.
        const MonoMoveable* const crate = views.Find(scripts.Global<int>("crateGuid"));
        ASSERT_TRUE(crate);
        // The view holds floats and the battle fixed-point numbers, so the place is compared with
        // a tolerance.
        EXPECT_LT(Length(crate->Position() - Vector3{3, 0, 2}), 0.01f);
        EXPECT_FALSE(views.Find(scripts.Global<int>("counterGuid"))->sceneObject->ActiveInHierarchy());
        battle.BuildViews();
    }

    // Putting the crate back makes the script's object null and takes its view away, and a second
    // Put must fail. Two calls of Get after that must still yield two different crates.
    LuaInStep("CustomFactory.Put(crate); assert(crate:IsNull() and not pcall(CustomFactory.Put, crate))");
    EXPECT_FALSE(views.Find(scripts.Global<int>("crateGuid")));
    LuaInStep("assert(CustomFactory.Get(190101, Team.TeamA) ~= CustomFactory.Get(190101, Team.TeamA))");
    LuaInStep("counter:ChangeActive(true, true)");
    battle.BuildViews();
    EXPECT_TRUE(views.Find(scripts.Global<int>("counterGuid"))->sceneObject->ActiveInHierarchy());
}

TEST_F(BattleBindings, AnObjectHasTheFunctionsOfItsClassAndTheirErrors)
{
    const LocalBattle battle = Battle();
    // The colon passes chef as a hidden first argument, which a function that needs no object has
    // to skip. Thus 10 and 30 arrive as they do with the dot, and the wrong 'north' is reported as
    // #1 and not as #2. With no arguments at all the call fails.
    LuaInStep(R"(
        local chef = Chef(0)
        assert(chef:GetRotationDegree(10, 30) == AbstractMoveable.GetRotationDegree(10, 30))
        local ok, message = pcall(function() chef:GetRotationDegree("north", 30) end)
        assert(not ok and message:find("#1", 1, true), message)
        assert(not pcall(chef.GetRotationDegree)))");
}

TEST_F(BattleBindings, AnAreaCannotLieWithinItself)
{
    const LocalBattle battle = Battle();
    // corner already lies in yard, so adding yard to corner would close a circle, and yard in yard
    // is the shortest one. Both are refused. pcall needs the function itself, hence the dot and
    // the object as the first argument.
    LuaInStep(R"(
        local record = PB_MapEventDataList("")
        local yard, corner = AreaData(record), AreaData(record)
        yard:AddChildArea(corner)
        assert(yard.ChildAreas[1] == corner)
        assert(not pcall(corner.AddChildArea, corner, yard) and not pcall(yard.AddChildArea, yard, yard)))");
}

TEST_F(BattleBindings, TheStatisticsOfAChefAreHisMessage)
{
    // Has to be added before the snippet, which gets pb through require to decode the bytes and
    // compare their uid with the PlayerId of the chef.
    scripts.AddModule("pb", &OpenProtobufModule);
    const LocalBattle battle = Battle();
    Lua(R"(
        local recorder, chef = GameInfoRecorder.Instance, Chef(1)
        local bytes = recorder:GetStatisticsData(chef.RoomPlayer)
        assert(require("pb").decode("ProtoComm.FighterStatistics", bytes).uid == chef.PlayerId)
        assert(recorder:GetPlayerHangUp(chef.PlayerId) == nil))");
}

TEST_F(BattleBindings, AScriptDrivesALocalBattleToItsReport)
{
    const LocalBattle battle = Battle({.mode = LockStepMode::License});
    // License mode lets a script drive the battle from outside the step. After one update by
    // FrameLength StepCountClient stands at 2, and there is no SettleMsg yet. engine and mode are
    // globals for the snippets that follow.
    Lua(R"(
        engine, mode = EngineBattle.Instance, LogicStageManager.Instance.RaceMode
        engine:UpdateBattle(engine.FrameLength)
        assert(engine.StepCountClient == 2 and not mode.SettleMsg))");
    // Ending the battle from within its own step must fail, and must leave it in a state where
    // EndBattle outside the step still works.
    LuaInStep("assert(not pcall(engine.EndBattle, engine))");
    Lua("engine:EndBattle()");
    Envelope report;
    ASSERT_TRUE(report.Decode(Lua<std::string>("return mode.SettleMsg")));
    EXPECT_EQ(report.Command(), 5009);
}

TEST_F(BattleBindings, AScriptMakesBodiesAndStations)
{
    LocalBattle battle = Battle();
    battle.Run();
    // The sphere is put where Chef(1) stands, so running on must report a collision with his guid.
    // trap, stall and caught are globals because the check comes in a later snippet, once the
    // battle has run.
    LuaInStep(R"(
        trap = PhysicsSphereComponent(AbstractGuidObject.GetNextGuid())
        trap:Initialize(Chef(1).Position, FPVector.Zero, FP.Half, EnumGroup.Trap)
        trap:SetCollisionEnter(function(guid) caught = guid end)
        stall = StationFactory.Get(StationFactory.GetStationBuilder():SetStationType(StationType.StationCustom)
            :SetPos(FPVector(5, 0, 1)):SetSize(FPVector.One), 0))");
    battle.Run(2);
    // Removing the trap twice raises no error, and afterwards both objects are null. A Table built
    // here can be released, but the tables that GetAllContainers still lists after that belong to
    // the map and must refuse.
    LuaInStep(R"(
        assert(caught == Chef(1):GetGuid())
        assert(stall.Position.X == FP(5) and MoveableManager.Instance:GetMoveable(stall:GetGuid()) == stall)
        LuaUtils.RemovePhysicsComponent(trap)
        LuaUtils.RemovePhysicsComponent(trap)
        stall:Release()
        assert(trap:IsNull() and stall:IsNull())

        -- Any kind can go again, but not what the map holds.
        local builder = StationFactory.GetStationBuilder():SetStationType(StationType.Table):SetSize(FPVector.One)
        StationFactory.Get(builder, 1):Release()
        for _, table in ipairs(MoveableManager.Instance:GetAllContainers(ContainerType.Table)) do
            assert(not pcall(table.Release, table))
        end)");
    // The battle has to run on with the trap, the stall and the extra table gone.
    battle.Run(2);
}

} // namespace
} // namespace brigade
