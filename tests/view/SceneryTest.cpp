/*
 * Tests what surrounds the chefs: the train, the curse that turns eliminated chefs to stone, the
 * throne, team colours, shadows, statues, station shakes and the labels on the floor grid. Show
 * starts a battle on a stage, while Make builds a lone model from a JSON blueprint. Time moves in
 * two ways: battle->Play runs the battle on by steps, and Frames runs screen frames only. Results
 * are read back from the scene, through positions, materials, child counts and the clips now
 * playing.
 */
#include "battle/engine/EngineBattle.h"
#include "battle/entities/AbstractContainer.h"
#include "battle/entities/MoveableManager.h"
#include "battle/stages/TeamController.h"
#include "battle/stages/TeamManager.h"
#include "core/Clock.h"
#include "events/EventBus.h"
#include "events/EventToView.h"
#include "framework/resources/ResManager.h"
#include "framework/resources/Theme.h"
#include "framework/sound/AudioManager.h"
#include "platform/FrameLoop.h"
#include "platform/render/Light.h"
#include "platform/render/Renderer.h"
#include "platform/scene/Blueprint.h"
#include "support/Existing.h"
#include "support/SavedGraphics.h"
#include "support/battle/ShownBattle.h"
#include "view/base/DB_RES_CONST.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/items/MonoTrain.h"
#include "view/scenery/LatticeDrawer.h"
#include "view/scenery/LiveRaceDeathUtil.h"
#include "view/scenery/LiveRaceThrone.h"
#include "view/scenery/StoneEventUtil.h"
#include "view/scenery/TweenAnimCurveAsset.h"
#include "view/scenery/TweenStationMoveWarning.h"

#include "common.pb.h"

#include <algorithm>
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace brigade
{

namespace
{

class Scenery : public testing::Test
{
protected:
    static constexpr int FirstKitchen = 1001, SushiBelt = 1003, PumpkinCamp = 1004;
    static constexpr int Whistle = 200011, Rolling = 200012;

    // emplace destroys the running battle before it builds the new one, so the two never overlap.
    void Show(int stage) { battle.emplace(game, RoomSetup{.stage = stage, .robots = ""}); }

    static SceneObject& Make(std::string_view model) { return Blueprint::Parse(model)->Instantiate(); }

    static void Frames(int count, double seconds = 0.05)
    {
        while (count-- > 0)
            FrameLoop::Run(seconds);
    }

    static MonoTrain& Train()
    {
        for (const auto& [guid, view] : MonoMoveableManager::Instance()->All())
            if (auto* const train = dynamic_cast<MonoTrain*>(view.get()))
                return *train;
        throw std::logic_error("no train");
    }

    static bool IsHeard(int sound)
    {
        return std::ranges::any_of(AudioManager::Instance()->Object().GetComponentsInChildren<AudioSource>(),
                                   [clip = ResManager::Load<AudioClip>(sound)](const AudioSource* source)
                                   { return source->Clip() == clip && source->IsPlaying(); });
    }

    static MonoPlayer& ChefOf(Team team)
    {
        const int guid = MoveableManager::Instance()->GetFirstContainer(ContainerType::Player, team)->GetGuid();
        return *MonoMoveableManager::Instance()->Find<MonoPlayer>(guid);
    }

    static void Eliminate(std::initializer_list<Team> teams)
    {
        // The teams are all marked first and then announced by a single event, so several chefs
        // can fall at once.
        for (const Team team : teams)
            TeamManager::Instance()->GetTeamController(team)->SetLose(true);
        EventManager.DispatchEvent(EventToView::EVT_BEGIN_DEATH_ANIM);
    }

    static bool IsStone(const Renderer& renderer)
    {
        return renderer.SharedMaterial() == ResManager::Load<Material>(DB_RES_CONST::Mat_ENDE_Stone);
    }

    static bool IsStone(Team team) { return IsStone(*ChefOf(team).MeshRenderers().front()); }

    SampleGame game;
    std::optional<ShownBattle> battle;
};

TEST_F(Scenery, TheTrainSoundsAndTurnsItsWheelsWhileItRuns)
{
    Show(PumpkinCamp);
    const Transform& wheel = *Train().transform->GetChild(1);
    for (int step = 0; step < Seconds(60) && Train().Position().x > 13; ++step)
    {
        // The train comes in with falling x. The wheel must not have turned by 10 degrees before x
        // is below 15; the loop ends at 13, which leaves two units for it to do so.
        ASSERT_TRUE(Train().Position().x < 15 || wheel.LocalEulerAngles().z < 10);
        battle->Play();
    }
    EXPECT_GT(wheel.LocalEulerAngles().z, 10);
    EXPECT_TRUE(IsHeard(Rolling));
    const auto expectRest = [&]
    {
        const Vector3 rest = wheel.LocalEulerAngles();
        Frames(5);
        EXPECT_EQ(wheel.LocalEulerAngles(), rest);
    };
    // With time at a standstill the wheels rest although the train is still under way. The scale
    // is global, so it goes back to 1 at once.
    Clock::SetTimeScale(0);
    expectRest();
    Clock::SetTimeScale(1);

    battle->Play(Seconds(3.5));
    EXPECT_NEAR(Train().Position().x, 6, 0.01);
    EXPECT_FALSE(IsHeard(Rolling));
    expectRest();

    Train().OnItemMoving(true);
    EngineBattle::Instance()->EndBattle();
    expectRest();
}

TEST_F(Scenery, TheTrainsScheduleLoopsAndLeavesNoSoundBehind)
{
    // The whistle sounds from 2.0 to 3.4 s, the wheels from 4 to 7 and from 37 to 40 s; a loop begins every 41 s.
    struct Frame
    {
        float from, to;
        bool whistles, rolls;
    };
    Show(PumpkinCamp);
    for (const Frame frame : {Frame{0, 1'999, false, false},
                              {1'999, 2'010, true, false},
                              {2'010, 4'100, false, true},
                              {4'100, 37'500, false, true},
                              {37'500, 43'010, true, false},
                              {43'010, 49'000, false, false},
                              {49'000, 78'500, false, true}})
    {
        // Each call covers the time from one moment to the next, and the checks look at its end.
        // 43'010 lies 2'010 ms into the second loop, so the whistle sounds; 78'500 lies 37'500 ms
        // in, so the wheels roll. One span may pass over the end of one sound and the start of
        // another, as from 4'100 to 37'500.
        Train().TrainStart(frame.from, frame.to);
        EXPECT_EQ(IsHeard(Whistle), frame.whistles) << frame.to;
        EXPECT_EQ(IsHeard(Rolling), frame.rolls) << frame.to;
    }
    Train().MonoRelease();
    EXPECT_FALSE(IsHeard(Rolling));
}

struct TrainWindow
{
    const char* name;
    // Milliseconds from the start of a loop. An end smaller than the start lies in the following
    // loop.
    int start, end;
    std::string_view heard; ///< '#' while it sounds, for each second of three loops
};

class TrainWindows : public Scenery, public testing::WithParamInterface<TrainWindow>
{
};

TEST_P(TrainWindows, AreOpenFromTheirStartToTheNextEnd)
{
    const TrainWindow& window = GetParam();
    // Doubled braces are how fmt writes a literal one. The start_time puts the first loop at 1000
    // ms.
    game.Tables().Set("train", fmt::format("id_key: 3 train_id: 1 start_time: 1000 loop_time: 5000 resource_id: 200012 "
                                           "resource_type: TRAIN_RESOURCE_TYPE_AUDIO "
                                           "play_time {{ start_time: {} end_time: {} }}",
                                           window.start, window.end));
    Show(PumpkinCamp);
    std::string heard;
    for (float time = 500; time < 15'500; time += 1000)
    {
        // The samples fall at 1500, 2500 and so on. Less the start_time of 1000, character i tells
        // of i + 0.5 seconds into the schedule, well away from the window edges, which lie on
        // whole seconds.
        Train().TrainStart(time, time + 1000);
        heard += IsHeard(Rolling) ? '#' : '.';
    }
    EXPECT_EQ(heard, window.heard);
}

// In the third row the window opens at 3 s and closes at 1 s of the next loop: open in seconds 3
// to 5, shut in 6 and 7, open again from 8. In the fourth the end falls on the next start, so once
// open it stays open. The last start lies beyond the loop of 5 s and never comes.
INSTANTIATE_TEST_SUITE_P(Scenery, TrainWindows,
                         testing::Values(TrainWindow{"EndsBeyondItsLoop", 0, 7000, "###############"},
                                         TrainWindow{"EndsWithItsLoop", 2000, 5000, "..#############"},
                                         TrainWindow{"SpansTwoLoops", 3000, 1000, "...###..###..##"},
                                         TrainWindow{"EndsWhereItStarts", 2000, 2000, "..#############"},
                                         TrainWindow{"StartsBeyondItsLoop", 6000, 7000, "..............."}),
                         [](const auto& test) { return test.param.name; });

TEST_F(Scenery, EliminatedChefsAreShotAndTurnToStone)
{
    Show(SushiBelt);
    auto& curse = Existing(SceneManager::FindComponent<LiveRaceDeathUtil>());
    const auto effects = [&] { return curse.GetTransform().ChildCount(); };

    Eliminate({Team::TeamB, Team::TeamC});
    // Two shots and one effect that stays. After the hits only the latter is left, and a later
    // victim brings the count to 2.
    EXPECT_EQ(effects(), 3);
    // 19 frames make 0.95 s, in which no shot has landed yet. The 1.6 s that follow are enough.
    Frames(19);
    EXPECT_FALSE(IsStone(Team::TeamB));
    Frames(5, 0.3);
    Frames(2);
    EXPECT_TRUE(IsStone(Team::TeamB) && IsStone(Team::TeamC));
    EXPECT_FALSE(IsStone(Team::TeamA));
    EXPECT_EQ(effects(), 1);

    Eliminate({Team::TeamD});
    EXPECT_EQ(effects(), 2);
    curse.Clear();
    EXPECT_EQ(effects(), 0);
}

TEST_F(Scenery, WhoIsOutWhileAShotFliesGetsHisOwn)
{
    Show(SushiBelt);
    Eliminate({Team::TeamB});
    Frames(24);
    Eliminate({Team::TeamC});
    Frames(60);
    EXPECT_TRUE(IsStone(Team::TeamB) && IsStone(Team::TeamC));
}

TEST_F(Scenery, WhoeverComesBackFindsTheEliminatedAsStone)
{
    Show(SushiBelt);
    Eliminate({Team::TeamB});
    // The views are built anew and no frame runs before the checks, so the stone must be there
    // from the start and not after a fresh shot.
    battle->BuildViews();
    EXPECT_TRUE(IsStone(Team::TeamB));
    EXPECT_FALSE(IsStone(Team::TeamA));
}

TEST_F(Scenery, TheThroneChangesOneChefOfALostTeamForFiveSeconds)
{
    Show(FirstKitchen);
    SceneObject& throne = Make(R"({"LiveRaceThrone": {}, "Animator": {"controller": {"triggers": ["Casting"],
        "states": {"Idle": {}, "Cast": {"length": 1, "events": [[0.5, "RatMagic"]]}},
        "transitions": [{"to": "Cast", "if": "Casting"}, {"to": "Idle"}]}}})");
    throne.GetComponent<LiveRaceThrone>()->Init();
    Eliminate({Team::TeamB});
    // The Cast animation fires its event 0.5 s in. At 0.25 s the chef is still himself; at 0.75 s
    // he is hidden, and a child of the throne stands in his place.
    Frames(5);
    EXPECT_TRUE(ChefOf(Team::TeamB).sceneObject->ActiveSelf());
    Frames(10);
    EXPECT_FALSE(ChefOf(Team::TeamB).sceneObject->ActiveSelf());
    ASSERT_EQ(throne.GetTransform().ChildCount(), 1);
    EXPECT_EQ(throne.GetTransform().GetChild(0)->Position(), ChefOf(Team::TeamB).Position());
    Frames(21, 0.25);
    EXPECT_EQ(throne.GetTransform().ChildCount(), 0);
}

TEST_F(Scenery, TheOwnKitchenHasTheSameColoursFromEitherSide)
{
    for (const int seat : {0, 2})
    {
        battle.emplace(game, RoomSetup{.stage = FirstKitchen, .robots = "", .ownSeat = seat});
        const Transform& surroundings = Existing(SceneManager::Find("Surroundings"), "Surroundings").GetTransform();
        const auto paintOf = [&](const char* name)
        { return Existing(Existing(surroundings.Find(name)).GetComponent<Renderer>()).SharedMaterial(); };
        // Accent_TeamA is in effect the colour of one's own side: from seat 2 it goes to WindowsB.
        EXPECT_EQ(paintOf(seat == 0 ? "WindowsA" : "WindowsB"), Theme::GetCommonMaterial("Accent_TeamA"));
        EXPECT_EQ(paintOf(seat == 0 ? "WindowsB" : "WindowsA"), Theme::GetCommonMaterial("Accent_TeamB"));
    }
}

TEST_F(Scenery, TheSunCastsTheShadowsOfTheGraphicsLevel)
{
    const SavedGraphics graphics;
    Show(FirstKitchen);
    EXPECT_EQ(Existing(Light::Sun()).shadows, LightShadows::Soft) << "before any level is applied";
    // The level set last stays in force, so the loop over all stages below runs at Middle and
    // expects hard shadows.
    for (const auto& [level, shadows] :
         {std::pair(RES::Low, LightShadows::None), {RES::High, LightShadows::Soft}, {RES::Middle, LightShadows::Hard}})
    {
        GraphicSettings::RefreshGraphicsQuality(level);
        Show(FirstKitchen);
        EXPECT_EQ(Existing(Light::Sun()).shadows, shadows);
    }
    for (const int stage : Stages::All)
    {
        Show(stage);
        EXPECT_EQ(Existing(Light::Sun()).shadows, LightShadows::Hard) << stage;
    }
}

TEST_F(Scenery, StoneGroupsCountFromOne)
{
    SceneObject& statues =
        Make(R"({"StoneEventUtil": {"StoneGroups": [{"StoneObjects": ["A"]}, {"StoneObjects": ["B"]}]},
        "children": [{"name": "A", "shapes": []}, {"name": "B", "children": [{"shapes": []}]}]})");
    Frames(1);
    // Of these only 2 names a group, the second; 0 and 3 lie outside and must change nothing. A
    // thus keeps its paint, while B is turned to stone through its nested child.
    for (const int index : {0, 2, 3})
        statues.GetComponent<StoneEventUtil>()->EnableStoneGroup(index);
    const auto renderers = statues.GetComponentsInChildren<Renderer>();
    EXPECT_FALSE(IsStone(*renderers.at(0)));
    EXPECT_TRUE(IsStone(*renderers.at(1)));
}

TEST_F(Scenery, ASecondMoveWarningKeepsTheFirstRestPose)
{
    Show(FirstKitchen);
    SceneObject& model =
        Make(R"({"position": [1, 0, 0], "TweenStationMoveWarning": {"AnimData": {"PositionXCurve": 0.5}}})");
    auto& warning = *model.GetComponent<TweenStationMoveWarning>();
    const auto placeAfter = [&](MoveSystemStepType step, double seconds)
    {
        warning.OnStationMoveWarning(static_cast<int>(step), 500);
        battle->Play(Seconds(seconds));
        return model.GetTransform().LocalPosition().x;
    };
    EXPECT_EQ(placeAfter(MoveSystemStepType::End, 0.2), 1);
    EXPECT_EQ(placeAfter(MoveSystemStepType::Start, 0.2), 1.5);
    // Comes 0.2 s into the first shake of 500 ms, while x is 1.5. Had the second shake taken that
    // as its rest pose, it would end at 1.5 and not at 1.
    EXPECT_EQ(placeAfter(MoveSystemStepType::Start, 1), 1);
}

TEST_F(Scenery, AStationThatShakesAtItsStartAndItsEndKeepsItsPlace)
{
    Show(FirstKitchen);
    SceneObject& model = Make(
        R"({"position": [1, 0, 0], "TweenStationMoveWarning": {"mStepType": "End", "AnimData": {"PositionXCurve": 0.5}}})");
    const auto shake = std::make_shared<TweenAnimCurveAsset>();
    shake->PositionXCurve = AnimationCurve({Keyframe{.value = 0.25F}});
    model.AddComponent<TweenStationMoveWarning>().SetAnimDataData(shake);
    const auto placeAfter = [&](MoveSystemStepType step, double seconds)
    {
        for (TweenStationMoveWarning* const warning : model.GetComponents<TweenStationMoveWarning>())
            warning->OnStationMoveWarning(static_cast<int>(step), 500);
        battle->Play(Seconds(seconds));
        return model.GetTransform().LocalPosition().x;
    };
    for (int run = 0; run < 2; ++run)
    {
        EXPECT_EQ(placeAfter(MoveSystemStepType::Start, 0.2), 1.25);
        // The Start shake of 500 ms is not over after 0.2 s. The offsets must not add up, which
        // would give 1.75: the End shake works from the rest pose of 1.
        EXPECT_EQ(placeAfter(MoveSystemStepType::End, 0.2), 1.5);
        battle->Play(Seconds(1));
        EXPECT_EQ(model.GetTransform().LocalPosition().x, 1);
    }
}

TEST_F(Scenery, AShakeEndsWithItsView)
{
    Show(FirstKitchen);
    SceneObject& model = Make(R"({"TweenStationMoveWarning": {"AnimData": {"PositionXCurve": 0.5}}})");
    MonoMoveable view;
    view.MonoRebind(model);
    view.ShowMoveWarning(static_cast<int>(MoveSystemStepType::Start), 5000);
    battle->Play(2);
    ASSERT_EQ(view.Position().x, 0.5);

    // Two steps are far less than the 5000 ms of the shake, so x can be back at 0 only because the
    // view was cleared.
    view.MonoClear();
    battle->Play(2);
    EXPECT_EQ(view.Position().x, 0);
}

TEST_F(Scenery, TheLatticeDrawerLabelsCellsWithTheirStations)
{
    Show(FirstKitchen);
    LatticeDrawer::GetDrawer().Init();
    const auto& labels = LatticeDrawer::GetDrawer().Labels();
    const auto at = [&](float x, float z) {
        return std::ranges::find(labels, Vector3{x, 0.5F, z}, &LatticeDrawer::Label::position);
    };
    // find compares positions exactly and gives end() for a cell without a label, so this has to
    // hold before the labels are read.
    ASSERT_TRUE(at(0, 6) != labels.end() && at(1, 3) != labels.end());
    // A cell with a station reads x, z and the station's guid; an empty one has only the
    // coordinates, as in "1:3".
    EXPECT_EQ(at(0, 6)->text,
              "0:6 | " + std::to_string(MoveableManager::Instance()->GetMoveableByKey("T1")->GetGuid()));
    EXPECT_FALSE(at(0, 6)->walkable);
    EXPECT_EQ(at(1, 3)->text, "1:3");
    EXPECT_TRUE(at(1, 3)->walkable);
}

} // namespace

} // namespace brigade
