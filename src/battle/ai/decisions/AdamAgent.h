#pragma once

#include "battle/ai/trees/TreeStatus.h"

#include <vector>

namespace brigade
{

/// The operations that only the tree of the bonfires' keeper calls. `player` is the keeper's guid.
class AdamAgent
{
public:
    /// Clicks a station; Invalid when the keeper or the station is missing.
    static TreeStatus DealClick(int player, int target);

    /// Fills the list with the bonfires that the keeper tends.
    static void GetBornFires(int player, std::vector<int>& retArray);

    /// How many frames the keeper rests after each bonfire.
    static int GetPutBonFireIdleTime(int player);

    /// How many it rests after each round.
    static int GetPutBonFireDelta(int player);
};

} // namespace brigade
