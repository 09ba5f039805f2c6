// What a length costs in fixed point, beside the same in double.

#include "fixedpoint/FPVector.h"

#include <benchmark/benchmark.h>

#include <cmath>
#include <random>
#include <vector>

using namespace brigade;

namespace
{

struct DoubleVector
{
    // Lets the templates below build their points from the same FPVector source for either type.
    DoubleVector(FPVector v) : x(v.X.AsDouble()), y(v.Y.AsDouble()), z(v.Z.AsDouble()) {}
    DoubleVector(double xValue, double yValue, double zValue) : x(xValue), y(yValue), z(zValue) {}

    static DoubleVector Normalize(DoubleVector v)
    {
        // One division and three multiplications in place of three divisions. A zero vector would
        // give infinity times zero, which is NaN.
        const double r = 1 / std::sqrt(v.x * v.x + v.y * v.y + v.z * v.z);
        return {v.x * r, v.y * r, v.z * r};
    }
    static double Distance(DoubleVector a, DoubleVector b)
    {
        const double x = a.x - b.x, y = a.y - b.y, z = a.z - b.z;
        return std::sqrt(x * x + y * y + z * z);
    }

    double x, y, z;
};

/// Points all over a kitchen.
std::vector<FPVector> Points()
{
    std::mt19937_64 random(1);
    // The shift leaves 37 random bits. With 32 of them behind the point that is 0 up to 32, and
    // taking away 16 gives -16 up to 16. The seed is fixed, so each benchmark gets the same
    // points.
    const auto coordinate = [&] { return FP::FromRaw(static_cast<int64_t>(random() >> 27)) - 16; };
    std::vector<FPVector> points(1024);
    for (FPVector& point : points)
        point = {coordinate(), coordinate(), coordinate()};
    return points;
}

/// Shows what one of the operations in a round costs.
void ReportEach(benchmark::State& state, size_t operations)
{
    using benchmark::Counter;
    // The count is multiplied by the iterations, divided by the time and then inverted, which
    // gives time per operation: 1,024 operations in a round of 10,240 ns show as 10 ns.
    state.counters["each"] =
        Counter(static_cast<double>(operations), Counter::kIsIterationInvariantRate | Counter::kInvert);
}

template <class Vector>
void Normalize(benchmark::State& state)
{
    const std::vector<FPVector> source = Points();
    // Converted before the timed loop, so the doubles do not pay for it.
    const std::vector<Vector> points(source.begin(), source.end());
    for (auto _ : state)
        for (const Vector& point : points)
            benchmark::DoNotOptimize(Vector::Normalize(point));
    ReportEach(state, points.size());
}

template <class Vector>
void Distance(benchmark::State& state)
{
    const std::vector<FPVector> source = Points();
    const std::vector<Vector> points(source.begin(), source.end());
    for (auto _ : state)
        for (size_t i = 1; i < points.size(); ++i)
            benchmark::DoNotOptimize(Vector::Distance(points[i - 1], points[i]));
    ReportEach(state, points.size() - 1);
}

} // namespace

BENCHMARK(Normalize<FPVector>);
BENCHMARK(Normalize<DoubleVector>);
BENCHMARK(Distance<FPVector>);
BENCHMARK(Distance<DoubleVector>);
