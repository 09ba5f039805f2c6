// A frame of a kitchen of some 2,000 shapes with a panel, at each quality level. On a software rasteriser the lowest is
// to be three times as fast as the full look. Run it with GALLIUM_NOOP=1 for the time without rasterising: under 1 ms.

#include "screen/Screen.h"
#include "core/Clock.h"
#include "support/AllocationCount.h"
#include "support/ShowroomKitchen.h"

#include <benchmark/benchmark.h>

#include <chrono>

namespace brigade
{

namespace
{

/// Times Screen::Draw only. Before each frame the children of `moving` move.
void DrawKitchen(benchmark::State& state, const char* moving)
{
    const auto screen = Screen::Open({.isOffscreen = true});
    if (!screen)
        return state.SkipWithError("no OpenGL");
    screen->FixQualityLevel(static_cast<int>(state.range(0)));
    Clock::DriveByHand();
    LooseAssets assets;
    ShowroomKitchen kitchen(assets);
    for (int frame = 0; frame < 60; ++frame)
    {
        kitchen.RunFrame(moving);
        if (frame > 50)
            screen->Draw();
    }

    std::size_t allocations = 0;
    for (auto _ : state)
    {
        kitchen.RunFrame(moving);
        const AllocationCount count;
        const auto start = std::chrono::steady_clock::now();
        screen->Draw();
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        allocations += count.SoFar();
    }
    state.counters["draw calls"] = screen->DrawCalls();
    state.counters["allocations"] = benchmark::Counter(allocations, benchmark::Counter::kAvgIterations);
    SceneManager::Clear();
}

BENCHMARK_CAPTURE(DrawKitchen, ChefsMove, "Chefs")
    ->DenseRange(0, QualityGovernor::Levels.size() - 1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(DrawKitchen, NothingMoves, "Sun")->Arg(0)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(DrawKitchen, AllStationsMove, "Stations")->Arg(0)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

} // namespace brigade
