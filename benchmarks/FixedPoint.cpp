// What a number costs, beside the plain way of computing the same and beside floating point.

#include "support/PlainFixedPoint.h"

#include <benchmark/benchmark.h>

#include <array>
#include <random>

using namespace brigade;

namespace
{

constexpr size_t Count = 4096;

/// Numbers as a battle has them: up to 64 either way.
std::array<FP, Count> BattleValues(int seed)
{
    std::mt19937_64 random(seed);
    std::array<FP, Count> values;
    for (FP& value : values)
        value = FP::FromRaw(static_cast<int64_t>(random()) >> 25);
    return values;
}

const std::array<FP, Count> As = BattleValues(1);
const std::array<FP, Count> Bs = BattleValues(2);

/// Runs the function over pairs of battle values, converted to what it takes.
template <class Number, class Function>
void Run(benchmark::State& state, Function function)
{
    std::array<std::pair<Number, Number>, Count> pairs;
    for (size_t i = 0; i < Count; ++i)
    {
        if constexpr (std::is_same_v<Number, double>)
            pairs[i] = {As[i].AsDouble(), Bs[i].AsDouble()};
        else
            pairs[i] = {As[i], Bs[i]};
    }

    size_t i = 0;
    for (auto _ : state)
    {
        auto [a, b] = pairs[i++ % Count];
        benchmark::DoNotOptimize(function(a, b));
    }
}

FP Int128Multiply(FP x, FP y)
{
    return FP::FromRaw(static_cast<int64_t>(static_cast<__int128>(x.RawValue()) * y.RawValue() >> 32));
}

} // namespace

// FixedPoint is ours, Plain the same by the book, Double its twin in floating point.

template <class Function>
void FixedPoint(benchmark::State& state, Function function)
{
    Run<FP>(state, function);
}

template <class Function>
void Plain(benchmark::State& state, Function function)
{
    Run<FP>(state, function);
}

template <class Function>
void Double(benchmark::State& state, Function function)
{
    Run<double>(state, function);
}

BENCHMARK_CAPTURE(FixedPoint, Multiply, [](FP a, FP b) { return a * b; });
BENCHMARK_CAPTURE(Plain, Multiply, [](FP a, FP b) { return Int128Multiply(a, b); });
BENCHMARK_CAPTURE(FixedPoint, Divide, [](FP a, FP b) { return a / b; });
BENCHMARK_CAPTURE(Plain, Divide, [](FP a, FP b) { return plain::Divide(a, b); });
BENCHMARK_CAPTURE(FixedPoint, Sqrt, [](FP a, FP) { return FP::Sqrt(FP::Abs(a)); });
BENCHMARK_CAPTURE(Plain, Sqrt, [](FP a, FP) { return plain::Sqrt(FP::Abs(a)); });
BENCHMARK_CAPTURE(Double, Sqrt, [](double a, double) { return std::sqrt(std::abs(a)); });
BENCHMARK_CAPTURE(FixedPoint, SinRadian, [](FP a, FP) { return FP::SinRadian(a); });
BENCHMARK_CAPTURE(Double, SinRadian, [](double a, double) { return std::sin(a); });
BENCHMARK_CAPTURE(FixedPoint, CosRadian, [](FP a, FP) { return FP::CosRadian(a); });
BENCHMARK_CAPTURE(Double, CosRadian, [](double a, double) { return std::cos(a); });
BENCHMARK_CAPTURE(FixedPoint, Atan2, [](FP a, FP b) { return FP::Atan2(a, b); });
BENCHMARK_CAPTURE(Double, Atan2, [](double a, double b) { return std::atan2(a, b); });
