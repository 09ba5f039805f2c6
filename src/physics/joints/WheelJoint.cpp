/*
 * Guides body B along an axis fixed in body A, with a spring along the axis, a rigid row across it
 * and a motor on the relative spin. Setup prepares these parts and applies the stored impulses;
 * each iteration then updates spring, motor and guide in turn.
 */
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
    return invDt * (mImpulse * mAcross.linearB + mSpringImpulse * mAlong.linearB);
}

FPVector2 WheelJoint::PerpendicularAxis(const Pose& pose) const
{
    return ClockwiseNormal(Rotation(pose.angleA).Rotate(mLocalAxisA));
}

void WheelJoint::InitVelocityConstraints(const SolverData& data)
{
    const Pose pose = GetPose(data);
    const FPVector2 across = PerpendicularAxis(pose);
    // Undoes the clockwise turn of PerpendicularAxis: across (1, 0) gives along (0, 1).
    const FPVector2 along(-across.Y, across.X);
    mAcross = pose.LinearRow(across);
    mAcrossMass = mAcross.EffectiveMass();
    mAlong = pose.LinearRow(along);
    mAlongMass = mAlong.EffectiveMass();
    mSpring = JointSpring(mFrequencyHz, mDampingRatio, data.Step.Dt);
    mBias = mSpring.biasRate * (along * pose.Separation());

    StartMotor(data, pose.AngularRow());
    mImpulse *= WarmStartFactor(data);
    mSpringImpulse *= WarmStartFactor(data);
    mAcross.ApplyImpulse(data, mImpulse);
    mAlong.ApplyImpulse(data, mSpringImpulse);
}

void WheelJoint::SolveVelocityConstraints(const SolverData& data)
{
    // At frequency 0 with some damping ratio, massScale is 0, so Soften returns minus the
    // accumulated impulse and the spring's total drops to 0.
    const FP spring = mSpring.Soften(-(mAlongMass * (mAlong.RelativeVelocity(data) + mBias)), mSpringImpulse);
    mAlong.SetAccumulatedImpulse(data, mSpringImpulse, mSpringImpulse + spring);
    RunMotor(data);
    // The guide comes last because the row solved last is met best, and it is the rigid one.
    mAcross.SetAccumulatedImpulse(data, mImpulse, mImpulse - mAcrossMass * mAcross.RelativeVelocity(data));
}

bool WheelJoint::SolvePositionConstraints(const SolverData& data)
{
    const Pose pose = GetPose(data);
    const FPVector2 across = PerpendicularAxis(pose);
    const Row row = pose.LinearRow(across);
    // Only sideways drift counts as an error; travel along the axis belongs to the spring.
    const FP error = across * pose.Separation();
    row.Correct(data, error);
    return FP::Abs(error) <= PhysicsSettings::LinearSlop;
}

} // namespace brigade::physics
