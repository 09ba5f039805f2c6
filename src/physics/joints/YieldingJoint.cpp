/*
 * Pulls two bodies towards a relative position and angle, but with limited force and torque, so
 * that a stronger load can move them away. Setup turns the errors into bias velocities, which the
 * iterations then work against.
 */
#include "physics/joints/YieldingJoint.h"

namespace brigade::physics
{

void YieldingJoint::InitVelocityConstraints(const SolverData& data)
{
    const Pose pose = GetPose(data);
    // A factor of 0.3 at 60 steps a second gives 18, so one step at the bias velocity closes 0.3
    // of the error.
    const FP correction = mCorrectionFactor * data.Step.InvDt;
    mLinear = pose.PointRows();
    mMass = mLinear.InverseMass().Inverse();
    mBias = correction * pose.Separation();
    mAngular = pose.AngularRow();
    mAngularMass = mAngular.EffectiveMass();
    mAngularBias = correction * (pose.relativeAngle - mAngle);

    mImpulse *= WarmStartFactor(data);
    mAngularImpulse *= WarmStartFactor(data);
    mLinear.ApplyImpulse(data, mImpulse);
    mAngular.ApplyImpulse(data, mAngularImpulse);
}

void YieldingJoint::SolveVelocityConstraints(const SolverData& data)
{
    const FP maxAngularImpulse = data.Step.Dt * mMaxTorque;
    const FP angular = mAngularImpulse - mAngularMass * (mAngular.RelativeVelocity(data) + mAngularBias);
    mAngular.SetAccumulatedImpulse(data, mAngularImpulse,
                                   FPMath::Clamp(angular, -maxAngularImpulse, maxAngularImpulse));

    const FPVector2 impulse = mImpulse - mMass * (mLinear.RelativeVelocity(data) + mBias);
    // Shortening the vector keeps its direction, so the force limit is the same whichever way the
    // load pulls.
    mLinear.SetAccumulatedImpulse(data, mImpulse, ClampLength(impulse, data.Step.Dt * mMaxForce));
}

} // namespace brigade::physics
