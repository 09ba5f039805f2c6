#pragma once

#include "platform/scene/SceneObject.h"
#include "platform/script/ScriptSlot.h"
#include "platform/ui/PointerHandler.h"

namespace brigade
{

/// Tells a script which scene object lies behind its UI element where that is clicked or dragged over.
class LuaRaycast : public Component, public PointerHandler, public DragHandler
{
public:
    ScriptSlot<void(SceneObject*)> OnRaycastHit;

    /// Looks through a point of the screen.
    void CheckRaycast(Vector3 position);

    void OnPointerClick(const PointerEvent& event) override { Check(event); }
    void OnDrag(const PointerEvent& event) override { Check(event); }

private:
    void Check(const PointerEvent& event) { CheckRaycast({event.position.x, event.position.y, 0}); }
};

} // namespace brigade
