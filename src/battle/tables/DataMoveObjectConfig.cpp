/*
 * Parses a mover's timetable and the travel times of its paths when the object is built. Periods
 * are split at ';', and each one is then taken apart from the outside in: end time, brackets,
 * first wait, steps. The list of period ends is filled along with the periods, so one index serves
 * both.
 */
#include "battle/tables/DataMoveObjectConfig.h"

#include "battle/tables/CellText.h"

#include "battleinfo.pb.h"

namespace brigade
{

namespace
{

/// Reads "end:(label,begin wait|path,wait,path,wait ...)".
MoveObjectPeriod ReadPeriod(CellText text, int index)
{
    // "60000:(a,500|1,200,2,300)" ends at 60000, waits 500 first, then runs path 1 with wait 200
    // and path 2 with wait 300.
    const CellText body = text.Field(':', 1).Inside();
    const std::vector<CellText> steps = body.Field('|', 1).Split(',');
    // Steps come in pairs, so an odd count would read past the end below. Refusing an empty list
    // keeps the paths from being empty.
    if (steps.empty() || steps.size() % 2 != 0)
        text.Fail();

    MoveObjectPeriod period;
    period.index = index;
    period.time = text.Field(':', 0).Int();
    period.beginWaitTime = body.Field('|', 0).Field(',', 1).Int();
    for (size_t i = 0; i < steps.size(); i += 2)
    {
        period.pathIndex.push_back(steps[i].Int());
        period.afterWaitTime.push_back(steps[i + 1].Int());
    }
    return period;
}

} // namespace

DataMoveObjectConfig::DataMoveObjectConfig(const RES::PB_MoveObjectConfig& row) : mRow(row)
{
    for (const CellText text : CellText(row.move_time_period()).Split(';'))
    {
        // The size before the insertion is the index, so it counts from 0.
        mPeriods.push_back(ReadPeriod(text, static_cast<int>(mPeriods.size())));
        mPeriodEnds.push_back(mPeriods.back().time);
    }

    // An entry is "path:time", but only its position tells which path it is for.
    for (const CellText entry : CellText(row.path_using_time()).Split(','))
        mPathTimes.emplace_back(entry.Field(':', 1).Int());
}

int DataMoveObjectConfig::Id() const
{
    return mRow.id();
}

int DataMoveObjectConfig::BattleInfoId() const
{
    return mRow.battle_info_id();
}

const std::string& DataMoveObjectConfig::ObjectName() const
{
    return mRow.object_name();
}

} // namespace brigade
