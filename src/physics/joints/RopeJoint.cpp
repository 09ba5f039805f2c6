/*
 * Limits the distance between two anchors while leaving them free to come closer.
 */
#include "physics/joints/RopeJoint.h"

namespace brigade::physics
{

void RopeJoint::InitVelocityConstraints(const SolverData& data)
{
    FP distance;
    mRow = GetPose(data).DistanceRow(distance);
    mMass = mRow.EffectiveMass();
    // Slack may be used up within the step: length 5 at distance 4.5 with 60 steps a second allows
    // a speed of 30. Past the limit it is 0.
    mMaxSpeed = FPMath::Max(JointLimits::SpeedTo(mMaxLength, distance, data.Step.InvDt), 0);
    mImpulse *= WarmStartFactor(data);
    mRow.ApplyImpulse(data, mImpulse);
}

void RopeJoint::SolveVelocityConstraints(const SolverData& data)
{
    // A negative impulse pulls the points together; the cap at 0 keeps the rope from pushing.
    mRow.SetAccumulatedImpulse(data, mImpulse,
                               FPMath::Min(mImpulse + mMass * (mMaxSpeed - mRow.RelativeVelocity(data)), 0));
}

bool RopeJoint::SolvePositionConstraints(const SolverData& data)
{
    FP distance;
    const Row row = GetPose(data).DistanceRow(distance);
    const FP error = FPMath::Max(distance - mMaxLength, 0);
    row.Correct(data, error);
    return error <= row.Slop();
}

} // namespace brigade::physics
