/*
 * Couples two axis joints so that the first coordinate plus the ratio times the second keeps its
 * initial value. The gear borrows the free rows of both joints and applies one impulse through
 * them, scaled by the ratio on the second. Each step first decides whether the coupling holds, and
 * the solving methods rely on that decision.
 */
#include "physics/joints/GearJoint.h"

#include "physics/dynamics/Body.h"

#include <stdexcept>

namespace brigade::physics
{

namespace
{

// The cast of a null pointer gives null, so a missing joint is rejected like one of the wrong
// kind.
AxisJoint& GetAxisJoint(Joint* joint)
{
    auto* const found = dynamic_cast<AxisJoint*>(joint);
    if (!found || !found->IsInWorld())
        throw std::invalid_argument("a gear couples revolute and prismatic joints of its world");
    return *found;
}

JointDef WithBodies(JointDef def, const Joint& joint1, const Joint& joint2)
{
    def.BodyA = &joint1.BodyB();
    def.BodyB = &joint2.BodyB();
    return def;
}

/// Whether the joint and its bodies belong to the island of the gear.
bool IsInIsland(const Joint& joint)
{
    return joint.IsInWorld() && joint.IsActive() && joint.BodyB().GetBodyType() != BodyType::StaticBody;
}

} // namespace

GearJoint::GearJoint(const GearJointDef& def) : GearJoint(def, GetAxisJoint(def.Joint1), GetAxisJoint(def.Joint2))
{
}

// The shared pointers keep both joints alive as long as the gear. The value to hold is taken from
// their present coordinates: 0.5 and 0.25 with ratio 2 give 1.
GearJoint::GearJoint(const GearJointDef& def, AxisJoint& joint1, AxisJoint& joint2)
    : AnchoredJoint(WithBodies(def, joint1, joint2), joint1.GetLocalAnchorB(), joint2.GetLocalAnchorB()),
      mJoint1(std::static_pointer_cast<AxisJoint>(joint1.shared_from_this())),
      mJoint2(std::static_pointer_cast<AxisJoint>(joint2.shared_from_this())), mRatio(def.Ratio),
      mValue(joint1.Coordinate() + def.Ratio * joint2.Coordinate())
{
}

void GearJoint::InitVelocityConstraints(const SolverData& data)
{
    // Tested anew each step, because a joint can leave the world or become inactive while the gear
    // still holds it.
    mIsCoupled = IsInIsland(*mJoint1) && IsInIsland(*mJoint2);
    if (!mIsCoupled)
    {
        mImpulse = 0;
        return;
    }
    const auto getRow = [&data](const AxisJoint& joint)
    {
        const AxisJoint::Axis axis = joint.ReadAxis(data);
        // Without the projection, the gear's impulses would disturb the locked rows of the joints.
        return axis.free.ProjectedOut(axis.locked);
    };
    mRow1 = getRow(*mJoint1);
    mRow2 = getRow(*mJoint2);
    mArmB = GetPose(data).armB;
    mMass = EffectiveMass(mRow1, mRow2);
    mImpulse *= WarmStartFactor(data);
    mRow1.ApplyImpulse(data, mImpulse);
    mRow2.ApplyImpulse(data, mRatio * mImpulse);
}

void GearJoint::SolveVelocityConstraints(const SolverData& data)
{
    if (!mIsCoupled)
        return;
    const FP impulse = -(mMass * (mRow1.RelativeVelocity(data) + mRatio * mRow2.RelativeVelocity(data)));
    mRow1.ApplyImpulse(data, impulse);
    mRow2.ApplyImpulse(data, mRatio * impulse);
    mImpulse += impulse;
}

bool GearJoint::SolvePositionConstraints(const SolverData& data)
{
    if (!mIsCoupled)
        return true;
    // Both axes are read before either is corrected, so the error belongs to a single placement.
    const AxisJoint::Axis axis1 = mJoint1->ReadAxis(data);
    const AxisJoint::Axis axis2 = mJoint2->ReadAxis(data);
    const FP error = axis1.coordinate + mRatio * axis2.coordinate - mValue;
    const FP impulse = -(EffectiveMass(axis1.free, axis2.free) * axis1.free.ClampCorrection(error));
    axis1.free.ApplyPositionImpulse(data, impulse);
    axis2.free.ApplyPositionImpulse(data, mRatio * impulse);
    // The error is in the units of the first coordinate, so the first row supplies both the clamp
    // and the tolerance.
    return FP::Abs(error) <= axis1.free.Slop();
}

// The inverse mass of row1 + ratio * row2, multiplied out. With 1 for each row, nothing in common
// and ratio 2, it is 1 + 2 * (0 + 2 * 1) = 5, so the result is 0.2. The mixed term counts when the
// joints share a body.
FP GearJoint::EffectiveMass(const Row& row1, const Row& row2) const
{
    const FP inverseMass =
        row1.InverseMass(row1) + mRatio * (2 * row1.InverseMass(row2) + mRatio * row2.InverseMass(row2));
    return inverseMass > 0 ? 1 / inverseMass : FP::Zero;
}

} // namespace brigade::physics
