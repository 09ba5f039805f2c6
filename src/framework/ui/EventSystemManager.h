#pragma once

#include "framework/scene/ComponentSingleton.h"
#include "platform/ui/EventSystem.h"

namespace brigade
{

/// Stops all UI input while the client loads.
class EventSystemManager : public PersistentComponentSingleton<EventSystemManager>
{
public:
    /// Whether UI elements hear of touches and clicks.
    bool EventSystemEnable() const { return EventSystem::Enabled; }
    void SetEventSystemEnable(bool enabled) { EventSystem::Enabled = enabled; }

    /// The switch stays as it is.
    void Clear() override {}
};

} // namespace brigade
