#pragma once

#include "battle/kitchen/StationBuilder.h"
#include "battle/kitchen/StationType.h"

namespace brigade
{

class Station;

/// Makes the stations of a battle.
class StationFactory
{
public:
    /// A station of that kind, reset from the record, registered and announced. Null for walls and unknown kinds.
    static Station* Get(StationType type, const PB_MapStationData::PB_MapStation& record, bool isMoveStation,
                        int resId);

    /// The same for a station that is no part of the map; the view builds it from the resource.
    static Station* Get(const StationBuilder& builder, int resId);

    /// Whether there are stations of that kind.
    static bool Makes(StationType type);

    static StationBuilder GetStationBuilder() { return {}; }

    /// Unregisters a released station, which then goes back to its pool.
    static void Put(Station* station);
};

} // namespace brigade
