/*
 * Works out where a moving platform meets the floor regions and other platforms, and where a
 * walker has to stand to get on or off. The constructor settles from the map record which side of
 * a region the platform can dock at. Later queries look such a side up by region or by point and
 * compare it with the rectangle of that moment, so an answer goes stale as the platform travels.
 * Where a query returns a plain point, the zero vector means that there is none.
 */
#include "battle/ai/navigation/NodeLink.h"

#include "battle/ai/navigation/PathPolygon.h"
#include "battle/ai/navigation/PolyPathMath.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/Station.h"
#include "core/Debugger.h"

#include <algorithm>

#include "PB_MapStationData.pb.h"

namespace brigade
{
namespace
{

PathEdge EdgeOf(std::span<const FPVector2> vertices, size_t index)
{
    return {vertices[index], vertices[(index + 1) % vertices.size()]};
}

std::array<PathEdge, 4> EdgesOf(const PathRectangle& rectangle)
{
    const auto corners = rectangle.Corners();
    return {EdgeOf(corners, 0), EdgeOf(corners, 1), EdgeOf(corners, 2), EdgeOf(corners, 3)};
}

/// Exact, so only vertices at multiples of one half ever match.
bool IsAt(FPVector2 vertex, const PB_MapDataVec3& tenths)
{
    // Y on the floor plan is z in the record: the vertex (1.5, 4) matches x 15 and z 40.
    return vertex.X * 10 == tenths.x() && vertex.Y * 10 == tenths.z();
}

/// The first edge of a region that one of the record's link lines repeats, in the direction of that line.
std::optional<PathEdge> LinkPoly(const PB_MapPathDataList& record, std::span<const FPVector2> vertices)
{
    const size_t count = vertices.size();
    for (size_t i = 0; i < count; ++i)
    {
        for (const auto& line : record.linkpolylines())
        {
            for (const FPVector2 neighbour : {vertices[(i + 1) % count], vertices[(i + count - 1) % count]})
            {
                if (IsAt(vertices[i], line.start()) && IsAt(neighbour, line.end()))
                    return PathEdge{vertices[i], neighbour};
            }
        }
    }
    return std::nullopt;
}

} // namespace

// Station keys that find no station and regions without a matching line are passed over without a
// log line. The region pointers are kept, so the regions must stay at their addresses while the
// link lives.
NodeLink::NodeLink(const PB_MapPathDataList& record, int platformGuid, std::span<const PathPolygon* const> regions)
    : mPoly(record, platformGuid)
{
    for (const std::string& key : record.stations())
    {
        if (const Station* const station = MoveableManager::Instance()->GetStationByKey(key))
            mStations.push_back(station->GetGuid());
    }
    for (const PathPolygon* const region : regions)
    {
        if (const auto side = LinkPoly(record, region->GetPolyList()))
            mDocks.push_back({region, *side});
    }
    if (std::ranges::any_of(mDocks, [this](const Dock& dock) { return IsOnAxisAt(dock.side); }))
        Debugger::LogError("Robots may never board the platform {0}: widen it, or move it off the plan's edge",
                           record.key());
}

bool NodeLink::HasStation(int guid) const
{
    return std::ranges::count(mStations, guid) > 0;
}

std::optional<PathEdge> NodeLink::GetLinkSide(const NodeLink& other) const
{
    const auto otherEdges = EdgesOf(other.Poly());
    for (const PathEdge edge : EdgesOf(Poly()))
    {
        if (std::ranges::any_of(otherEdges, [&](PathEdge otherEdge) { return IsCollinear(edge, otherEdge); }))
            return edge;
    }
    return std::nullopt;
}

std::optional<PathEdge> NodeLink::GetLinkSide(FPVector2 node) const
{
    const PathRectangle platform = Poly();
    for (const Dock& dock : mDocks)
    {
        if (!PolyPathMath::CheckTwoLineCross(platform.center, node, dock.side.start, dock.side.end))
            continue;
        // Crossing the side is not enough: while the platform is away from it, no edge is in line,
        // and the next dock is tried.
        for (const PathEdge edge : EdgesOf(platform))
        {
            if (IsCollinear(edge, dock.side))
                return edge;
        }
    }
    return std::nullopt;
}

// Platform edges parallel to a side along Y have their middles at the centre's own Y. With the
// centre at (6, 0) both middles have a zero coordinate, which GetPreWaitPoint takes for a missing
// edge.
bool NodeLink::IsOnAxisAt(PathEdge side) const
{
    const FPVector2 center = WaitPoint();
    return (side.start.X == side.end.X ? center.Y : center.X) == 0;
}

FPVector2 NodeLink::GetPreWaitPoint(FPVector2 aiPos) const
{
    const auto side = SideOfRegionAt(aiPos);
    if (!side)
        return {};

    const PathRectangle platform = Poly();
    FPVector2 first;
    FPVector2 second;
    for (const PathEdge edge : EdgesOf(platform))
    {
        if (IsLineParallel({edge.end, edge.start}, *side))
            (first == FPVector2::Zero ? first : second) = edge.Middle();
    }
    // A zero coordinate reads as "no such edge", also for an edge whose middle happens to lie on an axis.
    if (first.X == 0 || first.Y == 0 || second.X == 0 || second.Y == 0)
        return {};

    const FPVector2 middle = side->Middle();
    // The nearer edge faces the region, and the step from the platform's centre towards it leads
    // back into the region. With the centre at (6, 3), a width of 2 and a side middle at (4, 3),
    // the edge middles are (5, 3) and (7, 3), and the result is (3.5, 3).
    const FPVector2 facing = FPVector2::Distance(first, middle) < FPVector2::Distance(second, middle) ? first : second;
    return middle + (facing - platform.center).Normalized() * FP::Half;
}

FPVector2 NodeLink::GetNextPathNode(const PathPolygon& region) const
{
    const auto side = SideAt(region);
    const auto vertices = region.GetPolyList();
    for (size_t i = 0; side && i < vertices.size(); ++i)
    {
        const PathEdge edge = EdgeOf(vertices, i);
        if (!IsLineParallelIntersectionIncludeCenter(edge, *side))
            continue;
        const FPVector2 outward = (edge.Middle() - region.Center()).Normalized() * FP::Half;
        return i + 1 == vertices.size() ? edge.Middle() + outward : edge.Middle() - outward;
    }
    return {};
}

FPVector2 NodeLink::GetNextPathNode(const NodeLink& link) const
{
    // Standing edge to edge is not enough: AddLink must have joined the two, and it joins them one
    // way only.
    if (std::ranges::count(mLinks, &link) == 0)
        return {};
    for (const PathEdge otherEdge : EdgesOf(link.Poly()))
    {
        for (const PathEdge edge : EdgesOf(Poly()))
        {
            if (IsLineParallelIntersectionIncludeCenter(otherEdge, edge))
                return link.WaitPoint();
        }
    }
    return {};
}

FPVector2 NodeLink::GetPrePathNode(FPVector start) const
{
    const auto side = SideOfRegionAt(start.ToXZ());
    // Reads the side without asking whether there is one, so the null test below has to come
    // first.
    const auto isDocked = [&](PathEdge edge) { return IsLineParallelIntersectionIncludeCenter(edge, *side); };
    return side && std::ranges::any_of(EdgesOf(Poly()), isDocked) ? WaitPoint() : FPVector2::Zero;
}

bool NodeLink::IsLineParallel(PathEdge a, PathEdge b)
{
    return (a.start - a.end).Cross(b.start - b.end) == 0;
}

bool NodeLink::IsCollinear(PathEdge a, PathEdge b)
{
    const auto agreeIn = [&](FP FPVector2::*axis)
    {
        const auto isNear = [&](FPVector2 point) { return FP::Abs(a.start.*axis - point.*axis) < FP::EN1; };
        return isNear(a.end) && isNear(b.start) && isNear(b.end);
    };
    return IsLineParallel(a, b) && (agreeIn(&FPVector2::X) || agreeIn(&FPVector2::Y));
}

bool NodeLink::IsLineParallelIntersectionIncludeCenter(PathEdge a, PathEdge b)
{
    const auto agreeIn = [&](FP FPVector2::*axis)
    { return a.start.*axis == a.end.*axis && a.start.*axis == b.start.*axis && a.start.*axis == b.end.*axis; };
    const auto holds = [](PathEdge edge, FPVector2 point)
    { return edge.start != edge.end && PolyPathMath::online(edge.start, edge.end, point); };
    // Edges from 0 to 4 and from 1 to 5 on one line pass, as each holds the other's middle, 3 and
    // 2. Edges from 0 to 2 and from 0 to 6 fail, as 3 lies outside the first.
    return (agreeIn(&FPVector2::X) || agreeIn(&FPVector2::Y)) && holds(a, b.Middle()) && holds(b, a.Middle());
}

std::optional<PathEdge> NodeLink::SideAt(const PathPolygon& region) const
{
    // Regions are told apart by address, so a copy of a region finds no dock.
    const auto dock = std::ranges::find(mDocks, &region, &Dock::region);
    return dock != mDocks.end() ? std::optional(dock->side) : std::nullopt;
}

std::optional<PathEdge> NodeLink::SideOfRegionAt(FPVector2 point) const
{
    // The first docked region in build order that holds the point decides, also for a point on a
    // border that two regions share.
    const auto dock = std::ranges::find_if(mDocks, [&](const Dock& one) { return one.region->Contains(point); });
    return dock != mDocks.end() && dock->side != PathEdge{} ? std::optional(dock->side) : std::nullopt;
}

} // namespace brigade
