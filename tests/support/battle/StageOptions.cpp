/*
 * Lists unusual stage settings as data and plays one of them with robots to see whether the
 * kitchen keeps going. Each group function returns options made of table rows, a kitchen plan or
 * both, and All joins the groups once. Play places an option's rows after its own basic ones,
 * builds the kitchen and steps it until something goes wrong or a minute has passed. Building the
 * list already reads tables, because a dish's forms take their ids from them where they can.
 */
#include "support/battle/StageOptions.h"

#include "battle/engine/room/GameRoom.h"
#include "config/DataManager.h"
#include "support/battle/BattleRules.h"
#include "support/battle/SampleTables.h"
#include "support/battle/ServeLog.h"

#include <algorithm>
#include <fmt/core.h>
#include <fmt/ranges.h>

#include "element.pb.h"
#include "keywords.pb.h"
#include "keywords_client.pb.h"

namespace brigade
{

namespace
{

using Options = std::vector<StageOption>;
using Row = TableRowTexts::value_type;

/// A kitchen for two, whose north wall says what it can cook.
std::string KitchenWith(const std::string& northWall, const std::string& more = {})
{
    // The raw text begins with a line break, so the wall becomes the first row of the plan; it
    // needs eight cells like the rows below it. What is passed as more lands after the events
    // line, which is where MapFields puts the meaning of an extra letter.
    return northWall + R"(
        K . . . . . . G
        K . A . . A . T
        X . . . . . . T
        T S P T T T T T
        events 1 1,1 6,3
        )" +
           more;
}

// Dishes

constexpr int OwnMenu = 90;
// The same number as the menu is no clash: this one is a key of the formula table, while OwnMenu
// goes to MenuRow and into the order_group_id of Play's order row.
constexpr int OwnDish = 90;

/// The menu of an option's stage.
Row Menu(const std::vector<int>& dishes)
{
    Row row = MenuRow(OwnMenu, dishes);
    // Group 3 has to be in this list, because it is the formula_group_id that Dish gives its
    // formula.
    row.second += " formula_group_ids: [1, 3]";
    return row;
}

/// The id of the tables' own form of elements in a kind of holder, or a new one.
int IdOfForm(const std::vector<int>& elements, const std::string& holder)
{
    // The counter lives as long as the program, so new ids run 20001, 20002 and so on. Asking
    // twice for the same unknown form gives two different ids; a form that several options need is
    // therefore built once and copied, as dicedForms is.
    static int lastId = 20000;
    SampleTables tables(BRIGADE_SAMPLE_FILES);
    tables.UseTestTables();
    // The first match wins, and it must agree in order and repeats: {54, CookedRice} does not
    // match a form that lists CookedRice first. The holder is compared with the enum's full name,
    // case included, which is why some callers pass "Pan" and others "PLATE".
    for (const auto& form : DataManager::Instance()->GetIntALL<RES::PB_ElementsModel>())
        if (std::ranges::equal(form.element_ids(), elements) &&
            RES::ContainerType_Name(form.container_type()) == holder)
            return form.id();
    return ++lastId;
}

/// A form of elements in a kind of holder.
Row Form(const std::vector<int>& elements, const std::string& kind, const std::string& more = {})
{
    const std::string holder = "CONTAINER_TYPE_" + kind;
    return {"elements_model", fmt::format("id: {} element_ids: [{}] container_type: {} {}", IdOfForm(elements, holder),
                                          fmt::join(elements, ", "), holder, more)};
}

/// The same where it must be done before it comes out.
Row Cooking(const std::vector<int>& elements, const std::string& utensil)
{
    // The extra fields go in as text after those that Form writes, so Cooking({17},
    // "FRYING_BASKET") differs from a plain form in its take-out state and its need for work,
    // while the id is looked up in the same way.
    return Form(elements, utensil, "take_out_state: KITCHEN_UTENSIL_STATE_COMPLETE is_need_work: true");
}

/// A new element, and what turns another into it.
TableRowTexts Product(int id, int from, int source, const std::string& action)
{
    // Product(14, SlicedTomato, Tomato, "CUT") makes two rows: element 14 with Tomato as its
    // food_source, and the recipe that turns SlicedTomato into 14 by CUT. The source is thus given
    // apart from the element that the action is applied to.
    return {{"elements", fmt::format("id: {} food_source: {} transform_value: 4", id, source)},
            RecipeRow(from, action, id)};
}

std::string MixedIn(const std::string& tool, const std::vector<int>& elements)
{
    // The elements are those that go into the tool, not those that come out. The pudding lists
    // Milk and Rice here, while its formula asks for 54 and CookedRice. The tool's prefix also
    // differs from the CONTAINER_TYPE_ that Form uses.
    return fmt::format("mix_element_ids: [{}] mix_container_type: AICONTAINER_TYPE_{}", fmt::join(elements, ", "),
                       tool);
}

// Each member has a default, so a dish names just the ones it needs. Designated initializers must
// follow the order of declaration: formula, product, forms.
struct DishRows
{
    std::string formula = {}; ///< more fields of its formula
    TableRowTexts product = {};
    TableRowTexts forms = {};
};

/// A dish of its own, which is all that the guests want unless the rows say otherwise.
StageOption Dish(const std::string& name, const std::vector<int>& elements, const DishRows& more,
                 const std::string& northWall = "T t c p V T T T")
{
    // The dish's own formula fields come last in the text, after the price, time and speed given
    // here. The dish without a deadline uses this to put a speed of 0 behind the speed of 1.
    TableRowTexts rows{{"formula", fmt::format("id_key: {} element_ids: [{}] formula_group_id: 3 order_base_price: 30 "
                                               "order_count_down_time: 60000 order_count_down_speed: 1 {}",
                                               OwnDish, fmt::join(elements, ", "), more.formula)},
                       Menu({OwnDish})};
    // These rows follow the menu with the single dish, so a further Menu row among the forms, as
    // in eitherCut, comes later than that one.
    rows.insert(rows.end(), more.product.begin(), more.product.end());
    rows.insert(rows.end(), more.forms.begin(), more.forms.end());
    return {.name = "dish: " + name, .rows = std::move(rows), .plan = KitchenWith(northWall)};
}

Options Dishes()
{
    const auto diced = Product(14, SlicedTomato, Tomato, "CUT");
    const TableRowTexts dicedForms{Form({14}, "CHOPPING_BOARD"), Form({14}, "TABLE"), Form({14}, "PLATE")};
    // Adds a second dish to the menu. The 14 in this menu is a key of the formula table, like
    // OwnDish, whereas the 14 given to Product and Form is an element.
    TableRowTexts eitherCut = dicedForms;
    eitherCut.push_back(Menu({OwnDish, 14}));

    // Rice that is cooked with milk, in the only cooker, and by chefs with little room.
    StageOption pudding = Dish("cooked together with rice", {54, CookedRice},
                               {.formula = MixedIn("RICE_COOKER_INNER", {Milk, Rice}),
                                .product = Product(54, Milk, Milk, "COOK_RICE"),
                                .forms = {Cooking({54}, "RICE_COOKER_INNER"),
                                          Cooking({54, CookedRice}, "RICE_COOKER_INNER"),
                                          Form({54, CookedRice}, "PLATE"),
                                          {"elements_model", "id: 10447 container_type: CONTAINER_TYPE_BONFIRE"}}});
    // Replaces the whole plan rather than the north wall, because this kitchen has fewer tables in
    // its other rows too. It has no events line, unlike the plans from KitchenWith.
    pudding.plan = R"(
        # m # r R # # T
        K . . . . . . G
        # . A . . A . T
        X . . . . . . #
        # S P # # # # #)";

    // All these dishes share the formula key 90, which works because Play builds its kitchen from
    // one option at a time. Forms are needed for the states on the way as well as for the finished
    // dish: three slices on a plate also need the form with two.
    return {
        Dish("one raw food", {Milk}, {.forms = {Form({Milk}, "PLATE")}}, "T m T T T T T T"),
        Dish("cut twice", {14}, {.product = diced, .forms = dicedForms}),
        Dish("cut once or twice", {14}, {.product = diced, .forms = eitherCut}),
        Dish("cooked, then cut", {15},
             {.product = Product(15, BoiledTomato, Tomato, "CUT"),
              .forms = {Form({BoiledTomato}, "TABLE"), Form({BoiledTomato}, "CHOPPING_BOARD"),
                        Form({15}, "CHOPPING_BOARD"), Form({15}, "TABLE"), Form({15}, "PLATE")}}),
        pudding,
        Dish("three of a kind", {SlicedTomato, SlicedTomato, SlicedTomato},
             {.forms = {Form({SlicedTomato, SlicedTomato}, "PLATE"),
                        Form({SlicedTomato, SlicedTomato, SlicedTomato}, "PLATE")}}),
        Dish("sliced and boiled", {SlicedTomato, BoiledTomato},
             {.forms = {Form({BoiledTomato}, "PLATE"), Form({SlicedTomato, BoiledTomato}, "PLATE")}}),
        Dish("deep-fried together", {17, Chips},
             {.formula = MixedIn("FRYING_BASKET", {SlicedTomato, SlicedPotato}),
              .product = Product(17, SlicedTomato, Tomato, "FRIED"),
              .forms = {Cooking({17}, "FRYING_BASKET"), Cooking({17, Chips}, "FRYING_BASKET"), Form({17}, "PLATE"),
                        Form({17, Chips}, "PLATE")}},
             "T t p T Y T T T"),
        Dish("fried together", {18, FriedFish},
             {.formula = MixedIn("PAN", {SlicedTomato, SlicedFish}),
              .product = Product(18, SlicedTomato, Tomato, "FRY"),
              .forms = {Cooking({18}, "Pan"), Cooking({18, FriedFish}, "Pan"), Form({18}, "PLATE"),
                        Form({18, FriedFish}, "PLATE")}},
             "T t f T F T T T"),
        Dish("baked alone", {BakedTomato},
             {.formula = MixedIn("OVEN", {SlicedTomato}), .forms = {Form({BakedTomato}, "PLATE")}}, "T t T T O T T T"),
        Dish("steamed alone", {SteamedFish},
             {.formula = MixedIn("FOOD_STEAMER", {SlicedFish}), .forms = {Form({SteamedFish}, "PLATE")}},
             "T f T T E T T T"),
        Dish("laid into bread", {SlicedTomato, RolledDough},
             {.formula = MixedIn("HAMBURG", {SlicedTomato, RolledDough}),
              .forms = {{"elements_model", "id: 10457 is_food_container: true"}}},
             "T t d T T T T T"),
        Dish("of one cuisine", {SlicedTomato, SlicedCucumber},
             {.forms = {{"elements_model", "id: 10441 formula_group_ids: 3"}}}),
        Dish(
            "of meat and without a deadline", {SlicedTomato},
            {.formula = "order_count_down_speed: 0", .forms = {{"elements", "id: 10 food_group: ELEMENT_GROUP_MEAT"}}}),
        Dish("taken out when it warns", {BoiledTomato, BoiledPotato},
             {.formula = MixedIn("POT", {SlicedTomato, SlicedPotato}),
              .forms = {{"elements_model", "id: 10232 take_out_state: KITCHEN_UTENSIL_STATE_WARNING"}}}),
    };
}

// Chefs

/// The abilities that no sample chef has, and the parts of a property that no row uses.
Options Abilities()
{
    // The last group is left open on purpose, and add closes it. A part such as "CPROP_D: 1000 "
    // therefore lands inside the CHOP_ABILITY group, while a new ability starts with a brace that
    // closes this group and then opens its own. Closing the text here would break both.
    const std::string usual = "prop_configs { type: CPROP_TYPE_CHOP_VALUE CPROP_B: 100 } "
                              "prop_configs { type: CPROP_TYPE_CHOP_CRIT_ABILITY CPROP_B: 5000 } "
                              "prop_configs { type: CPROP_TYPE_MOVE_ABILITY CPROP_B: 10000 } "
                              "prop_configs { type: CPROP_TYPE_PLAYER_WASH_ABILITY CPROP_B: 10000 } "
                              "prop_configs { type: CPROP_TYPE_PLAYER_COOK_ABILITY CPROP_B: 10000 } "
                              "prop_configs { type: CPROP_TYPE_CHOP_ABILITY CPROP_B: 10000 ";
    Options options;
    const auto add = [&](const std::string& name, const std::string& more) {
        options.push_back({"robot_prop_group: " + name, {{"robot_prop_group", "id_key: 10 " + usual + more + "}"}}});
    };
    // Starts at 1 to leave out the enum's zero value. For a number without a name, CPropType_Name
    // gives an empty text; the search below then looks for a single space, finds it, and skips
    // that number.
    for (int ability = 1; ability < RES::CPROP_TYPE_MAX; ++ability)
    {
        const std::string& type = RES::CPropType_Name(static_cast<RES::CPropType>(ability));
        // Abilities that the usual text already has are skipped, so no type gets two groups. The
        // space after the name stops a short name from matching the beginning of a longer one, as
        // CPROP_TYPE_CHOP would in CPROP_TYPE_CHOP_VALUE.
        if (usual.find(type + " ") == std::string::npos)
            add(type, fmt::format("}} prop_configs {{ type: {} CPROP_B: 10000 ", type));
    }
    for (const char* part : {"CPROP_BD", "CPROP_BP", "CPROP_D", "CPROP_P"})
        add(part, fmt::format("{}: 1000 ", part));
    return options;
}

// The same text serves as the option's name and as its row, so the name of a failed option shows
// exactly which fields were set. Each option changes the row with robot_id_key 1.
Options RobotBehaviours()
{
    Options options;
    for (const char* fields :
         {"mix_in_plate_idle_probability: 10000 mix_in_plate_idle_time: 1000",
          "put_to_cooker_idle_probability: 10000 put_to_cooker_idle_time: 1000",
          "pick_up_cooker_idle_probability: 10000 pick_up_cooker_idle_time: 1000",
          "cut_idle_probability: 5000 cut_idle_time: 1000 score_range_correction_delta: 5000 "
          "score_range_correction { score_range_min: -1000 score_range_max: 1000 correction_factor: 5000 }"})
        options.push_back({fmt::format("robot_behavior_config: {}", fields),
                           {{"robot_behavior_config", fmt::format("robot_id_key: 1 {}", fields)}}});
    return options;
}

// Rules

Options EndConditions()
{
    Options options;
    const auto add = [&](const std::string& type, const std::string& outcome)
    {
        // The two rows depend on each other: the first defines condition 90, and the second makes
        // stage 1006 use it through condition_id. For TIMEOUT and ADD_CONTINUE, the types become
        // OVER_CONDITION_TYPE_TIMEOUT and OVER_CONDITION_WIN_TYPE_ADD_CONTINUE. Play takes an
        // ended battle for a fault, so an option passes only if its condition lets the battle run
        // for the minute.
        options.push_back(
            {fmt::format("bm_overcondition: {} {}", type, outcome),
             {{"bm_overcondition", fmt::format("id_key: 90 condition_type: OVER_CONDITION_TYPE_{} outcome_type: "
                                               "OVER_CONDITION_WIN_TYPE_{}",
                                               type, outcome)},
              {"bm_pve", "id_key: 1006 init_start_count: 1 over_condition_param_array { condition_id: 90 "
                         "condition_param: 1000 star_param: [1, 2] special_param: [1000, 10] }"}},
             Stages::Pve});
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
        add(type, "ADD_CONTINUE");
    // Types and outcomes are not crossed. The 22 types above share one outcome, and these four
    // outcomes share one type, which makes 26 options.
    for (const char* outcome : {"INVALID", "ADD_WIN", "ADD_QUIT", "DEDUCTION_QUIT"})
        add("FINISH_ORDER", outcome);
    return options;
}

/// A mission of the school on the stage of every fight mode.
Options Missions()
{
    // The school row has the stage's own number as its key. As isInOwnKitchen is set, Play passes
    // on just the two rows given here, and isMission makes it mark the room as a mission before
    // the battle is set up.
    Options options;
    for (const int stage : Stages::All)
        options.push_back(
            {.name = fmt::format("bm_school: {}", stage),
             .rows = {{"bm_school", fmt::format("id_key: {} over_condition_param_array {{ condition_id: 3 "
                                                "condition_param: 100 star_param: 100 }} over_condition_param_array {{ "
                                                "condition_id: 4 condition_param: 9 star_param: 9 }}",
                                                stage)},
                      {"station", "type: CONTAINER_TYPE_STOVE warning_speed_school: 1"}},
             .stage = stage,
             .isInOwnKitchen = true,
             .isMission = true});
    return options;
}

Options StageRules()
{
    // The key must end with a space, because the fields are joined straight onto it: "id_key: 1004
    // " and "init_start_count: 2" make one row. The name leaves the key out.
    const auto inOwnKitchen = [](int stage, const std::string& table, const std::string& key,
                                 const std::string& fields) -> StageOption {
        return {.name = table + ": " + fields, .rows = {{table, key + fields}}, .stage = stage, .isInOwnKitchen = true};
    };
    Options options{
        {"battle_element_init: on a table",
         {{"battle_info", "id: 1001 battle_element_init_id: 90"},
          {"battle_element_init", "id: 90 single_element_init_config_array { container_type: CONTAINER_TYPE_TABLE "
                                  "scene_container_id: '1' element_id_array: 10 element_container_type: "
                                  "CONTAINER_TYPE_TABLE }"}}},
        inOwnKitchen(Stages::Endless, "bm_endless", "id_key: 1004 ", "init_start_count: 2"),
        inOwnKitchen(Stages::SlotMachine, "bm_slotmachine", "id: 1005 ", "rate_of_gold_formula_increment: 5"),
        inOwnKitchen(Stages::Pve, "battle_element_exit", "id: 2 ", "trigger_create_time: 1000"),
        inOwnKitchen(Stages::Pve, "station_slime", "id_key: 1 ", "content: 1 content_type: CONTAINER_TYPE_PLATE"),
    };
    // The first entry spells out std::tuple so that the type of the list can be deduced; the
    // entries in plain braces then convert to it. These options keep the default stage and play in
    // the small kitchen.
    for (const auto& [table, key, fields] :
         {std::tuple("battle_info", "id: 1001 ", "fire_type: FIRE_TYPE_SPREAD"),
          {"battle_info", "id: 1001 ", "fire_type: FIRE_TYPE_NOT_BURN"},
          {"battle_info", "id: 1001 ", "disable_robot: true average_score: 100"},
          {"battle_info_event", "id: 1001 ", "prop_interval: 0 prop_init_pos: 0"},
          {"cprop", "prop_type_key: CPROP_TYPE_PLAYER_MOVE_SPEED ", "min_value: 100"},
          {"order", "id_key: 1001 ", "final_time: 270000 final_time_buff_id_str: 'rush'"}})
        options.push_back({fmt::format("{}: {}", table, fields), {{table, fmt::format("{}{}", key, fields)}}});
    return options;
}

Options MapFields()
{
    Options options;
    // The name 'cart' has to be the same in the table row and in the plan, as it ties the mover to
    // its times. For the first entry the plan's line ends in mover { name: 'cart' rotate: true },
    // since doubled braces print as single ones.
    for (const char* mover : {"rotate: true", "move_disable: true", "move_warning_time: 3000",
                              "configType: 1 stationState: 1", "selfStation { deathTrigger: true }"})
        options.push_back(
            {.name = fmt::format("map: mover {}", mover),
             .rows = {{"move_object_config", "id: 90 battle_info_id: 1001 object_name: 'cart' move_time_period: "
                                             "'0:(1,5000|0,5000,1,5000)' path_using_time: '0:1500,1:1500'"}},
             .plan =
                 KitchenWith("T t c p V M T T",
                             fmt::format("M: Table path 0,0 1,0 path 1,0 0,0 mover {{ name: 'cart' {} }}", mover))});
    options.push_back({.name = "map: infinite_food",
                       .rows = {Menu({13})},
                       .plan = KitchenWith("T H c p V T T T", "H: HugeFood { elementId: 81 infinite_food: true }")});
    return options;
}

} // namespace

const std::vector<StageOption>& StageOptions::All()
{
    // Built on the first call and kept until the program ends, so references to its options stay
    // valid. IdOfForm's counter therefore runs through the dishes once, and their new ids do not
    // change between calls.
    static const Options options = []
    {
        Options all;
        for (const Options& group :
             {Dishes(), Abilities(), RobotBehaviours(), EndConditions(), Missions(), StageRules(), MapFields()})
            all.insert(all.end(), group.begin(), group.end());
        return all;
    }();
    return options;
}

OptionPlay StageOptions::Play(const StageOption& option)
{
    const RoomSetup setup{.stage = option.stage,
                          .robots = "0123",
                          .mode = LockStepMode::Replay,
                          .randomEvents = true,
                          .beforeInit = [&]
                          {
                              // With |=, an option that is no mission adds false and 0 and so
                              // leaves the room's values as they were.
                              GameRoom::Instance()->IsRequired |= option.isMission;
                              GameRoom::Instance()->MissionId |= option.isMission ? 1 : 0;
                          }};
    // The basis for the small kitchen: two orders at first, from a menu of dishes 1 and 2. The
    // option's rows are added behind these, so a dish option's menu comes after this one, under
    // the same OwnMenu key.
    TableRowTexts rows{
        {"order", fmt::format("id_key: {} order_group_id: {} first_order_count: 2 min_order_count: 2 "
                              "max_order_count: 3 battle_time: 300",
                              option.stage, OwnMenu)},
        Menu({1, 2}),
        {"battle_info_event", fmt::format("id: {} prop_interval: 10000 prop_config: '-1,1:1:(1,2)'", option.stage)}};
    rows.insert(rows.end(), option.rows.begin(), option.rows.end());

    ServeLog serves;
    // In the stage's own kitchen only the option's rows are passed on, because the basic rows
    // would bring in the menu and order counts of the small one.
    const auto kitchen = option.isInOwnKitchen
                             ? std::make_unique<Kitchen>(setup, option.rows)
                             : std::make_unique<Kitchen>(
                                   option.plan.empty() ? KitchenWith("T t c p V T T T") : option.plan, setup, rows);
    BattleRules rules;
    OptionPlay play;
    // Seconds turns a time into steps, the unit of Step and of the pauses. Pauses are counted once
    // per step, before the checks, so the step that brings a fault is counted too.
    while (play.fault.empty() && kitchen->Step() < Seconds(60))
    {
        kitchen->Run();
        serves.CountPauses();
        // An ended battle is reported ahead of a broken rule from the same step. An empty text
        // means that all is well and keeps the loop going.
        play.fault = kitchen->IsOver() ? "the battle ended" : rules.FirstBreach();
    }
    play.dishes = serves.Dishes();
    play.longestPause = serves.LongestPause();
    // Later checks run only while no fault is known, so the earliest one is kept. A pause of
    // exactly 40 seconds still passes. The number of dishes is recorded but not judged here.
    if (play.fault.empty())
        play.fault = kitchen->Errors();
    if (play.fault.empty() && play.longestPause > Seconds(40))
        play.fault = "the orders stopped";
    return play;
}

} // namespace brigade
