/*
 * Runs the overlay's buttons and keeps the state that passes from the lobby into a battle. A batch
 * waits in a queue: OnStartTestGame fills it, and each StartBatchTest takes at most one battle, so
 * it has to be called again for the next. A replay's frames wait in OBTestFromFileFrame until
 * FeedReplay hands them to the engine and marks the battle as a replay. From then until
 * CloseGamePlay, Update moves the engine on to its waiting for the end.
 */
#include "devtools/harness/GameTestManager.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/InputManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/properties/PropertyData.h"
#include "battle/properties/PropertyManager.h"
#include "battle/stages/TeamExtension.h"
#include "client/net/RecvMsg.h"
#include "client/records/ObserverRecording.h"
#include "client/states/GameMain.h"
#include "client/states/GameStateManager.h"
#include "core/Debugger.h"
#include "devtools/harness/Cheats.h"
#include "platform/scene/EngineRandom.h"
#include "platform/ui/Label.h"
#include "telemetry/DataStatManager.h"

#include <chrono>

namespace brigade
{

namespace
{

bool IsInLobby()
{
    return GameStateManager::Instance()->IsState<GameMain>();
}

bool IsBattleRunning()
{
    return EngineBattle::Instance()->GetEnginePeriod() == EnginePeriod::Running;
}

template <class Panel>
void CloseIfOpen(const Handle<Panel>& panel)
{
    if (panel)
        panel->Close();
}

template <class Panel>
void OpenOrClose(Handle<Panel>& panel, Panel& (*create)(Transform&), Transform& container)
{
    // Nothing resets the handle after Close, so this relies on it testing false once its panel is
    // destroyed.
    if (panel)
        panel->Close();
    else
        panel = create(container);
}

void LogProperties()
{
    std::vector<PropertyData*> sets;
    Debugger::Log("玩家属性");
    PropertyManager::Instance()->GetAllPropertyDataByType(PropGroup::PlayerProp, sets);
    for (const PropertyData* set : sets)
        Debugger::Log(*set);

    Debugger::Log("队伍属性");
    PropertyManager::Instance()->GetAllPropertyDataByType(PropGroup::TeamProp, sets);
    for (const PropertyData* set : sets)
    {
        Debugger::Log(TeamExtension::GetString(set->GetTeam()));
        Debugger::Log(*set);
    }
}

} // namespace

void GameTestManager::Awake()
{
    HarnessPanel::Awake();
    Instance = this;
}

void GameTestManager::Update()
{
    if (!OBTestFromFile || !IsBattleRunning())
        return;

    // A new round makes the engine forget that it has all frames. It may have asked for more, which never come.
    EngineBattle& engine = *EngineBattle::Instance();
    engine.SetFlagHistoryRequesting(false);
    // WaitEnd is not Running, so the next calls of Update return early until the engine goes back
    // to Running.
    engine.SetEnginePeriod(EnginePeriod::WaitEnd);
}

void GameTestManager::ShowTestButton()
{
    if (mInterFace)
        return;
    mInterFace = InstancePoolManager::Instance()->Get(10000601, &GetTransform());
    // The handle stays empty when the resource cannot be had, so a later call tries again.
    if (!mInterFace)
        return;

    // "FeverLevelUp" and "FeverLevelDown" have no effect.
    OnClick("SceneList", [this] { OnSceneListClick(); });
    OnClick("BattleOB", [this] { OnBattleOBClick(); });
    OnClick("Settings", [this] { OnSettingClick(); });
    OnClick("Win", [] { InputManager::Instance()->OnGmTool(GMCommandType::Victory); });
    OnClick("Lose", [] { InputManager::Instance()->OnGmTool(GMCommandType::Failure); });
    OnClick("HighLight", [this] { ShowHighLightType(); });
    OnClick("TeamAAddScore", &Cheats::AddScoreToTeamA);
    OnClick("TeamBAddScore", &Cheats::StretchRace);
    OnClick("TeamCAddScore", &Cheats::ChargeSkill);
    // Despite its name, this button logs the properties of the players and teams.
    OnClick("TeamDAddScore", &LogProperties);
}

void GameTestManager::ShowHighLightType()
{
    // Outside a running battle there is no chef to ask, and the label keeps its text.
    const Player* const chef = IsBattleRunning() ? MoveableManager::Instance()->GetSelfPlayer() : nullptr;
    if (chef && chef->GetRoomPlayer())
        Control<Label>("HighLightLabel").text = "版本" + std::to_string(chef->GetRoomPlayer()->PlayerHighLightType);
}

void GameTestManager::OnSceneListClick()
{
    // In any other state the click does nothing, so it does not close an open panel either.
    if (IsInLobby())
        OpenOrClose(mMainPanel, &GameTestMain::CreateInstance, GetTransform());
}

void GameTestManager::OnBattleOBClick()
{
    if (IsInLobby())
        OpenOrClose(mOBPanel, &GameTestOB::CreateInstanceOB, GetTransform());
}

void GameTestManager::OnSettingClick()
{
    if (IsBattleRunning())
        OpenOrClose(mPlayPanel, &GameTestPlay::CreateInstance, GetTransform());
}

void GameTestManager::CloseGameMain()
{
    CloseIfOpen(mMainPanel);
    // The pages of its download would end up in the next battle.
    CloseIfOpen(mOBPanel);
    // Those of a replay whose loading failed.
    OBTestFromFileFrame.reset();
}

void GameTestManager::CloseGamePlay()
{
    CloseIfOpen(mPlayPanel);
    // Update leaves the engine alone from here on, until FeedReplay sets the flag again.
    OBTestFromFile = false;
}

void GameTestManager::PauseGame()
{
    // Does nothing where cheats are not allowed, so callers need not check first.
    if (Cheats::AreAllowed())
        EngineBattle::Instance()->SetPaused(true);
}

void GameTestManager::ResumeGame()
{
    if (Cheats::AreAllowed())
        EngineBattle::Instance()->SetPaused(false);
}

void GameTestManager::OnStartTestGame(std::queue<GameTestMainVo> battles)
{
    using namespace std::chrono;
    mDataQueue = std::move(battles);
    // The remainder leaves the seeds 0 to 999: a clock at 1234567 ms gives 567.
    EngineRandom::Seed(duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count() % 1000);
    StartBatchTest();
}

void GameTestManager::StartBatchTest()
{
    // Drops a start that is still waiting. Otherwise two calls within the delay would both take a
    // battle from the queue.
    Routines::StopAll(*this);
    if (!mDataQueue.empty())
        StartRoutine(StartNextBattle());
}

Routine<> GameTestManager::StartNextBattle()
{
    co_await WaitSeconds(0.1);
    // Something else has started meanwhile; the batch goes on after it.
    if (!IsInLobby())
        co_return;

    // The queue has a front here: StartBatchTest has checked it, and OnStartTestGame, which may
    // replace it during the wait, also stops this routine.
    const GameTestMainVo battle = std::move(mDataQueue.front());
    mDataQueue.pop();
    GameRoom::Instance()->InitBatchTest(*battle.battleInfo, battle.aiList);
    GameStateManager::Instance()->ChangeState2GamePlay(LockStepMode::Batch);
    DataStatManager::Instance()->LogAppEventChangeState2GamePlay("GameTestManager", "StartBatchTest");
}

void GameTestManager::FeedReplay()
{
    // Takes the frames out whatever the battle is, so that those left by a replay that never began
    // cannot reach a later one.
    const std::shared_ptr<const Envelope> frames = std::exchange(OBTestFromFileFrame, nullptr);
    OBTestFromFile = frames && EngineBattle::Instance()->GetLockStepMode() == LockStepMode::Observer;
    if (!OBTestFromFile)
        return;
    // The frames go through the handler for the game server's answers, so a replay is fed like a
    // watched battle.
    RecvMsg::GetObserverBattleDataRsp(*frames, 0);
    // Recorded again, without their match, they would make a file that cannot be played.
    ObserverRecording::Instance()->Clear();
}

} // namespace brigade
