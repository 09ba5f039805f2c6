#pragma once

namespace brigade
{

class Screen;

/// The client in its window, from the first scene to the end.
class GameLoop
{
public:
    /// Gives the program's exit code.
    static int Run(Screen& screen);
};

} // namespace brigade
