#include "battle/map/EventPoints.h"

#include "battle/map/FixLinerMath.h"
#include "core/Debugger.h"

#include <algorithm>

namespace brigade
{

void EventPoints::Place(std::span<const FPVector> vertices, const FPTrans3& localToWorld, Polygon& outPolygon)
{
    outPolygon.clear();
    for (const FPVector vertex : vertices)
        outPolygon.push_back((localToWorld * vertex).ToXZ());
}

void EventPoints::Append(const Polygon& polygon, std::span<const Polygon> blocks, std::vector<FPVector>& outPoints)
{
    FPVector2 lower(100);
    FPVector2 upper(-100);
    for (const FPVector2 vertex : polygon)
    {
        lower = FPVector2::Min(lower, vertex);
        upper = FPVector2::Max(upper, vertex);
    }

    // Several times the whole lattice: only a broken map gets here, and would stall the step.
    constexpr FP reach = 500;
    if (lower.X < -reach || lower.Y < -reach || upper.X > reach || upper.Y > reach)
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
            if (covers(polygon) && std::ranges::none_of(blocks, covers))
                outPoints.emplace_back(x, 0, z);
        }
    }
}

} // namespace brigade
