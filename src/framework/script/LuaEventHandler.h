#pragma once

#include "framework/script/LuaPointerSlots.h"

namespace brigade
{

/// Forwards the pointer and drag events of its UI element to a script.
class LuaEventHandler : public LuaPointerSlots, public DragHandler
{
public:
    ScriptSlot<void(Event)> onBeginDrag;
    ScriptSlot<void(Event)> onDrag;
    ScriptSlot<void(Event)> onEndDrag;
    ScriptSlot<void(Event)> onDrop;

    void OnBeginDrag(const PointerEvent& event) override { onBeginDrag(event); }
    void OnDrag(const PointerEvent& event) override { onDrag(event); }
    void OnEndDrag(const PointerEvent& event) override { onEndDrag(event); }
    void OnDrop(const PointerEvent& event) override { onDrop(event); }
};

} // namespace brigade
