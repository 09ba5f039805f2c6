/*
 * Solves a joint with one free row, which a motor and limits act on, and two locked rows held as a
 * block. GetAxis supplies the rows. InitVelocityConstraints must come first in a step, since it
 * stores the rows, masses and speed range that the velocity iterations reuse; the position
 * iterations build fresh rows each time.
 */
#include "physics/joints/AxisJoint.h"

#include "physics/dynamics/Body.h"

namespace brigade::physics
{

void AxisJointDef::Fit(Body& bodyA, Body& bodyB, FPVector2 anchor)
{
    Join(bodyA, bodyB, anchor, anchor);
    ReferenceAngle = bodyB.GetAngle() - bodyA.GetAngle();
}

void AxisJoint::SetLimits(const JointLimits& limits)
{
    mLimits = limits;
    WakeBodies();
}

// The state follows from the limit's accumulated impulse, so a joint that rests at a limit without
// pressing on it counts as inactive.
LimitState AxisJoint::GetLimitState() const
{
    if (!mLimits.isEnabled || mLimitImpulse == 0)
        return LimitState::InactiveLimit;
    if (mLimits.lower == mLimits.upper)
        return LimitState::EqualLimits;
    return mLimitImpulse > 0 ? LimitState::AtLowerLimit : LimitState::AtUpperLimit;
}

FPVector2 AxisJoint::GetReactionForce(FP invDt) const
{
    const FP driven = MotorEffort(invDt) + invDt * mLimitImpulse;
    return driven * mDriven.linearB +
           invDt * (mImpulse.X * mLocked.first.linearB + mImpulse.Y * mLocked.second.linearB);
}

FP AxisJoint::GetReactionTorque(FP invDt) const
{
    const FP driven = MotorEffort(invDt) + invDt * mLimitImpulse;
    return driven * mDriven.Torque(mArmB) +
           invDt * (mImpulse.X * mLocked.first.Torque(mArmB) + mImpulse.Y * mLocked.second.Torque(mArmB));
}

void AxisJoint::InitVelocityConstraints(const SolverData& data)
{
    const Axis axis = ReadAxis(data);
    StartMotor(data, axis.free.ProjectedOut(axis.locked));
    // The range includes 0, so a coordinate already past a limit is not driven back by velocity;
    // SolvePositionConstraints does that.
    mMinSpeed = FPMath::Min(JointLimits::SpeedTo(mLimits.lower, axis.coordinate, data.Step.InvDt), 0);
    mMaxSpeed = FPMath::Max(JointLimits::SpeedTo(mLimits.upper, axis.coordinate, data.Step.InvDt), 0);
    mLocked = axis.locked;
    mMass = mLocked.InverseMass().Inverse();
    mArmB = GetPose(data).armB;

    // A disabled limit forgets its impulse and starts from 0 when it is enabled again.
    mLimitImpulse *= mLimits.isEnabled ? WarmStartFactor(data) : FP::Zero;
    mImpulse *= WarmStartFactor(data);
    mDriven.ApplyImpulse(data, mLimitImpulse);
    mLocked.ApplyImpulse(data, mImpulse);
}

void AxisJoint::SolveVelocityConstraints(const SolverData& data)
{
    RunMotor(data);
    if (mLimits.isEnabled)
    {
        // No impulse, unless the speed would pass a limit.
        const FP speed = mDriven.RelativeVelocity(data);
        // These are the totals that would bring the speed exactly to each end of the range. With
        // mass 1, no impulse so far, speed 5 and a range of -2 to 3, they are -7 and -2; clamping
        // 0 between them gives -2, which leaves speed 3.
        const FP toMinSpeed = mLimitImpulse + mDrivenMass * (mMinSpeed - speed);
        const FP toMaxSpeed = mLimitImpulse + mDrivenMass * (mMaxSpeed - speed);
        mDriven.SetAccumulatedImpulse(data, mLimitImpulse, FPMath::Clamp(0, toMinSpeed, toMaxSpeed));
    }
    // The locked rows come last, so their velocity error is removed after the motor and limit have
    // acted.
    mLocked.SetAccumulatedImpulse(data, mImpulse, mImpulse - mMass * mLocked.RelativeVelocity(data));
}

bool AxisJoint::SolvePositionConstraints(const SolverData& data)
{
    Axis axis = ReadAxis(data);
    const FP excess = mLimits.isEnabled ? mLimits.Excess(axis.coordinate) : FP::Zero;
    axis.free.Correct(data, excess);
    // The bodies have moved.
    axis = ReadAxis(data);
    axis.locked.Correct(data, axis.error);
    // The errors compared here were measured before their own corrections.
    return FP::Abs(excess) <= axis.free.Slop() && FP::Abs(axis.error.X) <= axis.locked.first.Slop() &&
           FP::Abs(axis.error.Y) <= axis.locked.second.Slop();
}

} // namespace brigade::physics
