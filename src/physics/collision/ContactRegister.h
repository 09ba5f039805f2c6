#pragma once

#include "physics/collision/Manifold.h"
#include "physics/shapes/Shape.h"

namespace brigade::physics
{

/// The collision function of a pair of shape types.
struct ContactRegister
{
    /// Builds the manifold of child indexA of shape a and shape b, which has one child only.
    using Builder = void (*)(Manifold& manifold, const Shape& a, int indexA, const Transform& transformA,
                             const Shape& b, const Transform& transformB);

    Builder Evaluate = nullptr;
    bool Primary = false; ///< otherwise the two shapes must be swapped first

    /// Throws std::invalid_argument for two types that cannot collide, such as two edges.
    static const ContactRegister& Get(ShapeType a, ShapeType b);
};

} // namespace brigade::physics
