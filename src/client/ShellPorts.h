#pragma once

#include <memory>

namespace brigade
{

/// While it lives, the libraries above the client reach the game states, the start-up's screens, the scripts' panels
/// and the battle's camera. The application holds one.
class ShellPorts
{
public:
    /// Also makes the shell's components known to blueprints.
    ShellPorts();
    ~ShellPorts();

private:
    struct Sides;
    std::unique_ptr<Sides> mSides;
};

} // namespace brigade
