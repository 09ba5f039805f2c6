/*
 * Builds a path over moving platforms in steps that share the route's lists. The constructor
 * empties the path and finds the start links; the end links come from platforms that carry the
 * station or from regions that reach the target; ChooseLinkPath joins the two with the fewest
 * hops. Only then can AddWalkAndRides write the walk and the rides, and one of the leg methods the
 * rest.
 */
#include "battle/ai/navigation/LinkRoute.h"

#include "battle/ai/navigation/AIPathFinding.h"
#include "battle/ai/navigation/PolyPathFindingManager.h"
#include "battle/kitchen/Station.h"

#include <algorithm>

namespace brigade
{

void LinkRoute::GetLinkPathNode3(Station& table, AbstractMoveable& moveable, std::vector<PathNode>& path)
{
    LinkRoute route(moveable, path);
    if (route.mStartLinks.empty())
        return;

    route.FindPlatformsCarrying(table);
    // A platform that carries the station is preferred to a region beside it. Once such a chain
    // exists the regions are not tried, even if the walk or the last leg fails.
    if (route.ChooseLinkPath())
    {
        if (route.AddWalkAndRides(!route.mFinder.Links().PlayerOnLink(&moveable)))
            route.AddLegOnPlatform(table);
        return;
    }

    // The end links found above may stay in the list: no start leads to them, so they can't win
    // the second choice.
    route.FindEndRegions([&](const PathPolygon& region)
                         { return route.mFinder.CheckCanReachTarget(table.GetGuid(), region.Center(), false); });
    if (route.ChooseLinkPath() && route.AddWalkAndRides(!route.mStartPolys.empty()))
        route.AddLegToStation(table);
}

void LinkRoute::GetLinkPathNode3(FPVector2 target, AbstractMoveable& moveable, std::vector<PathNode>& path)
{
    LinkRoute route(moveable, path);
    route.FindEndRegions([&](const PathPolygon& region) { return region.Contains(target); });
    if (!route.ChooseLinkPath() || !route.AddWalkAndRides(!route.mStartPolys.empty()))
        return;

    const NodeLink& last = *route.mLinkPath.back();
    for (const PathRegion* const region : route.mEndPolys)
    {
        if (last.HasNextPoly(region->polygon) &&
            route.AddLegInRegion(last.GetPreWaitPoint(region->polygon.Center()), target))
            return path.push_back({.node = target, .isTarget = true});
    }
}

LinkRoute::LinkRoute(AbstractMoveable& moveable, std::vector<PathNode>& path)
    : mFinder(*PolyPathFindingManager::Instance()), mMover(moveable), mStartPoint(moveable.Position().ToXZ()),
      mPath(path)
{
    mPath.clear();
    FindStartLinks();
}

void LinkRoute::FindStartLinks()
{
    const auto& regions = mFinder.Regions();
    for (auto region = regions.rbegin(); region != regions.rend(); ++region)
    {
        // AddDockedLinks comes second because it appends: a region that doesn't hold the start
        // must add nothing.
        if (region->polygon.Contains(mStartPoint) && mFinder.Links().AddDockedLinks(region->polygon, mStartLinks))
            mStartPolys.push_back(&*region);
    }
    // A region with docked links goes before the platform under the start, so LinkAt is asked only
    // when none was found.
    if (!mStartLinks.empty())
        return;
    if (const NodeLink* const platform = mFinder.Links().LinkAt(mStartPoint))
        mStartLinks.push_back(platform);
}

void LinkRoute::FindPlatformsCarrying(Station& table)
{
    for (const NodeLink& link : mFinder.Links().All())
    {
        if (!link.HasStation(table.GetGuid()))
            continue;
        // A rider's own platform is of no use when the station is worked from beside it.
        const PathRectangle platform = link.Poly();
        const FPVector2 standingPlace = AIPathFinding::GetTableAttainablePoint(&table, platform.center);
        if (!platform.Contains(mStartPoint) || platform.Contains(standingPlace))
            mEndLinks.push_back(&link);
    }
}

template <class HoldsTarget>
void LinkRoute::FindEndRegions(HoldsTarget holdsTarget)
{
    // The links are collected from the last region on, which decides ties; the regions stay in the map's order.
    const auto& regions = mFinder.Regions();
    for (auto region = regions.rbegin(); region != regions.rend(); ++region)
    {
        const auto leadsThere = [&](const PathRegion* start)
        { return std::ranges::count(start->linkedRegions, &*region) > 0; };
        // With no start regions all_of is true, so a rider isn't limited to linked regions.
        // AddDockedLinks must stay last: it fills mEndLinks, and a region that fails the other
        // tests must add nothing.
        if (std::ranges::all_of(mStartPolys, leadsThere) && holdsTarget(region->polygon) &&
            mFinder.Links().AddDockedLinks(region->polygon, mEndLinks))
            mEndPolys.insert(mEndPolys.begin(), &*region);
    }
}

bool LinkRoute::ChooseLinkPath()
{
    mLinkPath = mFinder.Links().GetLinkPath(mStartLinks, mEndLinks);
    return !mLinkPath.empty();
}

bool LinkRoute::AddWalkAndRides(bool startsOnFoot)
{
    if (startsOnFoot)
    {
        mFinder.GetPathNodes(&mMover, mLinkPath.front()->GetPreWaitPoint(mStartPoint), mMover.Radius(), mPath);
        if (mPath.empty())
            return false;
    }
    for (const NodeLink* const link : mLinkPath)
        mPath.push_back({link->WaitPoint(), link->PathId(), true});
    return true;
}

void LinkRoute::AddLegOnPlatform(Station& table)
{
    const PathNode center = mPath.back();
    const FPVector from(center.node.X, 0, center.node.Y);
    const FPVector side = table.ClosestPointOnBoundsMiddle(from);
    // The goal lies 0.1 from the station's side towards the platform's centre: a side at x = 2 and
    // a centre at x = 0 give x = 1.9.
    const FPVector to = side + (from - side).Normalized() * FP::EN1;
    if (!mFinder.GetPathWay(&mMover, center.node, to.ToXZ()))
        return;

    // The way is stored backwards; its two ends are left out.
    const auto way = mFinder.Result();
    // A way stored as goal, B, A, centre adds A, then B. The centre is in the path already, and
    // the station's node follows in place of the goal.
    for (size_t i = way.size() - 1; i-- > 1;)
        mPath.push_back({way[i], center.nodeLinkId, true});
    EndAtStation(table, center.nodeLinkId);
}

void LinkRoute::AddLegToStation(Station& table)
{
    const NodeLink& last = *mLinkPath.back();
    for (const PathRegion* const region : mEndPolys)
    {
        if (!last.HasNextPoly(region->polygon))
            continue;
        const FPVector2 landing = last.GetPreWaitPoint(region->polygon.Center());
        // A failed leg adds nothing to the path, so the next approach starts from the same rides.
        for (const FPVector2 approach : mFinder.GetReachPos(table.GetGuid(), landing))
        {
            if (AddLegInRegion(landing, approach))
                return EndAtStation(table, 0);
        }
    }
}

bool LinkRoute::AddLegInRegion(FPVector2 from, FPVector2 to)
{
    if (!mFinder.GetPathWay(&mMover, from, to))
        return false;
    const auto way = mFinder.Result();
    for (size_t i = way.size(); i-- > 0;)
        mPath.push_back({way[i]});
    return true;
}

void LinkRoute::EndAtStation(Station& table, int linkId)
{
    // Link id 0 stands for the floor and clears isOnLink. The path is cached under the point where
    // planning began, so it must be complete here.
    mPath.push_back({table.Position().ToXZ(), linkId, linkId != 0, true});
    mFinder.AddPath(table.GetGuid(), mStartPoint, mPath);
}

} // namespace brigade
