#pragma once

#include "fixedpoint/FPLineSegment.h"
#include "fixedpoint/FPPlane.h"

namespace brigade
{

class FPPolygon;

/// A triangle in space, counter-clockwise when seen from its positive side.
struct FPTriangle
{
    FPVector a;
    FPVector b;
    FPVector c;

    static constexpr int NumFaces = 1;
    static constexpr int NumEdges = 3;
    static constexpr int NumVertices = 3;

    constexpr FPTriangle() = default;
    constexpr FPTriangle(FPVector vertexA, FPVector vertexB, FPVector vertexC) : a(vertexA), b(vertexB), c(vertexC) {}
    FPPolygon ToPolygon() const;
    std::string ToString() const;

    /// Zero unless the index is 0, 1 or 2.
    FPVector Vertex(int index) const;
    /// From a to b, b to c, c to a; a point at FPVector::MaxValue for any other index.
    FPLineSegment Edge(int index) const;
    void Translate(FPVector offset);

    constexpr FPVector UnNormalizedNormalCCW() const { return FPVector::Cross(b - a, c - a); }
    constexpr FPVector UnNormalizedNormalCW() const { return FPVector::Cross(c - a, b - a); }
    FPVector NormalCCW() const { return UnNormalizedNormalCCW().Normalized(); }
    FPVector NormalCW() const { return UnNormalizedNormalCW().Normalized(); }
    FPPlane PlaneCCW() const { return {a, b, c}; }
    FPPlane PlaneCW() const { return {a, c, b}; }

    FP Area() const { return FP::Half * UnNormalizedNormalCCW().Magnitude(); }
    /// Twice the area between three points of the plane, negative when they run clockwise.
    static constexpr FP Area2D(FPVector2 p1, FPVector2 p2, FPVector2 p3)
    {
        return (p1.X - p2.X) * (p2.Y - p3.Y) - (p2.X - p3.X) * (p1.Y - p2.Y);
    }
    static constexpr FP TriArea2D(FP x1, FP y1, FP x2, FP y2, FP x3, FP y3)
    {
        return Area2D({x1, y1}, {x2, y2}, {x3, y3});
    }
    /// Twice the area that a point makes with the edge from b to c, negative outside of that edge.
    static FP SignedArea(FPVector point, FPVector vertexA, FPVector vertexB, FPVector vertexC);
    FP Perimeter() const;
    constexpr FPVector Centroid() const { return (a + b + c) / 3; }
    constexpr FPVector CenterPoint() const { return Centroid(); }
    /// Whether two vertices are equal.
    constexpr bool IsDegenerate() const { return IsDegenerate(a, b, c); }
    static constexpr bool IsDegenerate(FPVector vertexA, FPVector vertexB, FPVector vertexC)
    {
        return vertexA == vertexB || vertexB == vertexC || vertexC == vertexA;
    }

    /// The point with the barycentric coordinates u, v and w.
    constexpr FPVector Point(FP u, FP v, FP w) const { return a * u + b * v + c * w; }
    constexpr FPVector Point(FPVector uvw) const { return Point(uvw.X, uvw.Y, uvw.Z); }
    /// The point a + u * (b - a) + v * (c - a).
    constexpr FPVector Point(FP u, FP v) const { return a + (b - a) * u + (c - a) * v; }
    constexpr FPVector Point(FPVector2 uv) const { return Point(uv.X, uv.Y); }
    /// The barycentric coordinates of a point.
    FPVector BarycentricUVW(FPVector point) const;
    FPVector2 BarycentricUV(FPVector point) const { return BarycentricUVW(point).ToXY(); }
    static constexpr bool BarycentricInsideTriangle(FPVector barycentric)
    {
        const auto [u, v, w] = barycentric;
        return u >= 0 && v >= 0 && w >= 0 && FPMath::EqualAbs(u + v + w, 1);
    }

    /// Whether all of the thing lies in the triangle, give or take 0.001.
    bool Contains(FPVector point) const;
    bool Contains(FPLineSegment segment) const;
    bool Contains(FPTriangle other) const;

    /// The vertex that lies furthest in a direction; the first of equals.
    FPVector ExtremePoint(FPVector direction) const;
    /// The range that the triangle covers along a direction.
    void ProjectToAxis(FPVector axis, FP& outMin, FP& outMax) const;

    FP Distance(FPVector point) const { return FPVector::Distance(point, ClosestPoint(point)); }
    FPVector ClosestPoint(FPVector point) const;
    /// otherPoint is the point of the other thing that is nearest to this triangle.
    FPVector ClosestPoint(FPLine line, FPVector& otherPoint) const;
    FPVector ClosestPoint(FPLineSegment segment, FPVector& otherPoint) const;
    FPVector ClosestPoint(FPTriangle other, FPVector& otherPoint) const;
    /// The same on the edges only. U and V say where on the triangle the point lies, D where the other one is on its
    /// line.
    FPVector ClosestPointToTriangleEdge(FPLine line, FP& outU, FP& outV, FP& outD) const;
    FPVector ClosestPointToTriangleEdge(FPLineSegment segment, FP& outU, FP& outV, FP& outD) const;

    /// For a line, d is the distance along it; for a segment, the parameter from 0 to 1.
    bool Intersects(FPLine line, FP& d, FPVector& intersectionPoint) const;
    bool Intersects(FPLineSegment segment, FP& d, FPVector& intersectionPoint) const;
    bool Intersects(FPPlane plane) const { return plane.Intersects(*this); }
    /// outSegment is where the two triangles cross.
    bool Intersects(FPTriangle other, FPLineSegment& outSegment) const;
    /// The line's parameter at its intersection with the triangle; FPMath::Infinity for none.
    static FP IntersectLineTri(FPVector linePos, FPVector lineDir, FPVector v0, FPVector v1, FPVector v2);
};

} // namespace brigade
