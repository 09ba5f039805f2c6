/*
 * Plays each stage once with cooks and once with robots, and expects the same hash again from
 * every other seat, with view events switched on for the odd ones. Unrelated battles run in
 * between on the same tables, so anything they leave behind would change the result.
 */
#include "support/battle/GoldenBattle.h"
#include "support/battle/Kitchen.h"

#include "PB_MapStationData.pb.h"

#include <gtest/gtest.h>

namespace brigade
{

namespace
{

struct Determinism : testing::TestWithParam<std::tuple<int, Players>>
{
    CapturedLog log;
    SampleTables tables{BRIGADE_SAMPLE_FILES};
};

TEST_P(Determinism, HashDependsOnNoSeatNoViewAndNoEarlierBattle)
{
    const auto [stage, players] = GetParam();
    const uint64_t hash = PlayGoldenBattle(tables, players, {.stage = stage});

    const int seats = tables.MapOf(stage).players_size();
    for (int seat = 1; seat < seats; ++seat)
    {
        // Battles that are cleared in mid-action leave their objects in the pools.
        PlayGoldenBattle(tables, Players::Robots, {.stage = stage}, Seconds(13 + 7 * seat));
        // The remainder keeps the index within Stages::All, whatever the sum comes to.
        PlayGoldenBattle(tables, Players::Cooks, {.stage = Stages::All[(stage + seat) % Stages::All.size()]},
                         Seconds(21));
        EXPECT_EQ(PlayGoldenBattle(tables, players, {.stage = stage, .ownSeat = seat, .viewEvents = seat % 2 == 1}),
                  hash)
            << "seat " << seat;
    }
    EXPECT_FALSE(log.Has(LogLevel::Error, "outside the step"));
}

INSTANTIATE_TEST_SUITE_P(SampleStages, Determinism,
                         testing::Combine(testing::ValuesIn(Stages::All),
                                          testing::Values(Players::Cooks, Players::Robots)),
                         [](const auto& test) {
                             // Gives names such as 1001Cooks; GoogleTest needs them unique and
                             // made of plain letters, digits or underscores.
                             return std::to_string(std::get<0>(test.param)) +
                                    (std::get<1>(test.param) == Players::Cooks ? "Cooks" : "Robots");
                         });

} // namespace

} // namespace brigade
