#pragma once

#include "physics/common/PhysicsSettings.h"
#include "physics/shapes/Shape.h"

#include <span>

namespace brigade::physics
{

/// A convex polygon with a thin skin, its vertices counter-clockwise.
class PolygonShape final : public Shape
{
public:
    PolygonShape() : Shape(ShapeType::Polygon, PhysicsSettings::PolygonRadius) {}

    int Count = 0;
    FPVector2 Vertices[PhysicsSettings::MaxPolygonVertices];
    FPVector2 Normals[PhysicsSettings::MaxPolygonVertices]; ///< of the side from each vertex to the next
    FPVector2 Centroid;

    /// A box around the origin, given by its half extents.
    void SetAsBox(FP hx, FP hy);
    /// The same box turned by an angle in radians and moved.
    void SetAsBox(FP hx, FP hy, FPVector2 center, FP angle);
    /// The convex hull of the first eight points. Fewer than three distinct ones, or collinear ones, give a box of size
    /// 2.
    void Set(std::span<const FPVector2> points);

    std::unique_ptr<Shape> Clone() const override { return std::make_unique<PolygonShape>(*this); }
    int GetChildCount() const override { return 1; }
    bool TestPoint(const Transform& transform, FPVector2 point) const override;
    std::optional<RayCastOutput> RayCast(const RayCastInput& ray, const Transform& transform,
                                         int childIndex) const override;
    AABB ComputeAABB(const Transform& transform, int childIndex) const override;
    MassData ComputeMass(FP density) const override;
    DistanceProxy GetDistanceProxy(int /*childIndex*/) const override { return {Vertices, Count, Radius, Normals}; }
};

} // namespace brigade::physics
