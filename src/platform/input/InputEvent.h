#pragma once

#include "fixedpoint/EngineVectors.h"
#include "platform/input/Key.h"

#include <string>

namespace brigade
{

/// The pointer id of the mouse. Fingers count from 0.
constexpr int MousePointer = -1;

/// One thing that the player did.
struct InputEvent
{
    enum class Kind
    {
        KeyDown, ///< repeats while the key is held
        KeyUp,
        Text,
        PointerDown,
        PointerMove,
        PointerUp,
        Wheel,
        FocusLost ///< whatever is held is let go
    };

    Kind kind = Kind::FocusLost;
    Key key = Key::None;
    bool withShift = false, withControl = false;
    std::string text{}; ///< what was typed, in UTF-8
    Vector2 position{}; ///< in pixels, from the lower left corner of the screen
    int pointerId = MousePointer;
    int button = 0;  ///< of the mouse: left 0, right 1, middle 2
    float wheel = 0; ///< notches away from the player
};

} // namespace brigade
