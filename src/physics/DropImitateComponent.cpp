/*
 * Makes an object fall by giving it the height of a small dynamic body. Begin creates that body
 * and registers the drop as its position listener; each report then sets the object's Y and leaves
 * X and Z as they are.
 */
#include "physics/DropImitateComponent.h"

#include "physics/PhysicsManager.h"
#include "physics/dynamics/World.h"
#include "physics/shapes/CircleShape.h"

namespace brigade
{

DropImitateComponent::DropImitateComponent(std::shared_ptr<IPhysicsComponent> component, bool canStop)
    : BindComponent(std::move(component)), CanStopImitate(canStop)
{
}

void DropImitateComponent::Begin(physics::World& world)
{
    physics::BodyDef bodyDef;
    bodyDef.BodyType = physics::BodyType::DynamicBody;
    bodyDef.FixedRotation = true;
    // 7.5 times the gravity of the world.
    bodyDef.GravityScale = FP::Ratio(75, 10);
    bodyDef.Position = {0, BindComponent->Position().Y};
    Body = world.CreateBody(bodyDef);

    const physics::CircleShape shape(FP::EN1);
    physics::FixtureDef fixtureDef;
    fixtureDef.Shape = &shape;
    fixtureDef.Filter.CategoryBits = 2048;
    Body->CreateFixture(fixtureDef);
    Body->PositionUpdated = this;
}

void DropImitateComponent::OnPositionUpdated(physics::Body& body)
{
    // The new height may kill the object, and end this fall.
    const auto component = BindComponent;
    const FP height = body.GetPosition().Y;
    const FPVector position = component->Position();
    component->SetPosition({position.X, height, position.Z});

    PhysicsManager& manager = *PhysicsManager::Instance();
    // This must stay the last step: the manager owns the drop, and ending the fall deletes it
    // while this method is still running.
    if (height < manager.DeathHeight - PhysicsManager::FallMargin)
        manager.EndDropImitate(*component);
}

} // namespace brigade
