#pragma once

#include "physics/joints/DrivenJoint.h"
#include "physics/joints/JointLimits.h"

namespace brigade::physics
{

struct AxisJointDef : AnchoredJointDef
{
    FP ReferenceAngle; ///< body B's angle minus body A's at coordinate 0, in radians
    bool EnableLimit = false;
    bool EnableMotor = false;
    FP MotorSpeed;

protected:
    using AnchoredJointDef::AnchoredJointDef;

    /// Joins the bodies as they stand now, at a point of the world.
    void Fit(Body& bodyA, Body& bodyB, FPVector2 anchor);
};

/// A joint with one degree of freedom, which may have limits and a motor.
class AxisJoint : public DrivenJoint
{
public:
    /// The joint coordinate: an angle in radians, or a translation.
    FP Coordinate() const { return GetAxis(GetPose()).coordinate; }
    const JointLimits& Limits() const { return mLimits; }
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

    /// The free row with its coordinate, and the two locked rows with their errors.
    struct Axis
    {
        Row free;
        FP coordinate;
        RowPair locked;
        FPVector2 error;
    };
    virtual Axis GetAxis(const Pose& pose) const = 0;

    FP JointAngle(const Pose& pose) const { return pose.relativeAngle - mReferenceAngle; }

private:
    friend class GearJoint;

    /// While an island is solved.
    Axis ReadAxis(const SolverData& data) const { return GetAxis(GetPose(data)); }

    FP mReferenceAngle;
    JointLimits mLimits;

    // Accumulated impulses, for warm starting.
    FP mLimitImpulse;
    FPVector2 mImpulse;

    // Valid during one step.
    FP mMinSpeed, mMaxSpeed; ///< the speeds that stay within the limits
    RowPair mLocked;
    Matrix2x2 mMass;
    FPVector2 mArmB;
};

} // namespace brigade::physics
