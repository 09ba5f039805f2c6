#include "client/input/PlayerInputManager.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/InputManager.h"
#include "core/Clock.h"
#include "events/EventBus.h"
#include "events/EventViewToView.h"
#include "platform/input/Input.h"

#include <utility>

namespace brigade
{

namespace
{

constexpr std::string_view JoystickView = "Joystick";

} // namespace

void PlayerInputManager::Start()
{
    mHidden = EventManager.Subscribe(EventViewToView::EVT_HIDE_UI_VIEW, Listen<&PlayerInputManager::OnHideView>(this));
    mShown = EventManager.Subscribe(EventViewToView::EVT_SHOW_UI_VIEW, Listen<&PlayerInputManager::OnShowView>(this));
}

void PlayerInputManager::Update()
{
    // A press behind the pause menu would be stored, and run after it. A tutorial's pause lets time run, and may wait
    // for a press.
    const EngineBattle& engine = *EngineBattle::Instance();
    if (StopKeyboardMove || !engine.CheckCanInput() || (engine.Paused() && Clock::TimeScale() == 0))
        return;

    InputManager& input = *InputManager::Instance();
    const float right = static_cast<float>(Input::GetKey(Key::D) - Input::GetKey(Key::A));
    const float up = static_cast<float>(Input::GetKey(Key::W) - Input::GetKey(Key::S));
    const bool moves = right != 0 || up != 0;
    if (std::exchange(mKeyboardMoved, moves) || moves)
        input.SendMove({right, up, 0});

    if (Input::GetKeyDown(Key::K))
        input.OnButtonBDown();
    if (Input::GetKeyDown(Key::J))
        input.OnButtonADown();
}

void PlayerInputManager::OnDestroy()
{
    mHidden.Cancel();
    mShown.Cancel();
}

void PlayerInputManager::OnHideView(std::string_view name)
{
    if (name != JoystickView)
        return;
    StopKeyboardMove = true;

    // The release of a key that is held now will not be seen, and the chef would run on.
    if (std::exchange(mKeyboardMoved, false))
        InputManager::Instance()->SendMove({});
}

void PlayerInputManager::OnShowView(std::string_view name)
{
    if (name == JoystickView)
        StopKeyboardMove = false;
}

} // namespace brigade
