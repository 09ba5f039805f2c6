/*
 * Locks a point and the relative angle of two bodies together. The rigid form solves x, y and
 * angle as one 3x3 system; the soft form solves the angle as a damped spring and the point as a
 * separate 2x2 system. Setup caches bodies, arms and masses that the velocity iterations use, and
 * position correction reuses the cached bodies, so setup must come first.
 */
#include "physics/joints/WeldJoint.h"

#include "physics/common/MathExtensions.h"
#include "physics/dynamics/Body.h"

namespace brigade::physics
{

void WeldJointDef::Initialize(Body& bodyA, Body& bodyB, FPVector2 anchor)
{
    Join(bodyA, bodyB, anchor, anchor);
    ReferenceAngle = bodyB.GetAngle() - bodyA.GetAngle();
}

WeldJoint::WeldJoint(const WeldJointDef& def)
    : AnchoredJoint(def), mReferenceAngle(def.ReferenceAngle), mFrequencyHz(def.FrequencyHz),
      mDampingRatio(def.DampingRatio)
{
}

// Entries k13 and k23 couple the point with the angle, as an impulse off the centre of mass also
// turns a body. The matrix is symmetric; its last entry is 0 when neither body can turn.
Matrix3x3 WeldJoint::InverseMass(FPVector2 armA, FPVector2 armB) const
{
    const FP mass = mA.invMass + mB.invMass;
    const FP iA = mA.invInertia;
    const FP iB = mB.invInertia;
    const FP k12 = -armA.Y * armA.X * iA - armB.Y * armB.X * iB;
    const FP k13 = -armA.Y * iA - armB.Y * iB;
    const FP k23 = armA.X * iA + armB.X * iB;
    return {{mass + armA.Y * armA.Y * iA + armB.Y * armB.Y * iB, k12, k13},
            {k12, mass + armA.X * armA.X * iA + armB.X * armB.X * iB, k23},
            {k13, k23, iA + iB}};
}

void WeldJoint::InitVelocityConstraints(const SolverData& data)
{
    mA = SolverBody(BodyA());
    mB = SolverBody(BodyB());
    const FP angleA = data.Positions[mA.index].Angle;
    const FP angleB = data.Positions[mB.index].Angle;
    mArmA = mA.Arm(GetLocalAnchorA(), angleA);
    mArmB = mB.Arm(GetLocalAnchorB(), angleB);
    const Matrix3x3 k = InverseMass(mArmA, mArmB);
    mBias = mGamma = 0;

    if (IsSoft())
    {
        mMass = k.Inverse22();
        FP inverse = k.Ez.Z;
        const FP mass = inverse == 0 ? FP::Zero : 1 / inverse;
        const FP error = angleB - angleA - mReferenceAngle;
        const FP omega = 2 * PhysicsSettings::Pi * mFrequencyHz;
        const FP damping = 2 * mass * mDampingRatio * omega;
        const FP stiffness = mass * omega * omega;
        const FP h = data.Step.Dt;
        // Turns the spring into a softness mGamma and a bias velocity. With mass 1, omega 10, no
        // damping and h = 0.1, stiffness is 100, mGamma becomes 1 / (0.1 * 10) = 1, the bias is 10
        // times the error and the angular mass 1 / (1 + 1) = 0.5.
        mGamma = h * (damping + h * stiffness);
        if (mGamma != 0)
            mGamma = 1 / mGamma;
        mBias = error * h * stiffness * mGamma;
        inverse += mGamma;
        mMass.Ez.Z = inverse == 0 ? FP::Zero : 1 / inverse;
    }
    else
        mMass = k.Ez.Z == 0 ? k.Inverse22() : k.SymInverse33();

    // Without warm starting the old impulse must be cleared, or the iterations would add to the
    // last step's total.
    if (!data.Step.WarmStarting)
    {
        mImpulse = {};
        return;
    }
    mImpulse *= data.Step.DtRatio;
    mA.ApplyImpulse(data.Velocities[mA.index], -mImpulse.ToXY(), mArmA, -mImpulse.Z);
    mB.ApplyImpulse(data.Velocities[mB.index], mImpulse.ToXY(), mArmB, mImpulse.Z);
}

void WeldJoint::SolveVelocityConstraints(const SolverData& data)
{
    Velocity& a = data.Velocities[mA.index];
    Velocity& b = data.Velocities[mB.index];

    FPVector impulse;
    if (IsSoft())
    {
        // The mGamma term feeds back the impulse gathered so far, which lets the spring give way.
        // The angle goes first, so that the slip below is measured with the new spins.
        impulse.Z = -mMass.Ez.Z * (b.W - a.W + mBias + mGamma * mImpulse.Z);
        a.W -= mA.invInertia * impulse.Z;
        b.W += mB.invInertia * impulse.Z;
        const FPVector2 slip = b.V + Cross(b.W, mArmB) - a.V - Cross(a.W, mArmA);
        const FPVector2 linear = -(mMass.Upper22() * slip);
        impulse.X = linear.X;
        impulse.Y = linear.Y;
        mA.ApplyImpulse(a, -linear, mArmA);
        mB.ApplyImpulse(b, linear, mArmB);
    }
    else
    {
        const FPVector2 slip = b.V + Cross(b.W, mArmB) - a.V - Cross(a.W, mArmA);
        // Solved together, the three parts leave neither slip nor relative spin after this pass.
        impulse = -(mMass * FPVector(slip.X, slip.Y, b.W - a.W));
        mA.ApplyImpulse(a, -impulse.ToXY(), mArmA, -impulse.Z);
        mB.ApplyImpulse(b, impulse.ToXY(), mArmB, impulse.Z);
    }
    mImpulse += impulse;
}

bool WeldJoint::SolvePositionConstraints(const SolverData& data)
{
    Position& a = data.Positions[mA.index];
    Position& b = data.Positions[mB.index];
    const FPVector2 armA = mA.Arm(GetLocalAnchorA(), a.Angle);
    const FPVector2 armB = mB.Arm(GetLocalAnchorB(), b.Angle);
    const Matrix3x3 k = InverseMass(armA, armB);

    const FPVector2 gap = b.Center + armB - a.Center - armA;
    // A soft weld leaves its angle to the spring; correcting it here would make it rigid.
    const FP angular = IsSoft() ? FP::Zero : b.Angle - a.Angle - mReferenceAngle;
    FPVector impulse;
    // If neither body can turn, the 3x3 matrix cannot be inverted, so only the point is corrected.
    if (IsSoft() || k.Ez.Z <= 0)
        impulse = -k.Solve22(gap).ToFPVector();
    else
        impulse = -k.Solve33({gap.X, gap.Y, angular});
    mA.ApplyPositionImpulse(a, -impulse.ToXY(), armA, -impulse.Z);
    mB.ApplyPositionImpulse(b, impulse.ToXY(), armB, impulse.Z);

    // Judges the errors as they stood before this correction.
    return Length(gap) <= PhysicsSettings::LinearSlop && FPMath::Abs(angular) <= PhysicsSettings::AngularSlop;
}

} // namespace brigade::physics
