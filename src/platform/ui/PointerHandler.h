#pragma once

#include "fixedpoint/EngineVectors.h"

namespace brigade
{

/// What a finger or the mouse does at one moment.
struct PointerEvent
{
    Vector2 position; ///< in pixels, from the lower left corner of the screen
    Vector2 delta;    ///< since the last event of the same pointer
    int pointerId = 0;
    int button = 0;
    bool dragging = false;
};

/// What a component derives from to hear of the pointers on its UI element. EventSystem calls it.
class PointerHandler
{
public:
    virtual ~PointerHandler() = default;

    virtual void OnPointerEnter(const PointerEvent& /*event*/) {}
    virtual void OnPointerExit(const PointerEvent& /*event*/) {}
    virtual void OnPointerDown(const PointerEvent& /*event*/) {}
    virtual void OnPointerUp(const PointerEvent& /*event*/) {}
    virtual void OnPointerClick(const PointerEvent& /*event*/) {}
    virtual void OnBeginDrag(const PointerEvent& /*event*/) {}
    virtual void OnDrag(const PointerEvent& /*event*/) {}
    virtual void OnEndDrag(const PointerEvent& /*event*/) {}
    virtual void OnDrop(const PointerEvent& /*event*/) {} ///< another element was dragged onto this one
};

} // namespace brigade
