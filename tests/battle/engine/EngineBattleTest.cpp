/*
 * Takes whole battles through the engine singleton: start, pause, end, new round, refusal and
 * re-entry. The tests build a battle from a text map, some with a hook that alters the room or the
 * engine before the battle is initialised, then set a period or call the engine, run steps by hand
 * and look at periods, step counter, stations, error log or status hash. Engine, room, tables and
 * managers are shared singletons, so what one battle leaves behind can show in the next; comparing
 * hashes is how several tests catch that.
 */
#include "EngineSupport.h"
#include "battle/engine/BattleDef.h"
#include "battle/engine/GNS.h"
#include "battle/entities/MoveableManager.h"
#include "battle/ports/ILuaSkillManager.h"
#include "battle/ports/ISkill.h"
#include "battle/stages/TeamManager.h"
#include "config/DataManager.h"
#include "events/EventToView.h"

#include "battleinfo.pb.h"

namespace brigade
{
namespace
{

TEST(EngineBattle, GoesThroughItsPeriods)
{
    // CheckLoadingReady tells the stages of this test apart: -2 without a battle, -1 while it
    // waits in Init, 0 once it has started and -3 after its end.
    EXPECT_EQ(Engine().CheckLoadingReady(), -2);
    FreshBattle battle(
        {.mode = LockStepMode::Server, .viewEvents = true, .beforeInit = [] { Engine().SetAutoBeginBattle(false); }},
        {{"battle_info", "id: 1001 begin_show_joystick_time: 1000"}});
    const EventCounter ends(EventToView::EVT_BATTLE_END);
    battle.Run(3);
    EXPECT_EQ(Engine().GetEnginePeriod(), EnginePeriod::Init);
    EXPECT_EQ(Engine().CheckLoadingReady(), -1);
    // Three runs leave the counter at 1, because a battle that has not begun does not move on
    // however often it is run.
    EXPECT_EQ(battle.Step(), 1);

    // Thirty steps fall a hair short of a second.
    Engine().BeginBattle();
    Engine().SetEngineLoadingReady(true);
    battle.Run(30);
    EXPECT_EQ(Engine().GetEnginePeriod(), EnginePeriod::Start);
    EXPECT_EQ(Engine().CheckLoadingReady(), 0);
    EXPECT_FALSE(Engine().CheckCanInput());
    battle.Run();
    EXPECT_EQ(Engine().GetEnginePeriod(), EnginePeriod::Running);
    EXPECT_TRUE(Engine().CheckCanInput());
    // The counter stood at 1 after Init, and the 30 + 1 runs since then make 32.
    EXPECT_EQ(EvolutionManager::FrameCount(), 32);

    // Neither period lets a step run, so two runs under each leave the counter at 32. The whole
    // sequence yields one end event, although the engine is run twice after FlagEnd.
    for (const EnginePeriod period : {EnginePeriod::FlagPause, EnginePeriod::FlagEnd})
    {
        Engine().SetEnginePeriod(period);
        battle.Run(2);
        EXPECT_EQ(battle.Step(), 32);
    }
    EXPECT_EQ(ends.count, 1);
    EXPECT_TRUE(Engine().EngineDoneSelf());
    EXPECT_EQ(Engine().CheckLoadingReady(), -3);
}

TEST(EngineBattle, IsBuiltAsUsualWhenItsEndWasReportedMeanwhile)
{
    // Here Settle is set from within the set-up, so it belongs to this battle and has to survive
    // the building. The next test sets it before the set-up begins, and there it must be dropped.
    Kitchen kitchen(
        "A . T", {.mode = LockStepMode::Server, .beforeInit = [] { Engine().SetEnginePeriod(EnginePeriod::Settle); }});
    EXPECT_EQ(Engine().GetEnginePeriod(), EnginePeriod::Settle);
    EXPECT_FALSE(kitchen.At("T").JoinedRunningBattle()) << "what the map holds, scripts must not release";
}

TEST(EngineBattle, AReportThatComesAfterItsBattleDoesNotEndTheNext)
{
    Engine().SetEnginePeriod(EnginePeriod::Settle);
    const Kitchen next("A . T", {.mode = LockStepMode::Server});
    EXPECT_EQ(Engine().GetEnginePeriod(), EnginePeriod::Running);
}

TEST(EngineBattle, AForcedEndStopsTheSteps)
{
    Kitchen kitchen(TwoChefs);
    Engine().ForceEndBattle();
    kitchen.Run(3);
    EXPECT_EQ(kitchen.Step(), 2);
    // A forced end halts the counter but does not count as the battle having finished by itself,
    // unlike FlagEnd in the first test.
    EXPECT_FALSE(Engine().EngineDoneSelf());
}

TEST(EngineBattle, SeatsFollowTheRoomAndAMemberWithoutASlotGetsNoChef)
{
    // After the swap the member of team 2 comes first, so chef 0 is on TeamB, while player 1 and
    // the seat index move to 1. The added third member leaves the number of chefs at two.
    const auto reorder = []
    {
        std::swap(Room().GetPlayer()[0], Room().GetPlayer()[1]);
        Room().GetNewRoomPlayer(3, 1, 1);
    };
    Kitchen kitchen(TwoChefs, {.beforeInit = reorder});
    EXPECT_EQ(kitchen.Chef(0).GetTeam(), Team::TeamB);
    EXPECT_EQ(kitchen.Chef(1).PlayerId(), 1u);
    EXPECT_EQ(MoveableManager::Instance()->GetAllPlayers().size(), 2u);
    EXPECT_EQ(MoveableManager::Instance()->GetPlayerSeatIndex(), 1);
}

TEST(EngineBattle, ARoundStartsWithTheStagesUtensilsAndFoodsAndFreshSkills)
{
    struct Skills : ILuaSkillManager, ISkill
    {
        std::shared_ptr<ISkill> GenerateSkill(AbstractMoveable*, int) override
        {
            // The aliasing constructor with an empty owner gives a pointer that owns nothing. The
            // object lives on the test's stack, so an owning shared_ptr would delete it wrongly.
            return {std::shared_ptr<ISkill>(), this};
        }
        void reset() override { calls += "reset "; }
        void init() override { calls += "init "; }

        std::string calls;
        ScopedPlug<ILuaSkillManager> plug{*this};
    } skills;

    Kitchen kitchen(TwoChefs, {.stage = Stages::CustomerRace}, {{"battle_info", "id: 1002 battle_element_init_id: 1"}});
    const int plates = kitchen.At("P").ContentCount();
    ASSERT_GT(plates, 1);
    // The second pass starts from a round that was itself made by a reset, which shows that a
    // reset restores the full stock and can be repeated.
    for (int round = 0; round < 2; ++round)
    {
        EXPECT_EQ(kitchen.At("P").ContentCount(), plates);
        EXPECT_THAT(Kitchen::ElementsIn(kitchen.At("V")), ElementsAre(BoiledPotato));
        kitchen.Use("P");
        EXPECT_EQ(kitchen.At("P").ContentCount(), plates - 1);

        // Building the battle may already have called the skills, so the record starts empty just
        // before the reset.
        skills.calls.clear();
        const int step = kitchen.Step();
        Engine().SetEnginePeriod(EnginePeriod::FlagReset);
        kitchen.Run();
        // The run that handles FlagReset is spent on the reset: the counter stays put and the
        // period is back at Running.
        EXPECT_EQ(kitchen.Step(), step);
        EXPECT_EQ(Engine().GetEnginePeriod(), EnginePeriod::Running);
        EXPECT_FALSE(kitchen.Chef().HasContent());
        // Every skill handed out is the same object, so the text shows the order across them: a
        // reset is followed by its init before the next reset comes.
        EXPECT_EQ(skills.calls, "reset init reset init ");
    }
}

TEST(EngineBattle, ANewRoundBringsCarriedStationsHomeButNotFromTheBin)
{
    Kitchen kitchen(R"(s . u . w A T X
                       . . . . . . . .
                       s: Table { playerHandle: 2 putToTable: true }
                       u: Table { playerHandle: 2 putToTable: true }
                       w: Table { playerHandle: 2 putToTable: true })");
    const std::array stools{&kitchen.At("s"), &kitchen.At("u"), &kitchen.At("w")};
    // The three stools end up in different places: in a chef's hands, on another station and in
    // the bin.
    stools[0]->PutTo(&kitchen.Chef(), 0);
    stools[1]->PutTo(&kitchen.At("T"), 0);
    stools[2]->PutTo(&kitchen.At("X"), 0);

    Engine().SetEnginePeriod(EnginePeriod::FlagReset);
    kitchen.Run(2);
    for (const int i : {0, 1})
    {
        EXPECT_TRUE(stools[i]->IsAlive() && stools[i]->CanSelected());
        // Position follows the map text: s and u stand in columns 0 and 2, hence 2 * i, and the
        // upper of the two rows has z = 1.
        EXPECT_EQ(stools[i]->Position(), FPVector(2 * i, 0, 1));
    }
    EXPECT_FALSE(stools[2]->IsAlive());
}

TEST(EngineBattle, BadDataRefusesTheBattleAndLeavesNothingBehind)
{
    // The kitchen is a temporary, so it is gone again once its hash has been read. Equal hashes
    // before and after a refused battle show that the refusal left no state that changes the next
    // one.
    const auto soundHash = [] { return Kitchen(TwoChefs).Hash(); };
    const uint64_t before = soundHash();

    // spoil runs before initialisation, logged must appear among the errors, and rows replaces
    // table rows where the room itself is fine. Moving member 0 to team 2, for instance, leaves
    // nobody in TeamA, and the log has to name that team.
    struct Case
    {
        std::function<void()> spoil;
        std::string logged;
        TableRowTexts rows = {};
    };
    for (const Case& one :
         std::vector<Case>{
             {[] { Room().StageId = 77; }, "77"},
             {[] { Room().FramesPerSecond = 0; }, "0 frames per second"},
             {[] { Room().GetPlayer()[0]->teamId = 2; }, "TeamA"},
             {[] { Room().GetPlayer()[1]->teamId = 9; }, "team 9"},
             {[] { Room().GetNewRoomPlayer(5, 404, 1); }, "404"},
             {[] { Room().MissionId = Room().IsRequired = true; }, "1001"},
             {[] {}, "1001", {{"battle_info", "id: 1001 battle_mode: FIGHT_MODE_INVALID"}}},
         })
    {
        {
            // The extra scope destroys the refused kitchen before soundHash builds another one on
            // the same singletons.
            Kitchen kitchen(TwoChefs, {.beforeInit = one.spoil}, one.rows);
            EXPECT_FALSE(kitchen.Started()) << one.logged;
            EXPECT_THAT(kitchen.Errors(), HasSubstr(one.logged));
            EXPECT_EQ(Engine().GetEnginePeriod(), EnginePeriod::None);
        }
        EXPECT_EQ(soundHash(), before) << one.logged;
    }
}

TEST(EngineBattle, WhoFindsNoStartIsLeftOutAndLogged)
{
    // Too few starts cost only the surplus member its place. The same player 5 with 404 as second
    // argument makes the whole battle fail in the test above.
    Kitchen kitchen(TwoChefs, {.beforeInit = [] { Room().GetNewRoomPlayer(5, 1, 1); }});
    EXPECT_TRUE(kitchen.Started());
    EXPECT_THAT(kitchen.Errors(), HasSubstr("player 5 of team 1"));
}

TEST(EngineBattle, BadUtensilsAndFoodsAreLeftOut)
{
    const std::string onTable = R"(utensil_type: CONTAINER_TYPE_TABLE scene_container_id: "1")";
    Kitchen kitchen(
        TwoChefs, {},
        {{"battle_info", "id: 1001 battle_element_init_id: 1"},
         {"battle_kitchen_utensil", "id: 1 single_utensil_init_config_array: [{utensil_id: 404 utensil_count: 1 " +
                                        onTable + "}, {utensil_id: 1 utensil_count: 2000000000 " + onTable + "}]"},
         {"battle_element_init", R"(id: 1 single_element_init_config_array: [
                        {container_type: CONTAINER_TYPE_TABLE scene_container_id: "nowhere"},
                        {container_type: CONTAINER_TYPE_STOVE scene_container_id: "1" element_id_array: 22 element_container_type: CONTAINER_TYPE_POT},
                        {container_type: CONTAINER_TYPE_TABLE scene_container_id: "1" element_id_array: 10 element_container_type: CONTAINER_TYPE_TABLE}])"}});
    ASSERT_TRUE(kitchen.Started());
    EXPECT_EQ(kitchen.At("T1").ContentCount(), 1);
    // The tomato is the last of the three food entries, so its arrival shows that the bad entries
    // before it do not stop the list. The count of two thousand million must not be carried out
    // either.
    EXPECT_THAT(Kitchen::ElementsIn(kitchen.At("T1")), ElementsAre(Tomato));
    EXPECT_FALSE(kitchen.At("V").HasContent());
    EXPECT_THAT(kitchen.Errors(), HasSubstr("Not Found Match Controller. Id:nowhere"));
}

TEST(EngineBattle, EnteredAgainInTheSameRoomItIsTheSameBattle)
{
    Kitchen kitchen(TwoChefs, {.ownSeat = 1});
    const uint64_t first = kitchen.Hash();
    bool fired = false;
    // The pending timer and the changed factor are leftovers that clearing has to remove. At 1 ms
    // the timer would be due in the first step of the second battle, and would set fired.
    Engine().AddTimer(1, [&] { fired = true; });
    GNS::ConveySpeedFactor = 3;
    Engine().ForceEndBattle();
    Engine().ClearBattle();

    ASSERT_TRUE(Engine().InitBattle(Kitchen::MapOf(TwoChefs)));
    // One run brings the second battle to the point at which Kitchen handed over the first, so the
    // hashes can be compared.
    kitchen.Run();
    EXPECT_EQ(kitchen.Hash(), first);
    EXPECT_EQ(TeamManager::Instance()->SelfTeam(), Team::TeamB);
    EXPECT_EQ(GNS::ConveySpeedFactor, 1);
    EXPECT_FALSE(fired);
}

TEST(EngineBattle, KeepsItsTablesAndMembersUntilItIsCleared)
{
    const auto stageRow = [] { return DataManager::Instance()->Get<RES::PB_BattleInfo>(Stages::ScoreRace); };
    Kitchen kitchen(TwoChefs);
    kitchen.tables.Set("battle_info", "id: 1001 bgm: 5");
    DataManager::Instance()->Clear();
    // A weak pointer watches the member without keeping it alive, so after ClearRoom only the
    // battle's own hold can explain that it has not expired.
    const std::weak_ptr<RoomPlayer> member = Room().GetPlayer()[1];
    Room().ClearRoom();

    kitchen.Run(5);
    // The row was rewritten and the manager cleared, yet a lookup still yields the very row the
    // engine uses. Only after ClearBattle does it show the new bgm.
    EXPECT_EQ(stageRow(), Engine().DataStage());
    EXPECT_FALSE(member.expired());
    Engine().ClearBattle();
    EXPECT_EQ(stageRow()->bgm(), 5);
    EXPECT_TRUE(member.expired());
}

TEST(EngineBattle, RebuildingTheViewLeavesTheHashAlone)
{
    Kitchen kitchen(TwoChefs);
    const uint64_t before = kitchen.Hash();
    // Events are switched on so that the rebuild can send to the view; the hash must not take in
    // any of that.
    BattleDef::EventEnable = true;
    Engine().Rebuild();
    EXPECT_EQ(kitchen.Hash(), before);
    EXPECT_TRUE(EvolutionManager::Check());
}

TEST(EngineBattle, AFailingTimerIsLoggedAndTheNextOneRuns)
{
    Kitchen kitchen(TwoChefs);
    int firedAt = 0;
    Engine().AddTimer(50, [] { throw std::runtime_error("burnt"); });
    // Both timers are due in the same step, so the throw of the first must not cost the second its
    // turn. Two steps of about 33 ms are needed to pass 50 ms.
    Engine().AddTimer(50, [&] { firedAt = kitchen.Step(); });
    kitchen.Run(5);
    EXPECT_EQ(firedAt, 3);
    EXPECT_THAT(kitchen.Errors(), HasSubstr("burnt"));
}

} // namespace
} // namespace brigade
