#pragma once

#include "physics/collision/DistanceAlgorithm.h"
#include "physics/collision/Manifold.h"
#include "physics/shapes/Shape.h"

namespace brigade::physics
{

class CircleShape;
class EdgeShape;
class PolygonShape;

/// The narrow phase: the manifold builders of each pair of shapes, and the overlap tests. A builder sets everything but
/// the impulses; PointCount is 0 when the shapes do not touch.
class CollisionUtils
{
public:
    /// The hysteresis in the choice of the reference face: how much larger B's separation must be.
    static constexpr FP k_tol = FP::FromRaw(2147483);
    static constexpr FP k_relativeTol = FP::EN2 * 98;
    static constexpr FP k_absoluteTol = FP::EN3;

    static void CollideCircles(Manifold& manifold, const CircleShape& a, const Transform& transformA,
                               const CircleShape& b, const Transform& transformB);
    static void CollidePolygonAndCircle(Manifold& manifold, const PolygonShape& a, const Transform& transformA,
                                        const CircleShape& b, const Transform& transformB);
    static void CollidePolygons(Manifold& manifold, const PolygonShape& a, const Transform& transformA,
                                const PolygonShape& b, const Transform& transformB);
    static void CollideEdgeAndCircle(Manifold& manifold, const EdgeShape& a, const Transform& transformA,
                                     const CircleShape& b, const Transform& transformB);
    static void CollideEdgeAndPolygon(Manifold& manifold, const EdgeShape& a, const Transform& transformA,
                                      const PolygonShape& b, const Transform& transformB);

    /// Sutherland-Hodgman clipping: keeps the part of a segment with normal * point <= offset and returns how many
    /// points are left. A new point gets vertexIndexA as its feature.
    static int ClipSegmentToLine(FixedArray<ClipVertex, 2>& out, const FixedArray<ClipVertex, 2>& in, FPVector2 normal,
                                 FP offset, int vertexIndexA);

    /// Tells which points of an older manifold stay or go, and which points of a newer one stay or are new.
    static void GetPointStates(FixedArray<PointState, 2>& state1, FixedArray<PointState, 2>& state2,
                               const Manifold& manifold1, const Manifold& manifold2);

    /// Whether two shapes overlap, skins included.
    static bool TestOverlap(const Shape& a, int indexA, const Shape& b, int indexB, const Transform& transformA,
                            const Transform& transformB, GJkProfile* profile = nullptr);
    /// Boxes that only touch overlap as well.
    static constexpr bool TestOverlap(const AABB& a, const AABB& b) { return a.Overlaps(b); }
};

} // namespace brigade::physics
