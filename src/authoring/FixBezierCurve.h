#pragma once

#include "fixedpoint/FPVector.h"

#include <array>

namespace brigade
{

class BezierCurve;

/// A fixed-point copy of a curve as it is now, at its object's position but neither turned nor scaled.
class FixBezierCurve
{
public:
    /// The number of chords between the samples.
    static constexpr int Step = 20;

    /// Throws std::out_of_range for a curve of fewer than three points.
    explicit FixBezierCurve(const BezierCurve& curve);

    FPVector GetPoint(FP t) const;
    FPVector GetVelocity(FP t) const;
    FPVector GetDirection(FP t) const { return GetVelocity(t).Normalized(); }

    /// The samples, at equal steps of t.
    FPVector GetPoint(int index) const { return mSamples.at(index); }
    int GetCount() const { return Step + 1; }
    /// The sum of the chords.
    FP Length() const { return mLength; }
    void SetLength(FP length) { mLength = length; }
    /// The heading of the last chord, as Euler angles.
    FPVector GetEndDirDegree() const;

private:
    std::array<FPVector, 3> mControlPoints;
    FPVector mOrigin;
    std::array<FPVector, Step + 1> mSamples;
    FP mLength;
};

} // namespace brigade
