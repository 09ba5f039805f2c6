#pragma once

#include "physics/shapes/EdgeShape.h"

#include <span>
#include <vector>

namespace brigade::physics
{

/// Edges in a row, such as the outline of a room. Each edge is a child of its own.
class ChainShape final : public Shape
{
public:
    ChainShape() : Shape(ShapeType::Chain, PhysicsSettings::PolygonRadius) {}

    std::vector<FPVector2> Vertices; ///< those of a loop end with the first one again
    // The neighbours of the two ends.
    std::optional<FPVector2> PrevVertex, NextVertex;

    /// An outline that closes by itself. Throws std::invalid_argument for fewer than three corners.
    void CreateLoop(std::span<const FPVector2> vertices);
    /// A line with two ends. Throws std::invalid_argument for fewer than two corners.
    void CreateChain(std::span<const FPVector2> vertices);
    /// With its neighbours' corners.
    EdgeShape GetChildEdge(int index) const;

    std::unique_ptr<Shape> Clone() const override { return std::make_unique<ChainShape>(*this); }
    int GetChildCount() const override { return Vertices.empty() ? 0 : static_cast<int>(Vertices.size()) - 1; }
    /// Never: only the outline is solid.
    bool TestPoint(const Transform& /*transform*/, FPVector2 /*point*/) const override { return false; }
    std::optional<RayCastOutput> RayCast(const RayCastInput& ray, const Transform& transform,
                                         int childIndex) const override;
    AABB ComputeAABB(const Transform& transform, int childIndex) const override;
    MassData ComputeMass(FP /*density*/) const override { return {}; }
    DistanceProxy GetProxy(int childIndex) const override { return {&Vertices[childIndex], 2, Radius}; }
};

} // namespace brigade::physics
