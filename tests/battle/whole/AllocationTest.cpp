/*
 * Plays a recorded battle step by step and notes the steps that allocate memory. Making the
 * recording plays the battle a first time, which fills the pools; the second run must then manage
 * without allocating until its last step.
 */
#include "core/Debugger.h"
#include "support/AllocationCount.h"
#include "support/battle/Recording.h"
#include "support/battle/SampleTables.h"

#include "PB_MapStationData.pb.h"

#include <gtest/gtest.h>

namespace brigade
{

namespace
{

std::vector<int> AllocatingSteps(LocalBattle& battle, const Recording& recording)
{
    std::vector<int> steps;
    while (!battle.IsOver())
    {
        // A fresh count for each step, read before the push_back, so that the growth of the list
        // itself is left out.
        const AllocationCount allocations;
        recording.PlayStep(battle);
        if (allocations.SoFar() > 0)
            steps.push_back(battle.Step() - 1);
    }
    return steps;
}

TEST(Allocation, NoStepOfASecondRunAllocatesBeforeTheEnd)
{
    // The flag outlives the test, so its old value is kept here and put back after the run.
    const bool wasDebugLog = Debugger::isDebugLog.exchange(false);
    SampleTables tables(BRIGADE_SAMPLE_FILES);
    tables.UseTestTables(); // another battle may take another object from a pool, with less room in its lists
    const auto map = tables.MapOf(Stages::ScoreRace);
    const Recording recording = Recording::OfFirstKitchen(map);
    LocalBattle battle(map, {});
    const auto steps = AllocatingSteps(battle, recording);
    Debugger::isDebugLog = wasDebugLog;
    EXPECT_EQ(steps, std::vector{battle.Step() - 1}) << "only the last one, which writes the report";
}

} // namespace

} // namespace brigade
