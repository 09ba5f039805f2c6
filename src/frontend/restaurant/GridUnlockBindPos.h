#pragma once

#include "platform/render/Material.h"
#include "platform/render/Renderer.h"
#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"

#include <vector>

namespace brigade
{

/// The parts of a floor area that the player can unlock.
class GridUnlockBindPos : public Component
{
public:
    Handle<Renderer> TargetRender, Effect;
    std::vector<Handle<Transform>> Others;

    /// Gives the effect a material, or with `isClone` a copy of it.
    void SetMaterial(std::shared_ptr<Material> mat, bool isClone)
    {
        if (!Effect)
            return;
        Effect->SetSharedMaterial(std::move(mat));
        if (isClone)
            Effect->OwnMaterial();
    }

protected:
    void Describe(Fields& fields) override
    {
        fields("TargetRender", TargetRender);
        fields("Effect", Effect);
        fields("Others", Others);
    }
};

} // namespace brigade
