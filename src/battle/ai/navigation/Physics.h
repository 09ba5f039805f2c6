#pragma once

#include "core/PooledList.h"
#include "fixedpoint/FPVector.h"

namespace brigade
{

class AbstractMoveable;

/// What a ray has met.
struct RaycastHit
{
    PooledList<AbstractMoveable*> hitObjects; ///< the stations along the ray, then the chefs
};

/// The computer chefs' ray test. It marches over the cells of the lattice and never asks the physics world.
class Physics
{
public:
    /// Whether the ray crosses a cell with a station or a chef other than the mover, or leaves the lattice.
    static bool Raycast(AbstractMoveable* mover, FPVector origin, FPVector direction, FP maxDistance, RaycastHit& hit);
    static bool Raycast(AbstractMoveable* mover, FPVector origin, FPVector direction, FP maxDistance);
    static bool Raycast(FPVector origin, FPVector direction, FP maxDistance);
};

} // namespace brigade
