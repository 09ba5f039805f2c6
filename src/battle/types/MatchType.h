#pragma once

namespace brigade
{

/// How the players of a battle came together.
enum class MatchType : int
{
    Invalid = 0,
    Test = 1,
    Room = 2,
    Rank = 3,
    Endless = 4,
    Pve = 5
};

} // namespace brigade
