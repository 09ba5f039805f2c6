#pragma once

#include "battle/ai/navigation/LinkNetwork.h"
#include "battle/ai/navigation/PathCache.h"
#include "battle/ai/navigation/PathRegion.h"
#include "battle/ai/navigation/PolygonSearch.h"
#include "core/Singleton.h"

#include <deque>

namespace brigade
{

class AbstractContainer;
class Station;

/// The kitchen's floor as polygons: where a walker can get to, from where it uses a station, and the way there.
///
/// Anybody may ask the const members. The others change what later steps read, and belong to the simulation.
class PolyPathFindingManager : public Singleton<PolyPathFindingManager>
{
public:
    /// Builds everything from the map's path records, once its stations, movers and lattice exist.
    void Init(const PB_MapStations& map);
    /// Follows the stations back to their places; cached paths stay.
    void RoundReset();
    /// Both forget the battle.
    void OnDestroy();
    void Clear() override { OnDestroy(); }

    /// Movers begin to carry stations: drops the cached paths and notes whose approach points will change.
    void StartStationMove();
    /// All movers have stopped: drops the cached paths, renews those approach points and the stations' rectangles.
    void EndStationMove();

    // Reachability

    /// Whether a walker can get to the station with that guid, over links too.
    bool CheckCanReachTarget(int target, AbstractMoveable* moveable) const;
    /// The same from a point; without `link` only its own region and the platforms reached from it count.
    bool CheckCanReachTarget(int target, FPVector2 pos, bool link) const;
    /// Whether a point lies in the walker's region, or in one that links join to it.
    bool CheckCanReachTarget(FPVector2 targetPos, AbstractMoveable* player) const;
    /// The points from which the station is used, in the first such region that has any; empty for none.
    std::span<const FPVector2> GetReachPos(int target, AbstractMoveable* moveable) const;
    std::span<const FPVector2> GetReachPos(int target, FPVector2 pos) const;
    /// The point itself when it lies on the floor, else the nearest point of that; none without regions. `margin` keeps
    /// it away from the ends of a region's edge, where a station may stand beside it.
    std::optional<FPVector2> FindNearestFloor(FPVector2 pos, FP margin = 0) const;
    /// Whether the station has, or has had, an approach point in some region.
    bool IsCanInteractive(int guid) const;
    /// Whether no region's or station's outline parts two points; always so in a kitchen with links.
    bool InTheSamePoly(FPVector2 pos1, FPVector2 pos2);
    bool InTheSamePoly(FPVector pos1, FPVector pos2) { return InTheSamePoly(pos1.ToXZ(), pos2.ToXZ()); }
    /// Whether both points lie inside the polygon, or both outside.
    static bool InTheSamePoly(FPVector2 pos1, FPVector2 pos2, std::span<const FPVector2> polyList);
    /// Whether the walker is within twice its radius of the line through two points.
    static bool PlayerInPath(AbstractMoveable* player, FPVector target, FPVector pos);
    /// The regions, in the map's order.
    const std::deque<PathRegion>& Regions() const { return mRegions; }
    /// The moving platforms between them.
    const LinkNetwork& Links() const { return mLinks; }

    // Table areas and exchange tables; each replaces what the caller's list holds

    /// The stations of each table area, those in corners aside.
    void GetTableArea(OrderedMap<const PathPolygon*, std::vector<AbstractContainer*>>& tableDic) const;
    /// The exchange tables of each group.
    void GetExchangeTable(std::vector<std::vector<AbstractContainer*>>& tableList) const;
    /// The table areas in which the chef stands.
    void GetTablePoly(AbstractMoveable* player, std::vector<const PathPolygon*>& polygons) const;
    /// All stations in those areas.
    void GetTables(AbstractMoveable* player, std::vector<AbstractContainer*>& retBuffer) const;
    /// Only the common kinds of them, kind after kind.
    PooledList<AbstractContainer*> GetTables(AbstractMoveable* player) const;

    // Ways

    /// Searches a way around the walls; true when there is one.
    bool GetPathWay(AbstractMoveable* moveable, FPVector2 start, FPVector2 end);
    /// The way of the last search, the goal first; empty after a failure.
    std::span<const FPVector2> Result() const { return mSearch.Result(); }
    /// Replaces the list by the way from the walker to a point, without a first node within the radius.
    void GetPathNodes(AbstractMoveable* moveable, FPVector2 position, FP radius, std::vector<PathNode>& pathNodeList);
    /// GetReachPos, nearest to the walker first. The new order is kept, and decides the next tie.
    std::span<const FPVector2> SortReachPos(int target, AbstractMoveable* moveable);
    /// Whether the segment meets the rectangle of the station with that guid.
    bool CheckLineCrossThePoly(FPVector2 start, FPVector2 end, int polyId);
    /// The path cache; it neither takes nor gives a path while a station is being carried.
    void AddPath(int target, FPVector2 start, std::span<const PathNode> path);
    std::span<const PathNode> GetPath(int target, FPVector2 start) const;

private:
    /// A station that stands in a region. Its polygon lags behind a moving station until the next refresh.
    struct Obstacle
    {
        PolyPathTableCollider collider;
        PathPolygon polygon;
        std::optional<PathRectangle> built = {};

        void Refresh();
    };

    /// What can be reached from a platform.
    struct LinkReach
    {
        std::vector<const PathRegion*> regions;
        std::vector<int> stations;
    };

    int GetPathId() { return mPathId++; }
    void AddPolygon(const PB_MapPathDataList& record);
    void AddObstacle(const PB_MapPathDataList& record);
    void AddLinks(const PB_MapStations& map);
    void FreshPoly();
    void SetReachableStations();
    void SetReachablePolygons();
    void AddStationsNextToMovingStations();
    const ApproachPoints* FindApproachPoints(int target, FPVector2 pos) const;
    bool CanRideTo(const PathRegion& region, FPVector2 pos) const;
    bool CanReachOnPlatform(int target, FPVector2 pos) const;
    void KeepTablesAround(AbstractMoveable* player, std::vector<AbstractContainer*>& tables) const;

    // Polygons are known by their addresses, which a deque keeps.
    std::deque<PathRegion> mRegions;
    std::deque<Obstacle> mObstacles;
    std::deque<PathPolygon> mTableAreas;
    OrderedMap<int, std::vector<PathPolygon>> mExchangeTables; ///< by group
    std::vector<const PathPolygon*> mAllPolys;                 ///< the walls: regions and obstacles in the map's order
    int mPathId = 1;

    LinkNetwork mLinks;
    OrderedMap<int, LinkReach> mLinkReach; ///< by the link's path id
    std::vector<int> mMovingWaitRefreshStations;
    PolygonSearch mSearch;
    PathCache mCache;
};

} // namespace brigade
