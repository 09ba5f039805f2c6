/*
 * Relays the pointer callbacks of a UI element to script slots. Press and release call two slots
 * each, the second with the scene object, so that one script function can serve several elements
 * and tell them apart. Releases go through a method of their own, because derived classes also
 * report one when no pointer event caused it.
 */
#pragma once

#include "platform/scene/SceneObject.h"
#include "platform/script/ScriptSlot.h"
#include "platform/ui/PointerHandler.h"

#include <optional>

namespace brigade
{

/// Base of the components that forward pointer events to scripts.
class LuaPointerSlots : public Component, public PointerHandler
{
public:
    using Event = std::optional<PointerEvent>;

    ScriptSlot<void(Event)> onPointerClick;
    ScriptSlot<void(Event)> onPointerDown;
    ScriptSlot<void(Event)> onPointerEnter;
    ScriptSlot<void(Event)> onPointerExit;
    ScriptSlot<void(Event)> onPointerUp;
    ScriptSlot<void(Event, SceneObject*)> onPressDown; ///< after onPointerDown, with the own scene object
    ScriptSlot<void(Event, SceneObject*)> onPressUp;   ///< after onPointerUp, likewise

    void OnPointerClick(const PointerEvent& event) override { onPointerClick(event); }
    void OnPointerEnter(const PointerEvent& event) override { onPointerEnter(event); }
    void OnPointerExit(const PointerEvent& event) override { onPointerExit(event); }

    void OnPointerDown(const PointerEvent& event) override
    {
        onPointerDown(event);
        onPressDown(event, &Object());
    }

    void OnPointerUp(const PointerEvent& event) override { Release(event); }

protected:
    // LuaPointerEventHandler passes nullopt when it is disabled, so script functions in both slots
    // must cope with an absent event.
    void Release(const Event& event)
    {
        onPointerUp(event);
        onPressUp(event, &Object());
    }
};

} // namespace brigade
