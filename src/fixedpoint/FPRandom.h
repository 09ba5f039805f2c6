#pragma once

#include "fixedpoint/FPVector.h"

#include <random>
#include <span>

namespace brigade
{

/// A Mersenne Twister that draws fixed-point numbers, deterministic for a seed.
///
/// A battle doesn't draw from it but from streams of its own.
class FPRandom
{
public:
    static constexpr int MAX_RAND_INT = 0x7FFFFFFF;
    static constexpr int MaxRandomInt = MAX_RAND_INT;

    static FPRandom New(int seed) { return FPRandom(seed); }

    /// Starts anew, from the clock's milliseconds when no seed is given.
    void Initialize();
    void Initialize(int seed) { mEngine.seed(static_cast<uint32_t>(seed)); }
    void Initialize(std::span<const int> keys);

    /// From 0 to MaxRandomInt.
    int Next() { return genrand_int31(); }
    /// From the smaller bound to one below the larger; equal bounds give that bound.
    int Next(int minValue, int maxValue);
    /// Thousandths between the bounds, both included.
    FP Next(float minValue, float maxValue);
    /// From 0 to 1, both included.
    FP NextFP() { return FP(Next()) / MaxRandomInt; }

    // The same from one generator that all share. Init starts it again with seed 1.
    static void Init() { Instance() = New(1); }
    static int CallNext() { return Instance().Next(); }
    static int Range(int minValue, int maxValue) { return Instance().Next(minValue, maxValue); }
    static FP Range(float minValue, float maxValue) { return Instance().Next(minValue, maxValue); }
    static FP value() { return Instance().NextFP(); }
    /// A point in the cube from 0 to 1, whatever its name says.
    static FPVector insideUnitSphere();

    // Floating-point draws from 0 to 1: one itself comes only with includeOne, zero never with Positive.
    float NextFloat() { return static_cast<float>(NextDouble()); }
    float NextFloat(bool includeOne) { return static_cast<float>(NextDouble(includeOne)); }
    float NextFloatPositive() { return static_cast<float>(NextDoublePositive()); }
    double NextDouble() { return genrand_real2(); }
    double NextDouble(bool includeOne) { return includeOne ? genrand_real1() : genrand_real2(); }
    double NextDoublePositive() { return genrand_real3(); }
    double Next53BitRes() { return genrand_res53(); }

    // The generator's own outputs, under the names they are published by.
    uint32_t genrand_int32() { return static_cast<uint32_t>(mEngine()); }
    int genrand_int31() { return static_cast<int>(genrand_int32() >> 1); }
    double genrand_real1() { return genrand_int32() * (1.0 / 4294967295.0); }
    double genrand_real2() { return genrand_int32() * 0x1p-32; }
    double genrand_real3() { return (genrand_int32() + 0.5) * 0x1p-32; }
    double genrand_res53();

private:
    explicit FPRandom(int seed) { Initialize(seed); }
    static FPRandom& Instance();

    std::mt19937 mEngine;
};

} // namespace brigade
