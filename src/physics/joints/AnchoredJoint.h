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

/// A joint that holds a point of each body. All but the weld joint are made of rows, which are solved one by one.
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

    /// One way in which the bodies can move against each other. The shares of both bodies' velocities in it add up to
    /// one speed, and an impulse along it acts on both bodies by the same shares.
    struct Row
    {
        Side A, B;
        FPVector2 LinearA, LinearB;
        FP AngularA, AngularB;
        bool IsAngle = false; ///< measured in radians

        /// The speed along this row that a unit of impulse along another one gives.
        FP Response(const Row& other) const;
        /// The impulse that gives a unit of speed, 0 when nothing moves.
        FP Mass() const;
        FP Speed(const SolverData& data) const;
        void Push(const SolverData& data, FP impulse) const;
        /// Brings the impulse given so far to another value.
        void PushTo(const SolverData& data, FP& impulse, FP target) const;
        /// Moves the bodies as an impulse would in a unit of time.
        void Shift(const SolverData& data, FP impulse) const;
        /// This row, changed so that pushes along it do not move the bodies along the two held rows.
        Row Beside(const RowPair& held) const;

        /// What a unit of impulse turns body B about its anchor.
        FP Torque(FPVector2 armB) const { return AngularB - armB.Cross(LinearB); }
        FP Slop() const { return IsAngle ? PhysicsSettings::AngularSlop : PhysicsSettings::LinearSlop; }
        /// The part of an error that may be corrected at once.
        FP Limit(FP error) const;
        /// Takes back an error, or that part of it.
        void Correct(const SolverData& data, FP error) const { Shift(data, -(Mass() * Limit(error))); }
    };

    /// Two rows that are solved together, since each disturbs the other.
    struct RowPair
    {
        Row First, Second;

        Matrix2x2 Response() const;
        FPVector2 Speed(const SolverData& data) const { return {First.Speed(data), Second.Speed(data)}; }
        void Push(const SolverData& data, FPVector2 impulse) const;
        void PushTo(const SolverData& data, FPVector2& impulse, FPVector2 target) const;
        void Correct(const SolverData& data, FPVector2 error) const;
    };

    /// How the bodies stand to each other.
    struct Pose
    {
        Side A, B;
        FPVector2 ArmA, ArmB;     ///< from each centre of mass to the anchor
        FPVector2 PointA, PointB; ///< the anchors, in the world
        FP AngleA;                ///< of body A
        FP Turn;                  ///< the angle of body B less that of body A

        FPVector2 Gap() const { return PointB - PointA; }
        /// Moves anchor B in a direction that turns with body A.
        Row Along(FPVector2 direction) const;
        /// Moves the anchors apart, and tells their distance. Anchors at the same point stay: there is no direction.
        Row Apart(FP& distance) const;
        Row Turning() const { return {A, B, {}, {}, -1, 1, true}; }
        /// Moves the anchors in both directions.
        RowPair Anywhere() const { return {Along(FPVector2::UnitX), Along(FPVector2::UnitY)}; }
    };
    /// While an island is solved.
    Pose GetPose(const SolverData& data) const;
    /// Between steps.
    Pose GetPose() const;

    /// The part of the last step's impulses with which this one starts.
    static FP WarmStart(const SolverData& data) { return data.Step.WarmStarting ? data.Step.DtRatio : FP::Zero; }
    /// A vector of at most this length, whatever its size.
    static FPVector2 Shorten(FPVector2 vector, FP length);

private:
    Pose GetPose(const Position& a, const Position& b) const;

    FPVector2 mLocalAnchorA, mLocalAnchorB;
};

} // namespace brigade::physics
