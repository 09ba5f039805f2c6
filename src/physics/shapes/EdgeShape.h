#pragma once

#include "physics/common/PhysicsSettings.h"
#include "physics/shapes/Shape.h"

namespace brigade::physics
{

/// A two-sided line segment with a skin. Ghost vertices let bodies slide across the joints of adjacent edges without
/// catching.
class EdgeShape final : public Shape
{
public:
    EdgeShape(FPVector2 vertex1, FPVector2 vertex2)
        : Shape(ShapeType::Edge, PhysicsSettings::PolygonRadius), mVertices{vertex1, vertex2}
    {
    }

    FPVector2 Vertex1() const { return mVertices[0]; }
    FPVector2 Vertex2() const { return mVertices[1]; }
    std::optional<FPVector2> Vertex0; ///< the ghost vertex before Vertex1
    std::optional<FPVector2> Vertex3; ///< the ghost vertex after Vertex2

    std::unique_ptr<Shape> Clone() const override { return std::make_unique<EdgeShape>(*this); }
    int GetChildCount() const override { return 1; }
    /// Never: a line has no inside.
    bool TestPoint(const Transform& /*transform*/, FPVector2 /*point*/) const override { return false; }
    std::optional<RayCastOutput> RayCast(const RayCastInput& ray, const Transform& transform,
                                         int childIndex) const override;
    AABB ComputeAABB(const Transform& transform, int childIndex) const override;
    /// No mass, in the middle of the line.
    MassData ComputeMass(FP density) const override;
    DistanceProxy GetDistanceProxy(int /*childIndex*/) const override { return {mVertices, 2, Radius}; }

private:
    FPVector2 mVertices[2];
};

} // namespace brigade::physics
