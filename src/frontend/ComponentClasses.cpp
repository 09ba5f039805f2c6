/*
 * Registers the front end's component types with ComponentTypes in one call.
 * RegisterFrontendComponents first enters BaseUI and BaseItem through RegisterBase, then passes
 * lists of concrete components to RegisterEach, which registers them one by one. Nothing is
 * collected automatically: a new component has to be added to one of these lists, and its header
 * included here. The function keeps no state of its own.
 */
#include "frontend/ComponentClasses.h"

#include "frontend/effects/CaptureScreenshot.h"
#include "frontend/effects/RTRoot.h"
#include "frontend/effects/UFow.h"
#include "frontend/effects/UPostProccessing.h"
#include "frontend/effects/UVAnim.h"
#include "frontend/restaurant/CameraMoveHandler.h"
#include "frontend/restaurant/FurnitureBindPos.h"
#include "frontend/restaurant/LookAtMainCamera.h"
#include "frontend/restaurant/OutlinePostEffect.h"
#include "frontend/restaurant/RestaurantManager.h"
#include "frontend/settings/LocalizationImage.h"
#include "frontend/settings/LocalizationText.h"
#include "frontend/ui/ItemBrokenLineLoading.h"
#include "frontend/ui/UIManager.h"
#include "frontend/widgets/CircleScrollRect.h"
#include "frontend/widgets/Curve.h"
#include "frontend/widgets/Dialog.h"
#include "frontend/widgets/LuaEventScrollRect.h"
#include "frontend/widgets/NewFunctionUnlock.h"
#include "frontend/widgets/NoDrawingRayCast.h"
#include "frontend/widgets/OpenPotChest.h"
#include "frontend/widgets/PanelStatus.h"
#include "frontend/widgets/PendantGacha.h"
#include "frontend/widgets/RefillSlider.h"
#include "frontend/widgets/SetPlayerShadowConstraint.h"
#include "frontend/widgets/SetRectPos.h"
#include "frontend/widgets/SpriteList.h"
#include "frontend/widgets/VHScrollRectHelper.h"
#include "platform/scene/ComponentTypes.h"

namespace brigade
{

namespace
{

// Folds over the comma operator, so the types are registered from left to right, one Register call
// for each. An empty list is valid and does nothing.
template <class... Components>
void RegisterEach()
{
    (ComponentTypes::Register<Components>(), ...);
}

} // namespace

void RegisterFrontendComponents()
{
    // These two go through RegisterBase, not Register as the components in the lists below do.
    ComponentTypes::RegisterBase<BaseUI>();
    ComponentTypes::RegisterBase<BaseItem>();
    RegisterEach<LocalizationImage, LocalizationText, ItemBrokenLineLoading, UIManager>();
    // CircleLayoutGroup and VHScrollRect, like GridUnlockBindPos below, have no include of their
    // own name: their declarations come in with the other headers.
    RegisterEach<CircleLayoutGroup, CircleScrollRect, Curve, Dialog, LuaEventScrollRect, NewFunctionUnlock,
                 NoDrawingRayCast, OpenPotChest, PanelStatus, PendantGacha, RefillSlider, SetPlayerShadowConstraint,
                 SetRectPos, SpriteList, VHScrollRect, VHScrollRectHelper>();
    RegisterEach<CaptureScreenshot, RTRoot, UFow, UPostProccessing, UVAnim>();
    RegisterEach<CameraMoveHandler, FurnitureBindPos, GridUnlockBindPos, LookAtMainCamera, OutlinePostEffect,
                 RestaurantManager>();
}

} // namespace brigade
