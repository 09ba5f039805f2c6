#include "physics/collision/CollisionUtils.h"
#include "physics/collision/PolygonView.h"
#include "physics/common/MathExtensions.h"
#include "physics/shapes/CircleShape.h"
#include "physics/shapes/EdgeShape.h"
#include "physics/shapes/PolygonShape.h"

#include <utility>

namespace brigade::physics
{

namespace
{

/// An edge as seen from the other body's side, with its range of admissible normals.
///
/// A body that slides over the joint of two edges must not catch on it (a ghost collision). So the normal is the edge's
/// own; at a convex vertex any up to the neighbour's, and at a free end any at all.
class EdgeFront
{
public:
    EdgeFront(const EdgeShape& edge, FPVector2 body) : Vertices{edge.Vertex1(), edge.Vertex2()}
    {
        std::optional<FPVector2> before = edge.Vertex0;
        std::optional<FPVector2> after = edge.Vertex3;
        if (!IsInFront(before, after, body))
        {
            std::swap(Vertices[0], Vertices[1]);
            std::swap(before, after);
        }
        Normals[0] = NormalOf(Vertices[0], Vertices[1]);
        Normals[1] = -Normals[0];
        mLowestBefore = before ? GetLowest(NormalOf(*before, Vertices[0]), Normals[0]) : FP::NegativeOne;
        mLowestAfter = after ? GetLowest(Normals[0], NormalOf(Vertices[1], *after)) : FP::NegativeOne;
    }

    // As a polygon: the front side, then the back.
    FPVector2 Vertices[2];
    FPVector2 Normals[2];

    bool MayPush(FPVector2 direction) const
    {
        const bool isAfter = direction * (Vertices[1] - Vertices[0]) > 0;
        return direction * Normals[0] >= (isAfter ? mLowestAfter : mLowestBefore) - PhysicsSettings::AngularSlop;
    }

private:
    static FPVector2 NormalOf(FPVector2 from, FPVector2 to) { return Direction(ClockwiseNormal(to - from)); }
    /// Whether the vertex between two consecutive edges is convex.
    static bool IsConvex(FPVector2 normal, FPVector2 nextNormal) { return normal.Cross(nextNormal) > 0; }
    /// The limit of the admissible normals at a vertex, as the least cosine with the edge's normal.
    static FP GetLowest(FPVector2 normal, FPVector2 nextNormal)
    {
        return IsConvex(normal, nextNormal) ? normal * nextNormal : FP::One;
    }

    /// Whether a point lies on the clockwise side of the line that the edge makes with its neighbours.
    bool IsInFront(std::optional<FPVector2> before, std::optional<FPVector2> after, FPVector2 point) const
    {
        const FPVector2 normal = NormalOf(Vertices[0], Vertices[1]);
        bool isInFront = normal * (point - Vertices[0]) >= 0;
        bool isPastConvex = false;
        const auto look = [&](FPVector2 neighbour, FPVector2 corner, bool isConvex)
        {
            const bool isPast = neighbour * (point - corner) >= 0;
            isPastConvex |= isConvex && isPast;
            isInFront &= isConvex || isPast;
        };
        if (before)
        {
            const FPVector2 neighbour = NormalOf(*before, Vertices[0]);
            look(neighbour, Vertices[0], IsConvex(neighbour, normal));
        }
        if (after)
        {
            const FPVector2 neighbour = NormalOf(Vertices[1], *after);
            look(neighbour, Vertices[1], IsConvex(normal, neighbour));
        }
        return isInFront || isPastConvex;
    }

    FP mLowestBefore, mLowestAfter;
};

} // namespace

void CollisionUtils::CollideEdgeAndCircle(Manifold& manifold, const EdgeShape& a, const Transform& transformA,
                                          const CircleShape& b, const Transform& transformB)
{
    manifold.PointCount = 0;
    const FPVector2 center = transformA.ToLocal(transformB.ToWorld(b.Position));
    const FP radius = a.Radius + b.Radius;
    const FPVector2 vertex1 = a.Vertex1();
    const FPVector2 vertex2 = a.Vertex2();
    const FPVector2 along = vertex2 - vertex1;

    const bool isBefore = (center - vertex1) * along <= 0;
    if (isBefore || (center - vertex2) * along >= 0)
    {
        // Beyond an end the vertex collides, unless the centre lies in the neighbour's Voronoi region.
        const FPVector2 corner = isBefore ? vertex1 : vertex2;
        const std::optional<FPVector2> next = isBefore ? a.Vertex0 : a.Vertex3;
        if (FPVector2::DistanceSquared(center, corner) > radius * radius ||
            (next && (center - corner) * (*next - corner) > 0))
            return;
        manifold.Type = ManifoldType::Circles;
        manifold.LocalPoint = corner;
        manifold.LocalNormal = {};
        manifold.Points[0].Id = {static_cast<uint8_t>(isBefore ? 0 : 1), 0, FeatureType::Vertex, FeatureType::Vertex};
    }
    else
    {
        const FPVector2 normal = Direction(ClockwiseNormal(along));
        const FP distance = normal * (center - vertex1);
        if (FP::Abs(distance) > radius)
            return;
        manifold.Type = ManifoldType::FaceA;
        manifold.LocalPoint = vertex1;
        manifold.LocalNormal = distance < 0 ? -normal : normal;
        manifold.Points[0].Id = {0, 0, FeatureType::Face, FeatureType::Vertex};
    }
    manifold.PointCount = 1;
    manifold.Points[0].LocalPoint = b.Position;
}

void CollisionUtils::CollideEdgeAndPolygon(Manifold& manifold, const EdgeShape& a, const Transform& transformA,
                                           const PolygonShape& b, const Transform& transformB)
{
    manifold.PointCount = 0;
    const FP radius = a.Radius + b.Radius;

    // Everything happens in the frame of the edge.
    FPVector2 vertices[PhysicsSettings::MaxPolygonVertices];
    FPVector2 normals[PhysicsSettings::MaxPolygonVertices];
    for (int i = 0; i < b.Count; ++i)
    {
        vertices[i] = transformA.ToLocal(transformB.ToWorld(b.Vertices[i]));
        normals[i] = transformA.Rotation.InverseRotate(transformB.Rotation.Rotate(b.Normals[i]));
    }
    const EdgeFront front(a, transformA.ToLocal(transformB.ToWorld(b.Centroid)));
    const PolygonView edge{front.Vertices, front.Normals, 2};
    const PolygonView polygon{vertices, normals, b.Count};

    FP edgeSeparation = FP::MaxValue;
    for (int i = 0; i < b.Count; ++i)
        edgeSeparation = FPMath::Min(edgeSeparation, front.Normals[0] * (vertices[i] - front.Vertices[0]));
    if (edgeSeparation > radius)
        return;

    // Hysteresis: a face of the polygon is the reference only when it is clearly better.
    FP separation = k_relativeTol * edgeSeparation + k_absoluteTol;
    int side = -1;
    for (int i = 0; i < b.Count; ++i)
    {
        const FP distance =
            FPMath::Min(normals[i] * (front.Vertices[0] - vertices[i]), normals[i] * (front.Vertices[1] - vertices[i]));
        if (distance > radius)
            return;
        if (distance > separation && front.MayPush(-normals[i]))
        {
            separation = distance;
            side = i;
        }
    }

    const bool isFaceB = side >= 0;
    FixedArray<ClipVertex, 2> points;
    manifold.PointCount =
        isFaceB ? ClipToSide(points, polygon, side, edge, radius) : ClipToSide(points, edge, 0, polygon, radius);
    manifold.Type = isFaceB ? ManifoldType::FaceB : ManifoldType::FaceA;
    manifold.LocalNormal = isFaceB ? b.Normals[side] : front.Normals[0];
    manifold.LocalPoint = isFaceB ? b.Vertices[side] : front.Vertices[0];
    for (int i = 0; i < manifold.PointCount; ++i)
    {
        const FPVector2 point = points[i].Vector;
        manifold.Points[i].LocalPoint = isFaceB ? point : transformB.ToLocal(transformA.ToWorld(point));
        manifold.Points[i].Id = isFaceB ? points[i].Id.Flipped() : points[i].Id;
    }
}

} // namespace brigade::physics
