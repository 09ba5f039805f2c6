#pragma once

#include "battle/stages/modes/RankedRaceMode.h"

namespace brigade
{

/// Two teams score until the clock runs out.
class ScoreRaceMode : public RankedRaceMode
{
public:
    ScoreRaceMode();

    void Initialize(const DataFormula* data) override;
};

} // namespace brigade
