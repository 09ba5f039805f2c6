#pragma once

#include "platform/scene/SceneObject.h"
#include "platform/script/ScriptSlot.h"
#include "platform/ui/PointerHandler.h"

namespace brigade
{

/// Casts a ray through a click or drag on its UI element, and reports the hit to a script.
class LuaRaycast : public Component, public PointerHandler, public DragHandler
{
public:
    ScriptSlot<void(SceneObject*)> OnRaycastHit;

    /// Casts a ray through a screen position.
    void CheckRaycast(Vector3 position);

    void OnPointerClick(const PointerEvent& event) override { Check(event); }
    void OnDrag(const PointerEvent& event) override { Check(event); }

private:
    void Check(const PointerEvent& event) { CheckRaycast({event.position.x, event.position.y, 0}); }
};

} // namespace brigade
