#pragma once

namespace brigade
{

/// When a path may step to a diagonal cell, by the two side cells that it passes.
enum class DiagonalMovement : int
{
    Always,
    Never,
    IfAtLeastOneWalkable,
    OnlyWhenNoObstacles
};

} // namespace brigade
