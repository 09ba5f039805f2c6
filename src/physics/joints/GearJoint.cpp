#include "physics/joints/GearJoint.h"

#include "physics/dynamics/Body.h"

#include <stdexcept>

namespace brigade::physics
{

namespace
{

AxisJoint& GetAxisJoint(Joint* joint)
{
    auto* const found = dynamic_cast<AxisJoint*>(joint);
    if (!found || !found->IsInWorld())
        throw std::invalid_argument("a gear couples revolute and prismatic joints of its world");
    return *found;
}

JointDef WithBodies(JointDef def, const Joint& joint1, const Joint& joint2)
{
    def.BodyA = &joint1.GetBodyB();
    def.BodyB = &joint2.GetBodyB();
    return def;
}

/// Whether the joint and its bodies belong to the island of the gear.
bool TakesPart(const Joint& joint)
{
    return joint.IsInWorld() && joint.IsActive() && joint.GetBodyB().GetBodyType() != BodyType::StaticBody;
}

} // namespace

GearJoint::GearJoint(const GearJointDef& def) : GearJoint(def, GetAxisJoint(def.Joint1), GetAxisJoint(def.Joint2))
{
}

GearJoint::GearJoint(const GearJointDef& def, AxisJoint& joint1, AxisJoint& joint2)
    : AnchoredJoint(WithBodies(def, joint1, joint2), joint1.GetLocalAnchorB(), joint2.GetLocalAnchorB()),
      mJoint1(std::static_pointer_cast<AxisJoint>(joint1.shared_from_this())),
      mJoint2(std::static_pointer_cast<AxisJoint>(joint2.shared_from_this())), mRatio(def.Ratio),
      mValue(joint1.GetValue() + def.Ratio * joint2.GetValue())
{
}

void GearJoint::InitVelocityConstraints(const SolverData& data)
{
    mIsCoupled = TakesPart(*mJoint1) && TakesPart(*mJoint2);
    if (!mIsCoupled)
    {
        mImpulse = 0;
        return;
    }
    const auto getRow = [&data](const AxisJoint& joint)
    {
        const AxisJoint::Axis axis = joint.ReadAxis(data);
        return axis.Free.Beside(axis.Held);
    };
    mRow1 = getRow(*mJoint1);
    mRow2 = getRow(*mJoint2);
    mArmB = GetPose(data).ArmB;
    mMass = GetMass(mRow1, mRow2);
    mImpulse *= WarmStart(data);
    mRow1.Push(data, mImpulse);
    mRow2.Push(data, mRatio * mImpulse);
}

void GearJoint::SolveVelocityConstraints(const SolverData& data)
{
    if (!mIsCoupled)
        return;
    const FP impulse = -(mMass * (mRow1.Speed(data) + mRatio * mRow2.Speed(data)));
    mRow1.Push(data, impulse);
    mRow2.Push(data, mRatio * impulse);
    mImpulse += impulse;
}

bool GearJoint::SolvePositionConstraints(const SolverData& data)
{
    if (!mIsCoupled)
        return true;
    const AxisJoint::Axis axis1 = mJoint1->ReadAxis(data);
    const AxisJoint::Axis axis2 = mJoint2->ReadAxis(data);
    const FP error = axis1.Value + mRatio * axis2.Value - mValue;
    const FP impulse = -(GetMass(axis1.Free, axis2.Free) * axis1.Free.Limit(error));
    axis1.Free.Shift(data, impulse);
    axis2.Free.Shift(data, mRatio * impulse);
    return FP::Abs(error) <= axis1.Free.Slop();
}

FP GearJoint::GetMass(const Row& row1, const Row& row2) const
{
    const FP response = row1.Response(row1) + mRatio * (2 * row1.Response(row2) + mRatio * row2.Response(row2));
    return response > 0 ? 1 / response : FP::Zero;
}

} // namespace brigade::physics
