/*
 * Hands the view's component classes to ComponentTypes, one call for each class, and leaves the
 * scenery to a function of its own. Nothing is collected automatically: a new class needs its
 * header and its line here.
 */
#include "view/ViewComponents.h"

#include "platform/scene/ComponentTypes.h"
#include "view/afx/AFXUIBehaviour.h"
#include "view/camera/CameraControl.h"
#include "view/camera/CameraGestureComponent.h"
#include "view/camera/CameraShake.h"
#include "view/characters/IKLookAt.h"
#include "view/characters/NewPlayerAnimator.h"
#include "view/characters/PlayerIndicatorArrow.h"
#include "view/flow/HighLightUtil.h"
#include "view/flow/MonoEngineBattle.h"
#include "view/guide/TutorialLine.h"
#include "view/model/BindPointGroup.h"
#include "view/model/CustomBindPos.h"
#include "view/model/MaterialConfig.h"
#include "view/scenery/SceneryComponents.h"

namespace brigade
{

void RegisterViewComponents()
{
    // Any model
    ComponentTypes::Register<BindPointGroup>();
    ComponentTypes::Register<PlayerBindPoint>();
    ComponentTypes::Register<StationBindPoint>();
    ComponentTypes::Register<UtensilBindPoint>();
    ComponentTypes::Register<MaterialConfig>();
    ComponentTypes::Register<CustomBindPos>();
    // The plain player is registered too, although its hooks for objects, materials and sound
    // clips throw; anything that plays such clips needs a subclass that implements them.
    ComponentTypes::Register<AFXBehaviour>();
    ComponentTypes::Register<AFXSceneBehaviour>();
    ComponentTypes::Register<AFXUIBehaviour>();
    ComponentTypes::Register<HighLightUtil>();
    ComponentTypes::Register<MonoEngineBattle>();

    // Chefs, camera and stage scenes
    ComponentTypes::Register<CameraControl>();
    ComponentTypes::Register<CameraGestureComponent>();
    ComponentTypes::Register<CameraShake>();
    ComponentTypes::Register<IKLookAt>();
    ComponentTypes::Register<NewPlayerAnimator>();
    ComponentTypes::Register<PlayerIndicatorArrow>();
    ComponentTypes::Register<TutorialLine>();
    // Scenery classes are registered inside this call, so a new one belongs there and not in this
    // list.
    RegisterSceneryComponents();

    // Stations, utensils and foods
}

} // namespace brigade
