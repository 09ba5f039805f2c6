#pragma once

#include "data/BattleFrame.h"
#include "support/battle/LocalBattle.h"

#include <vector>

namespace brigade
{

/// The commands of a battle, to be played again without whoever gave them.
class Recording
{
public:
    /// Lets the four cooks of the first kitchen play a battle in this map.
    static Recording OfFirstKitchen(const PB_MapStationData::PB_MapStations& map);

    /// A step as a server would send it.
    BattleFrame FrameOf(int step) const;

    /// Runs the next step of a battle with the commands that were recorded for it.
    void PlayStep(LocalBattle& battle) const;

private:
    std::vector<BattleFrame> mFrames; ///< by step
};

} // namespace brigade
