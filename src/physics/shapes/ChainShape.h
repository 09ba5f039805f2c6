#pragma once

#include "physics/shapes/EdgeShape.h"

#include <span>
#include <vector>

namespace brigade::physics
{

/// A chain of edges, such as the outline of a room. Each edge is a child.
class ChainShape final : public Shape
{
public:
    ChainShape() : Shape(ShapeType::Chain, PhysicsSettings::PolygonRadius) {}

    std::vector<FPVector2> Vertices; ///< those of a loop end with the first one again
    // The ghost vertices beyond both ends.
    std::optional<FPVector2> PrevVertex, NextVertex;

    /// A closed loop. Throws std::invalid_argument for fewer than three vertices.
    void CreateLoop(std::span<const FPVector2> vertices);
    /// An open chain. Throws std::invalid_argument for fewer than two vertices.
    void CreateChain(std::span<const FPVector2> vertices);
    /// With its ghost vertices.
    EdgeShape GetChildEdge(int index) const;

    std::unique_ptr<Shape> Clone() const override { return std::make_unique<ChainShape>(*this); }
    int GetChildCount() const override { return Vertices.empty() ? 0 : static_cast<int>(Vertices.size()) - 1; }
    /// Never: only the outline is solid.
    bool TestPoint(const Transform& /*transform*/, FPVector2 /*point*/) const override { return false; }
    std::optional<RayCastOutput> RayCast(const RayCastInput& ray, const Transform& transform,
                                         int childIndex) const override;
    AABB ComputeAABB(const Transform& transform, int childIndex) const override;
    MassData ComputeMass(FP /*density*/) const override { return {}; }
    DistanceProxy GetDistanceProxy(int childIndex) const override { return {&Vertices[childIndex], 2, Radius}; }
};

} // namespace brigade::physics
