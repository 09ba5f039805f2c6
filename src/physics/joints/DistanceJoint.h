#pragma once

#include "physics/joints/AnchoredJoint.h"
#include "physics/joints/JointSpring.h"

namespace brigade::physics
{

struct DistanceJointDef : AnchoredJointDef
{
    DistanceJointDef() : AnchoredJointDef(JointType::DistanceJoint) {}

    /// Keeps two points of the world as far apart as they are.
    void Initialize(Body& bodyA, Body& bodyB, FPVector2 anchorA, FPVector2 anchorB);

    FP Length = 1;
    FP FrequencyHz; ///< above 0, the distance is held as by a spring
    FP DampingRatio;
};

/// Keeps two points at a distance, like a rod.
class DistanceJoint final : public AnchoredJoint
{
public:
    explicit DistanceJoint(const DistanceJointDef& def)
        : AnchoredJoint(def), mLength(def.Length), mFrequencyHz(def.FrequencyHz), mDampingRatio(def.DampingRatio)
    {
    }

    FPVector2 GetReactionForce(FP invDt) const override { return invDt * mImpulse * mRow.linearB; }
    FP GetReactionTorque(FP /*invDt*/) const override { return 0; }

    void InitVelocityConstraints(const SolverData& data) override;
    void SolveVelocityConstraints(const SolverData& data) override;
    bool SolvePositionConstraints(const SolverData& data) override;

private:
    FP mLength;
    FP mFrequencyHz;
    FP mDampingRatio;
    FP mImpulse; ///< accumulated, for warm starting

    // Valid during one step.
    Row mRow;
    FP mMass;
    JointSpring mSpring;
    FP mBias;
};

} // namespace brigade::physics
