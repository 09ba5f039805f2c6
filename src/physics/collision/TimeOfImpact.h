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
        Failed,     ///< the search did not settle; Time is safe
        Overlapped, ///< from the start
        Touching,   ///< at Time
        Separated   ///< until Tmax
    };

    ToiState State = ToiState::Unknown;
    FP Time;
};

/// Counts the work of the search for whoever asks.
struct ToiProfile
{
    int ToiCalls = 0, ToiIters = 0, ToiMaxIters = 0, ToiRootIters = 0, ToiMaxRootIters = 0;
};

/// Finds when two moving shapes come into touch.
class TimeOfImpact
{
public:
    static ToiOutput ComputeTimeOfImpact(const ToiInput& input, ToiProfile* toiProfile = nullptr,
                                         GJkProfile* gjkProfile = nullptr);
};

} // namespace brigade::physics
