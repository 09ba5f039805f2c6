#pragma once

#include "physics/joints/AnchoredJoint.h"

namespace brigade::physics
{

/// Constrains relative translation and rotation with a limited force and torque.
class YieldingJoint : public AnchoredJoint
{
public:
    FPVector2 GetReactionForce(FP invDt) const override { return invDt * mImpulse; }
    FP GetReactionTorque(FP invDt) const override { return invDt * mAngularImpulse; }

    void InitVelocityConstraints(const SolverData& data) override;
    void SolveVelocityConstraints(const SolverData& data) override;
    bool SolvePositionConstraints(const SolverData& /*data*/) override { return true; }

protected:
    /// The correction factor is the fraction of the position error that one step corrects.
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

    // Accumulated impulses, for warm starting.
    FPVector2 mImpulse;
    FP mAngularImpulse;

    // Valid during one step.
    RowPair mLinear;
    Matrix2x2 mMass;
    FPVector2 mBias;
    Row mAngular;
    FP mAngularMass;
    FP mAngularBias;
};

} // namespace brigade::physics
