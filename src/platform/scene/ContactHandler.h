#pragma once

#include "fixedpoint/EngineVectors.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"

namespace brigade
{

/// Where two solid colliders touch.
struct Collision
{
    Handle<Component> collider; ///< the other one
    Vector3 point;
    Vector3 normal; ///< away from the other one
};

/// What a component derives from to hear what the colliders of its scene object meet: `Trigger` calls tell of overlaps
/// with sensors, `Collision` calls of solid contacts.
class ContactHandler
{
public:
    virtual ~ContactHandler() = default;

    virtual void OnTriggerEnter(Component& /*other*/) {}
    virtual void OnTriggerStay(Component& /*other*/) {}
    virtual void OnTriggerExit(Component& /*other*/) {}
    virtual void OnCollisionEnter(const Collision& /*collision*/) {}
    virtual void OnCollisionStay(const Collision& /*collision*/) {}
    virtual void OnCollisionExit(const Collision& /*collision*/) {}
};

} // namespace brigade
