#pragma once

#include "battle/stages/modes/RankedRaceMode.h"

namespace brigade
{

/// Up to four teams gather gold, which is their score, until the clock runs out.
class SlotMachineMode : public RankedRaceMode
{
public:
    SlotMachineMode();

    void Initialize(const DataFormula* data) override;

    /// Also grants every team some gold at intervals.
    void Update(FP deltaTime) override;

private:
    /// Ranks the teams by their gold. Of those tied for first the lowest team wins, unless all are.
    Team DecideWinner() override;
    void GrantGold() const;

    FP mRestoreGoldTime; ///< since the last grant
    FP mAutoIncrementInterval;
    FP mAutoIncrementGold;
};

} // namespace brigade
