#pragma once

#include "platform/scene/VectorMath.h"

namespace brigade
{

/// A half-line in the world.
struct Ray
{
    Vector3 origin;
    Vector3 direction{0, 0, 1}; ///< of length 1

    Vector3 GetPoint(float distance) const { return origin + direction * distance; }
};

} // namespace brigade
