#include "support/battle/StageOptions.h"

#include "battle/engine/room/GameRoom.h"
#include "battle/types/CPropType.h"
#include "support/battle/BattleRules.h"
#include "support/battle/ServeLog.h"

#include <fmt/core.h>
#include <fmt/ranges.h>

#include "keywords.pb.h"

namespace brigade
{

namespace
{

constexpr const char* SmallKitchen = R"(
    T t c p V T T T
    K . . . . . . G
    K . A . . A . T
    X . . . . . . T
    T S P T m T T T
    events 1 1,1 6,3)";

constexpr int Menu = 90; ///< the order group of every option's stage
constexpr int OwnDish = 90;

std::string OrderRow(int stage, const std::string& more = {})
{
    return fmt::format("id_key: {} order_group_id: {} first_order_count: 2 min_order_count: 2 max_order_count: 3 "
                       "battle_time: 300 {}",
                       stage, Menu, more);
}

/// The menu: so many dishes, each as likely.
std::pair<std::string, std::string> MenuRow(const std::vector<int>& dishes)
{
    std::string row = fmt::format("id: {} formula_group_ids: [1, 3]", Menu);
    for (const int dish : dishes)
        row += fmt::format(" single_order_config_array {{ order_id: {} order_weight: 1 order_group_id: -1 }}", dish);
    return {"battle_order_config", row};
}

/// Gives elements a form in a kind of holder.
std::pair<std::string, std::string> Form(const std::vector<int>& elements, const std::string& holder,
                                         const std::string& more = {})
{
    static int lastId = 20000;
    return {"elements_model", fmt::format("id: {} element_ids: [{}] container_type: CONTAINER_TYPE_{} {}", ++lastId,
                                          fmt::join(elements, ", "), holder, more)};
}

/// An option that is a dish of its own, the only one on the menu.
StageOption DishOption(const std::string& name, const std::vector<int>& elements, TableRowTexts more = {},
                       const std::string& mix = "", const std::string& plan = {})
{
    more.push_back({"formula", fmt::format("id_key: {} element_ids: [{}] formula_group_id: 3 order_count_down_time: "
                                           "60000 order_warn_time: 15000 order_base_price: 30 order_count_down_speed: "
                                           "1 {}",
                                           OwnDish, fmt::join(elements, ", "), mix)});
    more.push_back(MenuRow({OwnDish}));
    return {.name = "dish: " + name, .rows = std::move(more), .plan = plan};
}

std::vector<StageOption> MakeOptions()
{
    std::vector<StageOption> options;
    const auto add = [&](StageOption option) { options.push_back(std::move(option)); };

    add({.name = "nothing"});

    // The chefs' abilities.
    constexpr const char* usual = "prop_configs { type: CPROP_TYPE_CHOP_ABILITY CPROP_B: 10000 } "
                                  "prop_configs { type: CPROP_TYPE_CHOP_VALUE CPROP_B: 100 } "
                                  "prop_configs { type: CPROP_TYPE_CHOP_CRIT_ABILITY CPROP_B: 5000 } "
                                  "prop_configs { type: CPROP_TYPE_MOVE_ABILITY CPROP_B: 10000 } "
                                  "prop_configs { type: CPROP_TYPE_PLAYER_WASH_ABILITY CPROP_B: 10000 } "
                                  "prop_configs { type: CPROP_TYPE_PLAYER_COOK_ABILITY CPROP_B: 10000 } ";
    for (int ability = 1; ability < RES::CPROP_TYPE_MAX; ++ability)
    {
        const std::string& type = RES::CPropType_Name(static_cast<RES::CPropType>(ability));
        if (std::string_view(usual).find(type + " ") == std::string_view::npos)
            add({"ability " + type,
                 {{"robot_prop_group",
                   fmt::format("id_key: 10 {} prop_configs {{ type: {} CPROP_B: 10000 }}", usual, type)}}});
    }

    // End conditions and their outcomes.
    const auto condition = [](const std::string& type, const std::string& outcome) -> TableRowTexts
    {
        return {
            {"bm_overcondition",
             fmt::format("id_key: 90 condition_type: OVER_CONDITION_TYPE_{} outcome_type: OVER_CONDITION_WIN_TYPE_{}",
                         type, outcome)},
            {"bm_pve", "id_key: 1006 over_condition_param_array { condition_id: 90 condition_param: 1000 star_param: "
                       "[1, 2] special_param: [1000, 10] }"}};
    };
    for (const char* type : {"TIMEOUT",
                             "DEAD",
                             "BIN",
                             "FORCEWIN",
                             "SCORE_LAST_MINUTE",
                             "TIP_SCORE",
                             "PASS_FOOD",
                             "GET_FOOD_SECOND",
                             "CUT_FOOD_SECOND",
                             "COOK_SECOND",
                             "WASH_SECOND",
                             "GET_FOOD",
                             "CUT_FOOD",
                             "COOK",
                             "WASH",
                             "FINISH_ORDER_IN_ORDER",
                             "USE_SKILL",
                             "SCORE_OVER_ENEMY",
                             "WARNING_SECOND",
                             "NEXT_ORDER",
                             "DEDUCTION_SCORE",
                             "FINISH_SPECIFIC_ORDER"})
        add({"condition " + std::string(type), condition(type, "ADD_CONTINUE"), Stages::Pve});
    for (const char* outcome : {"INVALID", "ADD_WIN", "ADD_QUIT", "DEDUCTION_QUIT"})
        add({"outcome " + std::string(outcome), condition("FINISH_ORDER", outcome), Stages::Pve});

    // Dishes.
    add(DishOption("one raw food", {50}, {Form({50}, "PLATE")}));
    add(DishOption(
        "cut twice", {14},
        {{"elements", "id: 14 food_source: 10 transform_value: 4"},
         {"elements_transform", "id: 90 element_id: 11 transform_type: COOKING_FOOD_ACTION_CUT result_element_id: 14"},
         Form({14}, "CHOPPING_BOARD"),
         Form({14}, "TABLE"),
         Form({14}, "PLATE")}));
    add(DishOption("three of a kind", {11, 11, 11}, {Form({11, 11}, "PLATE"), Form({11, 11, 11}, "PLATE")}));
    const std::string cooked = "take_out_state: KITCHEN_UTENSIL_STATE_COMPLETE is_need_work: true";
    add(DishOption("cooked together with rice", {54, 72},
                   {{"elements", "id: 54 food_source: 50 transform_value: 3"},
                    {"elements_transform",
                     "id: 90 element_id: 50 transform_type: COOKING_FOOD_ACTION_COOK_RICE result_element_id: 54"},
                    Form({54}, "RICE_COOKER_INNER", cooked),
                    Form({54, 72}, "RICE_COOKER_INNER", cooked),
                    Form({54, 72}, "PLATE"),
                    // No rice alone on a plate.
                    {"elements_model", "id: 10447 container_type: CONTAINER_TYPE_BONFIRE"}},
                   "mix_element_ids: [50, 70] mix_container_type: AICONTAINER_TYPE_RICE_COOKER_INNER",
                   R"(
    # m # r R # # T
    K . . . . . . G
    # . A . . A . T
    X . . . . . . #
    # S P # # # # #
    events 1 1,1 6,3)"));
    add(DishOption("sliced and boiled", {11, 12}, {Form({12}, "PLATE"), Form({11, 12}, "PLATE")}));

    return options;
}

} // namespace

const std::vector<StageOption>& StageOptions::All()
{
    static const std::vector<StageOption> options = MakeOptions();
    return options;
}

OptionPlay StageOptions::Play(const StageOption& option)
{
    TableRowTexts rows{
        {"order", OrderRow(option.stage)},
        MenuRow({1, 2}),
        {"battle_info_event", fmt::format("id: {} prop_interval: 10000 prop_config: '-1,1:1:(1,2)'", option.stage)}};
    rows.insert(rows.end(), option.rows.begin(), option.rows.end());
    const auto makeMission = [&]
    {
        GameRoom::Instance()->IsRequired |= option.isMission;
        GameRoom::Instance()->MissionId |= option.isMission ? 1 : 0;
    };

    ServeLog serves;
    Kitchen kitchen(option.plan.empty() ? SmallKitchen : option.plan,
                    {.stage = option.stage,
                     .robots = "0123",
                     .mode = LockStepMode::Replay,
                     .randomEvents = true,
                     .beforeInit = makeMission},
                    rows);
    OptionPlay play;
    while (play.fault.empty() && kitchen.Step() < Seconds(60))
    {
        kitchen.Run();
        serves.CountPauses();
        play.fault = kitchen.IsOver() ? "the battle ended" : BattleRules::FirstBreach();
    }
    play.dishes = serves.Dishes();
    play.longestPause = serves.LongestPause();
    if (play.fault.empty())
        play.fault = kitchen.Errors();
    if (play.fault.empty() && play.longestPause > Seconds(40))
        play.fault = "the orders stopped";
    return play;
}

} // namespace brigade
