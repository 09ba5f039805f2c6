#pragma once

#include "physics/joints/DrivenJoint.h"
#include "physics/joints/JointLimits.h"

namespace brigade::physics
{

struct AxisJointDef : AnchoredJointDef
{
    FP ReferenceAngle; ///< of body B less that of body A where the bodies fit together, in radians
    bool EnableLimit = false;
    bool EnableMotor = false;
    FP MotorSpeed;

protected:
    using AnchoredJointDef::AnchoredJointDef;

    /// Joins the bodies as they stand now, at a point of the world.
    void Fit(Body& bodyA, Body& bodyB, FPVector2 anchor);
};

/// A joint that leaves its bodies one way to move against each other. The way can have ends, and a motor.
class AxisJoint : public DrivenJoint
{
public:
    /// How far the bodies have moved from where they fit together: an angle in radians, or a way.
    FP GetValue() const { return GetAxis(GetPose()).Value; }
    const JointLimits& GetLimits() const { return mLimits; }
    void SetLimits(const JointLimits& limits);
    LimitState GetLimitState() const;

    FPVector2 GetReactionForce(FP invDt) const override;
    FP GetReactionTorque(FP invDt) const override;

    void InitVelocityConstraints(const SolverData& data) override;
    void SolveVelocityConstraints(const SolverData& data) override;
    bool SolvePositionConstraints(const SolverData& data) override;

protected:
    AxisJoint(const AxisJointDef& def, FP lower, FP upper, FP maxEffort)
        : DrivenJoint(def, {def.EnableMotor, def.MotorSpeed, maxEffort}),
          mReferenceAngle(def.ReferenceAngle), mLimits{def.EnableLimit, lower, upper}
    {
    }

    /// What the joint leaves free and what it holds.
    struct Axis
    {
        Row Free;
        FP Value;
        RowPair Held;
        FPVector2 Error;
    };
    virtual Axis GetAxis(const Pose& pose) const = 0;

    FP GetTurn(const Pose& pose) const { return pose.Turn - mReferenceAngle; }

private:
    friend class GearJoint;

    /// While an island is solved.
    Axis ReadAxis(const SolverData& data) const { return GetAxis(GetPose(data)); }

    FP mReferenceAngle;
    JointLimits mLimits;

    // Kept for the next step.
    FP mLimitImpulse;
    FPVector2 mImpulse;

    // Valid during one step.
    FP mSlowest, mFastest; ///< the speeds that do not lead past an end
    RowPair mHeld;
    Matrix2x2 mMass;
    FPVector2 mArmB;
};

} // namespace brigade::physics
