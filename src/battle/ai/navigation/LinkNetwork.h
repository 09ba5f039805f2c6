#pragma once

#include "battle/ai/navigation/NodeLink.h"
#include "battle/ai/navigation/PathNode.h"
#include "core/PooledList.h"

namespace brigade
{

class AbstractMoveable;

/// All moving links of a kitchen: which platforms lead where, and how a walker gets on, across and off them.
class LinkNetwork
{
public:
    using LinkList = PooledList<const NodeLink*>;

    /// A link's record, and the guid of its platform.
    struct Platform
    {
        const PB_MapPathDataList* record;
        int guid;
    };

    /// Builds the links between the regions, which must outlive them, and joins the neighbours.
    void InitLinks(std::span<const Platform> platforms, std::span<const PathPolygon* const> regions);
    /// Forgets all links.
    void Clear() { mNodeLinks.clear(); }

    /// All links, in the map's order.
    std::span<const NodeLink> All() const { return mNodeLinks; }
    /// Whether the kitchen has any.
    bool HasLinks() const { return !mNodeLinks.empty(); }
    /// The link of a path id, or null.
    const NodeLink* GetLink(int pathId) const;
    /// The first link whose rectangle holds the point, or null.
    const NodeLink* LinkAt(FPVector2 pos) const;
    bool CheckPositionOnLink(FPVector2 pos) const { return LinkAt(pos) != nullptr; }
    /// The link whose platform the walker's body touches, or null.
    const NodeLink* GetPlayerLink(AbstractMoveable* moveable) const;
    bool PlayerOnLink(AbstractMoveable* moveable) const { return GetPlayerLink(moveable) != nullptr; }
    /// Appends the links that dock at a region; true when there is one.
    bool AddDockedLinks(const PathPolygon& region, LinkList& links) const;

    /// The path with the fewest hops, both ends included; empty when there is none.
    LinkList GetLinkPath(const NodeLink* start, const NodeLink* end) const;
    /// The shortest of those from any start to any end; the first pair wins a tie.
    LinkList GetLinkPath(const LinkList& starts, const LinkList& ends) const;
    bool HasLinkPath(const LinkList& starts, const LinkList& ends) const { return !GetLinkPath(starts, ends).empty(); }
    /// Appends the guids of the stations on all platforms that can be reached from the starts.
    static void AddReachableStations(std::span<const NodeLink* const> starts, std::vector<int>& guids);

    // Each gives a unit direction, or zero for "stand and wait".

    /// From the floor onto the platform, once it has docked at the walker's side.
    FPVector2 GetPlayerEmbarkation(AbstractMoveable* moveable, int pathId) const;
    /// On a platform: to its centre or the target on it, or across to the node's platform once they touch.
    FPVector2 GetPlayerGoThroughLink(AbstractMoveable* moveable, const PathNode& pathNode) const;
    /// From a platform to a point of the floor, once it has docked there.
    FPVector2 GetPlayerDisembark(AbstractMoveable* moveable, FPVector2 node) const;

private:
    std::vector<NodeLink> mNodeLinks;
};

} // namespace brigade
