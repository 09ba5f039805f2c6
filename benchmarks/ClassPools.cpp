#include "core/ClassPoolManager.h"

#include <benchmark/benchmark.h>
#include <vector>

namespace brigade
{

struct Plate
{
    int portions = 0;
};

/// The measure: a pointer that is popped from a vector and pushed back.
void VectorPopAndPush(benchmark::State& state)
{
    Plate one;
    std::vector<Plate*> idle{&one};
    for (auto _ : state)
    {
        Plate* plate = idle.back();
        idle.pop_back();
        benchmark::DoNotOptimize(plate);
        idle.push_back(plate);
        benchmark::DoNotOptimize(idle);
    }
}
BENCHMARK(VectorPopAndPush);

/// May cost twice as much.
void PoolGetAndPut(benchmark::State& state)
{
    for (auto _ : state)
    {
        Plate* plate = ClassPoolManager::Get<Plate>();
        benchmark::DoNotOptimize(plate);
        ClassPoolManager::Put(plate);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(PoolGetAndPut);

} // namespace brigade
