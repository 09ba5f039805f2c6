/*
 * Holds the vector operations that need roots, angles or text.
 */
#include "fixedpoint/FPVector.h"

#include "fixedpoint/VectorText.h"

namespace brigade
{

bool FPVector::IsPerpendicular(FPVector other) const
{
    // Scaling the tolerance by both lengths makes it a bound on the cosine; a zero vector counts
    // as perpendicular to everything.
    return FPMath::Abs(Dot(other)) <= FP::EN3 * Magnitude() * other.Magnitude();
}

FP FPVector::Angle(FPVector from, FPVector to)
{
    // Rounding can push the dot product of unit vectors past 1, where the arccosine is undefined.
    return FPMath::Acos(FPMath::Clamp(Dot(from.Normalized(), to.Normalized()), -1, 1));
}

FP FPVector::SignedAngle(FPVector from, FPVector to, FPVector axis)
{
    return Angle(from, to) * FPMath::Sign(Dot(axis, Cross(from.Normalized(), to.Normalized())));
}

FPVector FPVector::Perpendicular(FPVector hint, FPVector hint2) const
{
    const FPVector cross = Cross(*this, hint);
    return cross.Magnitude() == 0 ? hint2 : cross;
}

FPVector FPVector::Refract(FPVector normal, FP negativeSideRefractionIndex, FP positiveSideRefractionIndex) const
{
    const FP ratio = negativeSideRefractionIndex / positiveSideRefractionIndex;
    const FP cosine = Dot(normal);
    const FP squaredSine = ratio * ratio * (1 - cosine * cosine);
    // Ratio 1.5 and cosine 0.6 give 2.25 * 0.64 = 1.44. Reflect mirrors about the normal, hence
    // the negation first.
    if (squaredSine > 1)
        return (-*this).Reflect(normal); // total reflection
    return *this * ratio - normal * (ratio + FPMath::Sqrt(1 - squaredSine));
}

std::string FPVector::ToString() const
{
    return VectorText({X, Y, Z});
}

} // namespace brigade
