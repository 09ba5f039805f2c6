#pragma once

#include "battle/types/DeathTriggerType.h"
#include "fixedpoint/FPVector.h"

#include <optional>

namespace brigade
{

/// The parameters that travel with a chef's state transition. Dropping them is traced, so having none differs from
/// having the defaults.
struct PlayerStateData
{
    static constexpr int StopWork = 1; ///< the chef leaves the work, and the station is told
    static constexpr int EndWork = 2;  ///< the work is done

    DeathTriggerType DeathType = DeathTriggerType::Normal;
    int WorkStopType = StopWork;
    FPVector LookAtPos = {}; ///< fishing: the point to face
    FP DurationTime = {};    ///< fishing: milliseconds until the rod is shown
    int TargetGuid = 0;      ///< fishing: the rod
};

using OptionalStateData = std::optional<PlayerStateData>;

} // namespace brigade
