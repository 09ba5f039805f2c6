#pragma once

#include "platform/scene/ContactHandler.h"
#include "platform/scene/SceneObject.h"
#include "platform/script/ScriptSlot.h"

namespace brigade
{

/// Forwards the trigger and collision callbacks of its scene object to a script.
class LuaColliderHandler : public Component, public ContactHandler
{
public:
    ScriptSlot<void(Component*)> onTriggerEnter; ///< the other collider, here and below
    ScriptSlot<void(Component*)> onTriggerStay;
    ScriptSlot<void(Component*)> onTriggerExit;
    ScriptSlot<void(Collision)> onCollisionEnter;
    ScriptSlot<void(Collision)> onCollisionStay;
    ScriptSlot<void(Collision)> onCollisionExit;

    void OnTriggerEnter(Component& other) override { onTriggerEnter(&other); }
    void OnTriggerStay(Component& other) override { onTriggerStay(&other); }
    void OnTriggerExit(Component& other) override { onTriggerExit(&other); }
    void OnCollisionEnter(const Collision& collision) override { onCollisionEnter(collision); }
    void OnCollisionStay(const Collision& collision) override { onCollisionStay(collision); }
    void OnCollisionExit(const Collision& collision) override { onCollisionExit(collision); }
};

} // namespace brigade
