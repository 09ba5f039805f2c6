/*
 * Plays battles and checks what the chefs' views do with them: animator flags and layers,
 * highlights, effects, markers and replaced models. ChefBattle first runs the battle for 3.5
 * seconds and then offers short moves, such as standing at a board or pressing the button, each
 * followed by a few steps so that the view can catch up. Some tests go through the battle in this
 * way, while others call the view's handlers directly to choose the kind and timing of an event.
 * The last test does the same for an npc.
 */
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/map/LatticeManager.h"
#include "battle/stages/npcs/Npc.h"
#include "frontend/ui/LuaUtils.h"
#include "platform/animation/Animator.h"
#include "platform/render/Renderer.h"
#include "platform/scene/Layers.h"
#include "platform/scene/SceneManager.h"
#include "support/Existing.h"
#include "support/battle/Kitchen.h"
#include "support/battle/LoggedBattle.h"
#include "view/camera/CameraControl.h"
#include "view/characters/AnimatorParameters.h"
#include "view/characters/MonoNpc.h"
#include "view/characters/MonoPlayer.h"
#include "view/characters/NewPlayerAnimator.h"
#include "view/characters/PlayerIndicatorArrow.h"
#include "view/flow/MonoMoveableManager.h"

#include <gtest/gtest.h>

namespace brigade
{
namespace
{

Animator& ActiveAnimatorOf(const MonoMoveable& view)
{
    // Searched for on each call, because replacing a model changes which rig answers. A view
    // without an animator makes at() throw.
    return *view.sceneObject->GetComponentsInChildren<Animator>().at(0);
}

struct ChefBattle : LoggedBattle
{
    // Tests that count seconds from the start of the battle have to add these 3.5.
    explicit ChefBattle(const RoomSetup& setup = {}) : LoggedBattle(setup) { Play(Seconds(3.5)); }

    MonoPlayer& ChefView(int seat = 0) const
    {
        return *MonoMoveableManager::Instance()->Find<MonoPlayer>(Chef(seat).GetGuid());
    }
    Animator& Rig() const { return ActiveAnimatorOf(ChefView()); }

    /// Sets the chef down south of the first kitchen's tomatoes, or east of a board.
    void StandAtTomatoes() { Stand({1, 0, 5}, 0); }
    void StandAtBoard() { Stand({1, 0, 4}, 270); }

    // Position and angle are set on the battle's chef, not on the view. The ten steps let the view
    // follow and choose the station in front.
    void Stand(FPVector position, FP angle)
    {
        Chef().SetPosition(position);
        Chef().SetAngle(angle);
        Play(10);
    }

    void Press()
    {
        Click(0);
        Play(3);
    }
};

TEST(ChefView, HighlightsWhatItFacesCarriesAndChops)
{
    ChefBattle battle;
    MonoPlayer& chef = battle.ChefView();
    battle.StandAtTomatoes();
    MonoMoveable* const box = chef.GetSelectedStation();
    ASSERT_TRUE(box);
    EXPECT_TRUE(box->Lighting);

    // Takes a tomato out of the box. Holding something sets Catch and gives animator layer 1 its
    // full weight.
    battle.Press();
    ASSERT_TRUE(chef.GetTopContent());
    EXPECT_TRUE(battle.Rig().GetBool("Catch"));
    EXPECT_EQ(battle.Rig().GetLayerWeight(1), 1);
    EXPECT_FALSE(chef.Knife()->ActiveSelf());

    battle.StandAtBoard();
    EXPECT_FALSE(box->Lighting);
    // The first press lays the tomato on the board, the second starts to cut it. Layer 1 has to
    // lose its weight then, or the carrying pose would cover the cutting arms.
    battle.Press();
    battle.Press();
    EXPECT_TRUE(battle.Rig().GetCurrentAnimatorStateInfo(0).IsName("Cut"));
    EXPECT_EQ(battle.Rig().GetLayerWeight(1), 0);
    EXPECT_TRUE(chef.Knife()->ActiveSelf());
    const float pace = battle.Rig().GetFloat(NewPlayerAnimationConfig::CutSpeedFloat);
    chef.AdjustCurrentSpeed(50);
    EXPECT_GT(battle.Rig().GetFloat(NewPlayerAnimationConfig::CutSpeedFloat), pace) << "a quick chef";
    // The chopping effect is not there at once, so some steps pass before it is looked for.
    battle.Play(15);
    EXPECT_TRUE(SceneManager::Find("Chop"));

    // Long enough for the cutting to finish. The state, the knife and the effect must then end by
    // themselves, without another press.
    battle.Play(Seconds(6));
    EXPECT_TRUE(battle.Rig().GetCurrentAnimatorStateInfo(0).IsName("Idle"));
    EXPECT_FALSE(chef.Knife()->ActiveSelf());
    EXPECT_FALSE(SceneManager::Find("Chop"));
    EXPECT_EQ(battle.Errors(), "");
}

TEST(ChefView, ArmsFollowTheHandsOnTheRun)
{
    ChefBattle battle;
    battle.Stand({1, 0, 3}, 270); // beside a table
    // The stick stays held for both rounds, so the chef is running when his hands are filled and
    // when they are emptied.
    battle.Stick(0, FPVector::Left);
    // The order matters: the first round puts food into his hands, and the second lays that same
    // food on the table by a press.
    for (const bool carries : {true, false})
    {
        if (carries)
            Kitchen::PutFood(battle.Chef(), {Tomato});
        else
            battle.Press();
        battle.Play();
        ASSERT_TRUE(battle.Chef().CheckInState(PlayerStateType::Run));
        ASSERT_EQ(battle.Chef().HasContent(), carries);
        EXPECT_EQ(battle.Rig().GetBool("Catch"), carries);
        EXPECT_EQ(battle.Rig().GetLayerWeight(1), carries ? 1 : 0);
    }
}

TEST(ChefView, OutlinesWhatItPassesByWhetherItMayUseIt)
{
    ChefBattle battle;
    const auto rednessOf = [](const std::string& key)
    {
        const int guid = LocalBattle::StationOf(key).GetGuid();
        // Stays at -1 when no renderer of the station has an entry in its property block, which is
        // how these checks recognise a station without an outline.
        float redness = -1;
        for (const Renderer* part :
             Existing(MonoMoveableManager::Instance()->Find(guid)).sceneObject->GetComponentsInChildren<Renderer>())
            if (!part->PropertyBlock().Entries().empty())
                redness = part->PropertyBlock().GetColor("_OutlineColor").r;
        return redness;
    };
    // Forbids this chef the use of K3. Its outline is then fully red, 1, while the permitted box
    // shows 0.22.
    LocalBattle::StationOf("K3").AddRestrictHandler(battle.Chef().GetGuid());

    battle.StandAtTomatoes();
    EXPECT_EQ(rednessOf("t1"), 0.22f);
    battle.StandAtBoard();
    EXPECT_EQ(rednessOf("K3"), 1);
    EXPECT_EQ(rednessOf("t1"), -1);
    // Nothing is within reach here, so the previous outline has to go although no new station
    // takes its place.
    battle.Stand({4, 0, 3}, 0);
    EXPECT_FALSE(battle.ChefView().GetSelectedStation());
    EXPECT_EQ(rednessOf("K3"), -1);

    battle.StandAtTomatoes();
    // A death while facing the box must remove the outline as well, since the chef no longer
    // selects anything.
    battle.ChefView().OnDeathHandle(DeathTriggerType::Normal, 1000, 1000, {});
    battle.Play(2);
    EXPECT_EQ(rednessOf("t1"), -1) << "he is gone";
}

TEST(ChefView, ItsSearchForAStationCreatesNoCell)
{
    ChefBattle battle;
    // Far outside the kitchen, where the map has no cell. AddGrid answers true for a cell it had
    // to create, so a lookup that had already added one would show up here.
    battle.ChefView().SetForcePosition({60, 0, 60});
    battle.ChefView().Update();
    EXPECT_TRUE(LatticeManager::Instance()->AddGrid(60, 60));
}

TEST(ChefView, EachKindOfDeathHasItsEffectAndItsMomentToVanish)
{
    struct Case
    {
        DeathTriggerType kind;
        const char* effect;
        // Steps the body remains in view after the death, give or take two. A null effect means
        // that there is none to look for.
        int visibleSteps;
    };
    ChefBattle battle;
    MonoPlayer& chef = battle.ChefView();
    CameraControl& camera = *CameraControl::Instance();
    for (const Case& death : {Case{DeathTriggerType::Normal, "DeathSmoke", 0},
                              {DeathTriggerType::Water, "Splash", 0},
                              {DeathTriggerType::Fire, "Blaze", 0},
                              {DeathTriggerType::Sky, nullptr, 30},
                              {DeathTriggerType::Electrocution, "Sparks", 60}})
    {
        SCOPED_TRACE(static_cast<int>(death.kind));
        chef.OnDeathHandle(death.kind, 2000, 3000, {5, 0, 2});
        EXPECT_TRUE(!death.effect || SceneManager::Find(death.effect));
        EXPECT_EQ(camera.Mode(), CameraMode::None);
        int steps = 0;
        // The limit of 70 lies above the longest expected time, 60, so a chef who never vanishes
        // fails the comparison instead of hanging the test.
        for (; chef.sceneObject->ActiveSelf() && steps < 70; ++steps)
            battle.Play(1);
        EXPECT_NEAR(steps, death.visibleSteps, 2);

        // Fills each case up to 70 steps in all; a fall from the sky, for example, gets about 40
        // more after its 30. The countdown must be showing by then, with the 3000 passed above
        // given as 3.
        battle.Play(70 - steps);
        const SceneObject* const countDown = SceneManager::Find("RebornCountDown");
        ASSERT_TRUE(countDown);
        EXPECT_EQ(countDown->GetComponent<Animator>()->GetFloat("CountDown"), 3);
        // While he is away the camera looks at the place of his return, not at the hidden body.
        EXPECT_EQ(camera.TargetTransform.Get(), chef.WaitForRebornTrans());

        battle.Play(90);
        // Besides moving the chef, rebirth has to clear up after the death: the countdown goes,
        // the marker and the camera's target return and HitLightning is reset. Otherwise the next
        // case would start from a wrong state.
        chef.OnRebornHandle({5, 0, 2});
        EXPECT_EQ(chef.Position(), (Vector3{5, 0, 2}));
        EXPECT_EQ(camera.TargetMono(), &chef);
        EXPECT_TRUE(SceneManager::Find("Indicator"));
        EXPECT_FALSE(SceneManager::Find("RebornCountDown"));
        EXPECT_FALSE(battle.Rig().GetBool("HitLightning"));
    }
    EXPECT_EQ(battle.Errors(), "");
}

TEST(ChefView, WaitsForItsRebirthWhereThatDrifts)
{
    ChefBattle battle({.stage = Stages::School, .ownSeat = 1});
    const auto place = [&] { return battle.Chef(1).RebornPosition(); };
    const FPVector start = place();
    // Waits until the place of rebirth begins to move; the step limit keeps the loop from running
    // on if it does not.
    while (place() == start && battle.Step() < Seconds(40))
        battle.Play();
    battle.ChefView(1).OnDeathHandle(DeathTriggerType::Water, 100, 1000, start);
    battle.Play(6);

    const Transform& ring = SceneManager::Find("RebornCountDown")->GetTransform();
    for (int step = 0; step < 20; ++step)
    {
        // The ring is compared with the current place at each step, and the camera's target with
        // the ring. A small lag of under 0.2 is allowed.
        EXPECT_LT(Length(ring.Position() - place().GetVector()), 0.2f);
        EXPECT_EQ(CameraControl::Instance()->TargetTransform->Position(), ring.Position());
        battle.Play();
    }
    // Without this the loop above would also pass for a ring at rest over a place that had not
    // moved.
    EXPECT_GT(Length(ring.Position() - start.GetVector()), 0.5f);
}

TEST(ChefView, AnEarlyRebirthEndsTheDeath)
{
    ChefBattle battle;
    MonoPlayer& chef = battle.ChefView();
    chef.OnDeathHandle(DeathTriggerType::Trap, 2000, 3000, {});
    battle.Play(5);
    // Comes five steps into the death, long before its delays are over. The 70 steps that follow
    // give its remaining stages time to come due, and none may hide the chef, show a countdown or
    // move the camera.
    chef.OnRebornHandle(battle.Chef().Position());
    battle.Play(70);

    EXPECT_TRUE(chef.sceneObject->ActiveSelf());
    EXPECT_TRUE(battle.Rig().GetCurrentAnimatorStateInfo(0).IsName("Idle"));
    EXPECT_FALSE(SceneManager::Find("RebornCountDown"));
    EXPECT_EQ(CameraControl::Instance()->TargetTransform, chef.transform);
}

TEST(ChefView, AReplacementModelTakesOverTheHandsAndGivesThemBack)
{
    constexpr int OtherChef = 120003;
    ChefBattle battle;
    MonoPlayer& chef = battle.ChefView();
    battle.StandAtTomatoes();
    battle.Press();
    Animator& own = battle.Rig();

    // The last of them is the first again, back from the pool.
    for (const int model : {OtherChef, OtherChef + 1, OtherChef})
        ASSERT_TRUE(chef.ReplaceModel(model));
    EXPECT_FALSE(own.Object().ActiveSelf());
    // The food in his hands has to move to the new model. Left below the hidden one, it would be
    // inactive in the hierarchy.
    ASSERT_TRUE(chef.GetTopContent());
    EXPECT_TRUE(chef.GetTopContent()->sceneObject->ActiveInHierarchy());
    EXPECT_TRUE(battle.Rig().GetBool("Catch"));
    // Set while the replacement is showing, yet expected on the own rig afterwards: flags are
    // carried over when models change, in both directions.
    chef.PlayAnimator("Dizzy", AnimatorKind::Bool, true);

    chef.ResumeModel();
    EXPECT_EQ(&battle.Rig(), &own);
    EXPECT_TRUE(own.GetBool("Dizzy"));
    EXPECT_TRUE(chef.GetTopContent()->transform->IsBelow(own.GetTransform()));
}

TEST(ChefView, AReleasedModelGoesBackAsItCame)
{
    ChefBattle battle;
    MonoPlayer& chef = battle.ChefView(1);
    // Handles, because these objects are looked at again after the view has let go of them.
    const Handle<Renderer> renderer = chef.MeshRenderers().at(0);
    const auto material = renderer->SharedMaterial();
    const Handle<SceneObject> rig = ActiveAnimatorOf(chef).Object();
    const Handle<SceneObject> rod = chef.FishingRod();
    ASSERT_TRUE(chef.FishingRodNode());
    chef.SetMaterial(std::make_shared<Material>(*material));
    // Done twice so that a view which remembered the latest material instead of the first would
    // give back the wrong one.
    chef.SetMaterial(std::make_shared<Material>(*material));
    chef.ReplaceModel(120011);

    chef.MonoRelease();
    EXPECT_EQ(renderer->SharedMaterial(), material);
    // The replacement had switched the own rig off, so release must switch it on again. The rod
    // must not stay attached either, or the next user of the model would receive it too.
    EXPECT_TRUE(rig->ActiveSelf());
    EXPECT_FALSE(rod->GetTransform().IsBelow(rig->GetTransform()));
}

TEST(ChefView, AModelGoesBackWithoutItsSkin)
{
    ChefBattle battle;
    MonoPlayer& chef = battle.ChefView(1);
    const Handle<Renderer> renderer = chef.MeshRenderers().at(0);
    const auto plain = renderer->SharedMaterial();
    // Asking for the renderer's own material yields one that differs from the plain one. Release
    // has to put the plain one back, or the pooled model would keep this chef's look.
    ASSERT_NE(renderer->OwnMaterial(), plain);

    chef.MonoRelease();
    EXPECT_EQ(renderer->SharedMaterial(), plain);
}

TEST(ChefView, AnObserverSeesARingUnderEveryChefAndNoHeadArrow)
{
    ChefBattle battle({.mode = LockStepMode::Observer});
    for (int seat = 0; seat < 4; ++seat)
        EXPECT_EQ(battle.ChefView(seat).sceneObject->GetComponentsInChildren<PlayerIndicatorArrow>().size(), 1u);
    EXPECT_FALSE(SceneManager::Find("HeadArrow"));
    EXPECT_EQ(battle.Errors(), "");
}

TEST(ChefView, PendantsOnAToeLeaveFootprints)
{
    // Runs before the battle is initialised, so the chef's view is built with the pendants on.
    const auto wearBoots = []
    {
        GameRoom::Instance()->GetSelfPlayer()->pendant_ids = {0, 1};
        // One that was shown in a panel before keeps its layer in the pool.
        LuaUtils::DestroyObj(LuaUtils::CreateObj(120021, nullptr, "UI"));
    };
    ChefBattle battle({.beforeInit = wearBoots});
    const auto count = []
    {
        // Counts prints that are active and on the default layer. A pendant that came out of the
        // pool still on the UI layer would be missing from the count.
        return std::ranges::count_if(Renderer::All(),
                                     [](const Renderer* it) {
                                         return it->Object().Name() == "Bootprint" && it->IsActiveAndEnabled() &&
                                                it->Object().Layer() == Layers::Default;
                                     });
    };
    EXPECT_EQ(count(), 2);
    // Called directly in place of a step in the running animation. The two prints on the boots
    // become three, and the new one is gone 3.2 seconds later.
    battle.Rig().GetComponent<NewPlayerAnimator>()->Foot_L();
    EXPECT_EQ(count(), 3);
    battle.Play(Seconds(3.2));
    EXPECT_EQ(count(), 2);
}

TEST(ChefView, OnlyTheOwnChefIsMarkedAndItsHeadArrowGoesAfterSixSeconds)
{
    ChefBattle battle;
    EXPECT_TRUE(SceneManager::Find("Indicator")->GetTransform().IsBelow(*battle.ChefView().transform));
    EXPECT_FALSE(battle.ChefView(1).transform->Find("HeadArrow"));
    EXPECT_TRUE(battle.ChefView().transform->Find("HeadArrow"));
    // With the 3.5 seconds from the constructor this makes 6.5, just past the six that the arrow
    // lasts.
    battle.Play(Seconds(3));
    EXPECT_FALSE(SceneManager::Find("HeadArrow"));
}

TEST(NpcView, ItsStatesSetTheAnimator)
{
    LoggedBattle battle({.stage = Stages::Endless});
    const auto npcs = MoveableManager::Instance()->GetAllContainers(ContainerType::Npc);
    ASSERT_FALSE(npcs.empty());
    const int guid = npcs[0]->GetGuid();
    MonoNpc& marmot = *MonoMoveableManager::Instance()->Find<MonoNpc>(guid);
    const Animator& animator = ActiveAnimatorOf(marmot);
    // The digits stand for Run, Take and Throw in that order, so 110 is running with something in
    // hand. The states follow one another on the same animator, which also shows that each clears
    // what the one before had set: Put drops Take, and Idle drops Throw.
    for (const auto& [state, flags] : {std::pair{NpcState::Take, "010"},
                                       {NpcState::Run, "110"},
                                       {NpcState::Put, "101"},
                                       {NpcState::Stop, "001"},
                                       {NpcState::Idle, "000"}})
    {
        marmot.ChangeNpcState(state);
        std::string shown;
        for (const char* name : {"Run", "Take", "Throw"})
            shown += animator.GetBool(name) ? '1' : '0';
        EXPECT_EQ(shown, flags);
    }
}

} // namespace
} // namespace brigade
