/*
 * Sets the offsets that the base class then drives the bodies towards.
 */
#include "physics/joints/MotorJoint.h"

#include "physics/dynamics/Body.h"

namespace brigade::physics
{

void MotorJointDef::Initialize(Body& bodyA, Body& bodyB)
{
    BodyA = &bodyA;
    BodyB = &bodyB;
    // Both offsets come from the present poses, so there is no error at first.
    LinearOffset = bodyA.GetLocalPoint(bodyB.GetPosition());
    AngularOffset = bodyB.GetAngle() - bodyA.GetAngle();
}

void MotorJoint::SetOffsets(FPVector2 linear, FP angular)
{
    SetLocalAnchorA(linear);
    SetAngle(angular);
    WakeBodies();
}

} // namespace brigade::physics
