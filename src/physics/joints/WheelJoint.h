#pragma once

#include "physics/joints/DrivenJoint.h"
#include "physics/joints/JointSpring.h"

namespace brigade::physics
{

struct WheelJointDef : AnchoredJointDef
{
    WheelJointDef() : AnchoredJointDef(JointType::WheelJoint) {}

    /// Joins the bodies as they stand now, at a point and with an axis of the world.
    void Initialize(Body& bodyA, Body& bodyB, FPVector2 anchor, FPVector2 axis);

    FPVector2 LocalAxisA{1, 0}; ///< along which the spring gives way, in the frame of body A
    FP FrequencyHz = 2;         ///< of the spring; 0 for none
    FP DampingRatio = FP::EN1 * 7;
    bool EnableMotor = false; ///< turns body B
    FP MotorSpeed, MaxMotorTorque;
};

/// Keeps a wheel, body B, on a suspension axis of body A.
class WheelJoint final : public DrivenJoint
{
public:
    explicit WheelJoint(const WheelJointDef& def);

    FPVector2 GetReactionForce(FP invDt) const override;
    FP GetReactionTorque(FP invDt) const override { return MotorEffort(invDt); }

    void InitVelocityConstraints(const SolverData& data) override;
    void SolveVelocityConstraints(const SolverData& data) override;
    bool SolvePositionConstraints(const SolverData& data) override;

private:
    /// The normal of the suspension axis, in the world.
    FPVector2 PerpendicularAxis(const Pose& pose) const;

    FPVector2 mLocalAxisA;
    FP mFrequencyHz;
    FP mDampingRatio;

    // Accumulated impulses, for warm starting.
    FP mImpulse, mSpringImpulse;

    // Valid during one step.
    Row mAcross, mAlong;
    FP mAcrossMass, mAlongMass;
    JointSpring mSpring;
    FP mBias;
};

} // namespace brigade::physics
