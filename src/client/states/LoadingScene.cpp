/*
 * Runs a loading as a list of weighted tasks, of which one at a time is current. StartLoad resets
 * the state and leaves the clearing of the managers and the building of the list to the next
 * frame; from then on Update polls the current task once per frame. A task ends through SetStep,
 * which runs its End action and then the Start action of the next. Each start and stop changes
 * mRun, so code that saved the old value can tell after a call or a wait that its loading is over.
 */
#include "client/states/LoadingScene.h"

#include "battle/engine/BattleDef.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/GameRoom.h"
#include "client/dialogs/Common.h"
#include "client/dialogs/ItemSplashDialog.h"
#include "client/net/SendMsg.h"
#include "client/states/GameLoading.h"
#include "client/states/GameLogin.h"
#include "client/states/GameMain.h"
#include "client/states/GamePlay.h"
#include "client/states/GameStateManager.h"
#include "core/ClassPoolManager.h"
#include "events/EventBus.h"
#include "events/EventToLogic.h"
#include "events/EventViewToView.h"
#include "framework/resources/InstancePoolManager.h"
#include "framework/sound/AudioManager.h"
#include "framework/ui/EventSystemManager.h"
#include "framework/ui/TweenUtil.h"
#include "frontend/lua/LuaManager.h"
#include "frontend/preload/ResourceLoader.h"
#include "frontend/ui/UIManager.h"
#include "telemetry/PerformanceMonitoring.h"
#include "view/flow/MonoEngineBattle.h"
#include "view/model/ThemeManager.h"

#include "battleinfo.pb.h"

#include <cmath>

namespace brigade
{

namespace
{

constexpr int LoadingPanel = 10002104;
constexpr int BattleLoadingPanel = 10002105;
constexpr std::string_view FailureTip = "Loading_Failed";
constexpr int NotReady = -1; ///< of EngineBattle::CheckLoadingReady

Routine<> ReturnToLobbyLater()
{
    co_await WaitSeconds(2);
    GameStateManager::Instance()->ChangeState2GameMain();
}

} // namespace

void LoadingScene::StartLoad()
{
    // This must come before the fields are set: it cancels the routines and the subscription of an
    // earlier loading, and leaves LoadValue at 1.
    StopLoad();
    mStep = mReportValue = mReloadCount = 0;
    LoadValue = mProgress = mTime = mWaitTime = 0;
    mStartTime = Clock::RealTime();
    Object().KeepAcrossScenes();
    mLostConnection =
        EventManager.Subscribe(EventToLogic::EVT_BATTLE_LOST_CONNECT, Listen<&LoadingScene::OnLostBattleConnect>(this));

    StartRoutine(CoInitTask());
    LuaManager::Instance()->OpenItem(GameStateManager::Instance()->FromGameMain2GamePlay() ? BattleLoadingPanel
                                                                                           : LoadingPanel);
}

void LoadingScene::StopLoad()
{
    // Callers further up the stack compare this with their saved copy. With mIsLoading off, Update
    // and SetStep return before they index the emptied list.
    ++mRun;
    LoadValue = 1;
    mIsLoading = false;
    mTasks.clear();
    mOps = nullptr;
    mLostConnection.Cancel();
    Routines::StopAll(*this);
}

Routine<> LoadingScene::CoInitTask()
{
    co_await NextFrame();
    // Taken after the wait. If either of the next two calls starts or stops a loading, the numbers
    // differ, and the clearing below must not touch what the newer one has set up.
    const int run = mRun;
    TweenUtil::KillAll(false);
    LuaManager::Instance()->CleanLoading();
    if (run != mRun)
        co_return;

    UIManager::Instance()->Clear();
    AudioManager::Instance()->Clear();
    InstancePoolManager::Instance()->Clear();
    ClassPoolManager::Instance()->Clear();
    ResManager::Instance()->ClearLoading();
    EventSystemManager::Instance()->SetEventSystemEnable(true);
    // Needed before InitTask: the first task calls SetStep from its own Start action, and SetStep
    // ignores calls while no loading runs.
    mIsLoading = true;
    InitTask();
}

void LoadingScene::InitTask()
{
    mTasks = {{.Start = [this] { TaskReadDbTables(); }, .Weight = 0.2f},
              {.Start = [this] { TaskLoadScene(); },
               .Update = [this] { PollScene(); },
               .End = [this] { BeginGameLogic(); },
               .Weight = 1},
              {.Start = [this] { TaskPreloadResource(); }, .Weight = 5}};
    // Remembered here because the scene task's End action begins the pending state, while progress
    // reports still have to know afterwards where this loading leads.
    mLeadsToBattle = GameStateManager::Instance()->IsGo2GamePlay();
    if (mLeadsToBattle)
        mTasks.push_back({.Update = [this] { PollBattle(); }, .End = [this] { BuildBattleView(); }, .Weight = 1});
    RunAction(&AsynchronisedTask::Start);
}

void LoadingScene::Update()
{
    if (!mIsLoading || !RunAction(&AsynchronisedTask::Update))
        return;
    LoadValue = GetTaskProcess();
    LoadingProgress();
}

// The End action runs while mStep still names the finished task. If it fails, or ends or replaces
// the loading, RunAction gives false and the step is left alone. A lobby loading has three tasks,
// so moving to step 3 stops it; a battle has a fourth, and stops at 4.
void LoadingScene::SetStep(int step)
{
    if (!mIsLoading || step == mStep || !RunAction(&AsynchronisedTask::End))
        return;
    mProgress = 0;
    mStep = step;
    if (step >= 0 && step < std::ssize(mTasks))
        RunAction(&AsynchronisedTask::Start);
    else
        StopLoad();
}

// Needs a filled list and a valid mStep. An empty action counts as success. After an exception,
// Fail is called only if the loading is still the same one, so that an old action cannot bring
// down a newer loading; Fail changes mRun, which makes the result false.
bool LoadingScene::RunAction(std::function<void()> AsynchronisedTask::*which)
{
    const int run = mRun;
    try
    {
        // A copy, since the action may end the loading or start another.
        if (const std::function<void()> action = mTasks[mStep].*which)
            action();
    }
    catch (const std::exception& error)
    {
        Debugger::LogError("The loading failed: {0}", error.what());
        if (run == mRun)
            Fail(FailureTip);
    }
    return run == mRun;
}

// Finished tasks count in full, the current one by its progress. Halfway through the preloading of
// a battle, that is (0.2 + 1 + 5 * 0.5) / 7.2, or about 0.51. Without tasks the last value stays.
float LoadingScene::GetTaskProcess() const
{
    float total = 0;
    float done = 0;
    for (int i = 0; i < std::ssize(mTasks); ++i)
    {
        total += mTasks[i].Weight;
        done += mTasks[i].Weight * (i < mStep ? 1 : i == mStep ? mProgress : 0);
    }
    return total > 0 ? done / total : LoadValue;
}

void LoadingScene::TaskReadDbTables()
{
    if (GameStateManager::Instance()->IsGo2GamePlay())
    {
        // The stage is looked up only after PrepareBattle has succeeded. Its theme is set here so
        // that it is in place before the next task loads the scene.
        const RES::PB_Stage* const stage =
            EngineBattle::Instance()->PrepareBattle() ? GamePlay::StageOf(GetNextStageId()) : nullptr;
        if (!stage)
            return Fail(FailureTip);
        ThemeManager::Instance()->ChangeTheme(static_cast<StageThemeType>(stage->theme_type()));
    }
    SetStep(mStep + 1);
}

void LoadingScene::TaskLoadScene()
{
    if (const auto next = GameStateManager::Instance()->GetNextState())
        mOps = ResManager::LoadSceneAsync(next->SceneName);
    // RunAction catches this and turns it into a failed loading, so PollScene can rely on mOps.
    if (!mOps)
        throw std::runtime_error("there is no scene to load");
}

void LoadingScene::PollScene()
{
    mProgress = mOps->Progress();
    if (mOps->IsDone())
        SetStep(mStep + 1);
}

void LoadingScene::BeginGameLogic()
{
    const int run = mRun;
    ResourceLoader::Instance()->Clear();
    // The new state's entry runs inside this call and may itself stop or replace the loading; then
    // there is nothing left to report. Otherwise 100 goes out although the preloading is still
    // ahead, and the smaller values that follow are dropped.
    GameStateManager::Instance()->ChangeNextState();
    if (run == mRun)
        SendCompleteProgress();
}

Routine<> LoadingScene::CoPreloadResource()
{
    const int run = mRun;
    try
    {
        // The pending state has become the current one by now, so its kind decides what is
        // preloaded. An error here is only logged, and the loading moves on.
        Routine<> preloading = ResourceLoader::Instance()->CoPreLoadResourceAsync(
            GameStateManager::Instance()->GetCurState()->Kind(), GetNextStageId(),
            [this](float progress) { mProgress = progress; }, {});
        co_await preloading;
    }
    catch (const std::exception& error)
    {
        // What is missing now is loaded when it is needed.
        Debugger::LogError("The preloading failed: {0}", error.what());
    }
    if (run == mRun)
        SetStep(mStep + 1);
}

// The wait time grows only in AskForFirstStep, so this turns true after the battle has been
// unready for more than half a second.
bool LoadingScene::IsWaitingForPlayers() const
{
    constexpr float ServerAnswerSeconds = 0.5f;
    return mIsLoading && mWaitTime > ServerAnswerSeconds && EngineBattle::Instance()->CheckLoadingReady() == NotReady;
}

void LoadingScene::PollBattle()
{
    // A positive value is the number of steps still to catch up. If the first is 200, it becomes
    // the base, and at 50 the progress is 1 - 50 / 200 = 0.75. Zero or a value below -1 ends the
    // task, and so does a lost connection, which BuildBattleView then handles.
    const int behind = EngineBattle::Instance()->CheckLoadingReady();
    if (behind < NotReady || behind == 0 || GameLoading::FlagLostConnect)
        SetStep(mStep + 1);
    else if (behind == NotReady)
        AskForFirstStep();
    else if (behind > 0 && mReloadCount == 0)
        mReloadCount = behind;
    else if (behind > 0)
        mProgress = 1 - static_cast<float>(behind) / static_cast<float>(mReloadCount);
}

void LoadingScene::AskForFirstStep()
{
    // A start notice ends the reports. A server that sends it too early still waits for the last one.
    constexpr float PatienceSeconds = 3;
    mWaitTime += Clock::DeltaTime();
    // A 100 that BeginGameLogic has already sent is not repeated; this covers the case where it
    // was held back.
    if (mWaitTime < PatienceSeconds || mReportValue == 100 || !EngineBattle::Instance()->CheckNeedServer())
        return;
    mReportValue = 100;
    SendMsg::ReportLoadingReq(100);
}

void LoadingScene::BuildBattleView()
{
    EngineBattle& engine = *EngineBattle::Instance();
    // A battle that is already settled needs no views. This return is no failure, so unless the
    // event itself ends the loading, SetStep goes on past the last task and stops it.
    if (engine.GetEnginePeriod() == EnginePeriod::Settle)
        return EventManager.DispatchEvent(EventViewToView::EVT_END_GAME);
    if (GameLoading::FlagLostConnect)
        return Fail("Common_Disconnected");
    if (engine.GetEnginePeriod() == EnginePeriod::None)
        return Fail(engine.CheckNeedServer() ? "Common_Disconnected" : FailureTip);

    BattleDef::EventEnable = true;
    MonoEngineBattle::Instance()->InitBattle();
    engine.Rebuild();
    MonoEngineBattle::Instance()->InitView();
    PerformanceMonitoring::Instance()->MonitorLoading(static_cast<int>(Clock::RealTime() - mStartTime));
}

void LoadingScene::LoadingProgress()
{
    mTime += Clock::DeltaTime();
    if (mTime <= 1)
        return;
    mTime = 0;
    // Rounded down, so 0.518 is reported as 51, and at most one such report falls due per second.
    SendLoadingProgress(static_cast<int>(std::floor(LoadValue * 100)));
}

void LoadingScene::SendLoadingProgress(int percent)
{
    // The mode outlives its battle: a report on the way back would be kept, and sent to the next battle's server.
    const EngineBattle& engine = *EngineBattle::Instance();
    if (!mLeadsToBattle || !engine.CheckNeedServer() || engine.AutoBeginBattle() || percent <= mReportValue)
        return;
    mReportValue = percent;
    SendMsg::ReportLoadingReq(percent);
}

void LoadingScene::Fail(std::string_view tipKey)
{
    // First, because it stops this object's routines, and would also stop the delayed return
    // started below.
    StopLoad();
    const GameStateManager& states = *GameStateManager::Instance();
    // When the lobby or the login is what failed to load, going back to the lobby would not help,
    // so a fatal dialog is opened instead.
    if (states.IsNextState<GameMain>() || states.IsNextState<GameLogin>())
    {
        // In front of the scripts' loading panel.
        if (ItemSplashDialog* const dialog = ItemSplashDialog::OpenFatal("Lobby_Failed"))
            UIManager::Instance()->AddLoading(&dialog->GetTransform());
        return;
    }

    // Once the battle state has begun, its running battle is ended; before that, only the pending
    // one has to be given up.
    if (states.IsState<GamePlay>())
        EngineBattle::Instance()->ForceEndBattle();
    else if (states.IsGo2GamePlay())
        GamePlay::Abandon();
    StartRoutine(ReturnToLobbyLater());
    Common::OpenTipWithError(tipKey, true);
}

void LoadingScene::OnLostBattleConnect()
{
    GameLoading::OnLostBattleConnect();
}

int LoadingScene::GetNextStageId()
{
    return GameRoom::Instance()->StageId;
}

void LoadingScene::Clear()
{
    throw std::logic_error("LoadingScene::Clear is not implemented");
}

} // namespace brigade
