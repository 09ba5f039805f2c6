// A step of the battle's physics in a full kitchen, and what makes it longer.

#include "support/PhysicsKitchen.h"

#include <benchmark/benchmark.h>

using namespace brigade;

namespace
{

constexpr int WarmUp = 3000;

void Run(benchmark::State& state, PhysicsKitchen& kitchen)
{
    for (int i = 0; i < WarmUp; ++i)
        kitchen.Step();
    for (auto _ : state)
        kitchen.Step();
}

/// Twice the chefs on twice the floor may cost 2.5 times as much.
void FullKitchen(benchmark::State& state)
{
    PhysicsKitchen kitchen(static_cast<int>(state.range(0)));
    Run(state, kitchen);
}
BENCHMARK(FullKitchen)->ArgName("floors")->Arg(1)->Arg(2)->Unit(benchmark::kMicrosecond);

/// The full kitchen may cost twice as much as this one, which has only the stations that anybody ever touches.
void TouchedStationsOnly(benchmark::State& state)
{
    std::vector<bool> isTouched(size_t{PhysicsKitchen::StationsInRow} * PhysicsKitchen::Rows);
    {
        PhysicsKitchen kitchen;
        for (size_t i = 0; i < kitchen.Stations.size(); ++i)
            kitchen.Stations[i]->OnContact = [&isTouched, i](std::string_view, int) { isTouched[i] = true; };
        for (int i = 0; i < WarmUp; ++i)
            kitchen.Step();
    }
    PhysicsKitchen kitchen(1, &isTouched);
    state.counters["stations"] = static_cast<double>(kitchen.Stations.size());
    Run(state, kitchen);
}
BENCHMARK(TouchedStationsOnly)->Unit(benchmark::kMicrosecond);

} // namespace
