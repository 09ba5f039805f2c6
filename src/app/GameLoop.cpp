#include "app/GameLoop.h"

#include "app/Game.h"
#include "core/Console.h"
#include "platform/FrameLoop.h"
#include "platform/device/Application.h"
#include "platform/device/Device.h"
#include "platform/input/Lifecycle.h"
#include "screen/Screen.h"

#include <algorithm>
#include <chrono>
#include <exception>
#include <thread>

namespace brigade
{

namespace
{

std::chrono::nanoseconds FrameTime()
{
    // More pictures would only heat the processor.
    constexpr int MostWithoutGraphicsCard = 30;
    const int rate = Device::Current().hasSoftwareGraphics
                         ? std::min(Application::targetFrameRate, MostWithoutGraphicsCard)
                         : Application::targetFrameRate;
    return std::chrono::nanoseconds(std::chrono::seconds(1)) / std::max(rate, 1);
}

void RunFrames(Screen& screen)
{
    using Time = std::chrono::steady_clock;
    constexpr auto ShortestFrame = std::chrono::milliseconds(2); // limits the CPU load of polling

    for (Time::time_point picture = Time::now(); screen.PollEvents() && !Lifecycle::IsQuitting;)
    {
        const Time::time_point start = Time::now();
        const bool isRunning = !Lifecycle::IsPaused || Application::runsInBackground;
        if (isRunning)
            FrameLoop::Run();

        // While work is pending, runs frames between pictures.
        const bool hasWork = isRunning && Game::HasPendingWork();
        if (hasWork && Time::now() < picture)
        {
            std::this_thread::sleep_until(start + ShortestFrame);
            continue;
        }

        if (Game::IsLoading())
            screen.RestartQuality();
        if (!Lifecycle::IsPaused)
            screen.Draw();
        // No burst of pictures after a late one. Pending work gets the whole time between two.
        const Time::time_point now = Time::now();
        const auto frame = FrameTime();
        picture = hasWork ? now + frame : std::max(picture + frame, now);
        if (!hasWork)
            std::this_thread::sleep_until(picture);
    }
}

} // namespace

int GameLoop::Run(Screen& screen)
{
    const Game game;
    try
    {
        RunFrames(screen);
        return 0;
    }
    catch (const std::exception& error)
    {
        // While the game lives, an error line is also a crash report.
        Console::Write(LogLevel::Error, error.what());
        return 1;
    }
}

} // namespace brigade
