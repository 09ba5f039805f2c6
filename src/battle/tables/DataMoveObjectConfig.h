#pragma once

#include "fixedpoint/FP.h"

#include <string>
#include <vector>

namespace RES
{
class PB_MoveObjectConfig;
} // namespace RES

namespace brigade
{

/// One period of a mover's timetable. Times are milliseconds.
struct MoveObjectPeriod
{
    int index = 0;                  ///< its position in the timetable
    int time = 0;                   ///< the stage time at which it ends
    int beginWaitTime = 0;          ///< the wait before its first move
    std::vector<int> pathIndex;     ///< the paths, run in a cycle; never empty
    std::vector<int> afterWaitTime; ///< the wait after each of them
};

/// The timetable of a mover, parsed from the texts of its row.
class DataMoveObjectConfig
{
public:
    /// Throws std::invalid_argument for a malformed text.
    explicit DataMoveObjectConfig(const RES::PB_MoveObjectConfig& row);

    int Id() const;
    int BattleInfoId() const;
    const std::string& ObjectName() const;

    /// The ends of the periods.
    const std::vector<int>& PeriodList() const { return mPeriodEnds; }
    const std::vector<MoveObjectPeriod>& MoveObjectPeriods() const { return mPeriods; }

    /// The travel time of each path, by its index.
    const std::vector<FP>& PathUsingTimes() const { return mPathTimes; }

private:
    const RES::PB_MoveObjectConfig& mRow;
    std::vector<int> mPeriodEnds;
    std::vector<MoveObjectPeriod> mPeriods;
    std::vector<FP> mPathTimes;
};

} // namespace brigade
