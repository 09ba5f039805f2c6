#pragma once

#include "fixedpoint/FPTriangle.h"

#include <memory>
#include <vector>

namespace brigade
{

/// A planar polygon in space, such as a work area of the kitchen.
///
/// Copies share their vertices: Translate moves them all.
class FPPolygon
{
public:
    static constexpr int NumFaces = 1;

    FPPolygon() : FPPolygon(std::vector<FPVector>{}) {}
    explicit FPPolygon(std::vector<FPVector> points)
        : mPoints(std::make_shared<std::vector<FPVector>>(std::move(points)))
    {
    }

    int NumVertices() const { return static_cast<int>(mPoints->size()); }
    int NumEdges() const { return NumVertices(); }
    std::vector<FPVector> VertexArrayPtr() const { return *mPoints; }
    /// FPVector::NaN for an invalid index, as in all that follows.
    FPVector Vertex(int i) const;
    /// Throws std::out_of_range for an invalid index.
    FPLineSegment Edge(int i) const;
    /// The edge in the polygon's own coordinates, with Z = 0.
    FPLineSegment Edge2D(int i) const;
    /// Points out of a polygon that runs counter-clockwise.
    FPVector EdgeNormal(int i) const;
    FPPlane EdgePlane(int i) const;
    FPLineSegment Diagonal(int i, int j) const;
    void Translate(FPVector offset);

    /// The plane of the first three vertices, which run counter-clockwise when seen from its positive side.
    FPPlane PlaneCCW() const;
    FPPlane PlaneCW() const;
    FPVector NormalCCW() const { return PlaneCCW().normal; }
    FPVector NormalCW() const { return PlaneCW().normal; }
    /// The directions of the polygon's own two coordinates, which start at the first vertex.
    FPVector BasisU() const;
    FPVector BasisV() const;
    FPVector2 MapTo2D(FPVector point) const;
    FPVector2 MapTo2D(int i) const;
    FPVector MapFrom2D(FPVector2 point) const;

    FP Area() const;
    FP Perimeter() const;
    /// The mean of the vertices.
    FPVector Centroid() const;
    FPVector CenterPoint() const { return Centroid(); }
    /// The point at a fraction of the perimeter.
    FPVector PointOnEdge(FP normalizedDistance) const;
    /// The vertex that lies furthest in a direction; the first of equals.
    FPVector ExtremePoint(FPVector direction) const;
    /// The range that the polygon covers along a direction.
    void ProjectToAxis(FPVector direction, FP& outMin, FP& outMax) const;

    bool IsNull() const { return mPoints->empty(); }
    bool IsDegenerate() const;
    bool IsConvex() const;
    bool IsPlanar() const;
    /// Whether no two edges cross.
    bool IsSimple() const;
    /// Whether the polygon is convex and the two vertices are not adjacent.
    bool DiagonalExists(int i, int j) const;

    /// Whether the point lies inside. The grid of the kitchen rests on what happens at the edges: a point on one, or up
    /// to 0.001 to its left, is mostly outside.
    bool Contains(FPVector worldSpacePoint) const;
    bool Contains(FPLineSegment segment) const;
    bool Contains(FPTriangle triangle) const;
    /// Looks at the vertices of the other one only.
    bool Contains(const FPPolygon& other) const;
    /// Whether a segment in the polygon's own coordinates crosses no edge.
    bool Contains2D(FPLineSegment segment) const;
    bool Intersects(FPLine line) const;
    bool Intersects(FPLineSegment segment) const;
    bool Intersects(FPPlane plane) const;

    /// FPVector::NaN when there is no surface.
    FPVector ClosestPoint(FPVector point) const;
    /// segmentPoint is the point of the segment that is nearest to the polygon.
    FPVector ClosestPoint(FPLineSegment segment, FPVector& segmentPoint) const;
    FPVector ClosestPoint(FPLineSegment segment) const;
    FP Distance(FPVector point) const { return FPVector::Distance(point, ClosestPoint(point)); }

    /// Triangulates by ear clipping. Misses triangles where clockwise vertices are in the way.
    std::vector<FPTriangle> Triangulate() const;
    /// Whether the diagonal from vertex i to vertex j intersects none of the lines through the remaining edges.
    static bool IsAnEar(const std::vector<FPVector2>& polygon, int i, int j);
    /// Whether segment a intersects the infinite line b. outPlaces gets both parameters, unless they are parallel.
    static bool IntersectLineSegmentLineSegment2D(FPVector2 a1, FPVector2 a2, FPVector2 b1, FPVector2 b2,
                                                  FPVector2& outPlaces);
    static bool IntersectLineLine2D(FPVector2 a1, FPVector2 a2, FPVector2 b1, FPVector2 b2, FPVector2& outPlaces);

private:
    bool IsIndex(int i) const { return i >= 0 && i < NumVertices(); }

    std::shared_ptr<std::vector<FPVector>> mPoints;
};

} // namespace brigade
