/*
 * Finds the angle between two directions from the dot product of their unit vectors, and formats a
 * vector.
 */
#include "fixedpoint/FPVector2.h"

#include "fixedpoint/VectorText.h"

namespace brigade
{

FP FPVector2::Angle(FPVector2 a, FPVector2 b)
{
    return FP::Acos(Dot(a.Normalized(), b.Normalized())) * FP::Rad2Deg;
}

std::string FPVector2::ToString() const
{
    return VectorText({X, Y});
}

} // namespace brigade
