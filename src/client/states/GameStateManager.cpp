#include "client/states/GameStateManager.h"

#include "battle/engine/EngineBattle.h"
#include "client/states/GameLoading.h"
#include "client/states/GameMain.h"
#include "client/states/GamePlay.h"
#include "client/states/GameRestaurant.h"
#include "client/states/LoadingScene.h"
#include "core/Clock.h"
#include "framework/io/PlayerprefsManager.h"

#include <stdexcept>

namespace brigade
{

void GameStateManager::ChangeState(State state, bool hasLoading)
{
    const State left = mCurState;
    // A script that hears of the exit may begin a state of its own, which must end too.
    for (State ending = left; ending && ending->IsRunning(); ending = mCurState)
        ending->EndState();

    // A loading that is cancelled leaves the state before it as the previous one.
    if (!dynamic_cast<GameLoading*>(left.get()))
        mLastState = left;
    else if (IsGo2GamePlay() && state->Kind() != GameStates::State::Play)
        GamePlay::Abandon();

    mNextState = hasLoading ? state : nullptr;
    Begin(hasLoading ? std::make_shared<GameLoading>() : state);
}

void GameStateManager::ChangeNextState()
{
    const State entered = mNextState;
    const State loading = mCurState;
    if (!entered || entered == loading || !loading->IsRunning() || !LoadingScene::Instance()->IsLoading())
        return;

    // The exit and the entry may each start another loading, whose pending state then holds.
    loading->EndState();
    if (mNextState == entered)
        Begin(entered);
    if (mNextState == entered)
        mNextState = nullptr;
}

void GameStateManager::Begin(State state)
{
    mCurState = state;
    state->BeginState();
}

void GameStateManager::ChangeState2GameMain()
{
    Clock::SetTimeScale(1);
    ChangeState<GameMain>(true);
}

void GameStateManager::ChangeState2GamePlay(LockStepMode lockMode)
{
    EngineBattle::Instance()->SetLockStepMode(lockMode);
    // A crash in the battle must not cost what was chosen before it.
    PlayerprefsManager::Save();
    ChangeState<GamePlay>(true);
}

void GameStateManager::ChangeState2GameRestaurant()
{
    ChangeState<GameRestaurant>(true);
}

bool GameStateManager::FromGamePlay2GameMain() const
{
    return IsNextState<GameMain>() && IsLastState<GamePlay>();
}

bool GameStateManager::FromGameMain2GamePlay() const
{
    return IsNextState<GamePlay>() && IsLastState<GameMain>();
}

bool GameStateManager::IsGo2GamePlay() const
{
    return IsNextState<GamePlay>();
}

void GameStateManager::Shutdown()
{
    if (const State state = mCurState; state && state->IsRunning())
        state->EndState();
    mLastState = mCurState = mNextState = nullptr;
}

void GameStateManager::Clear()
{
    throw std::logic_error("GameStateManager::Clear is not implemented");
}

} // namespace brigade
