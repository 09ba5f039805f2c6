#pragma once

#include "core/OrderedMap.h"

#include <vector>

namespace RES
{
class PB_BattleInfoEvent;
} // namespace RES

namespace brigade
{

/// How a random event chooses where its props fall.
enum class PropPosType : int
{
    FixPos = 0,
    RandomPos = 1,
    FixArea = 2
};

/// One kind of random event. A prop is the id of a missile; 0 is no prop, and -1 one from the stage's pool.
struct EventPosStruct
{
    PropPosType propPosType = PropPosType::FixPos;
    OrderedMap<int, OrderedMap<int, int>> fixPosConfig; ///< FixPos: area id, then point index, to prop
    int posCount = 0;                                   ///< RandomPos and FixArea: points to draw in each area
    std::vector<int> props;                             ///< RandomPos and FixArea: props to draw from
    std::vector<int> areaIds;                           ///< FixArea: areas to draw from
    int areaCount = 0;                                  ///< FixArea: areas to draw
};

/// The random events of a stage, parsed from the texts of its row.
class DataBattleInfoEvent
{
public:
    /// Throws std::invalid_argument for a malformed text.
    explicit DataBattleInfoEvent(const RES::PB_BattleInfoEvent& row);

    /// The events of a stage; null when it has none, or when its row is malformed, which is logged.
    static const DataBattleInfoEvent* GetDataEventByBattleInfoId(int battleInfoId);

    const RES::PB_BattleInfoEvent& DbBattleInfoEvent() const { return mRow; }

    /// The battle times at which an event is forced, in milliseconds.
    const std::vector<int>& FixTimeList() const { return mFixTimes; }

    /// The times without events: start, end, start, end ...
    const std::vector<int>& StopEventTimeSlot() const { return mStopSlots; }

    /// The kinds that each event number draws from; -1 serves every number without kinds of its own.
    const OrderedMap<int, std::vector<EventPosStruct>>& PropConfigGroup() const { return mGroups; }

private:
    const RES::PB_BattleInfoEvent& mRow;
    std::vector<int> mFixTimes;
    std::vector<int> mStopSlots;
    OrderedMap<int, std::vector<EventPosStruct>> mGroups;
};

} // namespace brigade
