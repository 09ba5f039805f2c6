#pragma once

#include "platform/scene/SceneObject.h"
#include "platform/ui/PointerHandler.h"

namespace brigade
{

/// The way of touches and clicks to the UI elements.
class EventSystem
{
public:
    /// While it is off, no element hears of any touch or click.
    static inline bool Enabled = true;

    /// Tells the active components of an element what happened there: `Send(button, &PointerHandler::OnPointerDown,
    /// event)`.
    static void Send(SceneObject& element, void (PointerHandler::*what)(const PointerEvent&),
                     const PointerEvent& event);
};

} // namespace brigade
