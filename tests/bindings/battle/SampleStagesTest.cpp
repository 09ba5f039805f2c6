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

/// benchmarks/PlayerTable.cpp asks the same of every stage and many seeds, with the sample's numbers as they stand.
TEST(SampleStages, TheMateAtTheCampNeitherDiesNorBurnsAnything)
{
    SampleTables tables(BRIGADE_SAMPLE_FILES);
    tables.UseTestTables();
    SampleScripts scripts;
    const auto map = tables.MapOf(Stages::Endless);
    for (int seed = 1; seed <= 10; ++seed)
    {
        SCOPED_TRACE(seed);
        const CapturedLog log;
        LocalBattle battle(
            map, {.stage = Stages::Endless, .seed = seed, .robots = "1", .randomEvents = true, .beforeInit = [&] {
                      scripts.SetUpRoom();
                  }});
        OrderCook beginner(battle, 0, Seconds(1.5), seed);
        MishapLog mishaps;
        while (!battle.IsOver())
        {
            if (seed % 2 == 0) // beside an idle player, the mate has both fires to himself
                beginner.Play();
            battle.Run();
            mishaps.Observe(battle);
        }
        EXPECT_EQ(mishaps.All().deaths, 0);
        EXPECT_EQ(mishaps.All().burnt, 0);
        EXPECT_FALSE(log.Has(LogLevel::Error, ""));
    }
}

} // namespace
} // namespace brigade
