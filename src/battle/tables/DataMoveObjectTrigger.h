#pragma once

#include "core/OrderedMap.h"
#include "fixedpoint/FP.h"

#include <string>
#include <vector>

namespace RES
{
class PB_MoveObjectTrigger;
} // namespace RES

namespace brigade
{

/// What a triggered mover does from one state. States are the numbers of S0 to S20; times are milliseconds.
struct StateInfo
{
    FP monitorTime;                   ///< the wait before the first run
    std::vector<int> pathIndexList;   ///< the paths to run, in order
    std::vector<FP> delayTimeList;    ///< the wait before each run
    std::vector<FP> durationTimeList; ///< the length of each run
    int nextState = 0;
};

/// The moves that one trigger causes.
struct TriggerMoveGroup
{
    std::string key;
    OrderedMap<int, StateInfo> stateInfoDic; ///< by the mover's current state
};

/// A trigger row of a mover, parsed from its texts.
class DataMoveObjectTrigger
{
public:
    /// Throws std::invalid_argument for a malformed text.
    explicit DataMoveObjectTrigger(const RES::PB_MoveObjectTrigger& row);

    const RES::PB_MoveObjectTrigger& DB() const { return mRow; }

    /// The groups by their keys.
    const OrderedMap<std::string, TriggerMoveGroup>& GroupDic() const { return mGroups; }

private:
    const RES::PB_MoveObjectTrigger& mRow;
    OrderedMap<std::string, TriggerMoveGroup> mGroups;
};

} // namespace brigade
