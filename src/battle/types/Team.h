#pragma once

namespace brigade
{

/// The teams of a battle.
enum class Team : int
{
    NoTeam = 0,
    TeamA = 1,
    TeamB = 2,
    TeamC = 3,
    TeamD = 4
};

} // namespace brigade
