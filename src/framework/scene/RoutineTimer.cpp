/*
 * Drives a timed effect as a routine of its owner: StartTimer launches Run and keeps the routine's
 * id, which StopTimer uses to end it early.
 */
#include "framework/scene/RoutineTimer.h"

#include "core/Clock.h"

#include <algorithm>
#include <utility>

namespace brigade
{

std::shared_ptr<RoutineTimer> RoutineTimer::StartTimer(Component& owner, float length, Update onUpdate,
                                                       std::function<void()> onComplete)
{
    auto timer = std::make_shared<RoutineTimer>();
    timer->mOwner = owner;
    timer->mRoutine = owner.StartRoutine(Run(timer, length, std::move(onUpdate), std::move(onComplete)));
    return timer;
}

void RoutineTimer::StopTimer()
{
    if (mOwner)
        mOwner->StopRoutine(std::exchange(mRoutine, 0));
}

Routine<> RoutineTimer::Run(std::shared_ptr<RoutineTimer> timer, float length, Update onUpdate,
                            std::function<void()> onComplete)
{
    constexpr float LongestFrame = 0.15f;
    float elapsed = 0;
    do
    {
        co_await NextFrame();
        // For a length of 1, a frame of 3 seconds adds only 0.15, so at least seven updates run.
        const float deltaTime = std::min(Clock::DeltaTime(), LongestFrame);
        elapsed += deltaTime;
        if (onUpdate)
            onUpdate(deltaTime);
    } while (elapsed < length);

    co_await NextFrame();
    // Cleared before the callback, so that a StopTimer called from onComplete does not name this
    // routine, which is still running.
    timer->mRoutine = 0;
    if (onComplete)
        onComplete();
}

} // namespace brigade
