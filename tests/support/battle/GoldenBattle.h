#pragma once

#include "support/battle/Cook.h"
#include "support/battle/SampleTables.h"

namespace brigade
{

/// Who plays a golden battle.
enum class Players
{
    Cooks, ///< by commands alone
    Robots
};

/// Plays a sample stage as if other clients did too, by default to its end, and returns its hash. Of the setup, only
/// what must not change the hash is the caller's choice: the own seat and the view events.
uint64_t PlayGoldenBattle(SampleTables& tables, Players players, RoomSetup setup, int steps = Seconds(900));

} // namespace brigade
