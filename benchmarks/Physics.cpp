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

/// A thousand stations that nobody reaches may add a tenth.
void StationsOutOfReach(benchmark::State& state)
{
    constexpr int InRow = 40;
    PhysicsKitchen kitchen;
    for (int i = 0; i < 1000; ++i)
        kitchen.AddFixed({i % InRow, 30 + i / InRow});
    Run(state, kitchen);
}
BENCHMARK(StationsOutOfReach)->Unit(benchmark::kMicrosecond);

} // namespace
