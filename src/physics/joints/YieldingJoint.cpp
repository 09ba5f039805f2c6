#include "physics/joints/YieldingJoint.h"

namespace brigade::physics
{

void YieldingJoint::InitVelocityConstraints(const SolverData& data)
{
    const Pose pose = GetPose(data);
    const FP correction = mCorrectionFactor * data.Step.InvDt;
    mWays = pose.Anywhere();
    mMass = mWays.Response().GetInverse();
    mBias = correction * pose.Gap();
    mTurn = pose.Turning();
    mTurnMass = mTurn.Mass();
    mTurnBias = correction * (pose.Turn - mAngle);

    mImpulse *= WarmStart(data);
    mTurnImpulse *= WarmStart(data);
    mWays.Push(data, mImpulse);
    mTurn.Push(data, mTurnImpulse);
}

void YieldingJoint::SolveVelocityConstraints(const SolverData& data)
{
    const FP strongestTurn = data.Step.Dt * mMaxTorque;
    const FP turn = mTurnImpulse - mTurnMass * (mTurn.Speed(data) + mTurnBias);
    mTurn.PushTo(data, mTurnImpulse, FPMath::Clamp(turn, -strongestTurn, strongestTurn));

    const FPVector2 impulse = mImpulse - mMass * (mWays.Speed(data) + mBias);
    mWays.PushTo(data, mImpulse, Shorten(impulse, data.Step.Dt * mMaxForce));
}

} // namespace brigade::physics
