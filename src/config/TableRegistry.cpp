/*
 * Holds the fixed list that ties each configuration table to the message type of its rows, to its
 * key fields and, for six tables, to the TableLinks function that completes a row. It only
 * describes the tables and loads nothing itself. The names are plain strings, so the compiler does
 * not notice a misspelt table, record or key field.
 */
#include "config/TableRegistry.h"

#include "config/TableLinks.h"

namespace brigade
{

// Each call returns a view of the same static array, so nothing is allocated and a caller may keep
// the span.
std::span<const TableEntry> RegisteredTables()
{
    // Members left out take the defaults of TableEntry: common_option is keyed by field number 1,
    // station by type, and asset_prop by asset_type_key together with asset_id_key. The link is
    // the fifth member, so entries that set it without naming keys write two nullptr first. A link
    // function casts its row unchecked and must stand beside the record it casts to, as Formula
    // does beside PB_Formula. The order is not one of dependency: bm_slotmachine precedes
    // bm_slotmachine_performance, whose rows its link copies.
    static constexpr TableEntry entries[] = {
        {"common_option", "PB_CommonOption"},
        {"server_list", "PB_ServerList"},
        {"error_code", "PB_ErrorCode"},
        {"res", "PB_Res"},
        {"res_sprite", "PB_ResSprite"},
        {"res_preload", "PB_ResPreload"},
        {"channel", "PB_Channel"},
        {"tip", "PB_Tip"},
        {"device", "PB_Device"},
        {"device_notch", "PB_DeviceNotch"},
        {"graphics_setting", "PB_GraphicsSetting"},
        {"lan_config", "PB_Language"},
        {"font_template", "PB_FontTemplate"},
        {"share_facebook", "PB_ShareFacebook"},
        {"asset_prop", "PB_AssetProp", "asset_type_key", "asset_id_key"},

        {"hero_prop", "PB_HeroProp"},
        {"hero_skin_prop", "PB_HeroSkinProp"},
        {"pendant_prop", "PB_Pendant"},
        {"rank_grade", "PB_RankGrade"},
        {"mission_prop", "PB_MissionProp"},
        {"tutorial_res", "PB_TutorialRes", "type_key", "name_key"},

        {"endless_option", "EndlessOption"},
        {"credit_option", "PB_CreditOption"},
        {"noble_option", "PB_NobleOption"},
        {"battle_pass_option", "PB_BattlePassOption"},
        {"observer_option", "PB_ObserverOption"},
        {"settlement_option", "PB_SettlementOption"},
        {"settlement_behavior_coefficient", "PB_SettlementBehaviorCoefficientProp"},
        {"pve_option", "PveOption"},

        {"battle_info", "PB_BattleInfo"},
        {"battle_option", "PB_BattleOption"},
        {"battle_option_client", "PB_BattleOptionClient"},
        {"battle_element_exit", "PB_BattleElementExit"},
        {"battle_element_init", "PB_BattleElementInit"},
        {"battle_kitchen_utensil", "PB_BattleKitchenUtensil"},
        {"battle_loading_tips", "PB_BattleLoadingTips"},
        {"battle_info_event", "PB_BattleInfoEvent"},
        {"button_location", "PB_ButtonLocation"},
        {"map_camera", "PB_MapCamera"},
        {"move_object_config", "PB_MoveObjectConfig"},
        {"move_object_trigger", "PB_MoveObjectTrigger"},
        {"stage_all", "PB_Stage"},

        {"station", "PB_Station", "type"},
        {"station_kitchen", "PB_StationKitchen"},
        {"kitchenutensil", "PB_KitchenUtensil"},
        {"station_sakura", "PB_SakuraStation", "id_key", "station_key"},
        {"station_slime", "Slime"},
        {"station_slime_birth_info", "SlimeBirthInfo"},
        {"station_slime_birth_config", "SlimeBirthConfig"},
        {"train", "PB_Train"},

        {"cprop", "PB_CProp"},
        {"player_state", "PB_Player_State"},
        {"skill", "PB_Skill"},
        {"skill_missile", "PB_SkillMissile"},
        {"skill_buff", "PB_SkillBuff"},
        {"robot", "PB_Robot"},
        {"robot_prop_group", "PB_RobotPropGroup"},
        {"robot_behavior_config", "PB_RobotBehaviorConfig"},

        {"elements", "PB_Element"},
        {"elements_model", "PB_ElementsModel"},
        {"elements_transform", "PB_ElementsTransform"},
        {"formulagroup", "PB_FormulaGroup"},
        {"formula", "PB_Formula", nullptr, nullptr, TableLinks::Formula},

        {"battle_order_config", "PB_BattleOrderConfigGroup"},
        {"order", "PB_Order", nullptr, nullptr, TableLinks::Order},
        {"bm_customer", "PB_BMCustomer"},
        {"bm_endless_time", "PB_BMEndlessTimeConfigGroup"},
        {"bm_overcondition", "PB_OverCondition"},
        {"bm_endless", "PB_BMEndless", nullptr, nullptr, TableLinks::Endless},
        {"bm_pve", "PB_BMPVE", nullptr, nullptr, TableLinks::Pve},
        {"bm_school", "BM_School", nullptr, nullptr, TableLinks::School},
        {"bm_slotmachine", "PB_BMSlotMachine", nullptr, nullptr, TableLinks::SlotMachine},
        {"bm_slotmachine_performance", "PB_BMSlotMachinePerformance"},
        {"bm_slotmachine_weight", "PB_BMSlotMachineWeight"},
    };
    // The span takes its length from the array's type, so a new entry needs no count adjusted
    // here.
    return entries;
}

} // namespace brigade
