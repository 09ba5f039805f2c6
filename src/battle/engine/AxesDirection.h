#pragma once

#include "fixedpoint/EngineVectors.h"

namespace brigade
{

/// One stick command of the local player.
struct AxesDirection
{
    /// How many steps one command moves the chef.
    static constexpr int COUNT_PER_AXES = 2;

    static const AxesDirection zero;

    int X = 0;               ///< in thousandths
    int Z = 0;               ///< in thousandths
    int PredictionFrame = 0; ///< the step it is meant for
    int PredictionCount = COUNT_PER_AXES;

    constexpr AxesDirection() = default;

    /// Truncates a direction of at most unit length to thousandths.
    constexpr AxesDirection(Vector3 axes, int frame)
        : X(static_cast<int>(axes.x * 1000)), Z(static_cast<int>(axes.z * 1000)), PredictionFrame(frame)
    {
    }

    /// Whether two stick values are too close to tell apart.
    static constexpr bool Same(Vector3 a, Vector3 b)
    {
        const Vector3 gap{a.x - b.x, a.y - b.y, a.z - b.z};
        return gap.x * gap.x + gap.y * gap.y + gap.z * gap.z < 1e-10F;
    }

    constexpr bool operator==(const AxesDirection&) const = default;
    constexpr int GetHashCode() const { return X ^ (Z << 2) ^ (PredictionFrame >> 2); }
};

inline constexpr AxesDirection AxesDirection::zero;

} // namespace brigade
