/*
 * Checks that keys posted to the platform's Input reach the battle's stick and buttons through a
 * PlayerInputManager component. A test posts a key, runs a frame, and then reads the axis from
 * InputManager or looks at what the chef holds.
 */
#include "battle/engine/EngineBattle.h"
#include "battle/engine/InputManager.h"
#include "battle/entities/player/Player.h"
#include "client/input/PlayerInputManager.h"
#include "core/Clock.h"
#include "events/EventBus.h"
#include "events/EventViewToView.h"
#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"
#include "support/Scene.h"
#include "support/battle/Kitchen.h"

namespace brigade
{
namespace
{

class Keyboard : public SceneTest
{
protected:
    Keyboard()
    {
        // The kitchen member is built before this body runs, so the engine is marked as loaded
        // with a battle already in place.
        EngineBattle::Instance()->SetEngineLoadingReady(true);
        SceneObject::Create("Keyboard").AddComponent<PlayerInputManager>();
        Run();
    }

    // Input is shared state, and keys still held here would otherwise reach the next test.
    ~Keyboard() override { Input::Reset(); }

    /// Presses or releases a key, and gives the stick a frame later.
    static std::pair<float, float> Stick(Key key, InputEvent::Kind kind = InputEvent::Kind::KeyDown)
    {
        Input::Post({.kind = kind, .key = key});
        Run();
        return {InputManager::Instance()->RealAxis().x, InputManager::Instance()->RealAxis().y};
    }

    Kitchen kitchen{"T t T T T\nT A . B T\nT T T T T"};
};

TEST_F(Keyboard, HeldKeysAddUpAndReleaseTheStickOnce)
{
    // No key is released between these calls, so the directions add up: S cancels W, and D then
    // cancels A.
    EXPECT_EQ(Stick(Key::W), std::pair(0.f, 1.f));
    EXPECT_EQ(Stick(Key::A), std::pair(-1.f, 1.f));
    EXPECT_EQ(Stick(Key::S), std::pair(-1.f, 0.f));
    EXPECT_EQ(Stick(Key::D), std::pair(0.f, 0.f));

    // The four keys are still held and sum to zero. Pressing Q must not make the keyboard write
    // that zero over the 0.5 sent here.
    InputManager::Instance()->SendMove({0.5f, 0, 0});
    EXPECT_EQ(Stick(Key::Q), std::pair(0.5f, 0.f)) << "a finger on the stick is left alone";
}

TEST_F(Keyboard, InteractsOnlyWhileTheJoystickIsShown)
{
    kitchen.StandAt("t");
    // Hiding comes first, because a chef who had already picked something up would hide a press
    // that wrongly got through.
    for (const auto event : {EventViewToView::EVT_HIDE_UI_VIEW, EventViewToView::EVT_SHOW_UI_VIEW})
    {
        EventManager.DispatchEvent(event, std::string_view("Joystick"));
        Stick(Key::J);
        Stick(Key::J, InputEvent::Kind::KeyUp);
        kitchen.Run(2);
        EXPECT_EQ(kitchen.Chef().HasContent(), event == EventViewToView::EVT_SHOW_UI_VIEW);
    }
}

TEST_F(Keyboard, AnswersATutorialThatHasPausedButRestsWhileTimeStandsStill)
{
    EngineBattle::Instance()->SetPaused(true);
    EXPECT_EQ(Stick(Key::W), std::pair(0.f, 1.f));
    // D would turn the axis to (1, 1) if it were taken, but it stays at the value W gave it.
    Clock::SetTimeScale(0);
    EXPECT_EQ(Stick(Key::D), std::pair(0.f, 1.f));
    Clock::SetTimeScale(1);
}

} // namespace
} // namespace brigade
