#include "physics/joints/WheelJoint.h"

#include "physics/common/MathExtensions.h"
#include "physics/dynamics/Body.h"

namespace brigade::physics
{

void WheelJointDef::Initialize(Body& bodyA, Body& bodyB, FPVector2 anchor, FPVector2 axis)
{
    Join(bodyA, bodyB, anchor, anchor);
    LocalAxisA = bodyA.GetLocalVector(axis);
}

WheelJoint::WheelJoint(const WheelJointDef& def)
    : DrivenJoint(def, {def.EnableMotor, def.MotorSpeed, def.MaxMotorTorque}), mLocalAxisA(Direction(def.LocalAxisA)),
      mFrequencyHz(def.FrequencyHz), mDampingRatio(def.DampingRatio)
{
}

FPVector2 WheelJoint::GetReactionForce(FP invDt) const
{
    return invDt * (mImpulse * mAcross.LinearB + mSpringImpulse * mAlong.LinearB);
}

FPVector2 WheelJoint::GetAcross(const Pose& pose) const
{
    return ClockwiseNormal(Rotation(pose.AngleA).Turn(mLocalAxisA));
}

void WheelJoint::InitVelocityConstraints(const SolverData& data)
{
    const Pose pose = GetPose(data);
    const FPVector2 across = GetAcross(pose);
    const FPVector2 along(-across.Y, across.X);
    mAcross = pose.Along(across);
    mAcrossMass = mAcross.Mass();
    mAlong = pose.Along(along);
    mAlongMass = mAlong.Mass();
    mSpring = JointSpring(mFrequencyHz, mDampingRatio, data.Step.Dt);
    mBias = mSpring.Pull * (along * pose.Gap());

    StartMotor(data, pose.Turning());
    mImpulse *= WarmStart(data);
    mSpringImpulse *= WarmStart(data);
    mAcross.Push(data, mImpulse);
    mAlong.Push(data, mSpringImpulse);
}

void WheelJoint::SolveVelocityConstraints(const SolverData& data)
{
    const FP spring = mSpring.Soften(-(mAlongMass * (mAlong.Speed(data) + mBias)), mSpringImpulse);
    mAlong.PushTo(data, mSpringImpulse, mSpringImpulse + spring);
    RunMotor(data);
    mAcross.PushTo(data, mImpulse, mImpulse - mAcrossMass * mAcross.Speed(data));
}

bool WheelJoint::SolvePositionConstraints(const SolverData& data)
{
    const Pose pose = GetPose(data);
    const FPVector2 across = GetAcross(pose);
    const Row row = pose.Along(across);
    const FP error = across * pose.Gap();
    row.Correct(data, error);
    return FP::Abs(error) <= PhysicsSettings::LinearSlop;
}

} // namespace brigade::physics
