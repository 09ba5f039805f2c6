#pragma once

namespace brigade
{

/// What a new state does to the current one.
enum class StateTransitionMode : int
{
    Invalid = 0,
    Replace = 1,
    Flyback = 2,
    Overlay = 3,
    Ignore = 4,
    Update = 5,
    Await = 6
};

} // namespace brigade
