#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"

#include <functional>
#include <memory>

namespace brigade
{

/// Runs an effect, such as a fade, for some seconds of game time. It ends with its owner. A slow frame, as after a
/// loading, counts as a short one, or it would swallow the effect.
class RoutineTimer
{
public:
    using Update = std::function<void(float deltaTime)>;

    /// Calls `onUpdate` every frame with the time since the last one, at least once, and `onComplete` in the frame
    /// after the length is reached. Either may be empty.
    static std::shared_ptr<RoutineTimer> StartTimer(Component& owner, float length, Update onUpdate,
                                                    std::function<void()> onComplete);

    /// Ends it without completing.
    void StopTimer();

private:
    static Routine<> Run(std::shared_ptr<RoutineTimer> timer, float length, Update onUpdate,
                         std::function<void()> onComplete);

    Handle<Component> mOwner;
    int mRoutine = 0; ///< 0 when it is over
};

} // namespace brigade
