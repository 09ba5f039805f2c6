/*
 * Keeps the moving platforms as a graph and answers two kinds of question about it. Planning asks
 * which platforms dock at a region and which chain of them has the fewest hops. Following asks for
 * a direction, found from the walker's place and the side at which two platforms, or platform and
 * floor, meet. InitLinks must run first; the pointers handed out lead into its vector and last
 * until it is rebuilt or cleared.
 */
#include "battle/ai/navigation/LinkNetwork.h"

#include "battle/ai/navigation/PolyPathMath.h"
#include "battle/entities/AbstractMoveable.h"
#include "battle/map/bodies/PhysicsComponent.h"
#include "core/InsertionSort.h"

#include <algorithm>
#include <limits>

#include "PB_MapStationData.pb.h"

namespace brigade
{
namespace
{

// False without a side, which is how a platform that hasn't docked makes the callers wait.
bool LeadsAcross(FPVector2 from, FPVector2 to, const std::optional<PathEdge>& side)
{
    return side && PolyPathMath::CheckTwoLineCross(from, to, side->start, side->end);
}

/// The direction to the platform's centre when the way there leads across that side, else zero.
FPVector2 StepOnto(const NodeLink& link, FPVector2 walker, const std::optional<PathEdge>& side)
{
    const FPVector2 center = link.WaitPoint();
    return LeadsAcross(walker, center, side) ? (center - walker).Normalized() : FPVector2::Zero;
}

} // namespace

void LinkNetwork::InitLinks(std::span<const Platform> platforms, std::span<const PathPolygon* const> regions)
{
    mNodeLinks.clear();
    // The links are all made before the first AddLink: growing the vector could move them and
    // leave the stored neighbour pointers dangling.
    for (const Platform& platform : platforms)
        mNodeLinks.emplace_back(*platform.record, platform.guid, regions);

    for (size_t from = 0; from < platforms.size(); ++from)
    {
        const auto& keys = platforms[from].record->linkednodes();
        for (size_t to = 0; to < platforms.size(); ++to)
        {
            // Joins one way, from the platform that names the key; a way back needs the other
            // record to name this one.
            if (std::count(keys.begin(), keys.end(), platforms[to].record->key()) > 0)
                mNodeLinks[from].AddLink(&mNodeLinks[to]);
        }
    }
}

const NodeLink* LinkNetwork::GetLink(int pathId) const
{
    const auto found = std::ranges::find(mNodeLinks, pathId, &NodeLink::PathId);
    return found != mNodeLinks.end() ? &*found : nullptr;
}

const NodeLink* LinkNetwork::LinkAt(FPVector2 pos) const
{
    const auto found =
        std::ranges::find_if(mNodeLinks, [&](const NodeLink& link) { return link.Poly().Contains(pos); });
    return found != mNodeLinks.end() ? &*found : nullptr;
}

const NodeLink* LinkNetwork::GetPlayerLink(AbstractMoveable* moveable) const
{
    const PhysicsComponent* const body = HasLinks() ? moveable->GetPhysicsComponent() : nullptr;
    const std::vector<int>* const grounds = body ? body->GetContactGroundIDs() : nullptr;
    if (!grounds)
        return nullptr;
    // The order of mNodeLinks decides when the body touches two platforms, not the order of the
    // contacts.
    const auto found = std::ranges::find_first_of(mNodeLinks, *grounds, {}, &NodeLink::PathId);
    return found != mNodeLinks.end() ? &*found : nullptr;
}

bool LinkNetwork::AddDockedLinks(const PathPolygon& region, LinkList& links) const
{
    const size_t before = links.size();
    for (const NodeLink& link : mNodeLinks)
    {
        if (link.HasNextPoly(region))
            links.push_back(&link);
    }
    return links.size() > before;
}

LinkNetwork::LinkList LinkNetwork::GetLinkPath(const NodeLink* start, const NodeLink* end) const
{
    constexpr int Unreached = std::numeric_limits<int>::max();
    struct Visit
    {
        int hops = Unreached;
        const NodeLink* previous = nullptr;
    };
    PooledList<Visit> visits;
    visits.resize(mNodeLinks.size());
    // A link's index is its distance from the start of mNodeLinks, so start and end must be links
    // of this network, not copies.
    const auto visitOf = [&](const NodeLink* link) -> Visit& { return visits[link - mNodeLinks.data()]; };
    visitOf(start).hops = 0;

    // Dijkstra's search; the stable sort decides between paths of equal length.
    LinkList open;
    for (const NodeLink& link : mNodeLinks)
        open.push_back(&link);
    while (!open.empty())
    {
        InsertionSort(open, [&](const NodeLink* a, const NodeLink* b) { return visitOf(a).hops < visitOf(b).hops; });
        const NodeLink* const current = open.front();
        open.erase(open.begin());
        const int hops = visitOf(current).hops;
        // Once the nearest open link is unreached, the rest are too. Stopping here also keeps hops
        // + 1 from overflowing.
        if (current == end || hops == Unreached)
            break;
        for (const NodeLink* const neighbour : current->Links())
        {
            if (hops + 1 < visitOf(neighbour).hops)
                visitOf(neighbour) = {hops + 1, current};
        }
    }

    LinkList path;
    // Walks back from the end, putting each link in front. An end equal to the start gives a path
    // of one link, an unreached end an empty path.
    for (const NodeLink* link = end; link && visitOf(link).hops != Unreached; link = visitOf(link).previous)
        path.insert(path.begin(), link);
    return path;
}

LinkNetwork::LinkList LinkNetwork::GetLinkPath(const LinkList& starts, const LinkList& ends) const
{
    LinkList shortest;
    for (const NodeLink* const start : starts)
    {
        for (const NodeLink* const end : ends)
        {
            LinkList path = GetLinkPath(start, end);
            if (!path.empty() && (shortest.empty() || path.size() < shortest.size()))
                shortest = std::move(path);
        }
    }
    return shortest;
}

void LinkNetwork::AddReachableStations(std::span<const NodeLink* const> starts, std::vector<int>& guids)
{
    LinkList reached;
    reached.assign(starts.begin(), starts.end());
    // Breadth first over a list that grows as it is read, hence the index: push_back may move the
    // elements. The count below keeps a ring of platforms from running for ever.
    for (size_t i = 0; i < reached.size(); ++i)
    {
        const NodeLink& link = *reached[i];
        guids.insert(guids.end(), link.Stations().begin(), link.Stations().end());
        for (const NodeLink* const neighbour : link.Links())
        {
            if (std::ranges::count(reached, neighbour) == 0)
                reached.push_back(neighbour);
        }
    }
}

FPVector2 LinkNetwork::GetPlayerEmbarkation(AbstractMoveable* moveable, int pathId) const
{
    const NodeLink* const link = GetLink(pathId);
    const FPVector2 walker = moveable->Position().ToXZ();
    return link ? StepOnto(*link, walker, link->GetLinkSide(walker)) : FPVector2::Zero;
}

FPVector2 LinkNetwork::GetPlayerGoThroughLink(AbstractMoveable* moveable, const PathNode& pathNode) const
{
    const NodeLink* const platform = GetPlayerLink(moveable);
    const NodeLink* const next = GetLink(pathNode.nodeLinkId);
    if (!platform || !next)
        return {};

    const FPVector2 walker = moveable->Position().ToXZ();
    // Heads for the next centre, but only when the way there crosses the side shared with it;
    // until then he stands.
    if (next != platform)
        return StepOnto(*next, walker, platform->GetLinkSide(*next));

    // Within 0.2 he counts as arrived, so that he stands still instead of swinging about the
    // point.
    const FPVector2 rest = (pathNode.isTarget ? pathNode.node : platform->WaitPoint()) - walker;
    return rest.Magnitude() > FP::EN1 * 2 ? rest.Normalized() : FPVector2::Zero;
}

FPVector2 LinkNetwork::GetPlayerDisembark(AbstractMoveable* moveable, FPVector2 node) const
{
    const NodeLink* const platform = GetPlayerLink(moveable);
    // The test runs from the platform's centre, not from the walker, so his place on the platform
    // doesn't change the answer; the direction below does start at him.
    if (!platform || !LeadsAcross(platform->WaitPoint(), node, platform->GetLinkSide(node)))
        return {};
    return (node - moveable->Position().ToXZ()).Normalized();
}

} // namespace brigade
