#pragma once

#include "fixedpoint/FPVector2.h"

namespace brigade::physics
{

/// A convex shape as GJK sees it: a non-owning view of its vertices, and a skin radius.
struct DistanceProxy
{
    const FPVector2* Vertices = nullptr;
    int Count = 0;
    FP Radius;
    const FPVector2* Normals = nullptr; ///< of the sides, if the shape keeps them

    FPVector2 GetVertex(int index) const { return Vertices[index]; }
    /// The support vertex: the farthest in a direction, the first of equals.
    int GetSupport(FPVector2 direction) const;
};

} // namespace brigade::physics
