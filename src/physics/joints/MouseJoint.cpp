#include "physics/joints/MouseJoint.h"

#include "physics/dynamics/Body.h"

namespace brigade::physics
{

MouseJoint::MouseJoint(const MouseJointDef& def)
    : AnchoredJoint(def, {}, def.BodyB->GetLocalPoint(def.Target)), mTarget(def.Target), mMaxForce(def.MaxForce),
      mFrequencyHz(def.FrequencyHz), mDampingRatio(def.DampingRatio)
{
}

void MouseJoint::SetTarget(FPVector2 target)
{
    mTarget = target;
    WakeBodies();
}

void MouseJoint::InitVelocityConstraints(const SolverData& data)
{
    const Pose pose = GetPose(data);
    const auto pull = [&pose](FPVector2 direction)
    { return Row{pose.A, pose.B, {}, direction, 0, pose.ArmB.Cross(direction)}; };
    mPulls = {pull(FPVector2::UnitX), pull(FPVector2::UnitY)};
    mMass = mPulls.Response().GetInverse();
    mSpring = JointSpring(mFrequencyHz, mDampingRatio, data.Step.Dt);
    mBias = mSpring.Pull * (pose.PointB - mTarget);
    mImpulse *= WarmStart(data);
    mPulls.Push(data, mImpulse);
}

void MouseJoint::SolveVelocityConstraints(const SolverData& data)
{
    const FPVector2 impulse = mSpring.Soften(-(mMass * (mPulls.Speed(data) + mBias)), mImpulse);
    mPulls.PushTo(data, mImpulse, Shorten(mImpulse + impulse, data.Step.Dt * mMaxForce));
}

} // namespace brigade::physics
