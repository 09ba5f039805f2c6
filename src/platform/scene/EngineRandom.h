#pragma once

#include <cstdint>
#include <random>

namespace brigade
{

/// Random numbers for what is only seen and heard; a battle never draws from them. Main thread only.
class EngineRandom
{
public:
    /// From `min` up to, but without, `max`; `min` when that range is empty.
    static int Range(int min, int max)
    {
        return min < max ? std::uniform_int_distribution<int>(min, max - 1)(sEngine) : min;
    }

    /// Between the two, both included.
    static float Range(float min, float max) { return min + (max - min) * Value(); }

    /// From 0 to 1, both included.
    static float Value() { return static_cast<float>(sEngine() >> 8) / 0xFFFFFF; }

    /// Makes what follows repeatable.
    static void Seed(std::uint32_t seed) { sEngine.seed(seed); }

private:
    static inline std::mt19937 sEngine{std::random_device{}()};
};

} // namespace brigade
