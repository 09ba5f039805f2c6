#include "view/food/MonoUtensilPlate.h"

#include "framework/resources/Theme.h"
#include "platform/render/MeshRenderer.h"
#include "view/model/Outline.h"

namespace brigade
{

void MonoUtensilPlate::MonoRebind(SceneObject& object)
{
    // First, since the base applies the skin when it swaps models.
    const auto renderers = object.GetComponentsInChildren<MeshRenderer>();
    mSkinMeshRenderer = renderers.empty() ? nullptr : renderers.front();
    MonoUtensil::MonoRebind(object);
}

void MonoUtensilPlate::MonoClear()
{
    mPlateState = PlateState::Clean;
    MonoUtensil::MonoClear();
}

void MonoUtensilPlate::LoadTheme(const Theme*)
{
    mNormalMaterial = Theme::GetCommonMaterial("Plate");
    mLightMaterial = Theme::GetCommonMaterial("Plate_HighLight");
    mNormalDirtyMaterial = Theme::GetCommonMaterial("Plate_Dirty");
    mLightDirtyMaterial = Theme::GetCommonMaterial("Plate_Dirty_HighLight");
}

void MonoUtensilPlate::AdjustSkin(bool forbidden)
{
    if (!mSkinMeshRenderer)
        return;

    const auto& clean = Lighting ? mLightMaterial : mNormalMaterial;
    const auto& dirty = Lighting ? mLightDirtyMaterial : mNormalDirtyMaterial;
    if (const auto& material = mPlateState == PlateState::Clean ? clean : dirty)
        mSkinMeshRenderer->SetSharedMaterial(material);
    if (Lighting && Outline::IsDrawnBy(mLightMaterial.get()))
        Outline::Tint(*mSkinMeshRenderer, forbidden);
    else
        Outline::Untint(*mSkinMeshRenderer);
}

void MonoUtensilPlate::ChangePlateState(PlateState state)
{
    mPlateState = state;
    AdjustSkin(false);
}

} // namespace brigade
