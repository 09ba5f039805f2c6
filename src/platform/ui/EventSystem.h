#pragma once

#include "core/FunctionRef.h"
#include "platform/input/InputEvent.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/PointerHandler.h"

#include <vector>

namespace brigade
{

/// The way of touches, clicks and typing to the UI elements.
class EventSystem
{
public:
    static constexpr int DefaultDragThreshold = 5;

    /// While it is off, no element hears of any touch or click. Presses that are held then are let go.
    static inline bool Enabled = true;

    /// The pixels that a pointer moves before a press becomes a drag.
    static inline int DragThreshold = DefaultDragThreshold;

    /// The foremost element that catches a press at a point of the screen; null when there is none.
    static SceneObject* ElementAt(Vector2 screenPoint);

    /// Whether the mouse, or the first finger, is on an element.
    static bool IsPointerOverUI();

    /// Whether the finger of that id is on an element.
    static bool IsPointerOverUI(int pointerId);

    /// Gives the focus to an element, or to none.
    static void SetFocus(SceneObject* element);

    /// Whether the keys go to an input field; the game should then leave them alone.
    static bool IsTyping();

    /// Tells the active components of an element what happened there: `Send(button, &PointerHandler::OnPointerDown,
    /// event)`.
    template <class Handler>
    static void Send(SceneObject& element, void (Handler::*what)(const PointerEvent&), const PointerEvent& event)
    {
        if (Enabled)
            Deliver(&element, what, event);
    }

    /// Hands the input of this frame out. The frame loop calls it.
    static void Update();

    /// Forgets the pointers and the focus, without telling anybody.
    static void Reset();

private:
    class Pointer;

    template <class Handler, class... Arguments>
    static void Deliver(SceneObject* element, void (Handler::*what)(const Arguments&...), const Arguments&... arguments)
    {
        ForEachActive(element,
                      [&](Component& component)
                      {
                          if (auto* const handler = dynamic_cast<Handler*>(&component))
                              (handler->*what)(arguments...);
                      });
    }

    /// An exception ends only the call for one component, and is logged.
    static void ForEachActive(SceneObject* element, FunctionRef<void(Component&)> call);

    static std::vector<Pointer>& Pointers();
    static void Route(const InputEvent& event);
};

} // namespace brigade
