#pragma once

#include "fixedpoint/EngineVectors.h"

namespace brigade
{

/// What a finger or the mouse does at one moment.
struct PointerEvent
{
    Vector2 position; ///< in pixels, from the lower left corner of the screen
    Vector2 delta;    ///< since the last event of the same pointer; from the press on when a drag begins
    int pointerId = 0;
    int button = 0;
    bool dragging = false;
    Vector2 pressPosition{};
    float wheel = 0; ///< notches away from the player
};

/// What a component derives from to hear of the pointers on its UI element. A press goes to the nearest element, from
/// the graphic that was hit upwards, that has one; entering and leaving go to all of them.
class PointerHandler
{
public:
    virtual ~PointerHandler() = default;

    virtual void OnPointerEnter(const PointerEvent& /*event*/) {}
    virtual void OnPointerExit(const PointerEvent& /*event*/) {}
    virtual void OnPointerDown(const PointerEvent& /*event*/) {}
    virtual void OnPointerUp(const PointerEvent& /*event*/) {}
    virtual void OnPointerClick(const PointerEvent& /*event*/) {}
};

/// The same for drags. One that begins on a button goes to the list around it, and the button is let go.
class DragHandler
{
public:
    virtual ~DragHandler() = default;

    virtual void OnGrab(const PointerEvent& /*event*/) {} ///< a press that may become a drag
    virtual void OnBeginDrag(const PointerEvent& /*event*/) {}
    virtual void OnDrag(const PointerEvent& /*event*/) {}
    virtual void OnEndDrag(const PointerEvent& /*event*/) {}
    virtual void OnDrop(const PointerEvent& /*event*/) {} ///< a drag ended over this element
};

/// The same for the mouse wheel.
class WheelHandler
{
public:
    virtual ~WheelHandler() = default;

    virtual void OnWheel(const PointerEvent& event) = 0;
};

} // namespace brigade
