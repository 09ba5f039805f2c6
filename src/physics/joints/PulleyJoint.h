#pragma once

#include "physics/joints/AnchoredJoint.h"

namespace brigade::physics
{

struct PulleyJointDef : AnchoredJointDef
{
    PulleyJointDef() : AnchoredJointDef(JointType::PulleyJoint)
    {
        LocalAnchorA = {-1, 0};
        LocalAnchorB = {1, 0};
        CollideConnected = true;
    }

    /// Hangs two points of the world on two others, with the ropes as long as they are.
    void Initialize(Body& bodyA, Body& bodyB, FPVector2 groundAnchorA, FPVector2 groundAnchorB, FPVector2 anchorA,
                    FPVector2 anchorB, FP ratio);

    FPVector2 GroundAnchorA{-1, 1}, GroundAnchorB{1, 1}; ///< in the world
    FP LengthA, LengthB;
    FP Ratio = 1; ///< how much rope A gives for a unit of rope B
};

/// Hangs two bodies on one rope over two fixed points: LengthA + Ratio * LengthB stays the same. Nothing stops a body
/// that is drawn up to its fixed point; it needs something to run into before.
class PulleyJoint final : public AnchoredJoint
{
public:
    explicit PulleyJoint(const PulleyJointDef& def);

    FPVector2 GroundAnchorA() const { return mGroundAnchorA; }
    FPVector2 GroundAnchorB() const { return mGroundAnchorB; }
    FPVector2 GetReactionForce(FP invDt) const override { return invDt * mImpulse * mRow.linearB; }
    FP GetReactionTorque(FP /*invDt*/) const override { return 0; }
    void ShiftOrigin(FPVector2 newOrigin) override;

    void InitVelocityConstraints(const SolverData& data) override;
    void SolveVelocityConstraints(const SolverData& data) override;
    bool SolvePositionConstraints(const SolverData& data) override;

private:
    /// The row of the rope's total length, which it also returns.
    Row RopeRow(const Pose& pose, FP& length) const;

    FPVector2 mGroundAnchorA, mGroundAnchorB;
    FP mRatio;
    FP mLength;
    FP mImpulse; ///< accumulated, for warm starting

    // Valid during one step.
    Row mRow;
    FP mMass;
};

} // namespace brigade::physics
