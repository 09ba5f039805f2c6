#include "screen/InputEvents.h"

#include "core/Clock.h"
#include "platform/input/Input.h"
#include "platform/input/Lifecycle.h"
#include "screen/X11Visibility.h"

#include <SDL.h>

#include <algorithm>
#include <memory>
#include <string_view>

namespace brigade
{

namespace
{

/// SDL starts with text input on. Some Wayland desktops miss that it ends before the window has the keyboard: their
/// input method would keep the letters and Escape for good. Without any keyboard the window never has it.
bool MayEndTextInput()
{
    return std::string_view(SDL_GetCurrentVideoDriver()) != "wayland" || SDL_GetKeyboardFocus() ||
           SDL_HasScreenKeyboardSupport();
}

} // namespace

InputEvents::InputEvents(const Window& window) : mWindow(window)
{
    // A laptop with a touch screen is played with its mouse until a finger comes.
    const std::string_view system = SDL_GetPlatform();
    Input::TouchSupported = system == "Android" || system == "iOS";
    X11Visibility::Watch(window.Native());
}

void InputEvents::Handle(const SDL_Event& event)
{
    // Some window managers let the keys go wherever the pointer is, and tell no window that it has the focus again:
    // whoever presses something is here.
    const bool isPress = event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_FINGERDOWN;
    if (isPress || event.type == SDL_KEYDOWN)
        RegainFocus();

    // The click that brings the window back presses nothing in it. Desktops tell of the focus just before the click or
    // just after it.
    constexpr double ClickSeconds = 0.1;
    if (isPress && (Clock::RealTime() - mFocusRegainedAt < ClickSeconds || Clock::FrameCount() <= mFocusRegainedIn + 1))
        return;

    using enum InputEvent::Kind;
    switch (event.type)
    {
    case SDL_KEYDOWN:
    case SDL_KEYUP:
    {
        const SDL_Keysym& key = event.key.keysym;
        return Input::Post({.kind = event.type == SDL_KEYDOWN ? KeyDown : KeyUp,
                            .key = key.scancode == SDL_SCANCODE_AC_BACK ? Key::Escape : static_cast<Key>(key.scancode),
                            .withShift = (key.mod & KMOD_SHIFT) != 0,
                            .withControl = (key.mod & (KMOD_CTRL | KMOD_GUI)) != 0});
    }
    case SDL_TEXTINPUT:
        return Input::Post({.kind = InputEvent::Kind::Text, .text = event.text.text});

    // SDL repeats each finger as a mouse.
    case SDL_MOUSEMOTION:
        if (event.motion.which != SDL_TOUCH_MOUSEID)
            Input::Post({.kind = PointerMove, .position = PixelAt(event.motion.x, event.motion.y)});
        return;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (const int button = event.button.button;
            event.button.which != SDL_TOUCH_MOUSEID && button <= SDL_BUTTON_RIGHT)
        {
            Input::TouchSupported = false;
            Input::Post({.kind = event.type == SDL_MOUSEBUTTONDOWN ? PointerDown : PointerUp,
                         .position = PixelAt(event.button.x, event.button.y),
                         .button = button == SDL_BUTTON_LEFT    ? 0
                                   : button == SDL_BUTTON_RIGHT ? 1
                                                                : 2});
        }
        return;
    case SDL_MOUSEWHEEL:
        return Input::Post({.kind = Wheel, .wheel = event.wheel.preciseY});
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        return HandleFinger(event.tfinger);

    case SDL_WINDOWEVENT:
        return HandleWindow(event.window);
    case SDL_SYSWMEVENT:
        if (const auto isCovered = X11Visibility::IsCovered(event))
            Lifecycle::SetPaused(*isCovered);
        return;
    case SDL_APP_WILLENTERBACKGROUND:
    case SDL_APP_DIDENTERFOREGROUND:
        return Lifecycle::SetPaused(event.type == SDL_APP_WILLENTERBACKGROUND);
    case SDL_APP_LOWMEMORY:
        return Lifecycle::OnLowMemory.Invoke();
    default:
        return;
    }
}

void InputEvents::HandleWindow(const SDL_WindowEvent& event)
{
    if (event.event == SDL_WINDOWEVENT_FOCUS_LOST)
    {
        mFingers = {};
        mFocusLostAt = Clock::RealTime();
        Input::Post({.kind = InputEvent::Kind::FocusLost});
    }
    else if (event.event == SDL_WINDOWEVENT_FOCUS_GAINED)
    {
        // SDL drops each click that comes at once after the focus. That is right for a window that has opened behind
        // another; from then on, Handle tells which clicks only fetch the window.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
        RegainFocus();
    }
    else if (event.event == SDL_WINDOWEVENT_MINIMIZED)
        Lifecycle::SetPaused(true);
    else if (event.event == SDL_WINDOWEVENT_RESTORED || event.event == SDL_WINDOWEVENT_MAXIMIZED)
        Lifecycle::SetPaused(false);
}

void InputEvents::RegainFocus()
{
    // A new window has it without a click, and whoever was away for a moment only goes on playing.
    if (!Lifecycle::HasFocus)
    {
        mFocusRegainedAt = Clock::RealTime();
        mFocusRegainedIn = Clock::FrameCount();
    }
    mFocusLostAt.reset();
    Lifecycle::SetFocus(true);
}

void InputEvents::CheckFocus()
{
    // Some desktops take the keyboard away for a moment when a quick Alt+Tab ends at the same window, and so does a
    // slip of the pointer where the focus follows it.
    constexpr double SlipSeconds = 0.5;
    if (mFocusLostAt && Clock::RealTime() - *mFocusLostAt >= SlipSeconds)
        Lifecycle::SetFocus(false);
}

void InputEvents::HandleFinger(const SDL_TouchFingerEvent& event)
{
    // A touchpad has fingers too, but they are nowhere on the screen.
    if (event.touchId == SDL_MOUSE_TOUCHID || SDL_GetTouchDeviceType(event.touchId) > SDL_TOUCH_DEVICE_DIRECT)
        return;

    auto finger = std::ranges::find(mFingers, std::optional(event.fingerId));
    if (finger == mFingers.end() && event.type == SDL_FINGERDOWN)
        finger = std::ranges::find(mFingers, std::optional<SDL_FingerID>());
    if (finger == mFingers.end())
        return;
    *finger = event.type == SDL_FINGERUP ? std::nullopt : std::optional(event.fingerId);

    using enum InputEvent::Kind;
    Input::TouchSupported = true;
    Input::Post({.kind = event.type == SDL_FINGERDOWN ? PointerDown
                         : event.type == SDL_FINGERUP ? PointerUp
                                                      : PointerMove,
                 .position = {event.x * static_cast<float>(mWindow.Width()),
                              (1 - event.y) * static_cast<float>(mWindow.Height())},
                 .pointerId = static_cast<int>(finger - mFingers.begin())});
}

Vector2 InputEvents::PixelAt(int x, int y) const
{
    // On a dense display a point of the window is several pixels.
    int points = 0;
    SDL_GetWindowSize(mWindow.Native(), &points, nullptr);
    const float scale = static_cast<float>(mWindow.Width()) / static_cast<float>(std::max(points, 1));
    return {(static_cast<float>(x) + 0.5f) * scale,
            static_cast<float>(mWindow.Height()) - (static_cast<float>(y) + 0.5f) * scale};
}

void InputEvents::SetTyping(bool isTyping)
{
    if (isTyping != (SDL_IsTextInputActive() == SDL_TRUE) && (isTyping || MayEndTextInput()))
        isTyping ? SDL_StartTextInput() : SDL_StopTextInput();
}

std::string InputEvents::Text() const
{
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
    return text ? text.get() : "";
}

void InputEvents::SetText(const std::string& text)
{
    SDL_SetClipboardText(text.c_str());
}

std::string InputEvents::LetterOn(Key key) const
{
    const SDL_Keycode printed = SDL_GetKeyFromScancode(static_cast<SDL_Scancode>(key));
    if (printed > ' ' && printed < 0x7f)
        return std::string(1, static_cast<char>(SDL_toupper(printed)));

    // As "É": UTF-8 has the capitals of Latin-1 32 below the small letters.
    if (printed >= 0xe0 && printed <= 0xfe && printed != 0xf7)
        return {'\xc3', static_cast<char>(printed - 0x60)};

    // A keyboard of another script has the US letters printed too.
    return KeyboardLayout::LetterOn(key);
}

} // namespace brigade
