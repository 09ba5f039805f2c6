#pragma once

#include "fixedpoint/FPVector2.h"

#include <span>

namespace brigade
{

/// Tests of segments and polygons on the floor.
class FixLinerMath
{
public:
    /// Where the ray of InsidePolygon ends. Other clients miss the edges further left as well.
    static constexpr FP Infinity = -10;

    /// The cross product of p1 - p0 and p2 - p0.
    static constexpr FP Multiply(FPVector2 p1, FPVector2 p2, FPVector2 p0) { return (p1 - p0).Cross(p2 - p0); }
    /// Whether p lies exactly on the segment from a to b.
    static bool Online(FPVector2 a, FPVector2 b, FPVector2 p);
    /// Whether two segments touch or cross.
    static bool Inter_SS(FPVector2 a1, FPVector2 a2, FPVector2 b1, FPVector2 b2);
    /// By the even-odd rule; a point on an edge is inside.
    static bool InsidePolygon(std::span<const FPVector2> vertices, FPVector2 p);
    /// Turns a direction clockwise by degrees.
    static FPVector2 RotDir(FPVector2 dir, FP degrees);
};

} // namespace brigade
