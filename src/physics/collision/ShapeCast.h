#pragma once

#include "physics/common/Transform.h"
#include "physics/shapes/DistanceProxy.h"

#include <optional>

namespace brigade::physics
{

struct ShapeCastInput
{
    DistanceProxy ProxyA, ProxyB;
    Transform TransformA, TransformB;
    FPVector2 TranslationB; ///< of shape B; shape A stands still
};

struct ShapeCastOutput
{
    FPVector2 Point;  ///< where B touches A, in the world
    FPVector2 Normal; ///< from A to B
    FP Lambda;        ///< the fraction of the translation at the hit
    int Iterations = 0;
};

/// Sweeps one convex shape against another.
class ShapeCast
{
public:
    static constexpr int MaxIterations = 20;

    /// Nothing for shapes that touch from the start or never do.
    static std::optional<ShapeCastOutput> Cast(const ShapeCastInput& input);
};

} // namespace brigade::physics
