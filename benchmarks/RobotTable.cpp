// RobotTable [SEEDS [STAGE]]: how well robots alone play each sample stage, over so many seeds.

#include "support/CapturedLog.h"
#include "support/battle/LocalBattle.h"
#include "support/battle/SampleTables.h"
#include "support/battle/ServeLog.h"

#include "PB_MapStationData.pb.h"

#include <algorithm>
#include <fmt/core.h>

using namespace brigade;

int main(int count, char** arguments)
{
    const int seeds = std::max(1, count > 1 ? std::atoi(arguments[1]) : 100);
    SampleTables tables(BRIGADE_SAMPLE_FILES);
    fmt::print("stage | dishes a team: least, median | seeds with 5 each | longest pause (seed) | errors\n");
    for (const int stage :
         count > 2 ? std::vector{std::atoi(arguments[2])} : std::vector(Stages::All.begin(), Stages::All.end()))
    {
        std::vector<int> dishes;
        std::pair<int, int> longestPause;
        int goodSeeds = 0, errors = 0;
        for (int seed = 1; seed <= seeds; ++seed)
        {
            const CapturedLog log;
            ServeLog serves;
            LocalBattle battle(tables.MapOf(stage), {.stage = stage, .seed = seed, .robots = "0123"});
            errors += !serves.Watch(battle) || log.Has(LogLevel::Error, "");
            bool isGood = !serves.teams.empty();
            for (const auto& [team, record] : serves.teams)
            {
                dishes.push_back(record.dishes);
                isGood = isGood && record.dishes >= 5;
                longestPause = std::max(longestPause, {record.longestPause, seed});
            }
            goodSeeds += isGood;
        }
        std::sort(dishes.begin(), dishes.end());
        dishes.resize(std::max<size_t>(dishes.size(), 1));
        fmt::print("{} | {}, {} | {} of {} | {} s ({}) | {}\n", stage, dishes.front(), dishes[dishes.size() / 2],
                   goodSeeds, seeds, longestPause.first / Seconds(1), longestPause.second, errors);
    }
}
