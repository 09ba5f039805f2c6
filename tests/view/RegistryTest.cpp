/*
 * Tests the registry that finds views by guid, together with the views in it: progress bars,
 * highlights, stacked contents, pooled instances and sounds. The tests often play the simulation's
 * part by sending EventToView messages, some for entities that only the views know, and then look
 * at the view found under the guid. What the views tell the interface about progress bars is
 * caught by two subscriptions and gathered as text in bar, which exchange empties as it is read.
 * Delays and sound loops advance as battle.Play runs steps.
 */
#include "battle/engine/EngineBattle.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "framework/resources/InstancePoolManager.h"
#include "platform/FrameLoop.h"
#include "platform/scene/VectorMath.h"
#include "support/CapturedLog.h"
#include "support/Existing.h"
#include "support/battle/ShownBattle.h"
#include "view/base/MonoContainer.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/HighLightUtil.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/flow/MonoSoundManager.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

namespace brigade
{
namespace
{

/// The first kitchen with four idle chefs; seats 0 and 1 are team A.
class ViewRegistry : public testing::Test
{
protected:
    static constexpr int AnySound = 30003029;
    static constexpr int OtherSound = 30003032;
    static constexpr int AnyEffect = 30004012;
    static constexpr int NewGuid = 900000;

    int Chef(int seat) const { return battle.Chef(seat).GetGuid(); }

    MonoContainer& FirstView(ContainerType type, Team team = Team::TeamA) const
    {
        return Existing(
            views.Find<MonoContainer>(Existing(MoveableManager::Instance()->GetFirstContainer(type, team)).GetGuid()));
    }

    /// A plate that only the views know.
    MonoContainer& NewPlate(int guid)
    {
        EventManager.DispatchEvent(EventToView::EVT_UTENSIL_NEW, guid, Team::TeamA, ContainerType::Plate);
        return *views.Find<MonoContainer>(guid);
    }

    static std::size_t InstancesOut() { return InstancePoolManager::Instance()->PathsOfInstancesOut().size(); }

    static bool IsLooping()
    {
        return SceneManager::FindComponent<AudioSource>(
            [](const AudioSource& source)
            { return source.IsPlaying() && source.Clip()->Name().find("refused") != std::string::npos; });
    }

    // Builds words such as "blue99 " or "red0 "; a whole float prints without decimals. OnClear
    // adds "off ", so the order of the calls can be read from the text.
    void OnUpdate(Transform*, float progress, bool red) { bar += fmt::format("{}{} ", red ? "red" : "blue", progress); }
    void OnClear(Transform*) { bar += "off "; }

    // The order of these members matters: game precedes the battle built from it, and bar precedes
    // the subscriptions that write to it, so it also outlives them.
    CapturedLog log;
    SampleGame game;
    ShownBattle battle{game, {}};
    MonoMoveableManager& views = *MonoMoveableManager::Instance();
    std::string bar; ///< what the interface was told
    Subscription update =
        EventManager.Subscribe(EventViewToView::EVT_UPDATE_SLIDER, Listen<&ViewRegistry::OnUpdate>(this));
    Subscription clear =
        EventManager.Subscribe(EventViewToView::EVT_CLEAR_SLIDER, Listen<&ViewRegistry::OnClear>(this));
};

// Blue is finished at 100 and red at 0, and a finished bar stays hidden unless a bar of the other
// colour was showing. So red 0 says nothing at the start, gives "off red0 " after blue 10, and
// just "off " after red 40. The rows build on each other, because the view keeps its last state.
TEST_F(ViewRegistry, ProgressBarRisesInBlueAndFallsInRed)
{
    const struct
    {
        int progress;
        bool red;
        const char* told;
    } steps[] = {{100, false, ""},         {0, true, ""},          {99, false, "blue99 "}, {100, false, "off "},
                 {10, false, "blue10 "},   {0, true, "off red0 "}, {50, true, "red50 "},   {100, false, "off blue100 "},
                 {40, true, "off red40 "}, {0, true, "off "}};
    MonoMoveable& view = FirstView(ContainerType::Table);
    for (const auto& step : steps)
    {
        view.ResetProgress(step.progress, step.red);
        EXPECT_EQ(std::exchange(bar, ""), step.told) << step.progress;
    }
}

TEST_F(ViewRegistry, OnlyTheWatchedChefsProgressShows)
{
    const int table = FirstView(ContainerType::Table).GetBindGUID();
    EventManager.DispatchEvent(EventToView::EVT_UPDATE_OWNER_PROGRESS, table, Chef(0), FP(10));
    // Chef 2 is not watched yet, so his 20 is kept without being shown, and appears when the view
    // changes to him.
    EventManager.DispatchEvent(EventToView::EVT_UPDATE_OWNER_PROGRESS, table, Chef(2), FP(20));
    EXPECT_EQ(std::exchange(bar, ""), "blue10 ");

    views.ChangeLookPlayer(Chef(2));
    EXPECT_EQ(std::exchange(bar, ""), "off blue20 ");
    EXPECT_TRUE(views.CheckLookSameTeam(Team::TeamB));

    views.ChangeGodView(true);
    EXPECT_FALSE(views.CheckLookPlayer(Chef(2)) || views.CheckLookSameTeam(Chef(2)) ||
                 views.CheckSelfSameTeam(Team::TeamA));
    EXPECT_TRUE(views.CheckSelfPlayer(Chef(0)));
    views.ChangeGodView(false);
    // Nothing has emptied bar since before god view, so this text covers both switches together.
    EXPECT_EQ(bar, "off blue20 ");
}

TEST_F(ViewRegistry, MissesAreLoggedAndIgnored)
{
    EXPECT_FALSE(views.GetMonoMoveable<MonoPlayer>(FirstView(ContainerType::Table).GetBindGUID()));
    EXPECT_TRUE(log.Has(LogLevel::Error, "type = MonoPlayer, type = MonoStation"));
    EventManager.DispatchEvent(EventToView::EVT_ITEM_MOVING, 7, true);
    EXPECT_TRUE(log.Has(LogLevel::Error, "No entity found in _monoMoveables, guid = 7"));

    // No node, no row, and a model for which there is no view.
    const std::size_t before = InstancesOut();
    EventManager.DispatchEvent(EventToView::EVT_STATION_NEW, NewGuid, Team::TeamA, StationType::Table,
                               std::vector{9999});
    EventManager.DispatchEvent(EventToView::EVT_UTENSIL_NEW, NewGuid, Team::TeamA, ContainerType::Table);
    EventManager.DispatchEvent(EventToView::EVT_STATION_CUSTOM_NEW, NewGuid, Team::TeamA, StationType::Wall, AnyEffect);
    EXPECT_FALSE(views.Find(NewGuid));
    // Whatever a failed creation took from the pool must have gone back.
    EXPECT_EQ(InstancesOut(), before);
}

TEST_F(ViewRegistry, ContentKeepsItsYawAndScaleAndTakesTheHighlight)
{
    MonoContainer& table = FirstView(ContainerType::Table);
    MonoContainer& plate = NewPlate(NewGuid);
    MonoContainer& below = NewPlate(NewGuid + 1);
    table.PutContent(plate, 0, true);
    plate.SetScale({2, 2, 2});
    // Only the yaw of 70 survives being put down; the pitch of 20 is dropped, and the scale of 2
    // stays.
    plate.transform->SetEulerAngles({20, 70, 0});
    table.TakeContent(plate, 0);

    // The highlight is set while the plate is off the table, so the plate has to take it over on
    // arrival.
    table.SetHighLight(true, true, nullptr);
    table.PutContent(plate, 0, true);
    table.PutContent(below, 0, false);
    EXPECT_EQ(table.GetTopContent(), &plate);
    EXPECT_TRUE(plate.Lighting);
    EXPECT_LT(Length(plate.Position() - table.AttachPoint->Position()), 1e-4F);
    EXPECT_LT(Length(plate.transform->Forward() - FromEuler({0, 70, 0}) * Vector3{0, 0, 1}), 1e-3F);
    EXPECT_EQ(plate.Scale().x, 2);
}

TEST_F(ViewRegistry, ReleaseReturnsEverythingOnceAndSparesTheContents)
{
    const Handle<MonoContainer> content = NewPlate(NewGuid + 1);
    const std::size_t before = InstancesOut();
    const Handle<MonoContainer> plate = NewPlate(NewGuid);
    plate->PutContent(*content, 0, true);
    plate->DestroyDelay(PooledObject(AnyEffect), 100);
    plate->DestroyDelay(PooledObject(AnyEffect), 1000);
    plate->ChangeFx(AnyEffect);
    battle.Play(3);
    // The plate itself, two delayed effects and the one from ChangeFx make 4. By the fifth step
    // the delay of 100 is over and one effect is back.
    EXPECT_EQ(InstancesOut(), before + 4);
    battle.Play(2);
    EXPECT_EQ(InstancesOut(), before + 3);

    EventManager.DispatchEvent(EventToView::EVT_ENTITY_REMOVE, NewGuid);
    EXPECT_FALSE(plate);
    // Removal has returned the plate, the second delayed effect and the one from ChangeFx. The
    // content stays out, as it was created before the count was taken.
    EXPECT_EQ(InstancesOut(), before);
    EXPECT_TRUE(content->sceneObject->ActiveInHierarchy());

    // The same instance again, which the cancelled delay must leave alone.
    const PooledObject reused(AnyEffect);
    battle.Play(Seconds(1));
    EXPECT_TRUE(reused->ActiveSelf());
}

TEST_F(ViewRegistry, SoundsAreHeardByWhomTheyConcern)
{
    using enum PB_SoundVisibility;
    MonoSoundManager& sounds = *MonoSoundManager::Instance();
    const auto isHeard = [&](PB_SoundVisibility visibility, int argument)
    {
        sounds.StopSound();
        return sounds.PlaySound(AnySound, visibility, argument, false) != nullptr;
    };

    views.ChangeLookPlayer(Chef(2));
    // Chef 2 belongs to team 2. The argument is a team for SELF_TEAM and a guid for SELF; TEAM_1
    // goes by its argument and not by who is watched.
    EXPECT_TRUE(isHeard(SELF_TEAM, 2) && isHeard(SELF, Chef(2)) && isHeard(TEAM_1, 1) && isHeard(ALL, -1));
    EXPECT_FALSE(isHeard(SELF_TEAM, 1) || isHeard(SELF, Chef(0)) || isHeard(TEAM_1, 2));
    views.ChangeGodView(true);
    EXPECT_TRUE(isHeard(SELF_TEAM, 1) && isHeard(SELF, Chef(0)));
    EngineBattle::Instance()->SetEngineLoadingReady(false);
    EXPECT_FALSE(isHeard(ALL, -1));
}

TEST_F(ViewRegistry, WorkingLoopStartsLateAndNeverOutlivesItsState)
{
    constexpr auto Working = KitchenUtensilState::Working;
    MonoContainer& table = FirstView(ContainerType::Stove);
    table.PlayStartLoopSound(Working, OtherSound, AnySound);
    EXPECT_FALSE(IsLooping());
    battle.Play(Seconds(0.6));
    EXPECT_TRUE(IsLooping());

    // Stopping does not ask who is watched.
    views.ChangeLookPlayer(Chef(2));
    table.PlayStartLoopSound(Working, 0, 0);
    EXPECT_FALSE(IsLooping());

    views.ChangeLookPlayer(Chef(0));
    table.PlayStartLoopSound(Working, OtherSound, AnySound);
    // The qualified name calls the base version and skips any override. The state changes while
    // the loop is still waiting to start, so it must not start later.
    table.MonoContainer::ChangeState(KitchenUtensilState::Complete);
    battle.Play(Seconds(0.6));
    EXPECT_FALSE(IsLooping());
}

TEST_F(ViewRegistry, HighlightWeightsReachTheChefOnlyInALocalBattle)
{
    HighLightUtil::Instance()->SetWeights(3, 4);
    EXPECT_EQ(battle.Chef().GetHighlightOptions().DegreeWeight, FP(3));
    EngineBattle::Instance()->SetLockStepMode(LockStepMode::Server);
    HighLightUtil::Instance()->SetWeights(5, 6);
    // Still 3 and not 5: in server mode the new weights stop short of the simulated chef.
    EXPECT_EQ(battle.Chef().GetHighlightOptions().DegreeWeight, FP(3));
}

} // namespace
} // namespace brigade
