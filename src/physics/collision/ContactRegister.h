#pragma once

#include "physics/collision/Manifold.h"
#include "physics/shapes/Shape.h"

namespace brigade::physics
{

/// How two kinds of shapes meet.
struct ContactRegister
{
    /// Writes the manifold of child indexA of shape a and shape b, which is always in one piece.
    using Builder = void (*)(Manifold& manifold, const Shape& a, int indexA, const Transform& transformA,
                             const Shape& b, const Transform& transformB);

    Builder Evaluate = nullptr;
    bool Primary = false; ///< otherwise the two shapes must change places first

    /// Throws std::invalid_argument for two kinds that cannot meet, such as two edges.
    static const ContactRegister& Get(ShapeType a, ShapeType b);
};

} // namespace brigade::physics
