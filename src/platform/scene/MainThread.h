#pragma once

#include "core/ClassName.h"
#include "core/Console.h"

#include <exception>
#include <functional>
#include <mutex>
#include <utility>
#include <vector>

namespace brigade
{

/// A queue through which other threads run work on the main thread.
class MainThread
{
public:
    /// Has the action run on the main thread in a later frame, in the order of posting. Any thread may post.
    static void Post(std::function<void()> action)
    {
        std::lock_guard lock(sMutex);
        sActions.push_back(std::move(action));
    }

    /// Runs what was posted until now. The frame loop calls this once a frame.
    static void RunPosted()
    {
        std::vector<std::function<void()>> actions;
        {
            std::lock_guard lock(sMutex);
            actions.swap(sActions);
        }
        // Outside the lock: an action may post again, and that one waits for the next frame.
        for (auto& action : actions)
        {
            try
            {
                action();
            }
            catch (const std::exception& error)
            {
                Console::Write(LogLevel::Error, FailureLine("A posted action", error));
            }
        }
    }

private:
    static inline std::mutex sMutex;
    static inline std::vector<std::function<void()>> sActions;
};

} // namespace brigade
