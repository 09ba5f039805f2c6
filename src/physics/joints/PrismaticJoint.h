#pragma once

#include "physics/common/MathExtensions.h"
#include "physics/joints/AxisJoint.h"

namespace brigade::physics
{

struct PrismaticJointDef : AxisJointDef
{
    PrismaticJointDef() : AxisJointDef(JointType::PrismaticJoint) {}

    /// Joins the bodies as they stand now, at a point and with an axis of the world.
    void Initialize(Body& bodyA, Body& bodyB, FPVector2 anchor, FPVector2 axis);

    FPVector2 LocalAxisA{1, 0}; ///< in the frame of body A
    FP LowerTranslation, UpperTranslation;
    FP MaxMotorForce;
};

/// Lets two bodies slide along an axis without turning, like a drawer.
class PrismaticJoint final : public AxisJoint
{
public:
    explicit PrismaticJoint(const PrismaticJointDef& def)
        : AxisJoint(def, def.LowerTranslation, def.UpperTranslation, def.MaxMotorForce),
          mLocalAxisA(Direction(def.LocalAxisA))
    {
    }

private:
    Axis GetAxis(const Pose& pose) const override;

    FPVector2 mLocalAxisA;
};

} // namespace brigade::physics
