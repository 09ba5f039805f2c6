#pragma once

#include "physics/common/FixedArray.h"
#include "physics/common/Transform.h"
#include "physics/shapes/DistanceProxy.h"

namespace brigade::physics
{

/// Warm starts the next distance query of the same pair; Count is 0 at first.
struct SimplexCache
{
    FP Metric; ///< length or area of the simplex, to notice when it no longer fits
    int Count = 0;
    FixedArray<uint8_t, 3> IndexA, IndexB;
};

struct DistanceInput
{
    DistanceProxy ProxyA, ProxyB;
    Transform TransformA, TransformB;
    bool UseRadii = false;
};

struct DistanceOutput
{
    FPVector2 PointA, PointB; ///< the closest points, in the world
    FP Distance;
    int Iterations = 0;
};

/// Statistics of the distance queries.
struct GJkProfile
{
    int GjkCalls = 0, GjkIters = 0, GjkMaxIters = 0;
};

/// The distance of two convex shapes by GJK (Gilbert-Johnson-Keerthi).
class DistanceAlgorithm
{
public:
    static constexpr int MaxIterations = 20;

    static DistanceOutput Distance(SimplexCache& cache, const DistanceInput& input, GJkProfile* profile = nullptr);
};

} // namespace brigade::physics
