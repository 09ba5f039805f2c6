#pragma once

#include "core/Clock.h"
#include "platform/FrameLoop.h"

#include <chrono>
#include <functional>
#include <thread>

namespace brigade
{

/// Runs frames until the condition holds, for what other threads must do first. False when that takes ten seconds.
inline bool RunFramesUntil(const std::function<bool()>& condition)
{
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (!condition())
    {
        if (std::chrono::steady_clock::now() > end)
            return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        FrameLoop::Run(0.001);
    }
    return true;
}

} // namespace brigade
