#pragma once

#include "fixedpoint/FPVector2.h"

namespace brigade::physics
{

/// A convex shape as the distance algorithm sees it: corners that belong to someone else, and a skin around them.
struct DistanceProxy
{
    const FPVector2* Vertices = nullptr;
    int Count = 0;
    FP Radius;
    const FPVector2* Normals = nullptr; ///< of the sides, if the shape keeps them

    FPVector2 GetVertex(int index) const { return Vertices[index]; }
    /// The corner that lies farthest in a direction, the first one of equals.
    int GetSupport(FPVector2 direction) const;
};

} // namespace brigade::physics
