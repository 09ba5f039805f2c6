/*
 * Fills the sample tables with the numbers that tests count on. Rows made purely of whole numbers
 * are kept as a grid and turned into text when they are set; rows with enum names, texts or nested
 * groups are written out in full. Both kinds end in the same Set call, one row at a time, so a
 * later row for a key is set after an earlier one.
 */
#include "support/battle/SampleTables.h"

#include <fmt/format.h>
#include <utility>
#include <vector>

namespace brigade
{

namespace
{

/// So many rows of numbers. The first field is the key.
struct NumberTable
{
    const char* table;
    // The names stand in the same order as the numbers of each row, so adding or moving a field
    // means changing all rows of that table. They are pasted into the text as they are and must
    // match the table's field names letter for letter.
    std::vector<const char*> fields;
    // A key may occur in more than one entry. Order 1003 has its counts and times in the large
    // order table and its three serve fields in a small one of its own, which spares the other
    // stages columns that they do not need.
    std::vector<std::vector<int>> rows;
};

// clang-format off
const NumberTable Tables[] = {
    {"battle_info",
     {"id", "begin_camera_anim_time", "begin_show_ready_cook_time", "begin_show_joystick_time"},
     {{1001, 1000, 2000, 3000},
      {1002, 1000, 2000, 3000},
      {1003, 1000, 2000, 3000},
      {1004, 1000, 2000, 3000},
      {1005, 1000, 2000, 3000},
      {1006, 1000, 2000, 3000},
      {1007, 1000, 2000, 3000}}},
    {"formula",
     {"id_key", "order_count_down_time", "order_warn_time", "order_base_price", "order_tips_price",
      "order_time_out_sub_score"},
     {{1, 90000, 20000, 60, 10, 15},
      {2, 60000, 15000, 30, 5, 10},
      {3, 80000, 20000, 45, 8, 10},
      {4, 60000, 20000, 20, 3, 10},
      {5, 70000, 20000, 30, 5, 10},
      {6, 100000, 20000, 70, 11, 10},
      {7, 90000, 20000, 55, 9, 10},
      {8, 120000, 20000, 90, 15, 10},
      {9, 80000, 20000, 50, 8, 10},
      {10, 90000, 20000, 60, 10, 10},
      {11, 90000, 20000, 60, 10, 10},
      {12, 100000, 20000, 75, 12, 10},
      {13, 110000, 20000, 70, 11, 10},
      {14, 60000, 20000, 20, 3, 10}}},
    {"elements",
     {"id", "transform_value"},
     {{11, 5}, {12, 6}, {13, 4},
      {21, 5}, {22, 6}, {23, 4},
      {31, 4},
      {41, 4}, {42, 4}, {43, 3},
      {52, 2}, {53, 2},
      {61, 5}, {62, 4}, {63, 4},
      {72, 6},
      {81, 4}, {82, 6},
      {91, 4}, {92, 4}, {93, 4}}},
    {"order",
     {"id_key", "first_order_count", "min_order_count", "max_order_count", "order_refresh_param1",
      "order_refresh_param2", "order_refresh_param3", "battle_time"},
     {{1001, 2, 1, 5, 10, 1, 15, 180},
      {1002, 1, 1, 2, 10, 1, 15, 120},
      {1003, 2, 2, 4, 10, 1, 20, 90},
      {1004, 2, 3, 4, 10, 1, 20, 240},
      {1005, 0, 0, 3, 10, 1, 15, 180},
      {1006, 3, 3, 4, 10, 1, 20, 180},
      {1016, 3, 3, 5, 10, 1, 15, 150},
      {1007, 1, 2, 3, 10, 1, 20, 180}}},
    {"order", {"id_key", "serve_increase_time", "serve_reduce_time", "order_out_reduce_time"}, {{1003, 10, 3, 5}}}
};
// clang-format on

constexpr std::pair<const char*, const char*> Rows[] = {
    {"station", "type: CONTAINER_TYPE_HUGE_FOOD single_cut_value: 4 output_total_value: 6 stage_change_values: 2"},
    {"cprop", "prop_type_key: CPROP_TYPE_PLAYER_MOVE_SPEED param_array: ['3', '100', '100']"},
    {"cprop", "prop_type_key: CPROP_TYPE_PLAYER_CHOP_TIME_PERIOD param_array: ['60', '1', '50']"},
    {"cprop", "prop_type_key: CPROP_TYPE_PLAYER_RESURRECTION_TIME init_prop_value { CPROP_B: 300 }"},

    {"bm_customer", "id: 1002 win_customer_count: 2 round_count: 3"},
    {"bm_endless", "id_key: 1004 over_condition_param_array { condition_id: 1 condition_param: 100000 "
                   "star_param: [20, 350, 550] } over_condition_param_array { condition_id: 2 condition_param: 5 }"},
    {"bm_pve", "id_key: 1006 over_condition_param_array { condition_id: 1 condition_param: 100000 "
               "star_param: [30, 150, 300] }"},
    {"bm_school", "id_key: 1007 over_condition_param_array { condition_id: 3 condition_param: 7 "
                  "star_param: [3, 5, 7] }"},
    {"bm_slotmachine", "id: 1005 openning_pot: 100 player_golds: 30 slot_cost: 10 slot_refresh_food_time: 2000"},
    {"battle_element_exit", "id: 1 first_element_time: 8000 element_interval: 12000"},
    {"battle_element_exit", "id: 2 first_element_time: 2000 element_interval: 8000 random_time_offset: 4000"},
    {"battle_element_exit", "id: 3 element_interval: 2000"},
    {"station_slime", "id_key: 1 rest_time: 2500 death_time: 2000 born_time: 10000"},
    {"station_slime", "id_key: 2 rest_time: 2500 death_time: 2000 born_time: 10000"},
    {"station_sakura",
     "id_key: 1 station_key: 1 trigger_data { direction_type: 90 interval_time: 20 } trigger_data { direction_type: "
     "0 interval_time: 20 }"},
    {"battle_info_event", "id: 1001 prop_interval: 25000"},

    {"skill", "skill_id_key: 1 skill_cd: 5000 skill_release_total_time: 260"},
    {"skill", "skill_id_key: 6 skill_cd: 20000"},
    {"skill", "skill_id_key: 13 skill_cd: 18000 property: 'reach=3 scatter=0.4'"},
    {"skill_buff", "id: 1 prop { prop_type: CPROP_TYPE_PLAYER_MOVE_SPEED prop_op_type: PROP_OP_TYPE_P value: '1.5' }"},
    {"skill_buff", "id: 2 args: 'duration=7000' prop { prop_type: CPROP_TYPE_CHOP_VALUE prop_op_type: PROP_OP_TYPE_P "
                   "value: '1' } prop { prop_type: CPROP_TYPE_PLAYER_MOVE_SPEED prop_op_type: PROP_OP_TYPE_P "
                   "value: '0.15' }"},
    {"skill_buff", "id: 3 args: 'duration=2000' prop { prop_type: CPROP_TYPE_PLAYER_MOVE_SPEED "
                   "prop_op_type: PROP_OP_TYPE_P value: '-0.5' }"},
    {"skill_buff", "id: 4 args: 'duration=1200'"},
    {"skill_buff", "id: 5 args: 'duration=8000'"},
    {"skill_missile", "missile_id: 1 missile_args: 'flight=800 arc=1.5 lies=15000 radius=0.45 once=1'"},
    {"skill_missile", "missile_id: 2 missile_args: 'flight=800 arc=1.5 lies=15000 radius=0.65 once=1'"},
    {"skill_missile", "missile_id: 3 missile_args: 'flight=700 arc=2.5 lies=4000 radius=1.15'"},
};

} // namespace

void SampleTables::UseTestNumbers()
{
    // Entries are set in the order in which they are listed, so the large order table's row for
    // 1003 goes in before the small one's.
    for (const auto& [table, fields, rows] : Tables)
        for (const std::vector<int>& numbers : rows)
        {
            std::string row;
            // For the fields id and transform_value, the numbers {11, 5} become "id: 11
            // transform_value: 5 ". The loop follows the fields: a row that is too short makes
            // at() throw std::out_of_range, while numbers beyond the last field are ignored
            // without a word.
            for (size_t i = 0; i < fields.size(); ++i)
                row += fmt::format("{}: {} ", fields[i], numbers.at(i));
            Set(table, row);
        }
    // These cookers share the same three values, so one text serves them all and just the end of
    // the type name changes. The names keep the enum's own spelling, which is why Oil is not in
    // capitals.
    for (const char* cooker : {"STOVE", "BONFIRE", "Oil", "RICE_COOKER", "OVEN", "FOOD_STEAMER"})
        Set("station",
            fmt::format("type: CONTAINER_TYPE_{} to_warn_value: 6 warning_value: 8 warning_keeping: 2", cooker));
    // Set last, after the grids and the cookers. A row added here for a key that those already
    // have would come as the later of the two.
    for (const auto& [table, row] : Rows)
        Set(table, row);
}

} // namespace brigade
