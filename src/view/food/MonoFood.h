#pragma once

#include "view/base/MonoMoveable.h"

#include <memory>

namespace RES
{
class PB_ElementsModel;
}

namespace brigade
{

class Material;
class Renderer;

/// The view of a food. It tells the battle's interface what to draw above it: the icons of its ingredients, and its
/// status (complete, about to burn, burnt). The events name it by its transform, the ingredient icons by the view.
class MonoFood : public MonoMoveable
{
public:
    /// Sets the form that the next MonoRebind shows; the row must outlive the view.
    void Reset(const RES::PB_ElementsModel& model) { PBElementsModel = &model; }
    const RES::PB_ElementsModel* ElementsModel() const { return PBElementsModel; }

    void MonoRebind(SceneObject& object) override;
    void SetMonoParent(MonoContainer* parent, MonoContainer* root) override;
    bool ChangeState(KitchenUtensilState state) override;
    bool ChangeWorking(bool working) override;
    void ResetProgress(FP progress, bool red) override;
    /// Always the materials of its form.
    void LoadTheme(const Theme* theme) override;
    /// A material that is missing leaves the one before.
    void AdjustSkin(bool forbidden) override;

    /// Whether it is a single raw ingredient, which needs no icon.
    bool IsSourceFood() const;
    /// Shows its ingredients and its status, when it is in a container.
    void TryCreateFoodIcon();
    /// In the state Warning, updates the gauge, or takes it away while the food is off the heat.
    void ResendWarning();
    void ClearStatusIcon();
    void ClearIcon() override;

private:
    void ShowMaterial(const std::shared_ptr<Material>& material, bool forbidden);

    const RES::PB_ElementsModel* PBElementsModel = nullptr;
    Handle<Renderer> _skinMeshRenderer;
    std::shared_ptr<Material> _lightMaterial;
    std::shared_ptr<Material> _normalMaterial;
    std::vector<int> mIcons; ///< of its elements; filled at each bind, so that moving it allocates nothing
};

} // namespace brigade
