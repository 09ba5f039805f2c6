// How long the whole application takes to the lobby and into a battle, what the scripts cost of a battle's frame, and
// whether it grows from battle to battle. Frames are not drawn and follow each other at once, as while the program
// loads.

#include "core/Clock.h"
#include "platform/scene/SceneManager.h"
#include "platform/script/ScriptFunction.h"
#include "screen/Screen.h"
#include "support/app/RunningApp.h"

#include <fmt/format.h>
#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <fstream>
#include <memory>
#include <numeric>
#include <optional>

namespace brigade
{

namespace
{

using Time = std::chrono::steady_clock;
using Milliseconds = std::chrono::duration<double, std::milli>;

/// The processor time of this thread, which other programs do not stretch.
Milliseconds ThreadTime()
{
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return std::chrono::seconds(now.tv_sec) + std::chrono::nanoseconds(now.tv_nsec);
}

/// Spent in calls of scripts, with all that these call in turn.
Milliseconds gScriptTime;

double ResidentMegabytes()
{
    long total = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> total >> resident;
    return static_cast<double>(resident * sysconf(_SC_PAGESIZE)) / (1 << 20);
}

void Measure(const std::string& what, const std::function<void()>& action)
{
    const auto start = Time::now();
    const std::clock_t processor = std::clock();
    const int first = Clock::FrameCount();
    action();
    fmt::print("{:<24}{:6.0f} ms, {:4} ms of processor time, {:3} frames\n", what,
               Milliseconds(Time::now() - start).count(), (std::clock() - processor) * 1000 / CLOCKS_PER_SEC,
               Clock::FrameCount() - first);
}

/// From the start of the process to this moment: the loader, and all that is initialised before main.
Milliseconds TimeSinceStart()
{
    std::string word;
    std::ifstream file("/proc/self/stat");
    constexpr int StartTimeField = 22;
    for (int field = 0; field < StartTimeField; ++field)
        file >> word;
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return std::chrono::seconds(now.tv_sec) + std::chrono::nanoseconds(now.tv_nsec) -
           std::chrono::duration<double>(std::stod(word) / static_cast<double>(sysconf(_SC_CLK_TCK)));
}

std::string Summary(std::vector<double> times)
{
    std::ranges::sort(times);
    return fmt::format("mean {:.3f} ms, 99 % under {:.3f} ms", std::reduce(times.begin(), times.end()) / times.size(),
                       times[times.size() * 99 / 100]);
}

/// Plays the battle to its end.
void MeasureFrames(RunningApp& app)
{
    constexpr size_t MaxFrames = 10'000;
    std::vector<double> whole, scripts;
    while (RunningApp::State() == "GamePlay" && whole.size() < MaxFrames)
    {
        gScriptTime = {};
        const Milliseconds start = ThreadTime();
        app.Frame();
        whole.push_back((ThreadTime() - start).count());
        scripts.push_back(gScriptTime.count());
    }
    fmt::print("    a frame: {}; its scripts: {}\n", Summary(whole), Summary(scripts));
}

void Run()
{
    constexpr int FirstStage = 1001, Stages = 7, Battles = 20;
    fmt::print("{:<24}{:6.0f} ms\n", "process start", TimeSinceStart().count());
    std::unique_ptr<Screen> screen; // kept, since a software rasteriser makes some loads dearer
    Measure("window", [&] { screen = Screen::Open(); });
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
        MeasureFrames(*app);
        finish();
    }

    const double before = ResidentMegabytes();
    // The last is on the stage of the one before the first.
    for (int battle = 1; battle <= Battles; ++battle)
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

// The linker sends the application's calls of scripts through here.
extern "C" int __real_lua_pcallk(lua_State*, int, int, int, lua_KContext, lua_KFunction);

extern "C" int __wrap_lua_pcallk(lua_State* lua, int arguments, int results, int handler, lua_KContext context,
                                 lua_KFunction continuation)
{
    using namespace brigade;
    // What nested calls add is replaced by the time of the outermost.
    const Milliseconds before = gScriptTime;
    const Milliseconds start = ThreadTime();
    const int status = __real_lua_pcallk(lua, arguments, results, handler, context, continuation);
    gScriptTime = before + (ThreadTime() - start);
    return status;
}

int main()
{
    brigade::Run();
}
