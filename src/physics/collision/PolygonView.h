#pragma once

#include "physics/collision/Manifold.h"

namespace brigade::physics
{

/// A polygon in whatever frame its corners are given. An edge is one with two sides, back to back.
struct PolygonView
{
    const FPVector2* Vertices;
    const FPVector2* Normals;
    int Count;

    int After(int corner) const { return corner + 1 < Count ? corner + 1 : 0; }
};

/// The ends of the side of one polygon that faces a side of another, cut to that side's width and to what lies within
/// the radius. Returns how many are left.
int ClipToSide(FixedArray<ClipVertex, 2>& points, const PolygonView& reference, int side, const PolygonView& incident,
               FP radius);

} // namespace brigade::physics
