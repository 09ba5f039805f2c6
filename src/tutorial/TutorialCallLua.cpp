/*
 * Connects the tutorial's static slots to the script functions of the same purpose. Init looks
 * each global up by name and stores it in its slot; from then on other code calls the slots like
 * ordinary functions. It has to run before those calls can reach the scripts.
 */
#include "tutorial/TutorialCallLua.h"

#include "platform/script/ScriptMachine.h"

namespace brigade
{

void TutorialCallLua::Init(const ScriptMachine& scripts)
{
    // The slots differ in signature, hence the auto parameter; the slot's own type fixes the
    // arguments and the result of later calls.
    const auto fetch = [&](auto& slot, const char* name) { slot = scripts.Global<ScriptFunction>(name); };
    fetch(TutorialShowGuideDialogue, "tutorial_show_guide_dialogue");
    fetch(TutorialHideGuideDialogue, "tutorial_hide_guide_dialogue");
    fetch(TutorialCloseNpcTalk, "tutorial_close_NpcTalk");
    fetch(TutorialShowOrderGuide, "tutorial_show_order_guide");
    // The strings must match the scripts letter for letter, mixed capitals included.
    fetch(TutorialTutorialHighlightUi, "tutorial_TutorialHighlightUi");
    fetch(TutorialAddUiHoleOrder, "tutorial_add_ui_hole_order");
    fetch(TutorialAddUiHoleUi, "tutorial_add_ui_hole_ui");
    fetch(TutorialAddUiHoleGo, "tutorial_add_ui_hole_go");
    fetch(TutorialNpcTalk, "tutorial_NpcTalk");
    fetch(TutorialCloseImageGuide, "tutorial_Close_ImageGuide");
    fetch(TutorialImageGuide, "tutorial_ImageGuide");
    fetch(TutorialShowSkipButton, "tutorial_show_skip_button");
    fetch(TutorialHideSkipButton, "tutorial_hide_skip_button");
    // Not the same global as tutorial_Close_ImageGuide above, which fills TutorialCloseImageGuide.
    fetch(tutorial_close_image_guide, "tutorial_close_image_guide");
    fetch(tutorial_start_mission, "tutorial_start_mission");
    fetch(tutorial_show_plot, "tutorial_show_plot");
    fetch(tutorial_set_change_scene, "tutorial_set_change_scene");
    fetch(tutorial_show_dialog_corner, "tutorial_show_dialog_corner");
    fetch(tutorial_close_dialog_corner, "tutorial_close_dialog_corner");
    fetch(tutorial_show_order_bubble, "tutorial_show_order_bubble");
    fetch(tutorial_close_order_bubble, "tutorial_close_order_bubble");
    fetch(tutorial_show_big_dialogue, "tutorial_show_big_dialogue");
    fetch(tutorial_close_big_dialogue, "tutorial_close_big_dialogue");
    fetch(tutorial_show_order_generate, "tutorial_show_order_generate");
    // This slot and the next return bool, and TutorialCondition uses their results as its answers.
    fetch(tutorial_is_playing_plot, "tutorial_is_playing_plot");
    fetch(tutorial_is_101_first_game, "tutorial_is_101_first_game");
}

} // namespace brigade
