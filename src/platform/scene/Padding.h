#pragma once

#include "fixedpoint/EngineVectors.h"

namespace brigade
{

/// A width at each edge of a rectangle. Blueprints write one number for all, `[x, y]`, or `[left, bottom, right, top]`.
struct Padding
{
    Vector2 min; ///< left and bottom
    Vector2 max; ///< right and top
};

} // namespace brigade
