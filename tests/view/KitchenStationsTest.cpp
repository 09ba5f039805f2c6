/*
 * Drives kitchen stations through the battle's logic or directly through their views, and checks
 * what a player would see and hear. Start builds a battle for a stage, Logic and ViewOf give the
 * two sides of a station by its map name, and Wait lets time pass so that animations, effects and
 * pending view changes catch up. Some effects are checked straight after the call because they
 * must be there at once, others after a Wait. A test that needs a second battle resets the first
 * one before it calls Start again.
 */
#include "ShownStations.h"
#include "battle/engine/SimulationScope.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/properties/PropertyData.h"
#include "events/EventToView.h"
#include "platform/collision/BoxCollider.h"
#include "platform/render/ParticleSystem.h"
#include "view/items/MonoWall.h"
#include "view/stations/MonoAutoSink.h"
#include "view/stations/MonoCustomer.h"

namespace brigade
{
namespace
{

using KitchenStationViews = ShownStations;

TEST_F(KitchenStationViews, ACookerAnimatesTheStatesThatItSkips)
{
    using enum KitchenUtensilState;
    // One step of the oven: the state to enter and the animator triggers which that step must
    // fire, in order.
    struct Change
    {
        KitchenUtensilState state;
        std::string triggers;
    };
    Start({.stage = Stages::SlotMachine});
    MonoStation& oven = ViewOf("O1");
    // Kept aside because the test first records bare triggers and later needs the real controller
    // back.
    const auto controller = AnimatorOf(oven).Controller();
    KeepTriggers(AnimatorOf(oven), R"(["PutIn", "Warning", "Burnt", "TakeOut"])");
    // The rows form a chain, each starting from the state the previous one left. From Idle
    // straight to OverCooked the animator still has to pass through PutIn and Warning, whereas
    // Complete after Working has no trigger of its own.
    for (const auto& [state, triggers] : std::vector<Change>{{Working, "PutIn"},
                                                             {Complete, ""},
                                                             {Warning, "Warning"},
                                                             {OverCooked, "Burnt"},
                                                             {Idle, "TakeOut"},
                                                             {Complete, "PutIn"},
                                                             {Idle, "TakeOut"},
                                                             {Warning, "PutIn Warning"},
                                                             {Idle, "TakeOut"},
                                                             {OverCooked, "PutIn Warning Burnt"}})
    {
        EXPECT_TRUE(oven.ChangeState(state));
        // Entering the same state again reports no change and must not add triggers to those taken
        // below.
        EXPECT_FALSE(oven.ChangeState(state));
        EXPECT_EQ(TakeTriggers(AnimatorOf(oven), {"PutIn", "Warning", "Burnt", "TakeOut"}), triggers);
    }

    // The sample's controller ends in the last of them.
    AnimatorOf(oven).SetController(controller);
    // Back to Idle first, so that the next call fires all three triggers at once and the real
    // controller has to work through them to Burnt.
    oven.ChangeState(Idle);
    Wait(0.5);
    oven.ChangeState(OverCooked);
    Wait(0.5);
    EXPECT_TRUE(AnimatorOf(oven).GetCurrentAnimatorStateInfo(0).IsName("Burnt"));
}

TEST_F(KitchenStationViews, AStageNeedNotHaveCustomers)
{
    // The table row has to be replaced before Start, which builds the battle from it.
    game.Tables().Set("battle_info", "id: 1001 customer_id_array: 0");
    Start({});
    const auto& table =
        Existing(MoveableManager::Instance()->GetFirstContainer(ContainerType::CustomerTable, Team::TeamA));
    // The customer table still gets its view; it just has nobody sitting at it.
    EXPECT_FALSE(ViewOf<MonoCustomer>(table).Npc());
}

TEST_F(KitchenStationViews, ACookerShowsItsRowsEffectsButSoundsOnlyForItsTeam)
{
    Start({.stage = Stages::SlotMachine});
    // O2 belongs to the other team: its smoke is seen by everyone, but its roar must stay silent
    // for the chef being watched.
    ViewOf("O2").ChangeState(KitchenUtensilState::Working);
    Wait(0.7);
    EXPECT_TRUE(Visible(ViewOf("O2"), "ChimneySmoke"));
    EXPECT_FALSE(Sounds("OvenRoar"));

    // Whoever watches the other team hears it, from now on and no longer.
    for (const int seat : {1, 0})
    {
        // The sound is checked without a Wait, so the change of the watched chef must switch a
        // roar that is already due on or off immediately.
        MonoMoveableManager::Instance()->ChangeLookPlayer(battle->Chef(seat).GetGuid());
        EXPECT_EQ(Sounds("OvenRoar"), seat == 1);
    }

    MonoStation& oven = ViewOf("O1");
    oven.ChangeState(KitchenUtensilState::Working);
    // The ignition is heard in the same call, while the roar is checked after 0.7 seconds of work.
    EXPECT_TRUE(Sounds("Ignite"));
    Wait(0.7);
    EXPECT_TRUE(Sounds("OvenRoar"));

    // Finishing swaps the whole set at once: roar and smoke end, the bell and the sparkle begin.
    oven.ChangeState(KitchenUtensilState::Complete);
    EXPECT_FALSE(Sounds("OvenRoar"));
    EXPECT_TRUE(Sounds("Ding"));
    EXPECT_FALSE(Visible(oven, "ChimneySmoke"));
    EXPECT_TRUE(Visible(oven, "Sparkle"));
}

TEST_F(KitchenStationViews, BuffsSpeedTheAnimatorUp)
{
    Start({.stage = Stages::SlotMachine});
    Kitchen::PutFood(Logic("O1"), {BakedTomato, BakedDough});
    // The bonus is added to a base factor of one, so 1 gives a speed ratio of 2, and the 2 below
    // gives 3. The battle has to play before the animator receives them.
    Logic("O1").Data()->AddPropOpValue(CPropType::StationRoastValue, PropOPType::P, 1);
    Logic("O1").Data()->AddPropOpValue(CPropType::StationWarningSpeed, PropOPType::P, 2);
    battle->Play();
    EXPECT_FLOAT_EQ(AnimatorOf(ViewOf("O1")).GetFloat("WorkSpeedRatio"), 2);
    EXPECT_FLOAT_EQ(AnimatorOf(ViewOf("O1")).GetFloat("WarningSpeedRatio"), 3);
}

TEST_F(KitchenStationViews, OnlyAPredictedBattleHasColliders)
{
    Start({});
    EXPECT_FALSE(SceneManager::FindComponent<BoxCollider>());
    battle.reset();

    Start({.mode = LockStepMode::Server});
    const BoxCollider* const box = ViewOf("T1").sceneObject->GetComponent<BoxCollider>();
    ASSERT_TRUE(box);
    EXPECT_FLOAT_EQ(box->size.x, 1);
    EXPECT_FLOAT_EQ(box->size.y, 2);
    // Switching physics off disables the collider but keeps the component, so box stays valid for
    // the check.
    ViewOf("T1").SetPhysicsActive(false);
    EXPECT_FALSE(box->Enabled());

    int walls = 0;
    for (const auto& [guid, view] : MonoMoveableManager::Instance()->All())
        walls += dynamic_cast<MonoWall*>(view.get()) && view->sceneObject->GetComponent<BoxCollider>();
    EXPECT_EQ(walls, 2);
}

TEST_F(KitchenStationViews, TheKnifeLiesOnTheEmptyBoard)
{
    Start({});
    MonoStation& board = ViewOf("K1");
    // Food placed by the test setup hides the knife without a sound. The put further down, which
    // names a chef, is the one that must be heard.
    Food& tomato = Kitchen::PutFood(Logic("K1"), {Tomato});
    EXPECT_FALSE(Visible(board, "knife"));
    EXPECT_FALSE(Sounds("PutDown"));

    Logic("K1").TakeContent(&tomato, 0);
    EXPECT_TRUE(Visible(board, "knife"));
    Logic("K1").PutContent(&tomato, battle->Chef().GetGuid(), true);
    EXPECT_TRUE(Sounds("PutDown"));
}

TEST_F(KitchenStationViews, TheSinkKeepsTwoPilesAndFoamsWhileOneIsDirty)
{
    Start({});
    auto& sink = ViewOf<MonoAutoSink>("S1");
    auto& rack = ViewOf("P1");
    ASSERT_GE(rack.Contents().size(), 2U);
    // Both plates are bound before either is taken, because taking one changes the rack's list and
    // its indexes.
    MonoMoveable& first = *rack.Contents()[0];
    MonoMoveable& second = *rack.Contents()[1];
    EXPECT_FLOAT_EQ(second.transform->LocalPosition().y, 0.05F);
    rack.TakeContent(first, 0);
    // Plates lie 0.05 apart, so the second one drops from 0.05 to 0 when the plate beneath it
    // leaves.
    EXPECT_FLOAT_EQ(second.transform->LocalPosition().y, 0);
    rack.TakeContent(second, 0);

    EXPECT_FALSE(Visible(sink, "Foam"));
    // PutContent2 and TakeContent2 work on the dirty pile at AttachPoint, PutContent on the washed
    // pile at AttachPoint2.
    sink.PutContent2(first, false);
    sink.PutContent2(second, false);
    EXPECT_EQ(second.transform->Parent(), sink.GetBindPoint("AttachPoint"));
    EXPECT_FLOAT_EQ(second.transform->LocalPosition().y, 0.05F);

    // Moving a plate from one pile to the other is what washing looks like to the view: the dirty
    // pile sinks, the puff plays, and the foam stays for the plate that is left.
    sink.TakeContent2(first);
    sink.PutContent(first, 0, false);
    EXPECT_FLOAT_EQ(second.transform->LocalPosition().y, 0);
    EXPECT_TRUE(Visible(sink, "Foam"));
    EXPECT_TRUE(Visible(sink, "FinishPuff")->GetComponent<ParticleSystem>()->IsPlaying());

    sink.TakeContent2(second);
    sink.PutContent(second, 0, false);
    EXPECT_FALSE(Visible(sink, "Foam"));
    EXPECT_EQ(first.transform->Parent(), sink.GetBindPoint("AttachPoint2"));
    // The plate washed first ends one step up in the finished pile, not at its foot.
    EXPECT_FLOAT_EQ(first.transform->LocalPosition().y, 0.05F);
}

TEST_F(KitchenStationViews, ANewRoundTakesTheFoamAwayWithTheDirtyPlates)
{
    Start({});
    for (int i = 0; i < 2; ++i)
    {
        auto& plate = *As<UtensilPlate>(Logic("P1").GetTopContent());
        // Taking the top plate off before the next pass makes GetTopContent return a different one
        // then.
        Logic("P1").TakeContent(&plate, 0);
        plate.ChangePlateState(PlateState::Dirty);
        Logic("S1").PutContent(&plate, 0, true);
    }
    Wait(0.1);
    EXPECT_TRUE(Visible(ViewOf("S1"), "Foam"));
    // The reset clears the dirty plates without washing them, so the foam has to go although no
    // plate was moved to the clean pile.
    Logic("S1").RoundReset();
    Wait(0.1);
    EXPECT_FALSE(Visible(ViewOf("S1"), "Foam"));
}

TEST_F(KitchenStationViews, ABoxKeepsOneModelOfItsFoodUntilTheBattleIsCleared)
{
    Start({});
    MonoStation& box = ViewOf("t1");
    const Handle<Transform> inside = box.GetBindPoint("InnerPoint");
    // An unknown food is reported and otherwise ignored: the box neither opens nor makes a sound.
    box.SpecialTakeOut(battle->Chef(1).GetGuid(), 999);
    EXPECT_TRUE(log.Has(LogLevel::Error, "MonoFoodBox ElementsModel:[999] is not exist."));
    EXPECT_FALSE(Sounds("OpenBox"));
    log.lines.clear();

    // Taking the same food twice must reuse the model, leaving one child instead of two.
    for (int i = 0; i < 2; ++i)
        box.SpecialTakeOut(battle->Chef(0).GetGuid(), Tomato);
    EXPECT_TRUE(Sounds("OpenBox"));
    EXPECT_EQ(inside->ChildCount(), 1);
    battle.reset();
    // The point is still readable after the battle is gone, so the box's own model outlives it and
    // must be handed back empty.
    EXPECT_EQ(inside->ChildCount(), 0);
}

TEST_F(KitchenStationViews, ABinnedStoolIsGoneEvenIfAllItsStepsRunInOneFrame)
{
    Start({.stage = Stages::School});
    // Held as a handle because the stool is gone from the battle by the time its model is checked.
    const Handle<SceneObject> model = ViewOf("s1").sceneObject;
    {
        // The scope covers just the change to the logic and ends before the battle runs.
        const SimulationScope step;
        Logic("s1").PutTo(&Logic("X1"), 0);
    }
    // Run advances three seconds of the battle before the view gets a frame, so the view meets the
    // end of the binning without having shown its steps.
    battle->Run(Seconds(3));
    Wait(0.1);
    ASSERT_TRUE(model);
    EXPECT_FALSE(model->ActiveInHierarchy());
}

TEST_F(KitchenStationViews, ABeltLightsOnlyItsLoadForEmptyHands)
{
    Start({.stage = Stages::LiveRace});
    MonoStation& belt = ViewOf(">1");
    const auto& load = ViewOf<MonoMoveable>(Kitchen::PutFood(Logic(">1"), {Fish}));
    auto& chef = ViewOf<MonoContainer>(battle->Chef());
    // The plate rack stands in for a chef with full hands, which saves having one pick something
    // up.
    MonoStation& fullHands = ViewOf("P1");

    belt.SetHighLight(true, false, &fullHands);
    EXPECT_TRUE(belt.Lighting);
    // The belt was still lit for full hands; the same call for empty hands must put that light out
    // and move it to the load.
    belt.SetHighLight(true, false, &chef);
    EXPECT_FALSE(belt.Lighting);
    EXPECT_TRUE(load.Lighting);
    belt.SetHighLight(false, false, &chef);
    EXPECT_FALSE(load.Lighting);
}

TEST_F(KitchenStationViews, AGuestCheersTowardsTheChef)
{
    // This table faces west.
    Start({.stage = Stages::Pve});
    auto& table = ViewOf<MonoCustomer>("G1");
    auto& chef = ViewOf<MonoContainer>(battle->Chef());
    // Joins the sides that are switched on, so two cheers at once would give a text that matches
    // no row.
    const auto cheers = [&]
    {
        const Animator& guest = AnimatorOf(table);
        return std::string(guest.GetBool("Cheer") ? "front" : "") + (guest.GetBool("Cheer_L") ? "left" : "") +
               (guest.GetBool("Cheer_R") ? "right" : "");
    };
    // Facing west, the guest has north on its right. An offset of 2 west and 1 north is about 27
    // degrees off its front and counts as front, 1 west and 2 south is about 63 degrees off and
    // counts as left, and a chef behind gets no cheer.
    for (const auto& [offset, side] : std::vector<std::pair<Vector3, std::string>>{
             {{-2, 0, 1}, "front"}, {{0, 0, 1}, "right"}, {{-1, 0, -2}, "left"}, {{1, 0, 0}, ""}})
    {
        chef.transform->SetPosition(table.Position() + offset);
        table.SetHighLight(true, false, &chef);
        EXPECT_EQ(cheers(), side);
        table.SetHighLight(false, false, &chef);
        EXPECT_EQ(cheers(), "");
    }
}

TEST_F(KitchenStationViews, AGuestFidgetsEatsAndLeavesWithTheBattle)
{
    Start({});
    auto& table = ViewOf<MonoCustomer>("G1");
    const Handle<Animator> guest = AnimatorOf(table);
    bool hasFidgeted = false;
    // The moment of the fidget is not fixed, so the test looks once a second and gives up after
    // 20.
    for (int second = 0; second < 20 && !hasFidgeted; ++second)
    {
        Wait(1);
        hasFidgeted = guest->GetCurrentAnimatorStateInfo(0).IsName("Rest");
    }
    EXPECT_TRUE(hasFidgeted);

    // A guest's face is on its -Z side, and the table to the north.
    const auto facesTable = [&] { return Visible(table, "Sitter")->Forward().z < 0; };
    Utensil& plate = Kitchen::PutUtensil(Logic("G1"), ContainerType::Plate);
    Wait(0.5);
    EXPECT_FALSE(facesTable()) << "nobody has served it just now";
    // The same plate is put down again, this time in the chef's name, which counts as serving. The
    // guest turns to the table within half a second and has turned back four seconds later.
    Logic("G1").TakeContent(&plate, 0);
    Logic("G1").PutContent(&plate, battle->Chef().GetGuid(), true);
    Wait(0.5);
    EXPECT_TRUE(facesTable());
    Wait(4);
    EXPECT_FALSE(facesTable());

    EventManager.DispatchEvent(EventToView::EVT_CUSTOMER_GET_SCORE, table.BindGuid);
    Wait(0.2);
    EXPECT_GT(Visible(table, "Gold")->GetComponent<ParticleSystem>()->ParticleCount(), 0);

    battle.reset();
    // The handle turns false because the guest itself is destroyed with the battle, not just
    // hidden.
    EXPECT_FALSE(guest);
    Start({.stage = Stages::LiveRace});
    EXPECT_EQ(ViewOf("G1").GetBindPoint("Npc")->ChildCount(), 0);
}

} // namespace
} // namespace brigade
