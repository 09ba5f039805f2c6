/*
 * Spreads candidate points over a polygon on a one-unit raster. Place flattens local vertices to
 * the floor, and Append then walks the bounding box and keeps the square centres that the polygon
 * covers and no block does. CountSquares measures the same walk without doing it, so the two must
 * change together.
 */
#include "battle/map/EventPoints.h"

#include "battle/map/FixLinerMath.h"
#include "core/Debugger.h"

#include <algorithm>

namespace brigade
{
namespace
{

struct Bounds
{
    // Starts inside out, so that an empty polygon gives a box without squares.
    FPVector2 lower = FPVector2(100);
    FPVector2 upper = FPVector2(-100);

    /// Several times the whole lattice: only a broken map goes beyond.
    bool IsInReach() const
    {
        constexpr FP reach = 500;
        return lower.X >= -reach && lower.Y >= -reach && upper.X <= reach && upper.Y <= reach;
    }
};

Bounds BoundsOf(const EventPoints::Polygon& polygon)
{
    Bounds bounds;
    for (const FPVector2 vertex : polygon)
    {
        bounds.lower = FPVector2::Min(bounds.lower, vertex);
        bounds.upper = FPVector2::Max(bounds.upper, vertex);
    }
    return bounds;
}

} // namespace

void EventPoints::Place(std::span<const FPVector> vertices, const FPTrans3& localToWorld, Polygon& outPolygon)
{
    outPolygon.clear();
    for (const FPVector vertex : vertices)
        outPolygon.push_back((localToWorld * vertex).ToXZ());
}

int EventPoints::CountSquares(const Polygon& polygon)
{
    const Bounds bounds = BoundsOf(polygon);
    // Matches the steps of Append's loops: a width of 2.4 gives Ceiling(1.9) = 2, for the centres
    // at 0.5 and 1.5 from the lower side.
    const auto countAlong = [](FP lower, FP upper)
    { return std::max(FPMath::Ceiling(upper - lower - FP::Half).AsInt(), 0); };
    return bounds.IsInReach() ? countAlong(bounds.lower.X, bounds.upper.X) * countAlong(bounds.lower.Y, bounds.upper.Y)
                              : 0;
}

void EventPoints::Append(const Polygon& polygon, std::span<const Polygon> blocks, std::vector<FPVector>& outPoints)
{
    const Bounds bounds = BoundsOf(polygon);
    const auto [lower, upper] = bounds;
    if (!bounds.IsInReach())
    {
        Debugger::LogError("An event area reaches from {0} to {1} and gets no points", lower.ToString(),
                           upper.ToString());
        return;
    }

    for (FP x = lower.X + FP::Half; x < upper.X; x += 1)
    {
        for (FP z = lower.Y + FP::Half; z < upper.Y; z += 1)
        {
            const auto covers = [&](const Polygon& area) { return FixLinerMath::InsidePolygon(area, {x, z}); };
            // A centre on an edge counts as covered, so it is kept on the polygon's rim but
            // dropped on a block's.
            if (covers(polygon) && std::ranges::none_of(blocks, covers))
                outPoints.emplace_back(x, 0, z);
        }
    }
}

} // namespace brigade
