#pragma once

#include "fixedpoint/FPMath.h"
#include "physics/common/PhysicsSettings.h"

#include <cstdint>

namespace brigade::physics
{

/// Which limit was active in the last step.
enum class LimitState : uint8_t
{
    InactiveLimit,
    AtLowerLimit,
    AtUpperLimit,
    EqualLimits
};

/// The limits of an angle or a translation.
struct JointLimits
{
    bool isEnabled = false;
    FP lower, upper;

    /// How far a value lies beyond the nearer end, 0 between them.
    FP Excess(FP value) const { return value - FPMath::Clamp(value, lower, upper); }
    /// The speed that takes a value to a limit in one step. A limit far away may be anywhere: no step goes there.
    static FP SpeedTo(FP limit, FP value, FP invDt)
    {
        constexpr FP reach = 2 * PhysicsSettings::MaxTranslation;
        return invDt * (FPMath::Clamp(limit, value - reach, value + reach) - value);
    }
};

} // namespace brigade::physics
