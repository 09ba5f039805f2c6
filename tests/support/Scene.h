#pragma once

#include "platform/Clock.h"
#include "platform/FrameLoop.h"
#include "platform/SceneManager.h"

#include <gtest/gtest.h>

namespace brigade
{

/// An empty scene and a clock driven by hand. Both are left as they were found.
class SceneTest : public testing::Test
{
protected:
    SceneTest()
    {
        SceneManager::Clear();
        Clock::DriveByHand();
    }

    ~SceneTest() override { SceneManager::Clear(); }

    /// Runs so many frames of an eighth of a second, which adds up exactly.
    static void Run(int frames = 1)
    {
        for (int i = 0; i < frames; ++i)
            FrameLoop::Run(0.125);
    }
};

} // namespace brigade
