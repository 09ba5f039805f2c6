#pragma once

namespace brigade
{

/// Messages between the parts of the presentation, the battle UI and the tutorial. The note beside a number is what it
/// carries.
struct EventViewToView
{
    static constexpr int EVT_BATTLE_MONO_REBUILD_FINISH = 80001;  ///< no arguments
    static constexpr int EVT_SET_SHOW_MAGNIGY = 80002;            ///< (bool)
    static constexpr int EVT_HIDE_TUTORIAL_JOYSTICK_TIPS = 80003; ///< no arguments
    static constexpr int EVT_SHOW_TUTORIAL_JOYSTICK_TIPS = 80004; ///< (text, text)
    static constexpr int EVT_END_UI_HIGHLIGHT = 80005;            ///< no arguments, listened for only
    static constexpr int EVT_SHOW_UI_VIEW = 80006;                ///< (text name)
    static constexpr int EVT_HIDE_UI_VIEW = 80007;                ///< (text name)
    static constexpr int EVT_HIGHLIGHT_OP_BTN = 80008;            ///< (text name, bool highlight)
    static constexpr int EVT_END_NPC_TALK = 80009;                ///< no arguments, listened for only
    static constexpr int EVT_SHOW_ORDER_DETAILS = 80010;
    static constexpr int EVT_SHOW_VIDEO_PATTERN = 80011;
    static constexpr int EVT_HIDE_VIDEO_PATTERN = 80012;
    static constexpr int EVT_SHOW_ORDER_UI = 80013;
    static constexpr int EVT_HIDE_ORDER_UI = 80014;
    static constexpr int EVT_SHOW_SKILL_INFO = 80015;
    static constexpr int EVT_INIT_SHOW_FORMULA = 80016; ///< (text)
    static constexpr int EVT_CREATE_FOOD_ICON = 80017;  ///< (MonoFood, int list, int) or (MonoMoveable, int list, int)
    static constexpr int EVT_CLEAR_FOOD_ICON = 80018;   ///< (MonoFood)
    static constexpr int EVT_CREATE_SLIDER = 80019;
    static constexpr int EVT_UPDATE_SLIDER = 80020; ///< (scene transform, float, bool)
    static constexpr int EVT_CLEAR_SLIDER = 80021;  ///< (scene transform)
    static constexpr int EVT_HIDE_ICON = 80022;
    static constexpr int EVT_SHOW_ICON = 80023;
    static constexpr int EVT_CREATE_BURN_ICON = 80024;         ///< (scene transform)
    static constexpr int EVT_CLEAR_BURN_ICON = 80025;          ///< (scene transform)
    static constexpr int EVT_CREAT_COMPLETE_ICON = 80026;      ///< (scene transform)
    static constexpr int EVT_CLEAR_COMPLETE_ICON = 80027;      ///< (scene transform)
    static constexpr int EVT_UPDATE_WARNING_ICON = 80028;      ///< (scene transform, int, bool)
    static constexpr int EVT_CLEAR_WARNING_ICON = 80029;       ///< (scene transform)
    static constexpr int EVT_BATTLE_DIALOG_TIPS = 80030;       ///< (scene transform, text)
    static constexpr int EVT_BATTLE_DIALOG_TIPS_IMAGE = 80031; ///< (scene transform, text, int)
    static constexpr int EVT_PLAYER_CHOP_AUDIO = 80032;
    static constexpr int EVT_ENABLE_PLAYER_INPUT = 80033;          ///< no arguments
    static constexpr int EVT_HIDE_PLAYER_NAME = 80034;             ///< (int guid)
    static constexpr int EVT_SHOW_PLAYER_NAME = 80035;             ///< (int guid)
    static constexpr int EVT_END_GAME = 80036;                     ///< no arguments
    static constexpr int EVT_SET_TUTORIAL_CONTROL_ORDER = 80038;   ///< (bool)
    static constexpr int EVT_TUTORIAL_REFRESH_FINAL_ORDER = 80039; ///< (Order)
    static constexpr int EVT_TUTORIAL_SEND_FOOD = 80040;           ///< (Order)
    static constexpr int EVT_OPEN_POT_CHEST = 80041;               ///< no arguments
    static constexpr int EVT_REFRESH_TREASURE_ITEM_DATA = 80042;   ///< no arguments
    static constexpr int EVT_CAPTURE_SCREEN_SHOT_END = 80043;
    static constexpr int EVT_CREATE_FIRE_LEVEL = 80044;   ///< (scene transform)
    static constexpr int EVT_REFRESH_FIRE_LEVEL = 80045;  ///< (scene transform, FP, bool)
    static constexpr int EVT_SHOW_TIME_UP = 80046;        ///< (bool)
    static constexpr int EVT_NEW_LUCKY_CAT_ORDER = 80047; ///< (scene transform, Order)
    static constexpr int EVT_PLAYER_CUT_FOOD = 80048;     ///< (int guid)
};

} // namespace brigade
