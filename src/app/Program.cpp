#include "app/Game.h"
#include "client/config/Config.h"
#include "core/Debugger.h"
#include "platform/FrameLoop.h"
#include "platform/device/Application.h"
#include "platform/device/Device.h"
#include "platform/input/Lifecycle.h"
#include "screen/Screen.h"
#include "sdk/ports/MessageBox.h"

#include <SDL_messagebox.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <thread>

namespace brigade
{

namespace
{

class SdlMessageBox : public MessageBox
{
    void Show(const std::string& title, const std::string& message) override
    {
        MessageBox::Show(title, message);
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), message.c_str(), nullptr);
    }
};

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
        if (!Lifecycle::IsPaused && !screen.IsCovered())
            screen.Draw();
        // No burst of pictures after a late one. Pending work gets the whole time between two.
        const Time::time_point now = Time::now();
        const auto frame = FrameTime();
        picture = hasWork ? now + frame : std::max(picture + frame, now);
        if (!hasWork)
            std::this_thread::sleep_until(picture);
    }
}

int Play(Screen& screen)
{
    SdlMessageBox messageBox;
    const ScopedPlug<MessageBox> plug(messageBox);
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
    return Play(*screen);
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
