#pragma once

#include "fixedpoint/EngineVectors.h"
#include "platform/script/ScriptSlot.h"

#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

class SceneObject;
class ScriptMachine;

/// The script functions that show and close the tutorial's dialogues and overlays. One that the scripts lack, or whose
/// state has closed, does nothing and answers false. Times are in seconds.
struct TutorialCallLua
{
    using Text = std::string_view;

    /// Fetches them all from the globals.
    static void Init(const ScriptMachine& scripts);

    // A bubble over a scene object
    static inline ScriptSlot<void(SceneObject* anchor, Text key, bool flop, Vector2 offset)> TutorialShowGuideDialogue;
    static inline ScriptSlot<void()> TutorialHideGuideDialogue;

    // A talk, which the scripts end by raising EVT_END_NPC_TALK
    static inline ScriptSlot<void(int, Text, float time, const std::vector<std::string>& lines, int lineCount)>
        TutorialNpcTalk;
    static inline ScriptSlot<void()> TutorialCloseNpcTalk;
    static inline ScriptSlot<void()> TutorialShowSkipButton;
    static inline ScriptSlot<void()> TutorialHideSkipButton;

    // Dialogues that nobody has to answer
    static inline ScriptSlot<void(Text, int, Text, int, float time)> tutorial_show_dialog_corner;
    static inline ScriptSlot<void()> tutorial_close_dialog_corner;
    static inline ScriptSlot<void(int, Text, Text, float time)> tutorial_show_big_dialogue;
    static inline ScriptSlot<void()> tutorial_close_big_dialogue;

    // A picture. The first closes it at the end of a battle, the second at the chart's word.
    static inline ScriptSlot<void(Text, float time)> TutorialImageGuide;
    static inline ScriptSlot<void()> TutorialCloseImageGuide;
    static inline ScriptSlot<void()> tutorial_close_image_guide;

    // A shade over the screen, with holes
    static inline ScriptSlot<void(Text)> TutorialTutorialHighlightUi;
    static inline ScriptSlot<void(int order, bool)> TutorialAddUiHoleOrder;
    static inline ScriptSlot<void(Text control, bool)> TutorialAddUiHoleUi;
    static inline ScriptSlot<void(Vector3 position, int, int)> TutorialAddUiHoleGo;

    // Orders
    static inline ScriptSlot<void(int, int, Text, Text, float)> TutorialShowOrderGuide;
    static inline ScriptSlot<void(Text key, float time)> tutorial_show_order_bubble;
    static inline ScriptSlot<void()> tutorial_close_order_bubble;
    static inline ScriptSlot<void(Text, int)> tutorial_show_order_generate;

    // Missions and stories
    static inline ScriptSlot<void(int)> tutorial_start_mission;
    static inline ScriptSlot<void(int)> tutorial_show_plot;
    static inline ScriptSlot<void(bool)> tutorial_set_change_scene;
    static inline ScriptSlot<bool()> tutorial_is_playing_plot;
    static inline ScriptSlot<bool()> tutorial_is_101_first_game;
};

} // namespace brigade
