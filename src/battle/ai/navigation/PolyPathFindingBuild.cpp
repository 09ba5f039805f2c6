// How the path finder builds its model of the floor, and keeps it up to date.

#include "battle/ai/navigation/PolyPathFindingManager.h"

#include "battle/ai/navigation/PathType.h"
#include "battle/ai/queries/AiTool.h"
#include "battle/engine/SimulationScope.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/Station.h"
#include "battle/map/LatticeManager.h"
#include "battle/map/movers/MoveComponentManager.h"
#include "battle/types/KindTraits.h"
#include "core/Debugger.h"

#include <algorithm>

#include "PB_MapStationData.pb.h"

namespace brigade
{
namespace
{

void SkipRecord(const PB_MapPathDataList& record, std::string_view reason)
{
    Debugger::LogError("Path record \"{0}\" is skipped: {1}", record.key(), reason);
}

/// The polygon of a record's points; none, with a log line, when they make none.
std::optional<PathPolygon> ReadPolygon(const PB_MapPathDataList& record, int pathId)
{
    std::vector<FPVector2> vertices;
    for (const PB_MapDataVec3& point : record.points_1())
        vertices.push_back(MapRecords::FromTenths(point).ToXZ());
    // One point is refused, but an empty list is let through and gives a polygon without edges.
    if (vertices.size() != 1)
        return PathPolygon(pathId, vertices);
    SkipRecord(record, "it has only one point");
    return std::nullopt;
}

/// The guid of the object that a record's rectangle follows; 0, with a log line, when it cannot have one.
template <class IsTaken>
int ReadRectangleOwner(const PB_MapPathDataList& record, IsTaken isTaken)
{
    // isTaken sees the records handled before this one, so the first record of an object wins. It
    // is asked only once the object is known.
    const AbstractMoveable* const object = MoveableManager::Instance()->GetMoveableByKey(record.key());
    if (!object)
        SkipRecord(record, "no object has its key");
    else if (isTaken(object->GetGuid()))
        SkipRecord(record, "its object has a record already");
    else
        return object->GetGuid();
    return 0;
}

// Replaces the station's points in this region outright. A station with no point inside is written
// only if it has an entry already, so that points from its old place do not stay behind.
void RenewApproachPoints(PathRegion& region, const Station& station)
{
    PooledList<FPVector> sides;
    station.AllClosestPointOnBoundsMiddle(sides);
    ApproachPoints inside;
    for (const FPVector side : sides)
    {
        // The array has room for four points, so the station must not supply more than that inside
        // one region.
        if (region.polygon.Contains(side.ToXZ()))
            inside.points[inside.count++] = side.ToXZ();
    }
    if (inside.count > 0 || region.approachPoints.Contains(station.GetGuid()))
        region.approachPoints[station.GetGuid()] = inside;
}

} // namespace

void PolyPathFindingManager::Obstacle::Refresh()
{
    const PathRectangle now = collider.Rectangle();
    // An obstacle that has not moved keeps its polygon. One that has is reshaped in place, because
    // mAllPolys holds a pointer to it.
    if (now == built)
        return;
    built = now;
    polygon.Reshape(now.Corners(), now.center, now.size.Magnitude());
}

// The order matters. OnDestroy comes first because the later steps append to the lists. Links dock
// at region polygons, so the polygons precede them, and the reach over links is worked out once
// both exist.
void PolyPathFindingManager::Init(const PB_MapStations& map)
{
    const SimulationScope scope;
    OnDestroy();
    for (const PB_MapPathDataList& record : map.mappathlist())
        AddPolygon(record);
    AddLinks(map);
    FreshPoly();
    SetReachableStations();
    SetReachablePolygons();
}

void PolyPathFindingManager::RoundReset()
{
    // What links join follows from the records alone, and stays as it is.
    const SimulationScope scope;
    FreshPoly();
    SetReachableStations();
}

// mAllPolys and the links point to polygons in the regions and obstacles, so they are cleared
// before their owners. The path id goes back to 1 for the next map.
void PolyPathFindingManager::OnDestroy()
{
    mAllPolys.clear();
    mLinks.Clear();
    mLinkReach.clear();
    mRegions.clear();
    mObstacles.clear();
    mTableAreas.clear();
    mExchangeTables.clear();
    mPathId = 1;
    mMovingWaitRefreshStations.clear();
    mSearch.Clear();
    mCache.Clear();
}

// Cached paths were laid around the old positions. The guids noted here are those of the movers
// and their neighbours, whose free sides may change when a mover leaves; EndStationMove works
// through them.
void PolyPathFindingManager::StartStationMove()
{
    mCache.Clear();
    mMovingWaitRefreshStations.clear();
    AddStationsNextToMovingStations();
    for (const Station* const station : MoveComponentManager::Instance()->AllMoveStation())
        mMovingWaitRefreshStations.push_back(station->GetGuid());
}

void PolyPathFindingManager::EndStationMove()
{
    mCache.Clear();
    // Adds the movers' present neighbours to those noted at the start. A station that is listed
    // twice is merely renewed twice.
    AddStationsNextToMovingStations();
    if (mMovingWaitRefreshStations.empty())
        return;

    for (const int guid : mMovingWaitRefreshStations)
    {
        // Only guids are kept over the move, so a station that has gone meanwhile is looked up in
        // vain and passed over.
        const Station* const station = MoveableManager::Instance()->Get<Station>(guid);
        for (PathRegion& region : mRegions)
        {
            if (station)
                RenewApproachPoints(region, *station);
        }
    }
    FreshPoly();
}

void PolyPathFindingManager::AddPolygon(const PB_MapPathDataList& record)
{
    const auto type = static_cast<PathType>(record.pathtype());
    if (type != PathType::Block && type != PathType::Area && type != PathType::Exchange)
        return;

    // An obstacle draws a path id too, though it goes by its station's guid.
    const int pathId = GetPathId();
    if (type == PathType::Block && record.polyx() >= 1)
        return AddObstacle(record);

    // The id is spent even when the polygon is refused, so a bad record does not shift the ids of
    // those after it.
    std::optional<PathPolygon> polygon = ReadPolygon(record, pathId);
    if (!polygon)
        return;
    // Areas and exchange tables stay out of mAllPolys. Regions go in by pointer, so mRegions must
    // not move its elements as it grows; the same holds for mObstacles.
    if (type == PathType::Area)
        mTableAreas.push_back(std::move(*polygon));
    else if (type == PathType::Exchange)
        mExchangeTables[record.group()].push_back(std::move(*polygon));
    else
        mAllPolys.push_back(&mRegions.emplace_back(PathRegion{std::move(*polygon)}).polygon);
}

void PolyPathFindingManager::AddObstacle(const PB_MapPathDataList& record)
{
    const auto isTaken = [&](int guid) { return std::ranges::count(mAllPolys, guid, &PathPolygon::Owner) > 0; };
    // The polygon starts without vertices and gets its shape in FreshPoly.
    if (const int guid = ReadRectangleOwner(record, isTaken))
        mAllPolys.push_back(&mObstacles.emplace_back(Obstacle{{record, guid}, {guid, {}}}).polygon);
}

void PolyPathFindingManager::AddLinks(const PB_MapStations& map)
{
    std::vector<LinkNetwork::Platform> platforms;
    // Looks at the platforms alone, so one object may have both a link record and an obstacle
    // record.
    const auto isTaken = [&](int guid)
    { return std::ranges::count(platforms, guid, &LinkNetwork::Platform::guid) > 0; };
    for (const PB_MapPathDataList& record : map.mappathlist())
    {
        if (static_cast<PathType>(record.pathtype()) != PathType::Link)
            continue;
        if (const int guid = ReadRectangleOwner(record, isTaken))
            platforms.push_back({&record, guid});
    }

    std::vector<const PathPolygon*> regions;
    for (const PathRegion& region : mRegions)
        regions.push_back(&region.polygon);
    mLinks.InitLinks(platforms, regions);
}

void PolyPathFindingManager::FreshPoly()
{
    for (Obstacle& obstacle : mObstacles)
        obstacle.Refresh();
}

void PolyPathFindingManager::SetReachableStations()
{
    using enum ContainerType;
    constexpr auto UsedByRobots = KindTraits::With<KindTraits::UsedByRobots>(
        {Table,      CustomerTable, Stove,      Bonfire,         Sink,        ChoppingBoard, Bin,
         Convey,     FoodBox,       FoodBasket, FishingRod,      FoodSteamer, Fridge,        Blender,
         RiceCooker, Oil,           Oven,       FoodSlotMachine, PlateTable,  HugeFood});
    const auto candidates = AiTool::GetContainerList(UsedByRobots);
    for (PathRegion& region : mRegions)
    {
        // Starting from nothing also drops stations that are gone, which RenewApproachPoints alone
        // would keep as empty entries.
        region.approachPoints.clear();
        for (const AbstractContainer* const candidate : candidates)
        {
            if (const auto* const station = As<Station>(candidate))
                RenewApproachPoints(region, *station);
        }
    }
}

// Appends to lists that OnDestroy has emptied. A second run without that would enter everything
// twice.
void PolyPathFindingManager::SetReachablePolygons()
{
    for (const NodeLink& link : mLinks.All())
        LinkNetwork::AddReachableStations(std::array{&link}, mLinkReach[link.PathId()].stations);

    for (PathRegion& from : mRegions)
    {
        LinkNetwork::LinkList startLinks;
        mLinks.AddDockedLinks(from.polygon, startLinks);
        LinkNetwork::AddReachableStations(startLinks, from.linkedStations);
        for (const PathRegion& to : mRegions)
        {
            LinkNetwork::LinkList endLinks;
            mLinks.AddDockedLinks(to.polygon, endLinks);
            if (!mLinks.HasLinkPath(startLinks, endLinks))
                continue;
            from.linkedRegions.push_back(&to);
            // Each platform at the start gets the region, whichever of them leads there. This
            // repeats for every region at which the platform docks, so its list may name a region
            // more than once.
            for (const NodeLink* const link : startLinks)
                mLinkReach[link->PathId()].regions.push_back(&to);
        }
    }
}

void PolyPathFindingManager::AddStationsNextToMovingStations()
{
    const auto moving = MoveComponentManager::Instance()->AllMoveStation();
    for (const Station* const station : moving)
    {
        for (const Direction side : {Direction::NegX, Direction::PosX, Direction::NegZ, Direction::PosZ})
        {
            const Station* const neighbour = LatticeManager::Instance()->GetNextStation(*station, side, false);
            // Movers beside movers are left out, as StartStationMove notes all movers itself. A
            // station between two movers is added twice.
            if (neighbour && std::ranges::count(moving, neighbour) == 0)
                mMovingWaitRefreshStations.push_back(neighbour->GetGuid());
        }
    }
}

} // namespace brigade
