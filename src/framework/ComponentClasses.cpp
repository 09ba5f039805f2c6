/*
 * Enters the framework's component classes in the type registries, in one function. Each call is a
 * template instantiated for its class, which is why every class's header is included here; a new
 * component needs both its include and its own call.
 */
#include "framework/ComponentClasses.h"

#include "framework/device/Gyro.h"
#include "framework/script/LuaBindingComponent.h"
#include "framework/script/LuaColliderHandler.h"
#include "framework/script/LuaComponent.h"
#include "framework/script/LuaEventHandler.h"
#include "framework/script/LuaPointerEventHandler.h"
#include "framework/script/LuaRaycast.h"
#include "framework/script/LuaSceneComponent.h"
#include "framework/sound/AudioCue.h"
#include "framework/sound/LoopAudioCue.h"
#include "framework/sound/MusicCue.h"
#include "framework/sound/PlayerStateAudio.h"
#include "framework/sound/StateMachineTrigger.h"
#include "framework/ui/UIFollowingMenu.h"
#include "platform/scene/ComponentTypes.h"

namespace brigade
{

void RegisterFrameworkComponents()
{
    ComponentTypes::Register<Gyro>();
    ComponentTypes::Register<UIFollowing3D>();
    ComponentTypes::Register<UIFollowingMenu>();

    ComponentTypes::Register<AudioCue>();
    ComponentTypes::Register<LoopAudioCue>();
    ComponentTypes::Register<MusicCue>();
    ComponentTypes::Register<PlayerStateAudio>();
    // This one goes through StateMachineBehaviour's registration, not that of ComponentTypes.
    StateMachineBehaviour::Register<StateMachineTrigger>();

    ComponentTypes::Register<LuaBindingComponent>();
    ComponentTypes::Register<LuaColliderHandler>();
    ComponentTypes::Register<LuaComponent>();
    ComponentTypes::Register<LuaEventHandler>();
    ComponentTypes::Register<LuaPointerEventHandler>();
    // Registered as a base and not as a component of its own, unlike its neighbours.
    ComponentTypes::RegisterBase<LuaPointerSlots>();
    ComponentTypes::Register<LuaRaycast>();
    ComponentTypes::Register<LuaSceneComponent>();

    // Scenes know some of them by other names too.
    ComponentTypes::Register<LuaBindingComponent>("LuaBindingHolder");
    // These calls add a name to classes already registered above. The strings must match what
    // stored scenes contain, so renaming a C++ class must leave them as they are.
    ComponentTypes::Register<LuaComponent>("LuaLifecycleHandler");
    ComponentTypes::Register<LuaSceneComponent>("LuaSceneHandler");
    ComponentTypes::Register<PlayerStateAudio>("PlayerAudioComponent");
}

} // namespace brigade
