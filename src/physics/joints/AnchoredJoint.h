#pragma once

#include "physics/common/Matrix2x2.h"
#include "physics/common/PhysicsSettings.h"
#include "physics/dynamics/Joint.h"

namespace brigade::physics
{

struct AnchoredJointDef : JointDef
{
    FPVector2 LocalAnchorA, LocalAnchorB; ///< where the joint holds each body, in the body's own frame

protected:
    using JointDef::JointDef;

    /// Joins the bodies at points of the world.
    void Join(Body& bodyA, Body& bodyB, FPVector2 anchorA, FPVector2 anchorB);
};

/// A joint with an anchor on each body. All but the weld joint are built of constraint rows, which are solved
/// sequentially.
class AnchoredJoint : public Joint
{
public:
    FPVector2 GetAnchorA() const override;
    FPVector2 GetAnchorB() const override;
    FPVector2 GetLocalAnchorA() const { return mLocalAnchorA; }
    FPVector2 GetLocalAnchorB() const { return mLocalAnchorB; }

protected:
    explicit AnchoredJoint(const AnchoredJointDef& def) : AnchoredJoint(def, def.LocalAnchorA, def.LocalAnchorB) {}
    AnchoredJoint(const JointDef& def, FPVector2 localAnchorA, FPVector2 localAnchorB)
        : Joint(def), mLocalAnchorA(localAnchorA), mLocalAnchorB(localAnchorB)
    {
    }

    void SetLocalAnchorA(FPVector2 anchor) { mLocalAnchorA = anchor; }
    void WakeBodies();

    struct RowPair;

    /// One constraint row (its Jacobian J).
    struct Row
    {
        SolverBody bodyA, bodyB;
        FPVector2 linearA, linearB;
        FP angularA, angularB;
        bool isAngular = false; ///< measured in radians

        /// J * M^-1 * other.J^T: the velocity along this row from a unit impulse along another.
        FP InverseMass(const Row& other) const;
        /// The reciprocal of its own InverseMass; 0 when nothing can move.
        FP EffectiveMass() const;
        FP RelativeVelocity(const SolverData& data) const;
        void ApplyImpulse(const SolverData& data, FP impulse) const;
        /// Applies the difference to a new accumulated impulse.
        void SetAccumulatedImpulse(const SolverData& data, FP& impulse, FP target) const;
        /// Applies a pseudo-impulse to the positions.
        void ApplyPositionImpulse(const SolverData& data, FP impulse) const;
        /// This row with two locked rows projected out, so that its impulses do not disturb them.
        Row ProjectedOut(const RowPair& locked) const;

        /// The torque of a unit impulse on body B about its anchor.
        FP Torque(FPVector2 armB) const { return angularB - armB.Cross(linearB); }
        FP Slop() const { return isAngular ? PhysicsSettings::AngularSlop : PhysicsSettings::LinearSlop; }
        /// The error, clamped to the largest correction of one iteration.
        FP ClampCorrection(FP error) const;
        /// Corrects a position error.
        void Correct(const SolverData& data, FP error) const
        {
            ApplyPositionImpulse(data, -(EffectiveMass() * ClampCorrection(error)));
        }
    };

    /// Two coupled rows, solved as a 2x2 block.
    struct RowPair
    {
        Row first, second;

        Matrix2x2 InverseMass() const;
        FPVector2 RelativeVelocity(const SolverData& data) const
        {
            return {first.RelativeVelocity(data), second.RelativeVelocity(data)};
        }
        void ApplyImpulse(const SolverData& data, FPVector2 impulse) const;
        void SetAccumulatedImpulse(const SolverData& data, FPVector2& impulse, FPVector2 target) const;
        void Correct(const SolverData& data, FPVector2 error) const;
    };

    /// The relative placement of the two bodies, from which rows are built.
    struct Pose
    {
        SolverBody bodyA, bodyB;
        FPVector2 armA, armB;     ///< from each centre of mass to the anchor
        FPVector2 pointA, pointB; ///< the anchors, in the world
        FP angleA;                ///< of body A
        FP relativeAngle;         ///< the angle of body B less that of body A

        FPVector2 Separation() const { return pointB - pointA; }
        /// The row of anchor B's translation along an axis that rotates with body A.
        Row LinearRow(FPVector2 direction) const;
        /// The row of the anchors' distance, which it also returns. It is zero for coincident anchors.
        Row DistanceRow(FP& distance) const;
        Row AngularRow() const { return {bodyA, bodyB, {}, {}, -1, 1, true}; }
        /// The two rows of a point-to-point constraint.
        RowPair PointRows() const { return {LinearRow(FPVector2::UnitX), LinearRow(FPVector2::UnitY)}; }
    };
    /// While an island is solved.
    Pose GetPose(const SolverData& data) const;
    /// Between steps.
    Pose GetPose() const;

    /// The factor on the previous step's impulses; 0 without warm starting.
    static FP WarmStartFactor(const SolverData& data) { return data.Step.WarmStarting ? data.Step.DtRatio : FP::Zero; }
    /// Clamps a vector's length without overflow.
    static FPVector2 ClampLength(FPVector2 vector, FP length);

private:
    Pose GetPose(const Position& a, const Position& b) const;

    FPVector2 mLocalAnchorA, mLocalAnchorB;
};

} // namespace brigade::physics
