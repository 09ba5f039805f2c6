#pragma once

#include "physics/joints/AxisJoint.h"

namespace brigade::physics
{

struct GearJointDef : JointDef
{
    GearJointDef() : JointDef(JointType::GearJoint) {}

    // A revolute or prismatic joint each. Their bodies B become those of the gear, whatever BodyA and BodyB say.
    Joint* Joint1 = nullptr;
    Joint* Joint2 = nullptr;
    FP Ratio = 1;
};

/// Couples two joints: the first coordinate plus Ratio times the second is constant. It does nothing once either joint
/// is destroyed.
class GearJoint final : public AnchoredJoint
{
public:
    /// Throws std::invalid_argument when the definition names no two joints that fit.
    explicit GearJoint(const GearJointDef& def);

    FPVector2 GetReactionForce(FP invDt) const override { return invDt * mRatio * mImpulse * mRow2.linearB; }
    FP GetReactionTorque(FP invDt) const override { return invDt * mRatio * mImpulse * mRow2.Torque(mArmB); }

    void InitVelocityConstraints(const SolverData& data) override;
    void SolveVelocityConstraints(const SolverData& data) override;
    bool SolvePositionConstraints(const SolverData& data) override;

private:
    GearJoint(const GearJointDef& def, AxisJoint& joint1, AxisJoint& joint2);

    /// The effective mass of the combined row.
    FP EffectiveMass(const Row& row1, const Row& row2) const;

    std::shared_ptr<AxisJoint> mJoint1, mJoint2;
    FP mRatio;
    FP mValue;   ///< the constant
    FP mImpulse; ///< accumulated, for warm starting

    // Valid during one step.
    bool mIsCoupled = false; ///< whether both joints take part in it
    Row mRow1, mRow2;
    FP mMass;
    FPVector2 mArmB;
};

} // namespace brigade::physics
