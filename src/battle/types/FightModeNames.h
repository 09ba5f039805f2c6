#pragma once

#include <array>

namespace brigade
{

/// By the number of the FightMode.
inline constexpr std::array FightModeNames{"Invalid", "ScoreRace",   "CustomerRace", "LiveRace",
                                           "Endless", "SlotMachine", "Pve"};

} // namespace brigade
