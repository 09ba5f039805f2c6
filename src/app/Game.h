#pragma once

#include <memory>

namespace brigade
{

/// The whole client but for its window. Making it plugs every port and loads the first scene; FrameLoop does the rest.
/// Its end leaves the current state, closes the connections and the scripts, and saves the preferences.
class Game
{
public:
    /// Throws std::runtime_error when the package lacks one of its scenes.
    Game();
    ~Game();

    Game(const Game&) = delete;
    Game& operator=(const Game&) = delete;

    /// From the start to the first state, and while a loading runs.
    static bool IsLoading();

    /// Whether further frames would end a wait sooner: a loading, or a battle that catches up; but not while the server
    /// waits for other players.
    static bool HasPendingWork();

private:
    struct Services;
    std::unique_ptr<Services> mServices;
};

} // namespace brigade
