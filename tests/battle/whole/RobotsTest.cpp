#include "config/DataManager.h"
#include "support/battle/Kitchen.h"
#include "support/battle/ServeLog.h"

#include "battle_mode_info.pb.h"

#include <algorithm>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <set>
#include <tuple>

namespace brigade
{

namespace
{

RoomSetup OnlyRobots(int stage)
{
    return {.stage = stage, .robots = "0123", .mode = LockStepMode::Replay, .viewEvents = true};
}

/// Each dish of the sample's tables with its stage and the menu that has it there.
std::set<std::tuple<int, int, int>> DishesOnMenus()
{
    const SampleTables tables(BRIGADE_SAMPLE_FILES);
    std::set<std::tuple<int, int, int>> dishes;
    for (const auto& rules : DataManager::Instance()->GetIntALL<RES::PB_Order>())
        if (std::ranges::count(Stages::All, rules.id_key()) > 0)
            for (const auto* const menu : {&rules.order_group(), &rules.spec_order_group()})
                for (const auto& order : menu->single_order_config_array())
                    dishes.emplace(rules.id_key(), menu->id(), order.order_id());
    return dishes;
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

// Only what ends a battle, or keeps an order from coming, is the test's: how fast robots are is an author's to tune.
TEST(Robots, ServeEveryDishOfEveryMenuByTheSamplesOwnTables)
{
    // A fault may show only once the utensils that each team begins with are used up.
    constexpr int Enough = 5;
    for (const auto& [stage, menu, formula] : DishesOnMenus())
    {
        ServeLog serves;
        Kitchen kitchen(OnlyRobots(stage),
                        {MenuRow(menu, {formula}),
                         {"formula", fmt::format("id_key: {} order_count_down_time: 900000", formula)},
                         {"order", fmt::format("id_key: {} battle_time: 900", stage)},
                         {"endless_option", "id_key: ENDLESS_OPTION_TYPE_MAX_SETTLEMENT_TIME value: 900"},
                         {"bm_slotmachine", fmt::format("id: {} rate_of_common_formula: 10 rate_of_silver_formula: 4 "
                                                        "rate_of_gold_formula: 2",
                                                        stage)},
                         {"bm_customer", fmt::format("id: {} win_customer_count: 9 round_count: 9", stage)}},
                        TablesOf::Sample);
        const int& dishes = serves.dishesByFormula[formula];
        kitchen.RunUntil([&] { return dishes >= Enough; }, Seconds(900));
        EXPECT_GE(dishes, Enough) << fmt::format("stage {}: robots do not serve formula {}", stage, formula);
    }
}

} // namespace

} // namespace brigade
