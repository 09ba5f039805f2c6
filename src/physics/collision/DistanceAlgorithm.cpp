/*
 * Runs GJK on the Minkowski difference of two convex shapes, whose distance from the origin is the
 * distance of the shapes. DistanceAlgorithm::Distance starts from the simplex of the last query,
 * then reduces it to the part nearest the origin and adds a support point beyond it, in turn. It
 * stops when the origin is enclosed, when no new point turns up or after MaxIterations. The
 * weights that Solve leaves in the vertices give the closest points, and the vertex indices go
 * back into the cache for the next query.
 */
#include "physics/collision/DistanceAlgorithm.h"

#include "physics/common/MathExtensions.h"

#include <algorithm>

namespace brigade::physics
{

namespace
{

/// A vertex of the Minkowski difference.
struct SimplexVertex
{
    FPVector2 Wa, Wb; ///< the support points of both shapes, in the world
    FPVector2 W;      ///< Wb - Wa
    FP A;             ///< its barycentric coordinate in the closest point
    int IndexA = 0, IndexB = 0;
};

/// Up to three vertices around the point of the Minkowski difference that is closest to the origin.
class Simplex
{
public:
    FixedArray<SimplexVertex, 3> Vertices;
    int Count = 0;

    // The weight of 1 is right for a lone vertex, which Solve leaves alone; with two or three
    // vertices Solve replaces it.
    void Add(const DistanceInput& input, int indexA, int indexB)
    {
        SimplexVertex& vertex = Vertices[Count++];
        vertex.IndexA = indexA;
        vertex.IndexB = indexB;
        vertex.Wa = input.TransformA.ToWorld(input.ProxyA.GetVertex(indexA));
        vertex.Wb = input.TransformB.ToWorld(input.ProxyB.GetVertex(indexB));
        vertex.W = vertex.Wb - vertex.Wa;
        vertex.A = 1;
    }

    // World points are computed anew from the cached indices, because the transforms have changed
    // since.
    void ReadCache(const SimplexCache& cache, const DistanceInput& input)
    {
        for (int i = 0; i < cache.Count; ++i)
            Add(input, cache.IndexA[i], cache.IndexB[i]);

        // The shapes may have rotated so much that the cached simplex is useless.
        if (Count > 1)
        {
            // A cached length of 4 is accepted from 2 to 8; anything else, or a nearly flat
            // simplex, starts over from vertex 0 of both shapes.
            const FP metric = GetMetric();
            if (metric < FP::Half * cache.Metric || 2 * cache.Metric < metric || metric < PhysicsSettings::Epsilon)
                Count = 0;
        }
        if (Count == 0)
            Add(input, 0, 0);
    }

    void WriteCache(SimplexCache& cache) const
    {
        cache.Metric = GetMetric();
        WriteIndices(cache);
    }

    void WriteIndices(SimplexCache& cache) const
    {
        cache.Count = Count;
        for (int i = 0; i < Count; ++i)
        {
            cache.IndexA[i] = static_cast<uint8_t>(Vertices[i].IndexA);
            cache.IndexB[i] = static_cast<uint8_t>(Vertices[i].IndexB);
        }
    }

    /// Reduces the simplex to the vertices that support the closest point.
    void Solve()
    {
        if (Count == 2)
            SolveLine(0, 1);
        else if (Count == 3)
            SolveTriangle();
    }

    /// The search direction, not normalised.
    FPVector2 GetSearchDirection() const
    {
        // Of the two perpendiculars of the segment, takes the one towards the origin. For (2, -1)
        // and (2, 1) the side is (0, 2) and the cross product 4, which gives (-2, 0).
        const FPVector2 w = Vertices[0].W;
        if (Count == 1)
            return -w;
        const FPVector2 side = Vertices[1].W - w;
        return w.Cross(side) > 0 ? FPVector2(-side.Y, side.X) : FPVector2(side.Y, -side.X);
    }

    // Needs the weights of Solve, which apply to the points of each shape just as to their
    // difference.
    void GetWitnessPoints(FPVector2& pointA, FPVector2& pointB) const
    {
        pointA = pointB = {};
        for (int i = 0; i < Count; ++i)
        {
            pointA += Vertices[i].A * Vertices[i].Wa;
            pointB += Vertices[i].A * Vertices[i].Wb;
        }
        // Inside a triangle the two are one.
        if (Count == 3)
            pointB = pointA;
    }

private:
    // For three vertices this is twice the triangle's area, which does as well because it is only
    // compared with another metric of the same kind.
    FP GetMetric() const
    {
        if (Count < 2)
            return 0;
        const FPVector2 side = Vertices[1].W - Vertices[0].W;
        return Count == 2 ? Length(side) : FP::Abs(side.Cross(Vertices[2].W - Vertices[0].W));
    }

    /// How far the origin lies from one vertex in the direction of another, times their distance.
    FP Towards(int from, int to) const { return -(Vertices[from].W * (Vertices[to].W - Vertices[from].W)); }

    void KeepOne(int index)
    {
        Vertices[0] = Vertices[index];
        Vertices[0].A = 1;
        Count = 1;
    }

    // The two projections add up to the squared length of the segment. For -1 and 3 on a line they
    // are 4 and 12, so the second vertex gets 4 / 16 and the closest point is -1 * 3/4 + 3 * 1/4 =
    // 0.
    void KeepTwo(int index1, int index2, FP towards1, FP towards2)
    {
        const FP share2 = towards1 / (towards1 + towards2);
        const SimplexVertex second = Vertices[index2];
        // Slot 0 is filled first: for the pair (1, 2) the vertex in slot 1 has to move down before
        // it is overwritten.
        Vertices[0] = Vertices[index1];
        Vertices[1] = second;
        Vertices[0].A = 1 - share2;
        Vertices[1].A = share2;
        Count = 2;
    }

    void SolveLine(int index1, int index2)
    {
        // A projection of 0 or less puts the origin behind that vertex. Two coincident vertices
        // give 0 and end as one, so KeepTwo divides by a positive sum.
        const FP towards1 = Towards(index1, index2);
        const FP towards2 = Towards(index2, index1);
        if (towards1 <= 0)
            KeepOne(index1);
        else if (towards2 <= 0)
            KeepOne(index2);
        else
            KeepTwo(index1, index2, towards1, towards2);
    }

    // Tests the corners first, then the edges; what remains has the origin inside.
    void SolveTriangle()
    {
        const FP from0[] = {0, Towards(0, 1), Towards(0, 2)};
        const FP from1[] = {Towards(1, 0), 0, Towards(1, 2)};
        const FP from2[] = {Towards(2, 0), Towards(2, 1), 0};
        if (from0[1] <= 0 && from0[2] <= 0)
            return KeepOne(0);
        if (from1[0] <= 0 && from1[2] <= 0)
            return KeepOne(1);
        if (from2[0] <= 0 && from2[1] <= 0)
            return KeepOne(2);

        // The signed areas of the origin with each edge. One whose winding differs from the triangle's lies outside.
        const FPVector2 w0 = Vertices[0].W;
        const FPVector2 w1 = Vertices[1].W;
        const FPVector2 w2 = Vertices[2].W;
        const FP whole = (w1 - w0).Cross(w2 - w0);
        // A flat triangle has a turn of 0, so each area counts as outside and the projections
        // alone choose the edge.
        const int turn = FP::Sign(whole);
        const auto isOutside = [turn](FP area) { return FP::Sign(area) * turn <= 0; };
        const FP area0 = w1.Cross(w2);
        const FP area1 = w2.Cross(w0);
        const FP area2 = w0.Cross(w1);
        if (from0[1] > 0 && from1[0] > 0 && isOutside(area2))
            return KeepTwo(0, 1, from0[1], from1[0]);
        if (from0[2] > 0 && from2[0] > 0 && isOutside(area1))
            return KeepTwo(0, 2, from0[2], from2[0]);
        if (from1[2] > 0 && from2[1] > 0 && isOutside(area0))
            return KeepTwo(1, 2, from1[2], from2[1]);

        // Each vertex weighs as much as the area opposite it. For (-1, -1), (2, -1) and (-1, 2)
        // the whole is 9 and each area 3, so each weight is a third. The last one is the
        // remainder, so that rounding cannot spoil the sum of 1.
        Vertices[0].A = area0 / whole;
        Vertices[1].A = area1 / whole;
        Vertices[2].A = 1 - Vertices[0].A - Vertices[1].A;
    }
};

} // namespace

DistanceOutput DistanceAlgorithm::Distance(SimplexCache& cache, const DistanceInput& input, GJkProfile* profile)
{
    Simplex simplex;
    simplex.ReadCache(cache, input);

    DistanceOutput output;
    SimplexCache tried;
    while (output.Iterations < MaxIterations)
    {
        // Noted before Solve drops vertices: a dropped one that came back as support point would
        // otherwise look new and the search could go round in circles.
        simplex.WriteIndices(tried);
        simplex.Solve();
        if (simplex.Count == 3)
            break;
        const FPVector2 direction = simplex.GetSearchDirection();
        if (direction == FPVector2::Zero)
            break;

        // Adds the support point towards the origin; a duplicate means convergence.
        const int indexA = input.ProxyA.GetSupport(input.TransformA.Rotation.InverseRotate(-direction));
        // The difference is B minus A, so its farthest point along the direction pairs B's support
        // along it with A's support against it.
        const int indexB = input.ProxyB.GetSupport(input.TransformB.Rotation.InverseRotate(direction));
        ++output.Iterations;
        bool isKnown = false;
        for (int i = 0; i < tried.Count; ++i)
            isKnown |= tried.IndexA[i] == indexA && tried.IndexB[i] == indexB;
        if (isKnown)
            break;
        simplex.Add(input, indexA, indexB);
    }

    simplex.GetWitnessPoints(output.PointA, output.PointB);
    output.Distance = Length(output.PointB - output.PointA);
    // Stored before the radii are applied, since the simplex knows only the core shapes.
    // TimeOfImpact also picks its separating axis from these indices.
    simplex.WriteCache(cache);

    if (input.UseRadii)
    {
        const FP radiusA = input.ProxyA.Radius;
        const FP radiusB = input.ProxyB.Radius;
        if (output.Distance > radiusA + radiusB && output.Distance > PhysicsSettings::Epsilon)
        {
            // Moves both points from the cores to the skins: a distance of 5 with radii 1 and 2
            // leaves 2. Overlapping skins share the midpoint and a distance of 0 instead.
            const FPVector2 normal = Direction(output.PointB - output.PointA);
            output.PointA += radiusA * normal;
            output.PointB -= radiusB * normal;
            output.Distance -= radiusA + radiusB;
        }
        else
        {
            output.PointA = output.PointB = FP::Half * (output.PointA + output.PointB);
            output.Distance = 0;
        }
    }

    if (profile)
    {
        ++profile->GjkCalls;
        profile->GjkIters += output.Iterations;
        profile->GjkMaxIters = std::max(profile->GjkMaxIters, output.Iterations);
    }
    return output;
}

} // namespace brigade::physics
