/*
 * Turns two shapes and their transforms into a manifold of at most two contact points. Circles
 * need only a distance test, and a circle against a polygon takes the face of largest separation
 * or one of its vertices. Two polygons are tested for a separating axis in the frame of the first,
 * then the incident side is clipped against the reference side. Clipped points carry ids made of
 * the features that met, and GetPointStates compares ids to match the points of two manifolds.
 */
#include "physics/collision/CollisionUtils.h"

#include "physics/collision/PolygonView.h"
#include "physics/shapes/CircleShape.h"
#include "physics/shapes/PolygonShape.h"

namespace brigade::physics
{

namespace
{

/// One body's transform relative to another's.
class RelativeFrame
{
public:
    // Takes sine and cosine of the difference of the two angles straight from the subtraction
    // formulas. From 90 degrees to 30 the sine is 1 * 0.866 - 0 * 0.5 = 0.866, that of 60 degrees.
    RelativeFrame(const Transform& from, const Transform& to)
        : mSin(from.Rotation.Sin * to.Rotation.Cos - from.Rotation.Cos * to.Rotation.Sin),
          mCos(from.Rotation.Cos * to.Rotation.Cos + from.Rotation.Sin * to.Rotation.Sin),
          mPosition(to.ToLocal(from.Position))
    {
    }

    FPVector2 Rotate(FPVector2 v) const { return {mCos * v.X - mSin * v.Y, mSin * v.X + mCos * v.Y}; }
    FPVector2 Out(FPVector2 point) const { return Rotate(point) + mPosition; }
    // The inverse of Out: it takes the offset away first and then turns by the opposite angle, so
    // the order of the two steps is reversed.
    FPVector2 Back(FPVector2 point) const
    {
        const FPVector2 v = point - mPosition;
        return {mCos * v.X + mSin * v.Y, mCos * v.Y - mSin * v.X};
    }

private:
    FP mSin, mCos;
    FPVector2 mPosition;
};

struct SeparatingAxis
{
    int side = 0;
    FP separation = FP::MinValue;
};

/// The separating axis test: the face of polygon a with the largest separation from b. Exits early above the limit.
SeparatingAxis FindMaxSeparation(const PolygonView& a, const PolygonView& b, FP limit)
{
    SeparatingAxis best;
    // After an early exit the result is the first separation above the limit, not the largest.
    // That is enough, since the callers then report no contact.
    for (int side = 0; side < a.Count && best.separation <= limit; ++side)
    {
        // The vertex of b that lies deepest along the normal decides. For a face at x = 1 with
        // normal (1, 0) and vertices of b at x = 0.8 and 2, the separation is 0.8 - 1 = -0.2, an
        // overlap.
        FP nearest = a.Normals[side] * b.Vertices[0];
        for (int i = 1; i < b.Count; ++i)
            nearest = FPMath::Min(nearest, a.Normals[side] * b.Vertices[i]);
        const FP separation = nearest - a.Normals[side] * a.Vertices[side];
        if (separation > best.separation)
            best = {side, separation};
    }
    return best;
}

/// The incident face: the one most anti-parallel to the normal.
int FindIncidentSide(const PolygonView& polygon, FPVector2 normal)
{
    int best = 0;
    FP lowest = polygon.Normals[0] * normal;
    for (int i = 1; i < polygon.Count; ++i)
    {
        const FP facing = polygon.Normals[i] * normal;
        if (facing < lowest)
        {
            lowest = facing;
            best = i;
        }
    }
    return best;
}

} // namespace

// Cuts the incident side to the span of the reference side, widened by the radius at both ends,
// and returns how many points remain. Both views must be in the same frame, and the points come
// out in it. The ids name the reference side first, so a caller whose reference is shape b has to
// flip them.
int ClipToSide(FixedArray<ClipVertex, 2>& points, const PolygonView& reference, int side, const PolygonView& incident,
               FP radius)
{
    const FPVector2 normal = reference.Normals[side];
    const FPVector2 tangent(-normal.Y, normal.X);
    const int next = reference.After(side);

    const int corner = FindIncidentSide(incident, normal);
    const int nextCorner = incident.After(corner);
    const auto id = [side](int index) {
        return ContactId{static_cast<uint8_t>(side), static_cast<uint8_t>(index), FeatureType::Face,
                         FeatureType::Vertex};
    };
    FixedArray<ClipVertex, 2> whole;
    whole[0] = {incident.Vertices[corner], id(corner)};
    whole[1] = {incident.Vertices[nextCorner], id(nextCorner)};

    FixedArray<ClipVertex, 2> half;
    // The first cut has a negated tangent because clipping keeps what lies below an offset. With a
    // reference side from 0 to 4 along the tangent and a radius of 0.01, an incident side from -1
    // to 3 is cut to -0.01 to 3; the second cut would act above 4.01. It writes back into whole,
    // whose old content is no longer needed.
    if (CollisionUtils::ClipSegmentToLine(half, whole, -tangent, radius - tangent * reference.Vertices[side], side) <
            2 ||
        CollisionUtils::ClipSegmentToLine(whole, half, tangent, tangent * reference.Vertices[next] + radius, next) < 2)
        return 0;

    int count = 0;
    // The ends may lie at different heights above the reference side, so one of them can drop out
    // here and leave a single point.
    for (const ClipVertex& end : whole.values)
        if (normal * (end.Vector - reference.Vertices[side]) <= radius)
            points[count++] = end;
    return count;
}

void CollisionUtils::CollideCircles(Manifold& manifold, const CircleShape& a, const Transform& transformA,
                                    const CircleShape& b, const Transform& transformB)
{
    manifold.PointCount = 0;
    const FP radius = a.Radius + b.Radius;
    // Comparing squares avoids a root. Circles at exactly the sum of their radii count as
    // touching.
    if (FPVector2::DistanceSquared(transformA.ToWorld(a.Position), transformB.ToWorld(b.Position)) > radius * radius)
        return;

    manifold.Type = ManifoldType::Circles;
    manifold.LocalPoint = a.Position;
    manifold.LocalNormal = {};
    manifold.PointCount = 1;
    manifold.Points[0].LocalPoint = b.Position;
    manifold.Points[0].Id = {};
}

void CollisionUtils::CollidePolygonAndCircle(Manifold& manifold, const PolygonShape& a, const Transform& transformA,
                                             const CircleShape& b, const Transform& transformB)
{
    manifold.PointCount = 0;
    const FPVector2 center = transformA.ToLocal(transformB.ToWorld(b.Position));
    const FP radius = a.Radius + b.Radius;

    int side = 0;
    FP separation = FP::MinValue;
    for (int i = 0; i < a.Count; ++i)
    {
        const FP distance = a.Normals[i] * (center - a.Vertices[i]);
        // One face farther away than the radius is a separating axis, so no other face needs a
        // look.
        if (distance > radius)
            return;
        if (distance > separation)
        {
            separation = distance;
            side = i;
        }
    }

    const FPVector2 corner1 = a.Vertices[side];
    const FPVector2 corner2 = a.Vertices[side + 1 < a.Count ? side + 1 : 0];
    FPVector2 normal = a.Normals[side];
    FPVector2 point = FP::Half * (corner1 + corner2);
    // With the centre inside the polygon or practically on its border, the face normal and the
    // middle of the side stay as they are, because a direction from a vertex to the centre could
    // point inwards.
    if (separation >= PhysicsSettings::Epsilon)
    {
        // Outside, a centre beyond an end of the side touches the vertex.
        const FPVector2 along = corner2 - corner1;
        const bool isBefore = (center - corner1) * along <= 0;
        if (isBefore || (center - corner2) * along >= 0)
        {
            point = isBefore ? corner1 : corner2;
            const FPVector2 outwards = center - point;
            const FP distanceSquared = outwards.LengthSquared();
            // The face test alone is too generous near a corner. With radius 1, a centre 0.9 above
            // the side and 0.9 beyond its end passes it, but its squared distance from the vertex
            // is 1.62, so there is no contact.
            if (distanceSquared > radius * radius)
                return;
            // A centre right on the vertex gives no direction: the side's serves.
            if (distanceSquared > 0)
                normal = outwards / FPMath::Sqrt(distanceSquared);
        }
    }

    manifold.Type = ManifoldType::FaceA;
    manifold.LocalNormal = normal;
    manifold.LocalPoint = point;
    manifold.PointCount = 1;
    manifold.Points[0].LocalPoint = b.Position;
    manifold.Points[0].Id = {};
}

void CollisionUtils::CollidePolygons(Manifold& manifold, const PolygonShape& a, const Transform& transformA,
                                     const PolygonShape& b, const Transform& transformB)
{
    manifold.PointCount = 0;
    const FP radius = a.Radius + b.Radius;

    // Everything happens in the frame of a.
    const RelativeFrame frame(transformB, transformA);
    FPVector2 vertices[PhysicsSettings::MaxPolygonVertices];
    FPVector2 normals[PhysicsSettings::MaxPolygonVertices];
    for (int i = 0; i < b.Count; ++i)
    {
        // Vertices are turned and shifted, normals only turned, as a direction has no position.
        vertices[i] = frame.Out(b.Vertices[i]);
        normals[i] = frame.Rotate(b.Normals[i]);
    }
    const PolygonView viewA{a.Vertices, a.Normals, a.Count};
    const PolygonView viewB{vertices, normals, b.Count};

    const SeparatingAxis axisA = FindMaxSeparation(viewA, viewB, radius);
    if (axisA.separation > radius)
        return;
    const SeparatingAxis axisB = FindMaxSeparation(viewB, viewA, radius);
    if (axisB.separation > radius)
        return;

    // Equal or nearly equal separations choose a. Without the tolerance, rounding could change the
    // reference face from step to step, and the point ids with it.
    const bool isFaceB = axisB.separation > axisA.separation + k_tol;
    const PolygonShape& reference = isFaceB ? b : a;
    const int side = isFaceB ? axisB.side : axisA.side;
    FixedArray<ClipVertex, 2> points;
    manifold.PointCount =
        isFaceB ? ClipToSide(points, viewB, side, viewA, radius) : ClipToSide(points, viewA, side, viewB, radius);
    manifold.Type = isFaceB ? ManifoldType::FaceB : ManifoldType::FaceA;
    manifold.LocalNormal = reference.Normals[side];
    manifold.LocalPoint = FP::Half * (reference.Vertices[side] + reference.Vertices[(side + 1) % reference.Count]);
    for (int i = 0; i < manifold.PointCount; ++i)
    {
        // The clipped points lie on the incident shape and are in the frame of a. If b is the
        // reference they already are local to the incident shape; otherwise they must go back into
        // the frame of b.
        manifold.Points[i].LocalPoint = isFaceB ? points[i].Vector : frame.Back(points[i].Vector);
        manifold.Points[i].Id = isFaceB ? points[i].Id.Flipped() : points[i].Id;
    }
}

int CollisionUtils::ClipSegmentToLine(FixedArray<ClipVertex, 2>& out, const FixedArray<ClipVertex, 2>& in,
                                      FPVector2 normal, FP offset, int vertexIndexA)
{
    const FP distance0 = normal * in[0].Vector - offset;
    const FP distance1 = normal * in[1].Vector - offset;
    int count = 0;
    // A point exactly on the line is kept, and the strict signs below then add no second copy of
    // it.
    if (distance0 <= 0)
        out[count++] = in[0];
    if (distance1 <= 0)
        out[count++] = in[1];

    // The line cuts between the two points.
    if ((distance0 < 0 && distance1 > 0) || (distance0 > 0 && distance1 < 0))
    {
        // Opposite signs mean that one point was kept, so there is room for this one, and that the
        // divisor is not zero. Distances of -1 and 3 give -1 / -4 = 0.25, a quarter of the way
        // from the first point. If the first point was cut off, the new one follows the second,
        // which reverses the order of the ends.
        const FP fraction = distance0 / (distance0 - distance1);
        out[count].Vector = in[0].Vector + fraction * (in[1].Vector - in[0].Vector);
        out[count].Id = {static_cast<uint8_t>(vertexIndexA), in[0].Id.IndexB, FeatureType::Vertex, FeatureType::Face};
        ++count;
    }
    return count;
}

void CollisionUtils::GetPointStates(FixedArray<PointState, 2>& state1, FixedArray<PointState, 2>& state2,
                                    const Manifold& manifold1, const Manifold& manifold2)
{
    const auto compare = [](const Manifold& mine, const Manifold& other, PointState alone)
    {
        FixedArray<PointState, 2> states;
        for (int i = 0; i < mine.PointCount; ++i)
        {
            // A point counts as alone until the other manifold shows the same id. Old ids 1 and 2
            // against new ids 2 and 3 give remove and persist for the old manifold, persist and
            // add for the new one.
            states[i] = alone;
            for (int j = 0; j < other.PointCount; ++j)
                if (mine.Points[i].Id == other.Points[j].Id)
                    states[i] = PointState::PersistState;
        }
        return states;
    };
    state1 = compare(manifold1, manifold2, PointState::RemoveState);
    state2 = compare(manifold2, manifold1, PointState::AddState);
}

bool CollisionUtils::TestOverlap(const Shape& a, int indexA, const Shape& b, int indexB, const Transform& transformA,
                                 const Transform& transformB, GJkProfile* profile)
{
    const DistanceInput input{a.GetDistanceProxy(indexA), b.GetDistanceProxy(indexB), transformA, transformB, true};
    // Mostly one lies within the other, as a chef on the ground does.
    if (a.TestPoint(transformA, transformB.ToWorld(input.ProxyB.GetVertex(0))) ||
        b.TestPoint(transformB, transformA.ToWorld(input.ProxyA.GetVertex(0))))
        return true;
    SimplexCache cache;
    // A small limit instead of zero lets shapes that just touch count as overlapping despite
    // rounding.
    return DistanceAlgorithm::Distance(cache, input, profile).Distance < 10 * PhysicsSettings::Epsilon;
}

} // namespace brigade::physics
