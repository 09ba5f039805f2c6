#include "app/Game.h"
#include "client/config/Config.h"
#include "core/Debugger.h"
#include "platform/FrameLoop.h"
#include "platform/device/Application.h"
#include "platform/input/Lifecycle.h"
#include "screen/Screen.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <thread>

namespace brigade
{

namespace
{

/// A player's terminal gets only the errors; with "gm" it gets every line while debug logging is on.
void FilterLog()
{
    Console::SetSink(
        [isDeveloper = Config::Get("gm") == "true"](LogLevel level, std::string_view line)
        {
            if (level == LogLevel::Error || (isDeveloper && Debugger::isDebugLog))
                std::fputs(fmt::format("{}\n", line).c_str(), level == LogLevel::Info ? stdout : stderr);
        });
}

void Play(Screen& screen)
{
    using Time = std::chrono::steady_clock;
    const Game game;
    for (Time::time_point due = Time::now(); screen.PollEvents() && !Lifecycle::IsQuitting;)
    {
        if (!Lifecycle::IsPaused || Application::runsInBackground)
            FrameLoop::Run();
        if (!Lifecycle::IsPaused)
            screen.Draw();

        // A late frame is not made up for by early ones.
        const auto frame =
            std::chrono::nanoseconds(std::chrono::seconds(1)) / std::max(Application::targetFrameRate, 1);
        due = std::max(due + frame, Time::now());
        std::this_thread::sleep_until(due);
    }
}

int Run()
{
    FilterLog();
    const auto screen = Screen::Open();
    if (!screen)
        return Screen::NoGraphicsExitCode;
    if (Window::IsOffscreen())
    {
        Console::Write(LogLevel::Error, "There is no display to play on: run the game in a desktop session.");
        return Screen::NoGraphicsExitCode;
    }
    Play(*screen);
    return 0;
}

} // namespace

} // namespace brigade

int main()
{
    try
    {
        return brigade::Run();
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
