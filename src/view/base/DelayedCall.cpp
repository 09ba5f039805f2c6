/*
 * Runs an action once after a wait, as a coroutine that the timer object holds on to.
 */
#include "view/base/DelayedCall.h"

namespace brigade
{

namespace
{

// Both parameters are taken by value, so the coroutine keeps its own copies after Start has
// returned.
Routine<> CallAfter(float seconds, std::function<void()> action)
{
    co_await WaitSeconds(seconds);
    action();
}

} // namespace

void DelayedCall::Start(float seconds, std::function<void()> action)
{
    mRoutine = CallAfter(seconds, std::move(action));
}

} // namespace brigade
