#pragma once

#include "platform/scene/VectorMath.h"

#include <span>

namespace brigade
{

/// The curve a t² + b t + c from a start (t = 0) to an end (t = 1), bent along the world's X axis.
struct Parabola
{
    Vector3 a;
    Vector3 b;
    Vector3 c;

    /// Its middle lies off the straight line by the squared distance times `coefficient`, to the side of `sign`.
    static constexpr Parabola ParabolaAlgorithm(Vector3 start, Vector3 end, float sign, float coefficient)
    {
        const float bulge = Dot(end - start, end - start) * coefficient * sign;
        const Vector3 middle = (start + end) * 0.5f + Vector3{bulge, 0, 0};
        return {(start + end - middle * 2) * 2, middle * 4 - start * 3 - end, start};
    }

    constexpr Vector3 SamplePosition(float t) const { return a * (t * t) + b * t + c; }

    /// Fills the list with points at even steps of t; a single one is the end.
    constexpr void GetTrajectory(std::span<Vector3> points) const
    {
        const float last = static_cast<float>(points.size()) - 1;
        for (size_t index = 0; index < points.size(); ++index)
            points[index] = SamplePosition(last == 0 ? 1 : static_cast<float>(index) / last);
    }
};

} // namespace brigade
