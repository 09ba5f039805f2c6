/*
 * Turns the placement of two bodies into constraint rows and solves those against the solver's
 * arrays. A Pose gives the arms and anchors, its rows are built from them, and each row then
 * measures a velocity or applies an impulse. Rows keep no velocities themselves: they read and
 * write the shared arrays, so each row solved sees what the rows before it changed.
 */
#include "physics/joints/AnchoredJoint.h"

#include "physics/common/MathExtensions.h"
#include "physics/dynamics/Body.h"

namespace brigade::physics
{

// The anchors are converted with the bodies' present transforms, so the bodies must already be in
// place.
void AnchoredJointDef::Join(Body& bodyA, Body& bodyB, FPVector2 anchorA, FPVector2 anchorB)
{
    BodyA = &bodyA;
    BodyB = &bodyB;
    LocalAnchorA = bodyA.GetLocalPoint(anchorA);
    LocalAnchorB = bodyB.GetLocalPoint(anchorB);
}

FPVector2 AnchoredJoint::GetAnchorA() const
{
    return BodyA().GetWorldPoint(mLocalAnchorA);
}

FPVector2 AnchoredJoint::GetAnchorB() const
{
    return BodyB().GetWorldPoint(mLocalAnchorB);
}

// A sleeping body is not simulated, so it would not respond to a changed motor or limit until
// something else woke it.
void AnchoredJoint::WakeBodies()
{
    BodyA().SetAwake(true);
    BodyB().SetAwake(true);
}

// Bodies are matched by solver index, and each against both ends of the other row, because a
// shared body may be A in one and B in the other. Without a common body the result is 0. For a row
// with itself, unit directions, no angular part and inverse masses 1 and 3 give 1 + 3 = 4.
FP AnchoredJoint::Row::InverseMass(const Row& other) const
{
    // Rows of two joints may have one body in common, or none.
    const auto through = [](const SolverBody& body, FPVector2 linear, FP angular, const Row& row)
    {
        FP inverseMass = 0;
        if (body.index == row.bodyA.index)
            inverseMass += body.invMass * (linear * row.linearA) + body.invInertia * angular * row.angularA;
        if (body.index == row.bodyB.index)
            inverseMass += body.invMass * (linear * row.linearB) + body.invInertia * angular * row.angularB;
        return inverseMass;
    };
    return through(bodyA, linearA, angularA, other) + through(bodyB, linearB, angularB, other);
}

FP AnchoredJoint::Row::EffectiveMass() const
{
    const FP inverseMass = InverseMass(*this);
    // An inverse mass of 4 gives 0.25. For two immovable bodies the 0 makes the impulses vanish
    // instead of dividing by zero.
    return inverseMass > 0 ? 1 / inverseMass : FP::Zero;
}

FP AnchoredJoint::Row::RelativeVelocity(const SolverData& data) const
{
    const Velocity& a = data.Velocities[bodyA.index];
    const Velocity& b = data.Velocities[bodyB.index];
    return linearA * a.V + angularA * a.W + linearB * b.V + angularB * b.W;
}

void AnchoredJoint::Row::ApplyImpulse(const SolverData& data, FP impulse) const
{
    Velocity& a = data.Velocities[bodyA.index];
    Velocity& b = data.Velocities[bodyB.index];
    a.V += bodyA.invMass * impulse * linearA;
    a.W += bodyA.invInertia * impulse * angularA;
    b.V += bodyB.invMass * impulse * linearB;
    b.W += bodyB.invInertia * impulse * angularB;
}

void AnchoredJoint::Row::SetAccumulatedImpulse(const SolverData& data, FP& impulse, FP target) const
{
    // The old total is already in the velocities, so only the change may be added: going from 5 to
    // a clamped 3 applies -2.
    ApplyImpulse(data, target - impulse);
    impulse = target;
}

// Moves centres and angles as ApplyImpulse changes velocities. The velocities stay as they are, so
// correcting a position error does not leave the bodies with extra speed.
void AnchoredJoint::Row::ApplyPositionImpulse(const SolverData& data, FP impulse) const
{
    Position& a = data.Positions[bodyA.index];
    Position& b = data.Positions[bodyB.index];
    a.Center += bodyA.invMass * impulse * linearA;
    a.Angle += bodyA.invInertia * impulse * angularA;
    b.Center += bodyB.invMass * impulse * linearB;
    b.Angle += bodyB.invInertia * impulse * angularB;
}

// A large error is thus removed over several iterations instead of in one jump. The sign is kept.
FP AnchoredJoint::Row::ClampCorrection(FP error) const
{
    const FP most = isAngular ? PhysicsSettings::MaxAngularCorrection : PhysicsSettings::MaxLinearCorrection;
    return FPMath::Clamp(error, -most, most);
}

// Solves for how much of each locked row is contained in this one and subtracts it, after which
// the inverse mass between the result and either locked row is 0. If this row has 2 and 0 in
// common with them and their block is diagonal with 4 and 1, half of the first row is taken away.
// Coefficients are subtracted side by side, so all three rows must have the same bodies A and B.
AnchoredJoint::Row AnchoredJoint::Row::ProjectedOut(const RowPair& locked) const
{
    const FPVector2 share = locked.InverseMass().Solve({InverseMass(locked.first), InverseMass(locked.second)});
    Row row = *this;
    row.linearA -= share.X * locked.first.linearA + share.Y * locked.second.linearA;
    row.linearB -= share.X * locked.first.linearB + share.Y * locked.second.linearB;
    row.angularA -= share.X * locked.first.angularA + share.Y * locked.second.angularA;
    row.angularB -= share.X * locked.first.angularB + share.Y * locked.second.angularB;
    return row;
}

Matrix2x2 AnchoredJoint::RowPair::InverseMass() const
{
    // A degenerate row, such as the angle of two bodies with fixed rotation, must not make the block singular.
    const auto own = [](const Row& row)
    {
        const FP inverseMass = row.InverseMass(row);
        // A row that moves nothing also has a mixed term of 0, so a 1 on the diagonal leaves the
        // other row's solution unchanged.
        return inverseMass == 0 ? FP::One : inverseMass;
    };
    const FP mixed = first.InverseMass(second);
    return {{own(first), mixed}, {mixed, own(second)}};
}

void AnchoredJoint::RowPair::ApplyImpulse(const SolverData& data, FPVector2 impulse) const
{
    first.ApplyImpulse(data, impulse.X);
    second.ApplyImpulse(data, impulse.Y);
}

void AnchoredJoint::RowPair::SetAccumulatedImpulse(const SolverData& data, FPVector2& impulse, FPVector2 target) const
{
    ApplyImpulse(data, target - impulse);
    impulse = target;
}

void AnchoredJoint::RowPair::Correct(const SolverData& data, FPVector2 error) const
{
    // Solving both errors as one block accounts for the effect that each row's correction has on
    // the other.
    const FPVector2 impulse = InverseMass().Solve({first.ClampCorrection(error.X), second.ClampCorrection(error.Y)});
    first.ApplyPositionImpulse(data, -impulse.X);
    second.ApplyPositionImpulse(data, -impulse.Y);
}

// The arm of body A is extended by the separation to reach anchor B. With armA (1, 0), separation
// (2, 0), armB (-1, 0) and direction (0, 1), the angular parts are -3 and -1.
AnchoredJoint::Row AnchoredJoint::Pose::LinearRow(FPVector2 direction) const
{
    // Both impulses act at anchor B: at two points they would form a couple.
    return {bodyA, bodyB, -direction, direction, -(armA + Separation()).Cross(direction), armB.Cross(direction)};
}

AnchoredJoint::Row AnchoredJoint::Pose::DistanceRow(FP& distance) const
{
    FPVector2 direction = Separation();
    distance = NormalizeEx(direction);
    // Coincident anchors have no direction. The zero row has an effective mass of 0, so it applies
    // no impulse.
    return LinearRow(distance == 0 ? FPVector2::Zero : direction);
}

AnchoredJoint::Pose AnchoredJoint::GetPose(const SolverData& data) const
{
    return GetPose(data.Positions[SolverBody(BodyA()).index], data.Positions[SolverBody(BodyB()).index]);
}

AnchoredJoint::Pose AnchoredJoint::GetPose() const
{
    return GetPose({BodyA().GetWorldCenter(), BodyA().GetAngle()}, {BodyB().GetWorldCenter(), BodyB().GetAngle()});
}

AnchoredJoint::Pose AnchoredJoint::GetPose(const Position& a, const Position& b) const
{
    // The relative angle is a plain difference and is not wrapped, so it keeps counting beyond a
    // full turn.
    Pose pose{SolverBody(BodyA()), SolverBody(BodyB()), {}, {}, {}, {}, a.Angle, b.Angle - a.Angle};
    pose.armA = pose.bodyA.Arm(mLocalAnchorA, a.Angle);
    pose.armB = pose.bodyB.Arm(mLocalAnchorB, b.Angle);
    pose.pointA = a.Center + pose.armA;
    pose.pointB = b.Center + pose.armB;
    return pose;
}

FPVector2 AnchoredJoint::ClampLength(FPVector2 vector, FP length)
{
    // The square of a large impulse would overflow.
    const FP larger = FPMath::Max(FP::Abs(vector.X), FP::Abs(vector.Y));
    if (larger == 0)
        return vector;
    // Dividing by the larger component keeps the squares at 1 or below. For (300, 400) and length
    // 100, the direction is (0.75, 1) and its size 1.25; 100 / 1.25 = 80 is less than 400, so the
    // result is (60, 80).
    const FPVector2 direction = vector / FPVector2(larger);
    const FP size = direction.Magnitude();
    return length / size < larger ? direction * (length / size) : vector;
}

} // namespace brigade::physics
