#pragma once

namespace brigade
{

/// The layers of a chef's state machine; each has one current state.
enum class PlayerStateLayer : int
{
    Invalid = 0,
    Moveless = 1,
    Action = 2,
    Move = 3,
    Morph = 4,
    Skill = 5,
    Buff = 6
};

} // namespace brigade
