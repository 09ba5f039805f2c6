/*
 * Creates a dynamic circle body and then tunes it by layer. The tuning needs the body, so it
 * follows Initialized and is skipped when that returns false; the radius is stored either way.
 */
#include "battle/map/bodies/PhysicsSphereComponent.h"

#include "physics/shapes/CircleShape.h"

namespace brigade
{

void PhysicsSphereComponent::Initialize(FPVector pos, FPVector rot, FP radius, EnumGroup group)
{
    mRadius = radius;

    physics::BodyDef bodyDef;
    bodyDef.BodyType = physics::BodyType::DynamicBody;
    // A missile at (1, 3, 7) starts at (21, 3) in the plane, another body at (1, 7).
    bodyDef.Position = group == EnumGroup::Missile ? FPVector2(pos.X + 20, pos.Y) : pos.ToXZ();
    bodyDef.Angle = rot.Y * FP::Deg2Rad;
    const physics::CircleShape shape(radius);
    physics::FixtureDef fixtureDef;
    fixtureDef.Shape = &shape;
    fixtureDef.Density = 1;
    fixtureDef.Friction = 1;
    if (!Initialized(bodyDef, fixtureDef, group))
        return;

    Body()->IsAlwaysAwake = true;
    if (group == EnumGroup::Trap || group == EnumGroup::Missile)
        SetIsSensor(true);
    if (group == EnumGroup::Dynamic)
    {
        Body()->LinearDamping = 2;
        Body()->AngularDamping = FP::Ratio(3, 10);
    }
}

} // namespace brigade
