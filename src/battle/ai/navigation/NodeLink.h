#pragma once

#include "battle/ai/navigation/PolyPathTableCollider.h"
#include "fixedpoint/FPVector.h"

#include <optional>
#include <span>
#include <vector>

namespace brigade
{

class PathPolygon;

/// An edge of a polygon.
struct PathEdge
{
    FPVector2 start;
    FPVector2 end;

    constexpr FPVector2 Middle() const { return (start + end) * FP::Half; }
    bool operator==(const PathEdge&) const = default;
};

/// A moving platform that joins walkable regions. Every answer sees the platform where it stands now.
class NodeLink
{
public:
    /// Builds the link of a record around the platform with that guid, and finds where it docks at the regions.
    NodeLink(const PB_MapPathDataList& record, int platformGuid, std::span<const PathPolygon* const> regions);

    /// Lets riders step from this platform to another.
    void AddLink(const NodeLink* neighbour) { mLinks.push_back(neighbour); }

    /// The platform's guid.
    int PathId() const { return mPoly.PathId(); }
    /// The platform's rectangle.
    PathRectangle Poly() const { return mPoly.Rectangle(); }
    /// The platform's centre, where riders stand.
    FPVector2 WaitPoint() const { return Poly().center; }
    /// The links that riders can step to.
    std::span<const NodeLink* const> Links() const { return mLinks; }
    /// The guids of the stations that it carries.
    std::span<const int> Stations() const { return mStations; }
    /// Whether it carries that station.
    bool HasStation(int guid) const;
    /// Whether it docks at that region.
    bool HasNextPoly(const PathPolygon& region) const { return SideAt(region).has_value(); }

    /// This platform's edge that is in line with an edge of the other.
    std::optional<PathEdge> GetLinkSide(const NodeLink& other) const;
    /// This platform's edge that is docked at the region's side between its centre and the point.
    std::optional<PathEdge> GetLinkSide(FPVector2 node) const;
    /// Where a chef in the region of that point waits for the platform; zero when it docks at no such region.
    FPVector2 GetPreWaitPoint(FPVector2 aiPos) const;

    /// The point half a unit off the middle of the side at which it docks at the region; zero for none.
    FPVector2 GetNextPathNode(const PathPolygon& region) const;
    /// The centre of a neighbour that stands edge to edge with it; zero otherwise.
    FPVector2 GetNextPathNode(const NodeLink& link) const;
    /// Its centre while it is docked at the region of that point; zero otherwise.
    FPVector2 GetPrePathNode(FPVector start) const;

    /// Whether two edges are exactly parallel.
    static bool IsLineParallel(PathEdge a, PathEdge b);
    /// Whether they are parallel and within a tenth of one line along an axis; they need not overlap.
    static bool IsCollinear(PathEdge a, PathEdge b);
    /// Whether they lie on one line along an axis, and each holds the other's middle.
    static bool IsLineParallelIntersectionIncludeCenter(PathEdge a, PathEdge b);

private:
    /// A region, and its side at which the platform docks.
    struct Dock
    {
        const PathPolygon* region;
        PathEdge side;
    };

    /// Whether GetPreWaitPoint finds no edge for a platform that comes straight to that side.
    bool IsOnAxisAt(PathEdge side) const;
    std::optional<PathEdge> SideAt(const PathPolygon& region) const;
    std::optional<PathEdge> SideOfRegionAt(FPVector2 point) const;

    PolyPathTableCollider mPoly;
    std::vector<Dock> mDocks;
    std::vector<const NodeLink*> mLinks;
    std::vector<int> mStations;
};

} // namespace brigade
