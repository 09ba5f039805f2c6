#pragma once

#include "physics/dynamics/Body.h"
#include "physics/dynamics/IPhysicsComponent.h"

namespace brigade
{

/// Simulates the fall of a battle object. The kitchen's plane has no height, so a second body falls along the world's Y
/// in its place.
class DropImitateComponent final : public physics::IPositionListener
{
public:
    /// The object the fall belongs to, and whether the surface of a mover may stop it.
    DropImitateComponent(std::shared_ptr<IPhysicsComponent> component, bool canStop);

    const std::shared_ptr<IPhysicsComponent> BindComponent;
    const bool CanStopImitate;
    physics::Body* Body = nullptr; ///< null until the fall begins

    /// Creates the falling body, at the height of the object.
    void Begin(physics::World& world);
    /// Gives the object the height of the falling body, and ends the fall far below the kitchen.
    void OnPositionUpdated(physics::Body& body) override;
};

} // namespace brigade
