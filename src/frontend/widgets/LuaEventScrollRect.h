#pragma once

#include "platform/script/ScriptSlot.h"
#include "platform/ui/controls/ScrollRect.h"

namespace brigade
{

/// A scroll list that tells a script when a drag begins and ends.
class LuaEventScrollRect : public ScrollRect
{
public:
    ScriptSlot<void(PointerEvent)> onBeginDrag;
    ScriptSlot<void(PointerEvent)> onEndDrag;

    void OnBeginDrag(const PointerEvent& event) override
    {
        ScrollRect::OnBeginDrag(event);
        onBeginDrag(event);
    }

    void OnEndDrag(const PointerEvent& event) override
    {
        ScrollRect::OnEndDrag(event);
        onEndDrag(event);
    }
};

} // namespace brigade
