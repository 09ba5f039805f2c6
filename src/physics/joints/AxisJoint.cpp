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

LimitState AxisJoint::GetLimitState() const
{
    if (!mLimits.IsEnabled || mLimitImpulse == 0)
        return LimitState::InactiveLimit;
    if (mLimits.Lower == mLimits.Upper)
        return LimitState::EqualLimits;
    return mLimitImpulse > 0 ? LimitState::AtLowerLimit : LimitState::AtUpperLimit;
}

FPVector2 AxisJoint::GetReactionForce(FP invDt) const
{
    const FP driven = GetMotorEffort(invDt) + invDt * mLimitImpulse;
    return driven * mDriven.LinearB + invDt * (mImpulse.X * mHeld.First.LinearB + mImpulse.Y * mHeld.Second.LinearB);
}

FP AxisJoint::GetReactionTorque(FP invDt) const
{
    const FP driven = GetMotorEffort(invDt) + invDt * mLimitImpulse;
    return driven * mDriven.Torque(mArmB) +
           invDt * (mImpulse.X * mHeld.First.Torque(mArmB) + mImpulse.Y * mHeld.Second.Torque(mArmB));
}

void AxisJoint::InitVelocityConstraints(const SolverData& data)
{
    const Axis axis = ReadAxis(data);
    StartMotor(data, axis.Free.Beside(axis.Held));
    mSlowest = FPMath::Min(JointLimits::SpeedTo(mLimits.Lower, axis.Value, data.Step.InvDt), 0);
    mFastest = FPMath::Max(JointLimits::SpeedTo(mLimits.Upper, axis.Value, data.Step.InvDt), 0);
    mHeld = axis.Held;
    mMass = mHeld.Response().GetInverse();
    mArmB = GetPose(data).ArmB;

    mLimitImpulse *= mLimits.IsEnabled ? WarmStart(data) : FP::Zero;
    mImpulse *= WarmStart(data);
    mDriven.Push(data, mLimitImpulse);
    mHeld.Push(data, mImpulse);
}

void AxisJoint::SolveVelocityConstraints(const SolverData& data)
{
    RunMotor(data);
    if (mLimits.IsEnabled)
    {
        // Nothing, unless the speed leads past an end.
        const FP speed = mDriven.Speed(data);
        const FP toSlowest = mLimitImpulse + mDrivenMass * (mSlowest - speed);
        const FP toFastest = mLimitImpulse + mDrivenMass * (mFastest - speed);
        mDriven.PushTo(data, mLimitImpulse, FPMath::Clamp(0, toSlowest, toFastest));
    }
    mHeld.PushTo(data, mImpulse, mImpulse - mMass * mHeld.Speed(data));
}

bool AxisJoint::SolvePositionConstraints(const SolverData& data)
{
    Axis axis = ReadAxis(data);
    const FP excess = mLimits.IsEnabled ? mLimits.Excess(axis.Value) : FP::Zero;
    axis.Free.Correct(data, excess);
    // The bodies stand elsewhere now.
    axis = ReadAxis(data);
    axis.Held.Correct(data, axis.Error);
    return FP::Abs(excess) <= axis.Free.Slop() && FP::Abs(axis.Error.X) <= axis.Held.First.Slop() &&
           FP::Abs(axis.Error.Y) <= axis.Held.Second.Slop();
}

} // namespace brigade::physics
