// The one place that knows every kind of joint; the world knows only their base.

#include "physics/joints/DistanceJoint.h"
#include "physics/joints/FrictionJoint.h"
#include "physics/joints/GearJoint.h"
#include "physics/joints/MotorJoint.h"
#include "physics/joints/MouseJoint.h"
#include "physics/joints/PrismaticJoint.h"
#include "physics/joints/PulleyJoint.h"
#include "physics/joints/RevoluteJoint.h"
#include "physics/joints/RopeJoint.h"
#include "physics/joints/WeldJoint.h"
#include "physics/joints/WheelJoint.h"

#include <stdexcept>

namespace brigade::physics
{

namespace
{

// Builds the joint as its concrete kind and returns it through the base pointer. Whatever a
// constructor throws passes on to the caller, as with a GearJoint whose definition names no
// fitting joints.
template <typename Kind, typename Def>
std::shared_ptr<Joint> Make(const JointDef& def)
{
    // The cast is unchecked, so the object behind def must really be a Def. The type tag that each
    // definition's constructor sets is what vouches for it.
    return std::make_shared<Kind>(static_cast<const Def&>(def));
}

} // namespace

// Picks the class by the type tag alone. A new kind needs its own case here, pairing the joint
// with the definition that carries that tag; a tag without a case ends in std::out_of_range.
std::shared_ptr<Joint> Joint::Create(const JointDef& def)
{
    switch (def.GetJointType())
    {
    case JointType::RevoluteJoint:
        return Make<RevoluteJoint, RevoluteJointDef>(def);
    case JointType::PrismaticJoint:
        return Make<PrismaticJoint, PrismaticJointDef>(def);
    case JointType::DistanceJoint:
        return Make<DistanceJoint, DistanceJointDef>(def);
    case JointType::PulleyJoint:
        return Make<PulleyJoint, PulleyJointDef>(def);
    case JointType::MouseJoint:
        return Make<MouseJoint, MouseJointDef>(def);
    case JointType::GearJoint:
        return Make<GearJoint, GearJointDef>(def);
    case JointType::WheelJoint:
        return Make<WheelJoint, WheelJointDef>(def);
    case JointType::WeldJoint:
        return Make<WeldJoint, WeldJointDef>(def);
    case JointType::FrictionJoint:
        return Make<FrictionJoint, FrictionJointDef>(def);
    case JointType::RopeJoint:
        return Make<RopeJoint, RopeJointDef>(def);
    case JointType::MotorJoint:
        return Make<MotorJoint, MotorJointDef>(def);
    default:
        throw std::out_of_range("there is no joint of this kind");
    }
}

} // namespace brigade::physics
