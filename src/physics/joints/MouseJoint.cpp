/*
 * Holds a point of body B to a target with a damped spring of limited force. Each step builds two
 * rows, for x and y, with their spring and bias; the solver iterations then adjust one accumulated
 * impulse.
 */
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
    // Body A gets no linear or angular part, so an impulse acts on body B alone.
    const auto pull = [&pose](FPVector2 direction)
    { return Row{pose.bodyA, pose.bodyB, {}, direction, 0, pose.armB.Cross(direction)}; };
    mRows = {pull(FPVector2::UnitX), pull(FPVector2::UnitY)};
    mMass = mRows.InverseMass().Inverse();
    mSpring = JointSpring(mFrequencyHz, mDampingRatio, data.Step.Dt);
    mBias = mSpring.biasRate * (pose.pointB - mTarget);
    mImpulse *= WarmStartFactor(data);
    mRows.ApplyImpulse(data, mImpulse);
}

void MouseJoint::SolveVelocityConstraints(const SolverData& data)
{
    const FPVector2 impulse = mSpring.Soften(-(mMass * (mRows.RelativeVelocity(data) + mBias)), mImpulse);
    // The limit holds for the total over the step, not for each iteration's share.
    mRows.SetAccumulatedImpulse(data, mImpulse, ClampLength(mImpulse + impulse, data.Step.Dt * mMaxForce));
}

} // namespace brigade::physics
