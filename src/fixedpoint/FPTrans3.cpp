/*
 * Builds fixed-point rotations from angles in degrees, chains them with scale and translation, and
 * prints the rows. Matrices act on column vectors, so a later step multiplies from the left.
 */
#include "fixedpoint/FPTrans3.h"

namespace brigade
{

// Scale also scales the offset, so translation comes last: the offset is still zero when Scale
// runs, and position arrives unscaled.
FPTrans3::FPTrans3(FPVector position, FPVector scale, FPVector rotation)
    : FPTrans3(MakeRotation(rotation).Scale(scale).Translate(position))
{
}

FPTrans3 FPTrans3::MakeRotationX(FP degrees)
{
    const FP c = FPMath::Cos(degrees), s = FPMath::Sin(degrees);
    return {1, 0, 0, 0, 0, c, -s, 0, 0, s, c, 0};
}

FPTrans3 FPTrans3::MakeRotationY(FP degrees)
{
    const FP c = FPMath::Cos(degrees), s = FPMath::Sin(degrees);
    // A positive angle turns Z towards X.
    return {c, 0, s, 0, 0, 1, 0, 0, -s, 0, c, 0};
}

FPTrans3 FPTrans3::MakeRotationZ(FP degrees)
{
    const FP c = FPMath::Cos(degrees), s = FPMath::Sin(degrees);
    return {c, -s, 0, 0, s, c, 0, 0, 0, 0, 1, 0};
}

FPTrans3 FPTrans3::MakeRotation(FPVector degrees)
{
    return MakeRotationX(degrees.X).RotateY(degrees.Y).RotateZ(degrees.Z);
}

std::string FPTrans3::ToString() const
{
    const auto row = [](FP a, FP b, FP c, FP d)
    { return "[" + a.ToString() + ", " + b.ToString() + ", " + c.ToString() + ", " + d.ToString() + "]"; };
    return "[" + row(M11(), M12(), M13(), M14()) + ", " + row(M21(), M22(), M23(), M24()) + ", " +
           row(M31(), M32(), M33(), M34()) + "]";
}

} // namespace brigade
