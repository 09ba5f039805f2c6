#include "physics/joints/AnchoredJoint.h"

#include "physics/common/MathExtensions.h"
#include "physics/dynamics/Body.h"

namespace brigade::physics
{

void AnchoredJointDef::Join(Body& bodyA, Body& bodyB, FPVector2 anchorA, FPVector2 anchorB)
{
    BodyA = &bodyA;
    BodyB = &bodyB;
    LocalAnchorA = bodyA.GetLocalPoint(anchorA);
    LocalAnchorB = bodyB.GetLocalPoint(anchorB);
}

FPVector2 AnchoredJoint::GetAnchorA() const
{
    return GetBodyA().GetWorldPoint(mLocalAnchorA);
}

FPVector2 AnchoredJoint::GetAnchorB() const
{
    return GetBodyB().GetWorldPoint(mLocalAnchorB);
}

void AnchoredJoint::WakeBodies()
{
    GetBodyA().SetAwake(true);
    GetBodyB().SetAwake(true);
}

FP AnchoredJoint::Row::Response(const Row& other) const
{
    // Rows of two joints may have one body in common, or none.
    const auto through = [](const Side& body, FPVector2 linear, FP angular, const Row& row)
    {
        FP response = 0;
        if (body.Index == row.A.Index)
            response += body.InvMass * (linear * row.LinearA) + body.InvInertia * angular * row.AngularA;
        if (body.Index == row.B.Index)
            response += body.InvMass * (linear * row.LinearB) + body.InvInertia * angular * row.AngularB;
        return response;
    };
    return through(A, LinearA, AngularA, other) + through(B, LinearB, AngularB, other);
}

FP AnchoredJoint::Row::Mass() const
{
    const FP response = Response(*this);
    return response > 0 ? 1 / response : FP::Zero;
}

FP AnchoredJoint::Row::Speed(const SolverData& data) const
{
    const Velocity& a = data.Velocities[A.Index];
    const Velocity& b = data.Velocities[B.Index];
    return LinearA * a.V + AngularA * a.W + LinearB * b.V + AngularB * b.W;
}

void AnchoredJoint::Row::Push(const SolverData& data, FP impulse) const
{
    Velocity& a = data.Velocities[A.Index];
    Velocity& b = data.Velocities[B.Index];
    a.V += A.InvMass * impulse * LinearA;
    a.W += A.InvInertia * impulse * AngularA;
    b.V += B.InvMass * impulse * LinearB;
    b.W += B.InvInertia * impulse * AngularB;
}

void AnchoredJoint::Row::PushTo(const SolverData& data, FP& impulse, FP target) const
{
    Push(data, target - impulse);
    impulse = target;
}

void AnchoredJoint::Row::Shift(const SolverData& data, FP impulse) const
{
    Position& a = data.Positions[A.Index];
    Position& b = data.Positions[B.Index];
    a.Center += A.InvMass * impulse * LinearA;
    a.Angle += A.InvInertia * impulse * AngularA;
    b.Center += B.InvMass * impulse * LinearB;
    b.Angle += B.InvInertia * impulse * AngularB;
}

FP AnchoredJoint::Row::Limit(FP error) const
{
    const FP most = IsAngle ? PhysicsSettings::MaxAngularCorrection : PhysicsSettings::MaxLinearCorrection;
    return FPMath::Clamp(error, -most, most);
}

AnchoredJoint::Row AnchoredJoint::Row::Beside(const RowPair& held) const
{
    const FPVector2 share = held.Response().Solve({Response(held.First), Response(held.Second)});
    Row row = *this;
    row.LinearA -= share.X * held.First.LinearA + share.Y * held.Second.LinearA;
    row.LinearB -= share.X * held.First.LinearB + share.Y * held.Second.LinearB;
    row.AngularA -= share.X * held.First.AngularA + share.Y * held.Second.AngularA;
    row.AngularB -= share.X * held.First.AngularB + share.Y * held.Second.AngularB;
    return row;
}

Matrix2x2 AnchoredJoint::RowPair::Response() const
{
    // A row along which nothing can move, such as the turn of bodies that never turn, must not spoil the other one.
    const auto own = [](const Row& row)
    {
        const FP response = row.Response(row);
        return response == 0 ? FP::One : response;
    };
    const FP mixed = First.Response(Second);
    return {{own(First), mixed}, {mixed, own(Second)}};
}

void AnchoredJoint::RowPair::Push(const SolverData& data, FPVector2 impulse) const
{
    First.Push(data, impulse.X);
    Second.Push(data, impulse.Y);
}

void AnchoredJoint::RowPair::PushTo(const SolverData& data, FPVector2& impulse, FPVector2 target) const
{
    Push(data, target - impulse);
    impulse = target;
}

void AnchoredJoint::RowPair::Correct(const SolverData& data, FPVector2 error) const
{
    const FPVector2 impulse = Response().Solve({First.Limit(error.X), Second.Limit(error.Y)});
    First.Shift(data, -impulse.X);
    Second.Shift(data, -impulse.Y);
}

AnchoredJoint::Row AnchoredJoint::Pose::Along(FPVector2 direction) const
{
    // Both bodies are pushed at anchor B: at two places, they would set each other turning.
    return {A, B, -direction, direction, -(ArmA + Gap()).Cross(direction), ArmB.Cross(direction)};
}

AnchoredJoint::Row AnchoredJoint::Pose::Apart(FP& distance) const
{
    FPVector2 direction = Gap();
    distance = NormalizeEx(direction);
    return Along(distance == 0 ? FPVector2::Zero : direction);
}

AnchoredJoint::Pose AnchoredJoint::GetPose(const SolverData& data) const
{
    return GetPose(data.Positions[Side(GetBodyA()).Index], data.Positions[Side(GetBodyB()).Index]);
}

AnchoredJoint::Pose AnchoredJoint::GetPose() const
{
    return GetPose({GetBodyA().GetWorldCenter(), GetBodyA().GetAngle()},
                   {GetBodyB().GetWorldCenter(), GetBodyB().GetAngle()});
}

AnchoredJoint::Pose AnchoredJoint::GetPose(const Position& a, const Position& b) const
{
    Pose pose{Side(GetBodyA()), Side(GetBodyB()), {}, {}, {}, {}, a.Angle, b.Angle - a.Angle};
    pose.ArmA = pose.A.Arm(mLocalAnchorA, a.Angle);
    pose.ArmB = pose.B.Arm(mLocalAnchorB, b.Angle);
    pose.PointA = a.Center + pose.ArmA;
    pose.PointB = b.Center + pose.ArmB;
    return pose;
}

FPVector2 AnchoredJoint::Shorten(FPVector2 vector, FP length)
{
    // The square of a large impulse would leave the range.
    const FP larger = FPMath::Max(FP::Abs(vector.X), FP::Abs(vector.Y));
    if (larger == 0)
        return vector;
    const FPVector2 direction = vector / FPVector2(larger);
    const FP size = direction.Magnitude();
    return length / size < larger ? direction * (length / size) : vector;
}

} // namespace brigade::physics
