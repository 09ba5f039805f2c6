// battle_golden SAMPLE_FOLDER: plays every sample stage, by commands and by robots, and prints the final hashes.

#include "support/CapturedLog.h"
#include "support/battle/GoldenBattle.h"

#include <cinttypes>
#include <cstdio>

using namespace brigade;

int main(int count, char** arguments)
{
    if (count != 2)
        return 2;
    const CapturedLog log;
    SampleTables tables(arguments[1]);
    for (const int stage : Stages::All)
    {
        const uint64_t cooks = PlayGoldenBattle(tables, Players::Cooks, {.stage = stage});
        const uint64_t robots = PlayGoldenBattle(tables, Players::Robots, {.stage = stage});
        std::printf("%d cooks %016" PRIx64 " robots %016" PRIx64 "\n", stage, cooks, robots);
    }
    for (const auto& line : log.lines)
        if (line.level == LogLevel::Error)
            std::puts(line.text.c_str());
}
