#pragma once

#include "fixedpoint/FPVector.h"

namespace brigade
{

/// What the battle asks of vectors, as functions beside FPVector.
class FpVectorExt
{
public:
    static FP Distance(FPVector v1, FPVector v2) { return FPVector::Distance(v1, v2); }
    static constexpr FP DistanceSq(FPVector v1, FPVector v2) { return FPVector::DistanceSq(v1, v2); }
    static constexpr FPVector Project(FPVector vector, FPVector onNormal)
    {
        return FPVector::Project(vector, onNormal);
    }
    static constexpr FPVector ProjectToNorm(FPVector vector, FPVector direction)
    {
        return FPVector::ProjectToNorm(vector, direction);
    }
    static constexpr FPVector Cross(FPVector vector1, FPVector vector2) { return FPVector::Cross(vector1, vector2); }
    /// The direction on the floor a quarter turn to the right, seen from above; to the left unless isUp.
    static constexpr FPVector Vertical(FPVector vector, bool isUp)
    {
        const FP side = isUp ? 1 : -1;
        return {vector.Z * side, 0, -vector.X * side};
    }
};

} // namespace brigade
