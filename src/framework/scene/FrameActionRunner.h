#pragma once

#include "framework/scene/ComponentSingleton.h"

#include <deque>
#include <functional>

namespace brigade
{

/// Spreads work over frames: runs one queued action in each.
class FrameActionRunner : public PersistentComponentSingleton<FrameActionRunner>
{
public:
    std::deque<std::function<void()>> ActionQueue;

    /// Runs the queue from the next frame on until it is empty, unless that is going on already.
    void StartAction();

    /// The queue stays.
    void Clear() override {}

private:
    Routine<> RunQueue();

    bool mIsRunning = false;
};

} // namespace brigade
