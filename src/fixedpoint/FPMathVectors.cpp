// The functions of FPMath on vectors and matrices: headings on the floor, curves.

#include "fixedpoint/FPMatrix.h"

namespace brigade
{

namespace
{

/// An arc cosine as a heading: a direction to the left lies beyond 180 degrees.
FP Heading(FPVector direction, FP cosine)
{
    const FP degrees = FPMath::Acos(cosine);
    return direction.X < 0 ? 360 - degrees : degrees;
}

} // namespace

FP FPMath::GetDegree(FPVector direction)
{
    direction.Normalize();
    return Heading(direction, direction.Z);
}

FP FPMath::GetDegree(FPVector direction1, FPVector direction2)
{
    direction1.Normalize();
    return Heading(direction1, FPVector::Dot(direction1, direction2.Normalized()));
}

FPVector FPMath::GetDirection(FP degree)
{
    return {Sin(degree), 0, Cos(degree)};
}

FPVector FPMath::GetPoint(FPVector p0, FPVector p1, FPVector p2, FP t)
{
    const FP rest = 1 - t;
    return rest * rest * p0 + 2 * rest * t * p1 + t * t * p2;
}

FPVector FPMath::GetFirstDerivative(FPVector p0, FPVector p1, FPVector p2, FP t)
{
    return 2 * (1 - t) * (p1 - p0) + 2 * t * (p2 - p1);
}

FPVector FPMath::GetPoint(FPVector p0, FPVector p1, FPVector p2, FPVector p3, FP t)
{
    // Counts from 0 to 10, which keeps more bits of the cubes.
    const FP done = Clamp(t * 10, 0, 10);
    const FP rest = 10 - done;
    const FPVector sum =
        rest * rest * rest * p0 + 3 * rest * rest * done * p1 + 3 * rest * done * done * p2 + done * done * done * p3;
    return sum / 10 / 10 / 10;
}

FPVector FPMath::GetFirstDerivative(FPVector p0, FPVector p1, FPVector p2, FPVector p3, FP t)
{
    const FP done = Clamp01(t);
    const FP rest = 1 - done;
    return 3 * rest * rest * (p1 - p0) + 6 * rest * done * (p2 - p1) + 3 * done * done * (p3 - p2);
}

FPMatrix FPMath::Absolute(const FPMatrix& m)
{
    return {Abs(m.M11), Abs(m.M12), Abs(m.M13), Abs(m.M21), Abs(m.M22), Abs(m.M23), Abs(m.M31), Abs(m.M32), Abs(m.M33)};
}

} // namespace brigade
