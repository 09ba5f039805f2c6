/*
 * Describes a circle by its centre in the body's frame and by the radius held in Shape. For GJK it
 * is a single point whose skin is the whole radius, while rays, points, bounds and mass are worked
 * out directly from the two values.
 */
#pragma once

#include "physics/shapes/Shape.h"

namespace brigade::physics
{

class CircleShape final : public Shape
{
public:
    explicit CircleShape(FP radius = 0, FPVector2 position = {}) : Shape(ShapeType::Circle, radius), Position(position)
    {
    }

    FPVector2 Position; ///< the centre in the body's frame

    std::unique_ptr<Shape> Clone() const override { return std::make_unique<CircleShape>(*this); }
    int GetChildCount() const override { return 1; }
    bool TestPoint(const Transform& transform, FPVector2 point) const override;
    std::optional<RayCastOutput> RayCast(const RayCastInput& ray, const Transform& transform,
                                         int childIndex) const override;
    AABB ComputeAABB(const Transform& transform, int childIndex) const override;
    MassData ComputeMass(FP density) const override;
    // The proxy points at Position itself, so it must not outlive this shape, and it sees later
    // changes of the centre but not of the radius.
    DistanceProxy GetDistanceProxy(int /*childIndex*/) const override { return {&Position, 1, Radius}; }
};

} // namespace brigade::physics
