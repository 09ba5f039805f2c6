#pragma once

#include "battle/ai/navigation/LinkNetwork.h"

namespace brigade
{

class PolyPathFindingManager;
class Station;
struct PathRegion;

/// Plans a route over moving platforms: a walk to the first platform, one node for each platform, and a last leg. The
/// route is empty when there is no way onto the platforms, and ends without a target when only the last leg fails.
class LinkRoute
{
public:
    /// Replaces the path by the route to a station, in a region or on a platform. A complete route is cached.
    static void GetLinkPathNode3(Station& table, AbstractMoveable& moveable, std::vector<PathNode>& path);
    /// The same to a point of a region; never cached.
    static void GetLinkPathNode3(FPVector2 target, AbstractMoveable& moveable, std::vector<PathNode>& path);

private:
    LinkRoute(AbstractMoveable& moveable, std::vector<PathNode>& path);

    void FindStartLinks();
    void FindPlatformsCarrying(Station& table);
    template <class HoldsTarget>
    void FindEndRegions(HoldsTarget holdsTarget);
    bool ChooseLinkPath();
    bool AddWalkAndRides(bool startsOnFoot);
    void AddLegOnPlatform(Station& table);
    void AddLegToStation(Station& table);
    bool AddLegInRegion(FPVector2 from, FPVector2 to);
    void EndAtStation(Station& table, int linkId);

    PolyPathFindingManager& mFinder;
    AbstractMoveable& mMover;
    FPVector2 mStartPoint;
    std::vector<PathNode>& mPath;
    PooledList<const PathRegion*> mStartPolys; ///< the regions of the start at which links dock
    PooledList<const PathRegion*> mEndPolys;
    LinkNetwork::LinkList mStartLinks;
    LinkNetwork::LinkList mEndLinks;
    LinkNetwork::LinkList mLinkPath;
};

} // namespace brigade
