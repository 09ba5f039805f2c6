#pragma once

namespace brigade
{

/// How the steps of a battle get their commands.
enum class LockStepMode : int
{
    None = 0,
    Batch = 1,           ///< computer chefs only, fast
    Replay = 2,          ///< stored commands
    Observer = 3,        ///< somebody else's battle, fetched page by page
    Local = 4,           ///< local input, no server
    License = 5,         ///< the same against the stage's fixed robots
    LocalServerTime = 6, ///< the server sets the pace, input stays local
    LocalServer = 7,     ///< input is stored and sent
    Server = 8           ///< input is sent and runs when it comes back
};

} // namespace brigade
