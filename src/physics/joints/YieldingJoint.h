#pragma once

#include "physics/joints/AnchoredJoint.h"

namespace brigade::physics
{

/// Holds two bodies against each other as well as a limited force and torque can.
class YieldingJoint : public AnchoredJoint
{
public:
    FPVector2 GetReactionForce(FP invDt) const override { return invDt * mImpulse; }
    FP GetReactionTorque(FP invDt) const override { return invDt * mTurnImpulse; }

    void InitVelocityConstraints(const SolverData& data) override;
    void SolveVelocityConstraints(const SolverData& data) override;
    bool SolvePositionConstraints(const SolverData& /*data*/) override { return true; }

protected:
    /// The correction factor is the part of the way back to where the bodies belong that each step goes.
    YieldingJoint(const JointDef& def, FPVector2 localAnchorA, FPVector2 localAnchorB, FP maxForce, FP maxTorque,
                  FP correctionFactor = 0, FP angle = 0)
        : AnchoredJoint(def, localAnchorA, localAnchorB), mMaxForce(maxForce), mMaxTorque(maxTorque),
          mCorrectionFactor(correctionFactor), mAngle(angle)
    {
    }

    void SetAngle(FP angle) { mAngle = angle; }

private:
    FP mMaxForce, mMaxTorque;
    FP mCorrectionFactor;
    FP mAngle; ///< of body B less that of body A, where the bodies belong

    // Kept for the next step.
    FPVector2 mImpulse;
    FP mTurnImpulse;

    // Valid during one step.
    RowPair mWays;
    Matrix2x2 mMass;
    FPVector2 mBias;
    Row mTurn;
    FP mTurnMass;
    FP mTurnBias;
};

} // namespace brigade::physics
