#pragma once

#include "platform/collision/ColliderShape.h"
#include "platform/scene/Instances.h"
#include "platform/scene/SceneObject.h"

namespace brigade
{

/// Gives a scene object a body that capsules and rays meet. It has nothing to do with the physics of a battle.
class Collider : public Component, public Instances<Collider>
{
public:
    Vector3 center;         ///< in the object's own space
    bool isTrigger = false; ///< a sensor: capsules pass through it, and both hear of it

    Collider() : Instances(this) {}

    /// Whether anything can meet it: it is switched on and not destroyed.
    bool IsPresent() const { return IsActiveAndEnabled() && IsAlive(); }

    /// The space that it takes up in the world now.
    virtual ColliderShape WorldShape() const = 0;

protected:
    void Describe(Fields& fields) override;
};

} // namespace brigade
