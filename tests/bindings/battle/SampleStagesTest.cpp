#include "support/CapturedLog.h"
#include "support/battle/LocalBattle.h"
#include "support/battle/MishapLog.h"
#include "support/battle/OrderCook.h"
#include "support/battle/SampleScripts.h"
#include "support/battle/SampleTables.h"

#include <gtest/gtest.h>

#include <PB_MapStationData.pb.h>

namespace brigade
{
namespace
{

/// What befalls the camp's mate, whom every second player only watches: he then has both fires to himself.
MishapLog::Record PlayAtTheCamp(SampleTables& tables, SampleScripts& scripts, int seed)
{
    SCOPED_TRACE(seed);
    const CapturedLog log;
    LocalBattle battle(tables.MapOf(Stages::Endless),
                       {.stage = Stages::Endless, .seed = seed, .robots = "1", .randomEvents = true, .beforeInit = [&] {
                            scripts.SetUpRoom();
                        }});
    OrderCook beginner(battle, 0, Seconds(1.5), seed);
    MishapLog mishaps;
    while (!battle.IsOver())
    {
        if (seed % 2 == 0)
            beginner.Play();
        battle.Run();
        mishaps.Observe(battle);
    }
    EXPECT_FALSE(log.Has(LogLevel::Error, ""));
    return mishaps.All();
}

/// benchmarks/PlayerTable.cpp asks the same of every stage and many seeds, with the sample's numbers as they stand.
TEST(SampleStages, TheMateAtTheCampNeitherDiesNorBurnsAnything)
{
    SampleTables tables(BRIGADE_SAMPLE_FILES);
    tables.UseTestTables();
    SampleScripts scripts;
    scripts.UseTestLines();
    for (int seed = 1; seed <= 10; ++seed)
    {
        const auto mishaps = PlayAtTheCamp(tables, scripts, seed);
        EXPECT_EQ(mishaps.deaths, 0) << seed;
        EXPECT_EQ(mishaps.burnt, 0) << seed;
    }
}

TEST(SampleStages, TheCampKnowsAllThatItsTablesName)
{
    SampleTables tables(BRIGADE_SAMPLE_FILES);
    SampleScripts scripts;
    for (const int seed : {1, 2})
        PlayAtTheCamp(tables, scripts, seed);
}

} // namespace
} // namespace brigade
