#pragma once

#include "physics/dynamics/JointDef.h"
#include "physics/dynamics/SolverData.h"

#include <memory>

namespace brigade::physics
{

class Joint;

/// An edge of the joint graph, in one body's list.
struct JointEdge
{
    Body* Other = nullptr;
    physics::Joint* Joint = nullptr;
    JointEdge* Previous = nullptr;
    JointEdge* Next = nullptr;
};

/// A constraint between two bodies. Created and destroyed through the world, which keeps it alive until then.
class Joint : public std::enable_shared_from_this<Joint>
{
public:
    virtual ~Joint() = default;
    Joint(const Joint&) = delete;
    Joint& operator=(const Joint&) = delete;

    /// Throws std::out_of_range for a definition that names no kind.
    static std::shared_ptr<Joint> Create(const JointDef& def);

    /// The anchors, in world coordinates.
    virtual FPVector2 GetAnchorA() const = 0;
    virtual FPVector2 GetAnchorB() const = 0;
    /// The reaction on body B in the last step.
    virtual FPVector2 GetReactionForce(FP invDt) const = 0;
    virtual FP GetReactionTorque(FP invDt) const = 0;
    /// Takes the new origin off every world point that the joint keeps.
    virtual void ShiftOrigin(FPVector2 /*newOrigin*/) {}

    /// Once a step: computes the effective masses and warm starts.
    virtual void InitVelocityConstraints(const SolverData& data) = 0;
    virtual void SolveVelocityConstraints(const SolverData& data) = 0;
    /// Returns whether the error is within the slops.
    virtual bool SolvePositionConstraints(const SolverData& data) = 0;

    JointType GetJointType() const { return mJointType; }
    Body& BodyA() const { return *mBodyA; }
    Body& BodyB() const { return *mBodyB; }
    /// False once the joint has been destroyed: its bodies may be gone then.
    bool IsInWorld() const { return mSelf != nullptr; }
    /// Whether both bodies are active.
    bool IsActive() const;
    bool CollideConnected() const { return mCollideConnected; }

    void* UserData;

    Joint* Previous = nullptr; ///< in the world's list
    Joint* Next = nullptr;

protected:
    explicit Joint(const JointDef& def);

    /// What the solver needs of a body, read at the start of InitVelocityConstraints.
    struct SolverBody
    {
        SolverBody() = default;
        explicit SolverBody(const Body& body);

        int index = 0; ///< in the arrays of SolverData
        FP invMass, invInertia;
        FPVector2 localCenter;

        /// The lever arm from the centre of mass to a local anchor, in world orientation.
        FPVector2 Arm(FPVector2 localAnchor, FP angle) const;
        /// Applies a linear impulse at a lever arm, plus an angular impulse.
        void ApplyImpulse(Velocity& velocity, FPVector2 impulse, FPVector2 arm, FP angular = 0) const
        {
            velocity.V += invMass * impulse;
            velocity.W += invInertia * (arm.Cross(impulse) + angular);
        }
        /// The same for a correction of the position.
        void ApplyPositionImpulse(Position& position, FPVector2 impulse, FPVector2 arm, FP angular = 0) const
        {
            position.Center += invMass * impulse;
            position.Angle += invInertia * (arm.Cross(impulse) + angular);
        }
    };

private:
    friend class World;

    std::shared_ptr<Joint> mSelf; ///< itself, while it is in a world
    Body* mBodyA;
    Body* mBodyB;
    JointEdge mEdgeA, mEdgeB;
    JointType mJointType;
    bool mCollideConnected;
    bool mIsInIsland = false;
};

} // namespace brigade::physics
