/*
 * Keeps the weighted sum of two rope lengths constant. Velocity and position solving share one row
 * builder, which measures the ropes from the current pose; the velocity row is kept for the step,
 * while each position pass builds a fresh one.
 */
#include "physics/joints/PulleyJoint.h"

#include "physics/common/MathExtensions.h"

namespace brigade::physics
{

void PulleyJointDef::Initialize(Body& bodyA, Body& bodyB, FPVector2 groundAnchorA, FPVector2 groundAnchorB,
                                FPVector2 anchorA, FPVector2 anchorB, FP ratio)
{
    Join(bodyA, bodyB, anchorA, anchorB);
    GroundAnchorA = groundAnchorA;
    GroundAnchorB = groundAnchorB;
    LengthA = Length(anchorA - groundAnchorA);
    LengthB = Length(anchorB - groundAnchorB);
    Ratio = ratio;
}

// The constant comes from the definition, not from the bodies: lengths 3 and 4 with a ratio of 2
// give 3 + 2 * 4 = 11.
PulleyJoint::PulleyJoint(const PulleyJointDef& def)
    : AnchoredJoint(def), mGroundAnchorA(def.GroundAnchorA), mGroundAnchorB(def.GroundAnchorB), mRatio(def.Ratio),
      mLength(def.LengthA + def.Ratio * def.LengthB)
{
}

void PulleyJoint::ShiftOrigin(FPVector2 newOrigin)
{
    mGroundAnchorA -= newOrigin;
    mGroundAnchorB -= newOrigin;
}

PulleyJoint::Row PulleyJoint::RopeRow(const Pose& pose, FP& length) const
{
    FPVector2 ropeA = pose.pointA - mGroundAnchorA;
    FPVector2 ropeB = pose.pointB - mGroundAnchorB;
    const FP lengthA = NormalizeEx(ropeA);
    const FP lengthB = NormalizeEx(ropeB);
    length = lengthA + mRatio * lengthB;
    // Scaled only after the length is taken, since the row must be the rate of change of lengthA +
    // mRatio * lengthB. With a ratio of 2, body A sinks by 2 when body B rises by 1.
    ropeB *= mRatio;
    return {pose.bodyA, pose.bodyB, ropeA, ropeB, pose.armA.Cross(ropeA), pose.armB.Cross(ropeB)};
}

void PulleyJoint::InitVelocityConstraints(const SolverData& data)
{
    FP length;
    mRow = RopeRow(GetPose(data), length);
    mMass = mRow.EffectiveMass();
    mImpulse *= WarmStartFactor(data);
    mRow.ApplyImpulse(data, mImpulse);
}

void PulleyJoint::SolveVelocityConstraints(const SolverData& data)
{
    mRow.SetAccumulatedImpulse(data, mImpulse, mImpulse - mMass * mRow.RelativeVelocity(data));
}

bool PulleyJoint::SolvePositionConstraints(const SolverData& data)
{
    FP length;
    const Row row = RopeRow(GetPose(data), length);
    const FP error = length - mLength;
    row.Correct(data, error);
    return FP::Abs(error) <= PhysicsSettings::LinearSlop;
}

} // namespace brigade::physics
