/*
 * Runs frames until the window closes or the game quits, and turns an exception from them into
 * exit code 1. After each frame the pacer decides: either the next frame follows soon, or a
 * picture is drawn and the loop sleeps until the next is due.
 */
#include "app/GameLoop.h"

#include "app/FramePacer.h"
#include "app/Game.h"
#include "core/ClassName.h"
#include "core/Console.h"
#include "platform/FrameLoop.h"
#include "platform/device/Application.h"
#include "platform/input/Lifecycle.h"
#include "screen/Screen.h"

#include <exception>
#include <thread>

namespace brigade
{

namespace
{

void RunFrames(Screen& screen)
{
    using Clock = FramePacer::Clock;
    for (FramePacer pacer(Clock::now()); screen.PollEvents() && !Lifecycle::IsQuitting;)
    {
        const Clock::time_point start = Clock::now();
        const bool isRunning = !Lifecycle::IsPaused || Application::runsInBackground;
        if (isRunning)
            FrameLoop::Run();

        // A paused game that doesn't run has no work, so a picture is due each time and the loop
        // idles at the pace of pictures.
        const bool hasWork = isRunning && Game::HasPendingWork();
        if (!pacer.IsPictureDue(Clock::now(), hasWork))
        {
            // Counted from the frame's start: a frame that took 3 ms is followed at once.
            std::this_thread::sleep_until(pacer.AfterFrame(start));
            continue;
        }

        if (Game::IsLoading())
            screen.RestartQuality();
        if (!Lifecycle::IsPaused)
            screen.Draw();
        std::this_thread::sleep_until(pacer.AfterPicture(Clock::now(), hasWork));
    }
}

} // namespace

int GameLoop::Run(Screen& screen)
{
    // Made outside the try block, so a failure to start goes to the caller.
    const Game game;
    try
    {
        RunFrames(screen);
        return 0;
    }
    catch (const std::exception& error)
    {
        // While the game lives, an error line is also a crash report.
        Console::Write(LogLevel::Error, FailureLine("The game", error));
        return 1;
    }
}

} // namespace brigade
