#include "support/battle/Kitchen.h"
#include "support/battle/ServeLog.h"

#include <gtest/gtest.h>

namespace brigade
{

namespace
{

RoomSetup OnlyRobots(int stage)
{
    return {.stage = stage, .robots = "0123", .mode = LockStepMode::Replay, .viewEvents = true};
}

/// benchmarks/RobotTable.cpp asks the same of a hundred seeds.
TEST(Robots, PlayEverySampleStageToItsEndAndKeepServing)
{
    for (const int stage : Stages::All)
    {
        SCOPED_TRACE(stage);
        ServeLog serves;
        Kitchen kitchen(OnlyRobots(stage));
        ASSERT_TRUE(serves.Watch(kitchen));
        ASSERT_FALSE(serves.teams.empty());
        for (const auto& [team, record] : serves.teams)
        {
            EXPECT_GE(record.dishes, stage == Stages::ScoreRace ? 5 : 1);
            EXPECT_LT(record.longestPause, Seconds(60));
        }
        EXPECT_EQ(kitchen.Errors(), "");
    }
}

// How well depends on how the game is tuned.
TEST(Robots, ServeInEverySampleStageByItsOwnNumbers)
{
    for (const int stage : Stages::All)
    {
        SCOPED_TRACE("stage " + std::to_string(stage));
        ServeLog serves;
        Kitchen kitchen(OnlyRobots(stage), {}, TablesOf::Sample);
        EXPECT_TRUE(serves.Watch(kitchen));
        EXPECT_GT(serves.Dishes(), 0) << "robots serve nothing";
        EXPECT_EQ(kitchen.Errors(), "");
    }
}

} // namespace

} // namespace brigade
