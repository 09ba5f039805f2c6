/*
 * Plays battles with their views attached and checks what the stage flow does and when: panels,
 * camera modes, input, music, the end, and whom an eliminated player watches. The fixture plugs
 * itself in as client and scripts and listens to four events; each of these callbacks appends a
 * word to one string, so Told() gives order and number in a single comparison. Two clocks matter
 * here: battle.Play() advances the battle, while Wait() runs frames without a battle step of its
 * own.
 */
#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/player/Player.h"
#include "battle/stages/TeamController.h"
#include "battle/stages/TeamManager.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "framework/sound/AudioManager.h"
#include "platform/FrameLoop.h"
#include "platform/animation/Animation.h"
#include "platform/animation/Animator.h"
#include "support/CapturedLog.h"
#include "support/SavedValue.h"
#include "support/battle/ShownBattle.h"
#include "view/camera/CameraControl.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/BaseMonoManager.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/flow/MonoStageManager.h"
#include "view/ports/ViewClient.h"
#include "view/ports/ViewScripts.h"

#include <gtest/gtest.h>

#include <set>

namespace brigade
{
namespace
{

class StageFlow : public testing::Test, Plugged<ViewClient, ViewScripts>
{
protected:
    StageFlow()
    {
        // The tests read these times as milliseconds on the battle clock and place their checks
        // around them: 1.8 s lies between the first two, 3.8 s between the last two, and 4.3 s
        // after them all. Change a number and those stops have to move with it.
        for (const char* const id : {"1001", "1003"})
            game.Tables().Set("battle_info", std::string("id: ") + id +
                                                 " begin_camera_anim_time: 1000 "
                                                 "begin_show_ready_cook_time: 2000 begin_show_joystick_time: 4000");
    }

    // Runs one frame of 1/30 s for every count that Seconds() returns. It leaves the battle's step
    // alone, so view timers and routines run on while the opening, which follows the battle clock,
    // stands still.
    static void Wait(double seconds)
    {
        for (int i = 0; i < Seconds(seconds); ++i)
            FrameLoop::Run(1.0 / 30);
    }

    static bool IsWorldStopped()
    {
        // The first animator stands for the whole world, so there must be at least one below the
        // scene root. APauseFreezesEveryMovementAndNothingAfterIt looks at all of them.
        return BaseMonoManager::Instance()->SceneRoot->GetComponentsInChildren<Animator>().front()->speed == 0;
    }

    static void Eliminate(Team team)
    {
        // The flag comes before the event, so a listener that asks the team's controller during
        // the dispatch already finds the team lost.
        TeamManager::Instance()->GetTeamController(team)->SetLose(true);
        EventManager.DispatchEvent(EventToView::EVT_TEAM_LIVERACE_FAILED, team);
    }

    /// What has happened since the last call.
    std::string Told() { return std::exchange(mTold, ""); }

    CapturedLog log;
    SampleGame game;

private:
    void ChangeState2GameMain() override
    {
        mTold += "lobby ";
        EngineBattle::Instance()->ClearBattle(); // from inside a routine that this cancels
    }
    // The id is told as digits and a space: panel 30001027 gives "30001027 ".
    void ShowPanel(int panelId) override { mTold += std::to_string(panelId) + " "; }
    void OpenTipWithError(std::string_view key, bool) override { mTold += std::string(key) + " "; }
    void OnScore() { mTold += "score "; }
    void OnReady() { mTold += "ready "; }
    void OnInput() { mTold += "input "; }
    void OnEnd() { mTold += "end "; }

    std::string mTold;
    // Declared after mTold, so the string is there before the first event can arrive and is
    // destroyed only after the subscriptions.
    Subscription mSubscriptions[4]{
        EventManager.Subscribe(EventToView::EVT_SHOW_SCORE, Listen<&StageFlow::OnScore>(this)),
        EventManager.Subscribe(EventToView::EVT_SHOW_READY_COOK, Listen<&StageFlow::OnReady>(this)),
        EventManager.Subscribe(EventViewToView::EVT_ENABLE_PLAYER_INPUT, Listen<&StageFlow::OnInput>(this)),
        EventManager.Subscribe(EventViewToView::EVT_END_GAME, Listen<&StageFlow::OnEnd>(this))};
};

TEST_F(StageFlow, OpeningFollowsTheBattleClock)
{
    ShownBattle battle(game, {});
    const CameraControl& camera = *CameraControl::Instance();
    // Longer than the whole opening of 4 s, yet only the panel has come: frames alone must not
    // move the opening on.
    Wait(5);
    EXPECT_EQ(Told(), "30001027 ");
    EXPECT_EQ(camera.Mode(), CameraMode::None);

    battle.Play(Seconds(1.8));
    EXPECT_EQ(Told(), "");
    EXPECT_EQ(camera.Mode(), CameraMode::Animation);
    // Now at 3.8 s: past the 2000 of the ready sign, short of the 4000 of the joystick.
    battle.Play(Seconds(2));
    EXPECT_EQ(Told(), "score ready ");
    EXPECT_NE(camera.Mode(), CameraMode::Animation);
    battle.Play(Seconds(0.5));
    EXPECT_EQ(Told(), "input ");
}

TEST_F(StageFlow, LateViewsSkipWhatHasPassed)
{
    // The battle is 3 s old when its views appear. The camera's animation and the ready sign are
    // over and must not be made up for, but the score still has to be shown, and the input is yet
    // to come at 4 s.
    ShownBattle battle(game, {}, Seconds(3));
    EXPECT_EQ(Told(), "30001027 score ");
    EXPECT_EQ(CameraControl::Instance()->Mode(), CameraMode::FollowPlayer);
    battle.Play(Seconds(1.3));
    EXPECT_EQ(Told(), "input ");
}

TEST_F(StageFlow, GodViewKeepsTheCameraDraggable)
{
    ShownBattle battle(game, {.mode = LockStepMode::Observer});
    EXPECT_EQ(Told(), "30003011 ");
    battle.Play(Seconds(4));
    CameraControl& camera = *CameraControl::Instance();
    EXPECT_EQ(camera.Mode(), CameraMode::Draging);

    // Moves the camera away from where the opening left it; otherwise a reset by the next round
    // could end at the same place and go unnoticed.
    camera.SetCameraHeight(-9);
    const Vector3 eye = camera.GetTransform().Position();
    EventManager.DispatchEvent(EventToView::EVT_BATTLE_RUNNING);
    EXPECT_EQ(camera.GetTransform().Position(), eye) << "the next round leaves it where it is";
}

TEST_F(StageFlow, OnlyALocalBattleLeavesByItself)
{
    // Both modes tell of the end, but only the local battle goes back to the lobby without being
    // asked.
    for (const auto& [mode, told] : {std::pair{LockStepMode::Local, "end lobby "}, {LockStepMode::License, "end "}})
    {
        ShownBattle battle(game, {.mode = mode});
        EngineBattle::Instance()->EndBattle();
        EXPECT_TRUE(IsWorldStopped());
        // Drops what the opening and the end have told so far, so that the next check covers the
        // wait alone.
        Told();
        Wait(2.8);
        EXPECT_EQ(Told(), "");
        EXPECT_TRUE(AudioManager::Instance()->GetBgmSource()->IsPlaying());
        // Brings the wait to 3.3 s. The end is thus told between 2.8 and 3.3 s after the battle
        // stops, and the music falls silent in the same span.
        Wait(0.5);
        EXPECT_EQ(Told(), told);
        EXPECT_FALSE(AudioManager::Instance()->GetBgmSource()->IsPlaying());
    }
}

TEST_F(StageFlow, WhatTheEndStopsMovesAgainInTheNextBattle)
{
    ShownBattle battle(game, {.stage = Stages::LiveRace});
    const auto moving = BaseMonoManager::Instance()->SceneRoot->GetComponentsInChildren<Animation>();
    // Without this, all_of() below would hold for an empty list and prove nothing.
    ASSERT_FALSE(moving.empty());
    MonoPlayer& chef = *MonoMoveableManager::Instance()->GetSelfPlayer();
    // Taken while the chef still has its model, because the model is looked at again after the
    // view has been released.
    const Handle<Animator> model = chef.sceneObject->GetComponentsInChildren<Animator>().front();

    EngineBattle::Instance()->EndBattle();
    EXPECT_TRUE(std::ranges::all_of(moving, [](const Animation* it) { return it->speed == 0; }));
    EXPECT_EQ(model->speed, 0);

    // Back in its pool before the world is stopped again.
    chef.MonoRelease();
    Wait(2.5);
    EngineBattle::Instance()->ClearBattle();
    // The model had already left its chef when the battle was cleared. If its speed stayed 0, the
    // next chef to get it from the pool would stand frozen.
    EXPECT_EQ(model->speed, 1);
}

TEST_F(StageFlow, APauseFreezesEveryMovementAndNothingAfterIt)
{
    const ShownBattle battle(game, {.stage = Stages::LiveRace});
    BaseMonoManager& world = *BaseMonoManager::Instance();
    // Collects the distinct speeds of both kinds of animation. A set with exactly one value means
    // that all of them agree, and an empty world fails too, since an empty set equals neither
    // expectation.
    const auto speeds = [&]
    {
        std::set<float> all;
        for (const Animation* const animation : world.SceneRoot->GetComponentsInChildren<Animation>())
            all.insert(animation->speed);
        for (const Animator* const animator : world.SceneRoot->GetComponentsInChildren<Animator>())
            all.insert(animator->speed);
        return all;
    };
    world.StopWorld();
    EXPECT_EQ(speeds(), std::set{0.0f});
    world.Resume();
    EXPECT_EQ(speeds(), std::set{1.0f});
}

TEST_F(StageFlow, LostConnectionEndsTheBattleOnce)
{
    ShownBattle battle(game, {});
    Told();
    EventManager.DispatchEvent(EventToLogic::EVT_BATTLE_LOST_CONNECT);
    // The second report of the same loss must add neither another tip nor another way to the
    // lobby.
    EventManager.DispatchEvent(EventToLogic::EVT_BATTLE_LOST_CONNECT);
    EXPECT_TRUE(IsWorldStopped());
    EXPECT_EQ(Told(), "Common_Disconnected ");
    Wait(3);
    EXPECT_EQ(Told(), "lobby ");
}

TEST_F(StageFlow, EliminatedPlayerWatchesASurvivor)
{
    ShownBattle battle(game, {.stage = Stages::LiveRace}, Seconds(5));
    const MonoPlayer& self = *MonoMoveableManager::Instance()->GetSelfPlayer();
    Eliminate(Team::TeamA);
    Wait(5.2);

    // Finds the first seat of the surviving team, whom the view is expected to pick by itself. The
    // loop relies on the stage having a chef in TeamB.
    int seat = 0;
    while (battle.Chef(seat).GetTeam() != Team::TeamB)
        ++seat;
    EXPECT_EQ(self.ObserverTargetGuid, battle.Chef(seat).GetGuid());
    // Switching by hand goes through the same choice repeatedly, and not one of the four turns may
    // land on the lost team.
    for (int i = 0; i < 4; ++i)
    {
        MonoStageManager::Instance()->SwitchObTarget();
        EXPECT_NE(MonoMoveableManager::Instance()->Find(self.ObserverTargetGuid)->GetBindTeam(), Team::TeamA);
    }
}

TEST_F(StageFlow, WhoeverFollowsAnEliminatedPlayerInARecordingWatchesASurvivorToo)
{
    // The room is a singleton that outlasts this battle, and beforeInit overwrites the id, so the
    // old value is taken first.
    const SavedValue<uint64_t> observed{GameRoom::Instance()->ObserverPlayerId};
    ShownBattle battle(game,
                       {.stage = Stages::LiveRace,
                        .mode = LockStepMode::Observer,
                        .beforeInit = [] { GameRoom::Instance()->ObserverPlayerId = 1; }},
                       Seconds(5));
    EngineBattle::Instance()->SetEnginePeriod(EnginePeriod::WaitEnd); // the whole recording has arrived
    Eliminate(Team::TeamA);
    Wait(5.2);
    const MonoMoveableManager& views = *MonoMoveableManager::Instance();
    const MonoMoveable* const watched = views.Find(views.GetSelfPlayer()->ObserverTargetGuid);
    ASSERT_TRUE(watched);
    EXPECT_EQ(watched->GetBindTeam(), Team::TeamB);
    EXPECT_EQ(CameraControl::Instance()->TargetTransform, watched->transform);
}

TEST_F(StageFlow, WhomAnEliminatedPlayerHasChosenStaysInThePicture)
{
    ShownBattle battle(game, {.stage = Stages::LiveRace}, Seconds(5));
    MonoPlayer& self = *MonoMoveableManager::Instance()->GetSelfPlayer();
    // A reference to the camera's own handle, so it shows each later change of target; the copy in
    // chosen keeps the one picked by hand.
    const Handle<Transform>& target = CameraControl::Instance()->TargetTransform;
    // The chef dies before its team is out, which leaves a rebirth pending. When that comes, it
    // must not pull the camera back to the player's own chef.
    self.OnDeathHandle(DeathTriggerType::Water, 1000, 3000, {});
    Eliminate(Team::TeamA);
    MonoStageManager::Instance()->SwitchObTarget();
    MonoStageManager::Instance()->SwitchObTarget();
    const Handle<Transform> chosen = target;
    EXPECT_EQ(chosen, MonoMoveableManager::Instance()->Find(self.ObserverTargetGuid)->transform);

    battle.Play(Seconds(2));
    Wait(6);
    self.OnRebornHandle({});
    EXPECT_EQ(target, chosen);
}

TEST_F(StageFlow, AnEliminationLeavesAnObserverWithWhomHeWatches)
{
    // Seat -1 leaves the observer in the god view with a draggable camera; 0 and 2 make him follow
    // the chef of that seat.
    for (const int seat : {-1, 0, 2})
    {
        SCOPED_TRACE(seat);
        ShownBattle battle(game, {.stage = Stages::LiveRace, .mode = LockStepMode::Observer}, Seconds(5));
        MonoMoveableManager& views = *MonoMoveableManager::Instance();
        CameraControl& camera = *CameraControl::Instance();
        if (seat >= 0)
        {
            const int guid = battle.Chef(seat).GetGuid();
            // The god view is left first, then the player to look at is set, and last the camera
            // is attached to that chef's view.
            views.ChangeGodView(false);
            views.ChangeLookPlayer(guid);
            camera.AttachLerp(views.Find(guid)->transform.Get());
        }
        const Handle<Transform> watched = camera.TargetTransform;
        Eliminate(Team::TeamA);
        Wait(6);
        EXPECT_EQ(camera.TargetTransform, watched);
        EXPECT_EQ(camera.Mode() == CameraMode::Draging, seat < 0);
    }
}

TEST_F(StageFlow, TheControlsComeWithALaterRound)
{
    // After 10 s the whole opening has passed, so the new round has to give the input at once,
    // while score and ready sign come again as the battle plays on.
    ShownBattle battle(game, {}, Seconds(10));
    Told();
    EventManager.DispatchEvent(EventToView::EVT_BATTLE_RUNNING);
    EXPECT_EQ(Told(), "input ");
    battle.Play(Seconds(5));
    EXPECT_EQ(Told(), "score ready ");
}

TEST_F(StageFlow, ViewsEndWithTheirSceneWhenThatGoesFirst)
{
    ShownBattle battle(game, ShownBattle::ByRobots(Stages::ScoreRace));
    battle.Play(Seconds(15), 5);
    // Takes the scene away while the battle still stands. The steps after it must get along
    // without views, and none may come back.
    ResManager::LoadScene("Scenes/fish_market.scene", false);
    battle.Run(Seconds(5));
    battle.Play(Seconds(1));
    EXPECT_TRUE(MonoMoveableManager::Instance()->All().empty());
}

} // namespace
} // namespace brigade
