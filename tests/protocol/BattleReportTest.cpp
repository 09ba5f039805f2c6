/*
 * Guards the translation of BattleStatistics into its protobuf message. FullReport fills the
 * struct, FullReportText states the same report as protobuf text, and BattleReport's output must
 * equal the serialized text byte for byte. The two belong together: a field added or changed in
 * one needs its counterpart in the other. The same pair then serves to check the complete packets
 * of both requests that carry a report.
 */
#include "protocol/BattleReport.h"

#include "MessageText.h"
#include "data/BattleStatistics.h"

namespace brigade
{

namespace
{

/// Every field has a value of its own, mostly its number in the message, so that a mix-up shows.
BattleStatistics FullReport()
{
    // Pairs are an id and its count, so cutFood {{4, 2}, {40, 3}} becomes two cut_food entries, id
    // 4 with count 2 and id 40 with count 3. Skills have a third number for the hits. Designated
    // initializers must follow the order in which the struct declares its fields, not that of the
    // message.
    FighterTask task{.getFoodFromFoodBoxCount = {{32, 1}},
                     .cutFood = {{4, 2}, {40, 3}},
                     .cutFoodTypeCount = {{34, 4}},
                     .useStation = {{5, 5}},
                     .useCooker = {{6, 6}},
                     .finishOrder = {{9, 7}},
                     .useSkill = {{1, 2, 3}},
                     .orderOverTimeTimes = 2,
                     .useBinCount = 7,
                     .robToFinishOrderTimes = 13,
                     .dieCount = 28,
                     .washCount = 30,
                     .tipsScore = 33,
                     .washIn10SecondCount = 31,
                     .cutIn10SecondCount = 35,
                     .finishOrderIn10SecondCount = 36,
                     .score = 11,
                     .scoreInLastMinute = 12,
                     .finishOrderInLastMinute = 10,
                     .scoreOverOpponent = -1,
                     .comeFromBehindAndWinInLast10Second = true,
                     .timeToRobCustomer = {{14, 8}},
                     .restTimeToRobCustomer = {{15, 9}},
                     .unknownFoodToRobCustomer = 16,
                     .knownFoodToRobCustomer = 17,
                     .winCustomerIn2Round = true,
                     .liveRaceTime = 25,
                     .goldenOrderCount = 20,
                     .silverOrderCount = 21,
                     .finishGoldenOrderCount = 26,
                     .finishSilverOrderCount = 27,
                     .goldenOrderGetScore = 22,
                     .endlessCondition = {{24, 10}},
                     .endlessTime = 19,
                     .endlessStarCount = 23,
                     .pveStarIndex = {1, 3},
                     .pveLuckyCatOrders = 38};
    // Filled by position, so two swapped numbers still compile and only the comparison reveals
    // them. The first six are uid, team, hero, skin, rank_pa and rank_pac. Each group of three is
    // single time, total time and effect count, first for being offline (51, 52, 59), then for
    // hanging up (53, 54, 58).
    FighterStatistics fighter{1, 2, 4, 6, 19, 20, {51, 52, 59}, {53, 54, 58}, task};
    // Also by position: 14 is the battle id, 23 and 24 the stage and its difficulty, 10 the frames
    // per second. 1ULL << 63 is the 9223372036854775808 of the text, a hash too large for a signed
    // 64-bit number. The second fighter is left at its defaults.
    return {1, 2, 3, 14, 23, 24, 10, 6, 7, 8, 1ULL << 63, true, 19, {{1, {2, 4}}}, {{1, 2, 3, 4, 5, 6}}, {fighter, {}}};
}

// The order of different fields is free here, because serializing sorts them out; the order within
// a repeated field, such as cut_food, does count. The last fighter shows that hero_info and
// fighter_task are written even when they hold nothing.
const std::string FullReportText = R"(
    fight_mode: 1 spec_fight_mode: 2 match_type: 3 win_team_flag: 6 report_svr_frame: 7 total_time: 8
    status_hash: 9223372036854775808 frames_per_second: 10 end_flag: true battle_id: 14 wonderful_score: 19
    pve_stage_id: 23 pve_stage_difficulty: 24
    stage_statistics { report_svr_frame: 1 lose_team_flag: [2, 4] }
    team_statistics { team_flag: 1 score: 2 rank: 3 food_num: 4 snatch_count: 5 over_cook_count: 6 }
    fighter_statistics {
        uid: 1 team_flag: 2 hero_id: 4 hero_info { cur_skin_id: 6 } rank_pa: 19 rank_pac: 20
        single_offline_time: 51 total_offline_time: 52 single_hang_up_time: 53 total_hang_up_time: 54
        total_effect_hang_up_count: 58 total_effect_offline_count: 59
        fighter_task {
            score_over_opponent: -1 order_over_time_times: 2 come_from_behind_and_win_in_last_10_second: true
            cut_food { id: 4 count: 2 } cut_food { id: 40 count: 3 } use_station { id: 5 count: 5 }
            use_cooker { id: 6 count: 6 } use_bin_count: 7 use_skill { skill_id: 1 use_count: 2 hit_target: 3 }
            finish_order { id: 9 count: 7 } finish_order_in_last_minute: 10 score: 11 score_in_last_minute: 12
            rob_to_finish_order_times: 13 time_to_rob_customer { id: 14 count: 8 }
            rest_time_to_rob_customer { id: 15 count: 9 } unknow_food_to_rob_customer: 16
            know_food_to_rob_customer: 17 win_customer_in_2_round: true endless_time: 19 golden_order_count: 20
            silver_order_count: 21 golden_order_get_score: 22 endless_star_count: 23
            endless_condition { id: 24 count: 10 } live_race_time: 25 finish_golden_order_count: 26
            finish_silver_order_count: 27 die_count: 28 wash_count: 30 wash_in_10_scond_count: 31
            get_food_from_food_box_count { id: 32 count: 1 } tips_score: 33 cut_food_type_count { id: 34 count: 4 }
            cut_in_10_scond_count: 35 finish_order_in_10_scond_count: 36 pve_star_index: [1, 3]
            pve_lucky_cat_orders: 38
        }
    }
    fighter_statistics { hero_info {} fighter_task {} })";

// Comparing bytes instead of single fields also catches a value that landed in a wrong field and
// an empty submessage that was left out.
TEST(BattleReport, PutsEveryValueIntoItsField)
{
    EXPECT_EQ(FromText<ProtoComm::BattleStatistics>(FullReportText).SerializeAsString(),
              BattleReport::Encode(FullReport()));
}

// Both requests wrap the same statistics and differ in command number and body field: 5009 for
// report_battle_req, 2953 for pve_stage_end_req.
TEST(BattleReport, TravelsInTheRequestOfEitherServer)
{
    const std::string statistics = "{ battle_statistics {" + FullReportText + "} }";
    // Shared by both calls, so the second Encode has to replace the first packet.
    std::string packet;

    BattleReport::ReportBattleReq(FullReport())->Encode(packet);
    EXPECT_EQ(packet, Packet("head { cmd: 5009 } cs_body { report_battle_req " + statistics + " }"));

    BattleReport::PveStageEndReq(FullReport())->Encode(packet);
    EXPECT_EQ(packet, Packet("head { cmd: 2953 } cs_body { pve_stage_end_req " + statistics + " }"));
}

} // namespace

} // namespace brigade
