/*
 * Measures a map's records against fixed limits, in two independent checks that leave the map
 * unchanged. The first descends through nested records by overloads of Fits until it reaches plain
 * lengths, and reports the key of a record with one beyond reach. The second adds up the work of
 * giving the plane areas their event points and tells whether the total is too great. Both stop
 * early once the answer is settled.
 */
#include "battle/map/MapCheck.h"

#include "battle/ai/navigation/PathType.h"
#include "battle/map/AreaData.h"
#include "battle/map/movers/MoveTypes.h"
#include "battle/stages/items/ItemType.h"

#include <algorithm>

#include "PB_MapStationData.pb.h"

namespace brigade
{
namespace
{

/// For each kind of record, whether all its lengths are within reach; remembers the innermost key that is not.
class ReachCheck
{
public:
    std::optional<std::string> offender;

    template <class... Records>
    bool All(const Records&... records)
    {
        // The fold stops at the first failure, so the order of the arguments decides which of
        // several offenders is found.
        return (Fits(records) && ...);
    }

private:
    template <class... Fields>
    bool Named(const std::string& key, const Fields&... fields)
    {
        if (All(fields...))
            return true;
        // The fields were checked first, so a nested record has already stored its key and the
        // outer one must not replace it. If B inside A fails, B stays.
        offender = offender.value_or(key);
        return false;
    }

    template <class Record>
    bool Fits(const google::protobuf::RepeatedPtrField<Record>& records)
    {
        return std::all_of(records.begin(), records.end(), [this](const Record& record) { return Fits(record); });
    }

    // Both ends are allowed. Two comparisons avoid an absolute value, which the smallest int does
    // not have.
    bool Fits(int tenths) { return -MapCheck::Reach <= tenths && tenths <= MapCheck::Reach; }
    bool Fits(const PB_MapDataVec3& vector) { return All(vector.x(), vector.y(), vector.z()); }
    bool Fits(const PB_MapPositionInfo& placement) { return Fits(placement.position()); }
    bool Fits(const PB_MapDTMInfo& box) { return Fits(box.dtmsize()); }
    bool Fits(const PB_MapBezierInfo& path) { return All(path.pos(), path.points()); }
    // The fixed name stands in the place of a key in the report.
    bool Fits(const PB_MapStationData::PB_MapWorkAreaInfo& area) { return FitsOnFloor("work area", area.edgepoints()); }
    bool Fits(const PB_MapPlayer& slot) { return Named(slot.key(), slot.pos()); }
    bool Fits(const PB_MapNpc& npc) { return Fits(npc.npc()); }

    bool Fits(const PB_MapItem& item)
    {
        // Below the floor, a deadly plane is nothing but a height.
        const bool isAbyss =
            static_cast<MapItemType>(item.itemtype()) == MapItemType::Death && item.pos().position().y() < 0;
        return isAbyss || Named(item.key(), item.pos(), item.dtm());
    }

    bool Fits(const PB_MapStation& station)
    {
        return Named(station.key(), station.pos(), station.dtm(), station.attachpoint());
    }

    bool Fits(const PB_MapEventDataList& area)
    {
        const auto fits = [this](const PB_MapEventDataList& record)
        { return Named(record.key(), record.position(), record.points_1(), record.eventpoints()); };
        // Each child is named on its own, so the report gives the child's key rather than its
        // parent's. The descent covers one level of children.
        return fits(area) && std::all_of(area.childarea().begin(), area.childarea().end(), fits);
    }

    bool Fits(const PB_MapPathDataList& path)
    {
        switch (static_cast<PathType>(path.pathtype()))
        {
        case PathType::Block:
            // A polyx below 1 means that the corner points describe the block; from 1 on it is a
            // rectangle of sizes and offsets, and the points are not looked at.
            return path.polyx() < 1 ? FitsOnFloor(path.key(), path.points_1()) : FitsRectangle(path);
        case PathType::Area:
        case PathType::Exchange:
            return FitsOnFloor(path.key(), path.points_1());
        case PathType::Link:
            return FitsRectangle(path);
        }
        return true;
    }

    bool Fits(const PB_MapMoveDataList& mover)
    {
        const auto type = static_cast<MoveType>(mover.movetype());
        // The mover's own position and box are checked only for these two types, and only without
        // a station of its own.
        const bool hasOwnBody = !mover.has_selfstation() && (type == MoveType::Plane || type == MoveType::Station);
        return Named(mover.key(), mover.path(), mover.selfstation(), mover.children(), mover.childitems()) &&
               (!hasOwnBody || Named(mover.key(), mover.pos(), mover.dtm()));
    }

    bool FitsRectangle(const PB_MapPathDataList& path)
    {
        return Named(path.key(), path.polyx(), path.polyy(), path.offsetx(), path.offsetz());
    }

    /// For a polygon whose corners have no height.
    bool FitsOnFloor(const std::string& key, const google::protobuf::RepeatedPtrField<PB_MapDataVec3>& corners)
    {
        return std::all_of(corners.begin(), corners.end(),
                           [&](const PB_MapDataVec3& corner) { return Named(key, corner.x(), corner.z()); });
    }
};

/// How many squares a step looks at when it gives an area its event points anew.
int EventSquaresOf(const PB_MapEventDataList& area)
{
    EventPoints::Polygon polygon;
    const AreaData placed(area);
    EventPoints::Place(placed.FixPlaneArea(), placed.CreateTransMatrix(), polygon);
    return EventPoints::CountSquares(polygon);
}

} // namespace

std::optional<std::string> MapCheck::FindOutOfReach(const PB_MapStations& map, FightMode mode)
{
    ReachCheck check;
    check.All(map.stations(), map.players(), map.npcs(), map.items(), map.movedatalist(), map.mapeventlist(),
              map.mappathlist(), map.workareas());
    // These items are checked in this mode alone. An offender found above is kept, since Named
    // never replaces one.
    if (mode == FightMode::Endless)
        check.All(map.challengeitems());
    return check.offender;
}

bool MapCheck::HasTooManyEventPoints(const PB_MapStations& map)
{
    // Corners of all top-level Block areas, needed in full before the loop below, because each
    // square is charged with them. The sums have 64 bits, as a product of two counts can exceed an
    // int.
    int64_t blockCorners = 0;
    for (const PB_MapEventDataList& area : map.mapeventlist())
        if (static_cast<AreaType>(area.pathtype()) == AreaType::Block)
            blockCorners += area.points_1_size();

    int64_t squares = 0;
    int64_t edgeTests = 0;
    // Adds to the running totals as well as answering, so many small areas can exceed a limit
    // together. An area of 4 corners and 100 squares, with 6 block corners on the map, adds 100 *
    // (4 + 6) = 1000 edge tests. Reaching a limit exactly is still allowed.
    const auto exceeds = [&](const PB_MapEventDataList& area)
    {
        const int64_t added = EventSquaresOf(area);
        squares += added;
        edgeTests += added * (area.points_1_size() + blockCorners);
        return squares > MostEventPoints || edgeTests > MostEdgeTests;
    };
    return std::any_of(map.mapeventlist().begin(), map.mapeventlist().end(),
                       [&](const PB_MapEventDataList& area)
                       {
                           // Children of a plane area are counted whatever their own type; areas
                           // of other types are skipped together with their children.
                           return static_cast<AreaType>(area.pathtype()) == AreaType::Plane &&
                                  (exceeds(area) ||
                                   std::any_of(area.childarea().begin(), area.childarea().end(), exceeds));
                       });
}

} // namespace brigade
