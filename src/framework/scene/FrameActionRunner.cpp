/*
 * Works through a queue of callbacks in a routine, one per frame, so that a batch of work does not
 * land in a single frame.
 */
#include "framework/scene/FrameActionRunner.h"

#include "core/ClassName.h"
#include "core/Debugger.h"

#include <exception>

namespace brigade
{

void FrameActionRunner::StartAction()
{
    if (!mIsRunning)
        StartRoutine(RunQueue());
}

Routine<> FrameActionRunner::RunQueue()
{
    mIsRunning = true;
    while (!ActionQueue.empty())
    {
        co_await NextFrame();
        // The queue is public and may have been emptied during the wait.
        if (ActionQueue.empty())
            break;
        // Taken off before it runs, so that an action may itself add to or clear the queue.
        const auto action = std::move(ActionQueue.front());
        ActionQueue.pop_front();
        try
        {
            action();
        }
        catch (const std::exception& error)
        {
            // The others still get their turn.
            Debugger::LogError(FailureLine("A queued action", error));
        }
    }
    mIsRunning = false;
}

} // namespace brigade
