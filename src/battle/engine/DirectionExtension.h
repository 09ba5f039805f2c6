#pragma once

#include "fixedpoint/FPVector.h"

namespace brigade
{

enum class Direction : int;

/// Converts between the directions of the lattice and vectors.
class DirectionExtension
{
public:
    /// One cell in that direction; diagonals are not normalized. Throws std::out_of_range for any other number.
    static FPVector GetFPVector(Direction direction);

    /// The axis that a vector lies on. Any other vector is logged and gives PosZ.
    static Direction GetDirection(FPVector vector);
};

} // namespace brigade
