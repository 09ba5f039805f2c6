#pragma once

namespace brigade
{

/// The three servers that the client keeps a session with.
enum class ESessionType : int
{
    Gateway = 0,
    Game = 1,
    Battle = 2
};

} // namespace brigade
