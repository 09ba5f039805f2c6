/*
 * Copies a curve into fixed point once, with its samples and length; later changes to the curve
 * don't reach the copy.
 */
#include "authoring/FixBezierCurve.h"

#include "authoring/BezierCurve.h"

namespace brigade
{

FixBezierCurve::FixBezierCurve(const BezierCurve& curve) : mOrigin(curve.GetTransform().Position())
{
    for (size_t i = 0; i < mControlPoints.size(); ++i)
        mControlPoints[i] = FPVector(curve.points.at(i));
    // Needs the control points from the loop above. Sample 5 lies at t = 5/20, and the last one at
    // t = 1.
    for (int i = 0; i <= Step; ++i)
        mSamples[i] = GetPoint(FP::Ratio(i, Step));
    for (int i = 1; i <= Step; ++i)
        mLength += (mSamples[i] - mSamples[i - 1]).Magnitude();
}

FPVector FixBezierCurve::GetPoint(FP t) const
{
    return FPMath::GetPoint(mControlPoints[0], mControlPoints[1], mControlPoints[2], t) + mOrigin;
}

FPVector FixBezierCurve::GetVelocity(FP t) const
{
    // The origin is left out, as a shift doesn't change a velocity.
    return FPMath::GetFirstDerivative(mControlPoints[0], mControlPoints[1], mControlPoints[2], t);
}

FPVector FixBezierCurve::GetEndDirDegree() const
{
    // Only the angle about Y is set; the slope of the chord is dropped.
    return {0, FPMath::GetDegree((mSamples[Step] - mSamples[Step - 1]).Normalized()), 0};
}

} // namespace brigade
