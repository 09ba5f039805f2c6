#include "platform/ui/EventSystem.h"

namespace brigade
{

void EventSystem::Send(SceneObject& element, void (PointerHandler::*what)(const PointerEvent&),
                       const PointerEvent& event)
{
    if (!Enabled)
        return;
    for (Component* const component : element.GetComponents<Component>())
        if (auto* const handler = dynamic_cast<PointerHandler*>(component); handler && component->IsActiveAndEnabled())
            (handler->*what)(event);
}

} // namespace brigade
