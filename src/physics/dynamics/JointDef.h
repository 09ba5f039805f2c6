#pragma once

#include <cstdint>

namespace brigade::physics
{

class Body;

enum class JointType : uint8_t
{
    UnknownJoint,
    RevoluteJoint,
    PrismaticJoint,
    DistanceJoint,
    PulleyJoint,
    MouseJoint,
    GearJoint,
    WheelJoint,
    WeldJoint,
    FrictionJoint,
    RopeJoint,
    MotorJoint
};

/// What every joint is made from. Each kind has a definition of its own, which names the kind.
struct JointDef
{
    JointDef() = default;

    Body* BodyA = nullptr;
    Body* BodyB = nullptr;
    bool CollideConnected = false; ///< whether the two bodies still push each other
    void* UserData = nullptr;

    JointType GetJointType() const { return mJointType; }

protected:
    explicit JointDef(JointType type) : mJointType(type) {}

private:
    JointType mJointType = JointType::UnknownJoint;
};

} // namespace brigade::physics
