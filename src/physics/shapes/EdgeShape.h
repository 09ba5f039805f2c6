#pragma once

#include "physics/common/PhysicsSettings.h"
#include "physics/shapes/Shape.h"

namespace brigade::physics
{

/// A line with a thin skin that can be touched from both sides. An edge that knows the far corners of its neighbours
/// lets bodies slide across the corners between them.
class EdgeShape final : public Shape
{
public:
    EdgeShape(FPVector2 vertex1, FPVector2 vertex2)
        : Shape(ShapeType::Edge, PhysicsSettings::PolygonRadius), mVertices{vertex1, vertex2}
    {
    }

    FPVector2 Vertex1() const { return mVertices[0]; }
    FPVector2 Vertex2() const { return mVertices[1]; }
    std::optional<FPVector2> Vertex0; ///< where the edge that ends in Vertex1 begins
    std::optional<FPVector2> Vertex3; ///< where the edge that begins in Vertex2 ends

    std::unique_ptr<Shape> Clone() const override { return std::make_unique<EdgeShape>(*this); }
    int GetChildCount() const override { return 1; }
    /// Never: a line has no inside.
    bool TestPoint(const Transform& /*transform*/, FPVector2 /*point*/) const override { return false; }
    std::optional<RayCastOutput> RayCast(const RayCastInput& ray, const Transform& transform,
                                         int childIndex) const override;
    AABB ComputeAABB(const Transform& transform, int childIndex) const override;
    /// No mass, in the middle of the line.
    MassData ComputeMass(FP density) const override;
    DistanceProxy GetProxy(int /*childIndex*/) const override { return {mVertices, 2, Radius}; }

private:
    FPVector2 mVertices[2];
};

} // namespace brigade::physics
