#pragma once

namespace brigade
{

/// The animation states of a character that can have a sound.
enum class AnimStateName
{
    StateName_Start,
    ShowIdle,
    TouchHead,
    UIEnter,
    Idle,
    UIWin,
    UIWin_B,
    UILose,
    UILose_B,
    StateName_End
};

} // namespace brigade
