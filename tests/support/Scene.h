#pragma once

#include "core/Clock.h"
#include "platform/FrameLoop.h"
#include "platform/animation/Tweens.h"
#include "platform/device/Device.h"
#include "platform/scene/MainThread.h"
#include "platform/scene/SceneManager.h"
#include "support/SavedValue.h"

#include <gtest/gtest.h>

namespace brigade
{

/// An empty scene without tweens, and a clock driven by hand. Changes to the device end with the test.
class SceneTest : public testing::Test
{
protected:
    SceneTest()
    {
        Empty();
        Clock::DriveByHand();
    }

    ~SceneTest() override { Empty(); }

    /// Runs so many frames of an eighth of a second, which adds up exactly.
    static void Run(int frames = 1)
    {
        for (int i = 0; i < frames; ++i)
            FrameLoop::Run(0.125);
    }

private:
    static void Empty()
    {
        Tweens::KillAll(false);
        SceneManager::Clear();
        MainThread::RunPosted();
    }

    const SavedValue<Device> mDevice{Device::Current()};
};

} // namespace brigade
