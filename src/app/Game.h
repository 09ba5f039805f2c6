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

    /// Whether the player waits for what further frames bring on: the start, a loading, or a battle that catches up.
    static bool IsLoading();

private:
    struct Services;
    std::unique_ptr<Services> mServices;
};

} // namespace brigade
