/*
 * Wraps the entry and exit of each state with logging and script events. Scripts hear of an entry
 * before Enter runs, and of an exit after Exit has.
 */
#include "client/states/GameState.h"

#include "core/Debugger.h"
#include "frontend/lua/LuaManager.h"
#include "telemetry/SystemInfoMgr.h"

namespace brigade
{

void GameState::BeginState()
{
    mIsRunning = true;
    Debugger::Log(Name());
    LuaManager::Instance()->EventTrigger("BeginState", Name());
    // A script may have ended the state during the event, in which case Enter must not run.
    if (mIsRunning)
        Enter();
}

void GameState::EndState()
{
    // Cleared first, so that a state change begun during the exit does not end this state twice.
    mIsRunning = false;
    Exit();
    Debugger::Log(Name());
    SystemInfoMgr::Instance()->Reset();
    LuaManager::Instance()->EventTrigger("EndState", Name());
}

std::string_view GameState::Name() const
{
    switch (mKind)
    {
    case GameStates::State::Login:
        return "GameLogin";
    case GameStates::State::Main:
        return "GameMain";
    case GameStates::State::Play:
        return "GamePlay";
    case GameStates::State::Restaurant:
        return "GameRestaurant";
    default:
        return "GameLoading";
    }
}

} // namespace brigade
