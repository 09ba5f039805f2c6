#pragma once

#include "physics/collision/Manifold.h"
#include "physics/common/Transform.h"

namespace brigade::physics
{

/// A manifold in the world: the normal points from shape A to shape B, each point lies halfway between the surfaces.
struct WorldManifold
{
    FPVector2 Normal;
    FixedArray<FPVector2, PhysicsSettings::MaxManifoldPoints> Points;
    FixedArray<FP, PhysicsSettings::MaxManifoldPoints> Separations; ///< negative where the shapes overlap

    /// Leaves everything zero for a manifold without points.
    void Initialize(const Manifold& manifold, const Transform& transformA, FP radiusA, const Transform& transformB,
                    FP radiusB);
};

} // namespace brigade::physics
