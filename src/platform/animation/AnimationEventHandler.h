#pragma once

#include "platform/animation/AnimationClip.h"
#include "platform/scene/SceneObject.h"

namespace brigade
{

/// What a component derives from to hear the events of the clips that play on its scene object.
class AnimationEventHandler
{
public:
    virtual ~AnimationEventHandler() = default;

    /// Hears every event, and picks its own by their names.
    virtual void OnAnimationEvent(const AnimationEvent& event) = 0;

    /// Tells all handlers of an object.
    static void Send(SceneObject& animated, const AnimationEvent& event)
    {
        for (AnimationEventHandler* const handler : animated.GetComponents<AnimationEventHandler>())
            handler->OnAnimationEvent(event);
    }
};

} // namespace brigade
