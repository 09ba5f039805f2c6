// The lattice's questions about stations.

#include "battle/ai/navigation/PolyPathFindingManager.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/RandomManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/Station.h"
#include "battle/map/LatticeManager.h"
#include "battle/map/bodies/PhysicsBoxComponent.h"
#include "battle/map/bodies/PhysicsHelper.h"
#include "core/Debugger.h"
#include "core/PooledList.h"
#include "fixedpoint/EngineVectorExtension.h"

#include <algorithm>

namespace brigade
{
namespace
{

// A side counts as fully covered when one station's bounding box holds both of its probe points. A
// single point means that the station merely touches the side.
constexpr int ProbesOfASide = 2;

bool IsListed(std::span<Station* const> stations, const Station* station)
{
    return std::ranges::find(stations, station) != stations.end();
}

// Turns a world direction back by the station's angle, because the probe points and ProbeSide work
// in the station's own frame.
Direction LocalSide(const Station& station, FPVector worldDirVec)
{
    return DirectionExtension::GetDirection(PhysicsHelper::InverseTransform(worldDirVec, station.Angle()));
}

/// The two sides that face a point of the station's own frame. On an axis the earlier quadrant wins.
std::pair<Direction, Direction> SidesFacing(FPVector local)
{
    // The comparisons include zero, so a point on an axis still gets two sides: (0, 1) gives PosX
    // and PosZ, (0, -1) gives NegX and NegZ, and the centre itself PosX and PosZ.
    if (local.Z >= 0)
        return {local.X >= 0 ? Direction::PosX : Direction::NegX, Direction::PosZ};
    return {local.X <= 0 ? Direction::NegX : Direction::PosX, Direction::NegZ};
}

FPVector2 CornerOf(const physics::AABB& box, Direction corner)
{
    // The box is flat: its Y bounds hold the world's Z. A direction that is no corner gives a
    // default point.
    switch (corner)
    {
    case Direction::NegXNegZ:
        return box.LowerBound;
    case Direction::NegXPosZ:
        return {box.LowerBound.X, box.UpperBound.Y};
    case Direction::PosXNegZ:
        return {box.UpperBound.X, box.LowerBound.Y};
    case Direction::PosXPosZ:
        return box.UpperBound;
    default:
        return {};
    }
}

} // namespace

// Looks through one cell, the point's own, so a station is found if that cell lists it. Null means
// either that no box there covers the point or that the point lies outside the lattice.
Station* LatticeManager::GetStationAtPoint(FPVector point)
{
    const Grid* const grid = GetGridByPos(point.X, point.Z);
    if (!grid)
        return nullptr;
    for (Station* station : grid->Stations())
        if (PhysicsHelper::AABBContainsPoint(station->BoundingBox(), point))
            return station;
    return nullptr;
}

int LatticeManager::GetStationsInRange(FPVector center, FP radius, Stations& stations,
                                       FunctionRef<bool(Station*)> filter, bool includeCorner)
{
    // Remembered because the list may already hold stations. Sorting mixes old and new ones, so
    // the returned count does not say where the new ones stand.
    const size_t before = stations.size();
    VisitBlock(BlockAround(center, radius, radius),
               [&](const Grid& grid)
               {
                   // Stations are taken by cell, without a distance test, so one that merely
                   // reaches into an outer cell counts too. One that spans several cells turns up
                   // in each, and IsListed keeps it to one entry. IsCorner comes last because it
                   // probes the station's sides. That may create cells while this visit runs, but
                   // the pool holds them by pointer, so the current one stays valid.
                   for (Station* station : grid.Stations())
                       if ((!filter || filter(station)) && !IsListed(stations, station) &&
                           (includeCorner || !IsCorner(*station, center)))
                           stations.push_back(station);
               });

    // Equal guids are the same station, so ties do not matter.
    std::ranges::sort(stations, {}, [](const Station* station) { return station ? station->GetGuid() : 0; });
    return static_cast<int>(stations.size() - before);
}

void LatticeManager::GetStationsInRange(FPVector center, FP radius, Stations& stations)
{
    stations.clear();
    VisitBlock(BlockAround(center, radius, radius), [&](const Grid& grid)
               { stations.insert(stations.end(), grid.Stations().begin(), grid.Stations().end()); });
}

int LatticeManager::Comparison(const Station& a, const Station& b)
{
    // Subtracts two truth values instead of the guids, whose difference could overflow. Guids 7
    // and 3 give 1 - 0 = 1, equal ones 0 - 0 = 0.
    return (a.GetGuid() > b.GetGuid()) - (a.GetGuid() < b.GetGuid());
}

Station* LatticeManager::GetNearestEmptyStation(const Station& station, std::span<const ContainerType> tags)
{
    PooledList<AbstractContainer*> candidates;
    // Walks the kinds from the back of the list and stops at the first that yields a station, even
    // if one of another kind stands nearer.
    for (auto tag = tags.rbegin(); tag != tags.rend(); ++tag)
    {
        Station* nearest = nullptr;
        FP nearestDistance;
        MoveableManager::Instance()->GetContainers(*tag, station.GetTeam(), candidates);
        for (AbstractContainer* container : candidates)
        {
            Station* const candidate = As<Station>(container);
            if (!candidate || candidate->HasContent())
                continue;
            const FP distance = FPVector::DistanceSq(candidate->Position(), station.Position());
            // The first candidate is taken without a comparison, as nearestDistance holds nothing
            // meaningful until then. The strict comparison keeps the earlier of two equally
            // distant ones, so the order in which GetContainers lists them decides. Squared
            // distances are enough to tell which is nearer.
            if (!nearest || distance < nearestDistance)
            {
                nearest = candidate;
                nearestDistance = distance;
            }
        }
        if (nearest)
            return nearest;
    }
    return nullptr;
}

bool LatticeManager::IsCanInteractive(const Station* station) const
{
    return station && PolyPathFindingManager::Instance()->IsCanInteractive(station->GetGuid());
}

// The basis of the neighbour look-ups by side. The probe points of the side are moved into the
// world, and the stations in the cells around them are tested against both. A station that spans
// several cells is reported once for each until visit answers true, so visit must cope with
// repeats, and also with a count of 0.
void LatticeManager::ProbeSide(const Station& station, Direction localDir, FunctionRef<bool(Station*, int)> visit)
{
    const PhysicsBoxComponent* const box = station.GetPhysicsBoxComponent();
    // A station without a box has no probe points and so no neighbours. When there are any, two
    // are read below.
    const std::span<const FPVector> probes = box ? box->NextAthPoint(localDir) : std::span<const FPVector>();
    if (probes.empty())
        return;

    const FPVector center = station.Position();
    const FPVector first = PhysicsHelper::TransformPoint(center, station.Angle(), probes[0]);
    const FPVector second = PhysicsHelper::TransformPoint(center, station.Angle(), probes[1]);
    // Half the distance between the probes, so that the square around their midpoint contains
    // both. Probes at (-0.4, 0.6) and (0.4, 0.6) give the midpoint (0, 0.6) and a reach of 0.4.
    const FP reach = (first - second).Magnitude() / 2;

    // VisitBlock cannot be stopped early; once this is set, the remaining stations are passed
    // over.
    bool isDone = false;
    VisitBlock(BlockAround((first + second) / 2, reach, reach),
               [&](const Grid& grid)
               {
                   for (Station* other : grid.Stations())
                   {
                       if (isDone || other == &station)
                           continue;
                       const physics::AABB bounds = other->BoundingBox();
                       // Adds up the two tests to 0, 1 or 2 covered points.
                       isDone = visit(other, PhysicsHelper::AABBContainsPoint(bounds, first) +
                                                 PhysicsHelper::AABBContainsPoint(bounds, second));
                   }
               });
}

Station* LatticeManager::GetNextStation(const Station& station, Direction dir, bool isLocal)
{
    // A world direction goes through the vector overload, which converts it and comes back here
    // with isLocal set, so the detour happens once.
    if (!isLocal)
        return GetNextStation(station, DirectionExtension::GetFPVector(dir));

    Station* next = nullptr;
    // One station must cover both points. Two stations that each cover half of the side give null,
    // though GetNearStation would list both.
    ProbeSide(station, dir,
              [&](Station* other, int covered)
              {
                  if (covered == ProbesOfASide)
                      next = other;
                  return next != nullptr;
              });
    return next;
}

Station* LatticeManager::GetNextStation(const Station& station, FPVector worldDirVec)
{
    return GetNextStation(station, LocalSide(station, worldDirVec), true);
}

void LatticeManager::GetNearStation(const Station& station, FPVector worldDirVec, Stations& outStations)
{
    GetDirStations(station, LocalSide(station, worldDirVec), outStations, false);
}

void LatticeManager::GetDirStations(const Station& centerStation, Direction localDir, Stations& outStations,
                                    bool isComplete)
{
    ProbeSide(centerStation, localDir,
              [&](Station* other, int covered)
              {
                  // Also stops a station met again in another cell from being appended twice. With
                  // isComplete, one that is already listed does not end the search, which goes on
                  // to the next station that covers the side.
                  if (covered < (isComplete ? ProbesOfASide : 1) || IsListed(outStations, other))
                      return false;
                  outStations.push_back(other);
                  return isComplete;
              });
}

bool LatticeManager::IsCorner(const Station& station)
{
    const auto isCovered = [&](Direction side) { return GetNextStation(station, station.GetDirVec(side)) != nullptr; };
    // One side of each axis is needed. A station in a straight row, with neighbours at PosX and
    // NegX alone, is no corner.
    return (isCovered(Direction::PosX) || isCovered(Direction::NegX)) &&
           (isCovered(Direction::PosZ) || isCovered(Direction::NegZ));
}

bool LatticeManager::IsCorner(const Station& station, FPVector pos)
{
    FPVector offset = pos - station.Position();
    // Height must not take part in choosing the sides. For an unturned station at (4, 0) and a
    // position at (2, 3) the offset is (-2, 3), so NegX and PosZ are probed.
    offset.Y = 0;
    const auto [first, second] = SidesFacing(PhysicsHelper::InverseTransform(offset, station.Angle()));
    return GetNextStation(station, first, true) && GetNextStation(station, second, true);
}

Station* LatticeManager::GetCornerStation(const Station& station, Direction corner)
{
    const FPVector point = EngineVectorExtension::ToYZero3D(CornerOf(station.BoundingBox(), corner));
    // The unit is measured along the line from the station's position through the corner. For a
    // box from -0.5 to 0.5 around the origin, the corner (0.5, 0.5) moves by about 0.71 on each
    // axis to (1.21, 1.21), inside a diagonal neighbour of the same size.
    return GetStationAtPoint(point + (point - station.Position()).Normalized());
}

void LatticeManager::GetNeighborStation(const Station& station, Stations& outStations, bool isSameTeam,
                                        bool isContainNoTeam)
{
    outStations.clear();
    for (const Direction side : DirectionExtension::Sides)
        GetNearStation(station, station.GetDirVec(side), outStations);
    std::erase_if(outStations,
                  [&](const Station* found) { return !CheckNearStation(found, station, isSameTeam, isContainNoTeam); });
}

void LatticeManager::Get4CornerStation(const Station* station, Stations& outStations, bool isSameTeam,
                                       bool isContainNoTeam)
{
    // Without a station the list stays as it is; not even the filter below runs.
    if (!station)
        return;
    for (const Direction corner : DirectionExtension::Corners)
        outStations.push_back(GetCornerStation(*station, corner));
    // Also removes the nulls that GetCornerStation gave for empty corners. Duplicates are not
    // looked for, so a long neighbour that reaches round a corner can appear twice.
    std::erase_if(outStations, [&](const Station* found)
                  { return !CheckNearStation(found, *station, isSameTeam, isContainNoTeam); });
}

void LatticeManager::GetAroundStation(const Station& station, Stations& outStations)
{
    GetNeighborStation(station, outStations, false, true);
    // Must be taken between the two calls. It stays right afterwards because the side stations
    // have already passed the same check that Get4CornerStation applies to the whole list.
    const int neighborCount = static_cast<int>(outStations.size());
    Get4CornerStation(&station, outStations, false, true);
    SortAroundStation(outStations, neighborCount);
}

void LatticeManager::SortAroundStation(Stations& stations, int neighborCount)
{
    PooledList<std::pair<int, Station*>> keyed;
    for (int i = 0; i < std::ssize(stations); ++i)
    {
        // With neighborCount 2 and the list A, B, C, D the ranks are 100, 101, 10 and 11. If A and
        // C are corners, B and D turn to -101 and -11, and the order becomes B, D, C, A. The two
        // groups stay apart while at most 90 stations follow the first neighborCount.
        const int rank = i < neighborCount ? 100 + i : 10 + i - neighborCount;
        // IsCorner is asked once per entry here rather than in the comparisons, since it probes
        // the lattice. A null counts as no corner.
        keyed.emplace_back(stations[i] && IsCorner(*stations[i]) ? rank : -rank, stations[i]);
    }
    std::ranges::stable_sort(keyed, {}, [](const auto& entry) { return entry.first; });
    std::ranges::transform(keyed, stations.begin(), [](const auto& entry) { return entry.second; });
}

bool LatticeManager::CheckNearStation(const Station* found, const Station& self, bool isSameTeam, bool isContainNoTeam)
{
    if (!found || found->GetGuid() == self.GetGuid())
        return false;
    // isContainNoTeam matters only together with isSameTeam; without that, any other station
    // passes.
    return !isSameTeam || found->GetTeam() == self.GetTeam() || (isContainNoTeam && found->GetTeam() == Team::NoTeam);
}

bool LatticeManager::CheckNearStation(const Station* found, const Station* self, std::span<Station* const> listed,
                                      bool isSameTeam, bool isContainNoTeam)
{
    // The null test has to come first, as the last check compares guids. Without self, no station
    // is left out for being the asking one.
    return found && !IsListed(listed, found) && (!self || CheckNearStation(found, *self, isSameTeam, isContainNoTeam));
}

void LatticeManager::GetNeighborStation(FPVector pos, Stations& outStations)
{
    GetNeighborStation(CellOf(pos.X, pos.Z), outStations);
}

void LatticeManager::GetNeighborStation(CellIndex cell, Stations& outStations)
{
    outStations.clear();
    AppendStationsBeyond(cell, DirectionExtension::Sides, outStations);
}

void LatticeManager::Get4CornerStation(FPVector pos, Stations& outStations)
{
    Get4CornerStation(CellOf(pos.X, pos.Z), outStations);
}

void LatticeManager::Get4CornerStation(CellIndex cell, Stations& outStations)
{
    AppendStationsBeyond(cell, DirectionExtension::Corners, outStations);
}

void LatticeManager::GetAroundStation(FPVector pos, Stations& outStations)
{
    GetNeighborStation(pos, outStations);
    const int neighborCount = static_cast<int>(outStations.size());
    Get4CornerStation(pos, outStations);
    SortAroundStation(outStations, neighborCount);
}

// The filter sees outStations as it grows, so a station that lies in several of the cells enters
// once. It also refuses the nulls that GetDirStation offers for empty cells.
void LatticeManager::AppendStationsBeyond(CellIndex cell, std::span<const Direction> directions, Stations& outStations)
{
    for (const Direction direction : directions)
        GetDirStation(cell, {1, 1}, DirectionExtension::GetFPVector(direction), outStations,
                      [&](Station* station, Grid&) { return station && !IsListed(outStations, station); });
}

void LatticeManager::GetDirStation(CellIndex start, CellIndex size, FPVector dir, Stations& outStations,
                                   FunctionRef<bool(Station*, Grid&)> filter)
{
    VisitBlock(BlockBeyond(start, size, dir),
               [&](Grid& grid)
               {
                   // For an empty cell the filter is called with a null station, so it must be
                   // able to take one. Without a filter, null and stations alike are appended,
                   // repeats included.
                   if (grid.Stations().empty() && (!filter || filter(nullptr, grid)))
                       outStations.push_back(nullptr);
                   for (Station* station : grid.Stations())
                       if (!filter || filter(station, grid))
                           outStations.push_back(station);
               });
}

FPVector LatticeManager::GetAroundEmptyPos(const Station& station)
{
    const int firstAngle = RandomManager::Instance()->Range(0, 7, station.GetTeam()) * 45;
    const FPVector center = station.Position();

    // Ends at the latest outside the lattice, where no station is found.
    for (FP distance = FP::Ratio(3, 2);; distance += 1)
    {
        for (int angle = firstAngle; angle < 360; angle += 45)
        {
            // Only the signs of sine and cosine are used, so a ring is a square rather than a
            // circle: at distance 1.5, an angle of 45 gives an offset of (1.5, 1.5) and 225 gives
            // (-1.5, -1.5).
            const FPVector candidate(center.X + distance * FP::Sign(FPMath::Sin(angle)), 0,
                                     center.Z + distance * FP::Sign(FPMath::Cos(angle)));
            if (!GetStationAtPoint(candidate))
                return candidate;
        }
    }
}

FPVector LatticeManager::GetAroundEmptyPos(FPVector pos)
{
    return GetAroundEmptyPos(CellOf(pos.X, pos.Z), {1, 1});
}

FPVector LatticeManager::GetAroundEmptyPos(CellIndex origin, CellIndex size)
{
    constexpr int directionCount = 8;
    EvolutionManager::LogTrack(TraceId::LatticeAroundEmptyPos);
    // Drawn once, before any cell is looked at, so the number of draws does not depend on the map.
    // It decides where the round begins; all eight directions can still be tried.
    const int first = RandomManager::Instance()->Range(1, directionCount + 1, Team::NoTeam);

    for (int i = 0; i < directionCount; ++i)
    {
        // Keeps the value within 1 to 8 while going round: from first = 7 the directions are 7, 8,
        // 1, 2 and so on.
        const auto direction = static_cast<Direction>((first - 1 + i) % directionCount + 1);
        const Grid* lastEmpty = nullptr;
        VisitBlock(BlockBeyond(origin, size, DirectionExtension::GetFPVector(direction)),
                   [&](const Grid& grid)
                   {
                       // Overwritten by each further empty cell, so the one in the highest column,
                       // and there in the highest row, is chosen.
                       if (grid.Stations().empty())
                           lastEmpty = &grid;
                   });
        if (lastEmpty)
            return EngineVectorExtension::ToYZero3D(lastEmpty->GetPos());
    }

    Debugger::LogError("[GetAroundEmptyPos] ({0}, 0, {1}) NoEmptyPos!!!", origin.x, origin.z);
    // The caller still gets a position, though an occupied surrounding: for a block it is the
    // centre of the origin cell, not of the whole block.
    return EngineVectorExtension::ToYZero3D(GetPosByXZ(origin.x, origin.z));
}

} // namespace brigade
