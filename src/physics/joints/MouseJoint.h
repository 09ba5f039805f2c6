#pragma once

#include "physics/joints/AnchoredJoint.h"
#include "physics/joints/JointSpring.h"

namespace brigade::physics
{

struct MouseJointDef : JointDef
{
    MouseJointDef() : JointDef(JointType::MouseJoint) {}

    FPVector2 Target; ///< in the world; body B is held where it covers the target at first
    FP MaxForce;
    FP FrequencyHz = 5;
    FP DampingRatio = FP::EN1 * 7;
};

/// Pulls a point of body B softly towards a place. Body A, which the joint never moves, may be any.
class MouseJoint final : public AnchoredJoint
{
public:
    explicit MouseJoint(const MouseJointDef& def);

    void SetTarget(FPVector2 target);
    FPVector2 GetTarget() const { return mTarget; }
    FPVector2 GetAnchorA() const override { return mTarget; }
    FPVector2 GetReactionForce(FP invDt) const override { return invDt * mImpulse; }
    FP GetReactionTorque(FP /*invDt*/) const override { return 0; }
    void ShiftOrigin(FPVector2 newOrigin) override { mTarget -= newOrigin; }

    void InitVelocityConstraints(const SolverData& data) override;
    void SolveVelocityConstraints(const SolverData& data) override;
    bool SolvePositionConstraints(const SolverData& /*data*/) override { return true; }

private:
    FPVector2 mTarget;
    FP mMaxForce;
    FP mFrequencyHz;
    FP mDampingRatio;
    FPVector2 mImpulse; ///< accumulated, for warm starting

    // Valid during one step.
    RowPair mRows;
    Matrix2x2 mMass;
    JointSpring mSpring;
    FPVector2 mBias;
};

} // namespace brigade::physics
