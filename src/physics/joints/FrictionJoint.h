#pragma once

#include "physics/joints/YieldingJoint.h"

namespace brigade::physics
{

struct FrictionJointDef : AnchoredJointDef
{
    FrictionJointDef() : AnchoredJointDef(JointType::FrictionJoint) {}

    /// Lets the bodies rub against each other at a point of the world.
    void Initialize(Body& bodyA, Body& bodyB, FPVector2 anchor) { Join(bodyA, bodyB, anchor, anchor); }

    FP MaxForce, MaxTorque;
};

/// Top-down friction: resists relative translation and rotation.
class FrictionJoint final : public YieldingJoint
{
public:
    explicit FrictionJoint(const FrictionJointDef& def)
        : YieldingJoint(def, def.LocalAnchorA, def.LocalAnchorB, def.MaxForce, def.MaxTorque)
    {
    }
};

} // namespace brigade::physics
