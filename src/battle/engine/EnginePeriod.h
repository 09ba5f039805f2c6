#pragma once

namespace brigade
{

/// Where a battle stands between its set-up and its settlement.
enum class EnginePeriod : int
{
    None = 0,
    Init = 1,      ///< built, waits for its start
    Start = 2,     ///< steps run, the joystick delay too
    WaitEnd = 3,   ///< an observer has received the whole battle
    Running = 4,   ///< play has started
    FlagReset = 5, ///< the next update starts a new round
    FlagPause = 6, ///< no step runs until the closing story is over
    FlagEnd = 7,   ///< the next update ends the battle
    End = 8,
    Settle = 9
};

/// How far the opening of a running battle has come.
enum class ReadyPeriod : int
{
    None = 0,
    Show = 1, ///< the joystick delay runs
    Ready = 2 ///< play has started
};

} // namespace brigade
