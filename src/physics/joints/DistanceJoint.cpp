/*
 * Holds two anchors at a set distance with a single row along the line between them, either
 * rigidly or as a spring. The row, mass and bias are fixed at the start of a step, and the
 * velocity iterations then add to one accumulated impulse.
 */
#include "physics/joints/DistanceJoint.h"

#include "physics/common/MathExtensions.h"

namespace brigade::physics
{

void DistanceJointDef::Initialize(Body& bodyA, Body& bodyB, FPVector2 anchorA, FPVector2 anchorB)
{
    Join(bodyA, bodyB, anchorA, anchorB);
    Length = physics::Length(anchorB - anchorA);
}

void DistanceJoint::InitVelocityConstraints(const SolverData& data)
{
    FP distance;
    mRow = GetPose(data).DistanceRow(distance);
    mMass = mRow.EffectiveMass();
    mSpring = mFrequencyHz > 0 ? JointSpring(mFrequencyHz, mDampingRatio, data.Step.Dt) : JointSpring();
    mBias = mSpring.biasRate * (distance - mLength);
    mImpulse *= WarmStartFactor(data);
    mRow.ApplyImpulse(data, mImpulse);
}

void DistanceJoint::SolveVelocityConstraints(const SolverData& data)
{
    const FP impulse = mSpring.Soften(-(mMass * (mRow.RelativeVelocity(data) + mBias)), mImpulse);
    mRow.SetAccumulatedImpulse(data, mImpulse, mImpulse + impulse);
}

bool DistanceJoint::SolvePositionConstraints(const SolverData& data)
{
    // A spring may stretch, so forcing its length here would cancel its softness.
    if (mFrequencyHz > 0)
        return true;
    FP distance;
    const Row row = GetPose(data).DistanceRow(distance);
    const FP error = distance - mLength;
    row.Correct(data, error);
    return FP::Abs(error) <= row.Slop();
}

} // namespace brigade::physics
