#pragma once

namespace brigade
{

/// The states of a chef's state machine.
enum class PlayerStateType : int
{
    Invalid = 0,
    Birth = 1,
    Over = 2,
    Act = 3,
    Wash = 4,
    Cut = 5,
    Death = 6,
    Idle = 7,
    Serve = 8,
    Push = 9,
    Skill = 10,
    Run = 11,
    Dash = 12,
    Morph = 13,
    Fishing = 14
};

} // namespace brigade
