#pragma once

#include "battle/stages/modes/StarStageMode.h"

#include <string_view>

namespace RES
{
class SingleEndlessTimeConfig;
}

namespace brigade
{

/// A team holds out as long as it can while the stage gets harder, period by period. One star wins.
class EndlessRaceMode : public StarStageMode
{
public:
    void Initialize(const DataFormula* data) override;
    bool SetDone() override;
    void Clear() override;

private:
    void BeginPeriod(const RES::SingleEndlessTimeConfig& period);

    std::string_view mPeriodBuff; ///< the key of the current period's buff, in its table row
};

} // namespace brigade
