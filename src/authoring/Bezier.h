#pragma once

#include "platform/scene/VectorMath.h"

#include <algorithm>
#include <vector>

namespace brigade
{

/// Bezier curves of two, three and four points in single precision. They go on beyond t = 0 and t = 1.
class SimpleBezier
{
public:
    static constexpr Vector3 Calc(float t, Vector3 p0, Vector3 p1) { return p0 * (1 - t) + p1 * t; }

    static constexpr Vector3 Calc(float t, Vector3 p0, Vector3 p1, Vector3 p2)
    {
        const float u = 1 - t;
        return p0 * (u * u) + p1 * (2 * u * t) + p2 * (t * t);
    }

    static constexpr Vector3 Calc(float t, Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3)
    {
        const float u = 1 - t;
        return p0 * (u * u * u) + p1 * (3 * u * u * t) + p2 * (3 * u * t * t) + p3 * (t * t * t);
    }

    /// The count + 1 points that cut the curve into count equal steps of t; none unless count is positive.
    template <class... Points>
    static std::vector<Vector3> GetPath(int count, Points... points)
    {
        std::vector<Vector3> path;
        for (int i = 0; count > 0 && i <= count; ++i)
            path.push_back(Calc(1 / static_cast<float>(count) * static_cast<float>(i), points...));
        return path;
    }
};

/// The same curves with their derivatives. Only the cubic one stops at its ends.
class Bezier
{
public:
    static constexpr Vector3 GetPoint(Vector3 p0, Vector3 p1, float t) { return SimpleBezier::Calc(t, p0, p1); }
    static constexpr Vector3 GetFirstDerivative(Vector3 p0, Vector3 p1, float /*t*/) { return p1 - p0; }

    static constexpr Vector3 GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, float t)
    {
        return SimpleBezier::Calc(t, p0, p1, p2);
    }

    static constexpr Vector3 GetFirstDerivative(Vector3 p0, Vector3 p1, Vector3 p2, float t)
    {
        return SimpleBezier::Calc(t, p1 - p0, p2 - p1) * 2;
    }

    static constexpr Vector3 GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t)
    {
        return SimpleBezier::Calc(std::clamp(t, 0.0F, 1.0F), p0, p1, p2, p3);
    }

    static constexpr Vector3 GetFirstDerivative(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t)
    {
        return SimpleBezier::Calc(std::clamp(t, 0.0F, 1.0F), p1 - p0, p2 - p1, p3 - p2) * 3;
    }
};

} // namespace brigade
