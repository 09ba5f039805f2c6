/*
 * Builds plane transforms by appending scale and translation to a rotation, and prints them by
 * rows.
 */
#include "fixedpoint/FPTrans2.h"

namespace brigade
{

FPTrans2::FPTrans2(FPVector2 position, FPVector2 scale, FP rotation)
    : FPTrans2(MakeRotation(rotation).Scale(scale).Translate(position))
{
}

FPTrans2 FPTrans2::MakeRotation(FP degrees)
{
    // At 90 degrees c = 0 and s = 1, so (1, 0) goes to (0, 1).
    const FP c = FPMath::Cos(degrees), s = FPMath::Sin(degrees);
    return {c, -s, 0, s, c, 0};
}

std::string FPTrans2::ToString() const
{
    return "[[" + M11().ToString() + ", " + M12().ToString() + ", " + M13().ToString() + "], [" + M21().ToString() +
           ", " + M22().ToString() + ", " + M23().ToString() + "]]";
}

} // namespace brigade
