#pragma once

#include "physics/joints/AxisJoint.h"

namespace brigade::physics
{

struct RevoluteJointDef : AxisJointDef
{
    RevoluteJointDef() : AxisJointDef(JointType::RevoluteJoint) {}

    /// Joins the bodies as they stand now, at a point of the world.
    void Initialize(Body& bodyA, Body& bodyB, FPVector2 anchor) { Fit(bodyA, bodyB, anchor); }

    FP LowerAngle, UpperAngle; ///< in radians
    FP MaxMotorTorque;
};

/// Lets two bodies turn about a common point, like a hinge.
class RevoluteJoint final : public AxisJoint
{
public:
    explicit RevoluteJoint(const RevoluteJointDef& def)
        : AxisJoint(def, def.LowerAngle, def.UpperAngle, def.MaxMotorTorque)
    {
    }

private:
    Axis GetAxis(const Pose& pose) const override
    {
        return {pose.AngularRow(), JointAngle(pose), pose.PointRows(), pose.Separation()};
    }
};

} // namespace brigade::physics
