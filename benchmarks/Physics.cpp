#include "support/PhysicsKitchen.h"

#include <benchmark/benchmark.h>

using namespace brigade;

namespace
{

void Run(benchmark::State& state, PhysicsKitchen& kitchen)
{
    for (int i = 0; i < 300; ++i)
        kitchen.Step();
    for (auto _ : state)
        kitchen.Step();
}

void FullKitchen(benchmark::State& state)
{
    PhysicsKitchen kitchen(static_cast<int>(state.range(0)));
    Run(state, kitchen);
}
BENCHMARK(FullKitchen)->Arg(1)->Arg(2)->Unit(benchmark::kMicrosecond);

} // namespace
