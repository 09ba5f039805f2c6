/*
 * Moves shape B along its translation in steps that cannot overshoot: each measures the gap to A
 * and advances by the time needed to close it along the current normal.
 */
#include "physics/collision/ShapeCast.h"

#include "physics/collision/DistanceAlgorithm.h"
#include "physics/common/MathExtensions.h"

namespace brigade::physics
{

std::optional<ShapeCastOutput> ShapeCast::Cast(const ShapeCastInput& input)
{
    // B stops short of A, so that a normal is left.
    constexpr FP touch = PhysicsSettings::LinearSlop;
    // Aiming at half the touching gap makes a step land below the threshold instead of just on it.
    constexpr FP target = FP::Half * touch;
    DistanceInput pair{input.ProxyA, input.ProxyB, input.TransformA, input.TransformB, false};
    SimplexCache cache;
    ShapeCastOutput output;
    for (; output.Iterations < MaxIterations; ++output.Iterations)
    {
        const DistanceOutput nearest = DistanceAlgorithm::Distance(cache, pair);
        output.Normal = nearest.PointB - nearest.PointA;
        const FP gap = NormalizeEx(output.Normal) - input.ProxyA.Radius - input.ProxyB.Radius;
        if (gap <= touch)
        {
            if (output.Iterations == 0)
                return std::nullopt;
            output.Point = nearest.PointA + input.ProxyA.Radius * output.Normal;
            return output;
        }

        // B cannot touch A before it has come through the gap along the normal.
        const FP approach = -(output.Normal * input.TranslationB);
        // As the gap exceeds touch here, this also rejects a B that moves away or sideways, so the
        // division below has a positive divisor. With a gap of 3 and an approach of 10, the
        // fraction grows by about 0.3.
        if (approach * (1 - output.Lambda) <= gap - touch)
            return std::nullopt;
        output.Lambda = FPMath::Min(output.Lambda + (gap - target) / approach, 1);
        pair.TransformB.Position = input.TransformB.Position + output.Lambda * input.TranslationB;
    }
    return std::nullopt;
}

} // namespace brigade::physics
