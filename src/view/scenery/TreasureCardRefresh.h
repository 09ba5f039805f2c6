#pragma once

#include "events/EventBus.h"
#include "events/EventViewToView.h"
#include "platform/animation/AnimationEventHandler.h"

namespace brigade
{

/// Lets the animation event "RefreshCard" have the treasure cards refreshed.
class TreasureCardRefresh final : public Component, public AnimationEventHandler
{
public:
    static void RefreshCard() { EventManager.DispatchEvent(EventViewToView::EVT_REFRESH_TREASURE_ITEM_DATA); }

    void OnAnimationEvent(const AnimationEvent& event) override
    {
        if (event.name == "RefreshCard")
            RefreshCard();
    }
};

} // namespace brigade
