#pragma once

#include "physics/dynamics/JointDef.h"
#include "physics/dynamics/SolverData.h"

#include <memory>

namespace brigade::physics
{

class Joint;

/// A joint as one of its bodies sees it.
struct JointEdge
{
    Body* Other = nullptr;
    physics::Joint* Joint = nullptr;
    JointEdge* Previous = nullptr;
    JointEdge* Next = nullptr;
};

/// Ties two bodies together. Created and destroyed through the world, which holds it until then.
class Joint : public std::enable_shared_from_this<Joint>
{
public:
    virtual ~Joint() = default;
    Joint(const Joint&) = delete;
    Joint& operator=(const Joint&) = delete;

    /// Throws std::out_of_range for a definition that names no kind.
    static std::shared_ptr<Joint> Create(const JointDef& def);

    /// The tied points, in the world.
    virtual FPVector2 GetAnchorA() const = 0;
    virtual FPVector2 GetAnchorB() const = 0;
    /// What the joint did to body B in the last step.
    virtual FPVector2 GetReactionForce(FP invDt) const = 0;
    virtual FP GetReactionTorque(FP invDt) const = 0;
    /// Takes the new origin off every world point that the joint keeps.
    virtual void ShiftOrigin(FPVector2 /*newOrigin*/) {}

    /// Once a step: reads the bodies, prepares the masses and applies the last step's impulses.
    virtual void InitVelocityConstraints(const SolverData& data) = 0;
    virtual void SolveVelocityConstraints(const SolverData& data) = 0;
    /// Returns whether the error is within the slops.
    virtual bool SolvePositionConstraints(const SolverData& data) = 0;

    JointType GetJointType() const { return mJointType; }
    Body& GetBodyA() const { return *mBodyA; }
    Body& GetBodyB() const { return *mBodyB; }
    /// False once the joint has been destroyed: its bodies may be gone then.
    bool IsInWorld() const { return mHeld != nullptr; }
    /// Whether both bodies are active.
    bool IsActive() const;
    bool CollideConnected() const { return mCollideConnected; }

    void* UserData;

    Joint* Previous = nullptr; ///< in the world's list
    Joint* Next = nullptr;

protected:
    explicit Joint(const JointDef& def);

    /// What the solver needs of a body, read at the start of InitVelocityConstraints.
    struct Side
    {
        Side() = default;
        explicit Side(const Body& body);

        int Index = 0; ///< in the arrays of SolverData
        FP InvMass, InvInertia;
        FPVector2 LocalCenter;

        /// From the centre of mass to an anchor of the body's frame, turned as the body is.
        FPVector2 Arm(FPVector2 localAnchor, FP angle) const;
        /// An impulse that acts at the end of an arm, and a turning impulse on top.
        void Push(Velocity& velocity, FPVector2 impulse, FPVector2 arm, FP turn = 0) const
        {
            velocity.V += InvMass * impulse;
            velocity.W += InvInertia * (arm.Cross(impulse) + turn);
        }
        /// The same for a correction of the position.
        void Shift(Position& position, FPVector2 impulse, FPVector2 arm, FP turn = 0) const
        {
            position.Center += InvMass * impulse;
            position.Angle += InvInertia * (arm.Cross(impulse) + turn);
        }
    };

private:
    friend class World;

    std::shared_ptr<Joint> mHeld; ///< itself, while it is in a world
    Body* mBodyA;
    Body* mBodyB;
    JointEdge mEdgeA, mEdgeB;
    JointType mJointType;
    bool mCollideConnected;
    bool mIsInIsland = false;
};

} // namespace brigade::physics
