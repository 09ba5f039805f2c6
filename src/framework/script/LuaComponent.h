#pragma once

#include "platform/scene/Component.h"
#include "platform/script/ScriptSlot.h"

namespace brigade
{

/// Forwards the lifecycle callbacks of a scene object to a script.
class LuaComponent : public Component
{
public:
    ScriptSlot<void()> awake;       ///< when it is created
    ScriptSlot<void()> start;       ///< once, before its first frame
    ScriptSlot<void()> onEnable;    ///< each time it begins to be active and enabled
    ScriptSlot<void()> onDisable;   ///< each time it ceases to be so
    ScriptSlot<void()> update;      ///< every frame
    ScriptSlot<void()> fixedUpdate; ///< every fixed step
    ScriptSlot<void()> lateUpdate;  ///< every frame, after all updates
    ScriptSlot<void()> onDestroy;   ///< at its end

protected:
    void Awake() override { awake(); }
    void Start() override { start(); }
    void OnEnable() override { onEnable(); }
    void OnDisable() override { onDisable(); }
    void Update() override { update(); }
    void FixedUpdate() override { fixedUpdate(); }
    void LateUpdate() override { lateUpdate(); }
    void OnDestroy() override { onDestroy(); }
};

} // namespace brigade
