/*
 * Answers where a walker can go on the kitchen floor, from which points it uses a station, which
 * stations lie in a table area and what way leads around the walls. Reachability goes through
 * mRegions in order and combines a region's own polygon with its linked regions and, in kitchens
 * with links, with mLinkReach. Ways are searched over mAllPolys, and the search keeps its last
 * result until it is read through Result(). SortReachPos, the searches and the refreshing of
 * obstacles change shared state, so their order matters to later calls.
 */
#include "battle/ai/navigation/PolyPathFindingManager.h"

#include "battle/ai/navigation/PolyPathMath.h"
#include "battle/ai/queries/AiTool.h"
#include "battle/engine/SimulationScope.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/Station.h"
#include "battle/map/LatticeManager.h"
#include "battle/map/movers/MoveComponentManager.h"
#include "battle/types/KindTraits.h"
#include "core/InsertionSort.h"
#include "fixedpoint/FPLineSegment.h"

#include <algorithm>

namespace brigade
{
namespace
{

// A missing entry and an entry whose count is 0 both give null, so callers need to test only the
// pointer.
const ApproachPoints* ApproachPointsIn(const PathRegion& region, int station)
{
    const ApproachPoints* const found = region.approachPoints.Find(station);
    return found && found->count > 0 ? found : nullptr;
}

// Looks one step far: regions linked to the linked ones are not followed.
bool IsInLinkedRegion(const PathRegion& region, FPVector2 pos)
{
    return std::ranges::any_of(region.linkedRegions,
                               [&](const PathRegion* linked) { return linked->polygon.Contains(pos); });
}

bool IsInOrLinkedTo(const PathRegion& region, FPVector2 pos)
{
    return region.polygon.Contains(pos) || IsInLinkedRegion(region, pos);
}

// The boundary counts as inside, so an object on an edge shared by two areas stands in both.
bool StandsIn(const AbstractMoveable& object, const PathPolygon& area)
{
    return PolyPathMath::insideOrthogon(area.GetPolyList(), object.Position().ToXZ());
}

} // namespace

bool PolyPathFindingManager::CheckCanReachTarget(int target, AbstractMoveable* moveable) const
{
    return CheckCanReachTarget(target, moveable->Position().ToXZ(), true);
}

bool PolyPathFindingManager::CheckCanReachTarget(int target, FPVector2 pos, bool link) const
{
    // CanRideTo accepts every region when no link lies at the point, so it must not be asked in a
    // kitchen without links.
    const bool mayRide = link && mLinks.HasLinks();
    for (const PathRegion& region : mRegions)
    {
        if (ApproachPointsIn(region, target) && (region.polygon.Contains(pos) || (mayRide && CanRideTo(region, pos))))
            return true;
    }
    // This runs even when `link` is false, because a station without approach points in a fitting
    // region may still be listed for the region or platform under the point.
    return mLinks.HasLinks() && CanReachOnPlatform(target, pos);
}

bool PolyPathFindingManager::CheckCanReachTarget(FPVector2 targetPos, AbstractMoveable* player) const
{
    const FPVector2 pos = player->Position().ToXZ();
    // One region has to satisfy both conditions: it contains the target, and the walker stands in
    // it or in a region linked to it. The lenient rule of CanRideTo plays no part here.
    return std::ranges::any_of(mRegions, [&](const PathRegion& region)
                               { return IsInOrLinkedTo(region, pos) && region.polygon.Contains(targetPos); });
}

std::span<const FPVector2> PolyPathFindingManager::GetReachPos(int target, AbstractMoveable* moveable) const
{
    return GetReachPos(target, moveable->Position().ToXZ());
}

std::span<const FPVector2> PolyPathFindingManager::GetReachPos(int target, FPVector2 pos) const
{
    const ApproachPoints* const found = FindApproachPoints(target, pos);
    // Only the first `count` entries are in use. The span views the region's own storage, so a
    // later SortReachPos reorders what it shows.
    return found ? std::span(found->points).first(found->count) : std::span<const FPVector2>();
}

std::optional<FPVector2> PolyPathFindingManager::FindNearestFloor(FPVector2 pos, FP margin) const
{
    // A hole in the floor, such as a pond, is listed as a region too, and so is an island in the pond.
    const auto outlines =
        std::ranges::count_if(mRegions, [&](const PathRegion& region) { return region.polygon.Contains(pos); });
    // An odd number of outlines around the point means floor: 1 on plain floor, 2 in a pond, 3 on
    // an island in that pond. Outside everything the number is 0, and the search for an edge
    // begins.
    if (outlines % 2 != 0)
        return pos;

    // The segment type works in space, so the plane's Y becomes Z at height 0, and ToXZ() turns
    // the result back.
    const auto onGround = [](FPVector2 point) { return FPVector(point.X, 0, point.Y); };
    std::optional<FPVector2> nearest;
    for (const PathRegion& region : mRegions)
    {
        const auto corners = region.polygon.GetPolyList();
        for (size_t i = 0; i < corners.size(); ++i)
        {
            const FPVector2 from = corners[i];
            const FPVector2 to = corners[(i + 1) % corners.size()];
            // The inset is capped at half the edge, so the shortened ends can meet but not pass
            // each other. An edge of length 4 with margin 3 is inset by 2 from both ends and
            // shrinks to its middle.
            const FPVector2 inset = (to - from).Normalized() * FPMath::Min(margin, FPVector2::Distance(from, to) / 2);
            const FPLineSegment edge(onGround(from + inset), onGround(to - inset));
            const FPVector2 point = edge.ClosestPoint(onGround(pos)).ToXZ();
            // The strict comparison lets the earlier edge win a tie. The edges of holes compete as
            // well, so a point in a pond can land on its rim.
            if (!nearest || FPVector2::Distance(pos, point) < FPVector2::Distance(pos, *nearest))
                nearest = point;
        }
    }
    return nearest;
}

bool PolyPathFindingManager::IsCanInteractive(int guid) const
{
    // Only the entry is asked for, so a station whose count is 0 passes here although
    // ApproachPointsIn rejects it.
    return std::ranges::any_of(mRegions,
                               [&](const PathRegion& region) { return region.approachPoints.Contains(guid); });
}

bool PolyPathFindingManager::InTheSamePoly(FPVector2 pos1, FPVector2 pos2)
{
    if (mLinks.HasLinks())
        return true;

    // The step's own question also brings the walls of later searches up to date.
    if (SimulationScope::IsActive())
        FreshPoly();
    // Obstacles are tested by the collider's current rectangle rather than by their stored
    // polygon, which may lag behind when FreshPoly was not called.
    return std::ranges::all_of(mRegions, [&](const PathRegion& region)
                               { return InTheSamePoly(pos1, pos2, region.polygon.GetPolyList()); }) &&
           std::ranges::all_of(mObstacles, [&](const Obstacle& obstacle)
                               { return InTheSamePoly(pos1, pos2, obstacle.collider.Rectangle().Corners()); });
}

bool PolyPathFindingManager::InTheSamePoly(FPVector2 pos1, FPVector2 pos2, std::span<const FPVector2> polyList)
{
    // Only the two ends are compared: points on opposite sides of a polygon, both outside it,
    // still count as the same.
    return PolyPathMath::insideOrthogon(polyList, pos1) == PolyPathMath::insideOrthogon(polyList, pos2);
}

bool PolyPathFindingManager::PlayerInPath(AbstractMoveable* player, FPVector target, FPVector pos)
{
    // The distance is taken to the endless line, so a walker behind `pos` or beyond `target`
    // counts too. When both points coincide, it is the distance to that point.
    return PolyPathMath::dis_PL(player->Position().ToXZ(), pos.ToXZ(), target.ToXZ()) < player->Radius() * 2;
}

void PolyPathFindingManager::GetTableArea(
    OrderedMap<const PathPolygon*, std::vector<AbstractContainer*>>& tableDic) const
{
    using enum ContainerType;
    constexpr auto Kinds = KindTraits::With<KindTraits::InTableArea>({Table, CustomerTable, Stove, Sink, ChoppingBoard,
                                                                      Bin, Convey, FoodBox, FoodBasket, FoodSteamer,
                                                                      Fridge, Blender, RiceCooker, Oil, Oven});
    const auto candidates = AiTool::GetContainerList(Kinds);
    tableDic.clear();
    for (const PathPolygon& area : mTableAreas)
    {
        const FPVector center(area.Center().X, 0, area.Center().Y);
        // The entry is created before any station is tested, so an area without stations still
        // appears, with an empty list. The keys are addresses of elements of mTableAreas.
        std::vector<AbstractContainer*>& tables = tableDic[&area];
        for (AbstractContainer* const candidate : candidates)
        {
            const auto* const station = As<Station>(candidate);
            if (station && !LatticeManager::Instance()->IsCorner(*station, center) && StandsIn(*station, area))
                tables.push_back(candidate);
        }
    }
}

void PolyPathFindingManager::GetExchangeTable(std::vector<std::vector<AbstractContainer*>>& tableList) const
{
    constexpr auto Kinds = KindTraits::With<KindTraits::ExchangesFood>(
        {ContainerType::ChoppingBoard, ContainerType::Table, ContainerType::Convey});
    const auto candidates = AiTool::GetContainerList(Kinds);
    tableList.clear();

    // Groups are numbered from 0; one whose number is not below their count is never listed.
    for (int number = 0; number < static_cast<int>(mExchangeTables.size()); ++number)
    {
        const std::vector<PathPolygon>* const group = mExchangeTables.Find(number);
        if (!group)
            continue;
        // A group that exists gets a list even if no table stands in it, while a missing number
        // gets none. An index can therefore differ from the group's number: with groups 0, 2 and
        // 3, numbers 0 to 2 are tried and group 2 ends up at index 1.
        std::vector<AbstractContainer*>& tables = tableList.emplace_back();
        for (const PathPolygon& polygon : *group)
            std::ranges::copy_if(candidates, std::back_inserter(tables),
                                 [&](auto* table) { return StandsIn(*table, polygon); });
    }
}

void PolyPathFindingManager::GetTablePoly(AbstractMoveable* player, std::vector<const PathPolygon*>& polygons) const
{
    polygons.clear();
    for (const PathPolygon& area : mTableAreas)
    {
        // The pointers lead into mTableAreas and hold only as long as its elements do.
        if (StandsIn(*player, area))
            polygons.push_back(&area);
    }
}

void PolyPathFindingManager::GetTables(AbstractMoveable* player, std::vector<AbstractContainer*>& retBuffer) const
{
    const auto stations = MoveableManager::Instance()->GetAllStation();
    retBuffer.assign(stations.begin(), stations.end());
    // The buffer first holds every station and is then narrowed in place.
    KeepTablesAround(player, retBuffer);
}

PooledList<AbstractContainer*> PolyPathFindingManager::GetTables(AbstractMoveable* player) const
{
    using enum ContainerType;
    constexpr std::array Kinds{CustomerTable, Stove, Sink, ChoppingBoard, Bin, Convey, Table};
    auto tables = AiTool::GetContainerList(Kinds);
    KeepTablesAround(player, tables);
    return tables;
}

bool PolyPathFindingManager::GetPathWay(AbstractMoveable* moveable, FPVector2 start, FPVector2 end)
{
    return mSearch.GetWay(mAllPolys, moveable->GetGuid(), start, end);
}

void PolyPathFindingManager::GetPathNodes(AbstractMoveable* moveable, FPVector2 position, FP radius,
                                          std::vector<PathNode>& pathNodeList)
{
    const FPVector2 start = moveable->Position().ToXZ();
    // The returned bool is not needed, since a failed search leaves Result() empty.
    GetPathWay(moveable, start, position);
    PolygonSearch::SetPathPoint(Result(), pathNodeList);
    // At most one node is dropped, and a lone node stays even within the radius, so the goal
    // itself is not lost.
    if (pathNodeList.size() > 1 && FPVector2::Distance(start, pathNodeList.front().node) < radius)
        pathNodeList.erase(pathNodeList.begin());
}

std::span<const FPVector2> PolyPathFindingManager::SortReachPos(int target, AbstractMoveable* moveable)
{
    const FPVector2 pos = moveable->Position().ToXZ();
    // The lookup is shared with the const methods, but the points belong to this non-const object
    // and are sorted in place. GetReachPos returns the new order from then on.
    auto* const found = const_cast<ApproachPoints*>(FindApproachPoints(target, pos));
    if (!found)
        return {};
    const std::span<FPVector2> points = std::span(found->points).first(found->count);
    // An insertion sort moves a point only past farther ones, so points at equal distance keep the
    // order of the previous call.
    InsertionSort(points,
                  [&](FPVector2 a, FPVector2 b) { return FPVector2::Distance(a, pos) < FPVector2::Distance(b, pos); });
    return points;
}

bool PolyPathFindingManager::CheckLineCrossThePoly(FPVector2 start, FPVector2 end, int polyId)
{
    const auto obstacle =
        std::ranges::find(mObstacles, polyId, [](const Obstacle& one) { return one.polygon.Owner(); });
    // A guid that owns no obstacle blocks nothing.
    if (obstacle == mObstacles.end())
        return false;
    // The polygon may still show where a moving station was, so it has to be renewed before the
    // test.
    obstacle->Refresh();
    return obstacle->polygon.Blocks(start, end);
}

void PolyPathFindingManager::AddPath(int target, FPVector2 start, std::span<const PathNode> path)
{
    if (!MoveComponentManager::Instance()->CheckFixBezierMove())
        mCache.AddPath(target, start, path);
}

std::span<const PathNode> PolyPathFindingManager::GetPath(int target, FPVector2 start) const
{
    // Stored paths are only held back here; this call does not erase them.
    if (MoveComponentManager::Instance()->CheckFixBezierMove())
        return {};
    return mCache.GetPath(target, start);
}

// The first region in order that has points and fits the position wins, even if a later one fits
// too. A position in a linked region is enough, so the points may lie in a region other than the
// walker's. This is stricter than CheckCanReachTarget, which can say yes where this gives null.
const ApproachPoints* PolyPathFindingManager::FindApproachPoints(int target, FPVector2 pos) const
{
    for (const PathRegion& region : mRegions)
    {
        const ApproachPoints* const points = ApproachPointsIn(region, target);
        if (points && IsInOrLinkedTo(region, pos))
            return points;
    }
    return nullptr;
}

bool PolyPathFindingManager::CanRideTo(const PathRegion& region, FPVector2 pos) const
{
    if (IsInLinkedRegion(region, pos))
        return true;
    // Off the platforms a walker is taken to reach every region, joined or not; its route fails later.
    const NodeLink* const link = mLinks.LinkAt(pos);
    // Regions are matched by address. The lookup relies on mLinkReach having an entry for the path
    // id of every link that LinkAt can return.
    return !link || std::ranges::count(mLinkReach.Find(link->PathId())->regions, &region) > 0;
}

bool PolyPathFindingManager::CanReachOnPlatform(int target, FPVector2 pos) const
{
    // The search runs backwards, so among nested regions that contain the point the last listed
    // one is asked.
    const auto region = std::find_if(mRegions.rbegin(), mRegions.rend(),
                                     [&](const PathRegion& one) { return one.polygon.Contains(pos); });
    if (region != mRegions.rend() && std::ranges::count(region->linkedStations, target) > 0)
        return true;
    // A miss in the region is not final: the platform at the point, if there is one, has its own
    // list of stations.
    const NodeLink* const link = mLinks.LinkAt(pos);
    return link && std::ranges::count(mLinkReach.Find(link->PathId())->stations, target) > 0;
}

void PolyPathFindingManager::KeepTablesAround(AbstractMoveable* player, std::vector<AbstractContainer*>& tables) const
{
    PooledList<const PathPolygon*> areas;
    GetTablePoly(player, areas);
    const auto isElsewhere = [&](const AbstractContainer* table)
    {
        // With no area around the player this holds for every table, so the list ends up empty.
        return std::ranges::none_of(areas,
                                    [&](const PathPolygon* area) { return area->Contains(table->Position().ToXZ()); });
    };
    std::erase_if(tables, isElsewhere);
}

} // namespace brigade
