/*
 * Gives a character a round dynamic body that never turns, and steers it by setting its velocity
 * outright. Without a body, Move still records speed and direction, but nothing moves.
 */
#include "battle/map/bodies/PhysicsCharacterComponent.h"

#include "physics/shapes/CircleShape.h"

namespace brigade
{

void PhysicsCharacterComponent::Initialize(FPVector pos, FP height, FP radius, FP mass, FPVector center)
{
    mHeight = height;
    mRadius = radius;
    mCenter = center;
    mSpeed = 0;

    physics::BodyDef bodyDef;
    bodyDef.BodyType = physics::BodyType::DynamicBody;
    bodyDef.FixedRotation = true;
    bodyDef.Position = pos.ToXZ();
    const physics::CircleShape shape(radius);
    physics::FixtureDef fixtureDef;
    fixtureDef.Shape = &shape;
    fixtureDef.Density = 1;
    fixtureDef.Friction = 0;
    if (!Initialized(bodyDef, fixtureDef, EnumGroup::Character))
        return;

    // Replaces the mass that the circle's density gave the body. The inertia can be zero because
    // the rotation is fixed. This has to follow the creation of the fixture.
    Body()->SetMassData({mass, {}, 0});
    Body()->IsAlwaysAwake = true;
}

void PhysicsCharacterComponent::Move(FPVector direction, FP speed)
{
    SetSpeed(speed);
    mMoveDirection = direction;
    if (Body())
        Body()->SetLinearVelocity(direction.ToXZ() * speed);
}

void PhysicsCharacterComponent::Stop()
{
    if (Body() && Body()->LinearVelocity() == FPVector2::Zero)
        return;
    if (Body())
        Body()->SetLinearVelocity({});
    SetSpeed(0);
}

} // namespace brigade
