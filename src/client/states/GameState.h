#pragma once

#include "frontend/ports/GameStates.h"

#include <string>
#include <string_view>

namespace brigade
{

/// One of the parts of the game, of which the client is always in one. The scripts hear of every entry and exit.
class GameState
{
public:
    std::string SceneName;
    std::string SceneDataPath; ///< the battle's map file

    virtual ~GameState() = default;

    void BeginState();
    void EndState();

    /// Between BeginState and EndState.
    bool IsRunning() const { return mIsRunning; }

    GameStates::State Kind() const { return mKind; }

    /// The name of its class, as the scripts get it.
    std::string_view Name() const;

protected:
    GameState(GameStates::State kind, std::string sceneName) : SceneName(std::move(sceneName)), mKind(kind) {}

    /// Runs after the scripts were told, unless they have left the state at once.
    virtual void Enter() = 0;

    /// Runs before the scripts are told.
    virtual void Exit() {}

private:
    GameStates::State mKind;
    bool mIsRunning = false;
};

} // namespace brigade
