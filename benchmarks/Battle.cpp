// Whole battles in the first kitchen: four chefs from recorded commands, the same among four times the stations, and
// four robots. Each line ends with the final hash, so speed and determinism are checked in one run.

#include "battle/ports/BattleTelemetry.h"
#include "core/Debugger.h"
#include "support/AllocationCount.h"
#include "support/battle/Kitchen.h"
#include "support/battle/Recording.h"

#include "PB_MapStationData.pb.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <fmt/core.h>
#include <fstream>
#include <numeric>
#include <sstream>

using namespace brigade;

namespace
{

using Timer = std::chrono::steady_clock;

double SecondsSince(Timer::time_point start)
{
    return std::chrono::duration<double>(Timer::now() - start).count();
}

/// Times the stages that the engine reports to the performance monitor. Its clock calls would slow the steps down, so
/// it has battles of its own.
struct StageTimes : BattleTelemetry
{
    void TimeCostMonitorBegin(std::string_view label) override
    {
        if (label == "Physics" || label == "Ai")
            start = Timer::now();
    }

    void TimeCostMonitorEnd(std::string_view label) override
    {
        if (label == "Physics" || label == "Ai")
            (label == "Physics" ? physics : ai) += SecondsSince(start);
    }

    Timer::time_point start;
    double physics = 0, ai = 0;
};

/// Plays the battle again and again; building it is not timed. Without a recording, robots play.
void Play(benchmark::State& state, const PB_MapStationData::PB_MapStations& map, const Recording* recording)
{
    const RoomSetup setup{.robots = recording ? "" : "0123"};
    StageTimes stages;
    std::vector<double> fastest, physics; // each step's best time: the machine's hiccups are not the battle's
    double total = 0;
    size_t allocations = 0;
    const auto note = [](std::vector<double>& times, size_t step, double time)
    {
        times.resize(std::max(times.size(), step + 1), 1);
        times[step] = std::min(times[step], time);
    };
    const auto play = [&](bool timesStages)
    {
        LocalBattle battle(map, setup);
        const double before = total;
        allocations = 0;
        for (size_t step = 0; !battle.IsOver(); ++step)
        {
            const double physicsBefore = stages.physics;
            const AllocationCount count;
            const auto start = Timer::now();
            recording ? recording->PlayStep(battle) : battle.Run();
            const double time = SecondsSince(start);
            // The last step writes the report.
            allocations += battle.IsOver() ? 0 : count.SoFar();
            timesStages ? note(physics, step, stages.physics - physicsBefore) : note(fastest, step, time);
            total += time;
        }
        state.SetLabel(fmt::format("hash {:016x}", battle.Hash()));
        return total - before;
    };
    play(false);
    total = 0;
    for (auto _ : state)
    {
        state.SetIterationTime(play(false));
        const double withoutStages = total;
        const ScopedPlug<BattleTelemetry> plug(stages);
        play(true);
        total = withoutStages;
    }

    double worstHundred = 0;
    for (auto first = fastest.begin(); fastest.end() - first >= 100; ++first)
        worstHundred = std::max(worstHundred, std::accumulate(first, first + 100, 0.0));
    const double stepsPerSecond = static_cast<double>(fastest.size() * state.iterations()) / total;
    state.counters["steps/s"] = stepsPerSecond;
    state.counters["x real time"] = stepsPerSecond / Seconds(1);
    state.counters["step/physics"] =
        std::reduce(fastest.begin(), fastest.end()) / std::reduce(physics.begin(), physics.end());
    state.counters["ai share"] = stages.ai / total;
    state.counters["worst 100 ms"] = worstHundred * 1000;
    state.counters["allocations"] = static_cast<double>(allocations);
}

/// The first kitchen with copies of its stations to the south, where nobody comes; keys stay those of the original.
PB_MapStationData::PB_MapStations FirstKitchen(int copies)
{
    std::ifstream file(BRIGADE_FIRST_KITCHEN);
    std::string plan, annex;
    for (std::string line; std::getline(file, line);)
        if (!line.empty() && std::isupper(line[0]))
        {
            plan += line + '\n';
            // No more chefs; and tables for the guests, who would draw orders.
            std::replace_if(
                line.begin(), line.end(), [](char c) { return c == 'A' || c == 'B'; }, '.');
            std::replace(line.begin(), line.end(), 'G', 'T');
            annex += line + '\n';
        }
    for (int i = 1; i < copies; ++i)
        plan += annex;
    return Kitchen::MapOf(plan);
}

/// At least 1,500 times real time, at most twice the physics, no allocation; four times the stations cost at most
/// twice as much.
void RecordedCommands(benchmark::State& state)
{
    Debugger::isDebugLog = false;
    const SampleTables tables(BRIGADE_SAMPLE_FILES);
    const auto map = FirstKitchen(static_cast<int>(state.range(0)));
    const Recording recording = Recording::OfFirstKitchen(map);
    Play(state, map, &recording);
}
BENCHMARK(RecordedCommands)->ArgName("stations")->Arg(1)->Arg(4)->UseManualTime()->Unit(benchmark::kMillisecond);

/// At least 1,000 times real time, any hundred steps in a row under 8 ms, no allocation but for the path cache.
void Robots(benchmark::State& state)
{
    Debugger::isDebugLog = false;
    SampleTables tables(BRIGADE_SAMPLE_FILES);
    Play(state, tables.MapOf(Stages::ScoreRace), nullptr);
}
BENCHMARK(Robots)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
