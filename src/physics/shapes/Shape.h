#pragma once

#include "physics/common/AABB.h"
#include "physics/common/Transform.h"
#include "physics/shapes/DistanceProxy.h"

#include <cstdint>
#include <memory>
#include <optional>

namespace brigade::physics
{

enum class ShapeType : uint8_t
{
    Circle,
    Edge,
    Polygon,
    Chain,
    TypeCount
};

struct MassData
{
    FP Mass;
    FPVector2 Center;
    FP RotationInertia; ///< about the origin of the shape's frame, not about Center
};

/// The geometry of a fixture. A chain has several children, all other shapes one.
class Shape
{
public:
    virtual ~Shape() = default;

    virtual std::unique_ptr<Shape> Clone() const = 0;
    virtual int GetChildCount() const = 0;
    virtual bool TestPoint(const Transform& transform, FPVector2 point) const = 0;
    /// Where a ray enters the shape; nothing for a ray that starts inside or misses.
    virtual std::optional<RayCastOutput> RayCast(const RayCastInput& ray, const Transform& transform,
                                                 int childIndex) const = 0;
    virtual AABB ComputeAABB(const Transform& transform, int childIndex) const = 0;
    virtual MassData ComputeMass(FP density) const = 0;
    /// A view of the child's vertices for GJK.
    virtual DistanceProxy GetDistanceProxy(int childIndex) const = 0;

    ShapeType GetShapeType() const { return mShapeType; }

    FP Radius; ///< of the circle, or of the skin around the vertices

protected:
    Shape(ShapeType type, FP radius) : Radius(radius), mShapeType(type) {}
    Shape(const Shape&) = default;
    Shape& operator=(const Shape&) = default;

private:
    ShapeType mShapeType;
};

} // namespace brigade::physics
