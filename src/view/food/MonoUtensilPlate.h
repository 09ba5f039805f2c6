#pragma once

#include "battle/kitchen/utensils/PlateState.h"
#include "view/food/MonoUtensil.h"

#include <memory>

namespace brigade
{

class Material;
class Renderer;

/// The view of a plate, whose material tells clean from dirty. It ignores the model's material configurations.
class MonoUtensilPlate : public MonoUtensil
{
public:
    MonoUtensilPlate() : MonoUtensil(ContainerType::Plate) {}

    void MonoRebind(SceneObject& object) override;
    void MonoClear() override;
    /// Always the materials of the common theme.
    void LoadTheme(const Theme* theme) override;
    /// A material that is missing leaves the one before.
    void AdjustSkin(bool forbidden) override;

    PlateState GetPlateState() const { return mPlateState; }
    void ChangePlateState(PlateState state);

private:
    Handle<Renderer> mSkinMeshRenderer;
    std::shared_ptr<Material> mLightMaterial;
    std::shared_ptr<Material> mNormalMaterial;
    std::shared_ptr<Material> mLightDirtyMaterial;
    std::shared_ptr<Material> mNormalDirtyMaterial;
    PlateState mPlateState = PlateState::Clean;
};

} // namespace brigade
