#pragma once

#include "fixedpoint/FPVector2.h"

#include <span>

namespace brigade
{

/// The plane geometry of the path finder. Nothing has a tolerance, and the order of operations is part of the contract.
class PolyPathMath
{
public:
    /// The distance of two points, and its square.
    static FP dis_PP(FPVector2 a, FPVector2 b) { return (a - b).Magnitude(); }
    static FP dis_PP(FP x1, FP y1, FP x2, FP y2) { return dis_PP({x1, y1}, {x2, y2}); }
    static constexpr FP dis_PP_sq(FP x1, FP y1, FP x2, FP y2) { return FPVector2(x1 - x2, y1 - y2).LengthSquared(); }
    /// The distance from p to the endless line through a and b.
    static FP dis_PL(FPVector2 p, FPVector2 a, FPVector2 b);
    /// Whether two points are the same to the bit.
    static constexpr bool equal_PP(FPVector2 a, FPVector2 b) { return a == b; }

    /// The cross product of p1 - p0 and p2 - p0.
    static constexpr FP multiply(FPVector2 p1, FPVector2 p2, FPVector2 p0) { return (p1 - p0).Cross(p2 - p0); }
    /// The cross product of (a1, a2) and (b1, b2).
    static constexpr FP CrossMul(FP a1, FP a2, FP b1, FP b2) { return a1 * b2 - a2 * b1; }

    /// Whether p lies on the segment from a to b.
    static bool online(FPVector2 a, FPVector2 b, FPVector2 p);
    /// Whether b1 and b2 lie on different sides of the line through a1 and a2, or on it.
    static bool CheckCrose(FPVector2 a1, FPVector2 a2, FPVector2 b1, FPVector2 b2);
    /// Whether two segments cross or touch; segments on one line always do.
    static bool CheckTwoLineCross(FPVector2 a1, FPVector2 a2, FPVector2 b1, FPVector2 b2);
    /// The same test as the search makes it, which rounds differently.
    static bool inter_SS(FPVector2 a1, FPVector2 a2, FPVector2 b1, FPVector2 b2);
    /// Whether p lies in the circle around o, or on its rim.
    static bool insideRound(FPVector2 o, FP r, FPVector2 p);
    /// Whether the segment from a to b, or its extension, meets the circle around o.
    static bool inter_SR(FPVector2 a, FPVector2 b, FPVector2 o, FP r);

    /// The point fLen beyond b on the line from a through b.
    static FPVector2 LineProlong(FPVector2 a, FPVector2 b, FP fLen);
    /// The corner b of the polyline a, b, c, moved adjLen along its bisector, away from the smaller angle.
    static FPVector2 adjust(FPVector2 a, FPVector2 b, FPVector2 c, FP adjLen);

    /// The even-odd test; the boundary is inside.
    static bool CheckInsidePolygon(std::span<const FPVector2> ver, FPVector2 p);
    /// The same for a polygon whose edges are parallel to the axes.
    static bool insideOrthogon(std::span<const FPVector2> ver, FPVector2 p);
};

} // namespace brigade
