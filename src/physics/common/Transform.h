#pragma once

#include "physics/common/Rotation.h"

namespace brigade::physics
{

/// Where a body's own frame lies in the world.
struct Transform
{
    FPVector2 Position;
    physics::Rotation Rotation;

    constexpr FPVector2 ToWorld(FPVector2 local) const { return Rotation.Turn(local) + Position; }
    constexpr FPVector2 ToLocal(FPVector2 world) const { return Rotation.TurnBack(world - Position); }
};

} // namespace brigade::physics
