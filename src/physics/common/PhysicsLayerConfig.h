#pragma once

#include <array>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <utility>

namespace brigade
{

/// Which of the 32 collision layers collide. A layer is named by a value with its bit alone.
struct PhysicsLayerConfig
{
    static constexpr int COLLISION_LAYERS = 32;
    static constexpr int COLLISION_TOGGLES = COLLISION_LAYERS * COLLISION_LAYERS;

    /// The upper triangle, row after row; a few cells between the rows are never read.
    std::array<bool, COLLISION_TOGGLES> LayerCollisionMatrix{};

    /// A value without a bit is no layer and collides with nothing.
    constexpr bool CollisionEnabled(int32_t layerA, int32_t layerB) const
    {
        return layerA != 0 && layerB != 0 && LayerCollisionMatrix[Cell(layerA, layerB)];
    }
    constexpr void SetCollision(int32_t layerA, int32_t layerB, bool isEnabled)
    {
        LayerCollisionMatrix[Cell(layerA, layerB)] = isEnabled;
    }

    /// The number of the layer; 32 for a value without a bit.
    static constexpr int GetShiftNum(int32_t group) { return std::countr_zero(static_cast<uint32_t>(group)); }

    /// The matrix of the kitchen.
    static constexpr PhysicsLayerConfig Kitchen();

private:
    /// The last layer has the sign bit and counts as the smallest: its row reaches back into cells of its own.
    static constexpr size_t Cell(int32_t layerA, int32_t layerB)
    {
        const size_t row = GetShiftNum(layerA < layerB ? layerA : layerB);
        const size_t column = GetShiftNum(layerA < layerB ? layerB : layerA);
        return column + row * (65 - row) / 2;
    }
};

constexpr PhysicsLayerConfig PhysicsLayerConfig::Kitchen()
{
    constexpr int32_t kinematic = 1, dynamic = 2, character = 4, event = 8, missile = 16, ground = 32, trap = 64,
                      deathLayer = 512, moveStation = 1024;

    // Chefs, stations that move and loose bodies are stopped by fixed stations and walls and push each other; missiles
    // report what they hit of these. The ground is a sensor that tells chefs and movable stations where they stand, or
    // they fall. A moving floor takes along whatever it touches, so it must not meet the fixed things beside its way;
    // those that ride on it are told to. Traps drag all that moves by itself. Death zones and event areas are for chefs
    // alone. Fixed things never meet each other. The bodies of dropped items (2048) fall through everything: they only
    // measure a height.
    PhysicsLayerConfig config;
    for (const auto& [layer, others] : std::initializer_list<std::pair<int32_t, int32_t>>{
             {character, character | kinematic | dynamic | event | missile | ground | trap | deathLayer | moveStation},
             {moveStation, moveStation | kinematic | dynamic | missile | ground | trap},
             {dynamic, dynamic | kinematic | missile | ground | trap},
             {missile, kinematic}})
        for (int32_t other = 1; other <= moveStation; other *= 2)
            if ((others & other) != 0)
                config.SetCollision(layer, other, true);
    return config;
}

} // namespace brigade
