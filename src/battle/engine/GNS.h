#pragma once

#include "fixedpoint/FP.h"

namespace brigade
{

/// The global speed settings.
struct GNS
{
    static constexpr FP FoodMoveSpeed = FP(14) / FP(20); ///< units a second on a conveyor
    static constexpr FP TrapMoveSpeed = FP(30) / FP(20); ///< units a second in a drag trap

    /// Scales conveyor moves. The tutorial changes it; it is 1 again when the battle is cleared.
    static inline FP ConveySpeedFactor = 1;
};

} // namespace brigade
