/*
 * Feeds table rows written as text into sample tables and checks the objects through which a
 * battle reads them: order rules, properties, random events, timetables and triggers. Each test
 * sets up its KitchenSurroundings before the first lookup, because lookups build their wrappers
 * from the tables of that moment and hand out the same ones until those tables are let go. The log
 * captured alongside shows how missing and malformed rows are reported, while the lookup itself
 * just returns null or an empty list.
 */
#include "battle/tables/BattleTables.h"

#include "battle/tables/DataBattleInfoEvent.h"
#include "battle/tables/DataFormula.h"
#include "battle/tables/DataMoveObjectConfig.h"
#include "battle/tables/DataMoveObjectTrigger.h"
#include "battle/tables/DataProp.h"
#include "config/DataManager.h"
#include "support/FixedPoint.h"
#include "support/battle/Kitchen.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

using testing::ElementsAre;

// Collects dish ids in the order they are visited. Returning true ends the visit, which happens as
// soon as `most` ids are in the list. The test comes after the push, so a `most` of 0 would never
// stop it.
std::vector<int> DishesOf(const DataFormula& rules, size_t most = 100)
{
    std::vector<int> dishes;
    rules.VisitAllOrderIds(
        [&](int id)
        {
            dishes.push_back(id);
            return dishes.size() == most;
        });
    return dishes;
}

TEST(BattleTables, OnlySomeModesUseTheSpecialGroup)
{
    // Row 2 is the stage's ordinary group and row 3 its special one. Both modes see dishes 4 and
    // 5, and only CustomerRace adds dish 6 and formula group 77.
    const KitchenSurroundings samples(
        {{"battle_order_config",
          "id: 2 single_order_config_array { order_id: 4 } single_order_config_array { order_id: 5 }"},
         {"battle_order_config", "id: 3 single_order_config_array { order_id: 6 } formula_group_ids: 77"}});
    const DataFormula& plain = *BattleTables::GetDataFormula(Stages::CustomerRace, FightMode::LiveRace);
    const DataFormula& race = *BattleTables::GetDataFormula(Stages::CustomerRace, FightMode::CustomerRace);

    EXPECT_THAT(DishesOf(plain), ElementsAre(4, 5));
    EXPECT_THAT(DishesOf(race), ElementsAre(4, 5, 6));
    EXPECT_THAT(DishesOf(race, 1), ElementsAre(4));
    EXPECT_FALSE(plain.IsContainGroupId(77));
    EXPECT_TRUE(race.IsContainGroupId(77));
    EXPECT_THROW(BattleTables::GetDataFormula(Stages::ScoreRace, FightMode::Invalid), std::invalid_argument);
}

TEST(BattleTables, AModeNeedsItsOwnRowAndAnOrderRow)
{
    // Stage 5 has a row of its own for the mode but no order row, and that gap is logged as an
    // error. ScoreRace has no row for this mode, which gives null without a word in the log.
    const KitchenSurroundings samples(TableRowTexts{{"bm_customer", "id: 5 round_count: 1"}});

    EXPECT_EQ(BattleTables::GetDataCustomerRace(Stages::ScoreRace), nullptr);
    EXPECT_TRUE(samples.log.lines.empty());
    EXPECT_EQ(BattleTables::GetDataCustomerRace(5), nullptr);
    EXPECT_TRUE(samples.log.Has(LogLevel::Error, "PB_Order NO FIND key: 5"));
}

TEST(BattleTables, WrappersEndWithTheirGenerationOfTables)
{
    KitchenSurroundings samples(TableRowTexts{{"order", "id_key: 1001 battle_time: 7 final_time: 60"}});
    // The hold keeps this generation of tables alive, and with it the wrapper behind `rules`,
    // which is still read after the Clear below.
    auto held = DataManager::Instance()->HoldTables();
    const DataFormula* const rules = BattleTables::GetDataFormula(Stages::ScoreRace);
    EXPECT_EQ(rules->FinalTime(), 60);

    samples.tables.Set("order", "id_key: 1001 battle_time: 9");
    DataManager::Instance()->Clear();
    // The new row is already set, but while the hold lasts a lookup gives the same wrapper with
    // its old value: a battle_time of 7 reads as 7000.
    EXPECT_EQ(BattleTables::GetDataFormula(Stages::ScoreRace), rules);
    EXPECT_EQ(rules->BattleTime(), 7000);

    // Releasing the hold ends the old generation, so `rules` must not be used from here on. The
    // next lookup builds a new wrapper from the new row.
    held.reset();
    EXPECT_EQ(BattleTables::GetDataFormula(Stages::ScoreRace)->BattleTime(), 9000);
}

TEST(BattleTables, APropertysBoundsAreCutToWholeNumbers)
{
    // Bounds are written in hundredths and cut towards zero: -250 becomes -2, not -3, and 150
    // becomes 1. The starting values keep their fractions: 150 hundredths is 3/2, and 2500
    // ten-thousandths is 1/4.
    const KitchenSurroundings samples(
        TableRowTexts{{"cprop", R"(prop_type_key: CPROP_TYPE_CHOP_VALUE min_value: -250 max_value: 150
        init_prop_value { CPROP_B: 150 CPROP_BP: 2500 } param_array: ["2", "-0.5"])"}});
    const DataProp& prop = *BattleTables::GetDataPropByType(CPropType::ChopValue);

    EXPECT_EQ(prop.minValue, -2);
    EXPECT_EQ(prop.maxValue, 1);
    EXPECT_EQ(prop.initB, FP::Ratio(3, 2));
    EXPECT_EQ(prop.initBP, FP::Ratio(1, 4));
    EXPECT_THAT(prop.params, ElementsAre(2, -FP::Half));
}

TEST(BattleTables, ReadsTheKindsOfRandomEvents)
{
    // Groups are parted by semicolons and begin with their key, here 1 and -1. Each event in a
    // group is led by its kind: 0 for fixed positions, 1 for random ones, 2 for areas. The blank
    // piece between the semicolons is passed over.
    const KitchenSurroundings samples(TableRowTexts{{"battle_info_event", R"x(id: 5 prop_fix_time: "3000; 9000"
        prop_stop_time_slot: "(1000,5000);(60000,65000)"
        prop_config: "1, 1:2:(101,0), 0:(3[0:101,1:-1],4[2:7]);\n;-1,2:(3,4,5):2:1:(-1)")x"}});
    const DataBattleInfoEvent* const events = DataBattleInfoEvent::GetDataEventByBattleInfoId(5);
    ASSERT_NE(events, nullptr);
    EXPECT_THAT(events->FixTimeList(), ElementsAre(3000, 9000));
    // The pairs are flattened, so the start and end of each slot alternate in one list.
    EXPECT_THAT(events->StopEventTimeSlot(), ElementsAre(1000, 5000, 60000, 65000));

    // Fixed positions come first, whatever the order of the text.
    const auto& first = *events->PropConfigGroup().Find(1);
    ASSERT_EQ(first.size(), 2u);
    // The outer key stands before the bracket and the inner one before the colon, so 3[0:101,1:-1]
    // gives -1 for 3 and then 1.
    EXPECT_EQ(*first[0].fixPosConfig.Find(3)->Find(1), -1);
    EXPECT_EQ(*first[0].fixPosConfig.Find(4)->Find(2), 7);
    EXPECT_EQ(first[1].posCount, 2);
    EXPECT_THAT(first[1].props, ElementsAre(101, 0));

    const auto& other = *events->PropConfigGroup().Find(-1);
    ASSERT_EQ(other.size(), 1u);
    EXPECT_THAT(other[0].areaIds, ElementsAre(3, 4, 5));
    EXPECT_EQ(other[0].areaCount, 2);
    EXPECT_EQ(other[0].posCount, 1);
}

TEST(BattleTables, OneKindOfEventCanHideInAnother)
{
    // A colon follows the key here where the other rows have a comma. The piece 1:2:(3,4,5) then
    // reads as a random event, and the overlapping 2:(3,4,5):2:1:(-1) as an area event, so one
    // text yields two kinds.
    const KitchenSurroundings samples(
        TableRowTexts{{"battle_info_event", R"x(id: 5 prop_config: "-1:2:(3,4,5):2:1:(-1)")x"}});
    const auto& kinds = *DataBattleInfoEvent::GetDataEventByBattleInfoId(5)->PropConfigGroup().Find(-1);

    ASSERT_EQ(kinds.size(), 2u);
    EXPECT_EQ(kinds[0].propPosType, PropPosType::RandomPos);
    EXPECT_THAT(kinds[0].props, ElementsAre(3, 4, 5));
    EXPECT_EQ(kinds[1].propPosType, PropPosType::FixArea);
}

TEST(BattleTables, ReadsATimetable)
{
    // In a period, the number before the bracket is its time, 500 is the first wait, and pairs of
    // path index and wait follow the bar: path 0 then 2000, path 2 then 1000. Row 91 repeats the
    // battle and name without any times, and the lookup must still give row 90.
    const KitchenSurroundings samples(
        TableRowTexts{{"move_object_config", R"x(id: 90 battle_info_id: 5 object_name: "Cart"
        move_time_period: "30000:(a,500|0,2000,2,1000);90000:(b,0|1,7)" path_using_time: "1:300,0:400")x"},
                      {"move_object_config", R"(id: 91 battle_info_id: 5 object_name: "Cart")"}});
    const DataMoveObjectConfig& config = *BattleTables::GetMoveObjectConfigByIdAndName(5, "Cart");

    EXPECT_THAT(config.PeriodList(), ElementsAre(30000, 90000));
    EXPECT_EQ(config.MoveObjectPeriods()[0].beginWaitTime, 500);
    EXPECT_THAT(config.MoveObjectPeriods()[0].pathIndex, ElementsAre(0, 2));
    EXPECT_THAT(config.MoveObjectPeriods()[0].afterWaitTime, ElementsAre(2000, 1000));
    // The times keep the order of the text; the index in front does not sort them, so 1:300 stays
    // ahead of 0:400.
    EXPECT_THAT(config.PathUsingTimes(), ElementsAre(300, 400));
    EXPECT_EQ(BattleTables::GetMoveObjectConfigByIdAndName(5, "cart"), nullptr);
}

TEST(BattleTables, ReadsATrigger)
{
    // In state 0 the object takes paths 0, 1 and 9 and goes on to state 12, where -1 means no
    // path. Path 9 has no times, so it is logged and dropped while the rest of the row stays in
    // use. Doubled and trailing separators do no harm.
    const KitchenSurroundings samples(
        TableRowTexts{{"move_object_trigger", R"x(id: 90 battle_info_id: 5 object_name: "Gate"
        state_info: "1:(S0,0_1_9,S12||S12,-1,S0)#" path_using_time: "1:10,20##0:30,40" monitor_time: "S12:600")x"}});
    const auto triggers = BattleTables::GetMoveObjectTriggers(5, "Gate");
    ASSERT_EQ(triggers.size(), 1u);
    const auto& moves = triggers[0]->GroupDic().Find("1")->stateInfoDic;

    EXPECT_THAT(moves.Find(0)->pathIndexList, ElementsAre(0, 1));
    // Delays follow the order of the state's paths, not that of the text: path 0 has 30 and 40,
    // path 1 has 10 and 20.
    EXPECT_THAT(moves.Find(0)->delayTimeList, ElementsAre(30, 10));
    EXPECT_THAT(moves.Find(0)->durationTimeList, ElementsAre(40, 20));
    EXPECT_EQ(moves.Find(0)->nextState, 12);
    EXPECT_EQ(moves.Find(12)->monitorTime, 600);
    EXPECT_TRUE(moves.Find(12)->pathIndexList.empty());
    ASSERT_EQ(samples.log.lines.size(), 1u);
    EXPECT_TRUE(samples.log.Has(LogLevel::Error, "Path using time data not found, pathIndex = 9"));
}

TEST(BattleTables, AMalformedRowIsLoggedOnceAndLeftOut)
{
    const std::string mover = R"(battle_info_id: 5 object_name: "M" )";
    // Among the flaws are a path index without its wait, a number too large for 32 bits, a path
    // with one time where two are needed, a letter in a list of numbers, and group 1 given twice.
    const TableRowTexts cases = {
        {"move_object_config", mover + R"x(move_time_period: "0:(a,0|1,2,3)")x"},
        {"move_object_config", mover + R"x(move_time_period: "0:(a,0|1,2);")x"},
        {"move_object_config", mover + R"(move_time_period: "0:")"},
        {"move_object_config", mover + R"(path_using_time: "0:99999999999")"},
        {"move_object_trigger", mover + R"x(state_info: "1:(S21,-1,S0)")x"},
        {"move_object_trigger", mover + R"x(state_info: "1:(S0,-1,S1|S0,-1,S2)")x"},
        {"move_object_trigger", mover + R"x(state_info: "1:(S0,0,S1)" path_using_time: "0:5")x"},
        {"battle_info_event", R"(prop_fix_time: "1;x")"},
        {"battle_info_event", R"x(prop_config: "1,1:1:(5);1,1:1:(6)")x"},
    };
    for (const auto& [table, row] : cases)
    {
        SCOPED_TRACE(row);
        const KitchenSurroundings samples(TableRowTexts{{table, "id: 90 " + row}});
        // All lookups are made twice, since the second round must neither find the row nor log it
        // again. Each case fills one table only, so the lookups in the others come back empty as
        // well.
        for (int time = 0; time < 2; ++time)
        {
            EXPECT_EQ(BattleTables::GetMoveObjectConfigByIdAndName(5, "M"), nullptr);
            EXPECT_TRUE(BattleTables::GetMoveObjectTriggers(5, "M").empty());
            EXPECT_EQ(DataBattleInfoEvent::GetDataEventByBattleInfoId(90), nullptr);
        }
        EXPECT_EQ(samples.log.lines.size(), 1u);
        EXPECT_TRUE(samples.log.Has(LogLevel::Error, "Malformed row 90"));
    }
}

} // namespace
} // namespace brigade
