#pragma once

#include "platform/device/Application.h"

namespace brigade
{

/// The settings of the engine as a whole.
class SystemManager
{
public:
    /// As many frames as a game needs.
    static void SetFrameRate() { Application::targetFrameRate = 30; }

    /// As many frames as the device can give.
    static void SetNoFrameRate() { Application::targetFrameRate = 1000; }

    /// Keeps the screen bright, and the client running in the background.
    static void SetSleepTimeout()
    {
        Application::neverSleeps = true;
        Application::runsInBackground = true;
    }
};

} // namespace brigade
