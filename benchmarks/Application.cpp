// How long the whole application takes to the lobby and into a battle, and whether it grows from battle to battle.
// Frames are not drawn and follow each other at once: a player also waits for the screen, up to 17 ms for each at 60
// Hz.

#include "core/Clock.h"
#include "platform/scene/SceneManager.h"
#include "support/app/RunningApp.h"

#include <fmt/format.h>
#include <malloc.h>
#include <unistd.h>

#include <ctime>
#include <fstream>
#include <optional>

namespace brigade
{

namespace
{

double ResidentMegabytes()
{
    long total = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> total >> resident;
    return static_cast<double>(resident * sysconf(_SC_PAGESIZE)) / (1 << 20);
}

void Measure(const std::string& what, const std::function<void()>& action)
{
    const auto start = std::chrono::steady_clock::now();
    const std::clock_t processor = std::clock();
    const int frame = Clock::FrameCount();
    action();
    const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
    fmt::print("{:<24}{:6.0f} ms, {:4} ms of processor time, {:3} frames\n", what, time.count(),
               (std::clock() - processor) * 1000 / CLOCKS_PER_SEC, Clock::FrameCount() - frame);
}

void Run()
{
    constexpr int FirstStage = 1001, Stages = 7, Battles = 20;
    std::optional<RunningApp> app;
    Measure("start to login", [&] { app.emplace().WaitForState("GameLogin"); });
    app->Click("Guest");
    Measure("click to lobby", [&] { app->WaitForState("GameMain"); });

    // Once round the stages, so that every table, script and pool has been used.
    const auto finish = [&]
    {
        app->RunUntil([] { return RunningApp::State() == "GameMain"; }, 240);
        app->EnterLobby();
        app->Run(1);
    };
    for (int stage = FirstStage; stage < FirstStage + Stages; ++stage)
    {
        Measure(fmt::format("click to stage {}", stage), [&] { app->EnterBattle(stage); });
        finish();
    }

    const double before = ResidentMegabytes();
    for (int battle = 0; battle < Battles; ++battle)
    {
        app->EnterBattle(FirstStage + battle % Stages);
        finish();
        const struct mallinfo2 heap = mallinfo2();
        fmt::print("resident {:6.1f} MB, allocated {:6} KB, of it Lua {:>5} KB, {:5} objects\n", ResidentMegabytes(),
                   (heap.uordblks + heap.hblkhd) / 1024, app->Lua("return math.floor(collectgarbage 'count')"),
                   SceneManager::ObjectCount());
    }
    const double after = ResidentMegabytes();
    fmt::print("{} more battles: {:.1f} MB to {:.1f} MB, {:+.1f} %\n", Battles, before, after,
               (after / before - 1) * 100);
}

} // namespace

} // namespace brigade

int main()
{
    brigade::Run();
}
