/*
 * Finds a convex shape's support vertex by comparing the dot products of its vertices with a
 * direction, which need not have unit length.
 */
#include "physics/shapes/DistanceProxy.h"

namespace brigade::physics
{

int DistanceProxy::GetSupport(FPVector2 direction) const
{
    int best = 0;
    // Reads the first vertex unasked, so the proxy must have at least one.
    FP farthest = Vertices[0] * direction;
    for (int i = 1; i < Count; ++i)
    {
        const FP distance = Vertices[i] * direction;
        if (distance > farthest)
        {
            farthest = distance;
            best = i;
        }
    }
    return best;
}

} // namespace brigade::physics
