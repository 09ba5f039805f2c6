#pragma once

#include "battle/types/Team.h"

#include <array>
#include <stdexcept>
#include <string_view>

namespace brigade
{

/// The teams that chefs can belong to, in ascending order.
inline constexpr std::array PlayingTeams{Team::TeamA, Team::TeamB, Team::TeamC, Team::TeamD};

/// What can be asked of a team's number.
struct TeamExtension
{
    /// The name of a team; 5 is "Max". Throws std::out_of_range for any other number.
    static constexpr std::string_view GetString(Team team)
    {
        constexpr std::array<std::string_view, 6> names{"NoTeam", "TeamA", "TeamB", "TeamC", "TeamD", "Max"};
        if (static_cast<size_t>(team) >= names.size())
            throw std::out_of_range("team");
        return names[static_cast<size_t>(team)];
    }

    /// The other side in a battle of two teams.
    static constexpr Team Opponent(Team team) { return team == Team::TeamA ? Team::TeamB : Team::TeamA; }
};

} // namespace brigade
