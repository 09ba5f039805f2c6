/*
 * Splits the relative motion of two bodies into one free direction and two locked ones, from which
 * the base class builds the constraint.
 */
#include "physics/joints/PrismaticJoint.h"

#include "physics/dynamics/Body.h"

namespace brigade::physics
{

void PrismaticJointDef::Initialize(Body& bodyA, Body& bodyB, FPVector2 anchor, FPVector2 axis)
{
    Fit(bodyA, bodyB, anchor);
    LocalAxisA = bodyA.GetLocalVector(axis);
}

PrismaticJoint::Axis PrismaticJoint::GetAxis(const Pose& pose) const
{
    const Rotation rotation(pose.angleA);
    const FPVector2 along = rotation.Rotate(mLocalAxisA);
    // A quarter turn counterclockwise: along (1, 0) gives across (0, 1), the direction in which
    // sliding is barred.
    const FPVector2 across(-along.Y, along.X);
    return {pose.LinearRow(along),
            along * pose.Separation(),
            {pose.LinearRow(across), pose.AngularRow()},
            {across * pose.Separation(), JointAngle(pose)}};
}

} // namespace brigade::physics
