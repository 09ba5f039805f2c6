/*
 * Holds what all kinds of joint share: the links to both bodies and the copy of body data that the
 * solver reads. Each edge names the opposite body, so mEdgeA, in A's list, points to B.
 */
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

// The index holds only for the island being solved, so this copy must be taken anew each step.
Joint::SolverBody::SolverBody(const Body& body)
    : index(body.mIslandIndex), invMass(body.mInvMass), invInertia(body.mInvInertia),
      localCenter(body.mSweep.LocalCenter)
{
}

// The centre of mass is taken off first because the body turns about it, not about its origin.
FPVector2 Joint::SolverBody::Arm(FPVector2 localAnchor, FP angle) const
{
    return Rotation(angle).Rotate(localAnchor - localCenter);
}

} // namespace brigade::physics
