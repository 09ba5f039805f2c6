#pragma once

#include "fixedpoint/FPVector.h"

#include <memory>

namespace brigade
{

namespace physics
{
class Body;
class Contact;
} // namespace physics

/// What the physics manager needs of a battle object's physics component. Held by shared pointers: a component may be
/// removed during one of its own callbacks.
class IPhysicsComponent : public std::enable_shared_from_this<IPhysicsComponent>
{
public:
    virtual ~IPhysicsComponent() = default;

    /// Of the battle object; -1 once destroyed.
    virtual int GUID() const = 0;
    virtual bool IsDestroyed() const = 0;
    /// Null before it is created and once the component is destroyed.
    virtual physics::Body* Body() const = 0;
    virtual FPVector Position() const = 0;
    virtual void SetPosition(FPVector position) = 0;

    /// Returns true for a component that this one must never touch.
    virtual bool OnContactFilterHandle(IPhysicsComponent& other) = 0;
    virtual void OnCollisionEnter(physics::Body& other) = 0;
    virtual void OnCollisionStay(physics::Body& other, physics::Contact& contact) = 0;
    virtual void OnCollisionExit(physics::Body& other) = 0;

    /// Whether LateUpdate is to be called after each step.
    bool IsNeedLateUpdate = false;
    virtual void LateUpdate() = 0;

    /// Leaves the list of every mover that carries it.
    virtual void UnbindFromMovers() = 0;
    /// Comes last: the body is gone, or goes with the world.
    virtual void Destroy() = 0;
    /// The battle object is released, but the body could not be destroyed and stays an obstacle. No callback may reach
    /// the object any more.
    virtual void ForgetOwner() = 0;
};

} // namespace brigade
