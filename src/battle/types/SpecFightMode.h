#pragma once

namespace brigade
{

/// A fight mode together with its fever variant.
enum class SpecFightMode : int
{
    Invalid = 0,
    ScoreRace = 1,
    CustomerRace = 2,
    LiveRace = 3,
    Endless = 4,
    SlotMachine = 5,
    FeverScoreRace = 11,
    FeverCustomerRace = 12,
    FeverLiveRace = 13,
    FeverSlotMachine = 14,
    Pve = 15
};

} // namespace brigade
