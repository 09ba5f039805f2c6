/*
 * Directs the stage's opening, its end, and the watching of others after a team has dropped out of
 * a live race. OnRunningBattle compares the stage's start times with the time already passed: what
 * lies ahead is put into BattleDelays, and what is over is brought to its final state at once. The
 * end runs as a routine that stops the world, then the music, and then announces the end of the
 * game. A team's failure leads through StartSpectating and BeginObserver to Spectate, and
 * SwitchObTarget moves on from the chef chosen there. Initialize comes first, and Clear destroys
 * the manager's own object.
 */
#include "view/flow/MonoStageManager.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/stages/TeamController.h"
#include "battle/stages/TeamManager.h"
#include "core/Clock.h"
#include "events/EventBus.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "framework/sound/MusicManager.h"
#include "platform/render/Camera.h"
#include "platform/scene/VectorMath.h"
#include "view/base/BattleDelays.h"
#include "view/camera/CameraControl.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/BaseMonoManager.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/flow/MonoSoundManager.h"
#include "view/ports/ViewClient.h"
#include "view/scenery/BaseLiveRaceUtil.h"
#include "view/scenery/LiveRaceSceneConfig.h"
#include <algorithm>
#include <battleinfo.pb.h>

namespace brigade
{

namespace
{

constexpr int ReadySound = 30003025;
constexpr int GoSound = 30003028;
constexpr float OpeningMoveSeconds = 2;

Routine<> MoveCameraIn()
{
    // Held by a handle because the camera may be destroyed while the routine waits for a frame.
    const Handle<CameraControl> camera = CameraControl::Instance();
    const Vector3 start = camera->StartPosition;
    const Vector3 end = camera->GetPos();
    camera->SetMode(CameraMode::Animation);
    for (float elapsed = 0; elapsed < OpeningMoveSeconds;)
    {
        co_await NextFrame();
        // Another mode means that someone else has taken over the camera. The routine then leaves
        // without setting its own final mode.
        if (!camera || camera->Mode() != CameraMode::Animation)
            co_return;
        // The cap makes the move end exactly on the target: 1.95 seconds plus a frame of 0.1
        // becomes 2, so the last Lerp gets a factor of 1 and the loop ends.
        elapsed = std::min(elapsed + Clock::DeltaTime(), OpeningMoveSeconds);
        camera->SetPos(Lerp(start, end, elapsed / OpeningMoveSeconds));
    }
    camera->SetMode(CameraMode::FollowPlayer);
}

/// In god view the camera is only ever dragged.
void SetOpeningCameraMode(CameraMode mode)
{
    CameraControl& camera = *CameraControl::Instance();
    if (MonoMoveableManager::Instance()->CheckGodView())
        return camera.SetMode(CameraMode::Draging);
    camera.SetMode(mode);
    // Only the waiting camera is put at the start position; the other modes leave it where it is.
    if (mode == CameraMode::None)
        camera.SetPos(camera.StartPosition);
}

Routine<> PlayReadyGo()
{
    MonoSoundManager::Instance()->PlaySound(ReadySound, false);
    co_await WaitSeconds(1.2);
    MonoSoundManager::Instance()->PlaySound(GoSound, false);
}

bool LeavesByItself()
{
    const EngineBattle& engine = *EngineBattle::Instance();
    const LockStepMode mode = engine.GetLockStepMode();
    // The first comparison relies on the order of LockStepMode: every mode up to Replay counts. A
    // Pve battle leaves by itself only when the room is marked as a scene list.
    return (mode <= LockStepMode::Replay || mode == LockStepMode::Local) &&
           (engine.GetFightMode() != FightMode::Pve || GameRoom::Instance()->IsSceneList);
}

Routine<> WindDown()
{
    // Also catches the effects that started since the battle ended.
    co_await WaitSeconds(2);
    // Called directly, since OnStopWorld already ran at EVT_BATTLE_END and does nothing a second
    // time.
    BaseMonoManager::Instance()->StopWorld();
    MonoSoundManager::Instance()->StopSound();

    co_await WaitSeconds(1);
    MonoSoundManager::Instance()->StopBGM();
    // MonoSoundManager answers this event with the winning or losing sound, so it has to come
    // after StopSound, which would cut that sound off. Counted from the end of the battle, this is
    // about three seconds in.
    EventManager.DispatchEvent(EventViewToView::EVT_END_GAME);
    if (LeavesByItself())
        ViewClient::Instance().ChangeState2GameMain();
}

bool IsStillRacing(Team team)
{
    // Find gives a pointer to the entry, or null for a team without a controller, which counts as
    // not racing.
    const TeamController* const* const controller = TeamManager::Instance()->TeamDataDict().Find(team);
    return controller && !(*controller)->Lose();
}

/// A choice holds until the viewer makes another.
bool HasChosenWhomToWatch()
{
    const MonoMoveableManager& views = *MonoMoveableManager::Instance();
    const MonoPlayer* const self = views.GetSelfPlayer();
    const bool isObserver = EngineBattle::Instance()->GetLockStepMode() == LockStepMode::Observer;
    // True as well when there is nothing to choose for: an observer of the whole kitchen, or a
    // viewer without a chef of his own. Otherwise a target other than -1, or a watched chef who is
    // not his own, shows that a choice was made.
    return (isObserver && GameRoom::Instance()->ObserverPlayerId == 0) || !self || self->ObserverTargetGuid != -1 ||
           views.LookGuid != self->BindGuid;
}

void Spectate(const Player& chef)
{
    const MonoMoveableManager& views = *MonoMoveableManager::Instance();
    // Remembered even in god view, where the camera stays put; SwitchObTarget goes on from this
    // chef.
    if (MonoPlayer* const self = views.GetSelfPlayer())
        self->ObserverTargetGuid = chef.GetGuid();
    if (MonoPlayer* const watched = views.GetMonoMoveable<MonoPlayer>(chef.GetGuid()); watched && !views.CheckGodView())
        watched->OnCameraHandle(watched->transform.Get());
}

} // namespace

void MonoStageManager::Initialize()
{
    const EngineBattle& engine = *EngineBattle::Instance();
    // Lets OnStopWorld work once more in this battle.
    mHasStopWorld = false;
    mSubscriptions.clear();
    const auto listen = [this](auto event, const auto& listener)
    { mSubscriptions.push_back(EventManager.Subscribe(event, listener)); };
    listen(EventToView::EVT_TEAM_LIVERACE_FAILED, Listen<&MonoStageManager::OnLiveRaceFailedHandle>(this));
    listen(EventToView::EVT_SHOW_PVE_STORY, Listen<&MonoStageManager::OnStopWorld>(this));
    listen(EventToView::EVT_BATTLE_END, Listen<&MonoStageManager::OnStopWorld>(this));

    if (const Handle<SceneObject> root = BaseMonoManager::Instance()->SceneRoot)
    {
        if (engine.GetFightMode() == FightMode::LiveRace)
            InitLiveRace();
        if (Transform* const challenge = root->GetTransform().Find("ChallengeRoot"))
            challenge->Object().SetActive(engine.GetFightMode() == FightMode::Endless);
    }
    // Without a main camera CameraControl is not set up here. Without a watched chef it starts
    // with a null target.
    if (Camera::Main())
    {
        const MonoPlayer* const watched = MonoMoveableManager::Instance()->GetLookPlayer();
        CameraControl::Instance()->InitCamera(watched ? watched->transform.Get() : nullptr);
    }
    // The time that the battle has already run, for whoever joins late. At step 1 it is zero; at
    // step 31, with frames of a fifteenth of a second, it is 30 / 15 = 2 seconds.
    OnRunningBattle(FP(engine.StepCountClient() - 1) * engine.FrameLength());

    // Whoever comes back may find himself out of the race.
    for (const auto& [team, controller] : TeamManager::Instance()->TeamDataDict())
        if (controller->Lose())
            StartSpectating(team, 0);
}

void MonoStageManager::InitLiveRace()
{
    // Needs a scene root, which Initialize has checked. A scene without the config has no race
    // scenery to start.
    if (const auto* const config = BaseMonoManager::Instance()->SceneRoot->GetComponent<LiveRaceSceneConfig>())
        mLiveRaceUtil = config->LiveRaceUtil;
    if (mLiveRaceUtil)
        mLiveRaceUtil->Init();
}

void MonoStageManager::Clear()
{
    MonoSoundManager::Instance()->StopBGM();
    MonoSoundManager::Instance()->StopSound();
    mSubscriptions.clear();
    // The delayed calls capture this object, so none may remain when it is destroyed below.
    BattleDelays::Instance()->Cancel(*this);
    if (mLiveRaceUtil)
        mLiveRaceUtil->Clear();
    // Destroys the object that this component belongs to, so it must stay the last step.
    Object().DestroyImmediate();
}

void MonoStageManager::OnRunningBattle(FP pass)
{
    const RES::PB_BattleInfo* const stage = EngineBattle::Instance()->DataStage();
    if (!stage)
        return;
    BattleDelays& delays = *BattleDelays::Instance();
    // This runs from Initialize and again when the battle starts running. Without the cancelling,
    // each step of the opening could come twice.
    delays.Cancel(*this);

    // With a start time of 3 and 1 second passed, 2 are left and the camera move waits that long.
    // With 5 passed, the result is -2, and RunCameraAnim2 goes straight to the following camera.
    if (const FP left = FP(stage->begin_camera_anim_time()) - pass; left > FP(0))
    {
        SetOpeningCameraMode(CameraMode::None);
        delays.Add(*this, left, [this] { RunCameraAnim(); });
        if (GameRoom::Instance()->HasRandomEvent)
            EventManager.DispatchEvent(EventToView::EVT_SHOW_NAUGHTY_CAT);
    }
    else
        RunCameraAnim2();

    if (const FP left = FP(stage->begin_show_ready_cook_time()) - pass; left > FP(0))
        delays.Add(*this, left, [this] { RunReadyCook(); });
    else
        RunReadyCook2();

    // Between two rounds, the next one brings the controls. Its clock runs at once.
    const Player* const chef = MoveableManager::Instance()->GetSelfPlayer();
    if (chef && chef->StopPlayerUpdate())
        return;
    const bool hasPlayBegun = EngineBattle::Instance()->GetEnginePeriod() == EnginePeriod::Running;
    // Once the battle is running, the controls come at once, even if their time has not been
    // reached.
    if (const FP left = FP(stage->begin_show_joystick_time()) - pass; left > FP(0) && !hasPlayBegun)
        delays.Add(*this, left, [this] { RunEnableInput(); });
    else
        RunEnableInput();
}

void MonoStageManager::RunCameraAnim()
{
    // Checked when the delay ends, as god view may have been switched on since it was set.
    if (Camera::Main() && !MonoMoveableManager::Instance()->CheckGodView())
        StartRoutine(MoveCameraIn());
}

void MonoStageManager::RunCameraAnim2()
{
    // Stage data is certain here, because OnRunningBattle, the one caller, returns without it.
    MusicManager::Instance()->Play(EngineBattle::Instance()->DataStage()->bgm());
    SetOpeningCameraMode(CameraMode::FollowPlayer);
}

void MonoStageManager::RunReadyCook()
{
    // This skips the score display too, while a story in Pve, below, skips only the ready
    // announcement and its sounds.
    if (EngineBattle::Instance()->StopReadyCook())
        return;
    RunReadyCook2();
    if (GameRoom::Instance()->HasPVEStory)
        return;
    EventManager.DispatchEvent(EventToView::EVT_SHOW_READY_COOK);
    StartRoutine(PlayReadyGo());
}

void MonoStageManager::RunReadyCook2()
{
    EventManager.DispatchEvent(EventToView::EVT_SHOW_SCORE);
}

void MonoStageManager::RunEnableInput()
{
    EventManager.DispatchEvent(EventViewToView::EVT_ENABLE_PLAYER_INPUT);
}

void MonoStageManager::OnEndBattle()
{
    // The wind-down runs at normal speed, whatever speed the battle was played at.
    Clock::SetTimeScale(1);
    StartRoutine(WindDown());
}

void MonoStageManager::OnForceClearBattle()
{
    // A forced end stops everything at once, without the waits of WindDown and without
    // EVT_END_GAME, so no result is sounded from here.
    BaseMonoManager::Instance()->StopWorld();
    MonoSoundManager::Instance()->StopBGM();
    MonoSoundManager::Instance()->StopSound();
}

void MonoStageManager::OnStopWorld()
{
    // Both the Pve story and the end of the battle lead here; the exchange lets only the first
    // stop the world.
    if (!std::exchange(mHasStopWorld, true))
        BaseMonoManager::Instance()->StopWorld();
}

void MonoStageManager::OnLiveRaceFailedHandle(Team team)
{
    constexpr double MournSeconds = 5;
    StartSpectating(team, MournSeconds);
}

void MonoStageManager::StartSpectating(Team team, double delay)
{
    MonoPlayer* const self = MonoMoveableManager::Instance()->GetSelfPlayer();
    // The order of the checks matters: the exchange marks the chef as out only once the team is
    // known to be his. A second call for the same team then finds the mark and returns.
    if (!self || self->GetBindTeam() != team || std::exchange(self->LiveRaceSelfGameOver, true))
        return;
    EventManager.DispatchEvent(EventToView::EVT_DISABLE_PLAYER_INPUT);
    StartRoutine(BeginObserver(delay));
}

Routine<> MonoStageManager::BeginObserver(double delay)
{
    co_await WaitSeconds(delay);
    // A recording that has arrived whole plays on in the period WaitEnd.
    const EnginePeriod period = EngineBattle::Instance()->GetEnginePeriod();
    // Checked after the wait, since the battle may have ended or the viewer may have picked
    // someone in the meantime.
    if ((period != EnginePeriod::Running && period != EnginePeriod::WaitEnd) || HasChosenWhomToWatch())
        co_return;

    const Player* first = nullptr;
    // Takes the lowest team that is still racing and, as the comparison is strict, its first chef
    // in the list. With chefs of the teams B, A and A, the second one is chosen.
    for (const Player* const chef : MoveableManager::Instance()->GetAllPlayers())
        if (IsStillRacing(chef->GetTeam()) && (!first || chef->GetTeam() < first->GetTeam()))
            first = chef;
    if (first)
        Spectate(*first);
}

void MonoStageManager::SwitchObTarget()
{
    const MonoPlayer* const self = MonoMoveableManager::Instance()->GetSelfPlayer();
    // Switching is for those who are out of the race, and needs at least two teams that are still
    // in it.
    if (!self || !self->LiveRaceSelfGameOver || TeamManager::Instance()->GetLiveRaceNotLoseTeam() <= 1)
        return;

    const auto chefs = MoveableManager::Instance()->GetAllPlayers();
    const auto current = std::ranges::find(chefs, self->ObserverTargetGuid, &Player::GetGuid);
    // A target that is not in the list counts as index 0, so the search then begins at index 1.
    const std::size_t start = current == chefs.end() ? 0 : current - chefs.begin();
    // Tries the others in turn and the current chef last. With four chefs and the current one at
    // index 2, the order is 3, 0, 1, 2. An empty list never enters the loop, so there is no
    // division by zero.
    for (std::size_t step = 1; step <= chefs.size(); ++step)
        if (const Player& chef = *chefs[(start + step) % chefs.size()]; IsStillRacing(chef.GetTeam()))
            return Spectate(chef);
}

} // namespace brigade
