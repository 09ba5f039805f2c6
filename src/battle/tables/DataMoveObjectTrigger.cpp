/*
 * Parses a trigger row into groups of moves, each found by its key and then by the mover's current
 * state. The delays, durations and monitor times stand in separate texts of the row, so they are
 * read first into lookup tables. Each state entry then picks its values from these by path and by
 * state. The tables hold views into the row and live only during construction, while the groups
 * own their data.
 */
#include "battle/tables/DataMoveObjectTrigger.h"

#include "battle/tables/CellText.h"
#include "core/Debugger.h"

#include "battleinfo.pb.h"

namespace brigade
{

namespace
{

constexpr int LastMoverState = 20;
constexpr int NoMoverPath = -1;

/// The times that the groups of a row share.
struct TriggerTimes
{
    // Kept as text until a state uses the path, so a malformed pair for an unused path goes
    // unnoticed.
    OrderedMap<int, CellText> paths; ///< "delay,duration" by path
    OrderedMap<int, FP> monitors;    ///< by state
};

/// Reads "S0" to "S20".
int ReadMoverState(CellText text)
{
    const std::string_view name = text.Trimmed().Text();
    if (!name.starts_with('S'))
        text.Fail();
    const int state = CellText(name.substr(1)).Int();
    if (state < 0 || state > LastMoverState)
        text.Fail();
    return state;
}

/// Reads "path:delay,duration#..." and "state:time#...".
TriggerTimes ReadTriggerTimes(const RES::PB_MoveObjectTrigger& row)
{
    TriggerTimes times;
    for (const CellText entry : CellText(row.path_using_time()).SplitNonEmpty('#'))
        if (!times.paths.Add(entry.Field(':', 0).Int(), entry.Field(':', 1)))
            entry.Fail();

    // A text of just "-1" means no monitor times; without this test it would be refused, as it is
    // no state.
    if (row.monitor_time() != "-1")
        for (const CellText entry : CellText(row.monitor_time()).SplitNonEmpty('#'))
            if (!times.monitors.Add(ReadMoverState(entry.Field(':', 0)), entry.Field(':', 1).Int()))
                entry.Fail();
    return times;
}

void AddRun(StateInfo& move, int path, const TriggerTimes& times)
{
    // The three lists grow together, so one index serves a run's path, delay and duration. A path
    // without times is left out: silently for -1, with a logged error for others, and the
    // remaining runs are kept.
    if (const CellText* time = times.paths.Find(path))
    {
        move.pathIndexList.push_back(path);
        move.delayTimeList.emplace_back(time->Field(',', 0).Int());
        move.durationTimeList.emplace_back(time->Field(',', 1).Int());
    }
    else if (path != NoMoverPath)
        Debugger::LogError("Path using time data not found, pathIndex = {0}", path);
}

/// Reads "key:(state,path_path,next state|...)".
TriggerMoveGroup ReadTriggerGroup(CellText text, const TriggerTimes& times)
{
    TriggerMoveGroup group;
    group.key = text.Field(':', 0).Text();
    for (const CellText entry : text.Field(':', 1).Inside().SplitNonEmpty('|'))
    {
        // With times "1:100,500#2:0,300", the entry "S0,1_2,S1" runs path 1 after 100 for 500,
        // then path 2 after 0 for 300, and leads from state 0 to 1.
        const int state = ReadMoverState(entry.Field(',', 0));
        StateInfo move;
        // Empty pieces are dropped, so "S0,,S1" changes the state without a run.
        for (const CellText path : entry.Field(',', 1).SplitNonEmpty('_'))
            AddRun(move, path.Int(), times);
        // A state without a monitor time is no error; it keeps the default.
        if (const FP* monitorTime = times.monitors.Find(state))
            move.monitorTime = *monitorTime;
        move.nextState = ReadMoverState(entry.Field(',', 2));

        if (!group.stateInfoDic.Add(state, std::move(move)))
            entry.Fail();
    }
    return group;
}

} // namespace

DataMoveObjectTrigger::DataMoveObjectTrigger(const RES::PB_MoveObjectTrigger& row) : mRow(row)
{
    // Must come before the loop, since every group looks up its runs here.
    const TriggerTimes times = ReadTriggerTimes(row);
    for (const CellText text : CellText(row.state_info()).SplitNonEmpty('#'))
    {
        const TriggerMoveGroup group = ReadTriggerGroup(text, times);
        if (!mGroups.Add(group.key, group))
            text.Fail();
    }
}

} // namespace brigade
