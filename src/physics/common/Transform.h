#pragma once

#include "physics/common/Rotation.h"

namespace brigade::physics
{

/// A rigid transform from a body's local frame to the world.
struct Transform
{
    FPVector2 Position;
    physics::Rotation Rotation;

    constexpr FPVector2 ToWorld(FPVector2 local) const { return Rotation.Rotate(local) + Position; }
    constexpr FPVector2 ToLocal(FPVector2 world) const { return Rotation.InverseRotate(world - Position); }
};

} // namespace brigade::physics
