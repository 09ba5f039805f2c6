#pragma once

#include "physics/common/Matrix3x3.h"
#include "physics/joints/AnchoredJoint.h"

namespace brigade::physics
{

struct WeldJointDef : AnchoredJointDef
{
    WeldJointDef() : AnchoredJointDef(JointType::WeldJoint) {}

    /// Joins the bodies as they stand now, at a point of the world.
    void Initialize(Body& bodyA, Body& bodyB, FPVector2 anchor);

    FP ReferenceAngle; ///< of body B less that of body A, in radians
    FP FrequencyHz;    ///< above 0, the bodies turn against each other like on a spring
    FP DampingRatio;
};

/// Makes two bodies move as one.
class WeldJoint final : public AnchoredJoint
{
public:
    explicit WeldJoint(const WeldJointDef& def);

    FPVector2 GetReactionForce(FP invDt) const override { return invDt * mImpulse.ToXY(); }
    FP GetReactionTorque(FP invDt) const override { return invDt * mImpulse.Z; }
    FP GetReferenceAngle() const { return mReferenceAngle; }
    FP GetFrequency() const { return mFrequencyHz; }
    void SetFrequency(FP frequencyHz) { mFrequencyHz = frequencyHz; }
    FP GetDampingRatio() const { return mDampingRatio; }
    void SetDampingRatio(FP dampingRatio) { mDampingRatio = dampingRatio; }

    void InitVelocityConstraints(const SolverData& data) override;
    void SolveVelocityConstraints(const SolverData& data) override;
    bool SolvePositionConstraints(const SolverData& data) override;

private:
    bool IsSoft() const { return mFrequencyHz > 0; }
    /// The inverse effective mass matrix K, for x, y and the angle.
    Matrix3x3 InverseMass(FPVector2 armA, FPVector2 armB) const;

    FP mReferenceAngle;
    FP mFrequencyHz;
    FP mDampingRatio;
    FPVector mImpulse; ///< x and y linear, z angular; accumulated, for warm starting

    // Valid during one step.
    SolverBody mA, mB;
    FPVector2 mArmA, mArmB;
    Matrix3x3 mMass;
    FP mBias, mGamma; ///< of the spring
};

} // namespace brigade::physics
