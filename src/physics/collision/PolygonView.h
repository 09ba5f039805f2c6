#pragma once

#include "physics/collision/Manifold.h"

namespace brigade::physics
{

/// A non-owning view of a polygon in any frame. An edge is one with two opposite faces.
struct PolygonView
{
    const FPVector2* Vertices;
    const FPVector2* Normals;
    int Count;

    int After(int corner) const { return corner + 1 < Count ? corner + 1 : 0; }
};

/// Clips the incident face to the side planes of the reference face and keeps the points within the radius. Returns how
/// many are left.
int ClipToSide(FixedArray<ClipVertex, 2>& points, const PolygonView& reference, int side, const PolygonView& incident,
               FP radius);

} // namespace brigade::physics
