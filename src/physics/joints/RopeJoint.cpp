#include "physics/joints/RopeJoint.h"

namespace brigade::physics
{

void RopeJoint::InitVelocityConstraints(const SolverData& data)
{
    FP distance;
    mRow = GetPose(data).Apart(distance);
    mMass = mRow.Mass();
    mFastest = FPMath::Max(JointLimits::SpeedTo(mMaxLength, distance, data.Step.InvDt), 0);
    mImpulse *= WarmStart(data);
    mRow.Push(data, mImpulse);
}

void RopeJoint::SolveVelocityConstraints(const SolverData& data)
{
    mRow.PushTo(data, mImpulse, FPMath::Min(mImpulse + mMass * (mFastest - mRow.Speed(data)), 0));
}

bool RopeJoint::SolvePositionConstraints(const SolverData& data)
{
    FP distance;
    const Row row = GetPose(data).Apart(distance);
    const FP error = FPMath::Max(distance - mMaxLength, 0);
    row.Correct(data, error);
    return error <= row.Slop();
}

} // namespace brigade::physics
