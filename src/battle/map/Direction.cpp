/*
 * Turns directions into floor vectors by table, and vectors along an axis back into sides by sign.
 */
#include "battle/map/Direction.h"

#include "core/Debugger.h"

#include <stdexcept>

namespace brigade
{

FPVector DirectionExtension::GetFPVector(Direction dir)
{
    // The order is that of the enum, whose value is the index; Max and negative values fall beyond
    // the end.
    static constexpr std::array vectors{FPVector::Zero,   FPVector::Forward,   FPVector::Back,
                                        FPVector::Left,   FPVector::Right,     FPVector::LeftDown,
                                        FPVector::LeftUp, FPVector::RightDown, FPVector::RightUp};
    if (static_cast<size_t>(dir) >= vectors.size())
        throw std::out_of_range("dir");
    return vectors[static_cast<size_t>(dir)];
}

Direction DirectionExtension::GetDirection(FPVector vector)
{
    // Y is ignored: (-2, 5, 0) gives NegX, while a zero or diagonal vector reaches the error line.
    if (vector.Z.IsFloatZero() && vector.X != 0)
        return vector.X < 0 ? Direction::NegX : Direction::PosX;
    if (vector.X.IsFloatZero() && vector.Z != 0)
        return vector.Z < 0 ? Direction::NegZ : Direction::PosZ;
    Debugger::LogError("没有找到预期的朝向！！！");
    return Direction::PosZ;
}

} // namespace brigade
