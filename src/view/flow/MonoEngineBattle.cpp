/*
 * Brings the view side of a battle up and takes it down again. Awake subscribes to the battle's
 * events, InitBattle starts the view managers, and InitView, after the rebuild, starts the music
 * and the stage. While the battle runs, its events are mostly passed on to MonoStageManager. The
 * teardown is OnMonoClearBattle, reached by the clear event or, when the scene goes first, through
 * OnDestroy; IsInit keeps OnDestroy from repeating it.
 */
#include "view/flow/MonoEngineBattle.h"

#include "battle/engine/EngineBattle.h"
#include "events/EventBus.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "framework/sound/AudioManager.h"
#include "framework/sound/MusicManager.h"
#include "telemetry/SystemInfoMgr.h"
#include "view/base/BattleDelays.h"
#include "view/flow/BaseMonoManager.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/flow/MonoSoundManager.h"
#include "view/flow/MonoStageManager.h"
#include "view/model/ThemeManager.h"
#include "view/ports/ViewClient.h"
#include "view/ports/ViewGuides.h"
#include "view/ports/ViewScripts.h"
#include "view/prediction/MonoPredictableManager.h"
#include <battleinfo.pb.h>
#include <stdexcept>

namespace brigade
{

namespace
{

// Players get their panel in InitBattle, observers theirs in InitView. The teardown takes back
// both, whatever the mode was.
constexpr int PlayerPanel = 30001027;
constexpr int ObserverPanel = 30003011;

// The two seconds leave the disconnection tip on the screen before the state changes.
Routine<> LeaveForLobbyLater()
{
    co_await WaitSeconds(2);
    ViewClient::Instance().ChangeState2GameMain();
}

} // namespace

/// Survives a scene load, to end the views at once: the battle may step again before the old scene's final callbacks.
class MonoEngineBattle::SceneWatch : public Component
{
public:
    Handle<MonoEngineBattle> battle;

protected:
    void OnSceneLoaded() override
    {
        // The handle still reaches a component that was destroyed but not yet freed. An owner that
        // is still alive is left alone. If the engine calls OnDestroy again later, IsInit is
        // already false and nothing happens twice.
        if (MonoEngineBattle* const owner = battle.GetUntilFreed(); owner && !owner->IsAlive())
            owner->OnDestroy();
    }
};

void MonoEngineBattle::Awake()
{
    // Each subscription is kept in mSubscriptions, so that the teardown can drop them all
    // together.
    const auto listen = [this](auto event, const auto& listener)
    { mSubscriptions.push_back(EventManager.Subscribe(event, listener)); };
    listen(EventToView::EVT_BATTLE_RUNNING, Listen<&MonoEngineBattle::OnMonoRunningBattle>(this));
    listen(EventToView::EVT_BATTLE_END, Listen<&MonoEngineBattle::OnMonoEndBattle>(this));
    listen(EventToView::EVT_BATTLE_CLEAR, Listen<&MonoEngineBattle::OnMonoClearBattle>(this));
    listen(EventToView::EVT_BATTLE_FORCE_END, Listen<&MonoEngineBattle::OnMonoForceClearBattle>(this));
    listen(EventToLogic::EVT_BATTLE_LOST_CONNECT, Listen<&MonoEngineBattle::OnBattleLostConnect>(this));
}

void MonoEngineBattle::OnDestroy()
{
    // The scene went before the battle did: the views must not outlive their models.
    if (IsInit)
        OnMonoClearBattle();
}

void MonoEngineBattle::InitBattle()
{
    const EngineBattle& engine = *EngineBattle::Instance();
    // Set before the managers start: from here on OnDestroy knows that there is something to tear
    // down.
    IsInit = true;
    mSceneWatch = SceneObject::Create("BattleSceneWatch");
    mSceneWatch->KeepAcrossScenes();
    mSceneWatch->AddComponent<SceneWatch>().battle = this;

    BaseMonoManager::Instance()->Init();
    BattleDelays::Instance()->Initialize();
    MonoMoveableManager::Instance()->Initialize();
    MonoPredictableManager::Instance()->Initialize();
    MonoSoundManager::Instance()->Initialize();
    ViewScripts::Instance().InitLuaMonoBattle();
    const bool isPlayer = engine.GetLockStepMode() != LockStepMode::Observer;
    // An observer gets no weak guide, and neither does a battle without stage data.
    ViewGuides::Instance().InitWeakGuide(isPlayer && engine.DataStage() && engine.DataStage()->enable_weak_guide());
    if (isPlayer)
        ViewScripts::Instance().ShowPanel(PlayerPanel);
}

void MonoEngineBattle::InitView()
{
    const EngineBattle& engine = *EngineBattle::Instance();
    if (engine.DataStage())
        MusicManager::Instance()->Play(engine.DataStage()->bgm());
    EventManager.DispatchEvent(EventViewToView::EVT_BATTLE_MONO_REBUILD_FINISH);
    // Initialize also plays the opening, from the point that the battle's clock has reached.
    MonoStageManager::Instance()->Initialize();
    if (engine.GetLockStepMode() == LockStepMode::License)
        ViewGuides::Instance().StartTutorial();
    if (engine.GetLockStepMode() == LockStepMode::Observer)
        ViewScripts::Instance().ShowPanel(ObserverPanel);
    SystemInfoMgr::Instance()->Reset();
}

void MonoEngineBattle::Clear()
{
    throw std::logic_error("The views are torn down when the battle is cleared");
}

void MonoEngineBattle::OnMonoRunningBattle()
{
    // Zero means that no time has passed: the delays that Initialize may have set are cancelled,
    // and the opening is scheduled from its beginning.
    MonoStageManager::Instance()->OnRunningBattle(0);
}

void MonoEngineBattle::OnMonoEndBattle()
{
    MonoStageManager::Instance()->OnEndBattle();
}

void MonoEngineBattle::OnMonoForceClearBattle()
{
    MonoStageManager::Instance()->OnForceClearBattle();
}

void MonoEngineBattle::OnMonoClearBattle()
{
    // Cleared first, so that an OnDestroy that follows does not start a second teardown.
    IsInit = false;
    // The watch exists only after InitBattle, while the clear event has been heard since Awake.
    if (mSceneWatch)
        mSceneWatch->Destroy();
    // Only Awake subscribes, so this component hears no more battle events from here on.
    mSubscriptions.clear();
    ViewScripts::Instance().BackPanel(PlayerPanel);
    ViewScripts::Instance().BackPanel(ObserverPanel);

    // The stage goes before BattleDelays is cleared below, because its Clear still cancels its own
    // delays there.
    MonoStageManager::Instance()->Clear();
    ViewGuides::Instance().ClearTutorial();
    // Pooled models would stay frozen in the next battle.
    BaseMonoManager::Instance()->Resume();
    BaseMonoManager::Instance()->Clear();
    SystemInfoMgr::Instance()->Reset();

    MonoMoveableManager::Instance()->Clear();
    MonoPredictableManager::Instance()->Clear();
    MonoSoundManager::Instance()->Clear();
    BattleDelays::Instance()->Clear();
    ViewScripts::Instance().ClearLuaMonoBattle();

    AudioManager::Instance()->Clear();
    ThemeManager::Instance()->Clear();
    ViewGuides::Instance().ClearWeakGuide();
}

void MonoEngineBattle::OnBattleLostConnect()
{
    // The flag is set even when the period check then returns, so only the first lost connection
    // can get past this line. From the period Settle on, the battle is left to finish in its own
    // way.
    if (std::exchange(_flagExiting, true) || EngineBattle::Instance()->GetEnginePeriod() >= EnginePeriod::Settle)
        return;
    ViewScripts::Instance().OpenTipWithError("Common_Disconnected", true);
    EngineBattle::Instance()->ForceEndBattle();
    StartRoutine(LeaveForLobbyLater());
}

} // namespace brigade
