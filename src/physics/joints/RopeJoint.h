#pragma once

#include "physics/joints/AnchoredJoint.h"
#include "physics/joints/JointLimits.h"

namespace brigade::physics
{

struct RopeJointDef : AnchoredJointDef
{
    RopeJointDef() : AnchoredJointDef(JointType::RopeJoint)
    {
        LocalAnchorA = {-1, 0};
        LocalAnchorB = {1, 0};
    }

    FP MaxLength;
};

/// Lets two points be at most so far apart.
class RopeJoint final : public AnchoredJoint
{
public:
    explicit RopeJoint(const RopeJointDef& def) : AnchoredJoint(def), mMaxLength(def.MaxLength) {}

    LimitState GetLimitState() const { return mImpulse < 0 ? LimitState::AtUpperLimit : LimitState::InactiveLimit; }
    FPVector2 GetReactionForce(FP invDt) const override { return invDt * mImpulse * mRow.linearB; }
    FP GetReactionTorque(FP /*invDt*/) const override { return 0; }

    void InitVelocityConstraints(const SolverData& data) override;
    void SolveVelocityConstraints(const SolverData& data) override;
    bool SolvePositionConstraints(const SolverData& data) override;

private:
    FP mMaxLength;
    FP mImpulse; ///< accumulated, for warm starting

    // Valid during one step.
    Row mRow;
    FP mMass;
    FP mMaxSpeed; ///< the largest separating speed
};

} // namespace brigade::physics
