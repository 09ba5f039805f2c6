#include "physics/dynamics/Joint.h"

#include "physics/dynamics/Body.h"

namespace brigade::physics
{

Joint::Joint(const JointDef& def)
    : UserData(def.UserData), mBodyA(def.BodyA), mBodyB(def.BodyB), mEdgeA{def.BodyB, this}, mEdgeB{def.BodyA, this},
      mJointType(def.GetJointType()), mCollideConnected(def.CollideConnected)
{
}

bool Joint::IsActive() const
{
    return mBodyA->IsActive() && mBodyB->IsActive();
}

Joint::Side::Side(const Body& body)
    : Index(body.mIslandIndex), InvMass(body.mInvMass), InvInertia(body.mInvInertia),
      LocalCenter(body.mSweep.LocalCenter)
{
}

FPVector2 Joint::Side::Arm(FPVector2 localAnchor, FP angle) const
{
    return Rotation(angle).Turn(localAnchor - LocalCenter);
}

} // namespace brigade::physics
