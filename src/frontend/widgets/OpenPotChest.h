#pragma once

#include "events/EventBus.h"
#include "events/EventViewToView.h"
#include "platform/animation/AnimationEventHandler.h"
#include "platform/scene/Component.h"

namespace brigade
{

/// Tells the scripts of the moment at which a chest's animation opens it.
class OpenPotChest : public Component, public AnimationEventHandler
{
public:
    void Open() { EventManager.DispatchEvent(EventViewToView::EVT_OPEN_POT_CHEST); }

    void OnAnimationEvent(const AnimationEvent& event) override
    {
        if (event.name == "Open")
            Open();
    }
};

} // namespace brigade
