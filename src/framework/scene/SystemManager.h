#pragma once

#include "platform/device/Application.h"

namespace brigade
{

/// The settings of the engine as a whole.
class SystemManager
{
public:
    /// As many frames as a game needs.
    static void SetFrameRate() { Application::TargetFrameRate = 30; }

    /// As many frames as the device can give.
    static void SetNoFrameRate() { Application::TargetFrameRate = 1000; }

    /// Keeps the screen bright, and the client running in the background.
    static void SetSleepTimeout()
    {
        Application::NeverSleeps = true;
        Application::RunsInBackground = true;
    }
};

} // namespace brigade
