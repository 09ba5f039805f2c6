#pragma once

#include "physics/collision/DistanceAlgorithm.h"
#include "physics/common/Sweep.h"

namespace brigade::physics
{

/// Lives only for the call: the sweeps belong to the bodies.
struct ToiInput
{
    DistanceProxy ProxyA, ProxyB;
    const Sweep& SweepA;
    const Sweep& SweepB;
    FP Tmax; ///< how far into the step to look
};

struct ToiOutput
{
    enum class ToiState : uint8_t
    {
        Unknown,
        Failed,     ///< the root finder did not converge; Time is safe
        Overlapped, ///< from the start
        Touching,   ///< at Time
        Separated   ///< until Tmax
    };

    ToiState State = ToiState::Unknown;
    FP Time;
};

/// Statistics of the time-of-impact queries.
struct ToiProfile
{
    int ToiCalls = 0, ToiIters = 0, ToiMaxIters = 0, ToiRootIters = 0, ToiMaxRootIters = 0;
};

/// The time of impact of two moving shapes, by conservative advancement along separating axes.
class TimeOfImpact
{
public:
    static ToiOutput ComputeTimeOfImpact(const ToiInput& input, ToiProfile* toiProfile = nullptr,
                                         GJkProfile* gjkProfile = nullptr);
};

} // namespace brigade::physics
