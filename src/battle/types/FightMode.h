#pragma once

namespace brigade
{

/// How orders come and how a battle is won.
enum class FightMode : int
{
    Invalid = 0,
    ScoreRace = 1,
    CustomerRace = 2,
    LiveRace = 3,
    Endless = 4,
    SlotMachine = 5,
    Pve = 6
};

} // namespace brigade
