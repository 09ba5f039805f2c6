#include "battle/ai/navigation/PolyPathMath.h"

namespace brigade
{
namespace
{

bool IsBetween(FP value, FP a, FP b)
{
    return FPMath::Min(a, b) <= value && value <= FPMath::Max(a, b);
}

/// The even-odd rule, with the boundary inside; `crosses` tells whether the ray from p meets an edge.
template <class Crosses>
bool IsInsideByCrossings(std::span<const FPVector2> vertices, FPVector2 p, Crosses crosses)
{
    bool inside = false;
    for (size_t i = 0; i < vertices.size(); ++i)
    {
        const FPVector2 a = vertices[i];
        const FPVector2 b = vertices[i + 1 < vertices.size() ? i + 1 : 0];
        if (PolyPathMath::online(a, b, p))
            return true;
        // An edge does not count at its lower end, so that a vertex on the ray is not met twice.
        if (a.Y != b.Y && FPMath::Min(a.Y, b.Y) != p.Y && crosses(a, b))
            inside = !inside;
    }
    return inside;
}

} // namespace

FP PolyPathMath::dis_PL(FPVector2 p, FPVector2 a, FPVector2 b)
{
    if (online(a, b, p))
        return 0;

    const FPVector2 offset = p - a;
    const FPVector2 line = b - a;
    const FP length = line.Magnitude();
    if (length == 0)
        return offset.Magnitude();
    return (offset - (offset.Dot(line) / length) * (line / length)).Magnitude();
}

bool PolyPathMath::online(FPVector2 a, FPVector2 b, FPVector2 p)
{
    return IsBetween(p.Y, a.Y, b.Y) && IsBetween(p.X, a.X, b.X) && multiply(b, p, a) == 0;
}

bool PolyPathMath::CheckCrose(FPVector2 a1, FPVector2 a2, FPVector2 b1, FPVector2 b2)
{
    return (b1 - a2).Cross(a1 - a2) * (b2 - a2).Cross(a1 - a2) <= 0;
}

bool PolyPathMath::CheckTwoLineCross(FPVector2 a1, FPVector2 a2, FPVector2 b1, FPVector2 b2)
{
    return CheckCrose(a1, a2, b1, b2) && CheckCrose(b1, b2, a1, a2);
}

bool PolyPathMath::inter_SS(FPVector2 a1, FPVector2 a2, FPVector2 b1, FPVector2 b2)
{
    return multiply(b1, a2, a1) * multiply(a2, b2, a1) >= 0 && multiply(a1, b2, b1) * multiply(b2, a2, b1) >= 0;
}

bool PolyPathMath::insideRound(FPVector2 o, FP r, FPVector2 p)
{
    return dis_PP_sq(p.X, p.Y, o.X, o.Y) <= r * r;
}

bool PolyPathMath::inter_SR(FPVector2 a, FPVector2 b, FPVector2 o, FP r)
{
    return insideRound(o, r, a) || insideRound(o, r, b) || r >= dis_PL(o, a, b);
}

FPVector2 PolyPathMath::LineProlong(FPVector2 a, FPVector2 b, FP fLen)
{
    // A line so steep that its squared slope leaves the range counts as vertical.
    constexpr FP SteepestSlope = 46341;
    const FP slope = a.X == b.X ? SteepestSlope : (a.Y - b.Y) / (a.X - b.X);
    if (FP::Abs(slope) >= SteepestSlope || slope * slope + 1 < 0)
        return {a.X, a.Y > b.Y ? b.Y - fLen : b.Y + fLen};
    if (a.Y == b.Y)
        return {a.X > b.X ? b.X - fLen : b.X + fLen, a.Y};

    const auto alongX = [&](FP dx) { return FPVector2(dx + b.X, slope * dx + b.Y); };
    const FP secant = FPMath::Sqrt(slope * slope + 1);
    const FPVector2 first = alongX(fLen / secant);
    const FPVector2 second = alongX(fLen / -secant);
    const bool firstIsFarther = dis_PP(first, a) > dis_PP(second, a);
    return firstIsFarther == (fLen >= 0) ? first : second;
}

FPVector2 PolyPathMath::adjust(FPVector2 a, FPVector2 b, FPVector2 c, FP adjLen)
{
    constexpr FP Far = 200;
    const FPVector2 sum = LineProlong(b, a, Far) + LineProlong(b, c, Far);
    return LineProlong({sum.X / 2, sum.Y / 2}, b, adjLen);
}

bool PolyPathMath::CheckInsidePolygon(std::span<const FPVector2> ver, FPVector2 p)
{
    // The ray's length enters the rounding, so it grows only for a polygon that reaches as far as its usual end.
    constexpr FP UsualEnd = -2;
    FP leftmost = FP::MaxValue;
    for (const FPVector2 vertex : ver)
        leftmost = FPMath::Min(leftmost, vertex.X);
    const FPVector2 end(leftmost > UsualEnd ? UsualEnd : leftmost - 1, p.Y);
    return IsInsideByCrossings(ver, p, [&](FPVector2 a, FPVector2 b) { return CheckTwoLineCross(p, end, a, b); });
}

bool PolyPathMath::insideOrthogon(std::span<const FPVector2> ver, FPVector2 p)
{
    const auto boxMeetsRay = [&](FPVector2 a, FPVector2 b)
    { return p.X >= FPMath::Min(a.X, b.X) && IsBetween(p.Y, a.Y, b.Y); };
    return IsInsideByCrossings(ver, p, boxMeetsRay);
}

} // namespace brigade
