#pragma once

#include "platform/input/Clipboard.h"
#include "platform/input/InputEvent.h"
#include "platform/input/KeyboardLayout.h"
#include "screen/Window.h"

#include <SDL_events.h>

#include <array>
#include <optional>
#include <string>

namespace brigade
{

/// Hands SDL's events to Input and Lifecycle. It is the Clipboard and the KeyboardLayout while it lives.
class InputEvents : public Clipboard, public KeyboardLayout
{
public:
    explicit InputEvents(const Window& window);

    void Handle(const SDL_Event& event);

    /// Tells that the player has turned to another program, once the window has lacked the keyboard for long enough.
    void CheckFocus();

    /// Switches the input method, or the keyboard of a phone, on while an input field wants text.
    void SetTyping(bool isTyping);

    std::string Text() const override;
    void SetText(const std::string& text) override;
    std::string LetterOn(Key key) const override;

private:
    void HandleWindow(const SDL_WindowEvent& event);
    void HandleFinger(const SDL_TouchFingerEvent& event);
    void RegainFocus();

    /// The middle of a point of the window, in pixels from the lower left corner.
    Vector2 PixelAt(int x, int y) const;

    const Window& mWindow;
    std::optional<double> mFocusLostAt; ///< in real time; empty while the window has it, or never had it
    double mFocusRegainedAt = -1;
    int mFocusRegainedIn = -2; ///< the frame: a slow one may lie between the focus and its click
    std::array<std::optional<SDL_FingerID>, 10> mFingers; ///< SDL's id for each of ours
    ScopedPlug<Clipboard> mClipboardPlug{*this};
    ScopedPlug<KeyboardLayout> mLayoutPlug{*this};
};

} // namespace brigade
