#pragma once

#include "platform/render/Material.h"
#include "platform/render/Mesh.h"
#include "platform/scene/Instances.h"
#include "platform/scene/SceneObject.h"

#include <memory>
#include <vector>

namespace brigade
{

/// Shows a mesh where its object is, once for each of its materials.
class Renderer : public Component, public Instances<Renderer>
{
public:
    using Materials = std::vector<std::shared_ptr<Material>>;

    bool castShadows = true; ///< what is blended never does
    bool receiveShadows = true;
    int sortingOrder = 0; ///< among blended renderers, the lower is drawn first

    /// The materials, which others may use too. One that is null is drawn as a stand-in.
    const Materials& SharedMaterials() const { return mMaterials; }
    void SetSharedMaterials(Materials materials);

    /// The first of them; null when there is none.
    std::shared_ptr<Material> SharedMaterial() const { return mMaterials.empty() ? nullptr : mMaterials[0]; }
    void SetSharedMaterial(std::shared_ptr<Material> material);

    /// A material that only this renderer uses: the first call puts a copy in place of the shared one. Null when
    /// there is none at that index.
    std::shared_ptr<Material> OwnMaterial(int index = 0);

    /// Values that hold for this renderer in place of its materials'. Renderers that override no more than "_Color"
    /// are still drawn together.
    MaterialPropertyBlock& PropertyBlock() { return mPropertyBlock; }
    const MaterialPropertyBlock& PropertyBlock() const { return mPropertyBlock; }

    /// What the screen draws in this frame; null for nothing.
    virtual const Mesh* PrepareMesh() = 0;

    /// The screen's own record of how the renderer last cast its shadow.
    struct ShadowRecord
    {
        Affine placement;
        std::uint64_t mesh = 0;
        std::uint64_t revision = 0;
        int stillFrames = 0;
        bool isCached = false;
    };
    ShadowRecord shadowRecord;

protected:
    Renderer() : Instances(this) {}

    void Describe(Fields& fields) override;

private:
    Materials mMaterials{Material::Default()};
    Materials mOwnMaterials; ///< by index, the copies that OwnMaterial made
    MaterialPropertyBlock mPropertyBlock;
};

} // namespace brigade
