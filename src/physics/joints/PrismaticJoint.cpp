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
    const Rotation rotation(pose.AngleA);
    const FPVector2 along = rotation.Turn(mLocalAxisA);
    const FPVector2 across(-along.Y, along.X);
    return {pose.Along(along),
            along * pose.Gap(),
            {pose.Along(across), pose.Turning()},
            {across * pose.Gap(), GetTurn(pose)}};
}

} // namespace brigade::physics
