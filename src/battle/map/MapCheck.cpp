#include "battle/map/MapCheck.h"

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
        return (Fits(records) && ...);
    }

private:
    template <class... Fields>
    bool Named(const std::string& key, const Fields&... fields)
    {
        if (All(fields...))
            return true;
        offender = offender.value_or(key);
        return false;
    }

    template <class Record>
    bool Fits(const google::protobuf::RepeatedPtrField<Record>& records)
    {
        return std::all_of(records.begin(), records.end(), [this](const Record& record) { return Fits(record); });
    }

    bool Fits(int tenths) { return -MapCheck::Reach <= tenths && tenths <= MapCheck::Reach; }
    bool Fits(const PB_MapDataVec3& vector) { return All(vector.x(), vector.y(), vector.z()); }
    bool Fits(const PB_MapPositionInfo& placement) { return Fits(placement.position()); }
    bool Fits(const PB_MapDTMInfo& box) { return Fits(box.dtmsize()); }
    bool Fits(const PB_MapBezierInfo& path) { return All(path.pos(), path.points()); }
    bool Fits(const PB_MapStationData::PB_MapLinkLine& line) { return All(line.start(), line.end()); }
    bool Fits(const PB_MapStationData::PB_MapWorkAreaInfo& area) { return Named("work area", area.edgepoints()); }
    bool Fits(const PB_MapPlayer& slot) { return Named(slot.key(), slot.pos()); }
    bool Fits(const PB_MapNpc& npc) { return Fits(npc.npc()); }
    bool Fits(const PB_MapItem& item) { return Named(item.key(), item.pos(), item.dtm()); }

    bool Fits(const PB_MapStation& station)
    {
        return Named(station.key(), station.pos(), station.dtm(), station.attachpoint());
    }

    bool Fits(const PB_MapEventDataList& area)
    {
        return Named(area.key(), area.position(), area.points_1(), area.eventpoints(), area.childarea());
    }

    bool Fits(const PB_MapPathDataList& path)
    {
        return Named(path.key(), path.polyx(), path.polyy(), path.offsetx(), path.offsetz(), path.points_1(),
                     path.linkpolylines());
    }

    bool Fits(const PB_MapMoveDataList& mover)
    {
        return Named(mover.key(), mover.pos(), mover.dtm(), mover.path(), mover.selfstation(), mover.children(),
                     mover.childitems());
    }
};

} // namespace

std::optional<std::string> MapCheck::FindOutOfReach(const PB_MapStations& map)
{
    ReachCheck check;
    check.All(map.stations(), map.players(), map.npcs(), map.items(), map.challengeitems(), map.movedatalist(),
              map.mapeventlist(), map.mappathlist(), map.workareas());
    return check.offender;
}

} // namespace brigade
