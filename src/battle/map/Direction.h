#pragma once

#include "fixedpoint/FPVector.h"

#include <array>

namespace brigade
{

/// The sides and corners of a cell or a station.
enum class Direction : int
{
    NoDirection,
    PosZ,
    NegZ,
    NegX,
    PosX,
    NegXNegZ,
    NegXPosZ,
    PosXNegZ,
    PosXPosZ,
    Max
};

/// Converts between directions and vectors on the floor.
class DirectionExtension
{
public:
    /// In the order in which neighbours are visited.
    static constexpr std::array Sides{Direction::PosZ, Direction::NegZ, Direction::NegX, Direction::PosX};
    static constexpr std::array Corners{Direction::NegXNegZ, Direction::NegXPosZ, Direction::PosXNegZ,
                                        Direction::PosXPosZ};

    /// The diagonals are not normalised. Throws std::out_of_range for a value that is no direction.
    static FPVector GetFPVector(Direction dir);
    /// The side that a vector points to; PosZ, with an error line, for one that is along neither axis.
    static Direction GetDirection(FPVector vector);
};

} // namespace brigade
